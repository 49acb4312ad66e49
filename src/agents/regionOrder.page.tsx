/*
 * Lists what an agent has earned by orders, loaded in pages, and opens a sheet with the details of
 * the row that is pressed. The pressed earning goes into a signal that the sheet draws from, while
 * a second signal opens it. List and sheet take the amount from the same function, so that they
 * agree on its sign.
 */
import { signal } from '@preact/signals';
import { get_datetime, Nothing, ready, set_header, show, whenShown, whole } from 'shell';
import { recordTitleFun } from '../ui/balances/ledger-types';
import { LineDetails, shortName } from '../ui/balances/line-details';
import { ListBox } from '../ui/lists/list-box';
import { byOffset, pagedRows } from '../ui/lists/paged-list';
import { Sheet } from '../ui/over/sheet';
import { shownText } from '../ui/texts/kept-text';

/** What an agent has earned by an order. */
interface Earning {
  order_number: string;
  number: number;
  /** 2: it was taken back. */
  zf_type: number;
  create_time: number;
  type: number;
  product_name: string;
  /** Whose order it was. */
  user_phone: string;
  user_name: string;
}

/**
 * NaN marks an amount that is not there, which earned shows as "--". A 0 would look like an order
 * that brought nothing.
 */
const blank: Earning = {
  order_number: '',
  number: Number.NaN,
  zf_type: 1,
  create_time: 0,
  type: 0,
  product_name: '',
  user_phone: '',
  user_name: '',
};

const load = byOffset<Earning>('phone/rebate/find_rebate', () => ({ need: 8 }));
const get_regionOrder = pagedRows(
  async (from, count) => (await load(from, count))?.map((sent) => whole(blank, sent)) ?? [],
);

ready(() => {
  set_header('regionOrder', '区域代理订单');
  show(<Page />);
  whenShown(get_regionOrder.reload);
});

/**
 * Kept apart from isSeen: nothing here sets it back to null, so the last earning stays in the
 * sheet once isSeen is false.
 */
const seen = signal<Earning | null>(null);
const isSeen = signal(false);

function showOrderDetail(earning: Earning): void {
  // Set first, so that the sheet has its content when it opens.
  seen.value = earning;
  isSeen.value = true;
}

/**
 * Rows are keyed by their place, so two rows about the same order still have different keys.
 */
const Page = () => (
  <>
    <div class="still-screen">
      <ListBox
        of={get_regionOrder}
        class="region-orders"
        outline="rows"
        row={(earning, place) => (
          <li key={place}>
            <button type="button" onClick={() => showOrderDetail(earning)}>
              <span>订单号：{earning.order_number}</span>
              <span class="earned">
                订单收益：<b>{earned(earning)}</b>
              </span>
              <time>{get_datetime(earning.create_time, '/').date1}</time>
            </button>
          </li>
        )}
        empty={
          <Nothing picture="receipt" lead={null}>
            暂时还没有订单记录
          </Nothing>
        }
        end="已经显示全部记录了哦~"
      />
    </div>
    <Sheet isOpen={isSeen} title="详情">
      {seen.value && <Detail of={seen.value} />}
    </Sheet>
  </>
);

/**
 * An amount of 12.5 shows as -12.5 where zf_type is 2, and as 12.5 otherwise.
 */
const earned = ({ zf_type, number }: Earning) =>
  Number.isNaN(number) ? '--' : zf_type === 2 ? -number : number;

/**
 * The product name goes through shownText before it is shortened, so that the cut is made in the
 * text as it is shown.
 */
function Detail({ of: earning }: { of: Earning }) {
  const { create_time, order_number, type, user_phone, user_name } = earning;
  return (
    <LineDetails
      rows={[
        ['时间', get_datetime(create_time).date6],
        ['订单号', order_number],
        ['类型', recordTitleFun(type, 'agent_balance', create_time)],
        ['产品名', shortName(shownText(earning.product_name))],
        ['订单收益', earned(earning)],
        ['订单账户', user_phone],
        ['账户姓名', shownText(user_name)],
      ]}
    />
  );
}
