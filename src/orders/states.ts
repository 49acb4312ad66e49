import type { DetailLine, Order, OrderDetail } from './records';

/** What a member can do with an order where it is listed. */
export const actionLabels = {
  deleteOrder: '删除订单',
  toLogistics: '查看物流',
  toGoodComments: '评价',
  cancelOrder: '取消订单',
  toPayMent: '去付款',
  enSureGoods: '确认收货',
};
export type OrderAction = keyof typeof actionLabels;

type Codes = Pick<
  Order,
  'order_state' | 'order_transaction_state' | 'order_evaluate_state' | 'is_yourself' | 'distributionMode'
>;

interface OrderRule {
  /** The codes that an order has for this rule to hold. The mall may send them as texts. */
  when: Partial<Codes>;
  label: string;
  /** In the order's own page, after "订单". */
  detail: string;
  actions: OrderAction[];
  /** The label opens the code with which the member collects his goods. */
  hasCode?: true;
}

const unpaid = {
  detail: '未付款',
  actions: ['cancelOrder', 'toPayMent'] satisfies OrderAction[],
};

/** The first rule that fits an order holds. */
const orderRules: OrderRule[] = [
  { when: { order_state: 5 }, label: '交易关闭', detail: '交易关闭', actions: ['deleteOrder'] },
  {
    when: { order_state: 4, order_evaluate_state: 0 },
    label: '待评论',
    detail: '已完成',
    actions: ['deleteOrder', 'toLogistics', 'toGoodComments'],
  },
  { when: { order_state: 4 }, label: '已完成', detail: '已完成', actions: ['deleteOrder', 'toLogistics'] },
  { when: { order_state: 1, order_transaction_state: 1 }, label: '待付款', ...unpaid },
  { when: { order_state: 2, order_transaction_state: 1 }, label: '待收货', ...unpaid },
  { when: { order_state: 3, order_transaction_state: 1 }, label: '已退单', ...unpaid },
  {
    when: { order_state: 1, is_yourself: 1, distributionMode: 2 },
    label: '到店自取',
    detail: '配货中',
    actions: [],
    hasCode: true,
  },
  { when: { order_state: 1, is_yourself: 1 }, label: '送货上门', detail: '配货中', actions: [] },
  { when: { order_state: 1 }, label: '待发货', detail: '配货中', actions: [] },
  { when: { order_state: 2 }, label: '待收货', detail: '已发货', actions: ['toLogistics', 'enSureGoods'] },
  { when: { order_state: 3 }, label: '已退单', detail: '已退单', actions: [] },
];

const unknownState: OrderRule = { when: {}, label: '', detail: '', actions: [] };

/** A store hands goods over where nothing says that it brings them. */
const storeMode = ({ distributionMode }: Pick<Codes, 'distributionMode'>) => Number(distributionMode) || 2;

/** Whether the member goes to a store for his goods. */
export const isCollected = (order: Pick<Codes, 'is_yourself' | 'distributionMode'>) =>
  Number(order.is_yourself) === 1 && storeMode(order) === 2;

function ruleOf(order: Codes): OrderRule {
  const codes: Codes = { ...order, distributionMode: storeMode(order) };
  const fits = ({ when }: OrderRule) =>
    (Object.keys(when) as (keyof Codes)[]).every((code) => Number(codes[code]) === when[code]);
  return orderRules.find(fits) ?? unknownState;
}

export const isPaid = (order: Pick<Codes, 'order_transaction_state'>) =>
  Number(order.order_transaction_state) !== 1;

export const stateLabel = (order: Codes) => ruleOf(order).label;

/** Whether nothing more comes of it, from the mall or from the member. */
export const isOver = (order: Codes) =>
  Number(order.order_state) >= 3 && !ruleOf(order).actions.includes('toGoodComments');

export const hasPickUpCode = (order: Codes) => ruleOf(order).hasCode ?? false;

/** Paid to the merchant himself, beside the mall. */
export const isPaidOffline = (order: Codes & Pick<Order, 'advance_pay'>) =>
  Number(order.advance_pay) === 7 && isPaid(order);

/** The buttons of an order in a list. What has no waybill, as goods from a store, cannot be followed. */
export function actionsOf(order: Codes & Pick<Order, 'advance_pay' | 'logistics_number'>): OrderAction[] {
  const isFollowed = Number(order.advance_pay) !== 7 && Boolean(order.logistics_number);
  return ruleOf(order).actions.filter((action) => isFollowed || action !== 'toLogistics');
}

/** Where an order stands, in large letters over its own page. */
export function headline(order: Codes): string {
  const { detail } = ruleOf(order);
  if (isPaid(order)) return `订单${detail}`;
  return Number(order.order_state) === 5 ? detail : '订单未付款';
}

const statePictures = {
  1: 'sendOrder',
  2: 'receivingOrder',
  3: 'returnOrder',
  4: 'completedOrder',
  5: 'cancelOrder',
} as const;

