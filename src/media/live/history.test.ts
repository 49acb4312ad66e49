/*
 * Checks how a room's rows are joined with the mall's history after a break, and how a long
 * conversation is cut. The helpers write both sides as short strings in spoken order; the history
 * is then turned round, since the code under test expects the latest first.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { type ChatRow, latest, withHistory } from './history';
import type { KeptMessage } from './records';

/** "a1" is the message "a" with the mark "1"; "a" carries none. */
const kept = (...all: string[]): KeptMessage[] =>
  all
    .map(([message = '', mark]) => ({ type: 1, userName: '李雷', message, idempotency_key: mark }))
    .reverse();
/**
 * A row without a mark gets its place as key, so "random 1" is the second one.
 */
const rows = (...all: string[]): ChatRow[] =>
  all.map(([content = '', mark], place) => ({ key: mark ?? `random ${place}`, username: '李雷', content }));
const texts = (all: ChatRow[]) => all.map(({ content }) => content).join('');

test('after a break a viewer has all that was said, once', () => {
  const cases: [
    what: string,
    held: ChatRow[],
    last: string | undefined,
    history: KeptMessage[],
    all: string,
  ][] = [
    ['he comes in', rows('c3'), undefined, kept('a1', 'b2', 'c3'), 'abc'],
    [
      'between what he has heard before and after',
      rows('a1', 'd4'),
      '1',
      kept('a1', 'b2', 'c3', 'd4'),
      'abcd',
    ],
    ['without marks', rows('a', 'b', 'b'), 'random 1', kept('a', 'b', 'c', 'b'), 'abcb'],
    ['the last row is not kept', rows('a1', 'x9'), '9', kept('a1', 'b2'), 'axb'],
    ['nothing was said', rows('a', 'b'), 'random 1', kept('a', 'b'), 'ab'],
  ];
  // In the case without marks, the newest kept "b" pairs with the row after the break, and the
  // older "b" with the row before it, which leaves only "c" to add.
  for (const [what, held, last, history, all] of cases)
    assert.equal(texts(withHistory(held, history, last)), all, what);
});

test('who has come several times is named once, where he came last', () => {
  const come = (userName: string): KeptMessage => ({ type: 2, userName, message: '' });
  // Latest first, so the 韩梅 that counts is the one at the front, and she ends up below 李雷.
  const history = [come('韩梅'), ...kept('b'), come('韩梅'), come('own')];
  const all = withHistory([], history, undefined, 'own');
  assert.deepEqual(
    all.map(({ username, isjoin }) => [username, isjoin]),
    [
      ['李雷', undefined],
      ['韩梅', 1],
    ],
  );
});

test('a busy room keeps its notice and the latest rows, and finds its way back after a break', () => {
  const notice: ChatRow = { key: 'notice', username: '', content: '!', issystem: 1 };
  const marks = Array.from({ length: 300 }, (_, place) => `a${place}`);
  const busy = latest([notice, ...marks.map((key) => ({ key, username: '李雷', content: 'a' }))]);
  // Of 301 rows those from place 101 on stay, which is a100 because the notice takes place 0.
  assert.deepEqual([busy.length, busy[0]?.key, busy[1]?.key], [201, 'notice', 'a100']);
  // No row has the key "gone", so what was missed goes in right below the notice.
  assert.equal(texts(withHistory([notice, ...rows('c3')], kept('b2', 'c3'), 'gone')), '!bc');
});
