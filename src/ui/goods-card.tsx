import './goods-card.css';
import { is_show_paynumber, newFormatPrice, toPage } from 'shell';
import type { Product } from '../catalogue/records';
import { Picture } from './picture';
import { Price } from './price';

/** A product in a grid of two a row. */
export function GoodsCard({ product }: { product: Product }) {
  const { id, product_name, product_integral, is_designat } = product;
  const price = newFormatPrice(
    product.product_shop_money,
    product.discount_type,
    product_integral,
    is_designat,
  );
  return (
    <li class="goods-card">
      <button type="button" onClick={() => toPage('', '', `goodDetails?id=${id}`)}>
        <Picture src={product.product_cover_image} width={172} height={176} />
        <h3 class="two-lines">
          {Number(product.is_self) === 1 && <i class="self-run">自营</i>}
          {product_name}
        </h3>
        {product_integral > 0 && <span class="packet">消耗 {product_integral} 红包</span>}
        <span class="foot">
          <Price amount={price} />
          {is_show_paynumber.value === 1 && <small>{product.product_saless}人付款</small>}
        </span>
      </button>
    </li>
  );
}
