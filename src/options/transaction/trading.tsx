import type { ReadonlySignal } from '@preact/signals';
import { goTo } from 'shell';
import { refreshBalances } from '../../ui/balances/figures';
import { Magnifier } from '../../ui/forms/magnifier';
import type { PagedRows } from '../../ui/lists/paged-list';
import { TabStrip } from '../../ui/lists/tab-strip';
import { Tabs } from '../../ui/lists/tabs';
import { LineIcon } from '../../ui/pictures/line-icon';
import { remembered } from '../../ui/remembered';
import { Awaited, Missing } from '../../ui/waiting/needed';
import { merchants } from '../figures';
import { platform } from '../market';
import { OrderBook, openOrders } from '../order-row';
import type { MarketOrder, Side } from '../records';
import { beginQuotes, Quotes, refreshQuotes } from './quotes';

/** The orders of others, or what an option costs. */
const tab = remembered('tab', 0);
/** Whoever wants to buy sees what others want to sell (2). */
const type = remembered<Side>('type', 2);
/** The option that he has chosen on each side, by its place among their names. */
const places = { 1: remembered('sold', 0), 2: remembered('bought', 0) };

/** Its merchant, once the merchants are known. */
function merchantIdAt(place: number): number | undefined {
  return place ? merchants.answer.value?.[place - 1]?.id : platform.merchantId;
}

/** One list for each option and side, so that no order ever stands under another option's name. */
const books = new Map<string, PagedRows<MarketOrder>>();

function bookOf(side: Side, merchantId: number): PagedRows<MarketOrder> {
  const key = `${side} ${merchantId}`;
  const book = books.get(key) ?? openOrders(side, merchantId);
  books.set(key, book);
  return book;
}

const currentId = () => merchantIdAt(places[type.value].value);

/** The orders in sight, and the cash of now. */
function refreshBook(): Promise<unknown> {
  const merchantId = currentId();
  return Promise.all([
    merchantId === undefined ? undefined : bookOf(type.value, merchantId).reload(),
    refreshBalances(),
  ]);
}

export function refreshTrading(): Promise<unknown> {
  merchants.ask();
  return tab.value ? refreshQuotes() : refreshBook();
}

export const Trading = () => (
  <div class="still-part">
    <Tabs names={['自选', '行情']} current={tab} page={(place) => (place ? <Quotes /> : <OwnChoice />)} />
  </div>
);

function OwnChoice() {
  const side = type.value;
  const merchantId = currentId();
  const names = [platform, ...(merchants.answer.value ?? [])].map(({ merchantName }) => merchantName);
  return (
    <div class="still-part">
      <div class="sides">
        <div class="switch">
          <SideButton side={2} name="我要买" />
          <SideButton side={1} name="我要卖" />
        </div>
        <button type="button" class="tool" aria-label="搜索" onClick={() => goTo('pubIndex?p=transSearch')}>
          <Magnifier />
        </button>
        <button type="button" class="tool" aria-label="交易记录" onClick={transRecord}>
          <LineIcon path="M6 3.5h12v17l-3-2-3 2-3-2-3 2zM9 8.5h6M9 12.5h6" />
        </button>
      </div>
      <TabStrip key={side} names={names} current={places[side]} class="merchants" />
      {merchants.isMissing.value && <Missing of={merchants} />}
      {merchantId === undefined ? (
        <Awaited of={merchants} name="商家" outline="rows" />
      ) : (
        <OrderBook
          key={`${side} ${merchantId}`}
          of={bookOf(side, merchantId)}
          refresh={refreshBook}
          selling="卖出"
        />
      )}
    </div>
  );
}

const SideButton = ({ side, name }: { side: Side; name: string }) => (
  <button
    type="button"
    class={side === 1 ? 'sell' : ''}
    aria-pressed={type.value === side}
    onClick={() => {
      type.value = side;
    }}
  >
    {name}
  </button>
);

const transRecord = () => goTo(`pubIndex?p=transRecord&merchantId=${currentId() ?? 0}`);

/** Each time that they are chosen, prices begin with the platform's own option, and orders are those of now. */
whenChanged(tab, (place) => (place ? beginQuotes() : refreshBook()));
for (const chosen of [type, places[1], places[2]]) whenChanged<number>(chosen, refreshBook);

// A merchant that somebody has chosen may have left the market since.
merchants.answer.subscribe((found) => {
  for (const place of Object.values(places)) if (found && place.value > found.length) place.value = 0;
});

/** Not for what it begins with. */
function whenChanged<T>(of: ReadonlySignal<T>, act: (value: T) => unknown): void {
  let isFirst = true;
  of.subscribe((value) => {
    if (!isFirst) act(value);
    isFirst = false;
  });
}
