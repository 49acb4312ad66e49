import type { Day } from '../../ui/forms/days';

/** The days that a month's page shows: whole weeks from a Monday on, at least five of them. */
export function daysShown(year: number, month: number): Day[] {
  const leading = (new Date(year, month - 1).getDay() + 6) % 7;
  const length = new Date(year, month, 0).getDate();
  const cells = leading + length > 35 ? 42 : 35;
  return Array.from({ length: cells }, (_, cell) => {
    const day = new Date(year, month - 1, cell - leading + 1);
    return [day.getFullYear(), day.getMonth() + 1, day.getDate()];
  });
}

const calendar = new Intl.DateTimeFormat('zh-CN-u-ca-chinese-nu-latn', { day: 'numeric' });
const read = (date: Date) => Number.parseInt(calendar.format(date), 10);

/**
 * Two months begin with a new moon within minutes of midnight, and browsers put it on the wrong side: for 30 days from
 * then on they are a day off. One that gives another number for the first of these days knows better by now.
 */
const disputed: [from: Date, wrong: number, by: 1 | -1][] = [
  [new Date(2027, 1, 6), 30, 1],
  [new Date(2030, 1, 2), 1, -1],
];

function lunarDay(date: Date): number {
  const number = read(date);
  const found = disputed.find(([from, wrong]) => {
    const since = Math.round((date.getTime() - from.getTime()) / 86_400_000);
    return since >= 0 && since < 30 && read(from) === wrong;
  });
  return found ? ((number + found[2] + 29) % 30) + 1 : number;
}

const tens = ['初', '十', '廿', '三'];
const units = ['十', '一', '二', '三', '四', '五', '六', '七', '八', '九'];

/** The name of a day in the lunar calendar, such as 初一. */
export function getLunarDayName([year, month, day]: Day): string {
  const number = lunarDay(new Date(year, month - 1, day));
  if (!number) return '';
  if (number === 20) return '二十';
  return (tens[number === 10 ? 0 : Math.floor(number / 10)] ?? '') + (units[number % 10] ?? '');
}
