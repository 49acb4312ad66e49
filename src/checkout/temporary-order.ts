import { goTo, randomString, stored } from 'shell';

/** One product in one specification and quantity, on its way to checkout. A row of the server's cart is one too. */
export interface CheckoutLine {
  /** The cart row that it comes from; checkout removes it from the cart once it is ordered. */
  id?: number;
  product_id: number;
  product_name: string;
  product_cover_image: string;
  product_number: number;
  /** JSON text of a list of "name:value", one for each specification. */
  attribute: string;
  /** The ids of the chosen values, joined by ",". */
  attribute_ids: string;
  /** The name under which the mall keeps the stock of this combination; empty where there are no specifications. */
  product_attribute_names: string;
  /** The price of one piece with its surcharges, before any discount, with two decimals. */
  single_money: number | string;
  product_shop_money: number;
  product_supply_money: number;
  product_money: number;
  discount_type: number | string;
  product_integral: number;
  is_designat: number;
  /** 1: goods of a nearby shop of the mall's own. The lines of one order agree in this. */
  is_autarky: number;
  product_limit: number;
  /** A line without one travels free. */
  freight_id?: number;
}

/** The goods of one merchant. They become one order. */
export interface MerchantGroup<Line = CheckoutLine> {
  merchant_id: number;
  merchant_name: string;
  product_list: Line[];
}

/**
 * Hands goods to the checkout page. `mid` is the nearby shop that they are bought in; with `cart` they come from the
 * server's cart, and their quantities stay as they are.
 */
export function toCheckout(
  groups: MerchantGroup[],
  { mid, cart }: { mid?: number | string; cart?: 1 } = {},
): void {
  stored.set('temporaryOrder', groups);
  stored.set('checkoutId', randomString());
  const query = [mid && `mid=${mid}`, cart && 'cart=1'].filter(Boolean).join('&');
  goTo(`ensurePurchase${query && `?${query}`}`);
}

/**
 * The goods of a hand-over, and why there are none: nothing was handed over that can be read, or goods that can't be
 * ordered together.
 */
export function readGoods(groups: MerchantGroup[]): {
  groups: MerchantGroup[];
  fault?: 'missing' | 'mixed';
} {
  const lines = groups.flatMap(({ product_list }) => (Array.isArray(product_list) ? product_list : [null]));
  if (!lines.length || !lines.every(isWhole)) return { groups: [], fault: 'missing' };
  const kinds = new Set(lines.map(({ is_autarky }) => Number(is_autarky) === 1));
  if (kinds.size > 1) return { groups: [], fault: 'mixed' };
  return {
    groups: groups.map((group) => ({
      ...group,
      product_list: group.product_list.map((line) => ({
        ...line,
        product_number: Number(line.product_number),
      })),
    })),
  };
}

/** Whether it says what is bought, how often and at which price. */
function isWhole(line: CheckoutLine | null): line is CheckoutLine {
  if (!line || !Number(line.product_id)) return false;
  const { product_number, single_money, product_shop_money } = line;
  const isMoney = (money: unknown) => money !== '' && money !== null && Number.isFinite(Number(money));
  const isCount = Number.isInteger(Number(product_number)) && Number(product_number) > 0;
  return isCount && isMoney(single_money) && isMoney(product_shop_money);
}
