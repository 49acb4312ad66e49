/*
 * Reports how many pieces of one product each member of a chosen level has for a period. The
 * products and levels come first and preset the form, which starts a first report unasked. A
 * report freezes its question in asked, fetches the members, then asks for their counts in
 * parallel; results joins members and counts for the table. Members without a count stay out of
 * the table and can be asked for again without repeating the rest.
 */
import { computed, signal } from '@preact/signals';
import { askList, askRecord, get_datetime, Retry, ready, set_header, show, toast, unlessSilent } from 'shell';
import { chooseOne } from '../ui/forms/choose-one';
import { chooseDay } from '../ui/forms/day-picker';
import { type Day, daysIn, readDay, writeDay } from '../ui/forms/days';
import { Form } from '../ui/forms/form';
import { Choice } from '../ui/forms/form-rows';
import { oneAtATime } from '../ui/one-at-a-time';
import { shownText } from '../ui/texts/kept-text';
import { Awaited, needed } from '../ui/waiting/needed';
import { get_starList, isOwn, type Level } from './levels';

interface Product {
  id: string;
  name: string;
}

interface TeamUser {
  id: number;
  userAccount: string;
  userName: string;
}

/** The products whose sales the mall lets members follow: two lists that belong together by their order. */
async function get_config(): Promise<Product[]> {
  const setting = await askRecord<Record<'productNames' | 'productIds', string | null>>(
    'phone/teamProductConfig/getOne',
  );
  // The two texts are split at commas and paired by place before gaps are dropped, so a gap shifts
  // nothing: names "A,,C" with ids "1,2,3" give A with 1 and C with 3. A null setting yields an
  // empty list.
  const ids = (setting.productIds ?? '').split(',');
  const names = (setting.productNames ?? '').split(',');
  return names.flatMap((name, place) => (name && ids[place] ? { name, id: ids[place] } : []));
}

/** The levels that are not above the member's own. */
async function levelsBelow(): Promise<Level[]> {
  const all = await get_starList();
  // With no level of his own the member counts as 0, which leaves him just the levels whose
  // starSort is 0 or less.
  const own = Number(all.find(isOwn)?.starSort ?? 0);
  return all.filter(({ starSort }) => Number(starSort) <= own);
}

const choices = needed(async () => {
  const [products, levels] = await Promise.all([get_config(), levelsBelow()]);
  // Both presets are set before the answer is returned, so whoever is told of the answer finds
  // them filled. Either stays undefined if the mall offers none.
  product.value = products[0];
  level.value = levels.find(isOwn);
  return { products, levels };
});

const product = signal<Product>();
const level = signal<Level>();

/**
 * Months count from 1 here, unlike in Date. Year and month are read once, when the page loads.
 */
const [year, month] = readDay(get_datetime().date1);
const getCurrentMonthFirst: Day = [year, month, 1];
const getCurrentMonthLast: Day = [year, month, daysIn(year, month)];
const startDay = signal(writeDay(getCurrentMonthFirst));
const endDay = signal(writeDay(getCurrentMonthLast));

ready(() => {
  set_header('teamProduct', '业绩');
  show(<Report />);
  choices.ask();
  // Whichever try has brought the answer. Nobody has asked for this report yet.
  choices.answer.subscribe((found) => {
    // A subscriber is also called at once with the current value, which may still be empty.
    // Without a product or level no report starts by itself; the form then says what to choose.
    if (found && product.value && level.value) roundRobin().catch(unlessSilent);
  });
});

/** Whom the report is about, and how many pieces each of them has; those who are missing have not been counted. */
const users = signal<TeamUser[] | null>(null);
const counts = signal<ReadonlyMap<number, number>>(new Map());
const results = computed(() =>
  (users.value ?? [])
    .flatMap((user) => {
      // A count of 0 is an answer and gets its row; just undefined means that nobody has answered
      // for this member.
      const productNumber = counts.value.get(user.id);
      return productNumber === undefined ? [] : [{ ...user, productNumber }];
    })
    .sort((a, b) => b.productNumber - a.productNumber),
);

/** Makes the report that the form asks for. */
const roundRobin = oneAtATime(async () => {
  if (!product.value) return toast('请选择商品', 1000);
  if (!level.value) return toast('请选择等级', 1000);
  // Days are compared as texts, which works for year-first, zero-padded ones: "2024-09-30" sorts
  // before "2024-10-01". The same day twice is allowed.
  if (endDay.value < startDay.value) return toast('结束时间不能早于开始时间', 1000);
  // What is chosen meanwhile belongs to the next report.
  asked = {
    product_id: product.value.id,
    start_time: midnight(startDay.value),
    end_time: midnight(endDay.value),
  };
  // Null means that no list has arrived. If the next request fails it stays null, and that is what
  // brings up the retry for the whole report.
  users.value = null;
  // The old counts answer another question. If they stayed, countMissing would pass over members
  // who appear in both reports.
  counts.value = new Map();
  users.value = await askList<TeamUser>('phone/teamProductConfig/findTeamUser', { starId: level.value.id });
  if (!users.value.length) return toast('该等级暂无用户信息，请先配置', 1000);
  await countMissing();
});

