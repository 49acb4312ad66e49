import type { Signal } from '@preact/signals';
import { $_GET, goTo, ready, replaceable, send, set_header, show, toast, whenShown } from 'shell';
import { byPage, pagedRows } from '../ui/lists/paged-list';
import { outcome } from '../ui/outcome';
import { confirm } from '../ui/over/dialog';
import { showEnd } from '../ui/payment/open-orders';
import { type AllianceAction, type AllianceOrder, hasMoney, isOfProduct } from './alliance';
import { currentTab, OrderList, OrderTabs } from './lists';
import { AllianceCard } from './order1/card';
import { orderEwm } from './order1/code';
import { findAllianceOrder, toMemberCentre } from './shared';

/** The orders at merchants of the alliance. The mall's own have the page `order`. */
const tabs = [
  { name: '全部', filter: {} },
  { name: '待付款', filter: { orderState: 1 } },
  { name: '待使用', filter: { orderState: 2 } },
  { name: '已退单', filter: { orderState: 3 } },
  { name: '已完成', filter: { orderState: 4 } },
];
function listOf(filter: object) {
  const load = byPage<AllianceOrder>('phone/alliancesOrder/select', () => ({ ...filter }));
  return pagedRows(async (from, count) => {
    const orders = (await load(from, count)) ?? [];
    // The member sees here that they are paid.
    for (const order of orders) if (hasMoney(order)) showEnd(order.orderNumber);
    return orders;
  });
}
const lists = tabs.map(({ filter }) => listOf(filter));

/** Refunds that are on their way have a list of their own, without tabs. */
const showsRefunds = $_GET.key === '6';
const refunds = listOf({ orderState: 6 });

/** Asks anew for every tab that has been looked at: also when it is unknown what has become of an order. */
function update_order(): void {
  for (const list of showsRefunds ? [refunds] : lists) list.reload();
}
whenShown(update_order);

replaceable.back = () => toMemberCentre($_GET.alliance);

ready(() => {
  set_header('order1', showsRefunds ? '退换货列表' : '我的订单');
  show(showsRefunds ? <Refunds /> : <Orders current={currentTab(tabs.length)} />);
});

/** Asks the member, has the mall bring his order into a state, and shows what has become of his orders. */
const afterAsking =
  (question: string, action: string, state: number, done: string) =>
  async ({ orderNumber }: AllianceOrder): Promise<void> => {
    if (!(await confirm(question))) return;
    const isDone = async () => Number((await findAllianceOrder(orderNumber)).orderState) === state;
    const sending = send(`phone/alliancesOrder/${action}`, { orderNumber });
    await outcome(sending, { find: isDone }).finally(update_order);
    toast(done, 1000);
  };

/** The alliance's own page takes the money for an order that exists already. */
function toPayMent(order: AllianceOrder): void {
  const { alliancesProductId, alliancesId, orderNumber, price } = order;
  const what = isOfProduct(order) ? `id=${alliancesProductId}&type=3` : `id=${alliancesId}&type=2`;
  goTo(`alliance/offlinePay?${what}&orderNumber=${orderNumber}&price=${price}`);
}

const operations: Record<AllianceAction, (order: AllianceOrder) => unknown> = {
  cancelOrder: afterAsking('确定要取消订单吗？', 'cancelAlliancesOrder', 5, '取消订单成功！'),
  refundOrder: afterAsking('确定要申请退款吗？', 'applyRefundAlliancesOrder', 6, '申请退款成功！'),
  enSureGoods: afterAsking('确认已使用了吗？', 'myEndAlliancesOrder', 4, '确认成功'),
  toPayMent,
  orderEwm: (order) => void orderEwm(order, update_order),
};

const Orders = ({ current }: { current: Signal<number> }) => (
  <OrderTabs names={tabs.map(({ name }) => name)} current={current} page={OrdersOfTab} />
);

const OrdersOfTab = (place: number) => <OrderList of={lists[place]} row={Card} />;

const Refunds = () => (
  <div class="still-screen orders">
    <OrderList of={refunds} row={Card} />
  </div>
);

const Card = (order: AllianceOrder) => (
  <AllianceCard key={order.id} order={order} act={(action) => operations[action](order)} />
);
