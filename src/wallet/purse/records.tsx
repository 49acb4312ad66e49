import { signal } from '@preact/signals';
import { $_GET, type Fields, get_datetime } from 'shell';
import type { Line } from '../../ui/balances/ledgers';
import { Movements } from '../../ui/balances/movements';
import { chooseOne } from '../../ui/forms/choose-one';
import { byPage, type PagedRows, pagedRows } from '../../ui/lists/paged-list';
import { remembered } from '../../ui/lists/place';
import { PullDown } from '../../ui/lists/pull-down';
import { TabPager } from '../../ui/lists/tab-pager';
import { TabStrip } from '../../ui/lists/tab-strip';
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

interface Filter {
  name: string;
  question?: Fields;
  /** Pledges and redemptions are listed apart, each with its own amount. */
  apart?: [path: string, amount: 'pledgeNumber' | 'redeemNumber'];
}

const filters: [Filter, ...Filter[]] = [
  { name: '全部' },
  { name: '转入', question: { types: '1,4' } },
  { name: '转出', question: { types: '2,3' } },
  { name: '质押', apart: ['phone/monoPledgeList/page', 'pledgeNumber'] },
  { name: '赎回', apart: ['phone/monoRedeemList/page', 'redeemNumber'] },
  { name: '分红到账', question: { type: 5 } },
  { name: '释放', question: { type: 6 } },
  { name: '期权分红', question: { type: 7 } },
];

const titles = ['', '转入', '转出', '转出', '转入', '分红到账', '释放', '期权分红'];

function hasFailed(result?: string | null): boolean {
  try {
    return Number(JSON.parse(result || '{}')?.code) === 502;
  } catch {
    return false;
  }
}

function read({ name, apart }: Filter, record: TokenRecord): Line {
  const { createTime, type, token, result } = record;
  const time = get_datetime(createTime).unixtime;
  if (apart) return { time, title: name, amount: `+${record[apart[1]] ?? 0}` };
  const isOut = [2, 3].includes(Number(type));
  return {
    time,
    title: titles[type] || '其他',
    note: hasFailed(result) ? '(失败)' : undefined,
    amount: (isOut ? '-' : '+') + calcNumber(token),
  };
}

const rowsOf = (filter: () => Filter): PagedRows<Line> =>
  pagedRows(
    async (from, perpage) => {
      const asked = filter();
      const path = asked.apart?.[0] ?? 'phone/monoRecode/page';
      const rows = await byPage<TokenRecord>(path, () => asked.question ?? {})(from, perpage);
      return rows?.map((record) => read(asked, record)) ?? [];
    },
    { count: 15 },
  );

const chosen = signal(0);
export const records = rowsOf(() => filters[chosen.value] ?? filters[0]);

export async function screenShow(): Promise<void> {
  const names = filters.map(({ name }) => name);
  const place = await chooseOne('筛选', names, chosen.value);
  if (place === undefined || place === chosen.value) return;
  chosen.value = place;
  records.restart();
}

const List = ({ of }: { of: PagedRows<Line> }) => (
  <PullDown refresh={of.reload}>
    <Movements of={of} empty="暂无记录" end="没有更多记录了" />
  </PullDown>
);

export const Records = () => (
  <div class="still-screen">
    <List of={records} />
  </div>
);

const sides = filters.slice(0, 3);
const lists = sides.map((filter) => rowsOf(() => filter));
const asked = Math.trunc(Number($_GET.tab));
const tab = remembered('detailsTab', asked in sides ? asked : 0);

/** What came in and what went out, side by side. */
export const PassDetails = () => (
  <div class="still-screen">
    <TabStrip names={sides.map(({ name }) => name)} current={tab} />
    <TabPager
      current={tab}
      count={lists.length}
      page={(place) => {
        const list = lists[place];
        return list && <List of={list} />;
      }}
    />
  </div>
);
