/*
 * Shows an agent what he and the agents below him earn and send out. Whoever asks is found by
 * ownAgent, and a request that names another agent goes through agentBelow, which refuses those
 * outside his line. The sums come from earningsIn, and the products from the agent's shelves.
 */
import { type Answers, type Question, refuse } from '../../answer';
import { shelvesOf } from '../../data/agent-stock';
import { type Agent, agentsOf, lineOfAgent, nextAgents } from '../../data/agents';
import { earningsIn } from '../../data/earnings';
import { page } from '../../lists';
import { ownAgent, stockRecord } from './stock';

/** What agents earn, by the orders that brought it. */
export const answers: Answers = {
  'phone/agent/order/find_next_agent'(question) {
    const { login_user_id } = question.params;
    const of = login_user_id ? agentBelow(question, login_user_id) : ownAgent(question);
    return nextAgents(question.mall, of).map(({ member, store, province, city, region }) => ({
      user_id: member.id,
      user_name: member.user_name,
      agent_name: store?.agentName ?? '',
      province,
      city,
      region,
    }));
  },

  'phone/agent/order/find_agent_statist'(question) {
    const { user_id, start_time, end_time, start_month, end_month } = question.params;
    const { member } = agentBelow(question, user_id);
    // A missing start counts as 0 and a missing end as now, so the call without arguments covers
    // all time.
    const within = (start = '0', end = String(Date.now())) => {
      const { count, sum } = earningsIn(member, Number(start), Number(end));
      return { count, profit: sum };
    };
    return {
      dateData: within(start_time, end_time),
      monthData: within(start_month, end_month),
      allData: within(),
    };
  },

  /** The products of which something went out in that time. */
  'phone/agent/order/find_agent_order_detail_list'(question) {
    const { mall, params } = question;
    const records = shelvesOf(mall, ownAgent(question)).map((shelf) => stockRecord(shelf, params));
    // Drops records with a product_number of 0 before the page is cut, so that pages are filled
    // with products that moved.
    return page(
      records.filter(({ product_number }) => product_number),
      params,
    );
  },

  'phone/rebate/find_rebate_agent'({ params, member }) {
    if (params.type !== '8') refuse('参数错误');
    return earningsIn(member(), Number(params.startTime), Number(params.endTime)).sum;
  },
};

/** An agent by his member's number: the one who asks, or somebody below him. */
function agentBelow(question: Question, userId: string | undefined): Agent {
  const own = ownAgent(question);
  const found = agentsOf(question.mall).find(({ member }) => member.id === Number(userId));
  // The line of the agent found must contain the very object that ownAgent gave, since includes
  // compares by identity. An unknown number gets the same refusal as an agent from elsewhere.
  return found && lineOfAgent(question.mall, found).includes(own) ? found : refuse('只能查看下级代理');
}
