import { timeTo } from '../../ui/texts/time-to';

/** One of a game's problems, as the grid shows it. */
export interface Problem {
  id: number;
  /** The member has solved it. */
  successful: number;
  firstImage: string;
  endImage: string;
  /** What a fresh try costs after the limit, in compasses. */
  consumeCompass: number;
}

/** 1: so much time, 2: so many attempts, "1,2": the player has yet to choose one of them. */
export type Limit = 1 | 2 | '1,2';

export interface ProblemDetail {
  /** 1: the answer is typed, else it is one of the choices. */
  type: number;
  problem: string;
  answerAnswers: { answer: string }[];
  restrictionType: string;
  /** What holds for the member himself: his limit, once he has one, and the attempts that he has left. */
  answerSee: { restrictionType: string; surplusFrequency: number };
  /** When his time began, in ms, and how long it lasts. */
  seeTime: number;
  answerTime: number;
  frequency: number;
  /** The hints in their order, with their price in compasses. */
  answerReminds: { id: number; consumeCompass: number }[];
}

export const blankProblem: Partial<Problem> = {
  id: 0,
  successful: 0,
  firstImage: '',
  endImage: '',
  consumeCompass: 0,
};

export const blankDetail: Partial<ProblemDetail> = {
  type: 0,
  problem: '',
  answerAnswers: [{ answer: '' }],
  restrictionType: '',
  answerSee: { restrictionType: '', surplusFrequency: 0 },
  seeTime: 0,
  answerTime: 0,
  frequency: 0,
  answerReminds: [{ id: 0, consumeCompass: 0 }],
};

/** The cells of the grid, by their names. */
export const listID = ['一', '二', '三', '四', '五', '六', '七', '八', '九'];

export interface Cell {
  state: 'success' | 'ready' | 'locked';
  text: string;
  image: string;
}

/** The place of the problem whose turn it is, or -1 when all are solved, also where there are fewer than nine. */
export const readyPlace = (problems: readonly Problem[]): number =>
  problems.slice(0, listID.length).findIndex(({ successful }) => !successful);

export function cellsOf(problems: readonly Problem[]): Cell[] {
  const ready = readyPlace(problems);
  return listID.map((_, place) => {
    const problem = problems[place];
    if (problem?.successful) return { state: 'success', text: '闯关成功', image: problem.endImage };
    const image = problem?.firstImage ?? '';
    return place === ready
      ? { state: 'ready', text: '开始答题', image }
      : { state: 'locked', text: '', image };
  });
}

/** Whether a page that is loaded again leads back into the problem in which its player was. */
export const isResumed = (
  { answerPart, answer_flag }: { answerPart: string | null; answer_flag: string | null },
  problems: readonly Problem[],
): boolean => answerPart === 'answerPart2' && answer_flag !== '1' && readyPlace(problems) >= 0;

/** The limit in force: the one that the member has himself counts before that of the problem. */
export function limitOf({ restrictionType, answerSee }: ProblemDetail): Limit {
  const kind = Number(answerSee.restrictionType || restrictionType);
  return kind === 1 || kind === 2 ? kind : '1,2';
}

export const attemptsLeft = ({ answerSee }: ProblemDetail): number =>
  Number(answerSee.restrictionType) === 2 ? Math.max(answerSee.surplusFrequency, 0) : 0;

export const endOf = ({ seeTime, answerTime }: ProblemDetail): number => seeTime + answerTime;

/** Whether the member's try has ended, so that only a fresh one leads on. */
export function isOver(detail: ProblemDetail, now: number): boolean {
  const limit = limitOf(detail);
  return limit === 1 ? now >= endOf(detail) : limit === 2 && !attemptsLeft(detail);
}

/** The time left to the nearest second. */
export const countdown = (end: number, now: number): string => timeTo(Math.max(end, now) + 500, now);
