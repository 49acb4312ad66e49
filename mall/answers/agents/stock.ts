/*
 * Shows an agent his shelves and lets one with a store add to them, clear them or record what went
 * out. Requests for one shelf go through shelfAsked, which searches the agent's own shelves only,
 * and those that belong to a store call store first, which refuses everyone else. Stock is a map
 * from attribute names to a count, and outputs are kept beside it on the shelf. stockRecord sums
 * both up for the list.
 */
import type { OutputEntry } from '../../../src/agents/inventory_detail/output';
import { type Answers, type Question, refuse } from '../../answer';
import { addStock, clearShelf, readNames, type Shelf, shelvesOf, takeStock } from '../../data/agent-stock';
import { type Agent, agentOf } from '../../data/agents';
import { recordsOf } from '../../fields';
import { page } from '../../lists';
import { storeOf } from './store';

/** What agents have in stock, and what goes in and out of that of a store. */
export const answers: Answers = {
  'phone/agent/order/find_agent_product_list'(question) {
    const { mall, params } = question;
    return page(
      shelvesOf(mall, ownAgent(question)).map((shelf) => stockRecord(shelf, params)),
      params,
    );
  },

  'phone/agent/order/delete_agent_product'(question) {
    clearShelf(question.mall, store(question), Number(question.params.id));
  },

  'phone/agent/order/agent_product_detail'(question) {
    const { product, held } = shelfAsked(question, question.params.id);
    return {
      productId: product.id,
      productName: product.product_name,
      productStocks: [...held].map(([productAttributeNames, productAttributeStock]) => ({
        productAttributeNames,
        productAttributeStock,
      })),
    };
  },

  'phone/agent/order/store_output_record'(question) {
    // Called for its refusal alone; the agent it returns is not needed here.
    store(question);
    const { outputs } = shelfAsked(question, question.params.agent_product_id);
    const records = outputs.map(({ time, names, count }) => ({
      dayTime: time,
      productAttributeNames: names,
      productAttributeStock: count,
    }));
    return page(records, question.params);
  },

  /** All that was sent, or nothing. */
  'phone/agent/order/retail_store_output'(question) {
    store(question);
    // Every shelf is looked up before anything is taken, so one unknown id refuses the whole
    // batch.
    const entries = recordsOf<OutputEntry>(question.params.agentStoreOutputs).map((entry) => ({
      shelf: shelfAsked(question, entry.agent_product_id),
      names: entry.product_attribute_names,
      count: Number(entry.product_attribute_stock),
      time: Number(entry.day_time),
    }));
    if (!entries.length) refuse('出货量不能为空');
    // What would remain per shelf and attribute once the earlier entries are taken. Two entries of
    // 3 against a stock of 5 leave 2, then -1, and the second is refused; checked one by one
    // against the shelf, both would pass.
    const left = new Map<string, number>();
    for (const { shelf, names, count, time } of entries) {
      if (!Number.isInteger(count) || count <= 0) refuse('出货量不正确');
      // Written as a negation so that a time that is no number, which compares false with
      // everything, is refused too.
      if (!(time <= Date.now())) refuse('出货日期不正确');
      const key = `${shelf.id} ${names}`;
      const rest = (left.get(key) ?? shelf.held.get(names) ?? 0) - count;
      if (rest < 0) refuse(`${names || '该产品'}库存不足`);
      left.set(key, rest);
    }
    // Runs only after the loop above has accepted every entry; taking stock inside that loop would
    // leave a refused batch half done.
    for (const { shelf, ...output } of entries) takeStock(shelf, output);
  },

  'phone/agent/order/add_agent_product'(question) {
    const { mall, params } = question;
    const agent = store(question);
    const product = mall.products.get(Number(params.productId)) ?? refuse('商品不存在');
    const names = readNames(params.productAttribute);
    const known = product.productAttributeStock.map((one) => readNames(one.product_attribute_names));
    // With names given, the product must have exactly that combination. Without them, it must have
    // no named attributes at all, so stock never lands under an empty name beside the real ones.
    if (names ? !known.includes(names) : known.some(Boolean)) refuse('请选择商品属性');
    const count = Number(params.productNumber);
    // Zero is allowed here, unlike in an output, which must be at least 1.
    if (!Number.isInteger(count) || count < 0) refuse('添加数量不正确');
    addStock(mall, agent, product, names, count);
  },
};

export const ownAgent = ({ mall, member }: Question): Agent =>
  agentOf(mall, member()) ?? refuse('您还不是代理商');

/** The agent who asks, if he runs a store. */
function store(question: Question): Agent {
  // Throws for an agent without a store; the store itself is dropped, since callers need the
  // agent.
  storeOf(question);
  return ownAgent(question);
}

/**
 * The id is compared as a number, so a missing one becomes NaN, matches no shelf and is refused.
 */
const shelfAsked = (question: Question, id: string | undefined): Shelf =>
  shelvesOf(question.mall, ownAgent(question)).find((shelf) => shelf.id === Number(id)) ??
  refuse('库存不存在');

/** What there is of a product, and what went out of it in the time that was asked for. */
export const stockRecord = (
  { id, product, held, outputs }: Shelf,
  { start_time, end_time }: Record<string, string>,
) => ({
  id,
  product_name: product.product_name,
  product_cover_image: product.product_cover_image,
  product_stock: [...held.values()].reduce((sum, count) => sum + count, 0),
  product_number: outputs
    .filter(({ time }) => time >= Number(start_time) && time < Number(end_time) + 1000)
    .reduce((sum, { count }) => sum + count, 0),
});
