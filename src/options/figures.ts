import type { Signal } from '@preact/signals';
import { askList, askRecord, asList, dcmSub, type Fields, noRecord, phoneUser, whole } from 'shell';
import { freeCash, fromBalance, refreshBalances } from '../ui/balances/figures';
import type { Taking } from '../ui/outcome';
import { type Needed, needed } from '../ui/waiting/needed';
import { buyingPower, platform } from './market';
import type { Holding, OptionMerchant, PriceRecord } from './records';

/** The merchants whose options are on the market. */
export const merchants = needed(() => find_merchants());

export async function find_merchants(merchantName?: string): Promise<OptionMerchant[]> {
  const found = await askList<OptionMerchant>('merchant/selectList', { merchantName, isOption: 1 });
  return found.map((merchant) => whole({ id: 0, merchantName: '' }, merchant));
}

/** One question for each option, so that nothing of one ever stands under another's name. */
function ofEach<T>(load: (merchantId: number) => Promise<T>): (merchantId: number) => Needed<T> {
  const asked = new Map<number, Needed<T>>();
  return (merchantId) => {
    const known = asked.get(merchantId) ?? needed(() => load(merchantId));
    asked.set(merchantId, known);
    return known;
  };
}

async function firstRecords<T>(path: string, fields: Fields): Promise<T[]> {
  return asList((await askRecord<{ records: T[] }>(path, { ...fields, page: 1, perpage: 10 })).records);
}

/** What an option has cost, in the mall's own order. */
export const get_merchantOptionMoney = ofEach(async (merchantId) => {
  const records = await firstRecords<PriceRecord>('merchantOptionMoney/page', { merchantId });
  return pricesIn(records);
});

/** A record without a price says nothing. */
export const pricesIn = (records: PriceRecord[] | null | undefined): PriceRecord[] =>
  asList<PriceRecord>(records)
    .map((record) => whole({ showTime: 0, money: Number.NaN }, record))
    .filter(({ money }) => !Number.isNaN(money));

/** What the member has of a merchant's options. Where he has none, the mall tells nothing else of them. */
export const get_userMerchantOption = ofEach(
  async (merchantId): Promise<Partial<Holding> & Pick<Holding, 'userOption'>> => {
    const [first] = await firstRecords<Holding>('phone/userMerchantOption/page', { merchantId });
    return first ? wholeHolding(first) : { userOption: 0 };
  },
);

export function wholeHolding(record: Holding): Holding {
  const blank = { id: 0, merchantId: 0, userOption: 0, merchant: { id: 0, merchantName: '' } };
  return { ...whole(blank, record), merchantOptionMoneys: pricesIn(record.merchantOptionMoneys) };
}

/** How many of an option the member has; undefined until that is known. */
export function heldOf(merchantId: number): number | undefined {
  if (!merchantId) return phoneUser.value?.option_stock;
  return get_userMerchantOption(merchantId).answer.value?.userOption;
}

/** How many of them he can sell: a conversion may have brought a half. */
export function canSell(merchantId: number): number | undefined {
  const held = heldOf(merchantId);
  return held === undefined ? undefined : Math.floor(held);
}

/** How many he can buy at this price. What is set aside for goods buys none. */
export const canBuy = (unitPrice: number | string | undefined) => buyingPower(freeCash(), unitPrice ?? 0);

/** Asks for his cash, and for what he has of an option. */
export const refreshHeld = (merchantId: number): Promise<unknown> =>
  Promise.all([refreshBalances(), merchantId ? get_userMerchantOption(merchantId).renew() : undefined]);

/** For a form that takes `total` of an option from the member. */
export function fromHeld(merchantId: number, total: number, number?: Signal<string>): Taking {
  if (!merchantId) return fromBalance('option_stock', total, number);
  const { answer, renew } = get_userMerchantOption(merchantId);
  const lower = () => {
    const held = answer.value;
    if (held) answer.value = { ...held, userOption: Math.max(dcmSub(held.userOption, total), 0) };
    renew();
  };
  return { lower, renew, number };
}

/**
 * What a merchant's option is called. Its own records say it, and no address: a link could name one and sell another.
 */
export async function findName(merchantId: number): Promise<string> {
  if (!merchantId) return platform.merchantName;
  const own = get_userMerchantOption(merchantId);
  await own.ask();
  const held = own.answer.value?.merchant;
  if (held) return held.merchantName;
  const found = (await find_merchants()).find(({ id }) => id === merchantId);
  if (!found) throw noRecord();
  return found.merchantName;
}
