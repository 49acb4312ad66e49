/*
 * Checks the quiz rules of ./rules: the cells that a game draws, when a reload resumes a problem,
 * which limit holds and when it ends, and how the countdown rounds. The tests run tables of cases
 * through the functions, and the current time is passed in as a number, so no real clock plays a
 * part.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { attemptsLeft, cellsOf, countdown, isOver, isResumed, limitOf, type ProblemDetail } from './rules';

/** "+" is solved, "-" is not. */
const game = (marks: string) =>
  [...marks].map((mark, place) => ({
    id: place + 1,
    successful: mark === '+' ? 1 : 0,
    firstImage: `first${place + 1}`,
    endImage: `end${place + 1}`,
    consumeCompass: 2,
  }));

test('the grid has nine cells, and one of them is ready as long as a problem is unsolved', () => {
  // The states are compared by first letter: success, ready, locked. In '+-+------' the second
  // cell is ready although the third is solved, as the first unsolved problem counts. Five
  // problems leave the last four cells locked, and once all five are solved none is ready.
  const cases: [marks: string, states: string][] = [
    ['---------', 'r l l l l l l l l'],
    ['+++------', 's s s r l l l l l'],
    ['+-+------', 's r s l l l l l l'],
    ['+++++++++', 's s s s s s s s s'],
    ['++++-', 's s s s r l l l l'],
    ['+++++', 's s s s s l l l l'],
    ['', 'l l l l l l l l l'],
  ];
  for (const [marks, states] of cases) {
    const drawn = cellsOf(game(marks)).map(({ state }) => state[0]);
    assert.equal(drawn.join(' '), states, marks);
  }
  // A solved cell takes endImage, the ready one firstImage. The third has no problem behind it and
  // stays empty.
  assert.deepEqual(cellsOf(game('+-')).slice(0, 3), [
    { state: 'success', text: '闯关成功', image: 'end1' },
    { state: 'ready', text: '开始答题', image: 'first2' },
    { state: 'locked', text: '', image: '' },
  ]);
});

test('a reload leads back into the open problem, unless it is solved', () => {
  // Only the flag '1', left by a right answer, prevents the return; '0' and null don't. In the
  // last two rows no unsolved problem remains to return to.
  const cases: [answerPart: string | null, answer_flag: string | null, marks: string, isResumed: boolean][] =
    [
      ['answerPart2', null, '+--------', true],
      ['answerPart2', '0', '+--------', true],
      ['answerPart2', '1', '+--------', false],
      [null, null, '+--------', false],
      ['answerPart2', null, '+++++++++', false],
      ['answerPart2', null, '+++', false],
    ];
  for (const [answerPart, answer_flag, marks, expected] of cases)
    assert.equal(isResumed({ answerPart, answer_flag }, game(marks)), expected, `${answer_flag} ${marks}`);
});

test('a try ends with its time or its attempts, by the limit that the member has', () => {
  const now = 1_000_000;
  // This try began 60,000 ms before `now` and lasts 60,001, so it has 1 ms left. The second case
  // cuts answerTime to 60,000 and is over, because the end itself already counts as over.
  const detail = (restrictionType: string, own: string, surplusFrequency = 0): ProblemDetail => ({
    type: 1,
    problem: '',
    answerAnswers: [],
    restrictionType,
    answerSee: { restrictionType: own, surplusFrequency },
    seeTime: now - 60_000,
    answerTime: 60_001,
    frequency: 3,
    answerReminds: [],
  });
  // The member's own limit goes before the problem's. Under a time limit the attempts count as 0,
  // even with a surplusFrequency of 5, and that 0 doesn't end the try.
  const cases: [ProblemDetail, limit: unknown, left: number, isOver: boolean][] = [
    [detail('1', ''), 1, 0, false],
    [{ ...detail('1', ''), answerTime: 60_000 }, 1, 0, true],
    [detail('2', '2', 1), 2, 1, false],
    [detail('2', '2', 0), 2, 0, true],
    [detail('1,2', ''), '1,2', 0, false],
    [detail('1,2', '1', 5), 1, 0, false],
    [detail('1,2', '2', 3), 2, 3, false],
  ];
  for (const [given, limit, left, over] of cases)
    assert.deepEqual([limitOf(given), attemptsLeft(given), isOver(given, now)], [limit, left, over]);
});

test('the countdown shows the nearest second, and its hours go on beyond a day', () => {
  // `countdown` adds 500 ms: 275,600 becomes 276,100 and 276,400 becomes 276,900, both 276 whole
  // seconds or 00:04:36. An end in the past is first raised to `now`, so -5000 shows zeros.
  const cases: [left: number, shown: string][] = [
    [276_000, '00:04:36'],
    [276_400, '00:04:36'],
    [275_600, '00:04:36'],
    [25 * 3_600_000, '25:00:00'],
    [93_784_000, '26:03:04'],
    [0, '00:00:00'],
    [-5000, '00:00:00'],
  ];
  for (const [left, shown] of cases) assert.equal(countdown(5_000_000 + left, 5_000_000), shown);
});
