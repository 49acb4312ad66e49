/*
 * Checks the rules of the alliance pages that need neither page nor mall: distances and driving
 * times, the category tree, the split between balance and WeChat, and the order of an offer's
 * details. Most tests run a table of cases or flatten the result into short text or nested ids, so
 * that a whole outcome is compared at once.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { treeOf } from './category-tree';
import { detailParts } from './details';
import { distanceParts, driveText } from './distance';
import { afterTap, restOf, usesWeChat } from './ways';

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
    // Where distanceParts returns nothing, the empty defaults join to '', which is what 0 and
    // undefined metres expect.
    const { whole = '', rest = '', unit = '' } = distanceParts(metres, decimals) ?? {};
    assert.equal(whole + rest + unit, text);
  }
  // The times are in seconds: 20 still counts as a minute, 3570 rounds up to a full hour, and 7500
  // is 2 hours and 5 minutes.
  const drives = [20, 3570, 3600, 7500].map(driveText);
  assert.deepEqual(drives, ['1 分钟', '1 小时', '1 小时', '2 小时 5 分钟']);
});

test('a hidden category hides its parts, and what has no parent is nowhere', () => {
  // A state left out becomes 1. Row 2 is hidden and takes 21 along, 12 is hidden itself, and 99
  // names a parent that is not in the list. 1111 lies a level too deep to be kept.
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

test('WeChat pays what the balance does not, whatever is tapped and typed', () => {
  // b and w are taps on the balance and on WeChat, a number is a new sum.
  const cases: [steps: string, ways: string][] = [
    ['10', 'WeChat'],
    ['10 w', 'WeChat'],
    ['10 b', 'balance'],
    ['10 b b', 'WeChat'],
    ['10 b w', 'WeChat'],
    ['30 b', 'balance'],
    ['30 b w', 'balance'],
    ['31 b', 'both 1'],
    ['31 b w', 'both 1'],
    ['31 b b', 'WeChat'],
    ['3 b 30.5 ', 'both 0.5'],
    ['3 b 30.5 30', 'balance'],
    ['3 30.5 3', 'WeChat'],
  ];
  for (const [steps, ways] of cases) {
    const funds = { usesBalance: false, amount: 0, balance: 30 };
    for (const step of steps.trim().split(' ')) {
      // Number('b') is NaN, so letters fall through to the tap. A new sum leaves the choice of the
      // balance alone: '3 b 30.5' therefore ends with 0.5 for WeChat.
      if (Number(step)) funds.amount = Number(step);
      else funds.usesBalance = afterTap(step === 'b' ? 'balance' : 'weChat', funds);
    }
    const rest = restOf(funds);
    const found = !funds.usesBalance ? 'WeChat' : usesWeChat(funds) ? `both ${rest}` : 'balance';
    assert.equal(found, ways, steps);
  }
});

test('titles that are numbers stand before the others, and notes below what an offer holds', () => {
  const line = (mainType: number, typeTitle: string, typeContent = '') => {
    return { mainType, typeTitle, typeContent, typeNumber: 0, typePrice: 0, isPrice: 0 };
  };
  // The note comes first here but has to end up last, and the two lines titled 面 have to share one
  // group although another stands between them.
  const parts = detailParts([
    line(2, '须知'),
    line(1, '面', 'a'),
    line(1, '2'),
    line(1, '面', 'b'),
    line(1, '1'),
  ]);
  const shown = parts.map(({ groups }) => groups.map(({ title, lines }) => `${title}${lines.length}`).join());
  assert.deepEqual(shown, ['11,21,面2', '须知1']);
});
