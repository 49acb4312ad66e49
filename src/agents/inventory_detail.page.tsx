/*
 * Shows the stock of one product by specification and, for a retail store, the records of what
 * went out, with a button that opens the form for a new one. The detail is asked for at the start,
 * while showing the page and pulling it down both run the same renewal. Until a detail has
 * arrived, its waiting state stands in place of the whole page.
 */
import { get_datetime, ready, set_header, show, whenShown } from 'shell';
import { PagedList } from '../ui/lists/paged-list';
import { PullDown } from '../ui/lists/pull-down';
import { shownText } from '../ui/texts/kept-text';
import { Awaited, Missing } from '../ui/waiting/needed';
import type { StockDetail } from './inventory_detail/output';
import { set_popup } from './inventory_detail/output-form';
import { get_product_detail, get_record, isStore, type OutputRecord, renew } from './inventory_detail/stock';

ready(() => {
  set_header('inventory_detail', '库存详情');
  show(<Page />);
  get_product_detail.ask();
  whenShown(renew);
});

function Page() {
  const detail = get_product_detail.answer.value;
  // Only a page without any detail is replaced. Once there is one, it stays, and a missing answer
  // just puts a notice above it.
  if (!detail) return <Awaited of={get_product_detail} name="库存" />;
  return (
    <div class="still-screen">
      <PullDown refresh={renew}>
        {get_product_detail.isMissing.value && <Missing of={get_product_detail} />}
        <Stock of={detail} />
        {isStore && <Records />}
      </PullDown>
    </div>
  );
}

const Stock = ({ of: { productName, productStocks } }: { of: StockDetail }) => (
  <section class="stock-detail">
    <h2>{shownText(productName)}</h2>
    <table>
      <thead>
        <tr>
          <th scope="col">规格</th>
          <th scope="col">数量</th>
        </tr>
      </thead>
      <tbody>
        {productStocks.map(({ productAttributeNames: names, productAttributeStock: count }) => (
          <tr key={names}>
            <td>{shownText(names) || '属性'}</td>
            <td>{count}</td>
          </tr>
        ))}
      </tbody>
    </table>
  </section>
);

/**
 * Also takes the absent record before the first one: its undefined differs from a day, so the
 * first row gets a heading. With days A, A, B the first and third rows get one. Records of one day
 * must stand together, or its heading would repeat.
 */
const dayOf = (record?: OutputRecord) => record && get_datetime(record.dayTime, '/').date1;

/** What went out, under the day on which it did. */
function Records() {
  // The row callback finds the record before its own in this array, so its place has to be an
  // index into the same rows.
  const records = get_record.rows.value;
  return (
    <section class="output-records">
      <header>
        <h2>产品出货记录</h2>
        <button type="button" class="button soft" onClick={set_popup}>
          新增出货量
        </button>
      </header>
      <PagedList
        of={get_record}
        outline="rows"
        row={(record, place) => (
          <li key={place}>
            {dayOf(record) !== dayOf(records[place - 1]) && <h3>{dayOf(record)}</h3>}
            <p>
              <span>{shownText(record.productAttributeNames) || '属性'}</span>
              <b>{record.productAttributeStock}</b>
            </p>
          </li>
        )}
        empty={<p class="none">您暂时还没有出货记录</p>}
        end="已经显示全部出货记录了哦~"
      />
    </section>
  );
}
