/*
 * Checks two rules of the after-sale code: how much profit is deducted for a returned line, and
 * how typed text leads to a courier.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { courierCode, couriersLike } from './couriers';
import { deductedProfit } from './sums';

test('the merchant loses the share of every piece, rounded for each', () => {
  // 10 over 3 pieces is 3.33 each after rounding, so 9.99 in all and not 10.
  const cases: [profit: number | string, pieces: number, deducted: number][] = [
    [10, 3, 9.99],
    [0.7, 3, 0.69],
    ['12.50', 1, 12.5],
    [0, 2, 0],
  ];
  for (const [profit, pieces, deducted] of cases) assert.equal(deductedProfit(profit, pieces), deducted);
});

test('a courier has a code only under its whole name, which a part of it finds', () => {
  // The trailing blank defeats the exact lookup but not the trimmed search. 'constructor' stands
  // for names that every plain object inherits; it must not pass for a courier.
  const cases: [text: string, code: string, first?: string][] = [
    ['顺丰速运', 'SF'],
    ['顺丰', '', '顺丰速运'],
    ['顺丰速运 ', '', '顺丰速运'],
    ['ems', '', 'EMS'],
    ['没有的快递', ''],
    ['constructor', ''],
    ['', ''],
  ];
  for (const [text, code, first] of cases)
    assert.deepEqual([courierCode(text), couriersLike(text)[0]], [code, first], text);
});
