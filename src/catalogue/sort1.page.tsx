/*
 * Lets the shopper browse goods by department and part on one screen. `current` holds two
 * positions in the filtered list of `classify`; `part` turns them into a column, and `load` asks
 * for the goods of its id. A choice moves the positions and restarts the list.
 */
import { ready, set_footer, show } from 'shell';
import { GoodsCard } from '../ui/goods/goods-card';
import { type Browsed, CategoryBrowser } from '../ui/lists/category-browser';
import { ListBox } from '../ui/lists/list-box';
import { byOffset, pagedRows } from '../ui/lists/paged-list';
import { remembered } from '../ui/remembered';
import { Awaited, needed } from '../ui/waiting/needed';
import { isShown } from './columns';
import type { Product } from './records';
import { SearchEntry } from './search-entry';
import { findDepartments } from './stored-columns';

const freshFor = 3_888_000;
/** The departments with their parts, without the hidden ones. */
const classify = needed(async () =>
  (await findDepartments(freshFor))
    .filter(isShown)
    .map((department) => ({ ...department, children: department.children.filter(isShown) })),
);
/** The department and its part whose goods are listed. */
const current = remembered<Browsed>('browsed', { main: 0, chip: 0 });
/**
 * Positions, unlike ids, hold only for the list as filtered above. The result is undefined before
 * the answer is there, and for a remembered place that no longer exists, such as chip 5 among
 * three parts.
 */
const part = () => classify.answer.value?.[current.value.main]?.children[current.value.chip];

/**
 * The fields come from a function because no part is known yet while the module loads.
 */
const load = byOffset<Product>('common/find_column_product', () => ({ column_id: part()?.id, stauts: 1 }));
/**
 * Without a part there are no rows, rather than a request without a `column_id`.
 */
const goods = pagedRows<Product>(async (from, count) => (part() ? load(from, count) : []));

ready(() => {
  set_footer('sort');
  show(<Categories />);
  classify.ask();
});

function choose(browsed: Browsed): void {
  // Must come before the restart, since `load` finds its column through this value and could
  // otherwise ask for the part just left.
  current.value = browsed;
  goods.restart();
}

const Categories = () => (
  <div class="still-screen over-tabs category-goods">
    <SearchEntry />
    {classify.answer.value ? (
      <CategoryBrowser categories={classify.answer.value} current={current} choose={choose}>
        <ListBox
          of={goods}
          class="goods-rows"
          outline="goods-rows"
          empty="暂无商品信息"
          end="没有更多的商家了"
          row={(product, place) => (
            <GoodsCard
              key={product.id}
              product={product}
              place={place}
              layout="row"
              packets={false}
              struck
              action="购买"
            />
          )}
        />
      </CategoryBrowser>
    ) : (
      <Awaited of={classify} name="分类" />
    )}
  </div>
);
