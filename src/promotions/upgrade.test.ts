/*
 * Checks how the forms of the campaign page differ in goods, title and ticker, and how the news
 * line shortens a member's name.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Product } from '../ui/goods/goods';
import { forUpgrade, newsOf, upgradeForms } from './upgrade';

test('each mall lists its goods in its own way', () => {
  // 99 and 99.01 stand on either side of the bound. It is exclusive, so `names` keeps 99.01 and
  // 399, while the other forms keep all four.
  const prices = [59, 99, 99.01, 399];
  const products = prices.map((price) => ({ product_shop_money: price }) as Product);
  const { house, plain, titled, names } = upgradeForms;
  const cases = [
    [house, 4, undefined, true],
    [plain, 4, undefined, undefined],
    [titled, 4, 'Fenmora', undefined],
    [names, 2, 'LumviaQuentara', undefined],
  ] as const;
  for (const [form, count, title, hasTicker] of cases)
    assert.deepEqual(
      [forUpgrade(form, products).length, form.title, form.hasTicker],
      [count, title, hasTicker],
    );
});

test('who has come to a higher level is named by his first character', () => {
  assert.equal(newsOf({ user_name: '林小满', province: '浙江省' }), '浙江省的 林** 刚刚升级成了达人');
  // 𠮷 takes two UTF-16 units, so cutting by index would break it. Without a province the leading
  // space stays.
  assert.equal(newsOf({ user_name: '𠮷田', province: '' }), ' 𠮷** 刚刚升级成了达人');
});
