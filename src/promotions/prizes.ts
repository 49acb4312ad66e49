import type { Icon } from 'shell';

/** What can be won in an activity. */
export interface Prize {
  /** Its place among the activity's prizes, from 0. */
  prize_sort: number;
  prize_name: string;
}

/** A prize that a member has won. */
export interface WonPrize {
  prizes_id: number;
  prize_name: string;
}

/** The prize that is none, by its number and by its name. */
export const consolation = { prizes_id: 6, prize_name: '谢谢参与' };

export const isRealPrize = ({ prizes_id }: WonPrize) => Number(prizes_id) !== consolation.prizes_id;

const pictures: [words: RegExp, picture: Icon][] = [
  [/谢谢/, 'bouquet'],
  [/红包/, 'red-envelope'],
  [/券/, 'ticket'],
  [/期权/, 'gem-stone'],
  [/月饼/, 'moon-cake'],
  [/手机/, 'mobile-phone'],
  [/茶/, 'teapot'],
  [/围巾/, 'scarf'],
  [/蜂蜜/, 'honey-pot'],
];

/** The operator chooses the prizes. One that has no picture here is a surprise. */
export const pictureOf = (prize_name: string): Icon =>
  pictures.find(([words]) => words.test(prize_name))?.[1] ?? 'wrapped-gift';

/** "2 * 手工月饼、10元红包" */
export function wonText(won: readonly WonPrize[]): string {
  const counts = new Map<string, number>();
  for (const { prize_name } of won) counts.set(prize_name, (counts.get(prize_name) ?? 0) + 1);
  return [...counts].map(([name, count]) => (count === 1 ? name : `${count} * ${name}`)).join('、');
}

/** When an activity begins and ends: "2027/09/21 00:00:00", by the phone's clock. */
export type Period = readonly [begin: string, end: string];

export function stateOf([begin, end]: Period, now = Date.now()): 'coming' | 'open' | 'over' {
  if (now < Date.parse(begin)) return 'coming';
  return now > Date.parse(end) ? 'over' : 'open';
}

/** How many characters fit into a line of a wheel's sector, which has two. Digits are half as wide. */
const lineLength = 6;
const lengthOf = (pieces: string[]) => pieces.join('').replace(/[\d.]{1,2}/g, '0').length;

/** A prize's name for its sector: no number is broken, and a name that is too long ends in "…". */
export function linesOf(prize_name: string): string[] {
  const lines: string[][] = [[]];
  for (const piece of prize_name.match(/[\d.]+|./gu) ?? []) {
    const line = lines[lines.length - 1] ?? [];
    if (!line.length || lengthOf([...line, piece]) <= lineLength) line.push(piece);
    else lines.push([piece]);
  }
  const [, second, third] = lines;
  if (second && third) {
    while (second.length > 1 && lengthOf(second) >= lineLength) second.pop();
    second.push('…');
  }
  return lines.slice(0, 2).map((line) => line.join(''));
}
