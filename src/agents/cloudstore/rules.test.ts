import assert from 'node:assert/strict';
import { test } from 'node:test';
import { priceOf, sumOf } from './amounts';
import { above, below, first } from './steps';

test('goods cost the mall price less the red packets that the payer has', () => {
  const cases: [price: number, packets: number, number: number, held: number, sum: number[]][] = [
    [100, 10, 5, 30, [500, 30, 470]],
    [100, 10, 5, 80, [500, 50, 450]],
    [58.995, 0, 3, 80, [176.99, 0, 176.99]],
    [0.1, 0, 3, 0, [0.3, 0, 0.3]],
  ];
  for (const [price, packets, number, held, expected] of cases) {
    const sum = sumOf({ price, packets }, number, held);
    assert.deepEqual([sum.money, sum.packets, sum.due], expected, `${number} x ${price}`);
  }
  assert.equal(priceOf({ price: 99.9, packets: 10 }), '89.9');
  assert.equal(priceOf({ price: Number.NaN, packets: 10 }), undefined);
});

test('the mall supplies five pieces or more, a store any number', () => {
  const walk = (least: number, from: number, step: typeof above) => {
    const seen = [from];
    for (let count = 0; count < 3; count += 1) seen.push(step(seen[seen.length - 1] ?? 0, least));
    return seen;
  };
  assert.deepEqual(walk(first.purchase, 0, above), [0, 5, 6, 7]);
  assert.deepEqual(walk(first.purchase, 6, below), [6, 5, 0, 0]);
  assert.deepEqual(walk(first.retail, 2, below), [2, 1, 0, 0]);
});
