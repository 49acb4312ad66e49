/*
 * Asks for the hot goods of the merchant whose product is shown and draws them as a grid.
 * `getMerchantRecommended` starts the question, and `Recommended` reads its answer.
 */
import { askList, filter_data } from 'shell';
import { GoodsCard } from '../../ui/goods/goods-card';
import { Missing, needed } from '../../ui/waiting/needed';
import { goodDetails } from '../choice/product';
import type { Product } from '../records';

/**
 * The product is read at the moment of asking: without it there is no `merchant_id` to send and
 * nothing to leave out.
 */
const recommended = needed(async () => {
  const { id: shown, merchant_id } = goodDetails.value ?? {};
  const fields = { is_hot: 1, merchant_id, x: 0, y: 20 };
  const products = filter_data(await askList<Product>('productshow/find_product_show', fields));
  return products.filter(({ id }) => Number(id) !== shown);
});

export const getMerchantRecommended = recommended.ask;

/** What sells best at the same merchant's. */
export function Recommended() {
  const goods = recommended.answer.value;
  // An empty list passes here, and ends in 暂无推荐.
  if (!goods) return recommended.isMissing.value ? <Missing of={recommended} /> : null;
  return (
    <>
      <ul class="goods-grid">
        {goods.map((product) => (
          <GoodsCard key={product.id} product={product} />
        ))}
      </ul>
      <p class="goods-end">{goods.length ? '已经显示全部产品了' : '暂无推荐'}</p>
    </>
  );
}
