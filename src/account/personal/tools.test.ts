import assert from 'node:assert/strict';
import { test } from 'node:test';
import { type Permission, rightsOf } from '../../ui/rights';
import { rankingsOf } from './figures';
import { isMerchant, toolsOf } from './tools';

const allow = (dict_code: number, preorder?: Permission['preorder']): Permission => ({
  dict_code,
  permission: '1',
  preorder,
});

const anyone = { isMerchant: false, hasAgentSite: true, hasBackOffice: true };

test('a level has the tools that it is allowed, in their order, those without a place last', () => {
  const codes = (list: Permission[]) => toolsOf(list, anyone).map(({ code }) => code);
  assert.deepEqual(
    codes([allow(8), allow(13, 2), allow(7, ''), allow(12, '2'), allow(9, 0)]),
    [9, 12, 13, 7, 8],
  );
  const denied = ['0', 0, '', null, undefined].map((permission, code) => ({
    dict_code: code + 5,
    permission,
  }));
  assert.deepEqual(codes([...denied, allow(3), allow(999)]), []);
  assert.deepEqual(codes([{ dict_code: 8, permission: 1 }]), [8]);
});

test('only a back office has the figures of commission', () => {
  const count = (hasBackOffice: boolean) => toolsOf([allow(38)], { ...anyone, hasBackOffice }).length;
  assert.deepEqual([count(true), count(false)], [1, 0]);
});

test('an approved merchant finds the agents, everybody else may apply', () => {
  const entries = (is_uog: number | string, uog_state: number | string, hasAgentSite = true) => {
    const member = { ...anyone, isMerchant: isMerchant({ is_uog, uog_state }), hasAgentSite };
    return toolsOf([allow(30), allow(31)], member).map(({ title }) => title);
  };
  assert.deepEqual(entries(1, '1'), ['代理商入口']);
  assert.deepEqual(entries('1', 0), ['入驻申请']);
  assert.deepEqual(entries(0, 1), ['入驻申请']);
  assert.deepEqual(entries(1, 1, false), []);
});

test('the rankings of a level', () => {
  const cases: [day: string | undefined, month: string | undefined, seen: string][] = [
    [undefined, undefined, 'month'],
    ['1', '1', 'day month'],
    ['1', '0', 'day'],
    [undefined, '1', 'month'],
    ['0', undefined, ''],
    ['0', '0', ''],
  ];
  for (const [day, month, seen] of cases) {
    const list = [
      { dict_code: 23, permission: day },
      { dict_code: 24, permission: month },
    ].filter(({ permission }) => permission !== undefined);
    assert.equal(rankingsOf(rightsOf(list), 'month').join(' '), seen, `${day} ${month}`);
  }
});
