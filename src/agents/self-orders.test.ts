/*
 * Runs tables of cases through rangeOf, plainName and placeOf, with neither a page nor a request.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { placeOf, plainName, rangeOf, type SelfOrder } from './self-orders';

test('a range counts whole days, 31 at most', () => {
  const cases: [start: string, end: string, days: number | string][] = [
    ['2026-03-01', '2026-03-01', 1],
    ['2026-03-01', '2026-03-31', 31],
    ['2026-03-01', '2026-04-01', '开始时间和结束时间跨度不能超过31天'],
    ['2026-12-31', '2027-01-01', 2],
    ['2026-03-02', '2026-03-01', '开始时间不能小于结束时间'],
    ['', '2026-03-01', '请选择开始时间'],
    ['2026-03-01', '', '请选择结束时间'],
  ];
  for (const [start, end, expected] of cases) {
    const range = rangeOf(start, end);
    // The end is the midnight after the last day, so a single day counts 1 and not 0. A refusal is
    // compared as its text.
    const found = typeof range === 'string' ? range : (range.endTime - range.startTime) / 86_400_000;
    assert.equal(found, expected, `${start} to ${end}`);
  }
});

test('what a card says of its goods, and where they change hands', () => {
  // The third name splits at its closing brackets into three parts, of which the second is kept.
  assert.deepEqual(['【秒杀】蜂蜜', '蜂蜜', '【新】蜂蜜【大】罐'].map(plainName), [
    '蜂蜜',
    '蜂蜜',
    '蜂蜜【大',
  ]);
  const order = { province: '浙江省', city: '杭州市', region: '西湖区', detailedAddress: '文三路 1 号' };
  // The cast lets an order stand here with just the fields that placeOf reads.
  const place = (distributionMode: number, agentAddress: string) =>
    placeOf({ ...order, distributionMode, agentAddress } as SelfOrder);
  assert.equal(place(2, '陈立秋,0571-88001010,文三路 398 号'), '文三路 398 号');
  assert.equal(place(2, '文三路 398 号'), '文三路 398 号');
  assert.equal(place(3, '文三路 398 号'), '浙江省杭州市西湖区文三路 1 号');
});
