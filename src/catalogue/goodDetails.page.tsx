import { effect } from '@preact/signals';
import {
  drawLayer,
  goTo,
  isApp,
  paySourceMall,
  ready,
  set_header,
  show,
  takePending,
  unlessSilent,
} from 'shell';
import { Later } from '../ui/later';
import { Markup } from '../ui/markup';
import { startOrderTicker } from '../ui/order-ticker';
import { ActivityBlocks } from './goodDetails/activity';
import { BuyBar } from './goodDetails/buy-bar';
import { ChoicePanel, ChoiceRow, Viewer } from './goodDetails/choice';
import { Headline } from './goodDetails/headline';
import { MerchantBox } from './goodDetails/merchant-box';
import { FloatingLink, Pictures } from './goodDetails/pictures';
import { getGoodDetails, getMerchant, goodDetails, problem, see } from './goodDetails/product';
import { resume } from './goodDetails/purchase';
import { getMerchantRecommended, Recommended } from './goodDetails/recommended';
import { getCommentList, Reviews } from './goodDetails/reviews';
import { closeFastEntrance, followScroll, getColumnInfo, TopBar, tickerTop } from './goodDetails/top-bar';
import type { ProductDetail } from './records';
import { CouponRow, NavigateButton, StoreMap, setProductShare, showShare } from './services';

/** Edition 11 shows neither merchants nor their other goods. */
const hasMerchants = paySourceMall !== 11;

setProductShare(() => goodDetails.value);

ready(() => {
  // The product has a bar of its own, which lies over its pictures.
  effect(() => {
    if (goodDetails.value) drawLayer('header', null, 'before');
    else if (isApp() || problem.value) set_header('goodDetails', '商品详情');
  });
  show(<Screen />);
  followScroll();
  open();
});

async function open(): Promise<void> {
  const product = await getGoodDetails();
  if (!product) return;
  getMerchant(product.merchant_id).catch(unlessSilent);
  getCommentList().catch(unlessSilent);
  getColumnInfo().catch(unlessSilent);
  if (hasMerchants) getMerchantRecommended(product.merchant_id).catch(unlessSilent);
  startOrderTicker(tickerTop);
  const pending = takePending();
  if (pending?.name === 'showShare') showShare(product);
  else if (pending) resume(pending);
}

function Screen() {
  const product = goodDetails.value;
  if (product) return <Product product={product} />;
  return problem.value ? <Problem /> : <Waiting />;
}

function Problem() {
  const isGone = problem.value === 'gone';
  return (
    <main class="goods-problem">
      <h2>{isGone ? '商品不存在或已下架' : '商品加载失败'}</h2>
      <p>{isGone ? '去看看别的好东西吧' : '请检查网络后再试'}</p>
      {!isGone && (
        <button type="button" class="button" onClick={open}>
          重新加载
        </button>
      )}
      <button type="button" class={isGone ? 'button' : ''} onClick={() => goTo('index')}>
        去首页逛逛
      </button>
    </main>
  );
}

/** The product's outlines, until it is there. */
const Waiting = () => (
  <main class="goods-waiting" aria-label="正在加载" aria-busy="true">
    <i />
    <div class="lines">
      <i />
      <i />
      <i />
    </div>
  </main>
);

function Product({ product }: { product: ProductDetail }) {
  const { product_attribute, productInformat: article, userOperatGrade: store } = product;
  const parameters = product_attribute.filter(({ type }) => Number(type) === 1);
  return (
    <>
      <TopBar />
      <main class="goods" onPointerDown={closeFastEntrance}>
        <Pictures product={product} />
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
          <Heading id="parameters">参数</Heading>
          {parameters.length > 0 && (
            <dl class="block parameters">
              {parameters.map(({ id, key, value }) => (
                <div key={id}>
                  <dt>{key.trim()}</dt>
                  <dd>{value.trim()}</dd>
                </div>
              ))}
            </dl>
          )}
          <ActivityBlocks product={product} />
          <Heading id="details">宝贝详情</Heading>
          <Markup class="block" html={product.product_details} />
          {Number(product.is_store_location) === 1 && store.anglex !== undefined && (
            <section class="block store-place">
              <h2>门店位置</h2>
              <NavigateButton store={store} />
              <StoreMap store={store} />
            </section>
          )}
          {hasMerchants && (
            <>
              <Heading id="recommended">商家推荐</Heading>
              <Recommended />
            </>
          )}
        </Later>
      </main>
      <FloatingLink product={product} />
      {!see && <BuyBar />}
      <ChoicePanel />
      <Viewer />
    </>
  );
}

const Heading = ({ id, children }: { id: string; children: string }) => (
  <h2 id={id} class="goods-heading">
    {children}
  </h2>
);
