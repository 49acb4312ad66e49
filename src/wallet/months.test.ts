/*
 * Checks the month lists and the bounds of a month with fixed dates, so that the day of the run
 * doesn't matter.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { getTimestamp, lastMonths, monthsSince } from './months';

test('months since the pool was opened, by their years', () => {
  const years = monthsSince({ year: 2018, month: 11 }, new Date(2020, 0, 31));
  assert.deepEqual(
    years.map(({ year, months }) => [year, months.map(({ month }) => month).join()]),
    [
      [2020, '1'],
      [2019, '12,11,10,9,8,7,6,5,4,3,2,1'],
      [2018, '12,11'],
    ],
  );
});

// Going back from 31 March by the month alone would give 31 February, which `Date` turns into 2
// March: March would come twice, and the set would be smaller than the list.
test('a month ends with its last second, and no month is left out on a 31st', () => {
  const { start_time, end_time } = getTimestamp({ year: 2020, month: 2 });
  assert.deepEqual([start_time, end_time], [+new Date(2020, 1, 1), +new Date(2020, 1, 29, 23, 59, 59)]);
  const months = lastMonths(12, new Date(2020, 2, 31)).map(({ year, month }) => `${year}-${month}`);
  assert.deepEqual(
    [months.length, new Set(months).size, months[0], months[11]],
    [12, 12, '2020-3', '2019-4'],
  );
});
