import type { Signal } from '@preact/signals';
import {
  askRecord,
  dcmSub,
  noAnswer,
  type PhoneUser,
  passOver,
  patchPhoneUser,
  phoneUser,
  set_phoneUser,
  stored,
  type UserRecord,
  unlessSilent,
} from 'shell';
import type { Taking } from '../outcome';
import { needed, noteMissing } from '../waiting/needed';
import { type PoolSums, poolsOf } from './pools';

/** The member with all that he has. The mall may leave out what doesn't concern him. */
export interface MemberRecord extends UserRecord, Partial<Balances> {
  user_sex?: number;
  user_follow?: number;
  user_favorite?: number;
  user_trail?: number;
  points_held?: number;
  /** 1: has applied for a shop of his own; 1: the application was approved. */
  is_uog?: number | string;
  uog_state?: number | string;
  /** How many regions of the alliance he runs. */
  alliancesAgentCount?: number;
  /** Between the two, in ms, his options bring a dividend. */
  option_start_time?: number;
  option_end_time?: number;
}

/** What he has beside the balances that every page knows. */
interface Balances {
  user_yj_money: number;
  cumulat_income: number;
  /** Today's earnings, which only a question with `is_zr_money` brings. */
  zr_money: number;
  expected_option_stock: number;
  agent_balance: number;
  yj_user_integral: number;
  alliances_money: number;
  alliances_agent_money: number;
}

/**
 * The member's own record, for every page that shows or moves what he has. Until it is there, and wherever it doesn't
 * matter how he came by it, pages read `phoneUser`, which it keeps up to date.
 */
export const userInfo = needed(() => findMember(1));

/** The questions about him are numbered, so that an older answer never replaces a newer one. */
let lastAsked = 0;
let lastAnswered = 0;

async function findMember(is_zr_money?: 1): Promise<MemberRecord> {
  lastAsked += 1;
  const turn = lastAsked;
  const id = phoneUser.value?.user_id;
  const question = { id, unixtime: Date.now(), is_zr_money };
  const record = await askRecord<MemberRecord>('phone/password/find_user_byid', question).catch(passOver);
  // Another member may have signed in meanwhile.
  if (stored.record('phoneUser')?.user_id !== id) throw noAnswer();
  if (turn < lastAnswered) return { ...(userInfo.answer.value ?? record), zr_money: record.zr_money };
  lastAnswered = turn;
  set_phoneUser(record);
  for (const name of ['is_uog', 'uog_state'] as const) stored.set(name, String(record[name] ?? ''));
  return record;
}

/** Brings the balances up to date after something has moved. Today's earnings are not among them. */
export async function refreshBalances(): Promise<void> {
  try {
    const record = await findMember();
    userInfo.answer.value = { ...record, zr_money: userInfo.answer.value?.zr_money };
    userInfo.isMissing.value = false;
  } catch (reason) {
    // It has moved. Only the page does not show it yet.
    noteMissing(userInfo, reason);
    unlessSilent(reason);
  }
}

/** The mall's bonus pools, of which he has his part. */
export const pools = needed(async () => {
  const sums = (question: { y: number; start_time?: number }) =>
    askRecord<PoolSums>('phone/rebate/find_rebate_pool', { x: 0, ...question });
  const [all, today] = await Promise.all([
    sums({ y: 1000 }),
    sums({ y: 500, start_time: new Date().setHours(0, 0, 0, 0) }),
  ]);
  return poolsOf(all, today);
});

/** What he can give to others, or turn into something else. */
export type Figure =
  'user_balance' | 'user_integral' | 'user_contribute' | 'option_stock' | 'goods_balance' | 'live_currency';

/** What he has of it, as the phone knows it. */
export const held = (figure: Figure): number => Number(phoneUser.value?.[figure] ?? 0);

/** The cash that can leave the mall or go to others: a part of it may be set aside for goods. */
export function freeCash(): number | undefined {
  const { user_balance, goods_balance } = phoneUser.value ?? {};
  return user_balance === undefined ? undefined : dcmSub(user_balance, goods_balance ?? 0);
}

/** For a form that takes `total` off a balance. */
export const fromBalance = (figure: Figure, total: number, number?: Signal<string>): Taking => ({
  lower: () => lower(figure, total),
  renew: refreshBalances,
  number,
});

function lower(figure: Figure, by: number): Promise<void> {
  // An answer that is on its way may be from before.
  lastAsked += 1;
  lastAnswered = lastAsked;
  const left: Partial<PhoneUser> = { [figure]: Math.max(dcmSub(held(figure), by), 0) };
  patchPhoneUser(left);
  if (userInfo.answer.value) userInfo.answer.value = { ...userInfo.answer.value, ...left };
  return refreshBalances();
}
