/*
 * Checks the sort order through a series of taps.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { type ShopOrder, sortedBy } from './order';

test('prices rise at first, turn with each further tap, and keep their direction meanwhile', () => {
  let order: ShopOrder = { sort_type: 1, price_sort: 'default' };
  // Each tap starts from the previous result: leaving price at 'desc' for sales and returning
  // gives 'desc' again.
  const orders = [2, 3, 3, 2, 3, 3].map((tapped) => {
    order = sortedBy(tapped, order);
    return `${order.sort_type} ${order.price_sort}`;
  });
  assert.deepEqual(orders, ['2 default', '3 asc', '3 desc', '2 desc', '3 desc', '3 asc']);
});
