/*
 * Checks monthsUntil and daysOf against a fixed today, 8 January 2027, so that the clock doesn't
 * matter.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { daysOf, monthsUntil } from './periods';

test('earnings are listed by month since June 2019, and by day as far as there are days', () => {
  const months = monthsUntil([2027, 1, 8]).map(({ label }) => label);
  // 7 months of 2019, 7 whole years with 84 and January 2027 make 92.
  assert.deepEqual([months[0], months[1], months.length], ['2027.01', '2026.12', 92]);
  assert.equal(months[months.length - 1], '2019.06');
  const cases: [date: string, count: number, first: string | undefined][] = [
    ['2027.1', 8, '2027.01.08'],
    ['2026.12', 31, '2026.12.31'],
    ['2026.2', 28, '2026.02.28'],
    ['nonsense', 0, undefined],
  ];
  for (const [date, count, first] of cases) {
    const days = daysOf(date, [2027, 1, 8]);
    assert.deepEqual([days.length, days[0]?.label], [count, first], date);
  }
});
