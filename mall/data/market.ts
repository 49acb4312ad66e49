import { worthOf } from '../../src/options/market';
import type {
  Holding,
  MarketOrder,
  OptionMerchant,
  OptionRecord,
  PriceRecord,
  Side,
} from '../../src/options/records';
import { refuse } from '../answer';
import { type Mall, type Member, partOf } from '../mall';
import { moveBalance } from './ledger';

/** A market order as the mall keeps it. Who has placed it is looked up when it is shown. */
export type KeptOrder = Omit<MarketOrder, 'userName' | 'userHead' | 'merchant'>;

interface Market {
  merchants: OptionMerchant[];
  /** What an option has cost, the latest first, by the number of its merchant. */
  prices: Map<number, PriceRecord[]>;
  /** What members have of merchants' options. The platform's own are a balance of theirs. */
  holdings: (Pick<Holding, 'id' | 'merchantId' | 'userOption'> & { userId: number })[];
  /** All lists begin with the latest. */
  orders: KeptOrder[];
  records: (OptionRecord & { userId: number })[];
}

type MerchantRow = [id: number, name: string, all: number, left: number, ...prices: number[]];

/** With what its option has cost, the earliest first. Two have the same name, and one has no price yet. */
const rows: MerchantRow[] = [
  [2, '秦岭山货铺', 10_000, 3200, 2.98, 3.04, 3.02, 3.1, 3.16, 3.12, 3.08, 3.15, 3.18, 3.2],
  [31, '半山手冲咖啡', 8000, 2600, 1.68, 1.66, 1.7, 1.69, 1.64, 1.62, 1.65, 1.63, 1.61, 1.6],
  [32, '青团记', 5000, 1800, 0.96, 0.98, 1.02, 1.0, 1.05, 1.08, 1.06, 1.1, 1.09, 1.12],
  [8, '安康堂', 12_000, 7400, 4.5, 4.46, 4.52, 4.55, 4.48, 4.5, 4.58, 4.6, 4.62, 4.6],
  [33, '青团记', 2000, 900, 5.2, 5.3, 5.28, 5.4, 5.36, 5.42, 5.5, 5.48, 5.56, 5.6],
  [34, '拾光照相馆', 6000, 6000],
];
const platformPrices = [2.42, 2.45, 2.44, 2.5, 2.53, 2.49, 2.55, 2.61, 2.64, 2.68];

const day = 86_400_000;

/** One for each of the last days. */
function datePrices(prices: number[], now: number): PriceRecord[] {
  const newestFirst = [...prices].reverse();
  return newestFirst.map((money, place) => ({ showTime: now - place * day, money }));
}

/** What members have when the mall opens. */
const held: [userId: number, merchantId: number, userOption: number][] = [
  [1, 2, 80],
  [1, 33, 30],
  ...[4, 5].flatMap((id) => rows.map(([merchantId]) => [id, merchantId, 400] as [number, number, number])),
];

/**
 * What others ask or offer for so many, the best price first. What it takes was held back before the mall opened, so that
 * none are of somebody who has joined since.
 */
function ordersOfOthers(mall: Mall, now: number): KeptOrder[] {
  const others = [...mall.members.values()].flatMap(({ id, create_time }) =>
    id !== 1 && create_time < now - day ? id : [],
  );
  const make = (merchantId: number, type: Side, count: number, best: number) =>
    Array.from({ length: count }, (_, place) => {
      const number = [120, 50, 40, 200, 25, 300, 80][place % 7] ?? 50;
      return {
        id: 0,
        userId: others[(place * 5 + merchantId + type) % others.length] ?? 2,
        merchantId,
        type,
        unitPrice: worthOf(1, best + (type === 2 ? 1 : -1) * place * 0.02),
        totalOptionNumber: number,
        remainOptionNumber: number,
        minOptionNumber: 1,
        state: 1 as const,
      };
    });
  const all = [
    ...make(0, 2, 25, 2.6),
    ...make(0, 1, 25, 2.58),
    ...make(2, 2, 4, 3.16),
    ...make(2, 1, 3, 3.14),
    ...make(33, 2, 2, 5.5),
  ];
  return all.map((order, place) => ({ ...order, id: 7000 + all.length - place }));
}

export const market = partOf((mall): Market => {
  const now = Date.now();
  const prices = rows.map(([id, , , , ...moneys]) => [id, datePrices(moneys, now)] as const);
  return {
    merchants: rows.map(([id, merchantName, allOption, residOption]) => ({
      id,
      merchantName,
      allOption,
      residOption,
    })),
    prices: new Map([[0, datePrices(platformPrices, now)], ...prices]),
    holdings: held.map(([userId, merchantId, userOption], place) => ({
      id: place + 1,
      userId,
      merchantId,
      userOption,
    })),
    orders: ordersOfOthers(mall, now),
    records: [],
  };
});

export const merchantOf = (mall: Mall, merchantId: number): OptionMerchant | undefined =>
  market(mall).merchants.find(({ id }) => id === merchantId);

