import { shared, totalInOtherWay } from '../../src/checkout/pricing';
import { refuse } from '../answer';
import { type Mall, type Member, partOf } from '../mall';
import {
  agentsEdition,
  cents,
  friendsFirst,
  markPaid,
  orderFor,
  orderNumbered,
  type PlacedOrder,
} from './orders';
import { grantChance } from './prizes';
import { discountOf, wayPrices } from './ways';

/** The codes of the payment ways. */
export const way = { balance: 1, weChat: 2, weChatApp: 4, friend: 5, alipay: 6, offline: 7 };

/** What whoever pays for a friend gives on top, in percent. */
export const friendFee = 2;

/** The orders behind the numbers of a payment, as long as each of them can still be paid. */
export function unpaidOrders(mall: Mall, numbers = '', payer?: Member): PlacedOrder[] {
  const orders = [...new Set(numbers.split(','))].map((number) =>
    payer ? orderFor(mall, number, payer) : orderNumbered(mall, number),
  );
  for (const { order_state, order_transaction_state } of orders) {
    if (order_transaction_state === 2) refuse('该订单已被支付！');
    if (order_state === 5) refuse('该订单已被取消！');
  }
  return orders;
}

/** What an unpaid order costs in a way, which may be another than the one that it was placed with. */
export function amountIn(mall: Mall, order: PlacedOrder, way: number): number {
  // Agents buy at the price of their grade, however they pay.
  if (order.pay_source_mall === agentsEdition) return order.total_amount;
  const products = order.product_list.flatMap(({ product_id }) => mall.products.get(product_id) ?? []);
  const buyer = mall.members.get(order.user_id);
  return totalInOtherWay(
    { total_amount: order.total_amount, lines: order.product_list },
    [order.advance_pay, way],
    wayPrices(products),
    buyer ? discountOf(mall, buyer) : 100,
  );
}

export const sumIn = (mall: Mall, orders: PlacedOrder[], way: number): number =>
  cents(orders.reduce((sum, order) => sum + amountIn(mall, order, way), 0));

/** What the page has shown has to be what the mall charges. */
export function checkAmount(shown: string | undefined, amount: number): void {
  if (cents(Number(shown)) !== amount) refuse('订单金额已变化，请刷新后重试');
}

/** Notes that the orders are paid. Each of them, and each of its lines, keeps what was really charged for it. */
export function book(mall: Mall, orders: PlacedOrder[], way: number, payer?: Member): void {
  for (const order of orders) {
    const total_amount = amountIn(mall, order, way);
    const lines = lineAmountsIn(mall, order, way, total_amount);
    markPaid(order, way, payer);
    order.total_amount = total_amount;
    grantChance(mall.members.get(order.user_id), total_amount);
    for (const [place, line] of order.product_list.entries()) line.product_actual_money = lines[place] ?? 0;
  }
}

/** What the lines of an order cost in a way: all of its total but the freight. */
function lineAmountsIn(mall: Mall, order: PlacedOrder, way: number, total: number): number[] {
  const goods = order.product_list.reduce((sum, line) => sum + line.product_actual_money, 0);
  const freight = Math.max(order.total_amount - goods, 0);
  const alone = order.product_list.map((line) =>
    amountIn(mall, { ...order, total_amount: line.product_actual_money, product_list: [line] }, way),
  );
  return shared(Math.round(Math.max(total - freight, 0) * 100), alone).map((amount) => amount / 100);
}

interface FriendRequest {
  order_number: string;
  /** The member who is asked to pay. */
  friend: number;
}

const requests = partOf((): FriendRequest[] => [{ order_number: friendsFirst.order_number, friend: 1 }]);

export const friendsAsked = (mall: Mall, numbers: string[]): Member[] =>
  [...mall.members.values()].filter(({ id }) =>
    requests(mall).some(({ order_number, friend }) => friend === id && numbers.includes(order_number)),
  );

/** Sends a friend the message that leads him to the payment, unless he still has it from the last time. */
export function askFriend(mall: Mall, order: PlacedOrder, friend: Member, buyer: Member, url: string): void {
  const { order_number } = order;
  const isAsked = friendsAsked(mall, [order_number]).includes(friend);
  if (isAsked && friend.notices.some(({ content }) => content.includes(order_number))) return;
  if (!isAsked) requests(mall).push({ order_number, friend: friend.id });
  const money = amountIn(mall, order, way.friend);
  const entry = { title: '好友代付', content: `${buyer.user_name}请你帮忙付一笔订单`, money, url };
  friend.notices.unshift({
    id: Math.max(0, ...friend.notices.map(({ id }) => id)) + 1,
    mould_id: 1,
    is_read: 0,
    create_time: Date.now(),
    content: JSON.stringify({ data: [entry] }),
  });
}

/** An order that somebody else has placed, for the friend who was asked to pay it. */
export function friendsOrder(mall: Mall, order_number: string | undefined, friend: Member): PlacedOrder {
  const isAsked = requests(mall).some(
    (request) => request.order_number === order_number && request.friend === friend.id,
  );
  return isAsked ? orderNumbered(mall, order_number) : refuse('订单不存在');
}

/** All that he learns of it. */
export function viewForFriend(mall: Mall, order_number: string | undefined, friend: Member) {
  const order = friendsOrder(mall, order_number, friend);
  const { order_state, order_transaction_state } = order;
  const { user_name, user_head } = mall.members.get(order.user_id) ?? {};
  const total_amount = order_transaction_state === 2 ? order.total_amount : amountIn(mall, order, way.friend);
  return { order_number, order_state, order_transaction_state, total_amount, user_name, user_head };
}
