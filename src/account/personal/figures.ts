import { accDiv, dcmAdd, inYuan, roundFixed } from '../../shell/values/money';
import type { AgentRecord } from '../../ui/agent';
import { matters, type Rights } from '../../ui/rights';
import { transformToChinese } from './numerals';
import type { Dividend, Fans, FansGoal } from './records';

/** The orders that wait in each of a member's lists, in the order of the shortcuts. */
export type Counts = number[];

/** The mall counts its orders in a record with a field for each list. Only their order is agreed. */
export const mallCounts = (record: Record<string, unknown> | undefined): Counts =>
  Object.values(record ?? {}).map(Number);

/** By the state of the order: the fifth shortcut is for refunds, and closed orders have none. */
export function allianceCounts(list: readonly { order_state: number; count: number }[]): Counts {
  const countOf = (state: number) =>
    Number(list.find(({ order_state }) => Number(order_state) === state)?.count ?? 0);
  return [1, 2, 3, 4, 6].map(countOf);
}

export const fansCount = ({ a, c, e }: Fans) => Number(a) + Number(c) + Number(e);

/** How far the member's team is on its way to his next level, in percent; null where there is nothing to reach. */
export function progressOf({
  sumTotalAmount,
  teamAllConsumption,
}: FansGoal): { width: string; label: string } | null {
  if (!Number(teamAllConsumption) || Number(teamAllConsumption) < 0) return null;
  const share = accDiv(sumTotalAmount || 0, teamAllConsumption ?? 0) * 100;
  const label = share > 100 ? '100%' : `${share.toFixed(1)}%`;
  return { width: `${Math.min(share, 100)}%`, label };
}

/** What the mall keeps in units of 10^-12 token. */
export const tokens = (units: number) => roundFixed(accDiv(units, 10 ** 12), 4);

export interface TokenAccount {
  availableTokenNumber?: number;
  getBalanceMap?: { free: number; reserved: number } | null;
}

/** What a member has in tokens: nothing while he has no account. */
export function tokensIn({ availableTokenNumber, getBalanceMap }: TokenAccount): number {
  if (availableTokenNumber !== undefined && availableTokenNumber !== null)
    return tokens(availableTokenNumber);
  return getBalanceMap ? tokens(dcmAdd(getBalanceMap.free, getBalanceMap.reserved)) : 0;
}

export function dividendText({ errorData, optionToken, optionBonus }: Dividend): string {
  if (errorData) return errorData;
  if (optionToken) return `恭喜您,成功领取${tokens(optionToken)}通证！`;
  return `恭喜您,成功领取${inYuan(optionBonus ?? 0)}元期权分红！`;
}

export type Period = 'day' | 'month';

/** The rankings that the member's level sees. */
export function rankingsOf(rights: Rights, usual: Period): Period[] {
  const codes: [Period, number][] = [
    ['day', matters.dayRanking],
    ['month', matters.monthRanking],
  ];
  if (codes.every(([, code]) => !rights.has(code))) return [usual];
  return codes.filter(([, code]) => rights.get(code)).map(([period]) => period);
}

export const placeText = (rank: number) => (rank > 10_000 ? '10000+' : `第${transformToChinese(rank)}名`);

/** How wide an area the agent's business covers, as the page with its figures calls it. */
export function agentType({
  operatGrade,
  city,
  region,
}: AgentRecord): 'agent' | 'province' | 'city' | 'region' {
  if (Number(operatGrade?.is_retail_store) === 1) return 'agent';
  if (!city) return 'province';
  return region ? 'region' : 'city';
}
