import { metresBetween } from '../platform/geocode';
import type { MapPlace } from '../platform/map';

/** A store that may hand goods over. */
export interface PickupStore {
  id: number;
  agentName: string;
  agentAdmin: string;
  agentPhone: string;
  province: string;
  city: string;
  region: string;
  agentDetailedAddress: string;
  /** Longitude and latitude, and how far it delivers, in metres. */
  anglex: number;
  angley: number;
  angleOther: number;
  /** The merchant that it is in the mall, and the member who owns it. */
  merchantIds: string;
  userId: number;
}

/** The same as the search for stores around an address names it. */
export type FoundStore = Omit<PickupStore, 'province' | 'city' | 'region'> & {
  agentProvince: string;
  agentCity: string;
  agentRegion: string;
  /** 1: it has all the goods there. */
  isProduct: number;
};

/** Those of the found stores that have the goods. */
export const holdingStores = (found: readonly FoundStore[]): PickupStore[] =>
  found
    .filter(({ isProduct }) => Number(isProduct) === 1)
    .map(({ agentProvince: province, agentCity: city, agentRegion: region, ...store }) => ({
      ...store,
      province,
      city,
      region,
    }));

/** Where a store is. Its own address may begin with the names of the region, which stand there once. */
export function storeAddress({
  province,
  city,
  region,
  agentDetailedAddress,
}: Pick<PickupStore, 'province' | 'city' | 'region' | 'agentDetailedAddress'>): string {
  const names = [province, city, region].map((name) => name ?? '');
  const rest = names.reduce((text, name) => text.replace(name, () => ''), agentDetailedAddress ?? '');
  return names.join('') + rest;
}

/** The nearest of the stores that deliver as far as this place; of two as near, the first. */
export function deliveringStore(
  stores: readonly PickupStore[],
  place: MapPlace | null,
): PickupStore | undefined {
  if (!place) return undefined;
  let nearest: PickupStore | undefined;
  let least = Number.POSITIVE_INFINITY;
  for (const store of stores) {
    const point = { lng: Number(store.anglex), lat: Number(store.angley) };
    const distance = Number(metresBetween(place, point).toFixed(2));
    if (distance > Number(store.angleOther) || distance >= least) continue;
    nearest = store;
    least = distance;
  }
  return nearest;
}
