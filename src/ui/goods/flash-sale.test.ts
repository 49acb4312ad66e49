/*
 * Pins the edges of a sale's states and of the share left, at instants passed in by hand.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { nextChange, saleState, shareLeft } from './flash-sale';

test('a flash sale sells from its start to its end, as long as there is something left', () => {
  const cases: [now: number, product_stock: number, state: string, next?: number][] = [
    [999, 0, 'coming', 1000],
    [1000, 1, 'open', 2000],
    [1999, 0, 'soldOut', 2000],
    [2000, 1, 'over'],
  ];
  for (const [now, product_stock, state, next] of cases) {
    const sale = { qg_start_time: 1000, qg_end_time: 2000, product_stock };
    // Time is judged before stock: 999 with no stock is still 'coming', 2000 with one piece is
    // 'over'.
    assert.equal(saleState(sale, now), state);
    assert.equal(nextChange(sale, now), next);
  }
  // A missing start counts as 0, so instant 1 is already open.
  assert.equal(saleState({ qg_end_time: 2000, product_stock: 1 }, 1), 'open');
});

test('the bar of a flash sale never says more than is left', () => {
  const share = (product_stock: number, product_sales: number) => shareLeft({ product_stock, product_sales });
  // 2 of 3 is 66.67, floored to 66.
  assert.deepEqual([share(3, 7), share(2, 1), share(0, 0)], [30, 66, 0]);
});
