/*
 * Runs the page of the member's own orders, or of his cases of after-sale service when
 * `showsCases` holds. `ownOrders` makes the lists from `tabs`, and `OrdersOfTab` finds its list by
 * the place of the tab. A button on a card names an action, which `operations` maps to its
 * function. Operations that change an order are given `update_order` to bring the lists up to
 * date.
 */
import type { Signal } from '@preact/signals';
import { $_GET, goTo, ready, replaceable, send, set_header, show, stored, toast } from 'shell';
import { outcome } from '../ui/outcome';
import { confirm } from '../ui/over/dialog';
import { currentTab, OrderList, OrderTabs } from './lists';
import { CancelSheet, cancelOrder } from './order/cancel';
import { OrderCard } from './order/card';
import { Cases, ownOrders, receiveGoods, showsCases } from './order/own-orders';
import { PaymentSheet, toPayMent } from './order/payment';
import type { Order } from './records';
import { followOrder, toMemberCentre } from './shared';
import type { OrderAction } from './states';

/** The tabs with what each of them asks for. */
const tabs = [
  { name: '全部', filter: {} },
  { name: '待付款', filter: { order_transaction_state: 1 } },
  { name: '待发货', filter: { order_state: 1 } },
  { name: '待收货', filter: { order_state: 2 } },
  { name: '待评价', filter: { order_state: 4, evaluate: 1 } },
];
const { lists, update_order } = ownOrders('phone/order/find_order', tabs);

replaceable.back = () => toMemberCentre($_GET.alliance);

ready(() => {
  set_header('order', showsCases ? '退换货列表' : '我的订单');
  // The count bounds the tab that the address or the store names: with five tabs a key of 7 falls
  // back to 0.
  show(showsCases ? <Cases /> : <Orders current={currentTab(tabs.length)} />);
});

async function deleteOrder({ id }: Order): Promise<void> {
  if (!(await confirm('您确定要删除订单吗?'))) return;
  // Compares ids, not objects, since the rows read again later are new ones.
  const isThis = (order: Order) => order.id === id;
  // The list is looked up before sending, while the order is still in it. `isGone` later reads
  // this same list again.
  const list = lists.find(({ rows }) => rows.value.some(isThis));
  const isGone = async () => !(await list?.findNow())?.some(isThis);
  // The lists are updated after a failure too, but the toast is reached only on success.
  await outcome(send('phone/order/delete_order_complete', { id }), { find: isGone }).finally(update_order);
  toast('删除订单成功', 1000);
}

const enSureGoods = (order: Order) =>
  receiveGoods(order, 'phone/order/update_state_order', { order_number: order.order_number }, update_order);

/**
 * The order has to be stored before the page changes, as `goTo` passes no number along.
 */
function toGoodComments(order: Order): void {
  stored.set('evaluateGood', order);
  goTo('goodComments');
}

const operations: Record<OrderAction, (order: Order) => unknown> = {
  deleteOrder,
  enSureGoods,
  toGoodComments,
  // `void` keeps the promise from the button, which would otherwise stay busy while the sheet
  // loads. `deleteOrder` does return its promise, so its button waits.
  cancelOrder: (order) => void cancelOrder(order),
  toPayMent: (order) => void toPayMent(order),
  toLogistics: (order) => followOrder(order, order.order_product),
};

const Orders = ({ current }: { current: Signal<number> }) => (
  <OrderTabs names={tabs.map(({ name }) => name)} current={current} page={OrdersOfTab}>
    <CancelSheet update={update_order} />
    <PaymentSheet update={update_order} />
  </OrderTabs>
);

const OrdersOfTab = (place: number) => (
  <OrderList
    of={lists[place]}
    row={(order) => (
      <OrderCard
        key={order.id}
        order={order}
        act={(action) => operations[action](order)}
        update={update_order}
      />
    )}
  />
);
