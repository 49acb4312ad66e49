/*
 * Asks for up to twenty products and shows them as a grid under a heading. The request lives at
 * module level, so `getCollectionGoods` and `Recommended` share one answer. The component never
 * asks by itself: a page that shows it has to call `getCollectionGoods`.
 */
import { askList, filter_data } from 'shell';
import type { Product } from '../../ui/goods/goods';
import { GoodsCard } from '../../ui/goods/goods-card';
import { RuledHeading } from '../../ui/texts/ruled-heading';
import { Missing, needed } from '../../ui/waiting/needed';

/** What sells best in the mall, below an order. */
const collectionGoods = needed(async () =>
  filter_data(
    await askList<Product>('productshow/find_product_show', { is_hot: 1, obj_type: 1, x: 0, y: 20 }),
  ),
);

export const getCollectionGoods = collectionGoods.ask;

/**
 * Until there is an answer the grid is empty and the closing line is left out.
 */
export const Recommended = () => (
  <section class="recommended">
    <RuledHeading>你可能还喜欢</RuledHeading>
    {collectionGoods.isMissing.value ? (
      <Missing of={collectionGoods} />
    ) : (
      <ul class="goods-grid">
        {collectionGoods.answer.value?.map((product) => (
          <GoodsCard key={product.id} product={product} />
        ))}
      </ul>
    )}
    {collectionGoods.answer.value && <p class="end">没有更多了</p>}
  </section>
);
