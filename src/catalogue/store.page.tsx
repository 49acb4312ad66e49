/*
 * Shows a merchant's shop with three tabs of goods, which share one sort order but load their
 * lists separately. The merchant is asked for first; his answer decides whether the shop belongs
 * on another page, and until that is settled an empty list shows as waiting. A tap on the order
 * bar or a change of tab ends in sortShown, which reloads the visible list if its goods came in
 * another order.
 */
import { signal } from '@preact/signals';
import {
  $_GET,
  askList,
  filter_data,
  goTo,
  Nothing,
  ready,
  show,
  takePending,
  WhiteStatusBar,
  whenShown,
} from 'shell';
import { GoodsCard } from '../ui/goods/goods-card';
import { ListBox } from '../ui/lists/list-box';
import { byOffset, pagedRows } from '../ui/lists/paged-list';
import { TabPager } from '../ui/lists/tab-pager';
import { TabStrip } from '../ui/lists/tab-strip';
import { remembered } from '../ui/remembered';
import { Awaited, arrival, needed } from '../ui/waiting/needed';
import { find_merchant, merchant, resumeFollow } from './merchant';
import { OrderBar } from './order-bar';
import type { Merchant, Product } from './records';
import { Banner } from './store/banner';
import { type ShopOrder, sortedBy } from './store/order';

const tabs = [
  { title: '全部商品', filter: {} },
  { title: '新品上架', filter: { is_new: 1 } },
  { title: '热销商品', filter: { is_hot: 1 } },
];
const tab_index = remembered('tab', 0);
const order = remembered<ShopOrder>('order', { sort_type: 1, price_sort: 'default' });

const lists = tabs.map(({ filter }) => {
  /** The order in which the goods came that are shown. */
  const shownIn = signal(order.value);
  // The question reads shownIn and not order, so a list that isn't visible keeps to the order its
  // goods came in until sortShown changes it. A direction is sent only when sorting by price (3).
  const goods = pagedRows(
    byOffset<Product>('productshow/find_product_show', () => {
      const { sort_type, price_sort } = shownIn.value;
      const desc = sort_type === 3 ? price_sort : undefined;
      return { merchant_id: $_GET.id, sort: sort_type, desc, product_name: '', ...filter };
    }),
    { keep: filter_data },
  );
  return { goods, shownIn };
});

const shop = needed(() => find_merchant($_GET.id));
/**
 * Builds on the answer of shop, so it can't settle before the merchant is there.
 */
const isElsewhere = needed(async () => givesWay(await arrival(shop)));

ready(async () => {
  show(<Shop />);
  whenShown(shop.ask);
  shop.ask();
  isElsewhere.ask();
  // A shop that gives way stops here, and its pending action is not taken up.
  if (await arrival(isElsewhere)) return;
  if (takePending()?.name === 'collectionMerchant') await resumeFollow();
});

/**
 * A nearby shop has its goods on a page of its own. Coupons, orders and lists of shops don't know which kind a shop is,
 * and lead here.
 */
async function givesWay({ id: merchant_id, userOperatGrade: store }: Merchant): Promise<boolean> {
  // Without a userId there is no other page to lead to, so the goods needn't be asked for.
  if (!store?.userId) return false;
  const question = { merchant_id, sort: 1, product_name: '', x: 0, y: 1 };
  const [first] = await askList<Product>('productshow/find_product_show', question);
  // Only a shop without any goods here is sent on; a single product is enough to keep it on this
  // page.
  if (!first) goTo(`offlineStore?mid=${merchant_id}&uid=${store.userId}`, 'replace');
  return !first;
}

function setTabType(type: number): void {
  // The order must be set first, because sortShown compares the list with it.
  order.value = sortedBy(type, order.value);
  sortShown();
}

/** A tab whose goods came in another order is loaded anew when it is shown. */
function sortShown(): void {
  const list = lists[tab_index.value];
  // Compares objects, not their contents. As sortedBy returns a new object for each tap, tapping
  // the same order again also reloads the list.
  if (!list || list.shownIn.value === order.value) return;
  list.shownIn.value = order.value;
  list.goods.restart();
}
// Runs once straight away, when the list still holds the very object in order and nothing is
// reloaded.
tab_index.subscribe(sortShown);

function Shop() {
  const { sort_type, price_sort } = order.value;
  // While another order is active, price_sort still remembers the last direction, which the bar
  // must not show.
  const typeDesc = sort_type === 3 && price_sort !== 'default' ? price_sort : '';
  // Once a merchant is known, the page stays even if shop counts as missing.
  const isMissing = !merchant.value && shop.isMissing.value;
  return (
    <div class="still-screen merchant-shop">
      <Banner isMissing={isMissing} />
      {isMissing ? (
        <>
          <WhiteStatusBar />
          <Awaited of={shop} name="店铺" />
        </>
      ) : (
        <>
          <TabStrip names={tabs.map(({ title }) => title)} current={tab_index} />
          <OrderBar order={{ typeid: sort_type, typeDesc }} choose={setTabType} />
          <TabPager current={tab_index} count={tabs.length} page={GoodsOfTab} />
        </>
      )}
    </div>
  );
}

/** A nearby shop has none here either. Nobody reads so before it is known that this is no such shop. */
const NoGoods = () =>
  isElsewhere.answer.value === false ? (
    <Nothing>暂时没有商品哦</Nothing>
  ) : (
    <Awaited of={isElsewhere} name="商品" />
  );

/**
 * The outer place is the tab's index in lists, the inner one belongs to the row.
 */
const GoodsOfTab = (place: number) => (
  <ListBox
    of={lists[place]?.goods}
    class="goods-grid"
    empty={<NoGoods />}
    end="已经显示全部商品了"
    row={(product, place) => <GoodsCard key={product.id} product={product} place={place} />}
  />
);
