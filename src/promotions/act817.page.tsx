/*
 * Lets a shopper choose one product of an upgrade campaign and leads him to its details page. The
 * form picked by `upgradePage.form` decides the title, where the goods and an extra join button
 * stand, and whether news runs along the top. The page is drawn before the products are asked for;
 * their answer is a signal, whose arrival puts the campaign in place of `Awaited`. The goods set
 * the chosen number, and the join buttons read it when tapped.
 */
import '../ui/over/round-back.css';
import { computed, signal } from '@preact/signals';
import { useLayoutEffect } from 'preact/hooks';
import {
  ask,
  askList,
  assetFolder,
  BackButton,
  filter_data,
  goTo,
  mydomain,
  pageTitle,
  phoneUser,
  ready,
  set_header,
  show,
  toast,
  upgradePage,
  WhiteStatusBar,
} from 'shell';
import type { Product } from '../ui/goods/goods';
import { GoodsName } from '../ui/goods/goods-card';
import { cardPrice, packetLine } from '../ui/goods/goods-price';
import { Price } from '../ui/goods/price';
import { keepPlace } from '../ui/lists/place';
import { Picture } from '../ui/pictures/picture';
import { remembered } from '../ui/remembered';
import { shownText } from '../ui/texts/kept-text';
import { OneByOne } from '../ui/texts/one-by-one';
import { Awaited, needed } from '../ui/waiting/needed';
import { forUpgrade, newsOf, type Upgraded, upgradeForms } from './upgrade';

const form = upgradeForms[upgradePage.form];
const pictures =
  upgradePage.pictures?.map((path) => mydomain + path) ??
  [1, 2, 3].map((place) => `${assetFolder}upgrade-${place}.svg`);
/**
 * With three pictures and `closing` 1, the first two are panels and the last follows them. Without
 * `closing` the slice has to be skipped, since `slice(0, -0)` is empty.
 */
const panels = form.closing ? pictures.slice(0, -form.closing) : pictures;
/**
 * An explicit 0 stands and puts the goods below the first panel; unset, they go below the last
 * one.
 */
const goodsBelow = form.goodsBelow ?? panels.length - 1;

const productData = needed(async () => {
  const found = await ask<{ t?: Product[] } | null>('common/product_sort_big', { x: 0, y: 100 });
  return forUpgrade(form, filter_data(found?.t ?? []));
});

const user_lbs = needed(() => askList<Upgraded>('phone/user/user_lb', { x: 0, y: 10 }));

/** The number of the chosen product. Who has looked at it may come back and choose another. */
const id = remembered('chosen', 0);

ready(() => {
  pageTitle.value = form.title ?? '升级达人';
  if (form.title) set_header('act817', form.title);
  show(<Campaign />);
  productData.ask();
  // For a guest the news is not fetched, so his bar holds only the back button.
  if (form.hasTicker && phoneUser.value) user_lbs.ask();
});

function onejoin(): void {
  // 0 means that nothing is chosen yet: the tap then leads to the goods instead of a details page.
  if (id.value) return goTo(`goodDetails?id=${id.value}`);
  document.querySelector('.upgrade-goods')?.scrollIntoView({ behavior: 'smooth' });
  toast('请选择商品,再一键开通!', 1500);
}

/**
 * At 45 pixels `solidity` is 0.5, and from 90 on it stays 1, so further scrolling doesn't redraw
 * the bar.
 */
const scrolled = signal(0);
window.addEventListener(
  'scroll',
  () => {
    scrolled.value = window.scrollY;
  },
  { passive: true },
);
/** The bar over the first picture becomes solid as the page is scrolled. */
const solidity = computed(() => Math.min(Math.round((scrolled.value / 90) * 100) / 100, 1));

function Campaign() {
  // Hooks have to run in the same order at each drawing, so this one stands before the early
  // return.
  useLayoutEffect(() => keepPlace(document.documentElement), []);
  const products = productData.answer.value;
  const roundBack = !form.title && <BackButton always class="round-back" />;
  // An empty list passes here, and `Goods` then says that there is none; only an absent answer
  // waits.
  if (!products)
    return (
      <>
        {roundBack}
        {productData.isMissing.value && <WhiteStatusBar />}
        <Awaited of={productData} name="活动" />
      </>
    );
  return (
    <div class="upgrade">
      {form.hasTicker ? <TickerBar /> : roundBack}
      <h1 class="page-name">升级达人</h1>
      {panels.map((picture, place) => (
        <section key={picture}>
          <img src={picture} alt="" />
          {place === goodsBelow && <Goods products={products} />}
          {place === form.joinBelow && <Join />}
        </section>
      ))}
      {pictures.slice(panels.length).map((picture) => (
        <img key={picture} src={picture} alt="" />
      ))}
      <footer class="foot-bar">
        <Join />
      </footer>
    </div>
  );
}

/**
 * Reads `solidity` itself, so that scrolling redraws this bar and not the whole campaign.
 */
const TickerBar = () => (
  <header class="title-bar upgrade-bar" style={{ backgroundColor: `rgba(175, 0, 43, ${solidity.value})` }}>
    <BackButton always />
    {user_lbs.answer.value?.length ? (
      <OneByOne every={3000}>
        {user_lbs.answer.value.map((one) => newsOf({ ...one, user_name: shownText(one.user_name) }))}
      </OneByOne>
    ) : null}
  </header>
);

const Join = () => (
  <button type="button" class="button join" onClick={onejoin}>
    一键开通
  </button>
);

const Goods = ({ products }: { products: Product[] }) => (
  <div class="upgrade-goods">
    <h2>任选一件，立享升级</h2>
    {products.length ? (
      <ul>
        {products.map((product) => (
          <Item key={product.id} product={product} />
        ))}
      </ul>
    ) : (
      <p>您所在的地区暂时没有升级商品</p>
    )}
  </div>
);

/** A tap on the picture chooses the product, one on its name opens it. */
function Item({ product }: { product: Product }) {
  // Reading the signal here moves the mark as soon as another product is tapped; a second tap on
  // the same one keeps it.
  const isChosen = id.value === product.id;
  const packets = packetLine(product);
  return (
    <li class={isChosen ? 'chosen' : ''}>
      <button
        type="button"
        class="choose"
        aria-label={`选择${product.product_name}`}
        aria-pressed={isChosen}
        onClick={() => {
          id.value = product.id;
        }}
      >
        <i class="check" />
        <Picture src={product.product_cover_image} width={96} height={96} />
      </button>
      <button type="button" class="about" onClick={() => goTo(`goodDetails?id=${product.id}`)}>
        <GoodsName product={product} />
        {form.dearerThan === undefined && (
          <>
            {packets && <span class="packet">{packets}</span>}
            <Price amount={cardPrice(product)} struck={product.product_market_money} />
          </>
        )}
      </button>
    </li>
  );
}
