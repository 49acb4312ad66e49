import { storeAddress } from '../../src/checkout/stores';
import type { DetailLine, OrderDetail } from '../../src/orders/records';
import { roundFixed } from '../../src/shell/values/money';
import { refuse } from '../answer';
import { type Mall, type Member, partOf } from '../mall';
import { passOn } from './agent-stock';
import { isAbove } from './agents';
import { heldCoupons } from './coupons';
import { shareOrder } from './earnings';
import { moveBalance } from './ledger';
import type { Address } from './members';
import { amountLeft } from './order-lines';
import { dispatch, sign } from './parcels';
import type { Product } from './products';

export interface PlacedLine extends DetailLine {
  /** The name under which the stock of the chosen specification is kept. */
  product_attribute_names: string;
  /** Its buyer has his money back. */
  isRefunded?: true;
}

/** An order as the mall keeps it. Lists and details are drawn from it. */
export interface PlacedOrder extends OrderDetail {
  product_list: PlacedLine[];
  /** The store that hands it over, where one does. */
  agent_id: number;
  agent_name: string;
  agent_address: string;
  /** The member's coupon that went into it; 0 for none. The orders of one checkout share one. */
  coupon_user_id: number;
  pay_source_mall: number;
  user_back: string;
  /** The balance that was paid by the buyer or a friend, to give it back to him. */
  payer_id: number;
  /** Why the member has cancelled it. */
  cancel_reason: string;
  /** The member has taken it off his lists. */
  isDeleted: boolean;
}

/** What whoever places an order says of it. Money is in yuan, for the whole order or the whole line. */
export type Draft = Pick<
  PlacedOrder,
  'merchant_id' | 'merchant_name' | 'total_amount' | 'total_integral' | 'advance_pay' | 'product_list'
> &
  Partial<PlacedOrder>;

interface Orders {
  lastId: number;
  /** Newest first. */
  all: PlacedOrder[];
}

const minute = 60_000;
const day = 24 * 60 * minute;

/** Another member's order, which the first one has been asked to pay: he has a message about it. */
export const friendsFirst = {
  order_number: '20270108000016',
  user_id: 6,
  total_amount: 39.9,
  advance_pay: 5,
};

/** Some members have bought before. */
const orders = partOf((mall): Orders => {
  const book: Orders = { lastId: 0, all: [] };
  const first = mall.members.get(1);
  if (!first) return book;
  const goods = [...mall.products.values()].filter(({ is_autarky, type }) => !is_autarky && type !== 2);
  const past = (
    place: number,
    count: number,
    age: number,
    state: Partial<PlacedOrder>,
    follow?: (order: PlacedOrder) => void,
  ) => {
    const products = goods.slice(place * 7, place * 7 + count);
    const [product] = products;
    if (!product) return;
    const lines = products.map((one) =>
      lineOf(one, one.productAttributeStock[0]?.product_attribute_names ?? ''),
    );
    const order = newOrder(book, first, {
      merchant_id: product.merchant_id,
      merchant_name: product.merchant_name,
      product_list: lines,
      total_amount: cents(lines.reduce((sum, { product_actual_money }) => sum + product_actual_money, 0)),
      total_integral: 0,
      advance_pay: 1,
      order_time: Date.now() - age,
      ...state,
    });
    if (order.order_transaction_state === 2)
      Object.assign(order, { order_completion_time: order.order_time + minute, payer_id: first.id });
    follow?.(order);
  };
  const sent = (order: PlacedOrder) => ship(mall, order, order.order_time + day / 2, 9 * 60 * minute);
  const received = (order: PlacedOrder) => {
    sent(order);
    receive(mall, order, order.order_time + 4 * day);
  };
  const paid = { order_transaction_state: 2 };
  past(7, 1, 90 * day, { ...paid, order_evaluate_state: 1 }, received);
  past(6, 1, 60 * day, { order_state: 5 });
  past(5, 2, 12 * day, paid, received);
  past(4, 1, 3 * day, paid, sent);
  past(3, 1, day, paid);
  const [store] = [...mall.merchants.values()].flatMap(({ store }) => store ?? []);
  const byStore = {
    ...paid,
    is_yourself: 1,
    agent_id: store?.id,
    agent_name: store?.agentName,
    agent_address: store && storeAddress(store),
  };
  past(8, 1, 6 * 60 * minute, { ...byStore, distributionMode: 3 });
  past(9, 1, 3 * 60 * minute, { ...byStore, distributionMode: 2 });
  past(2, 2, 40 * minute, {});
  past(1, 1, day, friendsFirst);
  return book;
});

