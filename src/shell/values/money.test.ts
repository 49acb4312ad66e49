/*
 * Holds the decimal arithmetic, rounding, discounts and written prices of `./money` to exact
 * results, mostly by tables whose rows all run through the same assertion. The two price tests at
 * the end also go through the shared `memberDiscount`, which they set row by row, so a hook puts
 * it back to 100 after each test.
 */
import assert from 'node:assert/strict';
import { afterEach, test } from 'node:test';
import {
  type Amount,
  accDiv,
  accMul,
  calc_discount,
  dcmAdd,
  dcmSub,
  inYuan,
  memberDiscount,
  newFormatPrice,
  roundFixed,
} from './money';

afterEach(() => {
  memberDiscount.value = 100;
});

test('amounts are computed in decimals', () => {
  const now = 1_571_400_000_123;
  // '1.10' and 2 become 110 and 200 hundredths, and 310 / 100 is 3.1. An exponent stays with the
  // digits: 1.5e-7 is read as 15e-7 with one decimal.
  const cases: [compute: typeof dcmAdd, a: Amount, b: Amount, wanted: number][] = [
    [dcmAdd, 0.1, 0.2, 0.3],
    [dcmAdd, '1.10', 2, 3.1],
    [dcmAdd, '12.50 ', '.5', 13],
    [dcmAdd, -1.25, 0.05, -1.2],
    [dcmAdd, now, now, 2 * now],
    [dcmAdd, 1.5e-7, 1, 1.00000015],
    [dcmAdd, 'many', 1, Number.NaN],
    [dcmSub, 1, 0.9, 0.1],
    [dcmSub, 100, 99.99, 0.01],
    [dcmSub, '', 5, -5],
    [accMul, 0.07, 100, 7],
    [accMul, 1.15, 3, 3.45],
    [accMul, 1.5e-7, 2, 3e-7],
    [accDiv, 0.3, 0.1, 3],
    [accDiv, 6.9, 0.03, 230],
    [accDiv, 0.7, 100, 0.007],
    [accDiv, 10, 0, Number.POSITIVE_INFINITY],
    [accDiv, 0, 0, Number.NaN],
  ];
  for (const [compute, a, b, wanted] of cases) {
    // Strict `equal` compares as `Object.is` does, so a wanted NaN matches NaN.
    assert.equal(compute(a, b), wanted, `${compute.name}(${a}, ${b})`);
  }
});

test('a missing amount makes every sum unknown, and is written so', () => {
  // Parsing yields `any`, which lets undefined and null in under a type that promises a number.
  const records: { missing: number }[] = JSON.parse('[{}, { "missing": null }]');
  for (const { missing } of records) {
    for (const compute of [dcmAdd, dcmSub, accMul, accDiv, roundFixed])
      assert.equal(compute(missing, 1), Number.NaN, compute.name);
    assert.deepEqual([inYuan(missing), inYuan(dcmAdd(missing, 5)), inYuan(0)], ['--', '--', '0.00']);
    assert.equal(newFormatPrice(missing, 1, 15, 1), '--');
  }
});

test('rounding follows the decimals that are written', () => {
  // `Math.round` sends halves upwards, also below zero: -1.25 to one decimal is -12.5 tenths,
  // hence -12 and -1.2.
  const cases: [num: Amount, fixed: number, wanted: number][] = [
    [12.345, 2, 12.35],
    ['12.345', 2, 12.35],
    [2.675, 2, 2.68],
    [0.255, 2, 0.26],
    [1.005, 2, 1],
    [-1.25, 1, -1.2],
    [2.5, 0, 3],
    [-2.5, 0, -2],
    [5, 2, 5],
    [-5, 2, -5],
    [1e-7, 2, 0],
  ];
  for (const [num, fixed, wanted] of cases)
    assert.equal(roundFixed(num, fixed), wanted, `${num} to ${fixed}`);
});

test("the member's price takes the discounts that the product's type allows", () => {
  // With '2,3' on three discounts of 50, type 2 skips the first and type 3 the second, so four
  // halvings remain: 80, 40, 20, 10, 5. The text '0' is truthy and takes the whole list; the
  // number 0 counts as no type.
  const cases: [
    money: number | string,
    type: number | string | undefined,
    list: string,
    wanted: number | '',
  ][] = [
    [100, 1, '95,90', 85.5],
    ['100', '1', '95,90', 85.5],
    [100, 2, '95,90', 90],
    [100, 3, '95,90', 95],
    [80, '2,3', '50,50,50', 5],
    [100, '0', '95', 95],
    ['100', 2, '95', 100],
    [100, 0, '95', ''],
    [100, '', '95', ''],
    [100, undefined, '95', ''],
  ];
  for (const [money, type, list, wanted] of cases) {
    assert.equal(calc_discount(money, type, list), wanted, `${money}, type ${type}, ${list}`);
    // The list passed above wins over what the previous row left in the signal; without one, the
    // signal decides.
    memberDiscount.value = list;
    assert.equal(calc_discount(money, type), wanted, `${money}, type ${type}, the member's ${list}`);
  }
});

test("a card's price", () => {
  // 49 at 95 and then 90 percent is 41.895, less 5 red packets 36.895, written 36.90. Packets
  // beyond the price stop at 0.
  const cases: [list: Amount, card: Parameters<typeof newFormatPrice>, wanted: string][] = [
    // As checkout rounds it, though the number kept for 58.995 lies below.
    ['95,90', [69, 1, 0, 0], '59.00'],
    ['95,90', [49, 1, 5, 1], '36.90'],
    [100, [80, 1, 100, 1], '0.00'],
    ['95', [100, 0, 5, 1], '90.00'],
    ['95', ['100', null, '5', '1'], '90.00'],
    ['95', [100, 0, 5, 0], '95.00'],
    [100, [100, 1, 5, 0], '100.00'],
    [100, [100, 1, null, 1], '100.00'],
    [100, [0.125, 1, 0, 0], '0.13'],
    [100, [1.005, 1, 0, 0], '1.00'],
  ];
  for (const [list, card, wanted] of cases) {
    memberDiscount.value = list;
    assert.equal(newFormatPrice(...card), wanted, `${card} with ${list}`);
  }
});
