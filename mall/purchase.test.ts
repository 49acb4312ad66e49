import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { CartRow } from './data/carts';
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
  const add = async (fields: object) => {
    const { status, errMsg } = await member('phone/user/add_shop_car', { ...honey, ...fields });
    return status === '0' || errMsg;
  };
  assert.equal(await add({ single_money: '0.01', product_shop_money: 0.01 }), true);
  assert.equal(await add({ product_number: 1 }), true);
  assert.equal(await add({ attribute_ids: '' }), '请选择商品规格');
  assert.equal(await add({ product_number: -1 }), '商品数量不正确');
  assert.match(String(await add({ product_number: 99999 })), /只剩\d+件了/);

  const cart = async () => {
    const { data } = await member<{ product_list: CartRow[] }[]>('phone/user/find_shop_car');
    return data.flatMap(({ product_list }) => product_list);
  };
  const [row, ...others] = await cart();
  assert.deepEqual([row?.product_number, row?.single_money, others.length], [3, '169.00', 0]);

  const product = mall.mall.products.get(honey.product_id);
  assert(product && row);
  product.product_limit = 4;
  const change = (product_number: number) =>
    member('phone/user/update_shop_car', { id_number: JSON.stringify([{ id: row.id, product_number }]) });
  assert.equal((await change(5)).status, '101');
  assert.equal((await change(4)).status, '0');
  const more = { product_id: honey.product_id, shop_num: 1 };
  assert.equal((await member('phone/product/find_product_limit', more)).status, '101');
  assert.equal((await visit(mall)('phone/product/find_product_limit', more)).status, '0');

  const somebody = await signedIn(mall, '13600010003');
  await somebody('phone/user/delete_shop_car', { id: row.id });
  assert.equal((await cart()).length, 1, 'nobody else empties it');
  await member('phone/user/delete_shop_car', { id: row.id });
  assert.equal((await cart()).length, 0);
});
