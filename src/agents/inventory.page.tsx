/*
 * Lists an agent's stock for a period and lets a retail store add and delete records. The page is
 * drawn before it is known whether this is a store, and the add link and the delete buttons appear
 * once the answer is yes. Coming back to the page, a change of day and a deletion all reload the
 * same list.
 */
import { $_GET, goTo, Nothing, openPage, ready, send, set_header, show, toast, whenShown } from 'shell';
import { isRetailStore } from '../ui/agent';
import { ListBox } from '../ui/lists/list-box';
import { byOffset, pagedRows } from '../ui/lists/paged-list';
import { oneAtATime } from '../ui/one-at-a-time';
import { outcome } from '../ui/outcome';
import { confirm } from '../ui/over/dialog';
import { shownText } from '../ui/texts/kept-text';
import { needed } from '../ui/waiting/needed';
import { readStock, type StockRecord, StockRow } from './stock-row';
import { getTimestamp } from './time-ranges';
import { today } from './today';

/** Only a retail store notes by itself what comes in and goes out. */
const isStore = needed(async () =>
  $_GET.is_retail_store ? $_GET.is_retail_store === '1' : await isRetailStore(),
);

/**
 * The period is passed as a function, so that it can be read when a request is made rather than
 * once at the start.
 */
const load = byOffset<StockRecord>('phone/agent/order/find_agent_product_list', () => {
  const { startDay, endDay } = getTimestamp();
  return { start_time: startDay, end_time: endDay };
});
const stock = pagedRows(async (from, count) => (await load(from, count))?.map(readStock) ?? [], { count: 8 });

ready(() => {
  set_header('inventory', '库存量', true, <AddLink />);
  show(<Page />);
  isStore.ask();
  whenShown(stock.reload);
  today.subscribe(stock.reload);
});

/** In the same view, so that back leads here again. */
const AddLink = () =>
  isStore.answer.value && (
    <button type="button" onClick={() => openPage('addStock.html')}>
      添加
    </button>
  );

/**
 * An answer that is still awaited goes along as 0, just like a no.
 */
const toDetail = ({ id }: StockRecord) =>
  goTo(`inventory_detail?id=${id}&is_retail_store=${isStore.answer.value ? 1 : 0}`);

/**
 * The busy state is shared by all rows, so one deletion under way disables every delete button.
 */
const boxClose = oneAtATime(async ({ id, product_name }: StockRecord) => {
  if (!(await confirm(`您确定要删除产品 '${shownText(product_name)}' 的库存吗?`))) return;
  // Looks for the id in rows found anew, not in those on the screen, which may still hold the
  // deleted record.
  const isGone = async () => !(await stock.findNow()).some((record) => record.id === id);
  // The list reloads after a failure too. The failure is then passed on, so the toast below
  // appears only after a success.
  await outcome(send('phone/agent/order/delete_agent_product', { id }), { find: isGone }).finally(
    stock.reload,
  );
  toast('删除成功!', 1000);
});

const Page = () => (
  <div class="still-screen">
    <ListBox
      of={stock}
      class="stock-rows inventory"
      outline="rows"
      row={(record) => (
        <StockRow key={record.id} of={record} open={() => toDetail(record)}>
          {isStore.answer.value && (
            <button
              type="button"
              class="remove"
              aria-label={`删除 ${shownText(record.product_name)}`}
              disabled={boxClose.isBusy.value}
              onClick={() => boxClose(record)}
            >
              ×
            </button>
          )}
        </StockRow>
      )}
      empty={
        <Nothing picture="package" lead={null}>
          您暂时还没有库存
        </Nothing>
      }
      end="已经显示全部库存了哦~"
    />
  </div>
);
