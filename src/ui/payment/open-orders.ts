import {
  isBelow,
  isOldSession,
  isRefused,
  isUnanswered,
  noAnswer,
  phoneUser,
  randomString,
  stored,
} from 'shell';
import { digestOf } from '../outcome';

/**
 * An order that a member has begun, until he has seen its end. It outlasts the page and the session: who comes back while
 * his payment is on its way would else pay a second time. Whoever finds the phone learns nothing from it.
 */
export interface OpenOrder {
  /** Digests of whose it is and where he orders, and of what he wants there. */
  place: string;
  wish: string;
  /** By it the mall knows the order again whose number never arrived. */
  mark: string;
  orderNumber?: string;
  /** When its payment was last sent, in ms, unless the mall has refused it and says that it is not paid. */
  payingSince?: number;
  /** When something was last done for it here, in ms. */
  since: number;
  /** It stands until it is paid or cancelled. Of any other one, who wants the same an hour later means a new order. */
  holdsGoods?: true;
}

const patience = 60 * 60_000;

/** Those that somebody may still come back to, the latest first. */
const most = 20;

const allOrders = () =>
  (stored.list('openOrders') ?? []).filter(
    ({ since, holdsGoods }) => holdsGoods || Date.now() - since < patience,
  );

/** Keeps an order in place of what was known of it. */
function keep(order: Omit<OpenOrder, 'since'>): void {
  const others = allOrders().filter(({ place, wish }) => place !== order.place || wish !== order.wish);
  stored.set('openOrders', [{ ...order, since: Date.now() }, ...others].slice(0, most));
}

function change(orderNumber: string, changes: Partial<OpenOrder>): void {
  const order = allOrders().find((one) => one.orderNumber === orderNumber);
  if (order) keep({ ...order, ...changes });
}

/** For an order that the mall has set goods aside for. */
export function holdGoods(orderNumber: string): void {
  const isNew = allOrders().some((one) => one.orderNumber === orderNumber && !one.holdsGoods);
  if (isNew) change(orderNumber, { holdsGoods: true });
}

/** Once its member has seen its end, or it has none. */
export function forgetOrder(orderNumber: string): void {
  stored.set(
    'openOrders',
    allOrders().filter((order) => order.orderNumber !== orderNumber),
  );
}

/**
 * For a page that shows its member that an order is paid. That the page has heard of it isn't enough: who has left just
 * then would pay a second time.
 */
export function showEnd(orderNumber: string): void {
  if (!isBelow.value) forgetOrder(orderNumber);
}

let telling: Promise<void> | undefined;

/** Tells the member that an order is paid, and forgets it once he has answered. Whoever reads one notice gets no other. */
export function tellOfEnd(orderNumber: string, notice: () => Promise<void>): Promise<void> {
  telling ??= notice()
    .then(() => forgetOrder(orderNumber))
    .finally(() => {
      telling = undefined;
    });
  return telling;
}

/** The mall knows no such order. Any other refusal says nothing of it: its payment may have arrived. */
export const isUnknownOrder = (reason: unknown): boolean =>
  isRefused(reason) && (reason.status === 'none' || reason.message === '订单不存在');

/**
 * The orders of a place where the member orders first, and pays then.
 *
 *     const topUps = openOrdersAt('top-up');
 *     const number = await topUps.numberFor('500', (mark) => sendOnce('…/save', { balance: 500 }, { mark }));
 */
export function openOrdersAt(name: string) {
  const here = () => digestOf(`${phoneUser.value?.user_id} ${name}`);
  const all = () => {
    const own = here();
    return allOrders().filter(({ place }) => place === own);
  };
  const find = (wish: string) => {
    const own = digestOf(wish);
    return all().find((order) => order.wish === own);
  };
  return {
    all,
    find,
    /** The number of the order for a wish: of the one that he has begun, or else of a new one. */
    async numberFor(
      wish: string,
      order: (mark: string) => Promise<{ orderNumber: string } | null>,
    ): Promise<string> {
      const own: Omit<OpenOrder, 'since'> = find(wish) ?? {
        place: here(),
        wish: digestOf(wish),
        mark: randomString(),
      };
      if (own.orderNumber) return own.orderNumber;
      // The answer may get lost.
      keep(own);
      const ordered = await order(own.mark);
      if (!ordered?.orderNumber) throw noAnswer();
      keep({ ...own, orderNumber: ordered.orderNumber });
      return ordered.orderNumber;
    },
  };
}

/**
 * Notes that an order is being paid. A refusal says nothing of another try that is still on its way, nor of this one as
 * long as the mall doesn't tell whether the order is paid.
 */
export async function whilePaying(
  orderNumber: string,
  isPaid: () => Promise<boolean>,
  pay: (find: () => Promise<boolean>) => Promise<unknown>,
): Promise<void> {
  let isUnpaid = false;
  const find = async () => {
    isUnpaid = !(await isPaid());
    return !isUnpaid;
  };
  const last = () => allOrders().find((order) => order.orderNumber === orderNumber)?.payingSince;
  const earlier = last();
  const own = Date.now();
  change(orderNumber, { payingSince: own });
  try {
    await pay(find);
  } catch (reason) {
    const isRejected = isOldSession(reason) || (isUnpaid && !isUnanswered(reason));
    if (isRejected && last() === own) change(orderNumber, { payingSince: earlier });
    throw reason;
  }
}
