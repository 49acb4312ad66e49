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
