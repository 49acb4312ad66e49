import { accMul, dcmSub, roundFixed } from '../../shell/values/money';
import type { CloudOrder } from './records';

/** What one piece costs, and the red packets that it consumes of that. */
export interface Piece {
  price: number;
  packets: number;
}

export interface Sum {
  /** The goods at the mall's price. */
  money: number;
  /** The red packets that go into it: no more than the payer has. */
  packets: number;
  /** What he pays from his balance. */
  due: number;
}

/** What goods cost in the cloud store: the mall's price, without discounts or freight, less the payer's red packets. */
export function sumOf({ price, packets: each }: Piece, number: number, held: number): Sum {
  const money = roundFixed(accMul(price, number), 2);
  const packets = Math.max(Math.min(roundFixed(accMul(each, number), 2), held), 0);
  return { money, packets, due: roundFixed(dcmSub(money, packets), 2) };
}

/** The same for an order that stands, by the price and the red packets that went into it. */
export const dueOf = ({ productShopMoney, productNumber, totalIntegral }: CloudOrder): number =>
  dcmSub(accMul(productShopMoney, productNumber), totalIntegral);

/** What one piece costs beside its red packets, with no more decimals than it has; nothing where that is unknown. */
export function priceOf({ price, packets }: Piece): string | undefined {
  const rest = dcmSub(price, packets);
  return Number.isNaN(rest) ? undefined : String(rest);
}
