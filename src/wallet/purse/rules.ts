import { tokens } from '../../account/personal/figures';
import { accMul, dcmAdd, dcmSub, roundFixed } from '../../shell/values/money';

/** How many units make a token. What the token chain keeps comes in units; what members type are whole tokens. */
export const unitsOfToken = 10 ** 12;

/** Units as tokens, with four decimals at most. */
export const calcNumber = (units: number | string): number => tokens(Number(units));

/** The operator's settings for the token wallet. */
export interface TokenSettings {
  /** The least and the most tokens that one may send. */
  minimum: number;
  maximumDaily: number;
  /** The fee: so many percent of the tokens, and so many tokens more. */
  minersFees: number;
  minersFeesNum: number;
  /** A small quota that anybody may try a release with, between two instants in ms. */
  specialMiniNumber: number;
  specialStartTime: number;
  specialEndTime: number;
}

const step = 100;

/** What it costs to send tokens, and what arrives of them. */
export function costOfSending(
  amount: number | string,
  { minersFees, minersFeesNum }: TokenSettings,
): { fee: number; received: number } {
  if (!(Number(amount) >= step)) return { fee: minersFeesNum, received: 0 };
  const fee = dcmAdd(accMul(accMul(amount, minersFees), 0.01), minersFeesNum);
  return { fee, received: dcmSub(amount, fee) };
}

/** Why so many tokens cannot be sent; nothing when they can. */
export function sendingFault(
  amount: string,
  { minimum, maximumDaily }: TokenSettings,
  available: number,
): string | undefined {
  const number = Number(amount);
  if (!amount.trim() || Number.isNaN(number)) return '请输入转出数量';
  if (number < minimum || number > maximumDaily) return `转出数量需在${minimum}~${maximumDaily}之间`;
  if (number > available) return '转出数量超过你的最大Token值';
  return number % step ? '转出数量必须是100的倍数' : undefined;
}

/** A quota that becomes tokens, a part of it each day. */
export interface Release {
  id: number;
  orderNumber: string;
  allOptionPoints: number;
  surplusOptionPoints: number;
  /** In thousandths of the whole a day: the usual ratio, and the one that holds until `releaseEndTime`. */
  releaseRatio: number;
  accelerateReleaseRatio: number;
  releaseEndTime: number;
  releasedDays: number;
  /** The tokens that it has brought, in units. */
  monoCertificate: number;
  createTime: number;
}

const smallest = 10 ** 4;

/** How a release goes on: what it releases a day, and how many days are left. None are known while it stands still. */
export function courseOf(release: Release, now: number): { daily: number; daysLeft: number | null } {
  const { allOptionPoints, surplusOptionPoints, releaseEndTime } = release;
  const ratio = now < releaseEndTime ? release.accelerateReleaseRatio : release.releaseRatio;
  const thousandfold = accMul(allOptionPoints, ratio);
  const daily = roundFixed(accMul(thousandfold, 0.001), 6);
  if (!(thousandfold > 0)) return { daily, daysLeft: null };
  // Whole numbers divide without the errors of binary fractions, which would cost a day.
  const left = Math.round(surplusOptionPoints * smallest) * 1000;
  return { daily, daysLeft: Math.floor(left / Math.round(thousandfold * smallest)) };
}

export interface Offer {
  value: number;
  text: string;
}

const thousand = 1000;

/** What a member may release of the quota that he holds: whole thousands, and for a while a small one to try it. */
export function offersOf(
  held: number,
  { specialMiniNumber, specialStartTime, specialEndTime }: TokenSettings,
  running: Pick<Release, 'allOptionPoints'>[],
  now: number,
): Offer[] {
  const isTrying = running.some(({ allOptionPoints }) => allOptionPoints < thousand);
  const canTry =
    specialMiniNumber > 0 &&
    held >= specialMiniNumber &&
    specialStartTime <= now &&
    now <= specialEndTime &&
    !isTrying;
  const thousands = Array.from({ length: Math.max(Math.floor(held / thousand), 0) }, (_, place) => {
    const value = (place + 1) * thousand;
    return { value, text: String(value) };
  });
  const trial = { value: specialMiniNumber, text: `${specialMiniNumber}(限时体验)` };
  return canTry ? [trial, ...thousands] : thousands;
}

export interface Acceleration {
  /** By how many thousandths more is released a day. */
  by: number;
  /** In red packets. */
  cost: number;
  isPossible: boolean;
}

/** How a release may be accelerated: up to the ceiling of the member's level, by one who keeps at least a red packet. */
export const accelerationsOf = (
  { surplusOptionPoints, accelerateReleaseRatio }: Release,
  ceiling: number,
  packets: number,
): Acceleration[] =>
  [1, 2, 3, 4].map((by) => {
    const cost = accMul(surplusOptionPoints, by);
    return { by, cost, isPossible: dcmAdd(accelerateReleaseRatio, by) <= ceiling && packets > cost };
  });

/** A part of a whole in percent, with four decimals at most. */
export const shareOf = (part: number, all: number): number => (all ? roundFixed((part / all) * 100, 4) : 0);

/** Tokens that are set aside for a number of days and bring a dividend. */
export interface PledgeTerm {
  id: number;
  days: number;
  pledgeDescribe: string;
  /** What all members have pledged. */
  pledgeNumber: number;
  miniPledgeNumber: number;
  miniRedeemNumber: number;
}

const day = 86_400_000;

/** How a pledge stands: what can be redeemed once it has ended, and before that how long it has lasted. */
export function pledgeState(
  { days, endTime, surplusPledgeNumber }: { days: number; endTime: number; surplusPledgeNumber: number },
  now: number,
): string {
  const sinceEnd = (now - endTime) / day;
  return sinceEnd >= 0 ? `可赎回：${surplusPledgeNumber}` : `已质押${Math.trunc(Number(days) + sinceEnd)}天`;
}

/** Why so many tokens cannot be pledged or redeemed; nothing when they can. `word` says which of the two. */
export function amountFault(
  typed: string,
  word: '质押' | '赎回',
  { least, most }: { least: number; most: number },
): string | undefined {
  if (!typed.trim() || Number.isNaN(Number(typed))) return `请填写${word}数量`;
  const wholes = Math.trunc(Number(typed));
  if (wholes < least || !(Number(typed) > 0)) return `${word}数量不能小于${least}`;
  return wholes > most ? `${word}数量不能大于可${word}数量` : undefined;
}