/**
 * One question for all counts of a report, retries included, even if the form has changed since.
 * An empty product_id means that no report has been started.
 */
let asked = { product_id: '', start_time: 0, end_time: 0 };

/**
 * The first moment of the day in the device's own time zone, in ms. Date counts months from 0, so
 * "2024-03-05" becomes new Date(2024, 2, 5).
 */
function midnight(text: string): number {
  const [year, month, day] = readDay(text);
  return new Date(year, month - 1, day).getTime();
}

/** Counts for everybody at once. It is over when all answers are there, refused ones too. */
async function countMissing(): Promise<void> {
  const missing = (users.value ?? []).filter(({ id }) => !counts.value.has(id));
  const answers = await Promise.allSettled(missing.map(findTeamProduct));
  // Successful answers have entered their counts by now, so throwing the first refusal loses none
  // of them. If 2 of 10 members were refused, 8 rows stand and the next try asks for 2.
  const refused = answers.find((answer) => answer.status === 'rejected');
  if (refused) throw refused.reason;
}
const again = oneAtATime(countMissing);

async function findTeamProduct({ id }: TeamUser): Promise<void> {
  const question = { login_user_id: id, ...asked };
  // The last entry of the list holds the number; an empty list counts as 0.
  const list = await askList<{ product_number: number }>('phone/teamProductConfig/findTeamProduct', question);
  // The map is read after the wait and replaced in the same step, so answers arriving side by side
  // don't overwrite one another. A new map is needed because changing the old one in place would
  // not notify results.
  counts.value = new Map([...counts.value, [id, Number(list[list.length - 1]?.product_number ?? 0)]]);
}

async function chooseProduct(): Promise<void> {
  const { products } = choices.answer.value ?? { products: [] };
  const names = products.map(({ name }) => name);
  // The choice comes back as a place in the list, so products with equal names stay distinct;
  // merely the mark falls on the first of them.
  const place = await chooseOne('选择商品', names, names.indexOf(product.value?.name ?? ''));
  if (place !== undefined) product.value = products[place];
}

async function chooseLevel(): Promise<void> {
  const { levels } = choices.answer.value ?? { levels: [] };
  const place = await chooseOne(
    '选择等级',
    levels.map(({ starName }) => starName),
    levels.findIndex(({ id }) => id === level.value?.id),
  );
  if (place !== undefined) level.value = levels[place];
}

async function choosePeriod(which: '开始' | '结束'): Promise<void> {
  const bound = which === '开始' ? startDay : endDay;
  // The range ends with next year: in 2024 that is "2025-12-31". The order of start and end is
  // left to roundRobin, so the two can be changed in any sequence.
  const range = { from: '2015-01-01', to: `${year + 1}-12-31` };
  bound.value = (await chooseDay({ title: `选择${which}时间`, start: bound.value, ...range })) ?? bound.value;
}

function Report() {
  if (!choices.answer.value) return <Awaited of={choices} />;
  // A new report and a retry write to the same counts, so either of them disables the form's
  // button.
  const isBusy = roundRobin.isBusy.value || again.isBusy.value;
  return (
    <div class="team-report">
      <Form class="question" submit={roundRobin}>
        <div class="form-rows">
          <Choice
            label="商品"
            placeholder="请选择商品"
            text={product.value?.name ?? ''}
            choose={chooseProduct}
          />
          <Choice
            label="等级"
            placeholder="请选择等级"
            text={level.value?.starName ?? ''}
            choose={chooseLevel}
          />
          <Choice label="开始时间" text={startDay.value} choose={() => choosePeriod('开始')} />
          <Choice label="结束时间" text={endDay.value} choose={() => choosePeriod('结束')} />
        </div>
        <button type="submit" class="button save" disabled={isBusy}>
          {isBusy ? '正在查询中' : '查 询'}
        </button>
      </Form>
      <Results isBusy={isBusy} />
    </div>
  );
}

function Results({ isBusy }: { isBusy: boolean }) {
  // Zero while users is null, so at most one of the three endings below shows: the count retry,
  // the retry for the whole report, or the note on an empty level.
  const missing = (users.value?.length ?? 0) - results.value.length;
  return (
    <section class="results" aria-busy={isBusy}>
      <table>
        <thead>
          <tr>
            <th>账号</th>
            <th>用户名</th>
            <th>商品数量</th>
          </tr>
        </thead>
        <tbody>
          {results.value.map(({ id, userAccount, userName, productNumber }) => (
            <tr key={id}>
              <td>{userAccount}</td>
              <td>{shownText(userName)}</td>
              <td>{productNumber}</td>
            </tr>
          ))}
        </tbody>
      </table>
      {!isBusy && missing > 0 && (
        <button type="button" class="button soft retry" onClick={() => again()}>
          {missing}位会员没有查到，点击重试
        </button>
      )}
      {!isBusy && !users.value && asked.product_id && <Retry again={roundRobin} />}
      {!isBusy && users.value?.length === 0 && <p>该等级暂无用户信息</p>}
    </section>
  );
}
