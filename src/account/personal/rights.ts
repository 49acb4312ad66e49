import type { Permission } from './records';

/** Whether the member's level allows a matter, by its code. What the mall doesn't list has no entry. */
export type Rights = ReadonlyMap<number, boolean>;

export const rightsOf = (list: readonly Permission[]): Rights =>
  new Map(list.map(({ dict_code, permission }) => [Number(dict_code), Number(permission) === 1]));

/** Codes that are no tool's and no tile's. */
export const matters = {
  coupons: 25,
  cloudStore: 40,
  goodsBalance: 42,
  dayRanking: 23,
  monthRanking: 24,
  pools: [19, 20, 21],
};
