/*
 * Feeds sample records to the ledgers and compares what a member would read. `read` flattens
 * title, note, amount and remainder into one line, so that a whole movement fits in one string;
 * the second test looks at `source`, which that line leaves out.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { type Ledger, type LedgerKey, ledgers } from './ledgers';

const changedAt = new Date(2019, 9, 25, 10).getTime();

/** What a member reads of a record: title, amount, and what was left. */
function read(key: LedgerKey, record: object): string {
  const ledger: Ledger = ledgers[key];
  // The defaults come first, so a case names only what it is about: `{ type: 60 }` goes in as 5
  // with `zf_type` 1 and reads '余额转入 +5.00'.
  const sent = { create_time: changedAt, createTime: changedAt, zf_type: 1, number: 5, ...record };
  // `as never` lets one helper call ledgers whose record types differ.
  const { title, note = '', amount, rest } = ledger.read(sent as never);
  // A ledger without a remainder adds nothing here, not even a space.
  return [title + note, amount, ...(rest ?? [])].join(' ');
}

test('each ledger names its movements, and what was left, in its own way', () => {
  // In the earnings case 0.1 and 0.2 must add up to 0.30, without a floating-point tail.
  const cases: [LedgerKey, record: object, text: string][] = [
    ['amount', { type: 60 }, '余额转入 +5.00'],
    ['amount', { type: 60, zf_type: 2 }, '余额转出 -5.00'],
    ['amount', { type: 5, receive_balance: 7.1 }, '实际零售奖 +5.00 剩余金额 7.10'],
    ['amount', { type: 81, zf_type: 2, receive_balance: 7 }, '余额支付 -5.00'],
    ['amount', { type: 81, zf_type: 2, create_time: 1, balance: 7 }, '余额支付 -5.00 剩余金额 7.00'],
    ['integral', { type: 51, integral: null }, '消费赠送购物红包 +5 剩余红包 0'],
    ['yj_user_integral', { type: 141, q_user_balance: 3 }, '预计赠送自己红包转实际 +5 剩余红包 3'],
    ['earnings', { type: 1, q_user_yj_money: 0.1, number: 0.2 }, '预计零售奖 +0.20 预计金额 0.30'],
    ['stock', { type: 60, je_jf_type: 3, zf_type: 2 }, '期权转出 -5'],
    ['stock', { type: 60 }, '赠送期权 +5'],
    ['stock', { type: 94 }, '升级赠送期权 +5'],
    ['stock', { type: 151, zf_type: 2 }, '卖出挂单 -5'],
    ['stock', { type: 153 }, '买入期权 +5'],
    ['alliances_money', { type: 131, source_user_name: '林' }, '店铺分享人收益(林) +5'],
    ['pool', { pool_ratio_type: 3, zf_type: 2, money: 1.5 }, '实际退池金额 -1.50'],
    ['user_contribute', { type: 12, number: -10, currentNumber: 3 }, '我的贡献度转余额 -10 剩余贡献度 3'],
    ['points_held', { type: 12, number: -5, pointsHeld: 9 }, '推荐奖金预计额度改实际额度 5 剩余持有额度 9'],
    [
      'expected_option_stock',
      { type: 1, state: 2, expectedOptions: 9 },
      '消费兑换预计额度 5 剩余预计额度(订单已退款) 9',
    ],
  ];
  for (const [key, record, text] of cases) assert.equal(read(key, record), text);
});

test('behind a movement stands who had to do with it, without his whole number', () => {
  const from = { type: 5, source_user_id: 7, source_user_account: '13710010002', source_user_name: '许知夏' };
  const source = (key: 'amount' | 'integral', record: object) =>
    ledgers[key].read({ create_time: 1, zf_type: 1, number: 1, ...record } as never).source;
  assert.deepEqual(source('amount', from), { account: '137****0002', name: '许知夏' });
  assert.equal(source('integral', from), undefined);
  // An id of 0 counts as nobody, even though account and name are filled in.
  assert.equal(source('amount', { ...from, source_user_id: 0 }), undefined);
});
