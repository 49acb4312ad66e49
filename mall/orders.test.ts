/*
 * Starts a mall and places orders as a signed-in member, to see what `phone/order/add_order`
 * refuses and what an accepted order takes. Changed copies of a good form come first, and must
 * fail for the stated reason. The good form then goes through, and the test reads its effects from
 * the running mall's own member and product.
 */
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { heldCoupons } from './data/coupons';
import type { PlacedOrder } from './data/orders';
import { type Running, startMall } from './server';
import { signedIn } from './visit';

let mall: Running;
before(async () => {
  mall = await startMall();
});
after(() => mall.close());

/** Honey of 500 g, for a member who pays 85.5 %. */
const items = (pieces: number) => [
  {
    merchant_id: 2,
    merchant_name: '秦岭山货铺',
    user_address_id: 1,
    order_merchant: [{ product_id: 10205, product_number: pieces, product_attribute_id: '1020503' }],
  },
];
/**
 * The mall accepts 132.19 here, while the placed order comes back with 122.19. A form that names
 * 122.19 itself is refused.
 */
const form = {
  order_product: JSON.stringify(items(2)),
  total_integral: 20,
  total_amount: 132.19,
  coupon_user_id: 1,
  pay_type: 2,
  distributionMode: 1,
  is_autarky: 0,
};

test('the mall orders at its own amounts only, and takes stock, red packets and coupon once', async () => {
  const member = await signedIn(mall);
  const order = async (change: Record<string, string | number>) =>
    (await member<PlacedOrder[]>('phone/order/add_order', { ...form, ...change })).errMsg;
  const cases: [reason: RegExp, change: Record<string, string | number>][] = [
    [/价格/, { total_amount: 0.01 }],
    [/价格/, { total_amount: 122.19 }],
    [/价格/, { pay_type: 1 }],
    [/红包/, { total_integral: 21 }],
    [/优惠券/, { coupon_user_id: 3 }],
    [/付款方式/, { pay_type: 7 }],
    [/地址/, { order_product: JSON.stringify([{ ...items(2)[0], user_address_id: 99 }]) }],
    [/店铺/, { order_product: JSON.stringify([{ ...items(2)[0], merchant_id: 3 }]) }],
    [/数量/, { order_product: JSON.stringify(items(-2)) }],
    [/只剩/, { order_product: JSON.stringify(items(9999)) }],
    [/门店/, { distributionMode: 2 }],
    [/配送范围/, { distributionMode: 3, is_yourself: 1, agent_id: 4 }],
    [/参数/, { order_product: '{' }],
  ];
  for (const [reason, change] of cases) assert.match(await order(change), reason);

  const own = mall.mall.members.get(1);
  const product = mall.mall.products.get(10205);
  assert(own && product);
  const [item] = items(Number(product.productAttributeStock[0]?.product_attribute_stock));
  // Both lines ask for the whole number of the first stock entry, so together they want twice
  // that.
  const twice = [{ ...item, order_merchant: [item, item].flatMap((one) => one?.order_merchant) }];
  assert.match(await order({ order_product: JSON.stringify(twice) }), /只剩/, 'lines share the stock');
  // Copied before the order, since the test reads `product.product_stock` again from the same
  // object afterwards.
  const { product_stock } = product;
  const { data } = await member<PlacedOrder[]>('phone/order/add_order', form);
  assert.deepEqual(
    data.map(({ total_amount, total_integral }) => [total_amount, total_integral]),
    [[122.19, 20]],
  );
  assert.equal(own.user_integral, 68);
  assert.equal(product.product_stock, product_stock - 2);
  assert.equal(heldCoupons(mall.mall, own).find(({ id }) => id === 1)?.is_use, 2);
  // The same form fails the second time on its coupon, which now has `is_use` 2.
  assert.match(await order({}), /优惠券/);
});
