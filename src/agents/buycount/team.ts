import { askList, get_datetime, whole } from 'shell';
import type { Day } from '../../ui/forms/days';
import { type PagedRows, pagedRows } from '../../ui/lists/paged-list';
import { type Needed, needed } from '../../ui/waiting/needed';

/** A product that the member's team has bought. */
export interface TeamProduct {
  product_cover_image: string;
  product_name: string;
  product_number: number;
  /** How many pieces of all products there are in that time, the same in every record. */
  productCount: number;
}

const blank: TeamProduct = {
  product_cover_image: '',
  product_name: '',
  product_number: 0,
  productCount: 0,
};

interface Range {
  start_time: number;
  end_time: number;
}

async function get_teamProduct(range: Range, x: number, y: number): Promise<TeamProduct[]> {
  const rows = await askList<TeamProduct>('phone/user/find_team_product', { x, y, ...range });
  return rows.filter(Boolean).map((sent) => whole(blank, sent));
}

/** How many of the pieces were gift packs. */
async function giftsIn(range: Range, today?: 1): Promise<number> {
  const question = { x: 0, y: 1, is_designat: 1, today, ...range };
  const [first] = await askList<TeamProduct>('phone/user/find_team_product', question);
  return Number(first?.productCount ?? 0);
}

export interface TeamMonth {
  /** Its first day. */
  first: Day;
  title: string;
  total: number;
  gifts: Needed<number>;
  rows: TeamProduct[];
}

/** When the mall began to count. */
const beginning = new Date(2018, 0);

const firstDay = ([year, month]: Day) => new Date(year, month - 1);

/** The months in which the team has bought something, the latest first. */
export function teamMonths(): PagedRows<TeamMonth> {
  /** What has come of a search that is not over, by the months' beginnings. After a failure it goes on from there. */
  const searched = new Map<number, TeamProduct[]>();
  const list: PagedRows<TeamMonth> = pagedRows(
    async (from, count) => {
      const now = new Date();
      const nextMonth = new Date(now.getFullYear(), now.getMonth() + 1);
      // Months without a purchase are no rows, so it goes on from the last one that is.
      const last = list.rows.value[from - 1];
      const found: TeamMonth[] = [];
      let end = last ? firstDay(last.first) : nextMonth;
      while (end > beginning && found.length < count) {
        const start = new Date(end.getFullYear(), end.getMonth() - 1);
        const range = { start_time: start.getTime(), end_time: end.getTime() };
        const rows = searched.get(range.start_time) ?? (await allRows(range));
        searched.set(range.start_time, rows);
        if (rows.length) found.push(monthOf(start, range, rows));
        end = start;
      }
      searched.clear();
      return found;
    },
    { count: 1 },
  );
  return list;
}

function monthOf(start: Date, range: Range, rows: TeamProduct[]): TeamMonth {
  const gifts = needed(() => giftsIn(range));
  gifts.ask();
  return {
    first: [start.getFullYear(), start.getMonth() + 1, 1],
    title: get_datetime(range.start_time).date4,
    total: rows[0]?.productCount ?? 0,
    gifts,
    rows,
  };
}

/** How many products the months show together. */
export const countOf = (months: readonly TeamMonth[]) =>
  months.reduce((sum, { rows }) => sum + rows.length, 0);

export interface TeamDay {
  total: number;
  gifts: number;
  rows: TeamProduct[];
}

/** All that the team has bought on a day. Its figures come together, or not at all. */
export async function findDay([year, month, day]: Day): Promise<TeamDay> {
  const range = {
    start_time: new Date(year, month - 1, day).getTime(),
    end_time: new Date(year, month - 1, day + 1).getTime(),
  };
  const [rows, gifts] = await Promise.all([allRows(range), giftsIn(range, 1)]);
  return { total: rows[0]?.productCount ?? 0, gifts, rows };
}

async function allRows(range: Range): Promise<TeamProduct[]> {
  const most = 100;
  const rows: TeamProduct[] = [];
  for (;;) {
    const page = await get_teamProduct(range, rows.length, most);
    rows.push(...page);
    if (page.length < most) return rows;
  }
}
