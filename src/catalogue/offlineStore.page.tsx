/*
 * Shows one nearby shop with two tabs of goods, a cart and a panel for choosing specifications.
 * When the page is ready it asks for the merchant, the cart and both panels at once, and then
 * takes up what a guest had begun before he signed in. `find_merchant` puts the merchant into the
 * shared `merchant` signal, from which the header and `findColumns` read it. Each panel turns its
 * answers into shelves, which are drawn as sections of cards.
 */
import { effect, useComputed } from '@preact/signals';
import {
  $_GET,
  accMul,
  askList,
  inYuan,
  Nothing,
  noAnswer,
  type Pending,
  paySourceMall,
  Refusal,
  ready,
  set_header,
  show,
  takePending,
  whenShown,
} from 'shell';
import { Stepper } from '../ui/forms/stepper';
import type { Product } from '../ui/goods/goods';
import { GoodsCard } from '../ui/goods/goods-card';
import { Sections } from '../ui/lists/sections';
import { Tabs } from '../ui/lists/tabs';
import { remembered } from '../ui/remembered';
import { InTurn } from '../ui/waiting/later';
import { Awaited, arrival, type Needed, needed } from '../ui/waiting/needed';
import { showAmount } from './choice/amount';
import { goodUnitPrice } from './choice/chosen-values';
import { ChoicePanel } from './choice/panel';
import type { Column } from './columns';
import { find_merchant, merchant, resumeFollow } from './merchant';
import { _plus, _sub, asking, resumeChoice } from './offlineStore/cards';
import { ShopInfo, ShopInfoButton } from './offlineStore/info';
import {
  isOwn,
  type ListedProduct,
  ownShelves,
  recommendedShelves,
  type Shelf,
  type ShopCategory,
  type ShopProduct,
} from './offlineStore/shelves';
import { CartBar, collapse } from './shop-cart/bar';
import { cart_init, checkout, get_pro_num } from './shop-cart/cart';
import { memberPrice } from './shop-cart/member-price';
import { CartSheet, showCart } from './shop-cart/sheet';

/** The shop as a merchant of the mall, and the member who owns it. */
const mid = Number($_GET.mid) || 0;
const uid = Number($_GET.uid) || 0;

const showTab = ['商城推荐', '日用百货'];
/**
 * Only `key=1` in the address stands for the second tab; another number, or none, gives 0.
 */
const tab = remembered('tab', Number.parseInt($_GET.key ?? '', 10) === 1 ? 1 : 0);

const storeInfo = needed(() => find_merchant(mid));
const all = { y: 500, x: 0 };
/**
 * In the order of `showTab`, since `Shop` picks a panel by the place of its tab.
 */
const panels = [
  needed(async () => {
    // The goods come from the member `uid`, while `mid` goes to the shelves. If either question
    // fails, the whole panel does.
    const products = { index: 0, type: 0, login_user_id: uid, start_time: 0, end_time: 0, ...all };
    const [columns, goods] = await Promise.all([
      findColumns(),
      askList<ListedProduct>('near/shops/find_agent_product_list', products),
    ]);
    return recommendedShelves(columns, goods, mid);
  }),
  needed(async () => {
    const [categories, goods] = await Promise.all([
      askList<ShopCategory>('near/shops/find_merchant_categor', { merchantId: mid }),
      askList<ShopProduct>('productshow/find_product_show', { index: 1, type: 1, merchant_id: mid, ...all }),
    ]);
    return ownShelves(categories, goods, mid);
  }),
];

ready(() => {
  // Runs again whenever `merchant` is replaced, so the title and the button appear once the record
  // has come. The button needs a `userOperatGrade`.
  effect(() => {
    const store = merchant.value?.userOperatGrade;
    const name = store?.agentName || merchant.value?.merchant_name;
    set_header('offlineStore', name, true, store && <ShopInfoButton />);
  });
  tab.subscribe(collapse);
  show(<Shop />);
  storeInfo.ask();
  whenShown(storeInfo.ask);
  cart_init(mid);
  for (const panel of panels) panel.ask();
  const pending = takePending();
  if (pending) resume(pending);
});

