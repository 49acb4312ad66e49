import { asList, type Fields, goTo, inYuan, isRefused, noAnswer, randomString, toast } from 'shell';
import type { ProductDetail } from '../../catalogue/records';
import { checkoutLine, choiceOf, specificationsOf } from '../../catalogue/specifications';
import { orderItems } from '../../checkout/order-items';
import { held, refreshBalances } from '../../ui/balances/figures';
import { keepUnsent } from '../../ui/forms/unsent';
import { byPage } from '../../ui/lists/paged-list';
import { remembered } from '../../ui/lists/place';
import { sendOnce } from '../../ui/outcome';
import { payWithPassword } from '../../ui/payment/password-sheet';
import { type Sum, sumOf } from './amounts';
import { type CloudOrder, states } from './records';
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

/** How far an order has come that is not paid yet. */
interface Begun {
  /** Tells what the member wants from everything else that he may want on this page. */
  of: string;
  deal: Deal;
  /** By it the mall knows the order again whose number never arrived. */
  mark: string;
  orderNumber?: string;
  isSaved?: true;
}

/** The next tap goes on with it, also after a reload, until the member changes something. */
const begun = remembered<Begun | null>('begun', null);
keepUnsent({ begun }, { of: 'begun' });

export const hasBegun = () => begun.value !== null;

export function forgetBegun(): void {
  begun.value = null;
}

/** What goods cost. Red packets that went into their order are no longer among those that he has. */
export function dueFor(of: string, product: ProductDetail, number: number): number {
  const own = begun.value?.of === of ? begun.value : null;
  return own ? own.deal.due : sumFor(product, number).due;
}

/**
 * Orders goods, once, and has the member pay them. `prepare` says what they are, unless that is known since an earlier
 * tap for the same `of`. Resolves with whether they are paid, and with nothing when there is nothing to order.
 */
export async function buy(
  of: string,
  prepare: () => Promise<Wanted | undefined>,
): Promise<boolean | undefined> {
  let own = begun.value?.of === of ? begun.value : null;
  const state = own?.isSaved && (await stateOf(own.orderNumber));
  // He may have paid it in the list of orders, or cancelled it there.
  if (state === states.done) {
    forgetBegun();
    return true;
  }
  if (!own || state === states.cancelled) {
    const wanted = await prepare();
    if (!wanted) return;
    own = { of, deal: dealOf(wanted), mark: randomString() };
  }
  begun.value = own;
  const orderNumber = own.orderNumber ?? (await addOrder(own));
  begun.value = { ...own, orderNumber };
  if (!own.isSaved) await saveOrder(own, orderNumber);
  begun.value = { ...own, orderNumber, isSaved: true };

  const isPaid = await buyToYuncang(orderNumber, own.deal.due);
  if (isPaid) forgetBegun();
  return isPaid;
}

async function addOrder({ deal, mark }: Begun): Promise<string> {
  try {
    const sent = await sendOnce('phone/order/add_order', deal.form, { mark });
    const [order] = asList<{ order_number: string }>(sent);
    if (!order?.order_number) throw noAnswer();
    return order.order_number;
  } catch (reason) {
    if (isRefused(reason)) {
      // Its price or his red packets may be others by now: the next tap asks for them anew.
      forgetBegun();
      refreshBalances();
    }
    throw reason;
  }
}

const saveOrder = ({ deal, mark }: Begun, orderNumber: string) =>
  sendOnce('phone/yuncangOrder/save', { ...deal.purpose, orderNumber }, { mark: `${mark}-save` });

/** What has become of an order: the mall's own word. */
export async function stateOf(keyword?: string): Promise<number | undefined> {
  const found = await byPage<CloudOrder>('phone/yuncangOrder/page', () => ({ keyword }))(0, 10);
  const order = found?.find(({ orderNumber }) => orderNumber === keyword);
  return order && Number(order.state);
}

/** Whether the order that was begun on this page has been paid or cancelled elsewhere. It is over then. */
export async function isOver(): Promise<boolean> {
  const { isSaved, orderNumber } = begun.value ?? {};
  if (!isSaved || (await stateOf(orderNumber)) === states.unpaid) return false;
  forgetBegun();
  return true;
}

/** The words by which a refusal tells that no other password would help. */
const tooLittle = '金额不足';

/** Has the member pay an order with his payment password. Resolves with whether it is paid. */
export async function buyToYuncang(orderNumber: string, due: number): Promise<boolean> {
  const find = async () => (await stateOf(orderNumber)) === states.done;
  const submit = async (payPassword: string) => {
    const form = { payPassword, orderNumber };
    try {
      await sendOnce('phone/yuncang/buyToYuncang', form, { wish: true, find });
    } catch (reason) {
      if (isRefused(reason) && reason.message.includes(tooLittle))
        reason.explain = () => new Promise((read) => toast(reason.message, 1000, '', read));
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

/** Opens the list of orders on one of its tabs. */
export const toOrders = (tab: 1 | 2, how?: 'replace') =>
  goTo(`pubIndex?p=cloudstore&type=order&tab=${tab}`, how);
