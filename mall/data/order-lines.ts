import { cents } from './ledger';
import type { PlacedLine, PlacedOrder } from './orders';

/** What is still part of an order. Goods that were refunded are handed to nobody, and bring nothing to anybody. */
export const linesLeft = ({ product_list }: Pick<PlacedOrder, 'product_list'>): PlacedLine[] =>
  product_list.filter(({ isRefunded }) => !isRefunded);

/** What was paid for that, with the freight. */
export function amountLeft({ total_amount, product_list }: PlacedOrder): number {
  const refunded = product_list.filter(({ isRefunded }) => isRefunded);
  return cents(refunded.reduce((sum, line) => sum - line.product_actual_money, total_amount));
}
