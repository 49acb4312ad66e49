import { refuse } from '../answer';
import { type Mall, partOf } from '../mall';
import { type Agent, agentOf, agentsOf } from './agents';
import type { PlacedLine, PlacedOrder } from './orders';
import { scatter } from './picks';
import type { Product } from './products';

/** What went out of an agent's stock. */
interface Output {
  time: number;
  /** Size, colour and the like, as the product names them; empty where it has none. */
  names: string;
  count: number;
}

/** What an agent has of a product. */
export interface Shelf {
  id: number;
  product: Product;
  /** How many pieces there are, by their names as in `Output`. */
  held: Map<string, number>;
  /** The latest first. */
  outputs: Output[];
}

const shelves = partOf(() => new Map<Agent, Shelf[]>());

export const shelvesOf = (mall: Mall, agent: Agent): Shelf[] => shelves(mall).get(agent) ?? [];

/** Their numbers differ from agent to agent, so that none finds what is another's. */
const idOf = (agent: Agent, product: Product) => agent.id * 1_000_000 + product.id;

function shelfFor(mall: Mall, agent: Agent, product: Product): Shelf {
  const all = shelvesOf(mall, agent);
  const found = all.find((shelf) => shelf.product === product);
  if (found) return found;
  const shelf: Shelf = { id: idOf(agent, product), product, held: new Map(), outputs: [] };
  shelves(mall).set(agent, [...all, shelf]);
  return shelf;
}

export function clearShelf(mall: Mall, agent: Agent, id: number): void {
  const all = shelvesOf(mall, agent);
  if (!all.some((shelf) => shelf.id === id)) refuse('库存不存在');
  shelves(mall).set(
    agent,
    all.filter((shelf) => shelf.id !== id),
  );
}

const withoutSpecification = '无属性库存';
export const readNames = (names = '') => (names === withoutSpecification ? '' : names);

export function addStock(mall: Mall, agent: Agent, product: Product, names: string, count: number): void {
  const { held } = shelfFor(mall, agent, product);
  held.set(names, (held.get(names) ?? 0) + count);
}

export function takeStock({ held, outputs }: Shelf, output: Output): void {
  held.set(output.names, Math.max((held.get(output.names) ?? 0) - output.count, 0));
  const place = outputs.findIndex(({ time }) => time <= output.time);
  outputs.splice(place < 0 ? outputs.length : place, 0, output);
}

/** Whose goods an order takes with it: those of the store that hands it over, or of the agent above its buyer. */
function supplierOf(mall: Mall, { agent_id, user_id, pay_source_mall }: PlacedOrder): Agent | undefined {
  if (agent_id) return agentsOf(mall).find(({ id }) => id === agent_id);
  const buyer = pay_source_mall === 11 && buyerOf(mall, user_id);
  return buyer ? agentsOf(mall).find(({ id }) => id === buyer.above) : undefined;
}

function buyerOf(mall: Mall, user_id: number): Agent | undefined {
  const member = mall.members.get(user_id);
  return member && agentOf(mall, member);
}

/** A store's own goods are none of the mall's. */
const stocked = (mall: Mall, { product_list }: PlacedOrder) =>
  product_list.flatMap((line: PlacedLine) => {
    const product = !line.is_autarky && mall.products.get(line.product_id);
    return product
      ? [{ product, names: readNames(line.product_attribute_names), count: line.product_number }]
      : [];
  });

/** The goods of an order are with their buyer: they leave one agent's stock, and go into that of one who bought them. */
export function passOn(mall: Mall, order: PlacedOrder, time: number): void {
  const supplier = supplierOf(mall, order);
  const buyer = order.pay_source_mall === 11 && buyerOf(mall, order.user_id);
  for (const { product, names, count } of stocked(mall, order)) {
    if (supplier) takeStock(shelfFor(mall, supplier, product), { time, names, count });
    if (buyer) addStock(mall, buyer, product, names, count);
  }
}

/** Whoever passed goods on before this mall was opened had them, and has some left. */
export function supplyFor(mall: Mall, order: PlacedOrder): void {
  const supplier = supplierOf(mall, order);
  if (!supplier) return;
  for (const { product, names, count } of stocked(mall, order)) {
    const isNew = !shelfFor(mall, supplier, product).held.has(names);
    const rest = isNew ? scatter(`${supplier.id} ${product.id}`, 24) : 0;
    addStock(mall, supplier, product, names, count + rest);
  }
}
