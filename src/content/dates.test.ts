/*
 * Pins down the wording and the limits of both date texts, with a fixed `now` so that the clock
 * plays no part.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { publishedOn, set_time } from './dates';

test('an article says on which day it came out, a comment how long ago it was written', () => {
  assert.equal(publishedOn(new Date(2019, 2, 5).getTime()), '3月5日');
  assert.equal(publishedOn(new Date(2020, 2, 5).getTime()), '2020年3月5日');
  const now = new Date(2027, 0, 2, 12).getTime();
  // The limits differ: 3600 seconds still count as 60 minutes, while 86,400 already give the date.
  // 86,399 / 3600 is rounded down to 23.
  const cases: [seconds: number, text: string][] = [
    [-5, '刚刚'],
    [60, '刚刚'],
    [61, '1分钟前'],
    [3600, '60分钟前'],
    [3601, '1小时前'],
    [86_399, '23小时前'],
    [86_400, '2027-01-01'],
  ];
  for (const [seconds, text] of cases) assert.equal(set_time(now - seconds * 1000, now), text);
});
