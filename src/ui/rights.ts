/** What a level allows in one matter. */
export interface Permission {
  dict_code: number;
  /** "1" allows it. For paying it is the list of the ways. */
  permission?: string | number | null;
  /** The place of its tool, the smallest first. */
  preorder?: string | number | null;
}

/** Whether the member's level allows a matter, by its code. What the mall doesn't list has no entry. */
export type Rights = ReadonlyMap<number, boolean>;

export const rightsOf = (list: readonly Permission[]): Rights =>
  new Map(list.map(({ dict_code, permission }) => [Number(dict_code), Number(permission) === 1]));

/** Codes that are no tool's and no tile's. */
export const matters = {
  paying: 3,
  coupons: 25,
  cloudStore: 40,
  goodsBalance: 42,
  dayRanking: 23,
  monthRanking: 24,
  pools: [19, 20, 21],
};

/** The codes of the ways in which the member's level lets him pay. */
export function permittedWays(list: readonly Permission[]): number[] {
  const paying = list.filter(({ dict_code }) => Number(dict_code) === matters.paying).pop();
  return String(paying?.permission ?? '')
    .split(',')
    .map((code) => Number.parseInt(code, 10));
}
