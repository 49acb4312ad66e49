/*
 * Plays trades in options between two members against a running mall, and compares money, options
 * and records after each step. The tests share one mall, and the steps of the first build on each
 * other, so its amounts hold only in this order. The second counts the open orders, which works
 * because the first leaves none of its own open.
 */
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { MarketOrder, OptionRecord } from '../src/options/records';
import { ledgerOf } from './data/ledger';
import { optionsOf } from './data/market';
import { type Running, startMall } from './server';
import { signedIn } from './visit';

let mall: Running;
before(async () => {
  mall = await startMall();
});
after(() => mall.close());

interface Listed<Row> {
  records: Row[];
  total: number;
}

/**
 * Gives the mall's own record, not a copy, so a balance read later shows what requests have
 * changed.
 */
function member(id: number) {
  const found = mall.mall.members.get(id);
  assert(found);
  return found;
}

const secret = { payPassword: '202718' };

test('an order holds back what it takes, and returns what nobody has dealt with', async () => {
  const [own, other] = [member(1), member(4)];
  const ask = await signedIn(mall);
  const otherAsks = await signedIn(mall, other.user_account);
  // Money first, then the options of merchant 2.
  const have = () => [own.user_balance, optionsOf(mall.mall, own, 2)];
  const place = async (fields: object) => {
    const form = { type: 1, merchantId: 2, unitPrice: '3.10', totalOptionNumber: 10, ...fields };
    return (await ask('phone/userOptionOrder/save', form)).errMsg;
  };
  const newest = async (state = 1) => {
    const question = { userId: own.id, state, page: 1, perpage: 10 };
    const [order] = (await ask<Listed<MarketOrder>>('userOptionOrder/page', question)).data.records;
    assert(order);
    return order;
  };

  assert.deepEqual(have(), [326.5, 80]);
  await place({ idempotency_key: 'buy' });
  // The same key again places no second order: only 10 × 3.10 = 31 leaves the balance, 326.5 to
  // 295.5. The sale after it holds back 50 of the 80 options.
  await place({ idempotency_key: 'buy' });
  await place({ type: 2, unitPrice: '3.3', totalOptionNumber: 50 });
  assert.deepEqual(have(), [295.5, 30]);
  // Each differs from a valid order in what it is refused for. 31 options are one more than the 30
  // left, and 96 × 3.10 = 297.60 is just above 295.50.
  const refusals: [fields: object, errMsg: string][] = [
    [{ type: 2, totalOptionNumber: 31 }, '期权不足'],
    [{ totalOptionNumber: 96 }, '余额不足'],
    [{ totalOptionNumber: 0 }, '期权数量须为正整数'],
    [{ totalOptionNumber: '1.5' }, '期权数量须为正整数'],
    [{ unitPrice: '0' }, '单价不正确'],
    [{ unitPrice: '-1' }, '单价不正确'],
    [{ merchantId: 99 }, '商家不存在'],
  ];
  for (const [fields, errMsg] of refusals) assert.equal(await place(fields), errMsg);

  // The sale of 50, being the newest open order.
  const { id } = await newest();
  const buy = async (fields: object, as = otherAsks) =>
    (await as('phone/userOptionOrder/businessOption', { id, option: 20, ...secret, ...fields })).errMsg;
  assert.equal(await buy({}, ask), '不能跟自己做交易');
  assert.equal(await buy({ option: 51 }), '该订单只剩50股');
  assert.equal(await buy({ payPassword: '111111' }), '支付密码不正确');
  // 20 × 3.3 = 66 goes to the seller, so 295.5 becomes 361.5. His options stay at 30, as those
  // sold were already held back.
  assert.equal(await buy({}), '');
  assert.deepEqual(have(), [361.5, 30]);
  const cancel = (as = ask) => as('phone/userOptionOrder/cancelOptionList', { id });
  assert.equal((await cancel(otherAsks)).errMsg, '订单不存在');
  await cancel();
  // A second withdrawal must change nothing: the 30 unsold options come back once, from 30 to 60.
  await cancel();
  assert.deepEqual(have(), [361.5, 60]);
  assert.equal(await buy({}), '该订单已完成或已撤回');
  assert.equal((await newest(2)).remainOptionNumber, 30);

  // Fills the order to buy: 10 options arrive, while the money stays, having been taken when the
  // order was placed.
  await ask('back-office/take-market-order');
  assert.deepEqual([have(), (await newest(3)).type], [[361.5, 70], 1]);
  const question = { optionTypes: '103,104', page: 1, perpage: 10 };
  const { data } = await ask<Listed<OptionRecord>>('phone/merchantOptionRecode/page', question);
  assert.deepEqual(
    data.records.map(({ optionType, option }) => [optionType, option]),
    [
      [103, 10],
      [104, -20],
    ],
  );
  // Newest first: the 66 from the sale, then the 31 held back for the purchase.
  assert.deepEqual(
    ledgerOf(own, 'user_balance')
      .slice(0, 2)
      .map(({ type, number }) => [type, number]),
    [
      [154, 66],
      [151, -31],
    ],
  );
});

test('members see the open orders of all, and only their own of the others', async () => {
  const ask = await signedIn(mall, '13600010003');
  const asked = (fields: object) =>
    ask<Listed<MarketOrder>>('userOptionOrder/page', { page: 1, perpage: 50, ...fields });
  for (const type of [1, 2]) {
    const { records } = (await asked({ merchantId: 0, type, state: 1 })).data;
    const prices = records.map(({ unitPrice }) => unitPrice);
    assert.equal(records.length, 25);
    // Those who buy are listed from the highest price, those who sell from the lowest. The copy is
    // needed because sort changes its own array.
    assert.deepEqual(
      prices,
      [...prices].sort((a, b) => (type === 1 ? b - a : a - b)),
    );
  }
  assert.equal((await asked({ state: 3 })).data.total, 0);
  // Naming another member is refused outright once the state asked for is not the open one.
  assert.equal((await asked({ userId: 1, state: 3 })).errMsg, '订单不存在');
});
