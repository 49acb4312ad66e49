import assert from 'node:assert/strict';
import { test } from 'node:test';
import { treeOf } from './category-tree';
import { distanceParts } from './distance';

test('a distance has its unit and its decimals, and an unknown one is none', () => {
  const cases: [metres: number | undefined, decimals: number, text: string][] = [
    [999, 3, '999.000米'],
    [1000, 3, '1000.000米'],
    [1001, 3, '1.001千米'],
    [1500, 1, '1.5千米'],
    [12.345, 1, '12.3米'],
    [0, 3, ''],
    [undefined, 1, ''],
  ];
  for (const [metres, decimals, text] of cases) {
    const { whole = '', rest = '', unit = '' } = distanceParts(metres, decimals) ?? {};
    assert.equal(whole + rest + unit, text);
  }
});

test('a hidden category hides its parts, and what has no parent is nowhere', () => {
  const rows: [id: number, fid: number, state?: number][] = [
    [1, 0],
    [2, 0, 2],
    [11, 1],
    [21, 2],
    [111, 11],
    [1111, 111],
    [12, 1, 0],
    [3, 0],
    [99, 98],
  ];
  const list = rows.map(([id, fid, state = 1]) => ({
    id,
    fid,
    state,
    name: '',
    image: '',
    rotationChart: '',
  }));
  const ids = (nodes: ReturnType<typeof treeOf>): unknown[] =>
    nodes.map(({ id, children }) => (children.length ? [id, ids(children)] : id));
  assert.deepEqual(ids(treeOf(list)), [[1, [[11, [111]]]], 3]);
});
