/*
 * Lists the flash sales that are not over. `tabData` sifts the rows as they arrive, and a timer
 * sifts the loaded ones again every second, so a sale that ends while the page is open disappears
 * as well. Both use the same test, `isOn`. Coming back to the page reloads the list.
 */
import { filter_data, pageTitle, ready, set_header, show, whenShown } from 'shell';
import { saleState } from '../ui/goods/flash-sale';
import { FlashSaleCard } from '../ui/goods/goods-card';
import { ListBox } from '../ui/lists/list-box';
import { byOffset, pagedRows } from '../ui/lists/paged-list';
import type { FlashSaleProduct } from './records';

/**
 * Anything but “over” counts as on. The clock is read at each call, so the same row can pass now
 * and fail a second later.
 */
const isOn = (sale: FlashSaleProduct) => saleState(sale, Date.now()) !== 'over';

const tabData = pagedRows(byOffset<FlashSaleProduct>('common/find_time_product'), {
  keep: (rows) => filter_data(rows).filter(isOn),
});

ready(() => {
  pageTitle.value = '限时抢购';
  set_header('flashsale', '限时抢购');
  show(<FlashSales />);
  set_seckill();
  // The last piece may have gone meanwhile.
  whenShown(tabData.reload);
});

/** What has ended leaves the list within a second. Each card follows its own sale until then. */
function set_seckill(): void {
  // The rows are replaced only when one of them has ended. `filter` makes a new array each time,
  // so assigning it without the check would draw the list again every second.
  setInterval(() => {
    const rows = tabData.rows.value;
    if (!rows.every(isOn)) tabData.rows.value = rows.filter(isOn);
  }, 1000);
}

const FlashSales = () => (
  <div class="still-screen flash-sales">
    <ListBox
      of={tabData}
      class="goods-rows"
      empty="更多产品敬请期待"
      end="已经显示全部产品了"
      row={(product, place) => <FlashSaleCard key={product.id} product={product} place={place} />}
    >
      <Banners />
    </ListBox>
  </div>
);

const Banners = () => (
  <div class="sale-banners">
    <div>
      <b>限时抢购</b>
      <span>先到先得，赶紧抢货</span>
      <svg viewBox="0 0 100 100" aria-hidden="true">
        <circle cx="50" cy="54" r="34" />
        <path class="hands" d="M50 34v20l13 9M41 10h18M50 10v10M78 24l6 6" />
        <path class="flash" d="M84 44 64 74h14l-6 22 24-32H81z" />
      </svg>
    </div>
  </div>
);
