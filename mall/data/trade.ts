import { storeAddress } from '../../src/checkout/stores';
import type { Mall, Member } from '../mall';
import { passOn, supplyFor } from './agent-stock';
import { type Agent, agentsOf } from './agents';
import { shareOrder } from './earnings';
import { fansOf } from './members';
import { cents, type Draft, lineOf, type PlacedOrder, recallOrders, ship } from './orders';
import { pick, scatter } from './picks';
import type { Product } from './products';
import { gradePrices } from './purchases';
import { customers } from './traders';

const hour = 3_600_000;
const day = 24 * hour;
/** How far back the agents' books go, in days. */
const opened = 1200;

type Past = [buyer: Member, draft: Draft & { order_time: number }];

/**
 * What agents have bought in the years before this mall was opened, what their stores have handed over, and what teams
 * have bought. It fills their lists, their ledgers and all figures about them.
 */
export function recallTrade(mall: Mall): void {
  const now = Date.now();
  const agents = agentsOf(mall);
  const past = [
    ...agents.flatMap((agent) => [...purchases(mall, agent, now), ...handedOver(mall, agent, now)]),
    ...boughtByTeam(mall, now),
  ];
  const orders = recallOrders(
    mall,
    past.toSorted(([, a], [, b]) => a.order_time - b.order_time),
  );
  for (const order of orders) if (order.order_state === 2) send(mall, order);
  const received = orders.filter(({ order_end_time }) => order_end_time);
  for (const order of received.toSorted((a, b) => a.order_end_time - b.order_end_time)) {
    shareOrder(mall, order, order.total_amount, order.order_end_time);
    supplyFor(mall, order);
    passOn(mall, order, order.order_end_time);
  }
}

function send(mall: Mall, order: PlacedOrder): void {
  order.order_state = 1;
  ship(mall, order, order.order_time + day, 12 * hour);
}

/** An agent stocks up every few weeks. The last orders are still under way, one of them unpaid. */
function purchases(mall: Mall, { id, member, grade }: Agent, now: number): Past[] {
  const goods = [...mall.products.values()].filter(({ is_autarky, type }) => !is_autarky && type === 1);
  const order = (ago: number, state: Partial<PlacedOrder>): Past => {
    const product = pick(goods, `${id} ${ago}`);
    const line = lineOf(product, stockOf(product), 1 + scatter(`${ago} ${id}`, grade === 'store' ? 6 : 12));
    const price = gradePrices([product], grade)[0]?.pay_money ?? 0;
    line.product_actual_money = cents(price * line.product_number);
    return [member, { ...draftOf(product, line), pay_source_mall: 11, order_time: now - ago, ...state }];
  };
  const paid = { order_transaction_state: 2 };
  const recent = [
    order(6 * hour + id * 60_000, {}),
    order(3 * day, paid),
    order(5 * day, { ...paid, order_state: 2 }),
    order(12 * day, { order_state: 5 }),
  ];
  const earlier = Array.from({ length: opened / 45 - 1 }, (_, place) => {
    const ago = (place + 1) * 45 * day - scatter(`${id}${place}`, 30) * day;
    return order(ago, { ...paid, ...ended(now - ago + 4 * day) });
  });
  return [...recent, ...earlier];
}

/** What customers have collected at a store, or had brought from there. The last ones still wait. */
function handedOver(mall: Mall, { id, member, store }: Agent, now: number): Past[] {
  if (!store) return [];
  const buyers = customers.flatMap(([number, , , , referee]) =>
    referee === member.user_account ? (mall.members.get(number) ?? []) : [],
  );
  const isHere = ({ merchant_id, is_autarky, is_self, type }: Product) =>
    type === 1 && (is_autarky ? merchant_id === Number(store.merchantIds) : is_self);
  const goods = [...mall.products.values()].filter(isHere);
  // The further back, the fewer of them the books still have.
  const days = Array.from(
    { length: 60 },
    (_, place) => Math.floor(place ** 2 / 3) + scatter(`${id} ${place}`, place + 1),
  );
  // A little earlier today somebody has collected his, too.
  return [0.05, ...days].flatMap((ago): Past[] => {
    const order_time = now - ago * day - (2 + scatter(`${ago}${id}`, 5)) * hour;
    const product = pick(goods, `${ago} at ${id}`);
    const line = lineOf(product, stockOf(product), 1 + scatter(`${id}${ago}`, 3));
    const draft: Past[1] = {
      ...draftOf(product, line),
      order_time,
      order_transaction_state: 2,
      advance_pay: product.is_autarky ? pick([2, 7], `${ago}`) : pick([1, 2, 6], `${ago}`),
      is_yourself: 1,
      distributionMode: scatter(`${id}-${ago}`, 4) ? 2 : 3,
      agent_id: store.id,
      agent_name: store.agentName,
      agent_address: storeAddress(store),
      ...(ago > 0 && ended(order_time + 90 * 60_000)),
    };
    const buyer = buyers[scatter(`${ago}/${id}`, buyers.length)];
    return buyer ? [[buyer, draft]] : [];
  });
}

/**
 * Those whom the first member has brought buy something every few weeks, but none of the first four products: the team
 * report counts these, and `answers/account/team.ts` has them bought for it.
 */
function boughtByTeam(mall: Mall, now: number): Past[] {
  const first = mall.members.get(1);
  const goods = [...mall.products.values()]
    .slice(4)
    .filter(({ is_autarky, type }) => !is_autarky && type === 1);
  return fansOf(mall.members.values(), first as Member).flatMap((fan) =>
    Array.from({ length: opened / 50 }, (_, place): Past => {
      const ago = 20 + place * 50 + scatter(`${fan.id} buys ${place}`, 40);
      const order_time = now - ago * day;
      const product = pick(goods, `${fan.id} ${place}`);
      const line = lineOf(product, stockOf(product), 1 + scatter(`${place} by ${fan.id}`, 3));
      const state = { order_transaction_state: 2, ...ended(order_time + 4 * day) };
      return [fan, { ...draftOf(product, line), order_time, ...state }];
    }),
  );
}

const ended = (order_end_time: number) => ({ order_state: 4, order_evaluate_state: 1, order_end_time });

const stockOf = (product: Product) => product.productAttributeStock[0]?.product_attribute_names ?? '';

const draftOf = ({ merchant_id, merchant_name }: Product, line: ReturnType<typeof lineOf>) => ({
  merchant_id,
  merchant_name,
  total_amount: line.product_actual_money,
  total_integral: 0,
  advance_pay: 1,
  product_list: [line],
});
