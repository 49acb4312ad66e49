import { get_datetime } from '../shell/values/dates';
import type { Day } from '../ui/forms/days';
import { type Month, monthsSince } from '../wallet/months';
import { getTimestamp } from './time-ranges';

/** A month or a day, with its first and its last second in ms. */
export interface Period {
  /** 2027.01, or 2027.01.08. */
  label: string;
  startTime: number;
  endTime: number;
}

/** From then on the mall knows what agents have earned. */
const first: Month = { year: 2019, month: 6 };

/** The months until the present one, which comes first. */
export const monthsUntil = (today: Day): Period[] =>
  monthsSince(first, new Date(today.join('/')))
    .flatMap(({ months }) => months)
    .map(({ year, month }) => {
      const { startMonth, endMonth } = getTimestamp(`${year}/${month}/1`);
      return { label: get_datetime(startMonth, '.').date3, startTime: startMonth, endTime: endMonth };
    });

/** The days of a month such as 2027.1, the last one first; of the present month those that have begun. */
export function daysOf(date: string, today: Day): Period[] {
  const [year = 0, month = 0] = date.split('.').map(Number);
  const isPresent = year === today[0] && month === today[1];
  const count = isPresent ? today[2] : new Date(year, month, 0).getDate();
  return Array.from({ length: count || 0 }, (_, place) => {
    const { startDay, endDay } = getTimestamp(`${year}/${month}/${count - place}`);
    return { label: get_datetime(startDay, '.').date1, startTime: startDay, endTime: endDay };
  });
}

/** A month as the page about its days is asked for. */
export const mGetDate = (time: number) => `${new Date(time).getFullYear()}.${new Date(time).getMonth() + 1}`;
