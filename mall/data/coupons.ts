/*
 * Builds a mall's coupon offers for the platform, its shops and its hot goods, and records what
 * members take of them. Offers and holdings are two maps in one shared state. Taking a coupon
 * raises the offer's count and puts a copy at the head of the member's list; listing a product's
 * coupons reads both maps, so that a used-up offer still shows to a member who holds it.
 */
import type { Coupon, ProductCoupon } from '../../src/catalogue/records';
import { refuse } from '../answer';
import { type Mall, type Member, partOf } from '../mall';
import type { Product } from './products';

/** A coupon that a member has taken. */
export interface HeldCoupon extends Omit<Coupon, 'coupon_num' | 'coupon_use_num'> {
  /**
   * The offer it was copied from, or 0 for a past coupon. Offer ids start at 1, so 0 matches none;
   * `id` counts only within the member's own list.
   */
  coupon_id: number;
  coupon_name: string;
  /** 1 not used, 2 used. */
  is_use: number;
}

const day = 86_400_000;

interface Coupons {
  offered: Map<number, Coupon>;
  /** By member. */
  held: Map<number, HeldCoupon[]>;
}

const couponsOf = partOf((mall): Coupons => {
  // Local midnight. Offers run from three days before it to one second short of 28 days after it.
  const today = new Date().setHours(0, 0, 0, 0);
  const offers: Coupon[] = [];
  // The numbers are the amount off, the sum it needs, how many are issued and how many are taken.
  // An issue of 0 means no limit.
  const offer = (
    type: 1 | 2 | 3,
    of: { id: number; name: string; image: string },
    [money, from, num = 0, taken = 0]: readonly number[],
  ) =>
    offers.push({
      id: offers.length + 1,
      coupon_type: type,
      coupon_type_id: of.id,
      coupon_type_name: of.name,
      coupon_image: of.image,
      coupon_money: money ?? 0,
      coupon_max_money: from ?? 0,
      coupon_start_time: today - 3 * day,
      coupon_end_time: today + 28 * day - 1000,
      coupon_num: num,
      coupon_use_num: taken,
    });

  const platform = { id: 0, name: mall.details.get(1)?.title ?? '', image: `${mall.files}/logo.svg` };
  for (const amounts of [
    [10, 99],
    [25, 199, 5000, 3120],
    [5, 0, 800, 800],
    [60, 499],
  ]) {
    offer(3, platform, amounts);
  }
  for (const { id, merchant_name: name, merchant_logo: image } of mall.merchants.values()) {
    offer(2, { id, name, image }, id % 2 ? [8, 68, 1000, 120 + id * 40] : [15, 128, 0, 260 + id * 35]);
  }
  // A coupon of its own for what sells best.
  for (const { id, product_name: name, product_cover_image: image, ...product } of mall.products.values()) {
    if (!product.is_hot || product.is_autarky || product.product_shop_money < 20) continue;
    // A price of 59.9 gives 5 off from 59, so a single piece reaches the minimum. At most 474 of
    // the 500 start as taken.
    const money = Math.max(2, Math.round(product.product_shop_money / 12));
    offer(1, { id, name, image }, [money, Math.floor(product.product_shop_money), 500, 75 + (id % 400)]);
  }
  const offered = new Map(offers.map((one) => [one.id, one]));

  const first = offers[0] as Coupon;
  const earlier = { ...first, coupon_start_time: today - 60 * day, coupon_end_time: today - 30 * day };
  // With `coupon_id` 0 the two past coupons don't stop him from taking an offer; only the first
  // counts as taken.
  const ofFirstMember = [
    hold(1, first),
    { ...hold(2, earlier), coupon_id: 0, is_use: 2 },
    { ...hold(3, earlier), coupon_id: 0 },
  ];
  return { offered, held: new Map([[1, ofFirstMember]]) };
});

function hold(id: number, { coupon_num, coupon_use_num, ...coupon }: Coupon): HeldCoupon {
  const { coupon_money: money, coupon_max_money: from } = coupon;
  const coupon_name = from ? `满 ${from} 减 ${money}` : `立减 ${money} 元`;
  return { ...coupon, id, coupon_id: coupon.id, coupon_name, is_use: 1 };
}

/**
 * The arrow matters: `filter` passes an index as second argument, which `isValid` would take for
 * `now`.
 */
export const offeredCoupons = (mall: Mall): Coupon[] =>
  [...couponsOf(mall).offered.values()].filter((coupon) => isValid(coupon));

export const heldCoupons = (mall: Mall, member: Member): HeldCoupon[] =>
  couponsOf(mall).held.get(member.id) ?? [];

const isValid = (coupon: { coupon_start_time: number; coupon_end_time: number }, now = Date.now()) =>
  coupon.coupon_start_time <= now && now <= coupon.coupon_end_time;

const isLeft = ({ coupon_num, coupon_use_num }: Coupon) => !coupon_num || coupon_use_num < coupon_num;

/** The `couponUserList` of a product: its own coupons first, then its shop's and the platform's. */
export function couponsFor(mall: Mall, product: Product, visitor?: Member): ProductCoupon[] {
  // The platform's coupons carry the id 0, hence the fixed target for type 3.
  const targets: Record<number, number> = { 1: product.id, 2: product.merchant_id, 3: 0 };
  const held = new Set(visitor && heldCoupons(mall, visitor).map(({ coupon_id }) => coupon_id));
  return offeredCoupons(mall)
    .filter(({ coupon_type, coupon_type_id }) => coupon_type_id === targets[coupon_type])
    .filter((coupon) => !product.is_autarky || coupon.coupon_type !== 3)
    .filter((coupon) => isLeft(coupon) || held.has(coupon.id))
    .map((coupon) => ({ ...coupon, coupon_count: held.has(coupon.id) ? 1 : 0 }))
    .toSorted((a, b) => a.coupon_type - b.coupon_type || a.coupon_money - b.coupon_money);
}

/** Every member may take one of each. */
export function takeCoupon(mall: Mall, member: Member, id: number): void {
  const { offered, held } = couponsOf(mall);
  const coupon = offered.get(id);
  if (!coupon || !isValid(coupon)) refuse('优惠券不存在或已过期');
  const own = heldCoupons(mall, member);
  if (own.some(({ coupon_id }) => coupon_id === id)) refuse('您已领取过该优惠券');
  if (!isLeft(coupon)) refuse('手慢了，优惠券已被领完');
  // Changes start only after the last refusal, so a refused attempt uses up no coupon.
  coupon.coupon_use_num += 1;
  held.set(member.id, [hold(own.length + 1, coupon), ...own]);
}
