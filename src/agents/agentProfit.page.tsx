/*
 * Lists earnings with their sum: one row for each month, or for each day when the address names a
 * month. `renew` builds the rows from the periods up to today and keeps those it already has, and
 * each row asks for its own amount through the shared `inTurn`. The sum is taken from the amounts
 * known so far. A month opens this same page with its date, and a day opens the wallet.
 */
import { signal } from '@preact/signals';
import { $_GET, ask, goTo, inYuan, ready, set_header, show, whenShown } from 'shell';
import { Purse } from '../ui/balances/purse';
import { fewAtATime } from '../ui/few-at-a-time';
import { keepPlace } from '../ui/lists/place';
import { type Needed, needed } from '../ui/waiting/needed';
import { daysOf, mGetDate, monthsUntil, type Period } from './periods';
import { isCounting, known, Lacking, sumOf } from './sum';
import { today } from './today';

/** The month whose days are shown, such as 2027.1; without it the page shows all months. */
const { date } = $_GET;

interface Row extends Period {
  /**
   * Its answer is null as long as no amount is known, which is different from an amount of 0.
   */
  amount: Needed<number>;
}

const inTurn = fewAtATime();
const rows = signal<Row[]>([]);

ready(() => {
  set_header('agentProfit', '代理商收益');
  // Subscribing calls `renew` at once, so the rows are there before the page is drawn.
  today.subscribe(renew);
  whenShown(renew);
  show(<Page />);
  keepPlace(document.documentElement);
});

/** Only the latest amount still changes, until there is another one: it then lacks what came until midnight. */
function renew(): void {
  // Has to be read before the rows are replaced. The newest period comes first: when April begins,
  // April takes the first place, and March, which was first, is asked for once more. February is
  // left alone if it has an amount.
  const latest = rows.value[0];
  const periods = date ? daysOf(date, today.value) : monthsUntil(today.value);
  // A row is recognized by its label, so labels must differ within the list. A kept row is the
  // same object with the same amount, and it goes on asking with the times and the index with
  // which it was made.
  rows.value = periods.map((period, index) => {
    const found = rows.value.find(({ label }) => label === period.label);
    return found ?? { ...period, amount: needed(() => inTurn(() => findAmount(period, index))) };
  });
  // Rows still without an amount are asked for again on each renewal, so a failed one gets another
  // chance. An amount of 0 is an answer and isn't asked for again on that account.
  for (const row of rows.value)
    if (row === rows.value[0] || row === latest || row.amount.answer.value === null) row.amount.renew();
}

async function findAmount({ startTime, endTime }: Period, index: number): Promise<number> {
  // The answer may be text, and adding texts would join them, so it is made a number here. None
  // becomes 0, and the row then counts as known rather than lacking.
  const question = { type: 8, x: 0, y: 10, startTime, endTime, index };
  // The sum of no earnings may be none.
  return Number((await ask<number | string | null>('phone/rebate/find_rebate_agent', question)) ?? 0);
}

const toProfitday = ({ startTime }: Period) => goTo(`agentProfit?date=${mGetDate(startTime)}`);

const toWallet = ({ startTime, endTime, amount }: Row) =>
  goTo(
    `wallet?type=agent_balance&param=${inYuan(amount.answer.value)}&start_time=${startTime}&end_time=${endTime}`,
  );

function Page() {
  const amounts = rows.value.map(({ amount }) => amount);
  // As soon as one amount is known, its sum replaces the dashes, and it grows while the rest is
  // still being counted.
  const counted = known(amounts);
  return (
    <div class="agent-profit">
      {!date && (
        <Purse label="当月收益（元）" amount={inYuan(amounts[0]?.answer.value)} picture="briefcase" />
      )}
      <header>
        <h2>
          {date ? '当月总收益：' : '历史总收益：'}
          <b>{counted.length ? inYuan(sumOf(counted)) : '--'}</b>
          {isCounting(amounts) && <small role="status">统计中…</small>}
        </h2>
        <Lacking of={amounts} />
      </header>
      {cardsOf(rows.value).map((card) => (
        <ul key={card[0]?.label}>
          {card.map((row) => (
            <Amount key={row.label} of={row} />
          ))}
        </ul>
      ))}
    </div>
  );
}

/** A day opens its ledger, which begins with the amount: it has to be there. */
function Amount({ of: row }: { of: Row }) {
  const { label, amount } = row;
  // Matters for days only. A month can be opened without its amount, since the page behind it asks
  // for the days anew.
  const isKnown = amount.answer.value !== null;
  return (
    <li>
      <button
        type="button"
        class="go"
        disabled={Boolean(date) && !isKnown}
        onClick={() => (date ? toWallet(row) : toProfitday(row))}
      >
        {label}
        <span>
          {date ? '当天收益：' : '当月收益：'}
          <b class={amount.answer.value ? '' : 'none'}>{inYuan(amount.answer.value)}</b>
        </span>
      </button>
    </li>
  );
}

const perCard = 4;
/**
 * Splits the rows into cards in their order: ten rows give three cards, with 4, 4 and 2 rows. No
 * rows give no card.
 */
const cardsOf = (all: Row[]): Row[][] =>
  Array.from({ length: Math.ceil(all.length / perCard) }, (_, place) =>
    all.slice(place * perCard, (place + 1) * perCard),
  );
