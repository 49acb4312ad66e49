import './goods-card.css';
import type { ComponentChild } from 'preact';
import { useEffect, useReducer } from 'preact/hooks';
import { is_show_paynumber, return_newsrc } from 'shell';
import { Picture } from '../pictures/picture';
import { nextChange, saleState, shareLeft } from './flash-sale';
import type { FlashSaleProduct, Product, Sale } from './goods';
import { cardPrice, packetLine } from './goods-price';
import { Price } from './price';
import { openProduct } from './tapped';

interface Options {
  /** Two a row with the picture above (in a `<ul class="goods-grid">`), or one a row beside it (in "goods-rows"). */
  layout?: 'grid' | 'row';
  /** Its place in a list that begins where the page begins: pictures that one sees first load at once. */
  place?: number;
  /** Shows the red packets that a purchase may consume. */
  packets?: boolean;
  /** Shows the market's price, struck through, in place of how many bought the product. */
  struck?: boolean;
  /** Another line, such as how far away the product is. */
  note?: ComponentChild;
  /** How wide the picture of a row is, on a screen 375 wide. */
  cover?: number;
  /** What a row's tap does, as the button that it looks like. */
  action?: string;
  /** Shows the mall's own price, whoever looks, and nothing about red packets and buyers. */
  plain?: boolean;
  /** The nearby shop that it is looked at and bought in. */
  mid?: number | string;
  /** Stands in the card's corner, with taps of its own. */
  control?: ComponentChild;
  /** Without it the mark of the mall's own goods doesn't stand before the name, but somewhere else. */
  isMarked?: boolean;
}

/** More do not fit on the screen of a phone. */
const seenFirst = 6;

/** A product in a list, as the whole mall shows it. It opens the product's page. */
export function GoodsCard({
  product,
  layout = 'grid',
  place = seenFirst,
  packets = true,
  struck,
  note,
  cover = 112,
  action,
  plain,
  mid,
  control,
  isMarked,
}: { product: Product } & Options) {
  const isRow = layout === 'row';
  const hasBuyers = is_show_paynumber.value === 1 && !struck && !plain;
  return (
    <li class={`goods-card ${layout}`}>
      <button type="button" onClick={(tap) => openProduct(tap, product, mid)}>
        <Picture
          src={product.product_cover_image}
          width={isRow ? cover : 172}
          height={isRow ? cover : 176}
          isUrgent={place < seenFirst}
        />
        <span class="about">
          <GoodsName product={product} isMarked={isMarked} />
          {product.product_remarks && <span class="remark about-it">{product.product_remarks}</span>}
          {note && <span class="remark">{note}</span>}
          {packets && !plain && <PacketLine product={product} />}
          <span class="foot">
            <Price
              amount={plain ? String(product.product_shop_money ?? '') : cardPrice(product)}
              struck={struck ? product.product_market_money : undefined}
            />
            {hasBuyers && <small>{product.product_saless ?? '--'}人付款</small>}
            {action && <b class="button soft">{action}</b>}
          </span>
        </span>
      </button>
      {control && <div class="control">{control}</div>}
    </li>
  );
}

const saleWords = { coming: '即将开始', soldOut: '已抢光', over: '已结束' };

/** A product of a flash sale: how much of it is left, and whether it can still be had. One a row. */
export function FlashSaleCard({
  product,
  place = seenFirst,
  note,
  cover = 112,
  action = '立即秒杀',
  isMarked,
}: { product: FlashSaleProduct } & Pick<Options, 'place' | 'note' | 'cover' | 'action' | 'isMarked'>) {
  const state = useSaleState(product);
  const left = shareLeft(product);
  return (
    <li class="goods-card row">
      <button
        type="button"
        disabled={state === 'soldOut' || state === 'over'}
        onClick={(tap) => openProduct(tap, product)}
      >
        <Picture
          src={product.product_cover_image}
          width={cover}
          height={cover}
          isUrgent={place < seenFirst}
        />
        <span class="about">
          <GoodsName product={product} isMarked={isMarked} />
          {product.product_remarks && <span class="remark">{product.product_remarks}</span>}
          <span class="stock">
            <span class="bar">
              <i style={{ width: `${left}%` }} />
              <em>剩余{left}%</em>
            </span>
            <small>已抢购{product.product_sales}件</small>
          </span>
          {note && <span class="remark">{note}</span>}
          {Number(product.is_designat) === 1 && <PacketLine product={product} />}
          <span class="foot">
            <Price amount={cardPrice(product)} struck={product.product_market_money} />
            <b class="button soft">{state === 'open' ? action : saleWords[state]}</b>
          </span>
        </span>
      </button>
    </li>
  );
}

/** Draws the card anew when its sale begins and when it ends. */
function useSaleState(sale: Sale) {
  const [, redraw] = useReducer((times: number) => times + 1, 0);
  const now = Date.now();
  const change = nextChange(sale, now);
  useEffect(() => {
    // A browser cannot wait for longer than this; nobody looks at a page for weeks.
    if (!change || change - now > 2 ** 31 - 1) return;
    const timer = setTimeout(redraw, change - now + 50);
    return () => clearTimeout(timer);
  }, [change]);
  return saleState(sale, now);
}

/** The name of a product behind its marks: the mall's own goods, and those of a campaign. */
export function GoodsName({
  product,
  isMarked = true,
}: {
  product: Pick<Product, 'product_name' | 'activity_image' | 'is_self'>;
  isMarked?: boolean;
}) {
  const { product_name, activity_image, is_self } = product;
  return (
    <span class="goods-name two-lines">
      {activity_image && <img class="activity-badge" src={return_newsrc(activity_image)} alt="" />}
      {isMarked && Number(is_self) === 1 && <i class="self-run">自营</i>}
      {product_name}
    </span>
  );
}

function PacketLine({ product }: { product: Product }) {
  const line = packetLine(product);
  return line ? <span class="packet">{line}</span> : null;
}
