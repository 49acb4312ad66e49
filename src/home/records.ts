import type { ShareTexts } from '../shell/server/records';

/** A column of goods. Those with `is_sy_column` 1 are the tabs of the home page. */
export interface HomeColumn extends ShareTexts {
  id: number;
  column_fid: number;
  column_name: string;
  is_sy_column: number;
  /** Chooses the goods "for you". */
  type: number;
  /** 2: the feed shows its goods one a row. */
  display: number;
  /** The feed below the modules: 0 none, 1 hot goods, 2 for you, 3 shops, 4 coupons, 5 activities nearby. */
  hot_foryou: number;
}
