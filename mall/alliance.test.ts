/*
 * Takes one member through orders at nearby shops on a running mall: refused orders, a payment
 * beyond his means, a paid order and its refund. The steps build on each other, as all of them
 * work on the same purses.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { allianceOrdersOf } from './data/alliance-orders';
import { startMall } from './server';
import { signedIn } from './visit';

test('an order nearby costs what the mall reckons, and a refund brings all of it back', async (t) => {
  const running = await startMall();
  t.after(running.close);
  const member = running.mall.members.get(1);
  assert(member);
  const ask = await signedIn(running);
  // Of the balance of 100, 40 are set aside for goods, which leaves 60 to spend here.
  Object.assign(member, { user_balance: 100, user_integral: 10, goods_balance: 40 });

  const noodles = { alliancesId: 1, alliancesUserId: 4, alliancesProductId: 1011 };
  const counter = { alliancesId: 1, alliancesUserId: 4 };
  const refused: [form: Record<string, number>, words: string][] = [
    [{ ...noodles, money: 1, integral: 0 }, '价格已变化，请刷新后重试'],
    [{ ...noodles, money: 32, integral: 20 }, '价格已变化，请刷新后重试'],
    [{ ...noodles, alliancesId: 2, alliancesUserId: 5, money: 32, integral: 0 }, '商品已下架'],
    [{ ...counter, alliancesUserId: 1, money: 5, integral: 0 }, '商家不存在'],
    [{ ...counter, money: 0, integral: 0 }, '付款金额不正确'],
    [{ ...counter, money: 5, integral: 5 }, '付款金额不正确'],
    // A part of his balance is set aside for goods.
    [{ ...counter, money: 200, integral: 0, balancePrice: 100 }, '余额已变化，请刷新后重试'],
  ];
  for (const [form, words] of refused)
    assert.equal((await ask('phone/alliancesOrder/saveOrder', form)).errMsg, words);

  // Saves the order, then pays with the order number from that reply.
  const pay = async (form: Record<string, number>) => {
    const { data } = await ask<{ orderNumber: string }>('phone/alliancesOrder/saveOrder', form);
    const password = { payType: 1, password: '202718' };
    return ask('phone/alliancesOrder/alliancesOrderPay', { ...data, ...password });
  };
  // One more than the 60 that are free.
  assert.equal((await pay({ ...counter, money: 61, integral: 0 })).errMsg, '余额不足');
  assert.equal((await pay({ ...noodles, money: 32, integral: 6 })).status, '0');
  const held = () => [member.user_balance, member.user_integral];
  // The 6 points count towards the price of 32, so the balance pays 26: 100 - 26 = 74, and 10 - 6
  // = 4.
  assert.deepEqual(held(), [74, 4]);
  // Both calls of `pay` may have left an order; the sums below only come out if this is the paid
  // one.
  const [order] = allianceOrdersOf(running.mall, member);
  await ask('phone/alliancesOrder/applyRefundAlliancesOrder', { orderNumber: order?.orderNumber ?? '' });
  await ask('back-office/answer-refund', { step: 'agree' });
  assert.deepEqual([...held(), order?.orderState], [100, 10, 3]);
});
