import './movements.css';
import type { ComponentChildren } from 'preact';
import { assetFolder, get_datetime } from 'shell';
import { PagedList, type PagedRows } from '../lists/paged-list';
import type { Occasion } from './ledgers';

/** Something that came into a balance or left it, as a member reads it. */
export interface Movement {
  /** In ms. */
  time: number;
  title: ComponentChildren;
  /** What it was about, for its picture. */
  occasion: Occasion;
  /** With its sign. */
  amount: string;
  /** What there was afterwards, and the like. */
  rest?: ComponentChildren;
}

/**
 * The movements of a balance, the latest first: a card for each day. A page says how to `read` one of its records, and
 * what a tap on it opens.
 */
export function Movements<T extends object>({
  of,
  read,
  open,
  ...list
}: {
  of: PagedRows<T>;
  read: (record: T) => Movement;
  open?: (record: T) => void;
  /** As for `PagedList`. */
  empty: ComponentChildren;
  end?: ComponentChildren;
}) {
  const rows = of.rows.value;
  const dayOf = (record?: T) => record && get_datetime(read(record).time, '/').date1;
  return (
    <PagedList
      of={of}
      class="movements"
      row={(record, place) => {
        const day = dayOf(record);
        return (
          <li key={place}>
            {day !== dayOf(rows[place - 1]) && <h2>{day}</h2>}
            <Row
              of={read(record)}
              isLast={day !== dayOf(rows[place + 1])}
              open={open && (() => open(record))}
            />
          </li>
        );
      }}
      {...list}
    />
  );
}

function Row({ of, isLast, open }: { of: Movement; isLast: boolean; open?: () => void }) {
  const { time, title, occasion, amount, rest } = of;
  const { date1, date8, second } = get_datetime(time, '/');
  const Whole = open ? 'button' : 'div';
  return (
    <Whole
      {...(open && { type: 'button', onClick: open })}
      class={`movement ${occasion} ${isLast ? 'last' : ''}`}
    >
      <img src={`${assetFolder}icons/${pictures[occasion]}.svg`} alt="" width="38" height="38" loading="lazy" />
      <span>
        <span class="title">{title}</span>
        <time>
          {/* Said, not shown: the day is in the heading. */}
          <i>{date1} </i>
          {date8}:{second}
        </time>
      </span>
      <span>
        <b class={amount.startsWith('-') ? '' : 'income'}>{amount}</b>
        {rest && <small>{rest}</small>}
      </span>
    </Whole>
  );
}

const pictures: Record<Occasion, string> = {
  purchase: 'shopping-bags',
  refund: 'package',
  reward: 'wrapped-gift',
  thanks: 'bouquet',
  transfer: 'handshake',
  payout: 'credit-card',
  exchange: 'currency-exchange',
  topUp: 'money-bag',
};
