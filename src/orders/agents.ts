import type { Order } from './records';
import { isPaid } from './states';

/** What agents can do with an order where it is listed: the buyer himself, or the agent above him. */
export const agentActionLabels = {
  cancelOrder: '取消订单',
  enSureGoods: '确认收货',
  affirmOrder: '确认付款',
  toLogistics: '查看物流',
};
export type AgentAction = keyof typeof agentActionLabels;

type Codes = Pick<Order, 'order_state' | 'order_transaction_state'>;

export function agentActionsOf(order: Codes, isOfNext: boolean): AgentAction[] {
  const state = Number(order.order_state);
  if (!isPaid(order)) return state > 3 ? [] : [isOfNext ? 'affirmOrder' : 'cancelOrder'];
  if (state !== 2) return [];
  return [isOfNext ? 'toLogistics' : 'enSureGoods'];
}

/** Whether it can be paid together with others: all else is paid already, or closed. */
export const isPayable = (order: Codes): boolean => !isPaid(order) && agentActionsOf(order, false).length > 0;
