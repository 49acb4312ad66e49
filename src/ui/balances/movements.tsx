import './movements.css';
import type { ComponentChildren } from 'preact';
import { assetFolder, type Fields, get_datetime, Nothing } from 'shell';
import { ListBox } from '../lists/list-box';
import { byOffset, byPage, type Load, type PagedRows, pagedRows } from '../lists/paged-list';
import { shownText } from '../texts/kept-text';
import { type Ledger, type Line, type Occasion, occasionOf } from './ledgers';

/** The rows of a ledger, for `Movements`, or those of a time. The mall counts some of them in pages. */
export function ledgerRows({ path, question, read }: Ledger, time?: () => Fields): PagedRows<Line> {
  const by = /find_rebate(_pool)?$/.test(path) ? byOffset : byPage;
  const load = by<never>(path, () => ({ ...question, ...time?.() }));
  return pagedRows(linesOf(load, read));
}

/** The same records as lines of a ledger. Each has its own with it, since two of them may read the same. */
export const linesOf =
  <T,>(load: Load<T>, read: (record: T) => Line): Load<Line> =>
  async (from, count) =>
    (await load(from, count))?.map((record) => ({ ...read(record), record })) ?? [];

/** The movements of a balance in a `ListBox`, the latest first: a card for each day. A tap may `open` one. */
export function Movements({
  of,
  open,
  empty,
  ...box
}: {
  of: PagedRows<Line>;
  open?: (line: Line) => void;
  /** What to say where there are none, and below the last one. */
  empty: string;
  end?: ComponentChildren;
  refresh?: () => Promise<unknown>;
  children?: ComponentChildren;
}) {
  const rows = of.rows.value;
  const dayOf = (line?: Line) => line && get_datetime(line.time, '/').date1;
  return (
    <ListBox
      {...box}
      of={of}
      class="movements"
      outline="rows"
      row={(line, place) => {
        const day = dayOf(line);
        return (
          <li key={place}>
            {day !== dayOf(rows[place - 1]) && <h2>{day}</h2>}
            <Row of={line} isLast={day !== dayOf(rows[place + 1])} open={open && (() => open(line))} />
          </li>
        );
      }}
      empty={
        <Nothing picture="receipt" lead={null}>
          {empty}
        </Nothing>
      }
    />
  );
}

function Row({ of, isLast, open }: { of: Line; isLast: boolean; open?: () => void }) {
  const { time, title, note, amount, rest } = of;
  const { date1, date8, second } = get_datetime(time, '/');
  const occasion = occasionOf(title);
  const kind = `movement ${occasion} ${isLast ? 'last' : ''}`;
  const content = (
    <>
      <img
        src={`${assetFolder}icons/${pictures[occasion]}.svg`}
        alt=""
        width="38"
        height="38"
        loading="lazy"
      />
      <span>
        <span class="title">
          {title}
          {note && <small>{shownText(note)}</small>}
        </span>
        <time>
          {/* Said, not shown: the day is in the heading. */}
          <i>{date1} </i>
          {date8}:{second}
        </time>
      </span>
      <span>
        <b class={amount.startsWith('-') ? '' : 'income'}>{amount}</b>
        {rest && <small>{rest.join(' ')}</small>}
      </span>
    </>
  );
  if (!open) return <div class={kind}>{content}</div>;
  return (
    <button type="button" class={kind} onClick={open}>
      {content}
    </button>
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
