/*
 * Shows market purchases and sales as rows under column heads, which appear once there is a row.
 * The caller supplies the paged records, for which `dealRecords` asks the mall, and the number of
 * heads decides whether rows name their option. A row is worked out from its record alone and
 * keeps no state.
 */
import './deal-list.css';
import { get_datetime, inYuan, Nothing } from 'shell';
import { ListBox } from '../ui/lists/list-box';
import { byPage, type PagedRows, pagedRows } from '../ui/lists/paged-list';
import { optionName, worthOf } from './market';
import type { OptionRecord } from './records';

/** What the member has bought (103) and sold (104) in the market: of one option, or of all. */
export const dealRecords = (merchantId?: number): PagedRows<OptionRecord> =>
  pagedRows(
    byPage<OptionRecord>('phone/merchantOptionRecode/page', () => ({ merchantId, optionTypes: '103,104' })),
  );

/** Those of one option need no names. */
export function DealList({
  of,
  heads,
  empty,
  refresh = of.reload,
}: {
  of: PagedRows<OptionRecord>;
  /**
   * They serve as keys too, so no two may be alike.
   */
  heads: string[];
  empty: string;
  /**
   * A page that has more to renew than the rows passes its own.
   */
  refresh?: () => Promise<unknown>;
}) {
  // Three heads stand for type, price and sum. With another number of heads the rows have the
  // option's name as a further column.
  const isOfOne = heads.length === 3;
  return (
    <>
      {of.rows.value.length > 0 && (
        <p class={`deal-heads ${isOfOne ? 'of-one' : ''}`}>
          {heads.map((head) => (
            <span key={head}>{head}</span>
          ))}
        </p>
      )}
      <ListBox
        of={of}
        refresh={refresh}
        class={`deals ${isOfOne ? 'of-one' : ''}`}
        outline="rows"
        row={(record) => (
          <li key={record.id}>
            <DealRow of={record} isOfOne={isOfOne} />
          </li>
        )}
        empty={
          <Nothing picture="receipt" lead={null}>
            {empty}
          </Nothing>
        }
        end="没有更多了"
      />
    </>
  );
}

function DealRow({ of: record, isOfOne }: { of: OptionRecord; isOfOne: boolean }) {
  const { optionType, option, createTime, merchantId, merchant, userOptionOrder } = record;
  const isPurchase = Number(optionType) === 103;
  // The sign is dropped here, as the type already tells a purchase from a sale: -20 shows as 20,
  // and the sum gets its sign from `isPurchase`.
  const number = Math.abs(option);
  // A record may come without its order. The sum is then passed on as undefined rather than
  // calculated from a missing price.
  const unitPrice = userOptionOrder?.unitPrice;
  return (
    <div class="deal-row">
      <span>
        <b>{isPurchase ? '买入' : '卖出'}</b>
        <small>{get_datetime(createTime).date1}</small>
      </span>
      {!isOfOne && <span class="two-lines">{optionName(merchantId, merchant)}</span>}
      <span>
        {inYuan(unitPrice)}
        <small>{number}</small>
      </span>
      <b class={isPurchase ? '' : 'income'}>
        {isPurchase ? '-' : '+'}
        {inYuan(unitPrice === undefined ? undefined : worthOf(number, unitPrice))}
      </b>
    </div>
  );
}
