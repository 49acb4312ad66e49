/*
 * Tests how `columnTree` turns the flat list of columns into a tree, and how long `freshColumns`
 * accepts a stored one. The time is passed in as a plain number, so the results do not depend on
 * the clock.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { type Column, columnTree, freshColumns } from './columns';

/**
 * Only the id, the parent and the visibility vary; the rest is filler that the tree merely copies
 * or drops.
 */
const column = (id: number, column_fid: number, is_column = 1): Column => ({
  id,
  column_fid,
  fid_name: '',
  column_name: `Column ${id}`,
  image: '',
  column_url: 'index.html',
  is_column,
  is_sy_column: 0,
  type: 1,
  display: 1,
  share_title: '',
  share_describe: '',
  share_logo: '',
});

test('the tree holds departments and their parts in the order of the mall, hidden ones too', () => {
  // Part 11 comes before its department 1, and still finds it. Columns 1 and 12 are hidden and
  // stay; 111 is a part of a part and drops out, so 11 has no children.
  const tree = columnTree([column(11, 1), column(2, 0), column(1, 0, 0), column(12, 1, 0), column(111, 11)]);
  assert.deepEqual(
    tree.map(({ id, children }) => [id, children.map((child) => [child.id, child.children.length])]),
    [
      [2, []],
      [
        1,
        [
          [11, 0],
          [12, 0],
        ],
      ],
    ],
  );
  assert.deepEqual(tree[1]?.children[0], {
    label: 'Column 11',
    id: 11,
    image: '',
    url: 'index.html',
    children: [],
    fid: 1,
    is_column: 1,
    is_sy_column: 0,
  });
});

test('a stored tree counts while it is young and readable', () => {
  const minute = 60_000;
  const now = 100 * minute;
  const data = columnTree([column(1, 0)]);
  // Takes the age in minutes. The limit itself is too old, so 35 passes and 36 does not; -5 stands
  // for a time ahead of `now`, which still counts as fresh.
  const at = (minutes: number) => freshColumns({ time: now - minutes * minute, data }, now, 36 * minute);
  assert.equal(at(35), data);
  assert.equal(at(-5), data);
  assert.equal(at(36), null);
  for (const unreadable of [null, {}, { time: now }, { data }, { time: now, data: 'x' as never }])
    assert.equal(freshColumns(unreadable, now, 36 * minute), null);
});
