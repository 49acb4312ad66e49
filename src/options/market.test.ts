import assert from 'node:assert/strict';
import { test } from 'node:test';
import {
  buyingPower,
  currentPrice,
  heatOf,
  heldShare,
  leastShare,
  optionName,
  partOfMost,
  priceHistory,
  steppedPrice,
  typedNumber,
  worthOf,
} from './market';

const pricesOf = (...moneys: number[]) => moneys.map((money, place) => ({ showTime: 9 - place, money }));

test('cash buys whole options, to the cent', () => {
  const cases: [cash: number | string | undefined, price: number | string, number: number][] = [
    [95.5, '10.00', 9],
    [57, '1.00', 57],
    [0.3, 0.1, 3],
    [100, 3, 33],
    [100, '3.01', 33],
    [100, 0, 0],
    [100, '', 0],
    [-5, 1, 0],
    [undefined, 1, 0],
  ];
  for (const [cash, price, number] of cases)
    assert.equal(buyingPower(cash, price), number, `${cash} ${price}`);
  assert.equal(worthOf(3, 1.1), 3.3);
  assert.deepEqual([partOfMost(5, 50), partOfMost(7, 25), partOfMost(33, 50)], [2, 1, 16]);
});

test('a price is typed or stepped, and never falls below 0', () => {
  assert.deepEqual(
    [steppedPrice('', 1), steppedPrice('0.00', -1), steppedPrice('2.68', 1), steppedPrice('1.005', -1)],
    ['0.01', '0.00', '2.69', '1.00'],
  );
  assert.deepEqual(['', ' ', '-3', 'x', '0', '2.5'].map(typedNumber), [
    undefined,
    undefined,
    undefined,
    undefined,
    0,
    2.5,
  ]);
});

test('prices are read by their time, and the heat by the order in which they come', () => {
  const records = [...pricesOf(2.6, 2.5), { showTime: 10, money: 2.7 }];
  assert.deepEqual(
    priceHistory(records).map(({ money }) => money),
    [2.5, 2.6, 2.7],
  );
  assert.deepEqual([currentPrice(records), currentPrice([])], [2.7, undefined]);
  const cases: [moneys: number[], change: string, percentage: string][] = [
    [[12, 12.5], '-0.50', '-0.005%'],
    [[3.2, 3.1, 2.98], '+0.22', '+0.002%'],
    [[], '+0.00', '+0.000%'],
  ];
  for (const [moneys, change, percentage] of cases) {
    const { rise: _, ...heat } = heatOf(pricesOf(...moneys));
    assert.deepEqual(heat, { change, percentage });
  }
});

test('shares have two decimals where they need them', () => {
  const cases: [left: number, share: string][] = [
    [3, '33.33%'],
    [4, '25%'],
    [40, '2.50%'],
  ];
  for (const [remainOptionNumber, share] of cases)
    assert.equal(leastShare({ minOptionNumber: 1, remainOptionNumber }), share);
  assert.deepEqual([heldShare(25, 1000), heldShare(25, 0), heldShare(25)], ['2.50%', '--', '--']);
  assert.deepEqual(
    [optionName('0'), optionName(3, { id: 3, merchantName: '青团记' })],
    ['平台期权', '青团记'],
  );
});
