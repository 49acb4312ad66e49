/*
 * Holds the quiz of a mall: its problems, the game that runs now and twelve past ones, with
 * invented plays so that the rankings are not empty. quizOf builds all of it from the rows and the
 * members, with scatter deciding who played and how far he came. playOf then gives the record of
 * one member in one game, to be changed in place, and rankingOf reads the same records.
 */
import type { Mall, Member } from '../mall';
import { partOf } from '../mall';
import { scatter } from './picks';

/** A problem of the quiz with its answer, which only the mall knows. */
export interface Problem {
  id: number;
  icon: string;
  problem: string;
  /**
   * Where there are choices, it is spelled exactly like one of them.
   */
  answer: string;
  /** None: the answer is typed. */
  choices: string[];
  /** 1 time, 2 attempts, "1,2" the player's choice. */
  restrictionType: '1' | '2' | '1,2';
  /** In ms. */
  answerTime: number;
  frequency: number;
  /** What a fresh try costs, in compasses. */
  consumeCompass: number;
  /**
   * Ids are the problem's with one more digit: 7010, 7011. An eleventh hint of problem 701 would
   * get 7020, the first of 702. Each hint costs one compass more than the one before.
   */
  hints: { id: number; remind: string; consumeCompass: number }[];
}

/**
 * Hints come last, so a row can have any number of them; choices have to be there even when empty.
 */
type ProblemRow = [
  icon: string,
  limit: Problem['restrictionType'],
  problem: string,
  answer: string,
  choices: string[],
  ...hints: string[],
];

/**
 * The order counts: ids are given by place from 701, and the invented players solve the problems
 * from the top. New rows go at the end if the ids are to stay.
 */
const rows: ProblemRow[] = [
  [
    'red-apple',
    '2',
    '苹果切开后放一会儿会变黄，怎样能让它慢一点？',
    '泡淡盐水',
    ['放在太阳下', '泡淡盐水', '撒一点糖', '放进微波炉'],
    '厨房里一定有它。',
  ],
  [
    'cooked-rice',
    '1',
    '一年两熟的稻子，先收的那一季叫什么？',
    '早稻',
    [],
    '两个字，第二个字是“稻”。',
    '它比晚稻早。',
  ],
  [
    'honey-pot',
    '1,2',
    '真正的蜂蜜到了冬天会怎样？',
    '结晶',
    ['变酸', '结晶', '冒泡', '变黑'],
    '它会变得像细砂。',
  ],
  [
    'teapot',
    '1',
    '龙井茶越早采越金贵，“明前茶”要赶在哪个节气之前采下？',
    '清明',
    ['立春', '惊蛰', '清明', '谷雨'],
    '它在四月初，前后常有细雨。',
    '这一天，人们踏青，也扫墓。',
    '它的名字里有“明”字。',
  ],
  ['shrimp', '2', '虾煮熟以后是什么颜色？', '红色', [], '和灯笼一样。'],
  [
    'grapes',
    '1,2',
    '葡萄表面的一层白霜是什么？',
    '果粉',
    ['农药', '灰尘', '果粉', '霉菌'],
    '它是葡萄自己长出来的。',
  ],
  ['moon-cake', '2', '月饼在哪个节日吃？', '中秋', ['端午', '中秋', '重阳', '元宵'], '那天的月亮最圆。'],
  ['pot-of-food', '1', '“关东煮”里最常见的白色蔬菜是什么？', '萝卜', [], '兔子也喜欢它。'],
  [
    'trophy',
    '1,2',
    '二十四节气里的最后一个是哪个？',
    '大寒',
    ['冬至', '小寒', '大寒', '霜降'],
    '一年里最冷的时候。',
  ],
];

const createProblems = (): Problem[] =>
  rows.map(([icon, restrictionType, problem, answer, choices, ...hints], place) => ({
    id: 701 + place,
    icon,
    problem,
    answer,
    choices,
    restrictionType,
    answerTime: 300_000,
    frequency: 3,
    consumeCompass: 2,
    hints: hints.map((remind, at) => ({ id: (701 + place) * 10 + at, remind, consumeCompass: at + 1 })),
  }));

/** How far a member has come with a problem. */
export interface Try {
  /** His limit, once he has one. */
  limit?: 1 | 2;
  since: number;
  left: number;
}

export interface Play {
  /** When he solved which problem. */
  solved: Map<number, number>;
  tries: Map<number, Try>;
  hints: Set<number>;
}

export interface Game {
  id: number;
  title: string;
  /**
   * By the member's id. Who has not played may have no entry.
   */
  plays: Map<number, Play>;
}

interface Quiz {
  /** Nothing between two games. */
  current?: Game;
  past: Game[];
  problems: Problem[];
}

const day = 86_400_000;
/**
 * Latest first: the place sets id and age, from 39, begun 15 days ago, down to 28, begun 180 days
 * ago.
 */
const titles = [
  '小寒',
  '冬至',
  '大雪',
  '小雪',
  '立冬',
  '霜降',
  '寒露',
  '秋分',
  '白露',
  '处暑',
  '立秋',
  '大暑',
];

export const quizOf = partOf((mall): Quiz => {
  const problems = createProblems();
  // The first member gets no invented plays and starts with a clean record.
  const others = [...mall.members.values()].slice(1);
  const gameOf = (id: number, title: string, since: number): Game => {
    // A scatter of 0 leaves the member out, so about one in three misses a game.
    const players = others.filter(({ user_account }) => scatter(`${user_account} ${title}`, 3));
    const playOf = ({ user_account }: Member): Play => {
      // From 1 to all 9 problems, one every 10 to 60 minutes. With a step of 30 minutes, three
      // problems are solved 0, 30 and 60 minutes after the start. Even nine take less than 8
      // hours, so the current game, a day old, has no solution in the future.
      const count = 1 + scatter(`${title} ${user_account}`, problems.length);
      const step = 600_000 + scatter(user_account + title, 3_000_000);
      const solved = problems.slice(0, count).map(({ id }, place) => [id, since + place * step] as const);
      return { solved: new Map(solved), tries: new Map(), hints: new Set() };
    };
    return { id, title, plays: new Map(players.map((member) => [member.id, playOf(member)])) };
  };
  const now = Date.now();
  return {
    current: gameOf(40, '大寒闯关', now - day),
    past: titles.map((title, place) => gameOf(39 - place, `${title}闯关`, now - (place + 1) * 15 * day)),
    problems,
  };
});

export function playOf(game: Game, { id }: Member): Play {
  // A new play is stored before it is returned; otherwise what the caller notes in it would be
  // lost.
  const play = game.plays.get(id) ?? { solved: new Map(), tries: new Map(), hints: new Set() };
  game.plays.set(id, play);
  return play;
}

/** Who has solved most stands first, and among equals who was there first. */
export function rankingOf({ members }: Mall, { plays }: Game) {
  // Plays without a solution go first: playOf leaves such entries, and the latest time of none
  // would be minus infinity. With 5 solved each, the one done at 9:30 stands before the one done
  // at 10:00. Ranking counts from 0.
  return [...plays]
    .filter(([, { solved }]) => solved.size)
    .map(([id, { solved }]) => ({
      user_account: members.get(id)?.user_account,
      user_name: members.get(id)?.user_name,
      user_head: members.get(id)?.user_head,
      count: solved.size,
      latest_time: Math.max(...solved.values()),
    }))
    .sort((one, other) => other.count - one.count || one.latest_time - other.latest_time)
    .map((row, ranking) => ({ ...row, ranking }));
}
