/*
 * Checks the text on both sides of its changes, from days to a clock and from the clock to
 * expired.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { timeLeft } from './time-left';

test('how long a coupon can still be used', () => {
  const hour = 3600_000;
  // Days are cut off: 49 hours count as 2.
  const cases: [left: number, text: string][] = [
    [49 * hour, '还剩2天'],
    [24 * hour, '还剩1天'],
    [24 * hour - 1, '还剩23:59:59'],
    [61_000, '还剩00:01:01'],
    [0, '已过期'],
    [-hour, '已过期'],
  ];
  for (const [left, text] of cases) assert.equal(timeLeft(1e12 + left, 1e12), text);
});
