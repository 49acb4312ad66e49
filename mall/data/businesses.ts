import { type Mall, partOf } from '../mall';

/** A business of the merchant alliance, where members pay over the counter. */
export interface Business {
  id: number;
  /** The member whose it is. */
  userId: number;
  alliancesName: string;
  logo: string;
}

const rows: [name: string, icon: string, owner: number][] = [
  ['巷口面馆', 'steaming-bowl', 4],
  ['青禾理发', 'barber-pole', 5],
];

export const businesses = partOf(
  ({ files }: Mall) =>
    new Map(
      rows.map(([alliancesName, icon, userId], place): [number, Business] => {
        const id = place + 1;
        return [id, { id, userId, alliancesName, logo: `${files}/logos/${icon}.svg` }];
      }),
    ),
);
