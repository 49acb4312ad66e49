import type { WayPrice } from '../../src/ui/payment/way-rules';
import type { Mall, Member } from '../mall';
import { cents } from './orders';
import type { Product } from './products';

/** Who pays from his balance spares the mall a fee, and has his part of it. */
const balanceShare = 0.98;

/** What products cost in every way in which they can be paid. Offline are only the goods of the nearby shops. */
export const wayPrices = (products: readonly Product[]): WayPrice[] =>
  [...new Set(products)].flatMap(({ id, product_shop_money, is_autarky }) =>
    [1, 2, 4, 6, 5, ...(is_autarky ? [7] : [])].map((pay_type) => ({
      product_id: id,
      pay_type,
      pay_money: pay_type === 1 ? cents(product_shop_money * balanceShare) : product_shop_money,
      is_default: pay_type === 2 || pay_type === 4 ? 1 : 0,
    })),
  );

/** The ways that a level may pay in. New members don't ask friends yet. */
export const permittedWays = (star: number): number[] => (star > 1 ? [1, 2, 4, 5, 6, 7] : [1, 2, 4, 6, 7]);

export const discountOf = (mall: Mall, member: Member): string =>
  mall.levels.find(({ id }) => id === member.star)?.discount ?? '100';