export const pricesOf = (mall: Mall, merchantId: number): PriceRecord[] =>
  market(mall).prices.get(merchantId) ?? [];

/** How many options of a merchant, or of the platform (0), a member can sell or send. */
export function optionsOf(mall: Mall, member: Member, merchantId: number): number {
  if (!merchantId) return member.option_stock;
  const own = market(mall).holdings.find((one) => one.userId === member.id && one.merchantId === merchantId);
  return own?.userOption ?? 0;
}

/** The same code as in the cash ledger says what it was in that of the platform's options. */
type Code = 60 | 151 | 152 | 153 | 154;

/** Gives a member options, or takes them below 0, and refuses to take more than he has. */
export function moveOptions(
  mall: Mall,
  member: Member,
  merchantId: number,
  number: number,
  code: Code,
): void {
  if (!merchantId) return moveBalance(member, 'option_stock', number, code);
  const { holdings } = market(mall);
  const own = holdings.find((one) => one.userId === member.id && one.merchantId === merchantId);
  const left = (own?.userOption ?? 0) + number;
  if (left < 0) refuse('期权不足');
  if (own) own.userOption = left;
  else holdings.push({ id: holdings.length + 1, userId: member.id, merchantId, userOption: left });
}

/** Writes down, for the member, what has moved his options. */
export function note(mall: Mall, member: Member, record: Omit<OptionRecord, 'id' | 'createTime'>): void {
  const { records } = market(mall);
  records.unshift({ ...record, id: records.length + 1, createTime: Date.now(), userId: member.id });
}

type Wanted = Pick<KeptOrder, 'merchantId' | 'type' | 'unitPrice' | 'totalOptionNumber'>;

/** Places an order. What it takes, cash or options, is held back from then on. */
export function placeOrder(mall: Mall, member: Member, wanted: Wanted): KeptOrder {
  const { merchantId, type, unitPrice, totalOptionNumber } = wanted;
  if (type === 1) moveBalance(member, 'user_balance', -worthOf(totalOptionNumber, unitPrice), 151);
  else moveOptions(mall, member, merchantId, -totalOptionNumber, 151);
  const { orders } = market(mall);
  const order: KeptOrder = {
    ...wanted,
    id: 8001 + orders.length,
    userId: member.id,
    remainOptionNumber: totalOptionNumber,
    minOptionNumber: 1,
    state: 1,
  };
  orders.unshift(order);
  return order;
}

/** Returns what an order still holds back. */
export function takeBack(mall: Mall, member: Member, order: KeptOrder): void {
  const { merchantId, type, unitPrice, remainOptionNumber } = order;
  order.state = 2;
  if (type === 1) moveBalance(member, 'user_balance', worthOf(remainOptionNumber, unitPrice), 152);
  else moveOptions(mall, member, merchantId, remainOptionNumber, 152);
}

/** Why a member can't deal with so many of an order; nothing when he can. */
export function dealFault(member: Member, order: KeptOrder, number: number): string | undefined {
  if (order.userId === member.id) return '不能跟自己做交易';
  if (order.state !== 1) return '该订单已完成或已撤回';
  if (!Number.isInteger(number) || number < order.minOptionNumber) return '交易数量不正确';
  if (number > order.remainOptionNumber) return `该订单只剩${order.remainOptionNumber}股`;
  return undefined;
}

/** A member takes so many of another one's order: options and cash change hands at its price. */
export function deal(mall: Mall, member: Member, order: KeptOrder, number: number): void {
  const owner = mall.members.get(order.userId) ?? refuse('该订单已完成或已撤回');
  const { id, merchantId, type, unitPrice } = order;
  const amount = worthOf(number, unitPrice);
  const [buyer, seller] = type === 1 ? [owner, member] : [member, owner];
  // Who has placed the order has given his part already. The other may have too little of his.
  if (type === 1) moveOptions(mall, member, merchantId, -number, 154);
  else moveBalance(member, 'user_balance', -amount, 153, { source: owner });
  moveOptions(mall, buyer, merchantId, number, 153);
  moveBalance(seller, 'user_balance', amount, 154, { source: buyer });
  order.remainOptionNumber -= number;
  if (!order.remainOptionNumber) order.state = 3;
  const shared = { merchantId, userOptionOrder: { id, unitPrice } };
  note(mall, buyer, { ...shared, optionType: 103, option: number });
  note(mall, seller, { ...shared, optionType: 104, option: -number });
}

/** One member sends another some of a merchant's options. */
export function sendOptions(mall: Mall, from: Member, to: Member, merchantId: number, number: number): void {
  moveOptions(mall, from, merchantId, -number, 60);
  moveOptions(mall, to, merchantId, number, 60);
  note(mall, from, { merchantId, optionType: 22, option: -number, toorsoUserAccount: to.user_account });
  note(mall, to, { merchantId, optionType: 21, option: number, toorsoUserAccount: from.user_account });
}
