/*
 * Compares the ranges of a day and its month with ends written out by hand, among them December at
 * the turn of the year and a leap day. Both sides are read on the local clock, so the zone of the
 * machine makes no difference.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { getTimestamp } from './time-ranges';

test('a day ends with its last second, and its month with that of its last day', () => {
  const cases: [date: string, endDay: string, startMonth: string, endMonth: string][] = [
    ['2027/1/8', '2027/1/8 23:59:59', '2027/1/1', '2027/1/31 23:59:59'],
    ['2026/8/31', '2026/8/31 23:59:59', '2026/8/1', '2026/8/31 23:59:59'],
    ['2026/12/5', '2026/12/5 23:59:59', '2026/12/1', '2026/12/31 23:59:59'],
    ['2028/2/29', '2028/2/29 23:59:59', '2028/2/1', '2028/2/29 23:59:59'],
  ];
  for (const [date, ...ends] of cases) {
    const [endDay, startMonth, endMonth] = ends.map((end) => new Date(end).getTime());
    const startDay = new Date(date).getTime();
    assert.deepEqual(getTimestamp(date), { startDay, endDay, startMonth, endMonth }, date);
  }
  assert.equal(getTimestamp().startDay, new Date().setHours(0, 0, 0, 0));
});
