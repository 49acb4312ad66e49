import { type Amount, accMul, calc_discount, dcmAdd, dcmSub, roundFixed } from '../shell/values/money';
import type { Coupon } from '../ui/coupons/coupon';
import type { WayPrice } from '../ui/payment/way-rules';
import { type FreightTemplate, freightOf } from './freight';
import type { CheckoutLine, MerchantGroup } from './temporary-order';

/**
 * What a purchase costs. Checkout, the lists of unpaid orders and the mall itself compute it here, so that nobody pays
 * another sum than the one he has seen.
 */

/** The price of one piece before the member's discount, without the surcharges of its specification. */
export interface ProductPrice {
  product_id: number;
  pay_money: Amount;
}

export type PricedLine = Pick<
  CheckoutLine,
  | 'product_id'
  | 'product_number'
  | 'single_money'
  | 'product_shop_money'
  | 'discount_type'
  | 'product_integral'
  | 'freight_id'
>;

/** A coupon that the member has taken and not used yet. */
export type MemberCoupon = Pick<
  Coupon,
  | 'id'
  | 'coupon_type'
  | 'coupon_type_id'
  | 'coupon_money'
  | 'coupon_max_money'
  | 'coupon_start_time'
  | 'coupon_end_time'
> & { coupon_name: string };

export interface FittingCoupon extends MemberCoupon {
  /** The goods cost enough for it. */
  isUsable: boolean;
}

/** All that the amount depends on. */
export interface Purchase {
  groups: readonly MerchantGroup<PricedLine>[];
  /** In the way in which it is paid. */
  prices: readonly ProductPrice[];
  /** The member's, as his record has it. */
  discount: Amount;
  /** The red packets that he has and wants to use. */
  packets: Amount;
  coupons: readonly MemberCoupon[];
  /** The coupon that he has chosen himself. */
  couponId?: number;
  /** Where the goods go to, and what the mall takes for it, by the numbers of the templates. */
  province?: Amount;
  freight: ReadonlyMap<string, FreightTemplate>;
  /** The least that his way of paying can take. */
  least?: number;
  now: number;
}

export interface Bill {
  /** The goods at the member's prices. */
  goods: number;
  /** The red packets that the goods may consume, and those that they do. */
  packetLimit: number;
  packets: number;
  /** Those that are for these goods, the highest first, and the one that is used. */
  coupons: FittingCoupon[];
  coupon?: FittingCoupon;
  /** By merchant. */
  freight: number[];
  /** The amount to pay. */
  total: number;
  /** What each merchant's order takes of it. Together they are the total, to the cent. */
  orders: OrderShare[];
}

interface OrderShare {
  total: number;
  packets: number;
  /** The red packets of each line. */
  linePackets: number[];
  /** What is paid for each line: the total without the freight. It comes back when the line is sent back. */
  lineTotals: number[];
}

export function billOf(purchase: Purchase): Bill {
  const { groups, discount, province, freight: templates, least = 0 } = purchase;
  const lines = groups.flatMap(({ product_list }) => product_list);
  const prices = byProduct(purchase.prices);
  const unitPrices = lines.map((line) => unitPriceOf(line, prices));
  const goodsOf = runningTotals(lines, unitPrices, discount);
  const goods = last(goodsOf);

  const limits = lines.map(({ product_integral, product_number }) =>
    cents(accMul(product_integral || 0, product_number)),
  );
  const packetLimit = sum(limits) / 100;
  const packets = Math.max(0, Math.min(Number(purchase.packets) || 0, packetLimit));

  const coupons = fittingCoupons(purchase, unitPrices);
  const usable = coupons.filter(({ isUsable }) => isUsable);
  const coupon = usable.find(({ id }) => Number(id) === purchase.couponId) ?? usable[0];

  const freight = groups.map(({ product_list }) => freightOf(product_list, templates, province));
  const due = dcmSub(dcmSub(goods, packets), coupon?.coupon_money ?? 0);
  const total = Math.max(roundFixed(dcmAdd(due, freight.reduce(dcmAdd, 0)), 2), least);

  const orders = ordersOf(groups, {
    goodsOf,
    freight,
    coupon,
    total,
    linePackets: shared(cents(packets), limits),
  });
  return { goods, packetLimit, packets, coupons, coupon, freight, total, orders };
}

