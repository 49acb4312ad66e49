import { effect, signal } from '@preact/signals';
import {
  ask,
  askList,
  isRefused,
  back as leavePage,
  passing,
  Refusal,
  randomString,
  send,
  stored,
  tell,
  toast,
  whole,
} from 'shell';
import { keepUnsent } from '../../ui/forms/unsent';
import { oneAtATime } from '../../ui/one-at-a-time';
import { outcome, sendOnce } from '../../ui/outcome';
import { confirm } from '../../ui/over/dialog';
import { type Needed, needed } from '../../ui/waiting/needed';
import { type Game, getRankingList, getThisGameAnswer, type Player } from '../quiz';
import {
  attemptsLeft,
  blankDetail,
  blankProblem,
  countdown,
  endOf,
  isOver,
  isResumed,
  type Limit,
  limitOf,
  type Problem,
  type ProblemDetail,
  readyPlace,
} from './rules';

/** What the page shows; nothing until it knows whether a game is on. */
export const view = signal<'grid' | 'answer' | 'games' | 'ranking' | null>(null);

/** What lies over the page: what has become of an answer or a try, the hints, or the choice of a limit. */
export const inFront = signal<'success' | 'failure' | 'over' | 'tips' | 'restrict' | null>(null);

/** The game that is on or, among past ones, the one whose ranking is open. */
const gameAnswerId = signal(0);
export const problemList = signal<Problem[]>([]);
export const ranking = signal<Needed<Player[]> | null>(null);

export const problemIndex = signal(0);
export const answerDetail = signal<Needed<ProblemDetail> | null>(null);
/** What the player has typed or chosen. */
export const given = signal('');

/** The limit of the open problem, and what is left of it. */
export const restrictionType = signal<Limit>('1,2');
export const frequency = signal(0);
export const timeLeft = signal('');
export const is_overtime = signal(false);

/** The hints of the open problem that the player has seen. */
export const hintsSeen = signal<{ remind: string }[]>([]);

export const openProblem = (): Problem | undefined => problemList.value[problemIndex.value];

/** The games, past ones too, the latest first. */
export const games = needed(async () => {
  const found = await ask<{ records?: Game[] } | null>('gameAnswer/iPage', { page: 1, perpage: 10 });
  return found?.records ?? [];
});

/** The game that was on when the page last asked; 0 between two games. */
let current = 0;

export const start = needed(async () => {
  const game = await getThisGameAnswer();
  current = game?.id ?? 0;
  if (!game) return setGameAnswer();
  gameAnswerId.value = game.id;
  problemList.value = await getProblemList();
  answer_init();
});

// Where another view shows than the answer's, a reload doesn't lead back into a problem.
effect(() => {
  if (view.value === 'answer') stored.set('answerPart', 'answerPart2');
  else if (view.value) stored.remove('answerPart');
});

async function getProblemList(): Promise<Problem[]> {
  const fields = { gameAnswerId: gameAnswerId.value };
  const problems = await askList<Problem>('phone/gameAnswerProblem/getProblemList', fields);
  return problems.map((problem) => whole(blankProblem, problem));
}

/** For who comes back to the grid or the games: another game may have begun meanwhile. */
export async function renew(): Promise<void> {
  const shown = view.value;
  if (shown !== 'grid' && shown !== 'games') return;
  const game = await getThisGameAnswer();
  if (view.value !== shown) return;
  if ((game?.id ?? 0) !== current) await start.ask();
  else if (shown === 'grid') await renewProblems();
  else await games.ask();
}

export async function renewProblems(): Promise<void> {
  problemList.value = await getProblemList();
}

/** Shows the grid, or the problem in which the player was when the page was loaded again. */
function answer_init(): void {
  const left = { answerPart: stored.text('answerPart'), answer_flag: passing.text('answer_flag') };
  if (isResumed(left, problemList.value)) answer_ready();
  else view.value = 'grid';
  keepUnsent({ given });
}

/** Opens the problem whose turn it is. */
export function answer_ready(): void {
  problemIndex.value = readyPlace(problemList.value);
  const id = openProblem()?.id;
  if (!id) return;
  passing.remove('answer_flag');
  given.value = '';
  const detail: Needed<ProblemDetail> = needed(() =>
    getProblemDetail(id).catch(async (reason) => {
      // Else its words would stand in the place of the problem, which nobody sees any more.
      if ((await leaveEnded(reason)) && !detail.answer.value) tell(reason);
      throw reason;
    }),
  );
  answerDetail.value = detail;
  view.value = 'answer';
  detail.answer.subscribe((found) => found && answerDetail.value === detail && setProblemDetail(found));
  detail.ask();
  setAnswerRank();
}

