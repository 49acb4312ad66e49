/*
 * Runs the product page: it shows the screen, fetches the product and then starts everything that
 * depends on it. The signals goodDetails and problem, filled by getGoodDetails, decide what Screen
 * draws: the product, the reason why there is none, or outlines while neither is known. open() is
 * the one path by which seller, reviews, columns, recommendations, ticker and cart are started,
 * and it does so only once a product has come. Coming back to the page refreshes just the product
 * and its seller.
 */
import { effect } from '@preact/signals';
import {
  $_GET,
  drawLayer,
  Failed,
  goTo,
  isForAgents,
  joinMissing,
  Nothing,
  ready,
  set_header,
  show,
  stored,
  takePending,
  unlessSilent,
  whenShown,
} from 'shell';
import { OrderTicker, startOrderTicker } from '../ui/goods/order-ticker';
import { keepPlace } from '../ui/lists/place';
import { Markup } from '../ui/texts/markup';
import { RuledHeading } from '../ui/texts/ruled-heading';
import { Later } from '../ui/waiting/later';
import { askForMissing } from '../ui/waiting/needed';
import { Outlines } from '../ui/waiting/outlines';
import { ChoicePanel, ChoiceRow } from './choice/panel';
import { goodDetails } from './choice/product';
import { ActivityBlocks } from './goodDetails/activity';
import { BuyBar } from './goodDetails/buy-bar';
import { Headline } from './goodDetails/headline';
import { MerchantBox } from './goodDetails/merchant-box';
import { FloatingLink, Pictures } from './goodDetails/pictures';
import { getGoodDetails, problem, refusal, see, seller } from './goodDetails/product';
import { getMerchantRecommended, Recommended } from './goodDetails/recommended';
import { resume } from './goodDetails/resume';
import { getCommentList, Reviews } from './goodDetails/reviews';
import { closeFastEntrance, followScroll, getColumnInfo, TopBar, WayBack } from './goodDetails/top-bar';
import type { ProductDetail } from './records';
import { CouponRow, NavigateButton, StoreMap, setProductShare } from './services';
import { cart_init } from './shop-cart/cart';
import { CartSheet } from './shop-cart/sheet';

/** Edition 11 shows neither merchants nor their other goods. */
const hasMerchants = !isForAgents;

// A function is handed over instead of the product, because the signal is filled later and gets a
// new record with each fetch. Passing the value here would fix it at what it was when the module
// loaded.
setProductShare(() => goodDetails.value);

ready(() => {
  // The product has a bar of its own, which lies over its pictures, and so has what stands for it until it is there.
  effect(() => {
    // A product on the screen outweighs a problem, so the plain header comes only when there is
    // nothing else to show.
    if (problem.value && !goodDetails.value) set_header('goodDetails', '商品详情');
    else drawLayer('header', null, 'before');
  });
  show(<Screen />);
  keepPlace(document.documentElement);
  followScroll();
  // Only a failed request counts as missing here; 'gone' and 'soldElsewhere' are answers. It is
  // open that is handed over, not getGoodDetails, so that a later success also starts the reviews,
  // the cart and the rest.
  joinMissing(() => problem.value === 'unanswered', open);
  open();
  // The price may be another one by now, or the last piece has gone, and he may follow the shop.
  whenShown(() => {
    // Without a product the first request is still on its way or a problem is on the screen, and
    // there is nothing to refresh.
    if (!goodDetails.value) return;
    // With a product on the screen getGoodDetails rejects on failure instead of setting a problem,
    // so the old product stays and the rejection has to be caught here.
    getGoodDetails().catch(unlessSilent);
    seller.ask();
  });
});

/**
 * The product must come first: the seller is looked up by goodDetails.value.merchant_id, and both
 * the cart and resume need the record. The calls after it are not awaited, so a slow one does not
 * hold up the others.
 */
