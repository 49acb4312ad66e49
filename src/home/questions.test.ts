/*
 * Pins how the first tab is chosen and which columns become tabs.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { homeColumns, startTab } from './questions';
import type { HomeColumn } from './records';

test('the home page starts where its address or the mall wants it', () => {
  // With `homePage` 1, '12' of 9 gives 11, cut to the last tab, 8; '0' and 'x' fall back to 1;
  // without columns the result is 0.
  const cases: [p: string | undefined, count: number, tab: number][] = [
    [undefined, 9, 1],
    ['1', 9, 0],
    ['12', 9, 8],
    ['0', 9, 1],
    ['x', 9, 1],
    ['', 9, 1],
    [undefined, 1, 0],
    ['3', 0, 0],
  ];
  for (const [p, count, tab] of cases) assert.equal(startTab(p, 1, count), tab, `p=${p} of ${count}`);
});

test('the home page has the columns that are marked for it, whether the marks are numbers or texts', () => {
  // The index becomes the id. The third fails on `is_sy_column`, the fourth on `column_fid`.
  const marks = [
    [0, 1],
    ['0', '1'],
    [0, 0],
    [101, 1],
  ];
  const columns = marks.map(([column_fid, is_sy_column], id) => ({ id, column_fid, is_sy_column }));
  assert.deepEqual(
    homeColumns(columns as HomeColumn[]).map(({ id }) => id),
    [0, 1],
  );
});
