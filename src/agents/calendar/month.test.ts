/*
 * Checks the calendar's two calculations against fixed dates: which days a month's page holds, and
 * what each day is called in the lunar calendar.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { daysShown, getLunarDayName } from './month';

test('a month is shown in whole weeks, from a Monday on', () => {
  // February 2027 has 28 days from a Monday on, yet gets five weeks. May 2027 starts on a
  // Saturday: 5 + 31 is over 35, so it takes six.
  const cases: [year: number, month: number, weeks: number, first: string, last: string][] = [
    [2027, 2, 5, '2027-2-1', '2027-3-7'],
    [2027, 1, 5, '2026-12-28', '2027-1-31'],
    [2026, 12, 5, '2026-11-30', '2027-1-3'],
    [2027, 5, 6, '2027-4-26', '2027-6-6'],
    [2026, 11, 6, '2026-10-26', '2026-12-6'],
  ];
  for (const [year, month, weeks, first, last] of cases) {
    const days = daysShown(year, month);
    const [begin, end] = [days[0], days[days.length - 1]].map((day) => day?.join('-'));
    assert.deepEqual([days.length / 7, begin, end], [weeks, first, last], `${year}-${month}`);
  }
});

test('days have their names in the lunar calendar', () => {
  // 2027-3-7 and 2030-3-3 are the last days of the 30 that may be corrected; the day after each
  // must come out right uncorrected.
  const cases: [Parameters<typeof getLunarDayName>[0], string][] = [
    [[2027, 1, 1], '廿四'],
    [[2027, 1, 8], '初一'],
    [[2027, 1, 17], '初十'],
    [[2027, 1, 18], '十一'],
    [[2027, 1, 27], '二十'],
    [[2027, 2, 5], '廿九'],
    [[2027, 2, 6], '初一'],
    [[2027, 3, 7], '三十'],
    [[2027, 3, 8], '初一'],
    [[2030, 2, 1], '廿九'],
    [[2030, 2, 2], '三十'],
    [[2030, 2, 3], '初一'],
    [[2030, 3, 3], '廿九'],
    [[2030, 3, 4], '初一'],
    [[2026, 3, 18], '三十'],
  ];
  assert.deepEqual(
    cases.map(([day]) => getLunarDayName(day)),
    cases.map(([, name]) => name),
  );
});
