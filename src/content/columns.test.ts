/*
 * Runs one small tree of columns through `shownColumns` for several member levels, then passes the
 * columns of level 3 to `startOf` with different addresses.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { ArticleColumn } from './articles';
import { shownColumns, startOf, type Wanted } from './columns';

const column = (id: number, fid: number, star_ids: string): ArticleColumn => ({
  id,
  fid,
  star_ids,
  consult_column_name: `栏目${id}`,
  share_title: '',
  share_describe: '',
  share_logo: '',
});

/**
 * Column 91 names a parent that is not in the list, and 111 hangs below part 11, so neither turns
 * up: only columns with `fid` 0 and their direct parts are shown.
 */
const columns = [
  column(1, 0, '0'),
  column(11, 1, '0'),
  column(12, 1, '13,4'),
  column(2, 0, '3,4'),
  column(21, 2, '0'),
  column(3, 0, '13'),
  column(111, 11, '0'),
  column(91, 9, '0'),
];

test('each level sees its own columns, and locks on the parts that are not for it', () => {
  const seen = (star?: number | string) =>
    shownColumns(columns, star).map(({ id, parts }) => [
      id,
      ...parts.map((part) => (part.isLocked ? '锁' : part.id)),
    ]);
  assert.deepEqual(seen(), [[1, 11, '锁']]);
  assert.deepEqual(seen(3), [
    [1, 11, '锁'],
    [2, 21],
  ]);
  // As text or as a number, a level counts the same, because `isOpenTo` compares strings.
  assert.deepEqual(seen('4'), [
    [1, 11, 12],
    [2, 21],
  ]);
  assert.deepEqual(seen(13), [[1, 11, 12], [3]]);
});

test('an address names the column and the part to begin with, unless it is locked or not there', () => {
  // Level 3 sees columns 1 and 2, so place 1 is column 2. `subtab` counts from one: '1' is part
  // 11, and '2' is part 12, which is locked. Column 3 is hidden from this level, so `id` '3' falls
  // back on `tab`.
  const cases: [wanted: Wanted, start: number, parts: Record<number, number>][] = [
    [{}, 0, {}],
    [{ tab: '1' }, 1, {}],
    [{ tab: '7' }, 0, {}],
    [{ tab: '-1' }, 0, {}],
    [{ tab: 'x' }, 0, {}],
    [{ subtab: '1' }, 0, { 1: 11 }],
    [{ subtab: '2' }, 0, {}],
    [{ subtab: '9' }, 0, {}],
    [{ subtab: '0' }, 0, {}],
    [{ tab: '1', subtab: '1' }, 1, { 2: 21 }],
    [{ id: '2', tab: '0', subtab: '1' }, 1, {}],
    [{ id: '2', sid: '21' }, 1, { 2: 21 }],
    [{ id: '1', sid: '12' }, 0, {}],
    [{ id: '3', tab: '1' }, 1, {}],
  ];
  for (const [wanted, start, parts] of cases)
    assert.deepEqual(startOf(shownColumns(columns, 3), wanted), { start, parts }, JSON.stringify(wanted));
});
