import { signal } from '@preact/signals';
import { askList, get_datetime, unlessSilent, whole, wordsOf } from 'shell';
import type { Day } from '../../ui/forms/days';
import type { PagedRows } from '../../ui/lists/paged-list';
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

const perPage = 10;
/** The month before the mall began to count. */
const before = new Date(2017, 11).getTime();

/**
 * The months in which the team has bought something, the latest first, with their products page by page. It asks for
 * month after month until there is something more to see.
 */
export function teamMonths(): PagedRows<TeamMonth> {
  let question = 0;
  /** Where the next page begins: a month, and how many of its products are there. */
  let place = { year: 0, month: 0, x: 0 };
  /** The products that have to come before the list rests. */
  let least = perPage;

  const begin = () => {
    const now = new Date();
    place = { year: now.getFullYear(), month: now.getMonth(), x: 0 };
  };
  begin();

  async function next(): Promise<void> {
    const { phase } = list;
    if (phase.value === 'loading' || phase.value === 'complete') return;
    const asked = question;
    phase.value = 'loading';
    try {
      for (let found = 0; found < least; ) {
        const { year, month, x } = place;
        const start = new Date(year, month);
        if (start.getTime() <= before) return end();
        const range = { start_time: start.getTime(), end_time: new Date(year, month + 1).getTime() };
        const rows = await get_teamProduct(range, x, perPage);
        if (asked !== question) return;
        if (rows.length) add(start, range, x, rows);
        place = rows.length < perPage ? { year, month: month - 1, x: 0 } : { year, month, x: x + perPage };
        found += rows.length;
      }
      least = perPage;
      phase.value = 'ready';
    } catch (reason) {
      if (asked !== question) return;
      list.refusal.value = wordsOf(reason);
      phase.value = 'failed';
      if (!list.refusal.value || list.rows.value.length) unlessSilent(reason);
    }
  }

  function end(): void {
    if (list.isOld.value) list.rows.value = [];
    list.isOld.value = false;
    list.phase.value = 'complete';
  }

  function add(start: Date, range: Range, x: number, rows: TeamProduct[]): void {
    const there = list.isOld.value ? [] : list.rows.value;
    list.isOld.value = false;
    const last = there[there.length - 1];
    if (x && last) {
      list.rows.value = [...there.slice(0, -1), { ...last, rows: [...last.rows, ...rows] }];
      return;
    }
    const gifts = needed(() => giftsIn(range));
    gifts.ask();
    const month: TeamMonth = {
      first: [start.getFullYear(), start.getMonth() + 1, 1],
      title: get_datetime(range.start_time).date4,
      total: rows[0]?.productCount ?? 0,
      gifts,
      rows,
    };
    list.rows.value = [...there, month];
  }

  async function reload(): Promise<void> {
    question += 1;
    least = Math.max(perPage, countOf(list.rows.value));
    begin();
    list.isOld.value = list.rows.value.length > 0;
    list.phase.value = 'ready';
    if (list.box) await next();
  }

  const list: PagedRows<TeamMonth> = {
    rows: signal([]),
    phase: signal('ready'),
    refusal: signal(''),
    isOld: signal(false),
    next,
    reload,
    restart: reload,
    findNow: async () => list.rows.value,
  };
  return list;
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