/** Shares a total among the merchants, in cents until the end so that nothing is lost. */
function ordersOf(
  groups: readonly MerchantGroup<PricedLine>[],
  {
    goodsOf,
    linePackets,
    freight,
    coupon,
    total,
  }: Pick<Bill, 'freight' | 'coupon' | 'total'> & { goodsOf: number[]; linePackets: number[] },
): OrderShare[] {
  let from = 0;
  const parts = groups.map(({ product_list }, place) => {
    const first = from;
    from += product_list.length;
    const packets = linePackets.slice(first, from);
    const lines = packets.map((own, line) => {
      const [before = 0, after = 0] = [goodsOf[first + line - 1], goodsOf[first + line]];
      return cents(after) - cents(before) - own;
    });
    return { packets, lines, due: sum(lines) + cents(freight[place] ?? 0) };
  });
  const fits = groups.map((group) => fitOf(coupon, group));
  const totals = lessCoupon(
    parts.map(({ due }) => due),
    cents(coupon?.coupon_money ?? 0),
    fits.map((lines) => lines.includes(true)),
    cents(total),
  );
  return parts.map(({ packets, lines }, place) => {
    const own = totals[place] ?? 0;
    const goods = Math.max(own - cents(freight[place] ?? 0), 0);
    return {
      total: own / 100,
      packets: sum(packets) / 100,
      linePackets: packets.map((one) => one / 100),
      lineTotals: lessCoupon(lines, sum(lines) - goods, fits[place] ?? [], goods).map((one) => one / 100),
    };
  });
}

/** Takes an amount off those that the coupon is for, so that all add up to the total. */
function lessCoupon(dues: readonly number[], off: number, isFor: readonly boolean[], total: number) {
  const parts = shared(
    off,
    dues.map((due, place) => (isFor[place] ? Math.max(due, 1) : 0)),
  );
  return addingUpTo(
    total,
    dues.map((due, place) => due - (parts[place] ?? 0)),
  );
}

/** Whether nothing but freight is left to pay. Then there is no choice: it is paid from the balance. */
export const isCovered = ({ goods, packets, coupon }: Bill): boolean =>
  dcmSub(dcmSub(goods, packets), coupon?.coupon_money ?? 0) <= 0;

/** The rows that hold for one way of paying. */
export const pricesIn = (way: Amount, rows: readonly WayPrice[]): WayPrice[] =>
  rows.filter(({ pay_type }) => Number(pay_type) === Number(way));

/** Prices by the number of their product. */
type Prices = ReadonlyMap<number, Amount>;

/** The last row of a product counts. */
export const byProduct = (prices: readonly ProductPrice[]): Prices =>
  new Map(prices.map(({ product_id, pay_money }) => [Number(product_id), pay_money]));

/** One piece before the member's discount. Without a price of the mall it is the one that the goods came with. */
export function unitPriceOf(
  { product_id, single_money, product_shop_money }: PricedLine,
  prices: Prices,
): number {
  const price = prices.get(Number(product_id));
  return price === undefined ? Number(single_money) : dcmAdd(price, dcmSub(single_money, product_shop_money));
}

/**
 * What an unpaid order costs in another way: every piece changes by the difference between the two ways, at the
 * member's discount. A product that has no price in one of them stays as it is.
 */
export function totalInOtherWay(
  order: {
    total_amount: Amount;
    lines: readonly { product_id: number; product_number: Amount; discount_type?: Amount }[];
  },
  [from, to]: readonly [from: Amount, to: Amount],
  rows: readonly WayPrice[],
  discount: Amount,
): number {
  const [before, after] = [from, to].map((way) => byProduct(pricesIn(way, rows)));
  const priced = order.lines.filter(({ product_id }) =>
    [before, after].every((prices) => prices?.has(Number(product_id))),
  );
  const goodsIn = (prices?: Prices) =>
    runningTotals(
      priced,
      priced.map(({ product_id }) => Number(prices?.get(Number(product_id)))),
      discount,
    );
  const difference = dcmSub(last(goodsIn(after)), last(goodsIn(before)));
  return Math.max(0, roundFixed(dcmAdd(order.total_amount, difference), 2));
}

/** What goods cost at the member's discount, at the prices that they came with unless there are others. */
export function goodsTotal(
  lines: readonly PricedLine[],
  discount: Amount,
  prices: Prices = new Map(),
): number {
  const unitPrices = lines.map((line) => unitPriceOf(line, prices));
  return last(runningTotals(lines, unitPrices, discount));
}

