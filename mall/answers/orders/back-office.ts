import { type Answers, type Question, refuse } from '../../answer';
import { ordersOf, receive, ship } from '../../data/orders';

/**
 * What merchants and stores do for a member, one step at each call, for the newest order that waits for it. The phone's
 * menu stands for them. They answer with what has been done.
 */
export const answers: Answers = {
  'back-office/ship'(question) {
    const order = waiting(question).find(({ is_yourself }) => !is_yourself);
    if (!order) return refuse('没有待发货的订单');
    ship(question.mall, order);
    return `${order.order_number} 已发货`;
  },

  'back-office/hand-over'(question) {
    const order = waiting(question).find(({ is_yourself }) => is_yourself);
    if (!order) return refuse('没有待自取的订单');
    receive(question.mall, order);
    return `${order.order_number} 已交付`;
  },
};

/** The member's orders that are paid and still with the merchant. */
const waiting = ({ mall, member }: Question) =>
  ordersOf(mall, member()).filter(
    ({ order_state, order_transaction_state }) => order_state === 1 && order_transaction_state === 2,
  );
