import { asList, type Fields, goTo, inYuan, isRefused, noAnswer, randomString, say, stored } from 'shell';
import type { ProductDetail } from '../../catalogue/records';
import { checkoutLine, choiceOf, specificationsOf } from '../../catalogue/specifications';
import { orderItems } from '../../checkout/order-items';
import { held, refreshBalances } from '../../ui/balances/figures';
import { byPage } from '../../ui/lists/paged-list';
import { sendOnce } from '../../ui/outcome';
import { inform } from '../../ui/over/dialog';
import { payWithPassword } from '../../ui/payment/password-sheet';
import { shownText } from '../../ui/texts/kept-text';
import { type Sum, sumOf } from './amounts';
import { type CloudOrder, kinds, states } from './records';
import { type Receiver, recipientInformation } from './shipment';

/** What is ordered: what the mall is told of it, and what it costs. */
interface Deal {
  form: Fields;
  /** What it does to the goods, as `saveOrder` says it. */
  purpose: Fields;
  due: number;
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
  const { money, packets, due } = sumFor(product, number);
  const { id, product_name, merchant_id, merchant_name } = product;
  const group = { merchant_id, merchant_name, product_list: [lineOf(product, number)] };
  const ofAll = sumOf(pieceOf(product), number, Number.POSITIVE_INFINITY).packets;
  const share = { total: 0, packets: ofAll, linePackets: [ofAll] };
  return {
    due,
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

/** How far an order has come, until the member hears that it is paid. */
export interface Begun {
  /** Tells what he wants from everything else that he may want here. */
  of: string;
  deal: Deal;
  /** By it the mall knows the order again whose number never arrived. */
  mark: string;
  orderNumber?: string;
  /** When the password was sent, in ms, as long as nobody has heard of the end. */
  payingSince?: number;
}

/** Those that he may still come back to, the latest first. */
const most = 10;

const begunOrders = () => stored.list('begunStock') ?? [];
const begunFor = (of: string) => begunOrders().find((one) => one.of === of);
const others = ({ of }: Pick<Begun, 'of'>) => begunOrders().filter((one) => one.of !== of);

/** It outlives the page: who loads that again while his payment is on its way would else pay a second time. */
const keepBegun = (own: Begun) => stored.set('begunStock', [own, ...others(own)].slice(0, most));
const forgetBegun = (own: Pick<Begun, 'of'>) => stored.set('begunStock', others(own));

export const hasBegun = (of: string) => begunFor(of) !== undefined;

/** What goods cost. Red packets that went into their order are no longer among those that he has. */
export const dueFor = (of: string, product: ProductDetail, number: number): number =>
  begunFor(of)?.deal.due ?? sumFor(product, number).due;

/**
 * Orders goods, once, and has the member pay them. `prepare` says what they are, unless that is known since an earlier
 * try for the same `of`. Resolves with whether they are paid, and with nothing when there is nothing to order.
 */
export async function buy(
  of: string,
  prepare: () => Promise<Wanted | undefined>,
): Promise<boolean | undefined> {
  let own = begunFor(of);
  // The mall lists it as soon as it knows what it is for, also when nobody has heard of that.
  const state = own?.orderNumber && (await stateOf(own.orderNumber));
  if (state === states.done) {
    forgetBegun({ of });
    await inform('这笔订单已经支付成功，没有重复付款');
    return true;
  }
  if (!own || state === states.cancelled) {
    const wanted = await prepare();
    if (!wanted) return;
    own = { of, deal: dealOf(wanted), mark: randomString() };
  }
  keepBegun(own);
  const orderNumber = own.orderNumber ?? (await addOrder(own));
  keepBegun({ ...own, orderNumber });
  if (state !== states.unpaid) await saveOrder(own, orderNumber);

  const isPaid = await buyToYuncang(orderNumber, own.deal.due);
  if (isPaid) forgetBegun(own);
  return isPaid;
}

async function addOrder(own: Begun): Promise<string> {
  try {
    const sent = await sendOnce('phone/order/add_order', own.deal.form, { mark: own.mark });
    const [order] = asList<{ order_number: string }>(sent);
    if (!order?.order_number) throw noAnswer();
    return order.order_number;
  } catch (reason) {
    if (isRefused(reason)) {
      // Its price or his red packets may be others by now: the next tap asks for them anew.
      forgetBegun(own);
      refreshBalances();
    }
    throw reason;
  }
}

async function saveOrder(own: Begun, orderNumber: string): Promise<void> {
  const { form, purpose } = own.deal;
  try {
    await sendOnce('phone/yuncangOrder/save', { ...purpose, orderNumber }, { mark: `${own.mark}-save` });
  } catch (reason) {
    if (isRefused(reason)) {
      await refreshBalances();
      // He has spent them elsewhere. Nothing is set aside for this order yet, and the next tap places another.
      if (held('user_integral') < Number(form.total_integral)) forgetBegun(own);
    }
    throw reason;
  }
}

const findOrders = async (keyword?: string) =>
  (await byPage<CloudOrder>('phone/yuncangOrder/page', () => ({ keyword }))(0, 10)) ?? [];

const stateIn = (found: CloudOrder[], number?: string) => {
  const order = found.find(({ orderNumber }) => orderNumber === number);
  return order && Number(order.state);
};

/** What has become of an order: the mall's own word. */
export const stateOf = async (orderNumber?: string): Promise<number | undefined> =>
  stateIn(await findOrders(orderNumber), orderNumber);

/** How long a payment may be on its way, and how long the page waits before it asks again, in ms. */
const patience = 30_000;
const pause = 2000;

/** Whether what the page shows was ordered, and has been paid or cancelled meanwhile. */
export async function isOver(of: string): Promise<boolean> {
  const wasBegun = hasBegun(of);
  await renewBegun();
  return wasBegun && !hasBegun(of);
}

/**
 * Forgets what was begun and has been paid or cancelled meanwhile. Of a payment that was on its way when its page was
 * left, the member learns here.
 */
async function renewBegun(): Promise<void> {
  const ordered = begunOrders().filter(({ orderNumber }) => orderNumber);
  if (!ordered.length) return;
  const latest = await findOrders();
  let isWaiting = false;
  for (const own of ordered) {
    const state = stateIn(latest, own.orderNumber);
    if (state === states.done || state === states.cancelled) forgetBegun(own);
    if (!own.payingSince) continue;
    if (state === states.done) tellOfPaid(own);
    isWaiting ||= state === states.unpaid && Date.now() - own.payingSince < patience;
  }
  if (!isWaiting) return;
  await new Promise((resolve) => setTimeout(resolve, pause));
  await renewBegun();
}

function tellOfPaid({ deal: { purpose } }: Begun): void {
  const isPurchase = purpose.type === kinds.purchase;
  const lead = isPurchase
    ? { name: '查看云仓', follow: toOwnStore }
    : { name: '查看订单', follow: () => toOrders(2) };
  inform(`您刚才的付款已成功：${shownText(String(purpose.productName))} x${purpose.productNumber}`, lead);
}

/** The words by which a refusal tells that no other password would help. */
const tooLittle = '金额不足';

/** Has the member pay an order with his payment password. Resolves with whether it is paid. */
export async function buyToYuncang(orderNumber: string, due: number): Promise<boolean> {
  const find = async () => (await stateOf(orderNumber)) === states.done;
  const note = (payingSince?: number) => {
    const own = begunOrders().find((one) => one.orderNumber === orderNumber);
    if (own) keepBegun({ ...own, payingSince });
  };
  const submit = async (payPassword: string) => {
    const form = { payPassword, orderNumber };
    note(Date.now());
    try {
      await sendOnce('phone/yuncang/buyToYuncang', form, { wish: true, find });
      note();
    } catch (reason) {
      if (isRefused(reason)) note();
      if (isRefused(reason) && reason.message.includes(tooLittle)) reason.explain = () => say(reason.message);
      throw reason;
    }
  };
  try {
    return await payWithPassword({ submit, amount: inYuan(due), waiting: '正在支付中...' });
  } catch (reason) {
    if (!isRefused(reason) || !reason.explain) throw reason;
    await reason.explain();
    return false;
  }
}

/** Opens what the member has in his store. */
export const toOwnStore = () => goTo('pubIndex?p=cloudstore&type=mine');

/** Opens the list of orders on one of its tabs. */
export const toOrders = (tab: 1 | 2, how?: 'replace') =>
  goTo(`pubIndex?p=cloudstore&type=order&tab=${tab}`, how);