async function open(): Promise<void> {
  const product = await getGoodDetails();
  if (!product) return;
  seller.ask();
  getCommentList();
  getColumnInfo().catch(unlessSilent);
  if (hasMerchants) getMerchantRecommended();
  startOrderTicker();
  // The shop in the address wins. A `mid` that is absent, zero or not a number gives NaN or 0, and
  // the product's own merchant is taken.
  if (product.is_autarky === 1) cart_init(Number($_GET.mid) || product.merchant_id);
  const pending = takePending();
  if (pending) resume(pending, product);
}

/**
 * The product is checked before the problem, since getGoodDetails empties goodDetails when the
 * mall says that there is none.
 */
function Screen() {
  const product = goodDetails.value;
  if (product) return <Product product={product} />;
  if (problem.value) return <Problem />;
  return (
    <>
      <WayBack />
      <Tapped />
      <Outlines />
    </>
  );
}

/** What the document has begun with stays until the mall has answered. */
function Tapped() {
  // The ref moves an existing DOM node into the tree, so it goes away together with this div.
  // Preact calls the ref with null on removal, hence the `?.`.
  const { tapped } = window;
  return tapped ? <div ref={(place) => place?.append(tapped)} /> : null;
}

function Problem() {
  if (problem.value === 'unanswered')
    return <Failed name="商品" refusal={refusal.value} again={askForMissing} />;
  if (problem.value === 'gone') return <Nothing advice="去看看别的好东西吧">商品不存在或已下架</Nothing>;
  // What is left is 'soldElsewhere': the product was not found for the chosen place, but was found
  // when asked for without one.
  return (
    <Nothing picture="round-pushpin" advice="在首页可以切换城市">
      此商品暂不在{stored.text('cityName') || '您所选的城市'}销售
    </Nothing>
  );
}

/**
 * With `see` both ways to buy, the choice row and the bar, are left out. CartSheet depends on the
 * same is_autarky test as cart_init in open(), and the two must stay alike, or the sheet would
 * show a cart that was not set up here.
 */
function Product({ product }: { product: ProductDetail }) {
  const { product_attribute, product_details, productInformat: article, userOperatGrade: store } = product;
  // Entries of other types are not listed, and if none of type 1 remain the section says so
  // instead of showing an empty list.
  const parameters = product_attribute.filter(({ type }) => type === 1);
  return (
    <>
      <TopBar />
      <div class="goods" onPointerDown={closeFastEntrance}>
        <Pictures product={product} />
        <OrderTicker />
        <Headline product={product} />
        <section class="block rows">
          <CouponRow coupons={product.couponUserList} />
          {!see && <ChoiceRow />}
          {article.id && (
            <button type="button" class="cell" onClick={() => goTo(article.informatLinkUrl ?? '')}>
              <span>资讯</span>
              <b class="one-line">{article.informatLinkTitle || '关于本产品的更多信息'}</b>
              <span class="look">查看资讯</span>
            </button>
          )}
        </section>
        <Later>
          {hasMerchants && <MerchantBox />}
          <div id="reviews">
            <Reviews />
          </div>
          <RuledHeading id="parameters">参数</RuledHeading>
          {parameters.length > 0 ? (
            <dl class="block parameters">
              {parameters.map(({ id, key, value }) => (
                <div key={id}>
                  <dt>{key.trim()}</dt>
                  <dd>{value.trim()}</dd>
                </div>
              ))}
            </dl>
          ) : (
            <p class="goods-end">暂无参数</p>
          )}
          <ActivityBlocks product={product} />
          <RuledHeading id="details">宝贝详情</RuledHeading>
          {product_details ? (
            <Markup class="block" html={product_details} pictures={`${product.product_name}，详情图`} />
          ) : (
            <p class="goods-end">暂无详情</p>
          )}
          {product.is_store_location === 1 && store.anglex !== undefined && (
            <section class="block store-place">
              <h2>门店位置</h2>
              <NavigateButton store={store} />
              <StoreMap store={store} />
            </section>
          )}
          {hasMerchants && (
            <>
              <RuledHeading id="recommended">商家推荐</RuledHeading>
              <Recommended />
            </>
          )}
        </Later>
      </div>
      <FloatingLink product={product} />
      {!see && <BuyBar />}
      <ChoicePanel />
      {product.is_autarky === 1 && <CartSheet />}
    </>
  );
}
