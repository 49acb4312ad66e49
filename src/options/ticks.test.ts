/*
 * Checks that `ticksFor` picks round steps which enclose the given prices, including a single
 * price and a range that starts at 0.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { ticksFor } from './ticks';

test('the lines behind a chart stand at round prices', () => {
  // In the first case steps of 0.05 would take six from 2.4 to 2.7, more than the four allowed, so
  // 0.1 is chosen.
  const cases: [prices: number[], ticks: number[]][] = [
    [
      [2.42, 2.55, 2.68],
      [2.4, 2.5, 2.6, 2.7],
    ],
    [
      [2.98, 3.2],
      [2.9, 3, 3.1, 3.2],
    ],
    [[1.5], [1.5, 1.51]],
    [
      [0, 1200],
      [0, 500, 1000, 1500],
    ],
  ];
  for (const [prices, ticks] of cases) assert.deepEqual(ticksFor(prices), ticks);
});
