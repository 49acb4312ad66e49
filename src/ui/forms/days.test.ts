/*
 * Sends written days through reading, limiting and writing, and compares the resulting texts; a
 * month of one digit comes back with two.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { readDay, within, writeDay } from './days';

test('a day that there is not gives way to the nearest one in the range', () => {
  const range = { from: readDay('1900-01-01'), to: readDay('2027-02-15') };
  const cases: [asked: string, day: string][] = [
    ['1988-02-31', '1988-02-29'],
    ['1990-4-31', '1990-04-30'],
    ['2027-03-01', '2027-02-15'],
    ['2027-02-20', '2027-02-15'],
    ['1899-12-31', '1900-01-01'],
  ];
  // The asked day serves as the message, so a failure names its case.
  for (const [asked, day] of cases) assert.equal(writeDay(within(readDay(asked), range)), day, asked);
});
