/*
 * Shops in a running mall through its API and, between requests, changes the goods and members in
 * its memory, which the next request then meets. One mall serves the whole file, so what a test
 * changes stays changed for those after it. The tests cover the cart, the refusals of an order and
 * the badge of a flash sale.
 */
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { CartLine } from './data/carts';
import type { Product } from './data/products';
import { type Running, startMall } from './server';
import { signedIn, visit } from './visit';

let mall: Running;
before(async () => {
  mall = await startMall();
});
after(() => mall.close());

/** Honey of 500 g or, for 80 more, 1 kg. */
const honey = { product_id: 10205, attribute_ids: '1020504', product_number: 2 };

test('the mall prices the cart itself, and keeps it within stock and limit', async () => {
  const member = await signedIn(mall);
  // Resolves with true when the mall accepts and with its message when it refuses, so one
  // comparison covers both.
  const add = async (fields: object) => {
    const { status, errMsg } = await member('phone/user/add_shop_car', { ...honey, ...fields });
    return status === '0' || errMsg;
  };
  // The prices sent along are made up; the cart below still says 169.00.
  assert.equal(await add({ single_money: '0.01', product_shop_money: 0.01 }), true);
  assert.equal(await add({ product_number: 1 }), true);
  assert.match(String(await add({ attribute_ids: '' })), /^秦岭土蜂蜜.*：请选择商品规格$/);
  assert.equal(await add({ product_number: -1 }), '商品数量不正确');
  assert.match(String(await add({ product_number: 99999 })), /只剩\d+件了/);

  const cart = async () => {
    const { data } = await member<{ product_list: CartLine[] }[]>('phone/user/find_shop_car');
    return data.flatMap(({ product_list }) => product_list);
  };
  const [row, ...others] = await cart();
  // The two accepted requests, 2 and 1, have become a single row of 3, and the refused ones have
  // left nothing behind.
  assert.deepEqual([row?.product_number, row?.single_money, others.length], [3, '169.00', 0]);

  const product = mall.mall.products.get(honey.product_id);
  assert(product && row);
  // The goods change while they lie in the cart.
  const [, dearer] = product.product_attribute.filter(({ type }) => type === 2);
  assert(dearer);
  const now = { product_shop_money: 90, discount_type: 2, product_integral: 12, is_designat: 1 };
  Object.assign(product, now);
  dearer.jia_money = 85;
  // The row follows the goods as they are now, not as they were when added: 90 + 85 = 175.00. Its
  // other fields stay as they were.
  assert.deepEqual((await cart())[0], { ...row, ...now, single_money: '175.00' });

  product.product_limit = 4;
  const change = (product_number: number) =>
    member('phone/user/update_shop_car', { id_number: JSON.stringify([{ id: row.id, product_number }]) });
  assert.equal((await change(5)).status, '101');
  assert.equal((await change(4)).status, '0');
  // The cart now holds 4, the limit, so one more is refused to the member. A guest has no such
  // cart, and the same question is answered with "0".
  const more = { product_id: honey.product_id, shop_num: 1 };
  assert.equal((await member('phone/product/find_product_limit', more)).status, '101');
  assert.equal((await visit(mall)('phone/product/find_product_limit', more)).status, '0');

  const somebody = await signedIn(mall, '13600010003');
  // The reply doesn't matter here; what counts is that the row is still in its owner's cart.
  await somebody('phone/user/delete_shop_car', { id: row.id });
  assert.equal((await cart()).length, 1, 'nobody else empties it');
  await member('phone/user/delete_shop_car', { id: row.id });
  assert.equal((await cart()).length, 0);
});

test('goods are ordered only to where they are sold, and whoever is refused learns which are meant', async () => {
  const member = await signedIn(mall);
  const own = mall.mall.members.get(1);
  const crabs = [...mall.mall.products.values()].find(({ province_code }) => province_code);
  const [home] = own?.addresses ?? [];
  assert(own && crabs && home);
  const order = async (user_address_id: number) => {
    const { id: product_id, merchant_id } = crabs;
    const line = { product_id, product_number: 1, product_attribute_id: '' };
    const order_product = JSON.stringify([{ merchant_id, user_address_id, order_merchant: [line] }]);
    // The total of 1 is wrong on purpose. It keeps an order from going through once the other
    // reasons for a refusal are gone, and shows that those are named before the price.
    const form = { order_product, pay_type: 2, total_integral: 0, total_amount: 1 };
    return (await member('phone/order/add_order', form)).errMsg;
  };
  const far = { province: '西藏自治区', province_code: '540000', city: '拉萨市', city_code: '540100' };
  // A copy of the home address under an id of its own, so that only the region differs.
  own.addresses.push({ ...home, ...far, id: 77 });
  assert.equal(await order(77), `${crabs.product_name}：暂不销往西藏自治区拉萨市`);
  // Sold there, but not at that price.
  Object.assign(crabs, { is_address: 0 });
  assert.equal(await order(77), `${crabs.product_name}价格有变化，请重新确认订单`);
  crabs.product_isgrounding = 0;
  assert.equal(await order(home.id), `${crabs.product_name}：产品已下架`);
});

test('the badge of a flash sale goes with its end or its last piece', async () => {
  const sale = [...mall.mall.products.values()].find(({ type }) => type === 2);
  assert(sale);
  const badge = async () => {
    const { data } = await visit(mall)<Product>('common/find_product_detail', { id: sale.id });
    return Boolean(data.activity_image);
  };
  // Kept to be put back, so that each later case has just one reason to lose the badge: first the
  // stock, then the end.
  const { product_stock, qg_start_time } = sale;
  Object.assign(sale, { qg_start_time: Date.now() + 60_000, qg_end_time: Date.now() + 90_000 });
  assert.equal(await badge(), true, 'still to come');
  Object.assign(sale, { qg_start_time, product_stock: 0 });
  assert.equal(await badge(), false, 'sold out');
  // By the time the request is answered, this moment has been reached or has passed.
  Object.assign(sale, { product_stock, qg_end_time: Date.now() });
  assert.equal(await badge(), false, 'over');
});