async function getProblemDetail(problemId: number): Promise<ProblemDetail> {
  return whole(
    blankDetail,
    await send<ProblemDetail>('phone/gameAnswerProblem/getProblemDetail', { problemId }),
  );
}

/** Begins the limit that holds for the player, or has him choose one. */
function setProblemDetail(detail: ProblemDetail): void {
  clearInterval(timer);
  restrictionType.value = limitOf(detail);
  frequency.value = attemptsLeft(detail);
  is_overtime.value = false;
  if (restrictionType.value === 1) _countdown(endOf(detail));
  else if (restrictionType.value === '1,2') inFront.value = 'restrict';
  else if (!frequency.value) runOut();
}

let timer: ReturnType<typeof setInterval>;
/** The seconds that the player has seen pass. Who finds his time over at the first is not told so before he asks. */
let calc_x = 0;

function _countdown(end: number): void {
  const tick = () => {
    const now = Date.now();
    calc_x += 1;
    timeLeft.value = countdown(end, now);
    if (now < end) return;
    clearInterval(timer);
    runOut(calc_x > 1);
  };
  timer = setInterval(tick, 1000);
  tick();
}

function runOut(isNews = true): void {
  is_overtime.value = true;
  if (isNews && view.value === 'answer') inFront.value = 'over';
}

/** What somebody does in a problem. */
const inGame = <Given extends unknown[]>(work: (...given: Given) => Promise<void>) =>
  oneAtATime(async (...given: Given) => {
    try {
      await work(...given);
    } catch (reason) {
      await leaveEnded(reason);
      throw reason;
    }
  });

/** The mall refuses whatever belongs to a game that has ended meanwhile. Then the player leaves the problem. */
async function leaveEnded(reason: unknown): Promise<boolean> {
  if (!isRefused(reason)) return false;
  const game = await getThisGameAnswer().catch(() => undefined);
  if (game === undefined || game?.id === current || view.value !== 'answer') return false;
  leaveProblem();
  return true;
}

export const setRestrict = inGame(async (kind: 1 | 2 | undefined) => {
  const problem = openProblem();
  const detail = answerDetail.value;
  if (!problem || !detail) return;
  if (!kind) return toast('请选择限制类型', 1000);
  await outcome(send('phone/gameAnswerProblem/save', { problemId: problem.id, restrictionType: kind }), {
    find: async () => limitOf(await getProblemDetail(problem.id)) === kind,
  });
  toast('设置成功', 1000);
  inFront.value = null;
  // The time begins with the choice.
  await detail.ask();
});

/** By these words the mall says that an answer is wrong. Anything else is a failure. */
const wrong = '不好意思打错了!';
type Verdict = 'right' | 'wrong';

/** The answer of which nobody knows yet whether it has arrived. Sent again, it is still the same one. */
let unsettled: { of: string; mark: string } | undefined;

async function judge(problemId: number, answer: string): Promise<Verdict> {
  const left = frequency.value;
  const of = `${problemId} ${answer}`;
  if (unsettled?.of !== of) unsettled = { of, mark: randomString() };
  const fields = { problemId, answer, idempotency_key: unsettled.mark };
  const sending = send('phone/gameAnswerUser/insertUserAnswer', fields).then(
    (): Verdict => 'right',
    (reason): Verdict => {
      if (reason instanceof Refusal && reason.message === wrong) return 'wrong';
      throw reason;
    },
  );
  const find = async (): Promise<Verdict | undefined> => {
    const problems = await getProblemList();
    if (problems.some(({ id, successful }) => id === problemId && successful)) return 'right';
    const isCounted = restrictionType.value === 2 && attemptsLeft(await getProblemDetail(problemId)) < left;
    return isCounted ? 'wrong' : undefined;
  };
  const verdict = await outcome(sending, { find });
  unsettled = undefined;
  return verdict;
}