/** The columns of the edition that the shop belongs to. */
async function findColumns(): Promise<Column[]> {
  // The edition stands in the merchant's record, so the columns can't be asked for before it.
  // Success is judged by `merchant` itself; without it the panel fails for the same reason as
  // `storeInfo`, or with `noAnswer`.
  if (!merchant.value) await storeInfo.ask();
  if (!merchant.value)
    throw storeInfo.refusal.value ? new Refusal('other', storeInfo.refusal.value) : noAnswer();
  const edition = merchant.value.userOperatGrade?.paySourceMall || paySourceMall;
  return askList<Column>('common/find_column', { column_type: 2, pay_source_mall: edition });
}

/** Does what a guest wanted to do here when he had to sign in. */
async function resume({ name, argument }: Pending): Promise<void> {
  switch (name) {
    case '_plus':
      return _plus(Number(argument));
    case 'find_product_limit':
      return resumeChoice(argument);
    case 'showCart':
      return showCart();
    case 'checkout':
      return checkout();
    case 'collectionMerchant':
      // `resumeFollow` does nothing while `merchant` is empty, so the record must have arrived
      // first.
      await arrival(storeInfo);
      return resumeFollow();
  }
}

const Shop = () => (
  <>
    <div class="still-screen nearby-shop">
      <Tabs names={showTab} current={tab} page={(place) => panels[place] && <Panel of={panels[place]} />} />
      <CartBar />
    </div>
    <CartSheet />
    <ChoicePanel
      price={() => inYuan(accMul(goodUnitPrice.value, showAmount.value))}
      note={(product) => memberPrice([priced(product, showAmount.value, goodUnitPrice.value)])}
    />
    <ShopInfo />
  </>
);

/**
 * Gives a product the fields of a cart line for `memberPrice`. A card counts one piece at the shop
 * price; the panel passes the chosen amount and unit price instead.
 */
const priced = (
  product: Product,
  product_number = 1,
  single_money: number | string = product.product_shop_money,
) => ({ ...product, product_id: product.id, product_number, single_money });

function Panel({ of }: { of: Needed<Shelf[]> }) {
  const shelves = of.answer.value;
  if (!shelves) return <Awaited of={of} name="商品" />;
  // Single empty shelves are still drawn, with a line of their own; this is for when all are
  // empty.
  if (!shelves.some(({ goods }) => goods.length)) return <Nothing>暂无推荐商品</Nothing>;
  return (
    <Sections
      names={shelves.map(({ label }) => label)}
      section={(place) => shelves[place] && <Goods of={shelves[place]} first={place ? 0 : 1} />}
      onMove={collapse}
    />
  );
}

/** Shops have up to a thousand goods. They are drawn by and by, and their places are kept free until then. */
function Goods({ of: { goods, isOpen }, first }: { of: Shelf; first: number }) {
  if (!goods.length) return <p class="no-goods">暂无商品</p>;
  // 20 goods make three parts, of 8, 8 and 4.
  const parts = Array.from({ length: Math.ceil(goods.length / partSize) }, (_, part) =>
    goods
      .slice(part * partSize, (part + 1) * partSize)
      .map((product) => (
        <GoodsCard
          key={product.id}
          product={product}
          layout="row"
          plain
          note={memberPrice([priced(product)])}
          mid={mid}
          control={isOpen && isOwn(product) && <CardStepper id={product.id} />}
        />
      )),
  );
  // The full height is reserved from the start, 20.8rem for 20 cards, so that the sections below
  // don't move while parts are still being added.
  return (
    <ul class="goods-rows" style={{ minHeight: `${goods.length * cardHeight}rem` }}>
      <InTurn first={first}>{parts}</InTurn>
    </ul>
  );
}

const partSize = 8;
/** As the page's styles make it, in rem. */
const cardHeight = 1.04;

/**
 * The computed values redraw this stepper only when its own number or waiting state changes, not
 * at every change to the cart.
 */
function CardStepper({ id }: { id: number }) {
  const number = useComputed(() => get_pro_num(id)).value;
  const isAsking = useComputed(() => asking.value.includes(id)).value;
  return (
    <div class={number ? '' : 'none'} aria-busy={isAsking}>
      <Stepper number={number} least={0} set={(wanted) => (wanted > number ? _plus(id) : _sub(id))} />
    </div>
  );
}