/** The picture beside the headline. */
export function statePicture(order: Codes) {
  const state = Number(order.order_state) as keyof typeof statePictures;
  return isPaid(order) || state === 5 ? statePictures[state] : 'paymentOrder';
}

/** Whether there is a parcel to follow from the order's own page. */
export const hasParcel = (order: Codes & Pick<Order, 'logistics_number'>) =>
  isPaid(order) && [2, 4].includes(Number(order.order_state)) && Boolean(order.logistics_number);

/** What a member asks for when something is wrong with his goods: `order_back_type`. */
const orderBackType: Record<number, string> = { 1: '退货退款', 2: '仅退款', 3: '换货' };
const exchange = 3;

interface CaseWords {
  /** In the list of the member's cases, and on top of the case itself. `kind` is one of `orderBackType`. */
  row(kind: string): string;
  headline(kind: string): string;
  /** The merchant's side of it, in a sentence. */
  status(kind: string): string;
  /** On the button of the goods concerned, which leads to the case. */
  refund: string;
  exchange: string;
}

/** The words for a case by its `order_back_state`. */
const caseWords: Record<number, CaseWords> = {
  0: {
    row: (kind) => `商家拒绝您的${kind}申请`,
    headline: (kind) => `商家拒绝您的${kind}申请`,
    status: (kind) => `商家拒绝您的${kind}申请`,
    refund: '商家拒绝申请',
    exchange: '商家拒绝申请',
  },
  1: {
    row: () => '您的申请已经提交，审核中',
    headline: (kind) => `申请${kind}中`,
    status: (kind) => `申请${kind}中`,
    refund: '退款申请中',
    exchange: '申请换货中',
  },
  2: {
    row: () => '您的商品退货中',
    headline: () => '退货中',
    status: (kind) => `您的商品${kind}中`,
    refund: '退款中',
    exchange: '换货中',
  },
  3: {
    row: (kind) => `等待商家确认${kind}申请`,
    headline: () => '商家待确认',
    status: () => '商家待确认您的申请',
    refund: '待确认',
    exchange: '待确认',
  },
  4: {
    row: (kind) => `您的商品${kind}成功`,
    headline: () => '退货完成',
    status: (kind) => `您的商品${kind}成功`,
    refund: '已退款',
    exchange: '已换货',
  },
};

interface Case {
  order_back_state: number;
  order_back_type: number;
}

/** What the list and the page of the member's cases say of one. Nothing for a state that they don't know. */
export function caseText(of: 'row' | 'headline' | 'status', { order_back_state, order_back_type }: Case) {
  return caseWords[Number(order_back_state)]?.[of](orderBackType[Number(order_back_type)] ?? '') ?? '';
}

/** Whether goods may be exchanged, by the kinds of service that they allow: "1,2,3" does, "1,2" and "0" don't. */
export const allowsExchange = ({ after_sale_type }: Pick<DetailLine, 'after_sale_type'>) =>
  /3/.test(after_sale_type) && !/0/.test(after_sale_type);

/** The days since an order was completed, begun ones included. */
export function daysSince(order_end_time: number, now: number): number {
  const seconds = (time: number) => Math.floor(time / 1000);
  return Math.ceil((seconds(now) - seconds(order_end_time || 0)) / 86_400);
}

export interface AfterSaleButton {
  label: string;
  /** Ask for the money back, ask for an exchange, or see how the case stands. */
  does: 'refund' | 'exchange' | 'follow';
}

/**
 * The after-sale button of a line. `kind` is the `order_back_type` of the line's case, which only the case itself
 * tells; until an order is completed it can only be a refund.
 */
export function afterSaleButton(
  order: Pick<OrderDetail, 'order_state' | 'order_transaction_state' | 'order_end_time' | 'product_list'>,
  line: Pick<DetailLine, 'order_back_state' | 'returnable' | 'after_sale_type'>,
  kind?: number,
  now = Date.now(),
): AfterSaleButton | undefined {
  const state = Number(order.order_state);
  const isNearbyShop = Number(order.product_list[0]?.is_autarky) === 1;
  if (!isPaid(order) || isNearbyShop || ![1, 2, 4].includes(state)) return;

  const isCompleted = state === 4;
  const canExchange = isCompleted && allowsExchange(line) && daysSince(order.order_end_time, now) < 365;
  const words = caseWords[Number(line.order_back_state)];
  if (!words) {
    if (canExchange) return { label: '申请售后', does: 'exchange' };
    return !isCompleted && Number(line.returnable) === 1 ? { label: '退款', does: 'refund' } : undefined;
  }
  if (!isCompleted) return { label: words.refund, does: 'follow' };
  if (!kind) return { label: '查看详情', does: 'follow' };
  if (Number(kind) !== exchange) return { label: words.refund, does: 'follow' };
  const isDone = Number(line.order_back_state) === 4;
  if (isDone && canExchange) return { label: '已换货，再次申请换货', does: 'exchange' };
  return { label: words.exchange, does: 'follow' };
}
