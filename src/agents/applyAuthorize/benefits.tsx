/*
 * Shows dealers the goods picked out for them. One request carries the ids of `privileged`, and
 * its answer stays in the module-level `benefits`, which `Benefits` reads on each render and
 * renews when the list is pulled down. Without an answer `Awaited` stands in for the page; with
 * one, it shows either the banner and the goods or a line saying there are none.
 */
import { askList, Nothing } from 'shell';
import type { Product } from '../../ui/goods/goods';
import { cardPrice } from '../../ui/goods/goods-price';
import { Price } from '../../ui/goods/price';
import { PullDown } from '../../ui/lists/pull-down';
import { Picture } from '../../ui/pictures/picture';
import { Awaited, needed } from '../../ui/waiting/needed';
import { Privileges } from './dealer-card';
import { privileged } from './rules';

/**
 * `join()` puts commas between the ids, so the question goes out as '1217,2815,879' and so on.
 */
export const benefits = needed(() => askList<Product>('common/find_product_list', { id: privileged.join() }));

/** The goods that dealers enjoy: all of them in one answer. */
export function Benefits() {
  const goods = benefits.answer.value;
  // Only a null answer stops here. An empty list is truthy and goes on to the 暂无商品 branch.
  if (!goods) return <Awaited of={benefits} name="商品" outline="goods-grid" />;
  return (
    <div class="still-screen benefits">
      <PullDown refresh={benefits.renew}>
        {goods.length ? (
          <>
            <Privileges />
            <h2>尊享商品</h2>
            <ul>
              {goods.map((product) => (
                <li key={product.id}>
                  <Picture src={product.product_cover_image} width={165} height={165} />
                  <b class="one-line">{product.product_name}</b>
                  <span class="one-line">{product.product_remarks}</span>
                  <Price amount={cardPrice(product)} />
                </li>
              ))}
            </ul>
            <p class="end">我也是有底线的</p>
          </>
        ) : (
          <Nothing>暂无商品</Nothing>
        )}
      </PullDown>
    </div>
  );
}