export const insertUserAnswer = inGame(async () => {
  const problem = openProblem();
  const detail = answerDetail.value;
  if (!problem || !detail?.answer.value) return;
  if (is_overtime.value) {
    inFront.value = 'over';
    return;
  }
  if (!given.value)
    return toast(detail.answer.value.type === 1 ? '请先作答，再提交!' : '请选择答案，再提交!', 1000);
  const verdict = await judge(problem.id, given.value);
  // He has gone back to the grid meanwhile.
  if (answerDetail.value !== detail) return renewProblems();
  show_result(verdict, problem);
});

function show_result(verdict: Verdict, solved: Problem): void {
  passing.set('answer_flag', verdict === 'right' ? '1' : '0');
  inFront.value = verdict === 'right' ? 'success' : 'failure';
  if (verdict === 'right') {
    clearInterval(timer);
    problemList.value = problemList.value.map((problem) =>
      problem === solved ? { ...problem, successful: 1 } : problem,
    );
  } else if (restrictionType.value === 2) {
    frequency.value -= 1;
    if (frequency.value <= 0) runOut();
  }
}

/** Closes what is said of an answer. A right one leads on: to the next problem, or to the rankings after the last. */
export function closeResult(): void {
  const isSolved = inFront.value === 'success';
  inFront.value = null;
  if (!isSolved) return;
  if (readyPlace(problemList.value) >= 0) return answer_ready();
  calc_x = 0;
  setGameAnswer();
}

/** A fresh try, for compasses. */
export const resetAnswer = inGame(async () => {
  const problem = openProblem();
  const detail = answerDetail.value;
  if (!problem || !detail) return;
  inFront.value = null;
  if (!(await confirm(`重新答题将扣除${problem.consumeCompass}个指南针！`))) return;
  const fields = { problemId: problem.id };
  await sendOnce('phone/gameAnswerProblem/resetProblem', fields, {
    wish: `${problem.id} ${detail.answer.value?.seeTime}`,
    find: async () => !isOver(await getProblemDetail(problem.id), Date.now()),
  });
  passing.remove('answer_flag');
  given.value = '';
  await Promise.all([detail.ask(), setAnswerRank()]);
});

const getCanSeeRemind = (problemId: number) =>
  askList<{ remind: string }>('phone/gameAnswerUserremind/getCanSeeRemind', { problemId });

export const showTips = inGame(async () => {
  const problem = openProblem();
  const detail = answerDetail.value;
  if (!problem) return;
  inFront.value = null;
  const seen = await getCanSeeRemind(problem.id);
  if (answerDetail.value !== detail) return;
  hintsSeen.value = seen;
  inFront.value = 'tips';
});

/** The hint that the player can take next. */
export const nextHint = () => answerDetail.value?.answer.value?.answerReminds[hintsSeen.value.length];

export const obtainRemind = inGame(async () => {
  const problem = openProblem();
  const next = nextHint();
  const seen = hintsSeen.value;
  if (!problem || !next) return;
  if (!(await confirm(`获取提示需要扣除${next.consumeCompass}个指南针！是否获取？`))) return;
  const fields = { remindId: next.id, gameAnswerId: gameAnswerId.value };
  const hint = await sendOnce<{ remind: string }, { remind: string } | undefined>(
    'phone/gameAnswerUserremind/obtainRemind',
    fields,
    { wish: true, find: async () => (await getCanSeeRemind(problem.id))[seen.length] },
  );
  if (hintsSeen.value === seen) hintsSeen.value = [...seen, hint];
});

let ranked = 0;

/** Asks for the ranking of the open game. That of the same game stays until the new one is there. */
async function setAnswerRank(): Promise<void> {
  const game = gameAnswerId.value;
  if (ranked !== game) ranking.value = needed(() => getRankingList(game));
  ranked = game;
  await ranking.value?.ask();
}

export function setGameAnswer(): void {
  view.value = 'games';
  games.ask();
}

export function seeAnswerRank({ id }: Game): void {
  gameAnswerId.value = id;
  view.value = 'ranking';
  setAnswerRank();
}

/** Back to the grid. To the mall the player's time goes on. */
export function leaveProblem(): void {
  clearInterval(timer);
  calc_x = 0;
  inFront.value = null;
  answerDetail.value = null;
  view.value = 'grid';
  renew();
}

/** Undoes one step, and leaves the page after the first. */
export async function back(): Promise<void> {
  if (view.value === 'answer') {
    if (await confirm('您正在答题，确定要后退吗？')) leaveProblem();
  } else if (view.value === 'ranking') view.value = 'games';
  else leavePage();
}