/** The lines of a product at its price without discounts, which whoever places the order corrects. */
export function lineOf(product: Product, product_attribute_names: string, product_number = 1): PlacedLine {
  const specification = product_attribute_names === '无属性库存' ? '' : product_attribute_names;
  return {
    product_id: product.id,
    product_name: product.product_name,
    product_cover_image: product.product_cover_image,
    product_attribute: specification.replaceAll(',', ' '),
    product_attribute_names,
    product_number,
    discount_type: product.discount_type,
    product_actual_money: cents(product.product_shop_money * product_number),
    product_integral: 0,
    is_autarky: product.is_autarky,
    after_sale_type: product.is_autarky ? '2' : '1,2,3',
    returnable: 1,
    order_back_state: -1,
    service_number: '',
  };
}

export const cents = (yuan: number) => roundFixed(yuan, 2);

function newOrder(book: Orders, member: Member, draft: Draft): PlacedOrder {
  book.lastId += 1;
  const order = orderOf(book.lastId, member, draft);
  book.all.unshift(order);
  return order;
}

/** Their numbers begin here, since those of the first orders are known by heart. */
const firstRecalled = 10_000;

/** Notes orders of former times, the earliest first, behind all that are there. */
export function recallOrders(mall: Mall, past: [buyer: Member, draft: Draft][]): PlacedOrder[] {
  const found = past.map(([buyer, draft], place) => orderOf(firstRecalled + place, buyer, draft));
  orders(mall).all.push(...found.toReversed());
  return found;
}

function orderOf(id: number, member: Member, draft: Draft): PlacedOrder {
  const order_time = draft.order_time ?? Date.now();
  const address = member.addresses.find(({ isdefault }) => isdefault === 1) ?? member.addresses[0];
  return {
    id,
    order_number: `${new Date(order_time).toISOString().slice(0, 10).replaceAll('-', '')}${100_000 + id}`,
    user_id: member.id,
    order_state: 1,
    order_transaction_state: 1,
    order_evaluate_state: 0,
    is_yourself: 0,
    distributionMode: 1,
    logistics_number: '',
    logistics_name: '',
    logistics_code: '',
    address_map: addressOf(address),
    order_completion_time: 0,
    logistics_time: 0,
    order_end_time: 0,
    agent_id: 0,
    agent_name: '',
    agent_address: '',
    coupon_user_id: 0,
    pay_source_mall: 1,
    user_back: '',
    payer_id: 0,
    cancel_reason: '',
    isDeleted: false,
    ...draft,
    order_time,
  };
}

export function addressOf(address?: Address): OrderDetail['address_map'] {
  const {
    consignee_name = '',
    phone = '',
    province = '',
    city = '',
    region = '',
    detailed_address = '',
  } = address ?? {};
  return { consignee_name, phone, province, city, region, detailed_address };
}

/** The edition in which agents buy. What they order there stands in its lists only. */
export const agentsEdition = 11;

export const isOfEdition = ({ pay_source_mall }: PlacedOrder, edition: string | undefined) =>
  (pay_source_mall === agentsEdition) === (Number(edition) === agentsEdition);

export const allOrders = (mall: Mall): readonly PlacedOrder[] => orders(mall).all;

export const ordersOf = (mall: Mall, member: Member) =>
  allOrders(mall).filter(({ user_id, isDeleted }) => user_id === member.id && !isDeleted);

/** An order by its number. With `member` only his own can be found. */
export function orderNumbered(mall: Mall, number: string | undefined, member?: Member): PlacedOrder {
  const order = allOrders(mall).find(({ order_number }) => order_number === number);
  return order && (!member || order.user_id === member.id) ? order : refuse('订单不存在');
}

/** Who sees an order and pays it: its buyer, and the agent above him where he has bought as an agent. */
export const concerns = (mall: Mall, { user_id, pay_source_mall }: PlacedOrder, member: Member): boolean =>
  user_id === member.id || (pay_source_mall === agentsEdition && isAbove(mall, member, user_id));

