/** A month, from 1 to 12. */
export interface Month {
  year: number;
  month: number;
}

/** Every month since another one, the latest first, by their years. */
export function monthsSince(first: Month, now: Date): { year: number; months: Month[] }[] {
  const [thisYear, thisMonth] = [now.getFullYear(), now.getMonth() + 1];
  return Array.from({ length: thisYear - first.year + 1 }, (_, place) => {
    const year = thisYear - place;
    const last = year === thisYear ? thisMonth : 12;
    const least = year === first.year ? first.month : 1;
    const months = Array.from({ length: last - least + 1 }, (_, back) => ({ year, month: last - back }));
    return { year, months };
  });
}

/** When it begins, and its last second, on the phone's clock. */
export const getTimestamp = ({ year, month }: Month) => ({
  start_time: new Date(year, month - 1).getTime(),
  end_time: new Date(year, month).getTime() - 1000,
});

/** The last months, this one first. */
export const lastMonths = (count: number, now: Date): Month[] =>
  Array.from({ length: count }, (_, back) => {
    const first = new Date(now.getFullYear(), now.getMonth() - back);
    return { year: first.getFullYear(), month: first.getMonth() + 1 };
  });
