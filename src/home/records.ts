import type { Column } from '../catalogue/columns';

/** A column of goods. Those with `is_sy_column` 1 are the tabs of the home page, and `type` chooses the goods "for you". */
export interface HomeColumn extends Column {
  /** The feed below the modules: 0 none, 1 hot goods, 2 for you, 3 shops, 4 coupons, 5 activities nearby. */
  hot_foryou: number;
}
