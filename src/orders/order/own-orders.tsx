import { $_GET, askRecord, type Fields, send, toast, whenShown } from 'shell';
import { byOffset, type PagedRows, pagedRows } from '../../ui/lists/paged-list';
import { outcome } from '../../ui/outcome';
import { confirm } from '../../ui/over/dialog';
import { OrderList } from '../lists';
import type { AfterSaleEntry, Order } from '../records';
import { CaseCard } from './case-card';

/* What a shopper's list of orders and an agent's have in common. */

/** What is wrong with goods has a list of its own, without tabs. */
export const showsCases = $_GET.key === '5';
const cases = pagedRows(byOffset<AfterSaleEntry>('phone/order/find_return_order'));

export const Cases = () => (
  <div class="still-screen orders">
    <OrderList of={cases} row={(entry) => <CaseCard key={entry.service_number} entry={entry} />} />
  </div>
);

interface OwnOrders {
  /** One for each tab. */
  lists: PagedRows<Order>[];
  /** Asks anew for every tab that has been looked at: also when it is unknown what has become of an order. */
  update_order(): void;
}

export function ownOrders(source: string, tabs: { filter: Fields }[]): OwnOrders {
  const whole = (order: Order): Order => ({ ...order, order_product: order.order_product ?? [] });
  const lists = tabs.map(({ filter }) =>
    pagedRows(
      byOffset<Order>(source, () => filter),
      { keep: (orders) => orders.map(whole) },
    ),
  );
  const update_order = () => {
    for (const list of showsCases ? [cases] : lists) list.reload();
  };
  whenShown(update_order);
  return { lists, update_order };
}

/** Tells the mall that the goods of an order have come, once the member has confirmed it. */
export async function receiveGoods(
  { order_number }: Order,
  path: string,
  fields: Fields,
  update: () => void,
): Promise<void> {
  if (!(await confirm('确认收货后金额将实时到账商家，请确认!'))) return;
  const isReceived = async () => {
    const order = await askRecord<Order>('phone/order/find_order_detail', { order_number });
    return Number(order.order_state) === 4;
  };
  await outcome(send(path, fields), { find: isReceived }).finally(update);
  toast('确认收货成功', 1000);
}
