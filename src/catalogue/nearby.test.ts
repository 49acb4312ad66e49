/*
 * Checks `distanceText` around its limit, where exactly 1000 still counts as metres, and with one
 * and two decimals.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { distanceText } from './nearby';

test('distances are told in metres up to a kilometre', () => {
  assert.deepEqual(
    [0, 850, 1000, 1500].map((metres) => distanceText(metres, 1)),
    ['0 米', '850 米', '1000 米', '1.5 千米'],
  );
  assert.equal(distanceText(1234, 2), '1.23 千米');
});
