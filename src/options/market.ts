import { get_datetime } from '../shell/values/dates';
import { type Amount, accDiv, accMul, dcmSub, inYuan, roundFixed } from '../shell/values/money';
import type { MarketOrder, Option, OptionMerchant, PriceRecord, Side } from './records';

export const platform: Option = { merchantId: 0, merchantName: '平台期权' };

export const optionName = (merchantId: number | string, merchant?: OptionMerchant | null): string =>
  Number(merchantId) === 0 ? platform.merchantName : (merchant?.merchantName ?? '--');

/** What a member does who places an order of this side, and what another one does who deals with it. */
export const placing = (side: Side) => (side === 1 ? '买入' : '卖出');
export const answering = (side: Side) => (side === 1 ? '卖出' : '购买');

const cents = (yuan: Amount) => roundFixed(accMul(yuan, 100), 0);

/** How many options so much cash buys. Without a price it buys none. */
export function buyingPower(cash: Amount | undefined, unitPrice: Amount): number {
  const [has, price] = [cents(cash ?? 0), cents(unitPrice)];
  return has > 0 && price > 0 ? Math.floor(has / price) : 0;
}

/** What options cost together, or are worth. */
export const worthOf = (number: Amount, unitPrice: Amount): number =>
  roundFixed(accMul(number, unitPrice), 2);

/** A part of what a member can deal with, in whole options. */
export const partOfMost = (most: number, percent: number): number => Math.floor((most * percent) / 100);

/** A cent more or less. It never falls below 0. */
export const steppedPrice = (price: Amount | undefined, by: 1 | -1): string =>
  inYuan(accDiv(Math.max((cents(price ?? 0) || 0) + by, 0), 100));

/** What stands in a field for a number; nothing where it is empty, below 0 or no number. */
export function typedNumber(text: string): number | undefined {
  const number = text.trim() ? Number(text) : Number.NaN;
  return number >= 0 ? number : undefined;
}

/** How the price came about, the earliest first. */
export const priceHistory = (records: PriceRecord[]): PriceRecord[] =>
  [...records].sort((one, other) => one.showTime - other.showTime);

/** What one costs now; nothing where it has had no price yet. */
export function currentPrice(records: PriceRecord[]): number | undefined {
  const history = priceHistory(records);
  return history[history.length - 1]?.money;
}

export const dayOf = ({ showTime }: PriceRecord): string => {
  const { month, day } = get_datetime(showTime);
  return `${month}.${day}`;
};

const signed = (amount: number, decimals: number) =>
  (amount < 0 ? '-' : '+') + Math.abs(roundFixed(amount, decimals)).toFixed(decimals);

/** How much a merchant's option has risen since the last of the records that the mall sends. */
export function heatOf(records: PriceRecord[]): { rise: number; change: string; percentage: string } {
  const [newest, oldest] = [records[0], records[records.length - 1]];
  const rise = newest && oldest ? dcmSub(newest.money, oldest.money) : 0;
  return { rise, change: signed(rise, 2), percentage: `${signed(accDiv(rise, 100), 3)}%` };
}

/** The least deal as a part of what an order still offers. */
export function leastShare({
  minOptionNumber: least,
  remainOptionNumber: left,
}: Pick<MarketOrder, 'minOptionNumber' | 'remainOptionNumber'>): string {
  const percent = accMul(accDiv(least, left), 100);
  return `${Number.isInteger(percent) ? percent : roundFixed(percent, 2).toFixed(2)}%`;
}

/** What a member has of all options of a merchant. */
export const heldShare = (held: number, all?: number): string =>
  Number(all) > 0 ? `${roundFixed(accMul(accDiv(held, Number(all)), 100), 2).toFixed(2)}%` : '--';
