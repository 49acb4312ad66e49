/*
 * Shows what a member's team has bought, month by month, with a calendar sheet for single days.
 * `months` feeds the list; a tap on a month goes through `date_click` to `announceList`, which
 * sets the chosen day and asks for its figures. The calendar calls `announceList` too, so the
 * marked day and the figures below it change together.
 */
import { signal } from '@preact/signals';
import { dcmSub, Nothing, ready, set_header, show } from 'shell';
import type { Day } from '../ui/forms/days';
import { ListBox } from '../ui/lists/list-box';
import { Sheet } from '../ui/over/sheet';
import { Thumbnail } from '../ui/pictures/thumbnail';
import { shownText } from '../ui/texts/kept-text';
import { Missing, type Needed, needed } from '../ui/waiting/needed';
import {
  countOf,
  findDay,
  type TeamDay,
  type TeamMonth,
  type TeamProduct,
  teamMonths,
} from './buycount/team';
import { SimpleCalendar } from './calendar/calendar';
import { today } from './today';

const title = '团队购买产品量';
const months = teamMonths();

ready(() => {
  set_header('buycount', title);
  show(<Page />);
});

const chosen = signal<Day>(today.value);
/** Each day has figures of its own, so that a late answer never stands for another day. */
const day = signal<Needed<TeamDay> | null>(null);
const isCalendarOpen = signal(false);

/**
 * The one place that sets `chosen` and `day`. Each call makes a fresh `needed` around its own
 * `wanted`, so the sheet waits again instead of keeping the former day's figures.
 */
function announceList(wanted: Day): void {
  chosen.value = wanted;
  day.value = needed(() => findDay(wanted));
  day.value.ask();
}

/**
 * The sheet starts on the first day of the tapped month, not on today: a tap on May 2024 asks for
 * [2024, 5, 1].
 */
function date_click({ first }: TeamMonth): void {
  isCalendarOpen.value = true;
  announceList(first);
}

const Page = () => (
  <>
    <div class="still-screen">
      <ListBox
        of={months}
        class="team-months"
        outline="rows"
        row={(month) => <Month key={month.title} of={month} />}
        empty={<Nothing picture="package">没有购买记录</Nothing>}
        end={countOf(months.rows.value) < 10 ? '没有更多了~' : '已经显示全部列表了'}
      />
    </div>
    <Sheet isOpen={isCalendarOpen} title={title} class="team-day">
      <SimpleCalendar chosen={chosen.value} choose={announceList} />
      {day.value && <OfDay of={day.value} />}
    </Sheet>
  </>
);

/**
 * A month's gift count is a request apart from its rows. If it fails, the month and its products
 * still stand, and `Missing` concerns that count alone. With 12 pieces and 5 gifts the third
 * figure is 7.
 */
const Month = ({ of: month }: { of: TeamMonth }) => (
  <li>
    <button type="button" class="go" onClick={() => date_click(month)}>
      {month.title}
    </button>
    <Counts name="当月订单量" total={month.total} gifts={month.gifts.answer.value} />
    {month.gifts.isMissing.value && <Missing of={month.gifts} />}
    <Products of={month.rows} />
  </li>
);

function OfDay({ of }: { of: Needed<TeamDay> }) {
  const found = of.answer.value;
  // Tested before the answer, since a failed request has none either and would otherwise show the
  // spinner for good.
  if (of.isMissing.value) return <Missing of={of} />;
  if (!found) return <i class="spinner" role="status" aria-label="正在加载" />;
  // A day without purchases is an answer with no rows, unlike a null one, which is still on its
  // way.
  if (!found.rows.length) return <p class="none">当前日期暂无产品统计数据</p>;
  return (
    <>
      <Counts name="当日累计订单量" total={found.total} gifts={found.gifts} />
      <Products of={found.rows} />
    </>
  );
}

/** Until the gift packs are counted, nobody knows how many others there are. */
const Counts = ({ name, total, gifts }: { name: string; total: number; gifts: number | null }) => (
  <p class="counts">
    <span>
      {name}：<b>{total}</b>
    </span>
    <span>
      礼包产品量：<b>{gifts ?? '--'}</b>
    </span>
    <span>
      非礼包产品量：<b>{gifts === null ? '--' : dcmSub(total, gifts)}</b>
    </span>
  </p>
);

/**
 * The place serves as key because a `TeamProduct` carries no id, and nothing here rules out two
 * rows with the same name.
 */
const Products = ({ of }: { of: TeamProduct[] }) => (
  <ul class="team-products">
    {of.map(({ product_cover_image, product_name, product_number }, place) => (
      <li key={place}>
        <Thumbnail src={product_cover_image} size={44} />
        <span class="two-lines">{shownText(product_name)}</span>
        <b>{product_number}</b>
      </li>
    ))}
  </ul>
);
