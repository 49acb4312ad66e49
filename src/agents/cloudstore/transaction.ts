import { signal } from '@preact/signals';
import { asList, type Fields, goTo, inYuan, isBelow, isRefused, noAnswer, say } from 'shell';
import type { ProductDetail } from '../../catalogue/records';
import { checkoutLine, choiceOf, specificationsOf } from '../../catalogue/specifications';
import { orderItems } from '../../checkout/order-items';
import { held, refreshBalances } from '../../ui/balances/figures';
import { byPage } from '../../ui/lists/paged-list';
import { sendOnce } from '../../ui/outcome';
import { inform } from '../../ui/over/dialog';
import {
  forgetOrder,
  holdGoods,
  isUnknownOrder,
  openOrdersAt,
  tellOfEnd,
  whilePaying,
} from '../../ui/payment/open-orders';
import { payWithPassword } from '../../ui/payment/password-sheet';
import { shownText } from '../../ui/texts/kept-text';
import { dueOf, type Sum, sumOf } from './amounts';
import { type CloudOrder, states } from './records';
import { type Receiver, recipientInformation } from './shipment';

/** What the mall is told of what is ordered. */
interface Deal {
  form: Fields;
  /** What it does to the goods, as `saveOrder` says it. */
  purpose: Fields;
  /** The red packets that all of it can take. */
  packets: number;
}

/** Goods for a cloud store, or out of one. */
interface Wanted {
  product: ProductDetail;
  number: number;
  receiver: Receiver;
  /** One of `kinds`. */
  type: number;
  /** The buyer's account, and the member out of whose store the goods come: 0 where the mall supplies them. */
  yuncangUserAccount: string;
  yuncangUserId: number;
}

export const pieceOf = ({ product_shop_money, product_integral }: ProductDetail) => ({
  price: product_shop_money,
  packets: product_integral,
});

/** What it costs the member, with the red packets that he has. */
const sumFor = (product: ProductDetail, number: number): Sum =>
  sumOf(pieceOf(product), number, held('user_integral'));

function dealOf({ product, number, receiver, type, yuncangUserAccount, yuncangUserId }: Wanted): Deal {
  const { money, packets } = sumFor(product, number);
  const { id, product_name, merchant_id, merchant_name } = product;
  const group = { merchant_id, merchant_name, product_list: [lineOf(product, number)] };
  const ofAll = sumOf(pieceOf(product), number, Number.POSITIVE_INFINITY).packets;
  const share = { total: 0, packets: ofAll, linePackets: [ofAll] };
  return {
    packets: ofAll,
    form: {
      order_product: JSON.stringify(orderItems([group], { orders: [share] }, receiver.id, () => '')),
      total_integral: packets,
      total_amount: money,
      coupon_user_id: '',
      pay_type: 1,
      distribution_mode: 1,
      is_autarky: 0,
      is_yourself: 0,
      yuncangUserAccount,
    },
    purpose: {
      type,
      productId: id,
      productName: product_name,
      productNumber: number,
      recipientInformation: recipientInformation(receiver),
      yuncangUserId,
      yuncangUserAccount,
    },
  };
}

/** Of each specification the first value counts, and none of them costs more here. */
function lineOf(product: ProductDetail, number: number) {
  const specifications = specificationsOf(product.product_attribute);
  const choice = choiceOf(
    specifications,
    specifications.flatMap(({ values }) => values[0]?.id ?? []),
  );
  return { ...checkoutLine(product, choice, number), single_money: inYuan(product.product_shop_money) };
}

/** What he has ordered here. */
const begun = openOrdersAt('cloud store');

export const hasBegun = (wish: string) => Boolean(begun.find(wish)?.orderNumber);

/** What the mall has said of orders, by their numbers, once it was asked. */
const known = signal<Record<string, CloudOrder> | null>(null);

/** What goods cost. Red packets that went into their order are no longer among those that he has. */
export function dueFor(wish: string, product: ProductDetail, number: number): number | undefined {
  const orderNumber = begun.find(wish)?.orderNumber;
  if (orderNumber && !known.value) return undefined;
  const order = known.value?.[orderNumber ?? ''];
  return order ? dueOf(order) : sumFor(product, number).due;
}

/**
 * Orders goods, once, and has the member pay them. `prepare` says what they are, unless their order stands since an
 * earlier try for the same wish. Resolves with whether they are paid, and with nothing when there is nothing to order.
 */
export async function buy(
  wish: string,
  prepare: () => Promise<Wanted | undefined>,
): Promise<boolean | undefined> {
  const orderNumber = begun.find(wish)?.orderNumber;
  // The mall lists it as soon as it knows what it is for, also when nobody has heard of that.
  const found = orderNumber ? await findOrder(orderNumber) : undefined;
  const state = Number(found?.state);
  if (found && state === states.done) {
    await tellOfEnd(found.orderNumber, () => inform('这笔订单已经支付成功，没有重复付款'));
    return true;
  }
  if (found && state === states.cancelled) forgetOrder(found.orderNumber);
  const order = found && state !== states.cancelled ? found : await place(wish, prepare);
  return order && buyToYuncang(order);
}

/** Orders goods, or goes on with an order of which the mall doesn't know yet what it is for. */
async function place(
  wish: string,
  prepare: () => Promise<Wanted | undefined>,
): Promise<CloudOrder | undefined> {
  const wanted = await prepare();
  if (!wanted) return;
  const deal = dealOf(wanted);
  const orderNumber = await begun.numberFor(wish, (mark) => addOrder(deal, mark));
  await saveOrder(deal, orderNumber);
  return (await findOrder(orderNumber)) ?? Promise.reject(noAnswer());
}

