import './goods-card.css';
import { goTo, is_show_paynumber, return_newsrc } from 'shell';
import type { FlashSaleProduct, Product } from '../catalogue/records';
import { cardPrice, isOnSale, packetLine, shareLeft } from './goods-price';
import { Picture } from './picture';
import { Price } from './price';

interface Options {
  /** Two a row with the picture above (in a `<ul class="goods-grid">`), or one a row beside it (in "goods-rows"). */
  layout?: 'grid' | 'row';
  /** Shows the red packets that a purchase may consume. */
  packets?: boolean;
  /** Shows the market's price, struck through, in place of how many bought the product. */
  struck?: boolean;
  /** Another line of a row, such as how far away the product is. */
  note?: string;
  /** What a row's tap does, as the button that it looks like. */
  action?: string;
}

/** A product in a list, as the whole mall shows it. It opens the product's page. */
export function GoodsCard({
  product,
  layout = 'grid',
  packets = true,
  struck,
  note,
  action,
}: { product: Product } & Options) {
  const isRow = layout === 'row';
  const line = packets && packetLine(product);
  return (
    <li class={`goods-card ${layout}`}>
      <button type="button" onClick={() => goTo(`goodDetails?id=${product.id}`)}>
        <Picture src={product.product_cover_image} width={isRow ? 112 : 172} height={isRow ? 112 : 176} />
        <span class="about">
          <GoodsName product={product} />
          {isRow && product.product_remarks && <span class="remark">{product.product_remarks}</span>}
          {note && <span class="remark">{note}</span>}
          {line && <span class="packet">{line}</span>}
          <span class="foot">
            <span>
              <Price amount={cardPrice(product)} />
              {struck && <StruckPrice of={product} />}
            </span>
            {is_show_paynumber.value === 1 && !struck && <small>{product.product_saless}人付款</small>}
            {action && <b class="button">{action}</b>}
          </span>
        </span>
      </button>
    </li>
  );
}

/** A product of a flash sale: how much of it is left, and whether it can still be had. One a row. */
export function FlashSaleCard({ product }: { product: FlashSaleProduct }) {
  const isOpen = isOnSale(product, Date.now());
  const left = shareLeft(product);
  return (
    <li class="goods-card row">
      <button type="button" disabled={!isOpen} onClick={() => goTo(`goodDetails?id=${product.id}`)}>
        <Picture src={product.product_cover_image} width={112} height={112} />
        <span class="about">
          <GoodsName product={product} />
          {product.product_remarks && <span class="remark">{product.product_remarks}</span>}
          <span class="stock">
            <span class="bar">
              <i style={{ width: `${left}%` }} />
              <em>剩余{left}%</em>
            </span>
            <small>已抢购{product.product_sales}件</small>
          </span>
          <span class="foot">
            <span>
              <Price amount={cardPrice(product)} />
              <StruckPrice of={product} />
            </span>
            <b class="button">立即秒杀</b>
          </span>
        </span>
      </button>
    </li>
  );
}

/** The name of a product behind its marks: the mall's own goods, and those of a campaign. */
export function GoodsName({
  product,
}: {
  product: Pick<Product, 'product_name' | 'activity_image' | 'is_self'>;
}) {
  const { product_name, activity_image, is_self } = product;
  return (
    <h3 class="goods-name two-lines">
      {activity_image && <img class="activity-badge" src={return_newsrc(activity_image)} alt="" />}
      {Number(is_self) === 1 && <i class="self-run">自营</i>}
      {product_name}
    </h3>
  );
}

export const StruckPrice = ({ of }: { of: Pick<Product, 'product_market_money'> }) => (
  <s class="struck-price">￥{of.product_market_money}</s>
);
