import { matters, type Permission, rightsOf } from '../../src/ui/rights';
import type { Member } from './members';
import { permittedWays } from './ways';

/** From which level on a member may do what, by its code, in the order in which his tools stand. */
const fromLevel: [code: number, star: number][] = [
  [8, 1],
  [9, 2],
  [5, 2],
  [1, 3],
  [2, 3],
  [6, 3],
  [41, 3],
  [39, 4],
  [29, 3],
  [10, 2],
  [30, 5],
  [31, 1],
  [33, 5],
  [4, 4],
  [38, 5],
  [37, 4],
  [35, 2],
  [13, 1],
  [11, 1],
  [7, 1],
  [12, 1],
  // Balances, pools, rankings and whole parts of the centre.
  [14, 2],
  [15, 2],
  [16, 1],
  [17, 3],
  [18, 3],
  [19, 4],
  [20, 5],
  [21, 5],
  [22, 5],
  [28, 3],
  [32, 2],
  [34, 5],
  [23, 4],
  [24, 2],
  [25, 1],
  [40, 4],
  [42, 5],
];

export const permissionsOf = (star: number): Permission[] => [
  { dict_code: matters.paying, permission: permittedWays(star).join(',') },
  ...fromLevel.map(([dict_code, from], place) => ({
    dict_code,
    permission: star >= from ? '1' : '0',
    preorder: place + 1,
  })),
];

/** Whether a member's level lets him keep goods in a cloud store, and look after his customers there. */
export const hasCloudStore = ({ star }: Member): boolean =>
  rightsOf(permissionsOf(star)).get(matters.cloudStore) === true;
