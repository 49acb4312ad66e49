import type { Mall, Member } from '../mall';
import { type Agent, agentOf, agentsOf, lineOfAgent } from './agents';
import { cents, ledgerOf, moveBalance } from './ledger';
import type { PlacedOrder } from './orders';

/** What an order brings to the agents of its line, in percent of what was paid for it. */
const shares = { store: 8, region: 3, city: 2, province: 1 };
const codes = { ofOrder: 106, ofGrade: 107, refunded: 108 };

/** What an agent has earned by orders, and by how many. Pages name a time by its seconds: all of the last one counts. */
export function earningsIn(member: Member, start: number, end: number): { count: number; sum: number } {
  const earned = ledgerOf(member, 'agent_balance').filter(
    ({ type, create_time }) =>
      Object.values(codes).includes(type) && create_time >= start && create_time < end + 1000,
  );
  return {
    count: earned.filter(({ type }) => type !== codes.refunded).length,
    sum: cents(earned.reduce((sum, { number }) => sum + number, 0)),
  };
}

/** Who earns by an order, the nearest first: the store that hands it over and all above it, or all above the agent who has bought. */
export function earnersOf(mall: Mall, { agent_id, user_id, pay_source_mall }: PlacedOrder): Agent[] {
  const store = agent_id && agentsOf(mall).find(({ id }) => id === agent_id);
  if (store) return lineOfAgent(mall, store);
  const buyer = mall.members.get(user_id);
  const agent = pay_source_mall === 11 && buyer && agentOf(mall, buyer);
  return agent ? lineOfAgent(mall, agent).slice(1) : [];
}

/** Gives agents their part of an order when its buyer has it, and takes it back for what he is refunded. */
export function shareOrder(mall: Mall, order: PlacedOrder, amount: number, time = Date.now()): void {
  const source = mall.members.get(order.user_id);
  for (const { member, grade } of earnersOf(mall, order)) {
    const own = grade === 'store' ? codes.ofOrder : codes.ofGrade;
    const { order_number, product_list } = order;
    moveBalance(member, 'agent_balance', (amount * shares[grade]) / 100, amount < 0 ? codes.refunded : own, {
      order_number,
      product_name: product_list[0]?.product_name,
      create_time: time,
      source,
    });
  }
}
