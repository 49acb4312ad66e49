import { type Answers, type Question, refuse } from '../../answer';
import { type Agent, agentOf, grades, nextAgents } from '../../data/agents';
import { agentsEdition, allOrders, ordersOf, type PlacedOrder } from '../../data/orders';
import { counted } from '../../lists';

export const answers: Answers = {
  /** Who the member is as an agent; an empty record for those who are none. */
  'phone/agent/order/find_operat_grade'({ mall, member }) {
    const agent = agentOf(mall, member());
    if (!agent) return {};
    const { id, grade, store, member: own, ...area } = agent;
    const { above: _, ...region } = area;
    return {
      operat_grade_id: Object.keys(grades).indexOf(grade) + 1,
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
    listed(question, ordersOf(question.mall, agent(question).member)),

  'phone/agent/order/find_next_agent_order'(question) {
    const below = nextAgents(question.mall, agent(question)).map(({ member }) => member.id);
    return listed(
      question,
      allOrders(question.mall).filter(({ user_id }) => below.includes(user_id)),
    );
  },
};

const agent = ({ mall, member }: Question): Agent => agentOf(mall, member()) ?? refuse('您还不是代理商');

/** What agents have bought, by the states that were asked for. */
function listed({ params }: Question, orders: readonly PlacedOrder[]) {
  const found = orders.filter(
    ({ pay_source_mall, order_transaction_state, order_state }) =>
      pay_source_mall === agentsEdition &&
      (!params.order_transaction_state ||
        order_transaction_state === Number(params.order_transaction_state)) &&
      (!params.order_state || order_state === Number(params.order_state)),
  );
  return counted(
    found.map(({ product_list, ...order }) => ({ ...order, order_product: product_list })),
    params,
  );
}
