import { type Answers, type Question, refuse } from '../../answer';
import { allianceOrdersOf, refundAllianceOrder } from '../../data/alliance-orders';

/** What merchants nearby do about the newest order of a member that waits for it. The phone's menu stands for them. */
export const answers: Answers = {
  /** He shows the order's code, and gets what he has bought. */
  'back-office/use-offer'(question) {
    const order = newest(question, 2) ?? refuse('没有待使用的订单');
    order.orderState = 4;
    return `${order.orderNumber} 已使用`;
  },

  'back-office/answer-refund'(question) {
    const order = newest(question, 6) ?? refuse('没有申请退款的订单');
    if (question.params.step === 'agree') {
      refundAllianceOrder(question.mall, order);
      return `${order.orderNumber} 已退款`;
    }
    Object.assign(order, { orderState: 2, returnable: 0, refusalReason: '已为您备好，无法退款' });
    return `${order.orderNumber} 已拒绝退款`;
  },
};

const newest = ({ mall, member }: Question, state: number) =>
  allianceOrdersOf(mall, member()).find(({ orderState }) => orderState === state);
