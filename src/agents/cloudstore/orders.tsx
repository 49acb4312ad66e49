/*
 * Lists the member's cloud store orders under four tabs, and lets him cancel or pay those that are
 * unpaid. Each tab has a paged list of its own, which sends the tab's state and the shared keyword
 * with its requests. Cancelling and paying both end in `renew`, whether they succeed or fail, so
 * the cards follow what the server says and are not changed by hand.
 */
import { $_GET, inYuan, Nothing, send, toast, whole } from 'shell';
import { ListBox } from '../../ui/lists/list-box';
import { byPage, pagedRows } from '../../ui/lists/paged-list';
import { Tabs } from '../../ui/lists/tabs';
import { oneAtATime } from '../../ui/one-at-a-time';
import { outcome } from '../../ui/outcome';
import { confirm } from '../../ui/over/dialog';
import { showEnd } from '../../ui/payment/open-orders';
import { hasPayPassword } from '../../ui/payment/password-sheet';
import { Thumbnail } from '../../ui/pictures/thumbnail';
import { remembered } from '../../ui/remembered';
import { shownText } from '../../ui/texts/kept-text';
import { dueOf } from './amounts';
import { type CloudOrder, states } from './records';
import { keyword, SearchField } from './search-field';
import { toPurchase } from './stock';
import { buyToYuncang, stateOf } from './transaction';

/** The tabs with the state that each of them asks for. */
const tabs = [
  { name: '全部' },
  { name: '待付款', state: states.unpaid },
  { name: '已完成', state: states.done },
  { name: '已取消', state: states.cancelled },
];

/**
 * A missing or unreadable tab gives NaN, which finds no entry in `tabs`, and so does a number out
 * of range: "2" opens the finished orders, "9" and "" open the first tab.
 */
const named = Number.parseInt($_GET.tab ?? '', 10);
const tabIndex = remembered('tab', tabs[named] ? named : 0);

/**
 * The price starts as NaN and not as 0, because a sum made with NaN stays NaN, while 0 would pass
 * for a real price.
 */
const blankOrder: CloudOrder = {
  orderNumber: '',
  productCoverImage: '',
  productName: '',
  productShopMoney: Number.NaN,
  productNumber: 0,
  totalIntegral: 0,
  state: 0,
};

/**
 * The lists stand in the order of `tabs`, and `OrdersOfTab` finds its list by that place. The
 * first tab has no state, so its request names none and asks for orders of every state.
 */
const lists = tabs.map(({ state }) => {
  // The filter is a function so that it can read the keyword anew; a plain object would hold on to
  // the one from when the page was loaded.
  const load = byPage<CloudOrder>('phone/yuncangOrder/page', () => ({
    state,
    keyword: keyword.value || undefined,
  }));
  return pagedRows(async (from, count) => {
    const orders = ((await load(from, count)) ?? []).map((order) => whole(blankOrder, order));
    // The member sees here that they are paid.
    for (const { orderNumber, state } of orders) if (state === states.done) showEnd(orderNumber);
    return orders;
  });
});

/** Every tab that has been looked at shows what holds now. */
export function renew(): void {
  for (const list of lists) list.reload();
}

function search(): void {
  // All tabs share one keyword, so a search concerns the lists behind the other tabs as well as
  // the one in view.
  for (const list of lists) list.restart();
}

const cancelOrder = oneAtATime(async ({ orderNumber }: CloudOrder) => {
  if (!(await confirm('确定要取消订单吗?'))) return;
  // Asks the server for the state of this order. `outcome` gets it beside the request, as a way to
  // find out whether the cancelling took effect.
  const isCancelled = async () => (await stateOf(orderNumber)) === states.cancelled;
  const sending = send('phone/yuncangOrder/cancelYuncangOrder', { orderNumber });
  // The lists are renewed after a failure too, since the order may have changed all the same. A
  // failure then goes on, and the toast for success is skipped.
  await outcome(sending, { find: isCancelled }).finally(renew);
  toast('取消订单成功', 1000);
});

const toPay = oneAtATime(async (order: CloudOrder) => {
  if (!(await hasPayPassword())) return;
  const isPaid = await buyToYuncang(order).finally(renew);
  // Goes to the tab of finished orders, found by its state so that the tabs can be put in another
  // order. Without a payment the member stays where he is.
  if (isPaid) tabIndex.value = tabs.findIndex(({ state }) => state === states.done);
});

export const Orders = () => (
  <div class="still-screen">
    <SearchField placeholder="收件人信息/订单编号/商品名称" search={search} />
    <Tabs names={tabs.map(({ name }) => name)} current={tabIndex} page={OrdersOfTab} />
  </div>
);

const OrdersOfTab = (place: number) => (
  <ListBox
    of={lists[place]}
    class="cloud-orders"
    outline="cards"
    row={(order) => <OrderCard key={order.orderNumber} order={order} />}
    empty={
      <Nothing picture="clipboard" lead={['我要进货', toPurchase]}>
        暂无订单信息
      </Nothing>
    }
    end="没有更多了"
  />
);

/**
 * The two buttons belong to unpaid orders alone; in every other state the card offers nothing to
 * do.
 */
const OrderCard = ({ order }: { order: CloudOrder }) => (
  <li>
    <header>
      <span class="one-line">订单编号：{order.orderNumber}</span>
      <StateName of={order.state} />
    </header>
    <div class="goods">
      {order.productCoverImage ? (
        <Thumbnail src={order.productCoverImage} size={70} />
      ) : (
        <i class="thumbnail" />
      )}
      <h2 class="two-lines">{shownText(order.productName)}</h2>
      <span class="count">x{order.productNumber}</span>
    </div>
    <footer>
      <p>
        合计 <b>￥{inYuan(dueOf(order))}</b>
      </p>
      {order.state === states.unpaid && (
        <>
          <button type="button" class="button soft grey" onClick={() => cancelOrder(order)}>
            取消订单
          </button>
          <button type="button" class="button soft" onClick={() => toPay(order)}>
            待付款
          </button>
        </>
      )}
    </footer>
  </li>
);

/**
 * Unpaid orders get no name here because their pay button already bears it. State 3 gives "已完成",
 * while state 2 has no tab and therefore shows nothing.
 */
function StateName({ of }: { of: number }) {
  const name = of !== states.unpaid && tabs.find(({ state }) => state === of)?.name;
  return name ? <b>{name}</b> : null;
}
