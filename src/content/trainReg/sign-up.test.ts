/*
 * Checks the pure helpers of the sign-up form by their results: who ends up in a squad, which
 * message a faulty entry gets, and which instant a month stands for.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { birthdateOf, checkTime, emptyField, phoneFault, squadOf } from './sign-up';

test('a squad holds everybody who is named once, and its leader last', () => {
  const rows = ['甲', '', '甲', '乙', ''].map((memberName) => ({ memberName, gender: '1' }));
  const leader = { memberName: '丙', cellPhone: '13857126021' };
  const squad = squadOf(rows, leader);
  // The second 甲 goes because the name is first found at place 0, not 2; the blank rows go because
  // an empty name is falsy.
  assert.deepEqual(squad, [{ memberName: '甲', gender: '1' }, { memberName: '乙', gender: '1' }, leader]);
});

test('a form says what is wrong with it', () => {
  // Small numbers do for instants: 99 and 201 lie one outside the span.
  const venue = { id: 1, province: '浙江省', city: '杭州市', startTime: 100, endTime: 200 };
  const cases: [said: string | undefined, expected: string | undefined][] = [
    [emptyField([['参赛地点', '1'] as const, ['参赛队队名', ''] as const]), '参赛队队名不能为空'],
    [emptyField([['参赛地点', '1'] as const]), undefined],
    [phoneFault('12857126021'), '请输入正确的11位手机号'],
    [phoneFault('1385712602'), '请输入正确的11位手机号'],
    [phoneFault('13857126021'), undefined],
    [checkTime(venue, 99), '浙江省杭州市报名还未开始'],
    [checkTime(venue, 150), undefined],
    [checkTime(venue, 201), '浙江省杭州市报名已结束'],
  ];
  for (const [said, expected] of cases) assert.equal(said, expected);
  // Both sides use the phone's own time zone, so the check holds wherever it runs.
  assert.equal(birthdateOf('1970-01'), new Date(1970, 0, 1).getTime());
});
