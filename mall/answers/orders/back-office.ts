import { type Answers, refuse } from '../../answer';
import { ordersOf, receive, ship } from '../../data/orders';

/**
 * What merchants and stores do for a member, one step at each call, for the newest order that waits for it. The phone's
 * menu stands for them. They answer with what has been done.
 */
export const answers: Answers = {
  'back-office/ship'({ mall, member }) {
    const order = ordersOf(mall, member())
      .filter(
        ({ order_state, order_transaction_state }) => order_state === 1 && order_transaction_state === 2,
      )
      .find(({ is_yourself }) => !is_yourself);
    if (!order) return refuse('没有待发货的订单');
    ship(mall, order);
    return `${order.order_number} 已发货`;
  },

  'back-office/hand-over'({ mall, member }) {
    const order = ordersOf(mall, member())
      .filter(
        ({ order_state, order_transaction_state }) => order_state === 1 && order_transaction_state === 2,
      )
      .find(({ is_yourself }) => is_yourself);
    if (!order) return refuse('没有待自取的订单');
    receive(mall, order);
    return `${order.order_number} 已交付`;
  },
};
