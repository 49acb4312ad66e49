import { $_GET, accMul, get_datetime, Nothing, phoneUser, ready, roundFixed, set_header, show } from 'shell';
import { ListBox } from '../ui/lists/list-box';
import { byPage, pagedRows } from '../ui/lists/paged-list';
import { TabPager } from '../ui/lists/tab-pager';
import { TabStrip } from '../ui/lists/tab-strip';
import { remembered } from '../ui/remembered';

interface Exchange {
  createTime: number;
  /** The contribution that was moved, below 0 when it went. */
  number: number;
  /** What one contribution was worth then. */
  contribute?: number | null;
  /** The sum that was given for it, of cash or options. */
  givenNumber?: number | null;
  /** With whom a gift was exchanged. */
  sourceUserAccount: string;
}

interface Tab {
  name: string;
  type: number;
  heads: [string, string, string];
}

const pages: [title: string, ...tabs: Tab[]][] = [
  [
    '贡献度明细',
    { name: '兑换期权', type: 22, heads: ['兑换日期', '贡献度', '期权值'] },
    { name: '兑换金额', type: 12, heads: ['兑换日期', '贡献度', '金额值'] },
    { name: '转赠', type: 31, heads: ['转赠日期', '会员账号', '数值'] },
  ],
  ['余额兑换明细', { name: '兑换贡献度', type: 11, heads: ['兑换日期', '金额值', '贡献度'] }],
  ['期权兑换明细', { name: '兑换贡献度', type: 21, heads: ['兑换日期', '期权值', '贡献度'] }],
];
const [title, ...tabs] = pages[Number($_GET.key)] ?? (pages[0] as (typeof pages)[number]);
const lists = tabs.map(({ type }) =>
  pagedRows(
    byPage<Exchange>('phone/rebate/find_rebate_contribute', () => ({ type })),
    { count: 20 },
  ),
);
const tab = remembered('tab', 0);

ready(() => {
  set_header('exchange_details', title);
  if (phoneUser.value) show(<Details />);
});

const Details = () => (
  <div class="still-screen">
    {tabs.length > 1 && <TabStrip names={tabs.map(({ name }) => name)} current={tab} />}
    <TabPager current={tab} count={tabs.length} page={RecordsOfTab} />
  </div>
);

function RecordsOfTab(place: number) {
  const [list, tab] = [lists[place], tabs[place]];
  if (!list || !tab) return null;
  return (
    <ListBox
      of={list}
      class="exchanges"
      empty={
        <Nothing picture="receipt" lead={null}>
          暂无兑换记录哦~
        </Nothing>
      }
      end="已经显示全部明细了"
      row={(record, place) => (
        <li key={place}>
          <Cells of={[get_datetime(record.createTime, '.').date7, ...valuesOf(tab.type, record)]} />
        </li>
      )}
    >
      {list.rows.value.length > 0 && <Cells of={tab.heads} />}
    </ListBox>
  );
}

const Cells = ({ of: [first, second, third] }: { of: string[] }) => (
  <p class="exchange">
    <span>{first}</span>
    <span>{second}</span>
    <span>{third}</span>
  </p>
);

/** What was given up, and what it brought; of a gift, to whom or from whom it went. */
function valuesOf(type: number, { number, contribute, givenNumber, sourceUserAccount }: Exchange): string[] {
  if (type === 31) return [sourceUserAccount, String(number)];
  const worth = contribute ? roundFixed(Math.abs(accMul(number, contribute)), 2) : '--';
  const isGiven = type === 12 || type === 22;
  if (isGiven) return [String(number), String(worth)];
  // A ratio is rounded, so that what was given can't be reckoned from what it brought.
  const given = givenNumber || worth;
  return [given === '--' ? given : `-${given}`, String(Math.abs(number))];
}
