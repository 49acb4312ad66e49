/*
 * Checks the wording and the buttons that the rules for orders yield, table by table. Each row
 * overrides a few codes of a common paid order, so it shows only what matters to its case. The
 * first test covers the state of a whole order, the second the after-sale button of a single line,
 * with a fixed time in place of the clock.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import {
  actionLabels,
  actionsOf,
  afterSaleButton,
  daysSince,
  hasParcel,
  hasPickUpCode,
  headline,
  isPaidOffline,
  stateLabel,
} from './states';

/**
 * Paid, not sent yet, by courier and with a waybill number. A row without overrides stands for
 * this order.
 */
const placed = {
  order_state: 1,
  order_transaction_state: 2,
  order_evaluate_state: 0,
  is_yourself: 0,
  advance_pay: 1,
  logistics_number: 'SF1',
};
const unpaid = { order_transaction_state: 1 };

test('what a list and the page of an order say of its state, and the buttons it has', () => {
  // The buttons are joined by spaces in the order in which they appear, so a changed order fails
  // too. Closed orders differ in their headline: a paid one gets "订单" in front, an unpaid one
  // doesn't. State 9 fits no rule and leaves only that prefix.
  const cases: [codes: object, label: string, headline: string, buttons: string][] = [
    [unpaid, '待付款', '订单未付款', '取消订单 去付款'],
    [{ ...unpaid, is_yourself: 1, advance_pay: 7 }, '待付款', '订单未付款', '取消订单 去付款'],
    [{ ...unpaid, order_state: 2 }, '待收货', '订单未付款', '取消订单 去付款'],
    [{ ...unpaid, order_state: 5 }, '交易关闭', '交易关闭', '删除订单'],
    [{}, '待发货', '订单配货中', ''],
    [{ is_yourself: 1 }, '到店自取', '订单配货中', ''],
    [{ is_yourself: 1, distributionMode: 2 }, '到店自取', '订单配货中', ''],
    [{ is_yourself: 1, distributionMode: 3 }, '送货上门', '订单配货中', ''],
    [{ order_state: 2 }, '待收货', '订单已发货', '查看物流 确认收货'],
    [{ order_state: '2', order_transaction_state: '2' }, '待收货', '订单已发货', '查看物流 确认收货'],
    [{ order_state: 2, advance_pay: 7 }, '待收货', '订单已发货', '确认收货'],
    [{ order_state: 3 }, '已退单', '订单已退单', ''],
    [{ order_state: 4 }, '待评论', '订单已完成', '删除订单 查看物流 评价'],
    [{ order_state: 4, order_evaluate_state: 1 }, '已完成', '订单已完成', '删除订单 查看物流'],
    [{ order_state: 4, order_evaluate_state: 1, logistics_number: '' }, '已完成', '订单已完成', '删除订单'],
    [{ order_state: 5 }, '交易关闭', '订单交易关闭', '删除订单'],
    [{ order_state: 9 }, '', '订单', ''],
  ];
  for (const [codes, label, big, buttons] of cases) {
    const order = { ...placed, ...codes };
    const shown = actionsOf(order).map((action) => actionLabels[action]);
    assert.deepEqual([stateLabel(order), headline(order), shown.join(' ')], [label, big, buttons]);
    // The code belongs to that one label. An unpaid order for a store has none, because the rule
    // for unpaid orders comes first.
    assert.equal(hasPickUpCode(order), label === '到店自取');
  }
  // The order is paid and has a number throughout, so the state alone decides: only 2 and 4 have a
  // parcel to follow.
  assert.deepEqual(
    [1, 2, 3, 4, 5].map((order_state) => hasParcel({ ...placed, order_state })),
    [false, true, false, true, false],
  );
  // Payment way 7 alone is not enough; the order must also be paid.
  assert.deepEqual(
    [isPaidOffline({ ...placed, advance_pay: 7 }), isPaidOffline({ ...placed, ...unpaid, advance_pay: 7 })],
    [true, false],
  );
});

test('the after-sale button of a line', () => {
  // The offset is written out, so the moment is the same in any time zone.
  const now = Date.parse('2027-01-01T12:00:00+08:00');
  const day = 86_400_000;
  const completed = { order_state: 4, order_end_time: now - 4 * day };
  const refund = 2;
  const exchange = 3;
  // Each row gives changes to the order, changes to the line, the kind of its case, and the label
  // with what the button does; an empty text means no button. The limit of 365 days counts begun
  // days: 364 days pass, while 364.1 round up to 365 and fail.
  const cases: [name: string, order: object, line: object, kind: number | undefined, button: string][] = [
    ['paid', {}, {}, undefined, '退款 refund'],
    ['sent', { order_state: 2 }, {}, undefined, '退款 refund'],
    ['unpaid', unpaid, {}, undefined, ''],
    ['goods that cannot be returned', {}, { returnable: 0 }, undefined, ''],
    ['refused', {}, { order_back_state: 0 }, undefined, '商家拒绝申请 follow'],
    ['refunded', {}, { order_back_state: 4 }, undefined, '已退款 follow'],
    ['returned', { order_state: 3 }, { order_back_state: 4 }, undefined, ''],
    ['completed', completed, {}, undefined, '申请售后 exchange'],
    ['goods that are not exchanged', completed, { after_sale_type: '1,2' }, undefined, ''],
    ['goods without any service', completed, { after_sale_type: '3,0' }, undefined, ''],
    ['364 days ago', { ...completed, order_end_time: now - 364 * day }, {}, undefined, '申请售后 exchange'],
    ['some hours more', { ...completed, order_end_time: now - 364.1 * day }, {}, undefined, ''],
    ['an exchange begun', completed, { order_back_state: 1 }, exchange, '申请换货中 follow'],
    ['exchanged', completed, { order_back_state: 4 }, exchange, '已换货，再次申请换货 exchange'],
    ['refunded before it was completed', completed, { order_back_state: 4 }, refund, '已退款 follow'],
    ['a case of an unknown kind', completed, { order_back_state: 4 }, undefined, '查看详情 follow'],
  ];
  for (const [name, codes, state, kind, expected] of cases) {
    // State -1 has no words of its own, so by default the line has no case. `state` is spread last
    // to override these values.
    const line = { order_back_state: -1, returnable: 1, after_sale_type: '1,2,3', is_autarky: 0, ...state };
    const order = { ...placed, order_end_time: 0, product_list: [line], ...codes };
    // No button turns into two empty texts, which trim to "". The cast lets the partial order
    // through the type check.
    const { label = '', does = '' } = afterSaleButton(order as never, line, kind, now) ?? {};
    assert.equal(`${label} ${does}`.trim(), expected, name);
    // Only the first product is asked whether it comes from a nearby shop. Put before the line, it
    // takes the button away in every row, though the line's own `is_autarky` is 0.
    const nearby = { ...order, product_list: [{ is_autarky: 1 }, line] };
    assert.equal(afterSaleButton(nearby as never, line, kind, now), undefined, name);
  }
  // An end time of 0 counts from 1970, here 20820 days, so a completed order without one is past
  // the limit for an exchange.
  assert.equal(daysSince(0, now) > 365, true);
});
