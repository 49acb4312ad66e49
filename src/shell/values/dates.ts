import { accDiv, dcmSub } from './money';

/** An instant in the forms that screens show. All but `year` and `unixtime` have two digits to a part. */
export interface DateForms {
  year: number;
  month: string;
  day: string;
  hour: string;
  minute: string;
  second: string;
  /** 2015-02-05 */
  date1: string;
  /** 2015年02月05日 */
  date2: string;
  /** 2015-02 */
  date3: string;
  /** 2015年02月 */
  date4: string;
  /** 2015-02-05 08:30:00 */
  date6: string;
  /** 2015-02-05 08:30 */
  date7: string;
  /** 08:30 */
  date8: string;
  /** Milliseconds since 1970. */
  unixtime: number;
  /** How many days ago it was, with fractions. Only for an instant that the caller gave. */
  diffday1?: number;
}

/**
 * The forms of an instant on the phone's clock: milliseconds, or a text such as "2019/10/01 00:00:00"; now when there
 * is none. `hr` stands between year, month and day; with "0" the forms that have a time begin with the Chinese date.
 * An instant that cannot be read has empty forms.
 */
export function get_datetime(timestamp?: number | string | null, hr?: string): DateForms {
  const given = isNumber.test(String(timestamp)) ? Number(timestamp) : timestamp;
  const instant = given ? new Date(given) : new Date();
  const unixtime = instant.getTime();
  if (Number.isNaN(unixtime)) return unreadable;

  const separator = hr || '-';
  const year = instant.getFullYear();
  const month = two(instant.getMonth() + 1);
  const day = two(instant.getDate());
  const hour = two(instant.getHours());
  const minute = two(instant.getMinutes());
  const second = two(instant.getSeconds());

  const date1 = [year, month, day].join(separator);
  const date2 = `${year}年${month}月${day}日`;
  const date = separator === '0' ? date2 : date1;
  const date8 = `${hour}:${minute}`;
  return {
    year,
    month,
    day,
    hour,
    minute,
    second,
    date1,
    date2,
    date3: year + separator + month,
    date4: `${year}年${month}月`,
    date6: `${date} ${date8}:${second}`,
    date7: `${date} ${date8}`,
    date8,
    unixtime,
    ...(given && { diffday1: accDiv(dcmSub(Date.now(), unixtime), 86_400_000) }),
  };
}

/** The same time of day some days later. Where clocks change in between, these days are not all of 24 hours. */
export const daysAfter = (instant: number, days: number): number => {
  const date = new Date(instant);
  return date.setDate(date.getDate() + days);
};

/** Milliseconds may come as a text. Fewer digits are a year. */
const isNumber = /^(0|\d{9,})$/;

function two(part: number): string {
  return String(part).padStart(2, '0');
}

const unreadable: DateForms = {
  year: Number.NaN,
  month: '',
  day: '',
  hour: '',
  minute: '',
  second: '',
  date1: '',
  date2: '',
  date3: '',
  date4: '',
  date6: '',
  date7: '',
  date8: '',
  unixtime: Number.NaN,
};
