import { type Fields, stored } from 'shell';

/**
 * What the member has ordered at a merchant's, until he hears that it is paid. It outlives the page: who loads that again
 * while his payment is on its way would else pay a second time.
 */
export interface Placed {
  /** Who is paid, what for and how much. */
  form: Fields;
  payRemarks?: string;
  mark: string;
  /** None as long as it got lost. */
  orderNumber?: string;
  /** The password was sent, and nobody has heard of the end. */
  isPaying?: boolean;
  /** In ms. */
  since: number;
}

/** Who wants the same after this time means another order, in ms. */
const patience = 60 * 60_000;

export const placedOrders = (): Placed[] =>
  (stored.list('placedNearby') ?? []).filter(({ since }) => Date.now() - since < patience);

export function keepPlaced(placed: Placed): void {
  forgetPlaced(({ mark }) => mark === placed.mark);
  stored.set('placedNearby', [placed, ...placedOrders()]);
}

export function forgetPlaced(isOver: (placed: Placed) => boolean): void {
  stored.set(
    'placedNearby',
    placedOrders().filter((placed) => !isOver(placed)),
  );
}
