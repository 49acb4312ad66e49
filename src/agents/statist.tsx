import './statist.css';
import { askRecord, whole } from 'shell';
import { sumOf } from './sum';
import { getTimestamp } from './time-ranges';

/** How many orders an agent has earned by, and how much. */
interface Earned {
  count: number;
  profit: number;
}

/** An agent's figures of a day, of its month, and of all time. */
export type Statist = Record<'dateData' | 'monthData' | 'allData', Earned>;

const unknown: Earned = { count: Number.NaN, profit: Number.NaN };

/** `date` is a day such as 2027/1/8; today when there is none. */
export async function findStatist(user_id: number | string | undefined, date?: string): Promise<Statist> {
  const { startDay, endDay, startMonth, endMonth } = getTimestamp(date);
  const record = await askRecord<Statist>('phone/agent/order/find_agent_statist', {
    user_id,
    start_time: startDay,
    end_time: endDay,
    start_month: startMonth,
    end_month: endMonth,
  });
  return whole({ dateData: unknown, monthData: unknown, allData: unknown }, record);
}

export function totalOf(all: readonly Statist[]): Statist {
  const total = (part: keyof Statist) => ({
    count: sumOf(all.map((one) => one[part].count)),
    profit: sumOf(all.map((one) => one[part].profit)),
  });
  return { dateData: total('dateData'), monthData: total('monthData'), allData: total('allData') };
}

/** Three rows of figures: orders on the left, earnings on the right. Until they are known, none stand there. */
export const Figures = ({ of }: { of: Statist | null }) => (
  <div class="statist">
    <Row names={['当日订单：', '当日收益：']} of={of?.dateData} class="today" />
    <Row names={['当月订单：', '当月收益：']} of={of?.monthData} />
    <Row names={['总订单　：', '总收益　：']} of={of?.allData} />
  </div>
);

function Row({
  names: [orders, earnings],
  of = unknown,
  class: kind = '',
}: {
  names: [orders: string, earnings: string];
  of?: Earned;
  class?: string;
}) {
  const { count, profit } = of;
  return (
    <>
      <span class={kind}>
        {orders}
        <b class={count ? '' : 'none'}>{Number.isNaN(count) ? '--' : count}</b>
      </span>
      <span class={`${kind} earned`}>
        {earnings}
        <b class={profit ? '' : 'none'}>
          {Number.isNaN(profit) ? '--' : `${profit < 0 ? '' : '+'}${profit}`}
        </b>
      </span>
    </>
  );
}
