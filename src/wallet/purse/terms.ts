import { ask, askList, dcmAdd, type Fields, whole } from 'shell';
import type { PledgeTerm } from './rules';

const blankTerm: PledgeTerm = {
  id: 0,
  days: 0,
  pledgeDescribe: '',
  pledgeNumber: 0,
  miniPledgeNumber: 0,
  miniRedeemNumber: 0,
};

export async function getPledgeConfig(id?: string): Promise<PledgeTerm[]> {
  const terms = await askList<PledgeTerm>('phone/monoPledgeConfig/list', { id });
  return terms.map((term) => whole(blankTerm, term));
}

export interface Pledge {
  id: number;
  createTime: number;
  pledgeNumber: number;
  surplusPledgeNumber: number;
  /** How long it lasts, and until when. */
  days: number;
  endTime: number;
}

export interface Redemption {
  id: number;
  createTime: number;
  redeemNumber: number;
  /** 1: it is among the available tokens again. */
  isToAccount: number;
}

const everything = { page: 1, perpage: 1000 };

async function allOf<T>(path: string, question: Fields): Promise<T[]> {
  const answer = await ask<{ records: T[] | null } | null>(path, { ...question, ...everything });
  return answer?.records ?? [];
}

/** What the member still has pledged in a term; with `endTime` only what had ended by then. */
export async function get_allPledge(pledgeConfigId: number | string, endTime?: number): Promise<number> {
  const question = { type: 'pledgeList', pledgeConfigId, surplusPledgeNumber: 0, endTime };
  const pledges = await allOf<Pledge>('phone/monoPledgeList/page', question);
  return sum(pledges.map(({ surplusPledgeNumber }) => surplusPledgeNumber));
}

/** What of a term is being redeemed. */
export async function get_allRedeem(pledgeConfigId: number | string): Promise<number> {
  const question = { type: 'redeemList', pledgeConfigId };
  const redemptions = await allOf<Redemption>('phone/monoRedeemList/page', question);
  return sum(
    redemptions.filter(({ isToAccount }) => !Number(isToAccount)).map(({ redeemNumber }) => redeemNumber),
  );
}

const sum = (numbers: number[]) => numbers.reduce((total, number) => dcmAdd(total, number), 0);
