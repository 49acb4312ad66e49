import type { PoolSums } from '../../src/ui/balances/pools';
import { partOf } from '../mall';
import { cents } from './orders';

/** Something that went into the mall's bonus pool or out of it. */
export interface PoolRecord {
  create_time: number;
  /** 1 paid in, 2 expected to be, 3 taken back, 4 expected to be, 5 paid out as a dividend. */
  pool_ratio_type: number;
  /** 1: it came in. */
  zf_type: number;
  money: number;
}

/** What happens in a month: the kind of record, its day and hour, and the money in the first month. */
const usualMonth: [type: number, day: number, hour: number, money: number][] = [
  [2, 1, 9, 620],
  [1, 3, 11, 1280.5],
  [2, 6, 15, 480],
  [1, 9, 16, 960.25],
  [4, 12, 10, 60],
  [3, 14, 14, 120.75],
  [1, 18, 9, 1540],
  [2, 21, 13, 360],
  [5, 25, 8, 800],
  [1, 27, 17, 760.4],
];

/** All of them, the latest first. The pool was opened in November 2018, and grows with the mall. */
export const poolRecords = partOf((): PoolRecord[] => {
  const now = new Date();
  const records: PoolRecord[] = [];
  const note = (create_time: number, pool_ratio_type: number, money: number) => {
    const zf_type = pool_ratio_type < 3 ? 1 : 2;
    if (create_time <= now.getTime())
      records.push({ create_time, pool_ratio_type, zf_type, money: cents(money) });
  };
  const months = (now.getFullYear() - 2018) * 12 + now.getMonth() - 10;
  for (let month = 0; month <= months; month += 1) {
    for (const [type, day, hour, money] of usualMonth)
      note(new Date(2018, 10 + month, day, hour, day * 2).getTime(), type, money * (1 + month * 0.02));
  }
  const midnight = new Date().setHours(0, 0, 0, 0);
  note(midnight, 1, 1860.5);
  note(midnight, 2, 980);
  return records.sort((a, b) => b.create_time - a.create_time);
});

export function sumsOf(records: PoolRecord[]): PoolSums {
  const sum = (...types: number[]) =>
    cents(
      records
        .filter(({ pool_ratio_type }) => types.includes(pool_ratio_type))
        .reduce((total, { money }) => total + money, 0),
    );
  return { s_money: sum(1), st_money: sum(3, 5), y_money: sum(2), yt_money: sum(4) };
}
