import { ask, filter_data, ready, set_footer, show, toPage } from 'shell';
import type { Product } from '../catalogue/records';
import { GoodsCard } from '../ui/goods-card';
import { PagedList, pagedRows } from '../ui/paged-list';

const hotGoods = pagedRows<Product>((x, y) => ask('productshow/find_product_show', { is_hot: 1, x, y }), {
  keep: filter_data,
});

ready(() => {
  set_footer('index');
  show(<Home />);
});

function Home() {
  return (
    <>
      <header class="home-top">
        <button type="button" class="search-field" onClick={() => toPage('', '', 'search')}>
          搜一搜，今天吃点什么
        </button>
      </header>
      <h2 class="home-heading">热门商品</h2>
      <PagedList
        of={hotGoods}
        class="goods-grid"
        empty="暂无热门商品"
        end="已经显示全部产品了"
        row={(product) => <GoodsCard key={product.id} product={product} />}
      />
    </>
  );
}