/** The same for one of them. */
export function orderFor(mall: Mall, number: string | undefined, member: Member): PlacedOrder {
  const order = orderNumbered(mall, number);
  return concerns(mall, order, member) ? order : refuse('订单不存在');
}

/** Places an order, takes its goods from the stock and its red packets from the member. */
export function placeOrder(mall: Mall, member: Member, draft: Draft): PlacedOrder {
  if (member.user_integral < draft.total_integral) refuse('红包不足');
  for (const line of draft.product_list) moveStock(mall, line, -line.product_number);
  const order = newOrder(orders(mall), member, draft);
  moveBalance(member, 'user_integral', -draft.total_integral, 85, { order_number: order.order_number });
  return order;
}

/** Enters an order that is paid, and whose goods have left the stock before. */
export const enterPaidOrder = (mall: Mall, member: Member, draft: Draft): PlacedOrder =>
  newOrder(orders(mall), member, {
    ...draft,
    order_transaction_state: 2,
    order_completion_time: Date.now(),
  });

export function moveStock(mall: Mall, line: PlacedLine, count: number): void {
  const product = mall.products.get(line.product_id);
  const stock = product?.productAttributeStock.find(
    ({ product_attribute_names }) => product_attribute_names === line.product_attribute_names,
  );
  if (!product) return;
  if (stock) stock.product_attribute_stock += count;
  product.product_stock += count;
}

/** Notes that an order is paid, in whichever way. `payer` is whoever gave the money, if it came from a balance. */
export function markPaid(order: PlacedOrder, way: number, payer?: Member): void {
  if (order.order_transaction_state === 2) refuse('该订单已被支付！');
  if (order.order_state === 5) refuse('该订单已被取消！');
  order.order_transaction_state = 2;
  order.order_completion_time = Date.now();
  order.advance_pay = way;
  order.payer_id = payer?.id ?? 0;
}

/** Closes an order that has not been paid. Goods, red packets and coupon go back. */
export function closeOrder(mall: Mall, order: PlacedOrder): void {
  if (order.order_state !== 1) refuse('订单状态已变化，不能取消');
  order.order_state = 5;
  for (const line of order.product_list) moveStock(mall, line, line.product_number);
  const buyer = mall.members.get(order.user_id);
  const { order_number } = order;
  if (buyer) moveBalance(buyer, 'user_integral', order.total_integral, 86, { order_number });
  const isShared = allOrders(mall).some(
    ({ coupon_user_id, order_state, user_id }) =>
      coupon_user_id === order.coupon_user_id && order_state !== 5 && user_id === order.user_id,
  );
  const coupon = buyer && heldCoupons(mall, buyer).find(({ id }) => id === order.coupon_user_id);
  if (coupon && !isShared) coupon.is_use = 1;
}

const couriers: [code: string, name: string][] = [
  ['SF', '顺丰速运'],
  ['ZTO', '中通快递'],
  ['YTO', '圆通速递'],
];

/** Hands a paid order to a courier. `leg` is how long the parcel takes from one place to the next, in ms. */
export function ship(mall: Mall, order: PlacedOrder, time = Date.now(), leg = 8000): void {
  if (order.order_state !== 1 || order.order_transaction_state !== 2) refuse('订单状态已变化，不能发货');
  const [code, name] = couriers[order.id % couriers.length] ?? ['SF', '顺丰速运'];
  order.order_state = 2;
  order.logistics_time = time;
  order.logistics_code = code;
  order.logistics_name = name;
  order.logistics_number = `${code}${7_300_000_000 + order.id * 7919}`;
  const { province, city, region } = order.address_map;
  const to = { province, city, region };
  dispatch(mall, order.logistics_number, { code, from: order.merchant_name, to, time, leg });
}

/** The goods are in the member's hands: he says so, or the store has given them to him. */
export function receive(mall: Mall, order: PlacedOrder, time = Date.now()): void {
  order.order_state = 4;
  order.order_end_time = time;
  shareOrder(mall, order, amountLeft(order), time);
  passOn(mall, order, time);
  sign(mall, order.logistics_number, time);
}
