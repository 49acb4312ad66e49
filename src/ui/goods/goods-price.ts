import { type Amount, calc_discount, dcmSub, newFormatPrice, roundFixed } from '../../shell/values/money';

/** What a price is made of, on every record of a product: on cards, on its own page, in the cart and at checkout. */
export interface Priced {
  product_shop_money: Amount;
  discount_type?: Amount;
  product_integral: Amount;
  is_designat: number;
}

/**
 * What one piece costs the member, less the red packets where the mall has set the product so. Once a specification is
 * chosen, `unitPrice` is the mall's price with its surcharges.
 */
export const cardPrice = (
  { product_shop_money, discount_type, product_integral, is_designat }: Priced,
  unitPrice: Amount = product_shop_money,
): string => newFormatPrice(unitPrice, discount_type, product_integral, is_designat);

/**
 * What a card says about the red packets that a purchase may consume; nothing where there are none. Unless the price
 * is already the one without them, that one stands before it, rounded to ten cents.
 */
export function packetLine(product: Priced): string {
  const { product_shop_money, discount_type, product_integral, is_designat } = product;
  if (!(Number(product_integral) > 0)) return '';
  const line = `消耗 ${product_integral} 红包`;
  const rest = Math.max(dcmSub(calc_discount(product_shop_money, discount_type || 1), product_integral), 0);
  if (Number(is_designat) === 1 || Number.isNaN(rest)) return line;
  return `￥${Number.isInteger(rest) ? rest : roundFixed(rest, 1).toFixed(1)} ${line}`;
}
