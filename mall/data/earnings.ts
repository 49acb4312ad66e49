import type { Mall } from '../mall';
import { type Agent, agentOf, agentsOf, lineOfAgent } from './agents';
import { moveBalance } from './ledger';
import type { PlacedOrder } from './orders';

/** What an order brings to the agents of its line, in percent of what was paid for it. */
const shares = { store: 8, region: 3, city: 2, province: 1 };
const codes = { ofOrder: 106, ofGrade: 107, refunded: 108 };

/** The codes of all that agents earn, or have to give back, by orders. */
export const earningCodes: readonly number[] = Object.values(codes);

/** Who earns by an order: the store that hands it over and all above it, or all above the agent who has bought. */
function earnersOf(mall: Mall, { agent_id, user_id, pay_source_mall }: PlacedOrder): Agent[] {
  const store = agent_id && agentsOf(mall).find(({ id }) => id === agent_id);
  if (store) return lineOfAgent(mall, store);
  const buyer = mall.members.get(user_id);
  const agent = pay_source_mall === 11 && buyer && agentOf(mall, buyer);
  return agent ? lineOfAgent(mall, agent).slice(1) : [];
}

/** Gives agents their part of an order when its buyer has it, and takes it back for what he is refunded. */
export function shareOrder(mall: Mall, order: PlacedOrder, amount: number, time = Date.now()): void {
  for (const { member, grade } of earnersOf(mall, order)) {
    const own = grade === 'store' ? codes.ofOrder : codes.ofGrade;
    const { order_number, product_list } = order;
    moveBalance(member, 'agent_balance', (amount * shares[grade]) / 100, amount < 0 ? codes.refunded : own, {
      order_number,
      product_name: product_list[0]?.product_name,
      create_time: time,
    });
  }
}
