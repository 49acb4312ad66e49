import { createHash } from 'node:crypto';
import { accMul, roundFixed } from '../../src/shell/values/money';
import {
  courseOf,
  type PledgeTerm,
  type Release,
  type TokenSettings,
  unitsOfToken,
} from '../../src/wallet/purse/rules';
import type * as shown from '../../src/wallet/purse/terms';
import { refuse } from '../answer';
import { type Mall, type Member, partOf } from '../mall';

/** What a member has on the token chain, and how it came about. All lists begin with the latest. */
export interface TokenAccount {
  monoAccount: string;
  /** In units, as all that the chain keeps. */
  available: number;
  records: TokenRecord[];
  releases: Release[];
  pledges: Pledge[];
  redemptions: Redemption[];
}

export interface TokenRecord {
  id: number;
  createTime: number;
  /** 1 came in, 2 went out, 5 a dividend of a pledge, 6 released, 7 a dividend of options. */
  type: number;
  token: number;
  /** JSON text of the chain's answer: code 502 when it has failed. Empty until there is one. */
  result: string;
  /** Where it went. */
  target?: string;
  /** The release that it is of. */
  orderNumber?: string;
  pledgeConfigId?: number;
}

/** In whole tokens, as redemptions are. */
export interface Pledge extends shown.Pledge {
  pledgeConfigId: number;
}

export interface Redemption extends shown.Redemption {
  pledgeConfigId: number;
}

const day = 86_400_000;

export const terms: (PledgeTerm & { dailyDividend: number })[] = [
  term(1, 7, '每日分红万分之三，随用随取', 12_600, 0.0003),
  term(2, 30, '每日分红万分之五', 48_200, 0.0005),
  term(3, 90, '每日分红万分之八，适合长期持有', 96_500, 0.0008),
];

function term(id: number, days: number, pledgeDescribe: string, pledgeNumber: number, dailyDividend: number) {
  return {
    id,
    days,
    pledgeDescribe,
    pledgeNumber,
    miniPledgeNumber: 100,
    miniRedeemNumber: 10,
    dailyDividend,
  };
}

export const tokenSettings = partOf((): TokenSettings => {
  const now = Date.now();
  return {
    minimum: 100,
    maximumDaily: 5000,
    minersFees: 1,
    minersFeesNum: 2,
    specialMiniNumber: 100,
    specialStartTime: now - 5 * day,
    specialEndTime: now + 30 * day,
  };
});

/** By the id of the member. */
const accounts = partOf((mall) => {
  const found = new Map<number, TokenAccount>();
  for (const member of mall.members.values()) {
    if (member.user_contribute) found.set(member.id, settledIn(newAccount(member), member));
  }
  return found;
});

export const tokenAccountOf = (mall: Mall, { id }: Member) => accounts(mall).get(id);

export function openTokenAccount(mall: Mall, member: Member): TokenAccount {
  const account = accounts(mall).get(member.id) ?? newAccount(member);
  accounts(mall).set(member.id, account);
  return account;
}

export const accountAt = (mall: Mall, address: string) =>
  [...accounts(mall).values()].find(({ monoAccount }) => monoAccount === address);

const newAccount = ({ user_account }: Member): TokenAccount => ({
  monoAccount: `mt${createHash('sha256').update(user_account).digest('hex').slice(0, 44)}`,
  available: 0,
  records: [],
  releases: [],
  pledges: [],
  redemptions: [],
});

/** Members of the higher levels have had tokens for some days when the mall opens. */
function settledIn(account: TokenAccount, { star, user_contribute }: Member): TokenAccount {
  if (star < 4) {
    moveTokens(account, accMul(user_contribute, 0.0125) * unitsOfToken, { type: 1 });
    return account;
  }
  moveTokens(account, 1480 * unitsOfToken, { type: 1 });
  moveTokens(account, 7.654321 * unitsOfToken, { type: 7 });
  pledge(account, 1, 200);
  pledge(account, 2, 300);
  startRelease(account, 2000);
  for (let days = 0; days < 12; days += 1) passDay(account);
  return account;
}

/** Brings tokens into an account, or takes them out below 0, and writes that down. */
export function moveTokens(
  account: TokenAccount,
  units: number,
  record: Omit<TokenRecord, 'id' | 'createTime' | 'token' | 'result'>,
): void {
  take(account, -units);
  const id = account.records.length + 1;
  account.records.unshift({
    id,
    createTime: Date.now(),
    token: Math.abs(Math.round(units)),
    result: '',
    ...record,
  });
}

function take(account: TokenAccount, units: number): void {
  if (units > account.available) refuse('可用Token不足');
  account.available = Math.round(account.available - units);
}

