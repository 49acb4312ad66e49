/*
 * Shows a store's orders for collection in two lists, unfinished and finished, and lets the store
 * narrow them to a range of days, export them and confirm one as handed over. The store has to be
 * known first, because each question carries its id, so the page and its tools wait for it. Both
 * lists share `range`, and `search` restarts both when it changes. Confirming an order reloads
 * both as well, since the order moves from one to the other.
 */
import { signal } from '@preact/signals';
import type { ComponentChild } from 'preact';
import {
  $_GET,
  askForFile,
  askSome,
  get_datetime,
  isWxBrowser,
  Nothing,
  type PaymentWay,
  ready,
  send,
  set_header,
  show,
  toast,
  whenShown,
} from 'shell';
import { findStore } from '../ui/agent';
import { ListBox } from '../ui/lists/list-box';
import { byPage, pagedRows } from '../ui/lists/paged-list';
import { TabPager } from '../ui/lists/tab-pager';
import { TabStrip } from '../ui/lists/tab-strip';
import { offerFile } from '../ui/offer-file';
import { oneAtATime } from '../ui/one-at-a-time';
import { outcome } from '../ui/outcome';
import { LineIcon } from '../ui/pictures/line-icon';
import { remembered } from '../ui/remembered';
import { Awaited, needed, RetryAll } from '../ui/waiting/needed';
import { SelfOrderCard } from './agentSelfOrder/card';
import { askForRange } from './agentSelfOrder/range';
import type { Range, SelfOrder } from './self-orders';

const store = needed(() => findStore('自取订单仅零售店可以查看'));

/** What the mall calls the ways of paying in which shoppers pay, whichever site this is. */
const ways = needed(() => askSome<PaymentWay>('common/find_pay_list', { pay_source_mall: 1 }));
/** That of the shop in WeChat, which the list doesn't have. */
const miniProgram = 5;

/**
 * The place of a name is also what the mall gets as `isEnd`: 0 for unfinished, 1 for finished.
 * Their order can't be changed without changing the question.
 */
const names = ['未完成', '已完成'];
const tab = remembered('tab', $_GET.key === '1' ? 1 : 0);
/** The time to which the lists are narrowed; all of it when there is none. */
const range = signal<Range | null>(null);

/**
 * The question is put together in a function, so that it takes the store and the range as they are
 * at that moment. Without a range, spreading null adds nothing to it.
 */
const lists = names.map((_, isEnd) =>
  pagedRows(
    byPage<SelfOrder>('phone/agent/order/find_agent_yourself_order', () => ({
      isEnd,
      agentId: store.answer.value?.id,
      ...range.value,
    })),
  ),
);

ready(() => {
  set_header('agentSelfOrder', '自取订单列表', true, <Tools />);
  show(<Page />);
  store.ask();
  ways.ask();
});
whenShown(() => {
  for (const list of lists) list.reload();
});

function search(wanted: Range | null): void {
  // The range has to be set before the lists restart, because their questions read it. Null lifts
  // the narrowing.
  range.value = wanted;
  for (const list of lists) list.restart();
}

/** Hands over a file with the orders of a range. It has the buyers' addresses, so only the store's own session gets it. */
const exportOrders = oneAtATime(async (wanted: Range, isEnd: boolean) => {
  const question = { agentId: store.answer.value?.id, ...wanted, isEnd: isEnd ? 1 : 0 };
  const file = await askForFile('productshow/agent_yourself_order_excel', question);
  // The end of a range is the first moment that no longer belongs to it. If it ends as 4 March
  // begins, one less still falls on 3 March, which is the last day to name in the file.
  const [from, to] = [wanted.startTime, wanted.endTime - 1].map((time) => get_datetime(time).date1);
  await offerFile(`自取订单 ${from} 至 ${to}.xlsx`, file);
});

function openExport(): void {
  // In WeChat's own browser there is only a hint to open the page elsewhere, and no range is asked
  // for. Otherwise `exportOrders` gets the range and the chosen state straight from the sheet.
  if (isWxBrowser()) toast('请点击右上角菜单，选择在浏览器打开');
  else askForRange('导出订单', exportOrders, { asksState: true, button: '导出' });
}

