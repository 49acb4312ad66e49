import { areaList } from '@vant/area-data';
import type { Regions } from '../ui/forms/regions';

const { province_list: provinces, city_list: cities, county_list: districts } = areaList;

/**
 * The country's administrative divisions: the children of every code, `{ code: name }`. "86" holds the provinces, a
 * province its cities, a city its districts.
 */
export const regions: Regions = { 86: provinces, ...byParent(cities, 2), ...byParent(districts, 4) };

/** A code begins with the digits of what it lies in. */
function byParent(entries: Record<string, string>, digits: number): Regions {
  const parents: Regions = {};
  for (const [code, name] of Object.entries(entries)) {
    // Whoever chooses is offered one of his own in every city.
    if (name === '其它区') continue;
    const parent = code.slice(0, digits).padEnd(6, '0');
    parents[parent] = { ...parents[parent], [code]: name };
  }
  return parents;
}
