import type { AllianceOrder } from '../../src/orders/alliance';
import { refuse } from '../answer';
import { type Mall, type Member, partOf } from '../mall';
import { moveBalance } from './ledger';
import { cents } from './orders';

/** A member's order at a merchant of the alliance, as the mall keeps it. */
export interface KeptAllianceOrder extends AllianceOrder {
  userId: number;
  /** The red packets that go with its price. */
  integral: number;
  /** What the member gives from his balance when WeChat pays the rest. */
  balancePrice: number;
}

const day = 24 * 3600_000;

type Row = [
  merchant: number,
  state: number,
  age: number,
  price: number,
  offer?: number,
  more?: Partial<AllianceOrder>,
];

/** Newest first, some in every state. */
const rows: Row[] = [
  [101, 1, 0.02, 36, 1001, { payRemarks: '少糖，下午四点来取' }],
  [102, 1, 0.1, 58.5],
  [102, 2, 0.5, 49, 1002, { completionType: 4 }],
  [103, 2, 1, 268, 1003, { completionType: 3 }],
  [104, 2, 2, 88, 1004, { completionType: 2, refusalReason: '衣物已开始清洗' }],
  [103, 6, 3, 128, 1005],
  [101, 3, 8, 36, 1001],
  [102, 4, 12, 32],
  [104, 4, 20, 45, 1006],
  [103, 5, 30, 268, 1003],
];

const orders = partOf((mall): KeptAllianceOrder[] => {
  const member = mall.members.get(1);
  if (!member) return [];
  return rows.map(([merchant, orderState, age, price, offer, more], index) => {
    const createTime = Date.now() - age * day;
    const isPaid = [2, 3, 4, 6].includes(orderState);
    return {
      ...newOrder(mall, member, merchant, offer),
      id: index + 1,
      orderNumber: numberOf(createTime, index + 1),
      orderState,
      payState: orderState === 3 ? 3 : isPaid ? 2 : 1,
      price,
      createTime,
      payTime: isPaid ? createTime + 60_000 : 0,
      balancePrice: isPaid ? price : 0,
      returnable: orderState === 2 ? 1 : 0,
      ...more,
    };
  });
});

const numberOf = (time: number, id: number) =>
  `LM${new Date(time).toISOString().slice(0, 10).replaceAll('-', '')}${7000 + id}`;

function newOrder(mall: Mall, member: Member, merchantId: number, offerId?: number): KeptAllianceOrder {
  const merchant = mall.alliance.merchants.get(merchantId) ?? refuse('商家不存在');
  const offer = offerId === undefined ? undefined : mall.alliance.offers.get(offerId);
  const { id: alliancesId, alliancesName, logo } = merchant;
  return {
    id: 0,
    orderNumber: '',
    orderState: 1,
    payState: 1,
    alliancesId,
    alliancesName,
    alliancesBusiness: { logo, alliancesName },
    alliancesProductId: offer?.id ?? null,
    title: offer?.title ?? `向${alliancesName}付款`,
    coverImage: offer?.coverImage ?? logo,
    price: 0,
    createTime: Date.now(),
    payTime: 0,
    returnable: 0,
    completionType: 4,
    userAccount: member.user_account,
    userId: member.id,
    integral: 0,
    balancePrice: 0,
  };
}

/** What a page has shown to the member who orders. The mall reckons it anew. */
interface Asked {
  merchant: number;
  /** None for a payment to the merchant himself. */
  offer?: number;
  money: number;
  integral: number;
  balancePrice: number;
  payRemarks?: string;
}

export function placeAllianceOrder(mall: Mall, member: Member, asked: Asked): KeptAllianceOrder {
  const { merchant, offer: offerId, money, integral, balancePrice, payRemarks } = asked;
  const offer = offerId === undefined ? undefined : mall.alliance.offers.get(offerId);
  if (offerId !== undefined && offer?.alliancesId !== merchant) refuse('商品已下架');
  const isRight = offer
    ? money === offer.price && [0, offer.integral].includes(integral)
    : money > 0 && cents(money) === money && integral === 0;
  if (!isRight) refuse(offer ? '价格已变化，请刷新后重试' : '付款金额不正确');
  if (integral > member.user_integral) refuse('红包不足');
  const price = cents(money - integral);
  // What he pays from his balance beside WeChat is all that he has there.
  if (balancePrice && (balancePrice !== freeCashOf(member) || balancePrice >= price))
    refuse('余额已变化，请刷新后重试');
  const all = orders(mall);
  const order = newOrder(mall, member, merchant, offerId);
  order.id = Math.max(0, ...all.map(({ id }) => id)) + 1;
  order.orderNumber = numberOf(order.createTime, order.id);
  Object.assign(order, { price, integral, balancePrice, payRemarks });
  all.unshift(order);
  return order;
}

const freeCashOf = ({ user_balance, goods_balance }: Member) => cents(user_balance - goods_balance);

/**
 * Takes from the member what an order costs him in red packets and from his balance, gives the merchant his money, and
 * notes that the order is paid. When there is too little of one, nothing moves.
 */
export function payAllianceOrder(mall: Mall, order: KeptAllianceOrder, fromBalance: number): void {
  const { orderNumber: order_number, integral, price, alliancesId, alliancesProductId } = order;
  if (order.payState !== 1) refuse('订单已支付');
  if (order.orderState !== 1) refuse('订单已取消');
  const buyer = mall.members.get(order.userId) ?? refuse('订单不存在');
  const owner = mall.members.get(mall.alliance.merchants.get(alliancesId)?.userId ?? 0);
  if (integral > buyer.user_integral) refuse('红包不足');
  moveBalance(buyer, 'user_balance', -fromBalance, 121, { order_number, source: owner });
  moveBalance(buyer, 'user_integral', -integral, 85, { order_number });
  if (owner) moveBalance(owner, 'alliances_money', price, 121, { order_number, source: buyer });
  order.balancePrice = fromBalance;
  Object.assign(order, { payState: 2, payTime: Date.now(), orderState: alliancesProductId ? 2 : 4 });
  order.returnable = alliancesProductId ? 1 : 0;
}

/** Gives back what an order has cost. What came through WeChat goes back there. */
export function refundAllianceOrder(mall: Mall, order: KeptAllianceOrder): void {
  const { orderNumber: order_number, integral, price, balancePrice, alliancesId, userId } = order;
  const buyer = mall.members.get(userId) ?? refuse('订单不存在');
  const owner = mall.members.get(mall.alliance.merchants.get(alliancesId)?.userId ?? 0);
  if (owner)
    moveBalance(owner, 'alliances_money', -Math.min(price, owner.alliances_money), 132, { order_number });
  moveBalance(buyer, 'user_balance', balancePrice, 100, { order_number });
  moveBalance(buyer, 'user_integral', integral, 91, { order_number });
  Object.assign(order, { orderState: 3, payState: 3, returnable: 0 });
}

export const allianceOrdersOf = (mall: Mall, member: Member): KeptAllianceOrder[] =>
  orders(mall).filter(({ userId }) => userId === member.id);

/** An order of the member's own. */
export const allianceOrderNumbered = (mall: Mall, member: Member, number?: string): KeptAllianceOrder =>
  allianceOrdersOf(mall, member).find(({ orderNumber }) => orderNumber === number) ?? refuse('订单不存在');

/** An order for whoever has its number: WeChat leads him to the payment without a session. */
export const anyAllianceOrder = (mall: Mall, number?: string) =>
  orders(mall).find(({ orderNumber }) => orderNumber === number);
