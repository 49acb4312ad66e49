import { signal } from '@preact/signals';
import {
  $_GET,
  askRecord,
  decoded,
  goTo,
  inYuan,
  phoneUser,
  ready,
  set_header,
  show,
  toast,
  whenShown,
} from 'shell';
import { pools } from '../ui/balances/figures';
import { actualPool, type PoolSums } from '../ui/balances/pools';
import { Purse } from '../ui/balances/purse';
import { oneAtATime } from '../ui/one-at-a-time';
import { Missing, type Needed, needed } from '../ui/waiting/needed';
import { getTimestamp, type Month, monthsSince } from './months';

const type = decoded($_GET.type) || 'pool';
/** What the page before has shown of the whole pool. */
const given = decoded($_GET.param);

/** The pool was opened then. */
const years = monthsSince({ year: 2018, month: 11 }, new Date()).map(({ year, months }) => ({
  year,
  isOpen: signal(false),
  months: months.map((month) => ({ month, figure: figureOf(month) })),
}));
type Year = (typeof years)[number];

function figureOf(month: Month): Needed<string> {
  return needed(async () => {
    const question = { type: 2, x: 0, y: 10, ...getTimestamp(month) };
    return inYuan(actualPool(await askRecord<PoolSums>('phone/rebate/find_rebate_pool', question)));
  });
}

ready(() => {
  set_header('walletGroup', '实际奖金池');
  if (!phoneUser.value) return;
  show(<Pool />);
  if (!given) pools.ask();
  const [present] = years;
  if (present) showDate(present);
  // This month still changes.
  whenShown(() => present?.months[0]?.figure.ask());
});

/** Opens a year, or closes it. Only then its months are asked for: all at once would be too many for the mall. */
function showDate({ isOpen, months }: Year): void {
  isOpen.value = !isOpen.value;
  if (isOpen.value) for (const { figure } of months) if (!figure.answer.value) figure.ask();
}

/** The ledger shows the figure of the month, so it opens once that is there. */
const towallet = oneAtATime(async ({ month, figure }: Year['months'][number]) => {
  if (!figure.answer.value) await figure.ask();
  if (!figure.answer.value) return toast(figure.refusal.value || '当月收益加载失败，请稍后再试', 1000);
  const { start_time, end_time } = getTimestamp(month);
  const name = encodeURIComponent(`${month.month}月份`);
  goTo(
    `wallet?type=${encodeURIComponent(type)}&param=${figure.answer.value}&month=${name}&start_time=${start_time}&end_time=${end_time}`,
  );
});

const Pool = () => (
  <div class="pool-months">
    <Purse label="实际奖金池" amount={given || pools.answer.value?.pool} picture="money-bag" of={pools} />
    {years.map((year) => (
      <section key={year.year}>
        <h2>
          <button type="button" aria-expanded={year.isOpen.value} onClick={() => showDate(year)}>
            {year.year}年每月收益
          </button>
        </h2>
        {year.isOpen.value && <Months of={year} />}
      </section>
    ))}
  </div>
);

function Months({ of: { months } }: { of: Year }) {
  const lacking = months.find(({ figure }) => figure.isMissing.value);
  return (
    <>
      {/* Where the whole pool has not come either, that says so. */}
      {lacking && !pools.isMissing.value && <Missing of={lacking.figure} />}
      <ul>
        {months.map((one) => (
          <li key={one.month.month}>
            <button type="button" class="go" onClick={() => towallet(one)}>
              {one.month.month}月
              <span>
                当月收益：<b>{one.figure.answer.value ?? '--'}</b>
              </span>
            </button>
          </li>
        ))}
      </ul>
    </>
  );
}