/** The total after each line, at the member's discount. It is rounded every time, not each line by itself. */
function runningTotals(
  lines: readonly { discount_type?: Amount; product_number: Amount }[],
  unitPrices: readonly number[],
  discount: Amount,
): number[] {
  let total = 0;
  return lines.map(({ discount_type, product_number }, place) => {
    const type = discount_type && Number(discount_type) !== 0 ? discount_type : 1;
    const price = Number(calc_discount(unitPrices[place] ?? 0, type, discount));
    total = roundFixed(total + price * Number(product_number), 2);
    return total;
  });
}

/** The coupons for these goods, with whether they cost enough, which is judged before the member's discount. */
function fittingCoupons({ coupons, groups, now }: Purchase, unitPrices: readonly number[]): FittingCoupon[] {
  const subtotals = subtotalsOf(groups, unitPrices);
  return coupons
    .filter(
      ({ coupon_start_time, coupon_end_time }) =>
        Number(coupon_start_time) <= now && now <= Number(coupon_end_time),
    )
    .flatMap((coupon) => {
      const subtotal = subtotals.get(scopeOf(coupon.coupon_type, coupon.coupon_type_id));
      if (subtotal === undefined) return [];
      // Of a merchant's goods and of all, parts of a cent don't count.
      const counted = Number(coupon.coupon_type) === 1 ? subtotal : Math.trunc(accMul(subtotal, 100)) / 100;
      return [{ ...coupon, isUsable: counted > Number(coupon.coupon_max_money) }];
    })
    .sort((a, b) => Number(b.coupon_money) - Number(a.coupon_money));
}

/** What a coupon is for: one product (type 1), the goods of one merchant (2), or all (3). */
const scopeOf = (type: Amount, id: Amount) => (Number(type) === 3 ? '3' : `${Number(type)} ${Number(id)}`);

/** What the goods of each scope cost together. */
function subtotalsOf(groups: readonly MerchantGroup<PricedLine>[], unitPrices: readonly number[]) {
  const subtotals = new Map<string, number>();
  const lines = groups.flatMap(({ merchant_id, product_list }) =>
    product_list.map(({ product_id, product_number }) => ({ merchant_id, product_id, product_number })),
  );
  lines.forEach(({ merchant_id, product_id, product_number }, place) => {
    const cost = accMul(unitPrices[place] ?? 0, product_number);
    for (const scope of [scopeOf(1, product_id), scopeOf(2, merchant_id), scopeOf(3, 0)])
      subtotals.set(scope, dcmAdd(subtotals.get(scope) ?? 0, cost));
  });
  return subtotals;
}

/** Which lines of a merchant the coupon is for. */
function fitOf(coupon: MemberCoupon | undefined, group: MerchantGroup<PricedLine>): boolean[] {
  const scope = coupon && scopeOf(coupon.coupon_type, coupon.coupon_type_id);
  const ofAll = [scopeOf(3, 0), scopeOf(2, group.merchant_id)];
  return group.product_list.map(({ product_id }) => [...ofAll, scopeOf(1, product_id)].includes(scope ?? ''));
}

const cents = (yuan: Amount) => Math.round(accMul(yuan, 100));
const sum = (numbers: readonly number[]) => numbers.reduce((all, one) => all + one, 0);
const last = (numbers: readonly number[]) => numbers[numbers.length - 1] ?? 0;

/** Shares an amount in proportion. The shares are whole cents, and none is lost. */
export function shared(amount: number, weights: readonly number[]): number[] {
  const whole = sum(weights);
  let weight = 0;
  let given = 0;
  return weights.map((own) => {
    weight += own;
    const share = whole ? Math.round((amount * weight) / whole) - given : 0;
    given += share;
    return share;
  });
}

/** Makes amounts add up to their total. What one of them has too much taken off, the others bear. */
function addingUpTo(total: number, amounts: readonly number[]): number[] {
  const owed = amounts.map((amount) => Math.max(amount, 0));
  const less = shared(Math.max(sum(owed) - total, 0), owed);
  const left = owed.map((amount, place) => amount - (less[place] ?? 0));
  const missing = total - sum(left);
  return left.map((amount, place) => (place ? amount : amount + missing));
}
