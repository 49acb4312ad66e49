import { calc_discount, dcmSub, newFormatPrice } from '../../shell/values/money';

/** What a price is made of, on every record of a product. */
export interface Priced {
  product_shop_money: number;
  discount_type: string | number;
  product_integral: number;
  is_designat: number;
}

/** The price on a card: the member's, less the red packets where the mall has set the product so. */
export const cardPrice = (product: Priced) =>
  newFormatPrice(
    product.product_shop_money,
    product.discount_type,
    product.product_integral,
    product.is_designat,
  );

/**
 * What a card says about the red packets that a purchase may consume; nothing where there are none. Unless the price
 * is already the one without them, that one stands before it, rounded to ten cents.
 */
export function packetLine(product: Priced): string {
  const { product_shop_money, discount_type, product_integral, is_designat } = product;
  if (!(product_integral > 0)) return '';
  const line = `消耗 ${product_integral} 红包`;
  if (Number(is_designat) === 1) return line;
  const rest = dcmSub(calc_discount(product_shop_money, discount_type || 1), product_integral);
  return `￥${Number.isInteger(rest) ? rest : rest.toFixed(1)} ${line}`;
}
