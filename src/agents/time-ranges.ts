import { daysAfter } from '../shell/values/dates';
import { getTimestamp as monthRange } from '../wallet/months';

/** When a day and its month begin, and their last seconds, in ms. */
export interface TimeRanges {
  startDay: number;
  endDay: number;
  startMonth: number;
  endMonth: number;
}

/** The ranges of a day, such as 2027/1/8, on the phone's clock; of today when there is none. */
export function getTimestamp(date?: string): TimeRanges {
  const day = date ? new Date(date) : new Date();
  const startDay = day.setHours(0, 0, 0, 0);
  const month = monthRange({ year: day.getFullYear(), month: day.getMonth() + 1 });
  return {
    startDay,
    endDay: daysAfter(startDay, 1) - 1000,
    startMonth: month.start_time,
    endMonth: month.end_time,
  };
}
