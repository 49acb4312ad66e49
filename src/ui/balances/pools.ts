import { dcmAdd, dcmSub, inYuan } from '../../shell/values/money';

/** Of all that goes into the bonus pool: sales and expected sales, and what is taken off each. */
export type PoolSums = Record<'s_money' | 'st_money' | 'y_money' | 'yt_money', number>;

/** The bonus pool of the whole mall: what is in it, what is expected, and today's part. */
export type Pools = Record<'pool' | 'pool1' | 'allpool', string>;

export const actualPool = ({ s_money, st_money }: PoolSums) => dcmSub(s_money, st_money);

export function poolsOf(all: PoolSums, today: PoolSums): Pools {
  const expected = ({ y_money, yt_money }: PoolSums) => dcmSub(y_money, yt_money);
  return {
    pool: inYuan(actualPool(all)),
    pool1: inYuan(expected(all)),
    allpool: inYuan(dcmAdd(actualPool(today), expected(today))),
  };
}
