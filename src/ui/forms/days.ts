/** Year, month (from 1) and day. */
export type Day = [year: number, month: number, day: number];

/** Reads 2015-02-05. */
export function readDay(text: string): Day {
  const [year = 0, month = 1, day = 1] = text.split('-').map(Number);
  return [year, month, day];
}

export const writeDay = (day: Day) => day.map((part) => String(part).padStart(2, '0')).join('-');

export const daysIn = (year: number, month: number) => new Date(year, month, 0).getDate();

/** The day itself, or the nearest one that there is: no 31 April, and nothing outside of the range. */
export function within([year, month, day]: Day, { from, to }: { from: Day; to: Day }): Day {
  const real: Day = [year, month, Math.min(day, daysIn(year, month))];
  if (writeDay(real) < writeDay(from)) return from;
  return writeDay(real) > writeDay(to) ? to : real;
}