export function startRelease(account: TokenAccount, allOptionPoints: number): void {
  const now = Date.now();
  const id = account.releases.length + 1;
  account.releases.unshift({
    id,
    orderNumber: `SF${now}${id}`,
    allOptionPoints,
    surplusOptionPoints: allOptionPoints,
    releaseRatio: 1,
    accelerateReleaseRatio: 1,
    releaseEndTime: now,
    releasedDays: 0,
    monoCertificate: 0,
    createTime: now,
  });
}

/** Accelerated, it goes on like that for a month. */
export function accelerate(release: Release, by: number): void {
  release.accelerateReleaseRatio += by;
  release.releaseEndTime = Date.now() + 30 * day;
}

/** Tokens that are set aside belong to the member, but he can't send them. */
export function pledge(account: TokenAccount, pledgeConfigId: number, pledgeNumber: number): void {
  const { days } = terms.find(({ id }) => id === pledgeConfigId) ?? refuse('质押期限不存在');
  take(account, pledgeNumber * unitsOfToken);
  const now = Date.now();
  account.pledges.unshift({
    id: account.pledges.length + 1,
    pledgeConfigId,
    createTime: now,
    pledgeNumber,
    surplusPledgeNumber: pledgeNumber,
    days,
    endTime: now + days * day,
  });
}

/** The pledges of a term, the oldest first. */
export const pledgesOf = ({ pledges }: TokenAccount, pledgeConfigId: number) =>
  pledges.filter((one) => one.pledgeConfigId === pledgeConfigId).reverse();

/** Those that have ended. */
export const endedPledges = (account: TokenAccount, pledgeConfigId: number) =>
  pledgesOf(account, pledgeConfigId).filter(({ endTime }) => endTime <= Date.now());

export function redeem(
  account: TokenAccount,
  pledgeConfigId: number,
  redeemNumber: number,
  from = endedPledges(account, pledgeConfigId),
): void {
  let missing = redeemNumber;
  for (const one of from) {
    const part = Math.min(one.surplusPledgeNumber, missing);
    one.surplusPledgeNumber = cents(one.surplusPledgeNumber - part);
    missing = cents(missing - part);
  }
  const id = account.redemptions.length + 1;
  account.redemptions.unshift({ id, pledgeConfigId, createTime: Date.now(), redeemNumber, isToAccount: 0 });
}

const cents = (number: number) => roundFixed(number, 4);
const sum = (numbers: number[]) => cents(numbers.reduce((total, number) => total + number, 0));

/** What is being redeemed, and all that is set aside, which is more by that. */
export function frozenIn({ pledges, redemptions }: TokenAccount) {
  const redeemNumber = sum(redemptions.filter((one) => !one.isToAccount).map((one) => one.redeemNumber));
  const pledged = sum(pledges.map(({ surplusPledgeNumber }) => surplusPledgeNumber));
  return { redeemNumber, pledgeNumber: cents(pledged + redeemNumber) };
}

/** What a released quota of one brings in tokens. */
const tokensOfQuota = 0.5;

/** Lets a day pass: what there is grows a day older, and what is due on that day happens. */
export function passDay(account: TokenAccount): void {
  const { records, releases, pledges, redemptions } = account;
  const running = pledges.filter(({ endTime }) => endTime > Date.now());
  for (const one of [...records, ...releases, ...pledges, ...redemptions]) one.createTime -= day;
  for (const one of pledges) one.endTime -= day;
  for (const one of releases) one.releaseEndTime -= day;
  for (const one of releases) release(account, one);
  for (const { pledgeConfigId, surplusPledgeNumber } of running) {
    const { dailyDividend = 0 } = terms.find(({ id }) => id === pledgeConfigId) ?? {};
    const units = surplusPledgeNumber * dailyDividend * unitsOfToken;
    if (units) moveTokens(account, units, { type: 5, pledgeConfigId });
  }
  for (const one of redemptions.filter(({ isToAccount }) => !isToAccount)) {
    one.isToAccount = 1;
    take(account, -one.redeemNumber * unitsOfToken);
  }
}

/** The last day brings all that is left, so that a release ends on the day that its page names. */
function release(account: TokenAccount, one: Release): void {
  const { daily, daysLeft } = courseOf(one, Date.now());
  if (!one.surplusOptionPoints || daysLeft === null) return;
  const points = daysLeft <= 1 ? one.surplusOptionPoints : daily;
  const units = Math.round(points * tokensOfQuota * unitsOfToken);
  one.surplusOptionPoints = cents(one.surplusOptionPoints - points);
  one.releasedDays += 1;
  one.monoCertificate += units;
  moveTokens(account, units, { type: 6, orderNumber: one.orderNumber });
}
