import { accMul, dcmAdd, inYuan, roundFixed } from '../../shell/values/money';
import type { Figure } from '../balances/figures';

/** What the mall allows and charges when one member gives to another, for each balance. */
export interface TransferRule {
  /** Sums are a multiple of this, and between the least and the greatest. */
  hz_multiple: number;
  zd_number: number;
  zg_number: number;
  /** Sums that are always allowed, joined by ","; "-1" when there are none. */
  wkh_number: string;
  /** What the sender pays for it, in percent of the sum. */
  hz_money: number;
  remark: string;
}

/** A balance that members give to one another. */
export interface TransferKind {
  /** What the mall calls it here. */
  je_jf_type: 1 | 2 | 3 | 4;
  word: string;
  figure: Figure;
  /** More than the phone knows of is refused before the mall is asked. */
  isBounded?: true;
  /** What it says when it asks once more. */
  title: string;
  /** An amount as it is written beside text. */
  written: (amount: number) => string;
  /** What is charged of a fee, and of the whole; the mall rounds in the same way. */
  rounded: { fee: (amount: number) => number; total: (amount: number) => number };
}

const toCents = (amount: number) => roundFixed(amount, 2);
const exactly = (amount: number) => amount;
const inYuanSigns = (amount: number) => `￥${inYuan(amount)}`;

export const cash: TransferKind = {
  je_jf_type: 1,
  word: '余额',
  figure: 'user_balance',
  title: '确认付款',
  written: inYuanSigns,
  rounded: { fee: toCents, total: toCents },
};

export const redPackets: TransferKind = {
  je_jf_type: 2,
  word: '红包',
  figure: 'user_integral',
  isBounded: true,
  title: '确认转账',
  written: (amount) => `${amount}红包`,
  rounded: { fee: exactly, total: Math.floor },
};

export const options: TransferKind = {
  je_jf_type: 3,
  word: '期权',
  figure: 'option_stock',
  title: '确认转账',
  written: String,
  rounded: { fee: Math.floor, total: Math.floor },
};

/** Its fee lies inside the sum: the sender gives no more than that, and who gets it has less. */
export const contribution: TransferKind = {
  je_jf_type: 4,
  word: '贡献度',
  figure: 'user_contribute',
  title: '确认转赠',
  written: inYuanSigns,
  rounded: { fee: toCents, total: toCents },
};

/** What a sum costs the sender: the fee, and all that leaves his balance. */
export function costOf(
  { je_jf_type, rounded }: TransferKind,
  number: number,
  { hz_money }: Pick<TransferRule, 'hz_money'>,
): { fee: number; total: number } {
  const fee = accMul(accMul(number, hz_money), 0.01);
  const isInside = je_jf_type === contribution.je_jf_type;
  return { fee: rounded.fee(fee), total: rounded.total(isInside ? number : dcmAdd(number, fee)) };
}

/** Why the rule does not allow a sum; nothing when it does. */
export function transferRuleCheck(rule: TransferRule, number: number, word: string): string | undefined {
  const { hz_multiple: step, zd_number: least, zg_number: greatest, wkh_number: listed } = rule;
  const always = !listed || Number.parseInt(listed, 10) === -1 ? [] : listed.split(',');
  const isInRange = (sum: number) =>
    least >= 0 && greatest >= 0 && least <= sum && sum <= greatest && sum % step === 0;
  if (always.includes(String(number)) || isInRange(number)) return undefined;

  const range = `${step}的倍数且必须在${least}~${greatest}之间!`;
  const start = `转出${word}可以是`;
  if (always.length > 1) return `${start}${listed}中的一个或者是${range}`;
  // One that the range allows as well needs no mention.
  if (!always.length || isInRange(Number(listed))) return start + range;
  return `${start}${listed}或者${range}`;
}
