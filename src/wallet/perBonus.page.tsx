/*
 * Shows two commission tables, for orders and for wholesale turnover, each with a month of its
 * own, and lets the member look down the line of people below him. `get_data` brings the rows of a
 * month at once into `found`. `Own` picks the member's own row from them, and `Subord` those
 * brought by the last one on the path, without asking again. Both tables open the same sheet,
 * through `line` and `isOpen`.
 */
import { type Signal, signal } from '@preact/signals';
import {
  adminBaseUrl,
  askList,
  inYuan,
  Nothing,
  phoneUser,
  ready,
  set_header,
  show,
  whenShown,
  whole,
} from 'shell';
import { chooseOne } from '../ui/forms/choose-one';
import { Sheet } from '../ui/over/sheet';
import { Missing, type Needed, needed } from '../ui/waiting/needed';
import { Outlines } from '../ui/waiting/outlines';
import { blankCommission, type Commission } from './commissions';
import { lastMonths, type Month } from './months';

interface Table {
  type: 1 | 2;
  head: string;
  unit: string;
  month: Signal<Month>;
  /** The answer names its month, so that none counts for another. */
  found: Needed<{ month: Month; rows: Commission[] }>;
}

const months = lastMonths(12, new Date());
const nameOf = ({ year, month }: Month) => `${year}年${String(month).padStart(2, '0')}月`;

/**
 * `tableOf` can be called above its declaration, but it reads `months`, so that list has to be
 * made before this line.
 */
const tables: Table[] = [tableOf(1, '团队总订单量', '单'), tableOf(2, '批发业绩', '元')];

function tableOf(type: 1 | 2, head: string, unit: string): Table {
  const month = signal(months[0] as Month);
  // The month is noted before the wait. If the member chooses another one meanwhile, the answer
  // still carries the month for which it was asked, and `rowsOf` holds it back.
  const found = needed(async () => {
    const asked = month.value;
    return { month: asked, rows: await get_data(type, asked) };
  });
  return { type, head, unit, month, found };
}

/** The figures of the month that the member has chosen, once they are there. */
function rowsOf({ month, found }: Table): Commission[] | undefined {
  // Compares the objects themselves, not year and number. This works because each table takes its
  // month from `months`; a copy of the same month would never match.
  const answer = found.answer.value;
  return answer?.month === month.value ? answer.rows : undefined;
}

/** The back office has the figures. The mall passes the question on. */
async function get_data(type: 1 | 2, { year, month }: Month): Promise<Commission[]> {
  const rows = await askList<Commission>('ferxoltv', {
    ferxolTvUrl: `${adminBaseUrl}managementDraw/findDraw.shtml`,
    type,
    startTime: new Date(year, month - 1).getTime(),
    endTime: new Date(year, month, 0).getTime(),
  });
  return rows.map((row) => whole(blankCommission, row));
}

ready(() => {
  set_header('perBonus', '业绩抽成');
  if (!phoneUser.value) return;
  if (!adminBaseUrl) return show(<Nothing picture="bar-chart">本商城没有业绩抽成</Nothing>);
  show(<Bonus />);
  const askForAll = () => {
    for (const { found } of tables) found.ask();
  };
  askForAll();
  whenShown(askForAll);
});

async function chooseMonth({ month, found }: Table): Promise<void> {
  const place = await chooseOne('选择月份', months.map(nameOf), months.indexOf(month.value));
  // Without a place the index is -1, where the list has nothing, so the month stays as it is.
  const chosen = months[place ?? -1];
  if (!chosen || chosen === month.value) return;
  // Has to be set before `renew`, since the loader reads it when it starts. From here on `rowsOf`
  // gives nothing until the answer for the new month is there, so old figures never stand under
  // the new name.
  month.value = chosen;
  await found.renew();
}

const Bonus = () => (
  <div>
    {tables.map((table) => (
      <section key={table.type} class="bonus">
        <button type="button" class="month go" onClick={() => chooseMonth(table)}>
          {nameOf(table.month.value)}
        </button>
        <Own of={table} />
      </section>
    ))}
    <Subord />
  </div>
);

function Own({ of: table }: { of: Table }) {
  const all = rowsOf(table);
  if (!all) return table.found.isMissing.value ? <Missing of={table.found} /> : <Outlines outline="text" />;
  // Without a user this compares with `NaN`, which equals nothing, and the table says that it has
  // no data.
  const own = all.filter(({ userId }) => userId === Number(phoneUser.value?.user_id));
  return <Rows of={own} table={table} open={(row) => showSubord(table, [row])} />;
}

/** The table that the member looks into, and the way down to the one whose people he sees. */
const line = signal<{ table: Table; path: Commission[] } | null>(null);
const isOpen = signal(false);

function showSubord(table: Table, path: Commission[]): void {
  line.value = { table, path };
  isOpen.value = true;
}

/** Those whom a member has brought, and so on down the line. */
function Subord() {
  if (!line.value) return null;
  const { table, path } = line.value;
  const last = path[path.length - 1];
  // With A and B on the path, these are the rows whose `userRefereeId` is B's `userId`. Going back
  // drops B and lists A's people. The button for it needs two on the path, so the path never
  // becomes empty.
  const below = (rowsOf(table) ?? []).filter(({ userRefereeId }) => userRefereeId === last?.userId);
  const isback = () => showSubord(table, path.slice(0, -1));
  return (
    <Sheet isOpen={isOpen} title={`${last?.userAccount ?? ''} 的下级`}>
      <div class="subord">
        {path.length > 1 && (
          <button type="button" class="button soft" onClick={isback}>
            返回上级
          </button>
        )}
        <Rows of={below} table={table} open={(row) => showSubord(table, [...path, row])} />
      </div>
    </Sheet>
  );
}

const Rows = ({ of, table, open }: { of: Commission[]; table: Table; open: (row: Commission) => void }) => (
  <table>
    <thead>
      <tr>
        <th>账号</th>
        <th>{table.head}</th>
        <th>下级总抽成</th>
        <th>我的抽成</th>
      </tr>
    </thead>
    <tbody>
      {of.map((row) => (
        <tr key={row.userId}>
          <td>
            <button type="button" onClick={() => open(row)}>
              {row.userAccount}
            </button>
          </td>
          <td>
            {row.productNum} {table.unit}
          </td>
          <td>￥{inYuan(row.subordTatleMoney)}</td>
          <td>￥{inYuan(row.takeMoney)}</td>
        </tr>
      ))}
      {!of.length && (
        <tr>
          <td colSpan={4}>暂无业绩抽成数据</td>
        </tr>
      )}
    </tbody>
  </table>
);
