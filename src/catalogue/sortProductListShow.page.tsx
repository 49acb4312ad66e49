/*
 * Lists the goods of a department in tabs, one for each shown part. The goods of the address's
 * `id` are asked for at once, while `parts` fetches the columns below `fid`; `sortProlist_init`
 * then settles the front tab and gives each tab its goods. From there `tab_index` leads: the strip
 * and the pager share it, and an effect passes the column in front on for sharing. A department
 * without shown parts sends the visitor to the index.
 */
import { effect, signal } from '@preact/signals';
import {
  $_GET,
  askList,
  filter_data,
  goTo,
  ignoreRefusal,
  paySourceMall,
  ready,
  set_header,
  setWeChatShare,
  sharedQuery,
  show,
  shownColumn,
  stored,
} from 'shell';
import { FlashSaleCard, GoodsCard } from '../ui/goods/goods-card';
import { ListBox } from '../ui/lists/list-box';
import { byOffset, type PagedRows, pagedRows } from '../ui/lists/paged-list';
import { TabPager } from '../ui/lists/tab-pager';
import { TabStrip } from '../ui/lists/tab-strip';
import { remembered } from '../ui/remembered';
import { Awaited, needed } from '../ui/waiting/needed';
import { type Column, columnsQuestion, goodsQuestion, isShown } from './columns';
import type { FlashSaleProduct } from './records';

/** A part of the department with its goods. */
interface Tab {
  column: Column;
  goods: PagedRows<FlashSaleProduct>;
}

const tabs = signal<Tab[]>([]);
/** The tab in front. Who opens the page has yet to get one; who comes back has the one that he left. */
const tab_index = remembered('tab', -1);
/** The goods that the member chose, asked for before the page knows what stands beside them. */
const chosen = goodsOf(Number($_GET.id));

ready(() => {
  // Once a tab is remembered, `id` may belong to another one than the tab in front, so its goods
  // aren't asked for ahead.
  if ($_GET.id && tab_index.value < 0) chosen.next();
  set_header('sortProductListShow', '');
  show(<ColumnGoods />);
  parts.ask();
});

/** The columns below another one; 0 stands for the departments themselves. */
const columnsBelow = (column_fid: string | number) =>
  askList<Column>(...columnsQuestion(paySourceMall, column_fid));

const parts = needed(async () => {
  // Not awaited, so the tabs don't wait for these texts; the promise is handed on to the effect
  // that needs them.
  const shareTexts = get_fidColumn().catch(ignoreRefusal);
  const column_data = $_GET.fid ? (await columnsBelow($_GET.fid)).filter(isShown) : [];
  if (column_data.length) sortProlist_init(column_data, shareTexts);
  else goTo('index', 'replace');
  return column_data;
});

/** Keeps the texts with which the department is shared, for parts that have none of their own. */
async function get_fidColumn(): Promise<void> {
  // The address gives `fid` as text, hence numbers on both sides.
  const department = (await columnsBelow(0)).find(({ id }) => Number(id) === Number($_GET.fid));
  if (!department) return;
  const { share_title, share_describe, share_logo } = department;
  stored.set('column_share_setting', { share_title, share_describe, share_logo });
}

function sortProlist_init(column_data: Column[], shareTexts: Promise<unknown>): void {
  set_header('sortProductListShow', column_data[0]?.fid_name);
  // A remembered tab outranks the address. With five parts, an `index` of "2" gives tab 2, while
  // "7" or a missing one (NaN) finds no column and falls back to 0.
  const wanted = tab_index.value < 0 ? Number.parseInt($_GET.index ?? '', 10) : tab_index.value;
  // Settled before `tabs` is filled, because the pager is drawn as soon as there are tabs, and -1
  // stands for none of them.
  tab_index.value = column_data[wanted] ? wanted : 0;
  tabs.value = column_data.map((column) => {
    // The tab of the address's `id` takes over `chosen` with whatever it has loaded or asked for,
    // so its first rows aren't fetched twice.
    return { column, goods: Number(column.id) === Number($_GET.id) ? chosen : goodsOf(column.id) };
  });
  // Runs now and again whenever `tab_index` changes. The column and query are set at once, but
  // `setWeChatShare` waits for the department's texts; after the first time that promise is
  // settled, and the wait is over almost immediately.
  effect(() => {
    const index = tab_index.value;
    shownColumn.value = column_data[index];
    sharedQuery.value = { index, id: column_data[index]?.id ?? '' };
    shareTexts.then(setWeChatShare);
  });
}

function goodsOf(column_id: number): PagedRows<FlashSaleProduct> {
  const [path, fields] = goodsQuestion(column_id);
  return pagedRows(
    byOffset<FlashSaleProduct>(path, () => fields),
    { keep: filter_data },
  );
}

const ColumnGoods = () => (
  <div class="still-screen column-goods">
    <TabStrip names={tabs.value.map(({ column }) => column.column_name)} current={tab_index} />
    {tabs.value.length ? (
      <TabPager current={tab_index} count={tabs.value.length} page={GoodsOfTab} />
    ) : (
      <Awaited of={parts} name="分类" />
    )}
  </div>
);

function GoodsOfTab(place: number) {
  const tab = tabs.value[place];
  if (!tab) return;
  const { column, goods } = tab;
  // A part of type 2 gets sale cards in rows even if its `display` is 1; for other types, 1 means
  // the grid.
  const isSale = Number(column.type) === 2;
  const layout = Number(column.display) === 1 && !isSale ? 'grid' : 'row';
  const form = layout === 'grid' ? 'goods-grid' : 'goods-rows';
  return (
    <ListBox
      of={goods}
      class={form}
      empty="暂无产品信息"
      end="已经显示全部产品了"
      outline={form}
      row={(product, place) =>
        isSale ? (
          <FlashSaleCard key={product.id} product={product} place={place} />
        ) : (
          <GoodsCard key={product.id} product={product} place={place} layout={layout} />
        )
      }
    />
  );
}
