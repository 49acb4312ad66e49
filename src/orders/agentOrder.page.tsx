import { computed, type Signal, signal } from '@preact/signals';
import {
  $_GET,
  dcmAdd,
  isForAgents,
  Nothing,
  ready,
  replaceable,
  send,
  set_header,
  show,
  toast,
} from 'shell';
import { Price } from '../ui/goods/price';
import { outcome } from '../ui/outcome';
import { arePaid, toOrders } from '../ui/payment/orders';
import { AgentOrderCard } from './agentOrder/card';
import { type AgentAction, isPayable } from './agents';
import { currentTab, OrderList, OrderTabs } from './lists';
import { CancelSheet, cancelOrder } from './order/cancel';
import { Cases, ownOrders, receiveGoods, showsCases } from './order/own-orders';
import { PaymentSheet, toPayMent } from './order/payment';
import type { Order } from './records';
import { followOrder, toMemberCentre } from './shared';

/** The orders of the agents directly below the member, instead of his own. */
const isOfNext = $_GET.next === '1';
const source = `phone/agent/order/find_${isOfNext ? 'next_' : ''}agent_order`;

const tabs = [
  { name: '全部', filter: {} },
  { name: '待付款', filter: { order_transaction_state: 1, ...(isOfNext && { order_state: 1 }) } },
  { name: '待发货', filter: { order_transaction_state: 2, order_state: 1 } },
  { name: '待收货', filter: { order_transaction_state: 2, order_state: 2 } },
];
const { lists, update_order } = ownOrders(source, tabs);

replaceable.back = () => toMemberCentre();

ready(() => {
  const title = isOfNext ? '下级订单' : '我的订单';
  set_header('agentOrder', showsCases ? '退换货列表' : title);
  if (showsCases) show(<Cases />);
  else show(isForAgents ? <Orders current={currentTab(tabs.length)} /> : <NotHere />);
});

/** The rows that are ticked, the first tick first, as the mall has sent them: those that it sends anew are not. */
const ticks = signal<{ tab: number; orders: Order[] }>({ tab: 0, orders: [] });
const ticked = computed(() => {
  const rows = lists[ticks.value.tab]?.rows.value ?? [];
  return ticks.value.orders.filter((order) => rows.includes(order));
});

/** Ticks an order to be paid with the others, or takes its tick away. Only those of one tab are paid together. */
function checkGood(order: Order, tab: number): void {
  const others = tab === ticks.value.tab ? ticked.value : [];
  const orders = others.includes(order) ? others.filter((other) => other !== order) : [...others, order];
  ticks.value = { tab, orders };
}

function mergePayment(): void {
  const orders = ticked.value;
  ticks.value = { ...ticks.value, orders: [] };
  toPayMent(...orders);
}

/** The agent above has the money for an order, in whichever way it reached him. */
async function affirmOrder({ id, order_number }: Order): Promise<void> {
  const sending = send('phone/agent/order/affirm_agent_order', { id });
  await outcome(sending, { find: () => arePaid([order_number]) }).finally(update_order);
  toast('确认付款成功！', 1000);
}

const enSureGoods = (order: Order) =>
  receiveGoods(order, 'phone/agent/order/confirm_receipt_order', { id: order.id }, update_order);

const operations: Record<AgentAction, (order: Order) => unknown> = {
  cancelOrder: (order) => void cancelOrder(order),
  enSureGoods,
  affirmOrder,
  toLogistics: (order) => followOrder(order, order.order_product),
};

const Orders = ({ current }: { current: Signal<number> }) => (
  <OrderTabs
    names={tabs.map(({ name }) => name)}
    current={current}
    page={OrdersOfTab}
    foot={<MergeBar tab={current.value} />}
  >
    <CancelSheet update={update_order} />
    <PaymentSheet update={update_order} />
  </OrderTabs>
);

const OrdersOfTab = (tab: number) => (
  <OrderList
    of={lists[tab]}
    row={(order) => (
      <AgentOrderCard
        key={order.id}
        order={order}
        isOfNext={isOfNext}
        isTicked={ticks.value.tab === tab && ticked.value.includes(order)}
        tick={() => checkGood(order, tab)}
        act={(action) => operations[action](order)}
      />
    )}
  />
);

/** Stands below a tab as long as it has something to pay. */
function MergeBar({ tab }: { tab: number }) {
  if (!lists[tab]?.rows.value.some(isPayable)) return null;
  const orders = tab === ticks.value.tab ? ticked.value : [];
  const totalMoney = orders.reduce((sum, { total_amount }) => dcmAdd(sum, total_amount), 0);
  return (
    <footer class="merge-bar">
      <span>
        已选{orders.length}笔 <Price amount={totalMoney} />
      </span>
      <button type="button" class="button" disabled={!orders.length} onClick={mergePayment}>
        合并付款
      </button>
    </footer>
  );
}

/** The shop has none of the orders that somebody has placed as an agent. */
const NotHere = () => (
  <Nothing picture="shopping-bags" lead={['查看我的订单', () => toOrders('all')]}>
    代理订单请在代理商城查看
  </Nothing>
);
