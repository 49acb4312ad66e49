/*
 * Draws one side of an option's market as a list that loads by pages. `openOrders` asks for the
 * open orders of one merchant and side and gives back the paged rows. `OrderBook` takes those
 * rows, draws each order through `OrderRow`, and hands a tap to `toDeal` together with the list,
 * the order and the wording for selling.
 */
import './order-row.css';
import { inYuan, Nothing, phoneUser, whole } from 'shell';
import { Price } from '../ui/goods/price';
import { ListBox } from '../ui/lists/list-box';
import { byPage, type PagedRows, pagedRows } from '../ui/lists/paged-list';
import { HeadPicture } from '../ui/pictures/head-picture';
import { shownText } from '../ui/texts/kept-text';
import { toDeal } from './deal';
import { leastShare } from './market';
import type { MarketOrder, Side } from './records';

/**
 * Goes into `whole` with every order that is loaded. The price starts as NaN rather than 0, so a
 * price that is not known cannot pass for a free option.
 */
const blankOrder: Partial<MarketOrder> = {
  id: 0,
  userId: 0,
  userName: '',
  userHead: '',
  merchantId: 0,
  type: 2,
  unitPrice: Number.NaN,
  remainOptionNumber: 0,
  minOptionNumber: 1,
};

/** What others want to sell (2), or to buy (1), of an option. The mall lists the member's own orders among them. */
export function openOrders(type: Side, merchantId: number): PagedRows<MarketOrder> {
  // The 1 for `state` asks for orders that are still open.
  const load = byPage<MarketOrder>('userOptionOrder/page', () => ({ merchantId, type, state: 1 }));
  // A page without an answer counts as no rows, so `map` has a list to work on.
  return pagedRows(async (from, count) =>
    ((await load(from, count)) ?? []).map((order) => whole(blankOrder, order)),
  );
}

/** The orders of one side. `selling` is what the button says where the member sells. */
export const OrderBook = ({
  of,
  refresh,
  selling,
}: {
  of: PagedRows<MarketOrder>;
  refresh: () => Promise<unknown>;
  selling: '卖出' | '出售';
}) => (
  <ListBox
    of={of}
    refresh={refresh}
    class="order-book"
    outline="rows"
    empty={
      <Nothing picture="chart-increasing" lead={null}>
        暂无商品
      </Nothing>
    }
    end="没有更多了"
    row={(order) => (
      <li key={order.id}>
        <OrderRow order={order} deal={() => toDeal(of, order, selling)} selling={selling} />
      </li>
    )}
  />
);

/**
 * On the member's own order the button is marked with `aria-disabled` alone, which does not stop
 * taps: `deal` still runs.
 */
function OrderRow({ order, deal, selling }: { order: MarketOrder; deal: () => void; selling: string }) {
  const { userId, userName, userHead, type, unitPrice, minOptionNumber: least, remainOptionNumber } = order;
  // The side is the other person's. In an order of type 1 somebody wants to buy, so the member
  // sells and reads `selling`; with type 2 he reads 购买.
  const isSelling = type === 1;
  return (
    <div class="order-row">
      <HeadPicture src={userHead} size={40} />
      <div class="who">
        <h2 class="one-line">{shownText(userName)}</h2>
        <p>
          数量 <b>{remainOptionNumber}</b>
        </p>
        <p>
          限量 {least}-{remainOptionNumber}
        </p>
      </div>
      <div class="ask">
        <p>
          {least} | {leastShare(order)}
        </p>
        <p>
          单价 <Price amount={inYuan(unitPrice)} />
        </p>
      </div>
      <button
        type="button"
        class={`button soft deal ${isSelling ? 'sell' : ''}`}
        aria-disabled={userId === phoneUser.value?.user_id}
        onClick={deal}
      >
        {isSelling ? selling : '购买'}
      </button>
    </div>
  );
}
