import assert from 'node:assert/strict';
import { test } from 'node:test';
import { type DateForms, daysAfter, get_datetime } from './dates';

const morning = new Date(2015, 1, 5, 8, 3, 9).getTime();

test('the forms of an instant, on the clock of the phone', () => {
  const { diffday1, ...forms } = get_datetime(morning);
  assert.deepEqual(forms, {
    year: 2015,
    month: '02',
    day: '05',
    hour: '08',
    minute: '03',
    second: '09',
    date1: '2015-02-05',
    date2: '2015年02月05日',
    date3: '2015-02',
    date4: '2015年02月',
    date6: '2015-02-05 08:03:09',
    date7: '2015-02-05 08:03',
    date8: '08:03',
    unixtime: morning,
  });
  assert.ok(diffday1 && diffday1 > 365 * 10);
});

test('separators and ways to give the instant', () => {
  const cases: [given: Parameters<typeof get_datetime>, wanted: Partial<DateForms>][] = [
    [[morning, '.'], { date1: '2015.02.05', date3: '2015.02', date6: '2015.02.05 08:03:09' }],
    [[morning, ''], { date1: '2015-02-05' }],
    [[morning, '0'], { date6: '2015年02月05日 08:03:09', date7: '2015年02月05日 08:03' }],
    [['2015/02/05 08:03:09', '/'], { date1: '2015/02/05', unixtime: morning }],
    [[String(morning)], { date1: '2015-02-05', unixtime: morning }],
    [['soon'], { date1: '', date2: '', date7: '', unixtime: Number.NaN }],
  ];
  for (const [given, wanted] of cases) {
    const forms = get_datetime(...given);
    assert.deepEqual({ ...forms, ...wanted }, forms);
  }
});

test('without an instant it is now, and no days have passed', (t) => {
  t.mock.timers.enable({ apis: ['Date'], now: morning });
  for (const none of [undefined, null, 0, '0', '']) {
    const forms = get_datetime(none, '.');
    assert.equal(forms.date1, '2015.02.05');
    assert.ok(!('diffday1' in forms));
  }
  assert.equal(get_datetime(morning - 36 * 3_600_000).diffday1, 1.5);
  assert.equal(get_datetime(morning + 6 * 3_600_000).diffday1, -0.25);
});

test('days are those of the calendar, also where the clocks go back in between', () => {
  const { TZ } = process.env;
  process.env.TZ = 'Europe/Berlin';
  try {
    const evening = new Date(2026, 9, 24, 23, 30).getTime();
    assert.equal(get_datetime(daysAfter(evening, 2)).date7, '2026-10-26 23:30');
  } finally {
    if (TZ === undefined) delete process.env.TZ;
    else process.env.TZ = TZ;
  }
});
