/*
 * Shows the orders that the member has put on the market, in three tabs by state, and lets him
 * take back an open one. Each tab has its own paged list, and `renew` reloads the one in view when
 * the tab changes, when the page is shown again and after an attempt to take an order back.
 * `cancelOption` asks first, sends the request, and then refreshes balances and list whatever came
 * of it.
 */
import { inYuan, Nothing, phoneUser, ready, set_header, show, toast, whenShown } from 'shell';
import { refreshBalances } from '../ui/balances/figures';
import { ListBox } from '../ui/lists/list-box';
import { byPage, pagedRows } from '../ui/lists/paged-list';
import { Tabs } from '../ui/lists/tabs';
import { oneAtATime } from '../ui/one-at-a-time';
import { sendOnce } from '../ui/outcome';
import { confirm } from '../ui/over/dialog';
import { remembered } from '../ui/remembered';
import { optionName, placing } from './market';
import type { MarketOrder } from './records';

/** By the state that an order is in, from 1 on. */
const names = ['未完成', '已取消', '已完成'];
const tab = remembered('tab', 0);
/**
 * The place plus 1 is the state: tab 1, 已取消, asks for state 2. The member's number is read at each
 * load.
 */
const lists = names.map((_, place) =>
  pagedRows(
    byPage<MarketOrder>('userOptionOrder/page', () => ({
      userId: phoneUser.value?.user_id,
      state: place + 1,
    })),
  ),
);
/** Others may have dealt with an order meanwhile. */
const renew = () => lists[tab.value]?.reload();

ready(() => {
  set_header('transHangSale', '挂卖');
  if (!phoneUser.value) return;
  show(<OwnOrders />);
  // Runs at once as well, which gives the first tab in view its rows.
  tab.subscribe(renew);
  whenShown(renew);
});

/**
 * One withdrawal at a time for the whole page: while it is busy, the button of every open order is
 * disabled.
 */
const cancelOption = oneAtATime(async ({ id }: MarketOrder) => {
  // Stands before the `try`, so a member who says no causes no reload.
  if (!(await confirm('确定撤回挂卖订单吗?'))) return;
  try {
    await sendOnce(
      'phone/userOptionOrder/cancelOptionList',
      { id },
      {
        wish: true,
        canRepeat: true,
        look: {
          text: '没有收到结果，订单可能已经撤回。请核对已取消的订单。',
          lead: {
            name: '查看已取消',
            follow() {
              // The change of tab also reloads that list through the subscription, so he sees its
              // present state.
              tab.value = 1;
            },
          },
        },
      },
    );
  } finally {
    // What it held back is the member's again.
    refreshBalances();
    // Runs after a failure too, since a request without an answer may still have taken the order
    // back.
    renew();
  }
  // An error from `sendOnce` leaves the function after the `finally`, so this is said after
  // success only.
  toast('撤回成功', 1000);
});

const OwnOrders = () => (
  <div class="still-screen">
    <Tabs names={names} current={tab} page={OrdersOfTab} />
  </div>
);

/**
 * Only place 0, the open orders, has the button for taking back; the other two states are final
 * here.
 */
const OrdersOfTab = (place: number) => (
  <ListBox
    of={lists[place]}
    class="own-orders"
    outline="rows"
    row={(order) => (
      <li key={order.id} class="own-order">
        <OwnOrder order={order} />
        {!place && (
          <button
            type="button"
            class="button soft"
            disabled={cancelOption.isBusy.value}
            onClick={() => cancelOption(order)}
          >
            撤回
          </button>
        )}
      </li>
    )}
    empty={
      <Nothing picture="receipt" lead={null}>
        暂无挂卖
      </Nothing>
    }
    end="没有更多了"
  />
);

/**
 * What remains is told for an open order that is partly dealt with: 40 left of 100 adds 剩余 40 股,
 * while 100 of 100 adds nothing.
 */
function OwnOrder({ order }: { order: MarketOrder }) {
  const { merchantId, merchant, type, state, totalOptionNumber, remainOptionNumber, unitPrice } = order;
  // `Number` also accepts a type that comes as text. Whatever is not 1 counts as a sale.
  const side = Number(type) === 1 ? 1 : 2;
  return (
    <div>
      <h2>
        <span class="one-line">{optionName(merchantId, merchant)}</span>
        <i class={side === 2 ? 'sell' : ''}>&nbsp;&nbsp;({placing(side)})</i>
      </h2>
      <p>
        数量 <b>{totalOptionNumber}</b> 股
        {Number(state) === 1 && remainOptionNumber < totalOptionNumber && `，剩余 ${remainOptionNumber} 股`}
      </p>
      <p>
        单价 <b>￥{inYuan(unitPrice)}</b>
      </p>
    </div>
  );
}
