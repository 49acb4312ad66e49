/*
 * Lets a retail store list, export and hand over the orders that buyers are to get from it.
 * Everything rests on paidAt, which keeps the paid orders bound to this store; toHandOver narrows
 * them to those still waiting, and asked to a state and a time. The list and the spreadsheet share
 * asked and cardOf, so they show the same orders with the same amounts. A handover first matches
 * the numbers against the waiting orders and then calls receive for each.
 */
import { type Answers, type Question, Reply, refuse } from '../../answer';
import { agentOf } from '../../data/agents';
import type { Store } from '../../data/merchants';
import { amountLeft, linesLeft } from '../../data/order-lines';
import { allOrders, type PlacedOrder, receive } from '../../data/orders';
import { numberedPage } from '../../lists';
import type { Mall } from '../../mall';
import { spreadsheet } from '../../spreadsheet';

/** What a retail store hands over. It learns of nothing that is to be had elsewhere. */
export const answers: Answers = {
  'phone/agent/order/find_agent_yourself_order'(question) {
    const rows = asked(question).map(cardOf);
    // The total counts all rows found, not those on the page, so that the phone knows whether more
    // follow.
    return new Reply(numberedPage(rows, question.params), { total: rows.length });
  },

  /** A file for Excel, with buyers' names and addresses: for the store itself and nobody else. */
  'productshow/agent_yourself_order_excel'(question) {
    const cards = asked(question).map(cardOf);
    // The cells stand in the order of the headings below, and a change to one needs the same
    // change in the other. timeOf adds eight hours and then reads the result as UTC, so the times
    // do not depend on the server's time zone: 01:30 UTC is printed as 09:30.
    const rows = cards.map((card) => [
      card.orderNumber,
      timeOf(card.createTime),
      card.orderProducts
        .map(({ productName, productAttribute, productNumber }) =>
          [productName, productAttribute, `x${productNumber}`].filter(Boolean).join(' '),
        )
        .join('；'),
      card.totalAmount.toFixed(2),
      card.distributionMode === 2 ? '到店自取' : '送货上门',
      card.consigneeName,
      card.phone,
      card.province + card.city + card.region + card.detailedAddress,
      card.orderEndTime ? timeOf(card.orderEndTime) : '',
    ]);
    const names = ['订单号', '下单时间', '商品', '金额', '取货方式', '联系人', '电话', '地址', '完成时间'];
    // no-store keeps browsers and proxies from holding a copy of the buyers' details.
    return new Response(new Uint8Array(spreadsheet([names, ...rows])), {
      headers: {
        'Content-Type': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
        'Cache-Control': 'no-store',
      },
    });
  },

  /** What a buyer who shows his code can collect here. */
  'phone/order/self_ordering'(question) {
    const { mall, params } = question;
    const store = storeOf(question);
    const buyer = mall.members.get(Number(params.user_id)) ?? refuse('会员不存在');
    // Orders with distributionMode 3 are left out. One without any mode stays, in line with
    // cardOf, which counts it as 2.
    const waiting = toHandOver(mall, store).filter(
      ({ user_id, distributionMode }) => user_id === buyer.id && distributionMode !== 3,
    );
    // The goods come from linesLeft and not from the order's full product list, as the cards'
    // goods do.
    return {
      user_head: buyer.user_head,
      user_name: buyer.user_name,
      orders: waiting.map((order) => ({
        orderNumber: order.order_number,
        advancePay: order.advance_pay,
        orderProducts: linesLeft(order).map((line) => ({
          productMap: { product_cover_image: line.product_cover_image },
          productName: line.product_name,
          productAttribute: line.product_attribute,
          productNumber: line.product_number,
          productActualMoney: line.product_actual_money,
        })),
      })),
    };
  },

  /** All of the orders, or none. */
  'phone/order/self_state_order'(question) {
    const { mall, params } = question;
    const waiting = toHandOver(mall, storeOf(question));
    // The set drops repeated numbers; otherwise an order sent twice would be received twice, since
    // all are looked up before the first changes. An empty parameter gives one empty number, which
    // is looked up like the others.
    const numbers = [...new Set((params.order_number ?? '').split(','))];
    // The whole list is resolved before the loop below, so one number that is not waiting here
    // refuses the request with no order received.
    const orders = numbers.map(
      (number) =>
        waiting.find(({ order_number }) => order_number === number) ??
        refuse(`订单${number}不在本店的待取订单中`),
    );
    for (const order of orders) receive(mall, order);
  },
};

/**
 * Refuses both members who are no agents and agents without a store, with the same words.
 */
export const storeOf = ({ mall, member }: Question): Store =>
  agentOf(mall, member())?.store ?? refuse('仅零售店可以使用');

/**
 * The common ground of all the lists here: bound to this store, marked is_yourself and paid, which
 * is transaction state 2.
 */
const paidAt = (mall: Mall, store: Store): PlacedOrder[] =>
  allOrders(mall).filter(
    ({ agent_id, is_yourself, order_transaction_state }) =>
      agent_id === store.id && is_yourself === 1 && order_transaction_state === 2,
  );

/**
 * State 1 is waiting to be handed over; an order that has moved on is no longer found and cannot
 * be received again from here.
 */
const toHandOver = (mall: Mall, store: Store) =>
  paidAt(mall, store).filter(({ order_state }) => order_state === 1);

/** The store's orders of the state and the time that were asked for. */
function asked(question: Question): PlacedOrder[] {
  const { mall, params } = question;
  const store = storeOf(question);
  // The id sent must be that of the asker's own store; it is only compared and never used to
  // choose a store.
  if (Number(params.agentId) !== store.id) refuse('只能查看本店的订单');
  // Finished orders are those in state 4; without isEnd the waiting ones in state 1 are meant.
  const state = params.isEnd === '1' ? 4 : 1;
  // Missing or empty limits leave that side open. The start is included and the end is not, so
  // adjoining periods count no order twice.
  const [start, end] = [Number(params.startTime || 0), Number(params.endTime || Number.POSITIVE_INFINITY)];
  return paidAt(mall, store).filter(
    ({ order_state, order_time }) => order_state === state && order_time >= start && order_time < end,
  );
}

/**
 * One order as the phone and the spreadsheet show it. A missing distributionMode becomes 2,
 * collection at the store, and an end time of 0 becomes undefined, which the spreadsheet prints as
 * an empty cell. A single product with is_autarky is enough to set isAutarky to 1.
 */
const cardOf = (order: PlacedOrder) => ({
  createTime: order.order_time,
  orderProducts: linesLeft(order).map(({ product_name, product_number, product_attribute }) => ({
    productName: product_name,
    productNumber: product_number,
    productAttribute: product_attribute,
  })),
  distributionMode: order.distributionMode ?? 2,
  agentAddress: order.agent_address,
  province: order.address_map.province,
  city: order.address_map.city,
  region: order.address_map.region,
  detailedAddress: order.address_map.detailed_address,
  consigneeName: order.address_map.consignee_name,
  phone: order.address_map.phone,
  orderState: order.order_state,
  totalAmount: amountLeft(order),
  advancePay: order.advance_pay,
  orderNumber: order.order_number,
  orderEndTime: order.order_end_time || undefined,
  isAutarky: order.product_list.some(({ is_autarky }) => is_autarky) ? 1 : 0,
});

/** By the clock of the shops: 2027-01-08 09:30. */
const timeOf = (time: number) => new Date(time + 8 * 3_600_000).toISOString().slice(0, 16).replace('T', ' ');
