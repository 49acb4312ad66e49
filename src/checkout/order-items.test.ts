/*
 * Checks what the mall is told about ordered goods: amounts per line, packets and profit per
 * merchant, and the two spellings of a specification. A helper fills in a full checkout line, so
 * that each case names just what differs.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { orderItems } from './order-items';
import type { CheckoutLine } from './temporary-order';

/**
 * Money comes as text and as numbers on purpose, since both have to be reckoned with. The line's
 * own product_integral of 10 must not turn up in the results.
 */
const line = (more: Partial<CheckoutLine>): CheckoutLine => ({
  product_id: 5,
  product_name: '土蜂蜜',
  product_cover_image: '',
  product_number: 2,
  attribute: '["净含量:1kg"]',
  attribute_ids: '504',
  product_attribute_names: '净含量:1kg',
  single_money: '169.00',
  product_shop_money: 89,
  product_supply_money: 62.3,
  product_money: 48.95,
  discount_type: 1,
  product_integral: 10,
  is_designat: 0,
  is_autarky: 0,
  product_limit: 0,
  ...more,
});

test('an order tells the mall its goods by merchant, with the red packets of each line', () => {
  const groups = [
    { merchant_id: 2, merchant_name: '山货铺', product_list: [line({}), line({ product_id: 6 })] },
    { merchant_id: 3, merchant_name: '海鲜', product_list: [line({ product_number: 1 })] },
  ];
  // Matched to the groups and their lines by position: 10.5 belongs to the second line of the
  // first merchant.
  const orders = [
    { total: 0, packets: 30.5, linePackets: [20, 10.5] },
    { total: 0, packets: 0, linePackets: [0] },
  ];
  const [first, second] = orderItems(groups, { orders }, 12, (id) => (id === 2 ? '请尽快' : ''));
  // For two pieces 169.00 becomes 338, and less 10.5 in packets 327.5 is really paid. The cost of
  // 48.95 becomes 97.9 in the same way.
  assert.deepEqual(first?.order_merchant[1], {
    product_id: 6,
    product_number: 2,
    product_name: '土蜂蜜',
    product_attribute: '净含量:1kg',
    product_attribute_names: '净含量:1kg',
    product_attribute_id: '504',
    product_integral: 10.5,
    product_money: 97.9,
    product_supply_money: 124.6,
    product_shop_money: 338,
    product_actual_money: 327.5,
  });
  // The profit is what is paid less product_money, summed over the lines: 338 - 20 - 97.9 = 220.1
  // and 327.5 - 97.9 = 229.6, together 449.7.
  const { order_merchant, ...own } = first ?? {};
  assert.deepEqual(own, {
    total_amount: 0,
    total_integral: 30.5,
    user_address_id: 12,
    merchant_id: 2,
    merchant_name: '山货铺',
    profit: 449.7,
    user_back: '请尽快',
  });
  assert.equal(second?.user_back, '');
});

test('a specification has its names with blanks and with commas, however it came', () => {
  // Given names win over the attribute. Without them a JSON list is taken apart, and a text that
  // is no JSON is split at its blanks.
  const cases: [names: string, attribute: string, expected: [string, string]][] = [
    ['颜色:红,尺码:L', '["颜色:红","尺码:L"]', ['颜色:红 尺码:L', '颜色:红,尺码:L']],
    ['', '["颜色:红","尺码:L"]', ['颜色:红 尺码:L', '颜色:红,尺码:L']],
    ['', '[]', ['', '']],
    ['', '红 L', ['红 L', '红,L']],
  ];
  for (const [product_attribute_names, attribute, expected] of cases) {
    const product_list = [line({ product_attribute_names, attribute })];
    const groups = [{ merchant_id: 1, merchant_name: '', product_list }];
    // No orders are passed, so the packets fall back to 0 and the names are still made.
    const item = orderItems(groups, { orders: [] }, 1, () => '')[0]?.order_merchant[0];
    assert.deepEqual([item?.product_attribute, item?.product_attribute_names], expected);
  }
});
