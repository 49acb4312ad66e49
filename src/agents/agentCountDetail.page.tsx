/*
 * Shows what one agent earned on a chosen day, with the products of that day below. The day is
 * kept in `chosen`, and both the calendar and the change of day at midnight set it through
 * `announceList`. That function sets the day first and only then restarts the list, because the
 * list's question reads the day from `chosen`.
 */
import { effect, signal } from '@preact/signals';
import { $_GET, Nothing, phoneUser, ready, set_header, show, whenShown } from 'shell';
import { isRetailStore } from '../ui/agent';
import type { Day } from '../ui/forms/days';
import { byOffset, PagedList, pagedRows } from '../ui/lists/paged-list';
import { Awaited, Missing, type Needed, needed } from '../ui/waiting/needed';
import { SimpleCalendar } from './calendar/calendar';
import { Figures, findStatist, type Statist } from './statist';
import { readStock, type StockRecord, StockRow } from './stock-row';
import { getTimestamp } from './time-ranges';
import { isSameDay, today } from './today';

const ownId = phoneUser.value?.user_id;
const userid = $_GET.userid ?? ownId;

const chosen = signal<Day>(today.value);

/** Each day has figures of its own, so that a late answer never stands for another day. */
const statist = signal<Needed<Statist>>(statistOf(chosen.value));

/**
 * The day is fixed in the question, so renewing these figures asks for the same day again, even if
 * another one has been chosen since.
 */
function statistOf(day: Day): Needed<Statist> {
  return needed(() => findStatist(userid, day.join('/')));
}

/**
 * The times are worked out in a function and not once for all, so that a question follows the day
 * chosen at that moment.
 */
const load = byOffset<StockRecord>('phone/agent/order/find_agent_order_detail_list', () => {
  const { startDay, endDay } = getTimestamp(chosen.value.join('/'));
  return { start_time: startDay, end_time: endDay };
});
const products = pagedRows(async (from, count) => (await load(from, count))?.map(readStock) ?? [], {
  count: 20,
});

/** The mall lists the member's own products, whomever the page is about, and none of a store's. */
const hasProducts = needed(async () => String(userid) === String(ownId) && !(await isRetailStore()));

ready(() => {
  set_header('agentCountDetail', '订单详情');
  show(<Page />);
  hasProducts.ask();
  // The day is the one already chosen here, so no new figures are set up: the first ones are asked
  // for and the list is started.
  announceList(chosen.value);
  followToday();
  whenShown(() => {
    statist.value.renew();
    products.reload();
  });
});

function announceList(day: Day): void {
  // Has to be compared before `chosen` is set. Afterwards the day would be compared with itself,
  // and the figures of the old day would stay. Choosing the same day again keeps its figures on
  // the page and renews them.
  const isNew = !isSameDay(day, chosen.value);
  chosen.value = day;
  if (isNew) statist.value = statistOf(day);
  statist.value.renew();
  products.restart();
}

/** Whoever looks at today goes on with the next day at midnight. */
function followToday(): void {
  // `last` is the day that was today until now. If the page shows 1 March when 2 March begins, it
  // moves on to 2 March; if it shows 20 February, it stays there. Runs in which the day is
  // unchanged, the first one among them, do nothing.
  let last = today.value;
  effect(() => {
    const now = today.value;
    if (now !== last && isSameDay(chosen.peek(), last)) announceList(now);
    last = now;
  });
}

function Page() {
  const { answer, isMissing, refusal } = statist.value;
  // Whoever has no figures has no goods either, and reads why once.
  const isRefused = !answer.value && isMissing.value && refusal.value;
  return (
    <div class="agent-day">
      <SimpleCalendar chosen={chosen.value} choose={announceList} />
      {isRefused ? <Awaited of={statist.value} /> : <Earned />}
    </div>
  );
}

/**
 * The figures and the question whether there is a list can fail separately, so each has its own
 * notice. The list isn't drawn before `hasProducts` has answered with true.
 */
const Earned = () => (
  <>
    <section class="totals">
      <Figures of={statist.value.answer.value} />
    </section>
    {statist.value.isMissing.value && <Missing of={statist.value} />}
    {hasProducts.isMissing.value && <Missing of={hasProducts} />}
    {hasProducts.answer.value && (
      <PagedList
        of={products}
        class="stock-rows"
        outline="goods-rows"
        row={(record) => <StockRow key={record.id} of={record} />}
        empty={
          <Nothing picture="package" lead={null}>
            暂无订单信息
          </Nothing>
        }
        end=""
      />
    )}
  </>
);
