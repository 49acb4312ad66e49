import { accMul, dcmAdd, dcmSub, inYuan, memberDiscount } from '../shell/values/money';
import { specificationOf, stockName } from './order-items';
import { goodsTotal } from './pricing';
import type { CheckoutLine, MerchantGroup } from './temporary-order';

/** A row of the member's cart. */
export interface CartLine extends CheckoutLine {
  id: number;
}
export type CartGroup = MerchantGroup<CartLine>;

/** Goods that the shopper has ticked, on their way to checkout; `checked` 0: the merchant has others in the cart. */
export type ChosenGroup = MerchantGroup<CartLine & { checked: 1 }> & { checked: 0 | 1 };

export const linesOf = (groups: readonly CartGroup[]): CartLine[] =>
  groups.flatMap(({ product_list }) => product_list);

/**
 * What the goods cost together, without freight or coupon. Checkout adds them up the same way; the red packets are off
 * where the price of a piece is shown without them.
 */
export function sumOf(lines: readonly CartLine[]): string {
  const packets = lines
    .filter(({ is_designat }) => Number(is_designat) === 1)
    .reduce((sum, line) => dcmAdd(sum, accMul(line.product_integral || 0, line.product_number)), 0);
  return inYuan(Math.max(dcmSub(goodsTotal(lines, memberDiscount.value), packets), 0));
}

export const areTicked = (lines: readonly CartLine[], ticked: ReadonlySet<number>): boolean =>
  lines.length > 0 && lines.every(({ id }) => ticked.has(id));

/** The ticks after a tap on the one that stands for these lines: all of them, or none. */
export function toggled(lines: readonly CartLine[], ticked: ReadonlySet<number>): Set<number> {
  const after = new Set(ticked);
  const isOn = !areTicked(lines, ticked);
  for (const { id } of lines) {
    if (isOn) after.add(id);
    else after.delete(id);
  }
  return after;
}

export function chosenGroups(groups: readonly CartGroup[], ticked: ReadonlySet<number>): ChosenGroup[] {
  return groups.flatMap((group) => {
    const lines = group.product_list.filter(({ id }) => ticked.has(id));
    if (!lines.length) return [];
    return [
      {
        ...group,
        checked: lines.length === group.product_list.length ? 1 : 0,
        product_list: lines.map((line) => ({ ...line, checked: 1 })),
      },
    ];
  });
}

/** The first line with more pieces than one member may buy. */
export const overLimit = (lines: readonly CartLine[]): CartLine | undefined =>
  lines.find(
    ({ product_limit, product_number }) =>
      Number(product_limit) > 0 && Number(product_number) > Number(product_limit),
  );

/** What the mall is asked about stock and limits before goods go to checkout. */
export const inventoryOf = (groups: readonly CartGroup[]) =>
  groups.map(({ merchant_id, merchant_name, product_list }) => ({
    merchant_id,
    merchant_name,
    product_list: product_list.map((line) => ({
      product_id: line.product_id,
      product_number: line.product_number,
      product_name: line.product_name,
      product_attribute_names: stockName(line),
    })),
  }));

/** The chosen specification as the shopper reads it; empty where there is none. */
export function specificationText(attribute: string): string {
  return (specificationOf(attribute) ?? []).join('、');
}
