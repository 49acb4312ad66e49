import { refuse } from '../answer';
import { type Mall, partOf } from '../mall';
import { type Agent, agentOf } from './agents';
import { earnersOf } from './earnings';
import { linesLeft } from './order-lines';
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

export function takeStock(shelf: Shelf, output: Output): void {
  shelf.held.set(output.names, Math.max((shelf.held.get(output.names) ?? 0) - output.count, 0));
  noteOutput(shelf, output);
}

function noteOutput({ held, outputs }: Shelf, output: Output): void {
  if (!held.has(output.names)) held.set(output.names, 0);
  const place = outputs.findIndex(({ time }) => time <= output.time);
  outputs.splice(place < 0 ? outputs.length : place, 0, output);
}

const stocked = (mall: Mall, order: Pick<PlacedOrder, 'product_list'>) =>
  linesLeft(order).flatMap((line) => {
    const product = mall.products.get(line.product_id);
    return product
      ? [{ product, names: readNames(line.product_attribute_names), count: line.product_number }]
      : [];
  });

/**
 * The goods of an order are with their buyer. They leave the stock of the store that has handed them over, or of the
 * agent above its buyer; all who earn by it see them go out. An agent who has bought has them in his own stock.
 */
export function passOn(mall: Mall, order: PlacedOrder, time: number): void {
  const [supplier, ...above] = earnersOf(mall, order);
  const buyer = buyingAgent(mall, order);
  for (const { product, names, count } of stocked(mall, order)) {
    const output = { time, names, count };
    if (supplier) takeStock(shelfFor(mall, supplier, product), output);
    for (const agent of above) noteOutput(shelfFor(mall, agent, product), output);
    if (buyer) addStock(mall, buyer, product, names, count);
  }
}

/** An agent who sends goods back after all no longer has them in his stock. */
export function takeBack(mall: Mall, order: PlacedOrder, line: PlacedLine): void {
  const buyer = buyingAgent(mall, order);
  if (!buyer) return;
  for (const { product, names, count } of stocked(mall, { product_list: [line] })) {
    const { held } = shelfFor(mall, buyer, product);
    held.set(names, Math.max((held.get(names) ?? 0) - count, 0));
  }
}

/** The agent whose stock an order fills, if one has placed it as such. */
function buyingAgent(mall: Mall, { pay_source_mall, user_id }: PlacedOrder): Agent | undefined {
  const member = mall.members.get(user_id);
  return pay_source_mall === 11 && member ? agentOf(mall, member) : undefined;
}

/** Whoever passed goods on before this mall was opened had them, and all have some left. */
export function supplyFor(mall: Mall, order: PlacedOrder): void {
  for (const [place, agent] of earnersOf(mall, order).entries()) {
    for (const { product, names, count } of stocked(mall, order)) {
      const isNew = !shelfFor(mall, agent, product).held.has(names);
      const rest = isNew ? scatter(`${agent.id} ${product.id}`, 24) : 0;
      addStock(mall, agent, product, names, rest + (place ? 0 : count));
    }
  }
}
