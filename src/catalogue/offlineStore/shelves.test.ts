/*
 * Runs both shelf builders on small hand-made lists and compares the whole result, so that a wrong
 * label, order, product or open flag fails the test. The helpers fill in a few fields and cast the
 * rest away; each shelf is reduced to its label, joined ids and flag before it is compared.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Column } from '../columns';
import { type ListedProduct, ownShelves, recommendedShelves, type Shelf, type ShopProduct } from './shelves';

const column = (id: number, column_fid: number, column_name: string, is_column = 1) =>
  ({ id, column_fid, column_name, is_column }) as Column;
const product = (id: number, own: Partial<ShopProduct>) =>
  ({ id, merchant_id: 21, is_autarky: 1, two_categor: '', column_ids: '', ...own }) as ShopProduct;
const shown = (shelves: Shelf[]) =>
  shelves.map(({ label, goods, isOpen }) => [label, goods.map(({ id }) => id).join(), isOpen]);

test("recommended goods stand in every shown part of the mall's departments that names them", () => {
  const columns = [
    column(1, 0, '生鲜'),
    column(2, 0, '藏起', 0),
    column(11, 1, '水果'),
    column(12, 1, '蔬菜', 0),
    column(21, 2, '茶'),
    column(13, 1, '百货 • 区'),
  ];
  // The list's own number is 900 higher than the product's, so the expected 5 and 7 show that
  // product_id has replaced id.
  const listed = (id: number, own: Partial<ShopProduct>): ListedProduct => ({
    ...product(900 + id, own),
    product_id: id,
  });
  // Product 6 names column 111, which must not match 11 as a piece of text. Product 8 is another
  // shop's own and drops out, while 5 is not a shop's own and stays whatever its merchant.
  const products = [
    listed(5, { is_autarky: 0, merchant_id: 3, column_ids: '11,13' }),
    listed(6, { column_ids: '111' }),
    listed(7, { column_ids: '13' }),
    listed(8, { column_ids: '13', merchant_id: 22 }),
  ];
  assert.deepEqual(shown(recommendedShelves(columns, products, 21)), [
    ['水果', '5', false],
    ['百货 • 区', '5,7', true],
  ]);
});

test('a shop sells its own goods under its own categories', () => {
  const categories = [
    { merchantId: 21, twoCategor: '零食' },
    { merchantId: 22, twoCategor: '零食' },
    { merchantId: 21, twoCategor: '' },
    { merchantId: 21, twoCategor: '早餐' },
  ];
  const products = [
    product(1, { two_categor: '零食' }),
    product(2, { two_categor: '零食', merchant_id: 22 }),
    product(3, { two_categor: '零食', is_autarky: 0 }),
    product(4, { two_categor: '' }),
  ];
  // A category without goods keeps its shelf. Products 2, 3 and 4 fail on merchant, own goods and
  // category in turn.
  assert.deepEqual(shown(ownShelves(categories, products, 21)), [
    ['零食', '1', true],
    ['早餐', '', true],
  ]);
});
