import { mapService, noAnswer } from 'shell';
import { pointOf } from '../../platform/geocode';
import type { MapPlace } from '../../platform/map';

/** A shop's address: the names of its region, and all of it. */
export interface ShopAddress {
  province: string;
  city: string;
  region: string;
  text: string;
}

/**
 * Finds where the shop lies. Each address is asked about once, and again when no answer has come; one that the map
 * doesn't know has no point.
 */
export function shopPlace() {
  let known: { text: string; point: Promise<MapPlace | null> } | undefined;
  return {
    /** The mall has this point for an address from earlier. */
    keep(text: string, point: MapPlace | null) {
      known = { text, point: Promise.resolve(point) };
    },
    knows: ({ text }: ShopAddress) => known?.text === text,
    find({ province, text }: ShopAddress): Promise<MapPlace | null> {
      if (known?.text === text) return known.point;
      const point = pointOf(mapService, { address: text, city: province }).catch(() => {
        if (known?.text === text) known = undefined;
        throw noAnswer();
      });
      known = { text, point };
      return point;
    },
  };
}
