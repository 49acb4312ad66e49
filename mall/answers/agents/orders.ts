/*
 * Answers an agent's requests about his grade and about orders of the agents' edition. The two
 * lists start from his own orders or from those of the agents nextAgents gives, and both pass
 * through listed for filtering and paging. Cancelling and receiving start at ownOrder and so reach
 * only what the member bought himself, while affirming a payment searches all orders and lets
 * concerns decide. Each check stands before the first change, because refuse ends the call by
 * throwing.
 */
import { type Answers, type Question, refuse } from '../../answer';
import { agentOf, gradeId, grades, nextAgents } from '../../data/agents';
import {
  agentsEdition,
  allOrders,
  closeOrder,
  concerns,
  ordersOf,
  type PlacedOrder,
  receive,
} from '../../data/orders';
import { book, unpaidOrders, way } from '../../data/payments';
import { counted } from '../../lists';
import { ownAgent } from './stock';

export const answers: Answers = {
  /** Who the member is as an agent; an empty record for those who are none. */
  'phone/agent/order/find_operat_grade'({ mall, member }) {
    const agent = agentOf(mall, member());
    if (!agent) return {};
    const { id, grade, store, member: own, ...area } = agent;
    // Takes above out of the area, as the rest is spread into the answer below and would carry it
    // to the phone.
    const { above: _, ...region } = area;
    // The name falls back from region to city to province, and `||` also skips empty text: an
    // empty region with the city 杭州市 gives 杭州市代理.
    return {
      operat_grade_id: gradeId(grade),
      operatGrade: { grade_name: grades[grade], is_retail_store: store ? 1 : 0 },
      id,
      agent_name: store?.agentName ?? `${region.region || region.city || region.province}代理`,
      agent_admin: own.user_name,
      agent_phone: store?.agentPhone ?? own.user_phone,
      agent_log: store?.agentLog ?? own.user_head,
      agent_detailed_address: store?.agentDetailedAddress ?? '',
      ...region,
    };
  },

  'phone/agent/order/find_agent_order': (question) =>
    listed(question, ordersOf(question.mall, ownAgent(question).member)),

  'phone/agent/order/find_next_agent_order'(question) {
    const below = nextAgents(question.mall, ownAgent(question)).map(({ member }) => member.id);
    return listed(
      question,
      allOrders(question.mall).filter(({ user_id }) => below.includes(user_id)),
    );
  },

  'phone/agent/order/cancel_agent_order'(question) {
    const { cancel_reason } = question.params;
    const order = ownOrder(question);
    if (!cancel_reason) return refuse('请选择取消原因');
    // State 1 is the unpaid one; any other stops here, before closeOrder has touched the order.
    if (order.order_transaction_state !== 1) refuse('订单已付款，请联系上级代理');
    closeOrder(question.mall, order);
    order.cancel_reason = cancel_reason;
  },

  'phone/agent/order/confirm_receipt_order'(question) {
    const order = ownOrder(question);
    if (order.order_state !== 2 || order.order_transaction_state !== 2)
      refuse('订单状态已变化，不能确认收货');
    receive(question.mall, order);
  },

  /** The money has reached the agent above in a way of their own. Nobody confirms what he owes himself. */
  'phone/agent/order/affirm_agent_order'({ mall, params, member }) {
    const own = member();
    const order = allOrders(mall).find(({ id }) => id === Number(params.id));
    // An unknown order, his own and one that does not concern him get the same answer, so the
    // reply does not tell them apart.
    if (!order || order.user_id === own.id || !concerns(mall, order, own)) return refuse('订单不存在');
    book(mall, unpaidOrders(mall, order.order_number), way.offline);
  },
};

/**
 * Searching only the member's own orders is the ownership check: another's id is refused just like
 * one that does not exist.
 */
const ownOrder = ({ mall, params, member }: Question): PlacedOrder =>
  ordersOf(mall, member()).find(
    ({ id, pay_source_mall }) => id === Number(params.id) && pay_source_mall === agentsEdition,
  ) ?? refuse('订单不存在');

/** What agents have bought, by the states that were asked for. What has to be paid is not closed. */
function listed({ params }: Question, orders: readonly PlacedOrder[]) {
  const payment = Number(params.order_transaction_state);
  const state = Number(params.order_state);
  // A missing filter becomes NaN, which is falsy and lets everything through. With payment 1 and
  // no order state, orders in state 5 drop out; asking for state 5 itself brings them back.
  const found = orders.filter(
    ({ pay_source_mall, order_transaction_state, order_state }) =>
      pay_source_mall === agentsEdition &&
      (!payment || order_transaction_state === payment) &&
      (state ? order_state === state : payment !== 1 || order_state !== 5),
  );
  return counted(
    found.map(({ product_list, ...order }) => ({ ...order, order_product: product_list })),
    params,
  );
}
