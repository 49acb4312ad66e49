import { signal } from '@preact/signals';
import { $_GET, type Fields, get_datetime } from 'shell';
import type { Line } from '../../ui/balances/ledgers';
import { linesOf, Movements } from '../../ui/balances/movements';
import { chooseOne } from '../../ui/forms/choose-one';
import { byPage, type Load, type PagedRows, pagedRows } from '../../ui/lists/paged-list';
import { Tabs } from '../../ui/lists/tabs';
import { remembered } from '../../ui/remembered';
import { calcNumber } from './rules';

/** A movement of tokens as the mall sends it. Pledges and redemptions have an amount of their own, in tokens. */
interface TokenRecord {
  createTime: number | string;
  type: number;
  /** In units. */
  token: number | string;
  /** JSON text of the chain's answer, if there is one. */
  result?: string | null;
  pledgeNumber?: number;
  redeemNumber?: number;
}

const titles = ['', '转入', '转出', '转出', '转入', '分红到账', '释放', '期权分红'];

function hasFailed(result?: string | null): boolean {
  try {
    return Number(JSON.parse(result || '{}')?.code) === 502;
  } catch {
    return false;
  }
}

function read({ createTime, type, token, result }: TokenRecord): Line {
  const isOut = [2, 3].includes(Number(type));
  return {
    time: get_datetime(createTime).unixtime,
    title: titles[type] || '其他',
    note: hasFailed(result) ? '(失败)' : undefined,
    amount: (isOut ? '-' : '+') + calcNumber(token),
  };
}

/** Movements of one kind, or of all of them. */
export interface Filter {
  name: string;
  load: Load<Line>;
}

const filter = (name: string, question: Fields = {}): Filter => ({
  name,
  load: linesOf(
    byPage<TokenRecord>('phone/monoRecode/page', () => question),
    read,
  ),
});

/** Pledges and redemptions are listed apart, each with its own amount in tokens. */
const apart = (name: string, path: string, amount: 'pledgeNumber' | 'redeemNumber'): Filter => ({
  name,
  load: linesOf(byPage<TokenRecord>(path), (record) => ({
    time: get_datetime(record.createTime).unixtime,
    title: name,
    amount: `+${record[amount] ?? 0}`,
  })),
});

const sides: [Filter, ...Filter[]] = [
  filter('全部'),
  filter('转入', { types: '1,4' }),
  filter('转出', { types: '2,3' }),
];

export interface FilteredRows {
  rows: PagedRows<Line>;
  /** Lets the member choose one of the filters. */
  screenShow: () => Promise<void>;
}

export function filteredRows(filters: [Filter, ...Filter[]]): FilteredRows {
  const chosen = signal(0);
  const load: Load<Line> = (from, count) => (filters[chosen.value] ?? filters[0]).load(from, count);
  const rows = pagedRows(load, { count: 15 });
  const names = filters.map(({ name }) => name);
  return {
    rows,
    async screenShow() {
      const place = await chooseOne('筛选', names, chosen.value);
      if (place === undefined || place === chosen.value) return;
      chosen.value = place;
      rows.restart();
    },
  };
}

export const movements = filteredRows([
  ...sides,
  apart('质押', 'phone/monoPledgeList/page', 'pledgeNumber'),
  apart('赎回', 'phone/monoRedeemList/page', 'redeemNumber'),
  filter('分红到账', { type: 5 }),
  filter('释放', { type: 6 }),
  filter('期权分红', { type: 7 }),
]);

const List = ({ of }: { of: PagedRows<Line> }) => <Movements of={of} empty="暂无记录" end="没有更多记录了" />;

export const Records = ({ of: { rows } }: { of: FilteredRows }) => (
  <div class="still-screen">
    <List of={rows} />
  </div>
);

const lists = sides.map(({ load }) => pagedRows(load));
const asked = Math.trunc(Number($_GET.tab));
const tab = remembered('detailsTab', asked in sides ? asked : 0);

/** What came in and what went out, side by side. */
export const PassDetails = () => (
  <div class="still-screen">
    <Tabs
      names={sides.map(({ name }) => name)}
      current={tab}
      page={(place) => lists[place] && <List of={lists[place]} />}
    />
  </div>
);
