import { signal } from '@preact/signals';
import { Retry, ready, set_footer, show } from 'shell';
import { GoodsCard } from '../ui/goods/goods-card';
import { type Browsed, CategoryBrowser } from '../ui/lists/category-browser';
import { byOffset, PagedList, pagedRows } from '../ui/lists/paged-list';
import { remembered } from '../ui/lists/place';
import { PullDown } from '../ui/lists/pull-down';
import { WaitingGoods } from '../ui/waiting/waiting-goods';
import { type ColumnNode, isShown } from './columns';
import type { Product } from './records';
import { SearchEntry } from './search-entry';
import { findDepartments } from './stored-columns';

/** The departments with their parts, without the hidden ones. */
const classify = signal<ColumnNode[]>([]);
const phase = signal<'loading' | 'failed' | 'ready'>('loading');
/** The department and its part whose goods are listed. */
const current = remembered<Browsed>('browsed', { main: 0, chip: 0 });
const part = () => classify.value[current.value.main]?.children[current.value.chip];

const load = byOffset<Product>('common/find_column_product', () => ({ column_id: part()?.id, stauts: 1 }));
const goods = pagedRows<Product>(async (from, count) => (part() ? load(from, count) : []));

ready(() => {
  set_footer('sort');
  show(<Categories />);
  getSortList();
});

const freshFor = 3_888_000;

async function getSortList(): Promise<void> {
  phase.value = 'loading';
  const sent = await findDepartments(freshFor);
  classify.value = (sent ?? [])
    .filter(isShown)
    .map((department) => ({ ...department, children: department.children.filter(isShown) }));
  phase.value = sent ? 'ready' : 'failed';
}

function choose(browsed: Browsed): void {
  current.value = browsed;
  goods.restart();
}

const Categories = () => (
  <div class="still-screen over-tabs category-goods">
    <SearchEntry />
    {phase.value === 'ready' && (
      <CategoryBrowser categories={classify.value} current={current} choose={choose}>
        <PullDown refresh={goods.reload}>
          <PagedList
            of={goods}
            class="goods-rows"
            empty="暂无商品信息"
            end="没有更多的商家了"
            waiting={<WaitingGoods layout="row" />}
            row={(product, place) => (
              <GoodsCard
                key={product.id}
                product={product}
                place={place}
                layout="row"
                plain
                struck
                action="购买"
              />
            )}
          />
        </PullDown>
      </CategoryBrowser>
    )}
    {phase.value === 'loading' && <WaitingGoods layout="row" />}
    {phase.value === 'failed' && <Retry again={getSortList} />}
  </div>
);