const selfStateorder = oneAtATime(async ({ orderNumber: order_number, createTime }: SelfOrder) => {
  // Finds out from the mall's list whether the order has been handed over. An order outside the
  // current range gives false, because its absence from the list proves nothing. The start belongs
  // to the range, the end doesn't.
  const isGone = async () => {
    // The list may have been narrowed since, and says nothing of what lies outside.
    if (range.value && (createTime < range.value.startTime || createTime >= range.value.endTime))
      return false;
    // The first list is that of the unfinished orders, so an order that is no longer in it counts
    // as done.
    const waiting = await lists[0]?.findNow();
    return !waiting?.some(({ orderNumber }) => orderNumber === order_number);
  };
  const renew = () => {
    for (const list of lists) list.reload();
  };
  // The lists are reloaded whether this succeeds or fails. The message after it appears only on
  // success, since a failure leaves the function here.
  await outcome(send('phone/order/self_state_order', { order_number }), { find: isGone }).finally(renew);
  toast('确认发货成功', 1000);
});

const exportIcon = 'M12 4v11M7.5 10.5 12 15l4.5-4.5M5 19.5h14';
const searchIcon = 'M10.5 17a6.5 6.5 0 1 0 0-13 6.5 6.5 0 0 0 0 13zM15.5 15.5 20 20';

/**
 * Draws nothing until the store is known, because both tools need its id. The export button also
 * rests while a file is being fetched.
 */
const Tools = () =>
  store.answer.value && (
    <span class="self-tools">
      <button type="button" aria-label="导出订单" disabled={exportOrders.isBusy.value} onClick={openExport}>
        <LineIcon path={exportIcon} />
      </button>
      <button type="button" aria-label="搜索订单" onClick={() => askForRange('搜索订单', search)}>
        <LineIcon path={searchIcon} />
      </button>
    </span>
  );

function Page() {
  if (!store.answer.value) return <Awaited of={store} name="订单" />;
  return (
    <div class="still-screen self-orders">
      <TabStrip names={names} current={tab} />
      {range.value && <Searched range={range.value} />}
      <TabPager current={tab} count={names.length} page={OrdersOfTab} />
    </div>
  );
}

/** To which days the lists are narrowed. */
const Searched = ({ range: { startTime, endTime } }: { range: Range }) => (
  <p class="searched">
    {get_datetime(startTime).date1} 至 {get_datetime(endTime - 1).date1}
    <button type="button" onClick={() => search(null)}>
      查看全部
    </button>
  </p>
);

/**
 * `isBusy` is the same for all cards: while one order is being confirmed, the buttons of the
 * others are disabled too.
 */
const OrdersOfTab = (isEnd: number) => (
  <ListBox
    of={lists[isEnd]}
    class="self-order-cards"
    end="已经显示全部订单"
    empty={
      <Nothing picture="shopping-bags" lead={null}>
        没有查到自取订单信息
      </Nothing>
    }
    row={(order) => (
      <SelfOrderCard
        key={order.orderNumber}
        order={order}
        way={wayOf(order)}
        isBusy={selfStateorder.isBusy.value}
        handOver={() => selfStateorder(order)}
      />
    )}
  />
);

/**
 * The shop in WeChat is dealt with first, so its orders are named even when the list of ways is
 * missing. A missing list gives dashes and a way to retry. While the list is on its way, or has no
 * such number, the text is empty. Both sides are made numbers, so that '3' and 3 match.
 */
function wayOf({ advancePay }: SelfOrder): ComponentChild {
  if (Number(advancePay) === miniProgram) return '小程序微信支付';
  if (ways.isMissing.value)
    return (
      <>
        --
        <RetryAll />
      </>
    );
  return ways.answer.value?.find(({ dict_code }) => Number(dict_code) === Number(advancePay))?.title ?? '';
}
