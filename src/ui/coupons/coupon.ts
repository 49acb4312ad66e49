import { dcmSub } from '../../shell/values/money';

/** A coupon that the mall offers. */
export interface Coupon {
  id: number;
  /** 1 for one product, 2 for one shop, 3 for the whole platform. */
  coupon_type: number;
  /** The product or the merchant that it is for. */
  coupon_type_id: number;
  coupon_type_name: string;
  coupon_image: string;
  /** What it takes off, and the amount that the order needs for that; 0: any. */
  coupon_money: number;
  coupon_max_money: number;
  coupon_start_time: number;
  coupon_end_time: number;
  /** How many there are, 0 for no fixed number, and how many members have taken one. */
  coupon_num: number;
  coupon_use_num: number;
}

/** From which amount on a coupon counts. */
export const thresholdText = (amount: number | string, words = '可用') =>
  Number(amount) > 0 ? `满${amount}${words}` : '无门槛';

const scopes: Record<number, string | undefined> = { 2: '指定店铺可享受优惠', 3: '全平台皆可享受优惠' };

/** What a coupon is for that a member holds. */
export const scopeText = ({ coupon_type }: Pick<Coupon, 'coupon_type'>) =>
  scopes[coupon_type] ?? '指定产品可享受优惠';

/**
 * How much of a coupon is taken, in per cent. Where the mall set no number the bar still fills, but never to its end.
 */
export function takenShare(coupon_num: number | string, coupon_use_num: number | string): number {
  const taken = Number(coupon_use_num);
  const base = Number(coupon_num) || (taken < 3000 ? 3000 : taken + 500);
  return Math.min(Math.floor((taken / base) * 1000) / 10, 100);
}

export const leftText = (taken: number, decimals?: number) => {
  const left = dcmSub(100, taken);
  return `剩余${decimals === undefined ? left : left.toFixed(decimals)}%`;
};

/** The page with what the coupon is for: its product or its shop. What the whole mall takes has none. */
export function targetOf({
  coupon_type,
  coupon_type_id,
}: Pick<Coupon, 'coupon_type' | 'coupon_type_id'>): string | undefined {
  if (Number(coupon_type) === 1) return `goodDetails?id=${coupon_type_id}`;
  if (Number(coupon_type) === 2) return `store?id=${coupon_type_id}`;
}
