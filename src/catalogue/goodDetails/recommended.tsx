import { signal } from '@preact/signals';
import { ask, filter_data } from 'shell';
import { GoodsCard } from '../../ui/goods-card';
import type { Product } from '../records';

const goods = signal<Product[] | null>(null);

export async function getMerchantRecommended(merchant_id: number): Promise<void> {
  const fields = { is_hot: 1, merchant_id, x: 0, y: 20 };
  goods.value = filter_data(await ask<Product[]>('productshow/find_product_show', fields));
}

/** What sells best at the same merchant's. */
export function Recommended() {
  if (!goods.value) return null;
  return (
    <>
      <ul class="goods-grid">
        {goods.value.map((product) => (
          <GoodsCard key={product.id} product={product} />
        ))}
      </ul>
      <p class="goods-end">{goods.value.length ? '已经显示全部产品了' : '暂无推荐'}</p>
    </>
  );
}
