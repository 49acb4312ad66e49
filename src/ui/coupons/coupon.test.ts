/*
 * Checks the bar's share and its text together, with and without a fixed number of coupons.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { leftText, takenShare } from './coupon';

test('a coupon says how much of it is left', () => {
  // With 0 issued, 4000 takers count against 4000 + 500: 888.8 per mille, cut to 888, gives 88.8.
  const cases: [
    issued: number | string,
    taken: number | string,
    share: number,
    text: string,
    exact: string,
  ][] = [
    [1000, 875, 87.5, '剩余12.5%', '剩余12.5%'],
    [0, 600, 20, '剩余80%', '剩余80.0%'],
    [0, 4000, 88.8, '剩余11.2%', '剩余11.2%'],
    ['0', '4000', 88.8, '剩余11.2%', '剩余11.2%'],
    [800, 800, 100, '剩余0%', '剩余0.0%'],
    [800, 803, 100, '剩余0%', '剩余0.0%'],
  ];
  for (const [issued, taken, share, text, exact] of cases) {
    assert.equal(takenShare(issued, taken), share);
    assert.deepEqual([leftText(share), leftText(share, 1)], [text, exact]);
  }
});
