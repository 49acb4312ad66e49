import { stored } from 'shell';
import type { UnpaidOrder } from '../ui/payment/orders';

/** The orders of one checkout, so that a reload or the way back doesn't place them again. */
export interface PlacedOrders {
  /** The hand-over that they were placed for. */
  of: string;
  /** None: the mall has been asked for them, and its answer is not known. */
  orders: UnpaidOrder[];
  /** The member has read that they are placed, though not as the page shows them: he finds them among his orders. */
  arePlaced?: true;
  /** What is to be paid for all of them, in which way, and what it is for. */
  amount: number;
  way: { title: string };
  subject: string;
}

/** Checkouts that somebody may still come back to, the latest first. */
const most = 10;

const others = (id: string) => (stored.list('placedOrders') ?? []).filter((placed) => placed.of !== id);

export function placedFor(id: string): PlacedOrders | undefined {
  const placed = (stored.list('placedOrders') ?? []).find((one) => one.of === id);
  return Array.isArray(placed?.orders) ? placed : undefined;
}

export function keepPlaced(placed: PlacedOrders): void {
  stored.set('placedOrders', [placed, ...others(placed.of)].slice(0, most));
}

/** The mall has refused to place them. */
export function forgetPlaced(id: string): void {
  stored.set('placedOrders', others(id));
}
