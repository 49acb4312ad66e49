/*
 * Checks fee and sum for numbers and texts: 2 percent of 39.9 is 0.798, charged as 0.8.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { withFee } from './friend-fee';

test('who pays for a friend is charged the fee on top, to the cent', () => {
  assert.deepEqual(withFee(100, 2), { fee: 2, sum: 102 });
  assert.deepEqual(withFee('39.9', '2'), { fee: 0.8, sum: 40.7 });
  assert.deepEqual(withFee(0.1, 0), { fee: 0, sum: 0.1 });
});
