/*
 * Checks the lookups that turn stored codes into ledger titles and courier names into courier
 * codes, including what unknown input gives.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { get_logistics_code } from '../../orders/couriers';
import { poolRatioType, recordTitleFun } from './ledger-types';

test('a ledger record is named by its code, its ledger and its time', () => {
  // Has to equal the constant in `ledger-types.ts`; month 9 is October. The comparison there is
  // strict, so this very instant still gets the older title.
  const renamedAt = new Date(2019, 9, 1).getTime();
  const cases: [args: Parameters<typeof recordTitleFun>, title: string][] = [
    [[1], '预计零售奖'],
    [['323'], '拒绝预计市场零售奖退款'],
    [[51], '期权分红'],
    [[51, 'integral', renamedAt + 1], '消费赠送购物红包'],
    [[70, 'amount'], '充值金额'],
    [[70, 'integral'], '充值红包'],
    [[92, 'integral', renamedAt], '首次升级达人红包'],
    [[92, 'integral', renamedAt + 1], '注册赠送购物红包'],
    [[95], '首次升级赠送红包退款'],
    [[9], '其他'],
    [[200, 'integral'], '其他'],
  ];
  for (const [args, title] of cases) assert.equal(recordTitleFun(...args), title, String(args));
  assert.deepEqual([0, 5, 6].map(poolRatioType), ['', '分红', '']);
});

test('a courier is found by his exact name only', () => {
  const codes = get_logistics_code();
  // 'constructor' is there because a plain object would find its inherited function under that
  // name.
  const names = ['顺丰速运', '华强物流', '顺丰', '顺丰速运 ', 'ups', 'constructor'];
  assert.deepEqual(
    names.map((name) => codes[name]),
    ['SF', 'hq568', undefined, undefined, undefined, undefined],
  );
  assert.equal(Object.keys(codes).length, 419);
});
