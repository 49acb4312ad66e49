/*
 * Checks the two pure calculations of a transfer, whether a rule allows a sum and what that sum
 * costs, each against a table of cases. A helper fills in an ordinary rule, so a case names just
 * what differs from it.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import {
  cash,
  contribution,
  costOf,
  options,
  redPackets,
  type TransferKind,
  type TransferRule,
  transferRuleCheck,
} from './kinds';

const rule = (wkh_number: string, more: Partial<TransferRule> = {}): TransferRule => ({
  hz_multiple: 100,
  zd_number: 100,
  zg_number: 1000,
  wkh_number,
  hz_money: 0,
  remark: '',
  ...more,
});

test('a rule allows sums of its range and of its list', () => {
  const range = '100的倍数且必须在100~1000之间!';
  // With "50,150", 150 passes by the list and 200 by the range. With "200", a refused 70 hears of
  // the range alone, as that covers 200 too. A negative least sum closes the range, but not the
  // list.
  const cases: [TransferRule, sum: number, refusal?: string][] = [
    [rule('-1'), 300],
    [rule('-1'), 350, `转出余额可以是${range}`],
    [rule('-1'), 1100, `转出余额可以是${range}`],
    [rule('50,150'), 50],
    [rule('50,150'), 150],
    [rule('50,150'), 200],
    [rule('50,150'), 250, `转出余额可以是50,150中的一个或者是${range}`],
    [rule('50'), 70, `转出余额可以是50或者${range}`],
    [rule('200'), 70, `转出余额可以是${range}`],
    [rule('50', { zd_number: -1 }), 50],
    [rule('50', { zd_number: -1 }), 200, '转出余额可以是50或者100的倍数且必须在-1~1000之间!'],
    [rule('-1', { hz_multiple: 0 }), 100, '转出余额可以是0的倍数且必须在100~1000之间!'],
  ];
  for (const [rule, sum, refusal] of cases)
    assert.equal(transferRuleCheck(rule, sum, '余额'), refusal, `${rule.wkh_number} ${sum}`);
});

test('a transfer costs what each balance can pay', () => {
  // Red packets: 15 at 10% give a fee of 1.5, and 16.5 is cut to 16. Contribution stays at 100,
  // its fee being inside.
  const cases: [TransferKind, sum: number, percent: number, fee: number, total: number][] = [
    [cash, 100, 5, 5, 105],
    [cash, 33, 0.7, 0.23, 33.23],
    [redPackets, 15, 10, 1.5, 16],
    [redPackets, 7, 0.7, 0.049, 7],
    [options, 15, 5, 0, 15],
    [options, 100, 5, 5, 105],
    [contribution, 100, 2, 2, 100],
  ];
  for (const [kind, sum, hz_money, fee, total] of cases)
    assert.deepEqual(costOf(kind, sum, { hz_money }), { fee, total }, `${kind.word} ${sum}`);
});
