import type { FigureName } from '../../tenants/tenant';

/** Where a centre is shown: the edition of the mall, and whether one comes from the merchant alliance. */
export interface Place {
  edition: number;
  inAlliance: boolean;
}

/** The parts of the page, in the order in which they may stand. */
export type Region =
  | 'goodsBalance'
  | 'agent'
  | 'earnings'
  | 'orders'
  | 'customersOrders'
  | 'coupons'
  | 'wallet'
  | 'cloudStore'
  | 'ranking'
  | 'tools'
  | 'modules'
  | 'logout'
  | 'backToMall';

/** Some of them show only when the member is an agent, or when his level allows it. */
const common: Region[] = ['goodsBalance', 'orders', 'coupons'];
const ofMall: Region[] = [...common, 'wallet', 'cloudStore', 'ranking', 'tools', 'modules', 'logout'];
const ofAgents: Region[] = [
  'agent',
  'earnings',
  'goodsBalance',
  'orders',
  'customersOrders',
  'coupons',
  'cloudStore',
  'modules',
  'backToMall',
];

/** An order list that a shortcut opens: its name, the key by which the list's page knows it, and its picture. */
export type OrderShortcut = [title: string, key: number, icon: OrderIcon];
export type OrderIcon = 'card' | 'box' | 'truck' | 'comment' | 'return' | 'ticket' | 'refund' | 'tick';

const mallOrders: OrderShortcut[] = [
  ['待付款', 1, 'card'],
  ['待发货', 2, 'box'],
  ['待收货', 3, 'truck'],
  ['待评论', 4, 'comment'],
  ['退换货', 5, 'return'],
];
const allianceOrders: OrderShortcut[] = [
  ['待付款', 1, 'card'],
  ['待使用', 2, 'ticket'],
  ['已退单', 3, 'refund'],
  ['已完成', 4, 'tick'],
  ['退换货', 6, 'return'],
];
/** Those that an agent's customers have placed. */
export const customersOrders: OrderShortcut[] = [
  ['待确认', 1, 'tick'],
  ['待发货', 2, 'box'],
  ['待收货', 3, 'truck'],
];

interface Layout {
  regions: Region[];
  orders: OrderShortcut[];
  isForAgents: boolean;
  /** The page of an order list. */
  orderList(key: number, ofCustomers?: boolean): string;
}

/** The edition in which agents buy and keep their goods. */
const agentsMall = 11;

export function layoutOf({ edition, inAlliance }: Place): Layout {
  const isForAgents = edition === agentsMall;
  const orders = inAlliance ? allianceOrders : mallOrders;
  return {
    isForAgents,
    regions: isForAgents ? ofAgents : ofMall,
    orders: isForAgents ? orders.slice(0, 3) : orders,
    orderList(key, ofCustomers) {
      if (isForAgents) return `agentOrder?key=${key}${ofCustomers ? '&next=1' : ''}`;
      return inAlliance ? `order1?key=${key}&alliance=1` : `order?key=${key}`;
    },
  };
}

/** What a member sees who has just come: nothing that is still to be earned. */
export const newcomersFigures: FigureName[] = ['trail', 'follows', 'favourites'];
