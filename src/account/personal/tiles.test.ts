import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { MemberRecord } from '../../ui/balances/figures';
import { poolsOf } from '../../ui/balances/pools';
import { rightsOf } from '../../ui/rights';
import { inSlides, ledgerOf, tilesOf } from './tiles';

const record = (more: Partial<MemberRecord>) => ({ user_balance: 326.5, ...more }) as MemberRecord;
const rights = (...codes: number[]) => rightsOf(codes.map((dict_code) => ({ dict_code, permission: '1' })));
const titles = (more: Partial<MemberRecord>, ...codes: number[]) =>
  tilesOf(rights(...codes), record(more), null).map(({ title }) => title);

test('a wallet holds what the level and the member himself have', () => {
  const always = ['现金红包', '预计收益', '预计额度'];
  assert.deepEqual(titles({ alliancesAgentCount: 0 }), always);
  assert.deepEqual(titles({}), [...always, '联盟区域总收益']);
  assert.deepEqual(titles({ alliancesAgentCount: 0, is_uog: 0 }, 22), always);
  assert.deepEqual(titles({ alliancesAgentCount: 0, is_uog: '1' }, 22), [...always, '代理商收益']);
  const [balance, expected] = tilesOf(rights(), record({}), null);
  assert.deepEqual([balance?.amount, balance?.unit, expected?.amount], ['326.5', '元', '']);
  assert.deepEqual(inSlides([1, 2, 3, 4, 5]), [[1, 2, 3, 4], [5]]);
});

test('the pools are what is in them less what is taken off', () => {
  const all = { s_money: 10, st_money: 2.5, y_money: 0.3, yt_money: 0.1 };
  const pools = poolsOf(all, { s_money: 1, st_money: 0, y_money: 0.5, yt_money: 0.25 });
  assert.deepEqual(pools, { pool: '7.50', pool1: '0.20', allpool: '1.25' });
  const [, , , pool] = tilesOf(rights(20), record({ alliancesAgentCount: 0 }), pools);
  assert.equal(pool && ledgerOf(pool), 'walletGroup?type=pool&param=7.50');
  assert.equal(ledgerOf({ kind: 'amount', amount: '' }), 'wallet?type=amount&param=');
});
