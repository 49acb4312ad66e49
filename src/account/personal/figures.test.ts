/*
 * Runs the functions behind the member's numbers on fixed input and compares whole results, so
 * that rounding, order and wording are all held fast. The cases sit mostly at the edges: gaps in a
 * number, a goal of 0, an account without tokens.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { AgentRecord } from '../../ui/agent';
import {
  agentType,
  allianceCounts,
  dividendText,
  mallCounts,
  placeText,
  progressOf,
  tokensIn,
} from './figures';
import { transformToChinese } from './numerals';

test('numbers in Chinese', () => {
  const cases: [number, string][] = [
    [0, '零'],
    [10, '一十'],
    [101, '一百零一'],
    [1010, '一千零一十'],
    [9999, '九千九百九十九'],
    [10_001, '一万零一'],
    [100_000, '一十万'],
    [10_000_005, '一千万零五'],
    [10_001_000, '一千万一千'],
    [100_000_001, '一亿零一'],
    [100_010_000, '一亿零一万'],
  ];
  for (const [number, text] of cases) assert.equal(transformToChinese(number), text);
  // Rank 10,000 is the last to be written out.
  assert.deepEqual([placeText(10_000), placeText(10_001)], ['第一万名', '10000+']);
});

test('orders are counted by the shortcuts that lead to them', () => {
  assert.deepEqual(
    mallCounts({ unpaid: 3, unsent: '0', sent: 1, unreviewed: 0, returned: 0 }),
    [3, 0, 1, 0, 0],
  );
  // The states come unsorted and with gaps. `allianceCounts` looks for 1, 2, 3, 4 and 6, so the 9
  // orders in state 5 are left out.
  const states = [
    { order_state: 6, count: 2 },
    { order_state: 2, count: 4 },
    { order_state: 5, count: 9 },
  ];
  assert.deepEqual(allianceCounts(states), [0, 4, 0, 0, 2]);
});

test('how far a team has come', () => {
  const label = (sumTotalAmount: number, teamAllConsumption: number) =>
    progressOf({ sumTotalAmount, teamAllConsumption })?.label;
  // 150 of 100 is cut to a bare 100%, while exactly 100 of 100 passes through `toFixed(1)` and
  // keeps its decimal. A goal of 0 gives null, hence undefined.
  assert.deepEqual(
    [label(1, 3), label(150, 100), label(100, 100), label(5, 0)],
    ['33.3%', '100%', '100.0%', undefined],
  );
});

test('tokens come in parts of 10^-12', () => {
  assert.equal(tokensIn({ availableTokenNumber: 2.5e12 }), 2.5);
  // Both parts add up to 2.23456 tokens, rounded to four places.
  assert.equal(tokensIn({ getBalanceMap: { free: 1_234_560_000_000, reserved: 1e12 } }), 2.2346);
  assert.equal(tokensIn({}), 0);
  // Tokens go before a bonus, and an error text before either.
  assert.equal(dividendText({ optionToken: 1.2345e12, optionBonus: 3 }), '恭喜您,成功领取1.2345通证！');
  assert.equal(dividendText({ optionBonus: 3.1 }), '恭喜您,成功领取3.10元期权分红！');
  assert.equal(dividendText({ errorData: '今天已领取', optionBonus: 3.1 }), '今天已领取');
});

test('an agent by the area of his business', () => {
  const kind = (is_retail_store: number, city: string, region: string) =>
    agentType({ operatGrade: { grade_name: '', is_retail_store }, city, region } as AgentRecord);
  // The retail flag decides before city and region are looked at.
  const kinds = [kind(1, '杭州市', ''), kind(0, '', ''), kind(0, '杭州市', ''), kind(0, '杭州市', '西湖区')];
  assert.deepEqual(kinds, ['agent', 'province', 'city', 'region']);
});
