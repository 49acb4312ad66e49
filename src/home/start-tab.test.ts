/*
 * Checks the order of precedence for the first tab: address, then the tab left, then the mall's
 * choice.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { startTab } from './start-tab';

test('the home page starts where its address, the shopper or the mall wants it', () => {
  // '0' with '4' left gives 4. A `left` of '9' among 9 tabs is out of range, so `homePage` 1
  // decides.
  const cases: [p: string | undefined, left: string | null, count: number, tab: number][] = [
    [undefined, null, 9, 1],
    ['1', '4', 9, 0],
    ['12', null, 9, 8],
    ['0', '4', 9, 4],
    ['x', null, 9, 1],
    ['', '0', 9, 0],
    [undefined, '9', 9, 1],
    [undefined, 'x', 9, 1],
    [undefined, null, 1, 0],
    ['3', null, 0, 0],
  ];
  for (const [p, left, count, tab] of cases) {
    assert.equal(startTab({ p, left, homePage: 1 }, count), tab, `p=${p} left=${left} of ${count}`);
  }
});