async function addOrder({ form }: Deal, mark: string): Promise<{ orderNumber: string } | null> {
  try {
    const [order] = asList<{ order_number: string }>(await sendOnce('phone/order/add_order', form, { mark }));
    return order ? { orderNumber: order.order_number } : null;
  } catch (reason) {
    // Its price or his red packets may be others by now: the next tap asks for them anew.
    if (isRefused(reason)) refreshBalances();
    throw reason;
  }
}

async function saveOrder({ purpose, packets }: Deal, orderNumber: string): Promise<void> {
  const form = { ...purpose, orderNumber };
  let isSaved: boolean | undefined;
  const find = async () => {
    isSaved = Boolean(await findOrder(orderNumber));
    return isSaved;
  };
  try {
    await sendOnce('phone/yuncangOrder/save', form, { mark: `${orderNumber}-save`, find });
    holdGoods(orderNumber);
  } catch (reason) {
    // As long as nobody knows, his red packets may be in this order.
    if (isRefused(reason) && isSaved === false) {
      await refreshBalances();
      // He may have spent them elsewhere. Nothing is set aside for this order yet, and the next tap places another.
      const isSpent = held('user_integral') < packets;
      if (isSpent || isUnknownOrder(reason)) forgetOrder(orderNumber);
    }
    throw reason;
  }
}

const findOrders = async (keyword?: string) =>
  (await byPage<CloudOrder>('phone/yuncangOrder/page', () => ({ keyword }))(0, 10)) ?? [];

/** The mall's own word on an order. */
async function findOrder(orderNumber: string): Promise<CloudOrder | undefined> {
  note(await findOrders(orderNumber));
  return known.value?.[orderNumber];
}

function note(orders: CloudOrder[]): void {
  // The mall lists an order as soon as it has set goods aside for it.
  for (const { orderNumber } of orders) holdGoods(orderNumber);
  const found = Object.fromEntries(orders.map((order) => [order.orderNumber, order]));
  known.value = { ...known.value, ...found };
}

/** What has become of it. */
export const stateOf = async (orderNumber: string): Promise<number> =>
  Number((await findOrder(orderNumber))?.state);

/** How long a payment may be on its way, and how long the page waits before it asks again, in ms. */
const patience = 30_000;
const pause = 2000;

/** Whether what the page shows was ordered, and has been paid or cancelled meanwhile. */
export async function isOver(wish: string): Promise<boolean> {
  const orderNumber = begun.find(wish)?.orderNumber;
  await followOrders();
  const state = Number(known.value?.[orderNumber ?? '']?.state);
  return state === states.done || state === states.cancelled;
}

/**
 * Forgets orders of whose end the member knows. Of a payment that was on its way when its page was left, he learns here.
 */
async function followOrders(): Promise<void> {
  const ordered = () => begun.all().filter(({ orderNumber }) => orderNumber);
  if (!ordered().length) return;
  note(await findOrders());
  // What he has just paid he sees on the page to which he has gone on.
  if (isBelow.value) return;
  let isWaiting = false;
  for (const { orderNumber = '', payingSince, since } of ordered()) {
    const order = known.value?.[orderNumber];
    const state = Number(order?.state);
    if (order && state === states.done && payingSince) tellOfPaid(order);
    else if (state === states.done || state === states.cancelled) forgetOrder(orderNumber);
    // Of several payments of one order the last may be the one that arrives.
    isWaiting ||= state === states.unpaid && Boolean(payingSince) && Date.now() - since < patience;
  }
  if (!isWaiting) return;
  await new Promise((resolve) => setTimeout(resolve, pause));
  await followOrders();
}

function tellOfPaid({ orderNumber, productName, productNumber }: CloudOrder): Promise<void> {
  const text = `您刚才的付款已成功：${shownText(productName)} x${productNumber}`;
  return tellOfEnd(orderNumber, () => inform(text, { name: '查看订单', follow: () => toOrders(2) }));
}

/** The words by which a refusal tells that no other password would help. */
const tooLittle = '金额不足';

/** Has the member pay an order with his payment password. Resolves with whether it is paid. */
export async function buyToYuncang(order: CloudOrder): Promise<boolean> {
  const { orderNumber } = order;
  const isDone = async () => (await stateOf(orderNumber)) === states.done;
  const submit = async (payPassword: string) => {
    const form = { payPassword, orderNumber };
    try {
      await whilePaying(orderNumber, isDone, (find) =>
        sendOnce('phone/yuncang/buyToYuncang', form, { wish: true, find }),
      );
    } catch (reason) {
      if (isRefused(reason) && reason.message.includes(tooLittle)) reason.explain = () => say(reason.message);
      throw reason;
    }
  };
  try {
    return await payWithPassword({ submit, amount: inYuan(dueOf(order)), waiting: '正在支付中...' });
  } catch (reason) {
    if (!isRefused(reason) || !reason.explain) throw reason;
    await reason.explain();
    return false;
  }
}

/** Opens what the member has in his store, where he sees what he has bought. */
export function toOwnStore(wish: string): void {
  const orderNumber = begun.find(wish)?.orderNumber;
  const order = orderNumber ? `&orderNumber=${encodeURIComponent(orderNumber)}` : '';
  goTo(`pubIndex?p=cloudstore&type=mine${order}`);
}

/** Opens the list of orders on one of its tabs. */
export const toOrders = (tab: 1 | 2, how?: 'replace') =>
  goTo(`pubIndex?p=cloudstore&type=order&tab=${tab}`, how);
