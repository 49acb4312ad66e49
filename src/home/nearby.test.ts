/*
 * Checks the coupon share with its text, and the wording of distances, against fixed tables.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { distanceText, leftText, takenShare } from './nearby';

test('a coupon says how much of it is left', () => {
  // Counts may come as texts. With 0 issued the share still depends on the number taken, and 803
  // taken of 800 stays at 100.
  const cases: [issued: number | string, taken: number | string, share: number, text: string][] = [
    [1000, 875, 87.5, '剩余12.5%'],
    [0, 600, 20, '剩余80%'],
    [0, 4000, 88.8, '剩余11.2%'],
    ['0', '4000', 88.8, '剩余11.2%'],
    [800, 800, 100, '剩余0%'],
    [800, 803, 100, '剩余0%'],
  ];
  for (const [issued, taken, share, text] of cases) {
    assert.equal(takenShare(issued, taken), share);
    assert.equal(leftText(share), text);
  }
});

test('distances are told in metres up to a kilometre', () => {
  assert.deepEqual(
    [0, 850, 1000, 1500].map((metres) => distanceText(metres, 1)),
    ['0 米', '850 米', '1000 米', '1.5 千米'],
  );
  assert.equal(distanceText(1234, 2), '1.23 千米');
});
