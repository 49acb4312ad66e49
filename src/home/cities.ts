import type { ShopperPlace } from '../shell/values/region';
import { isHeading, isOfTowns, type Regions } from '../ui/forms/regions';

export interface Region {
  code: string;
  name: string;
}

/** Stands for the whole province in place of a city's code. */
export const wholeProvince = '-1';

const childrenOf = (regions: Regions, code: string): Region[] =>
  Object.entries(regions[code] ?? {}).map(([code, name]) => ({ code, name }));

export const provincesOf = (regions: Regions) => childrenOf(regions, '86');

/**
 * The cities that a shopper can choose in a province; a municipality is one itself. The mall knows towns that belong to
 * no city by the code of their heading.
 */
export function citiesOf(regions: Regions, province: string): Region[] {
  return childrenOf(regions, province).flatMap((city) => {
    if (isOfTowns(city.name)) return childrenOf(regions, city.code).map(({ name }) => ({ ...city, name }));
    return isHeading(city.name) || city.name === regions[86]?.[province] ? [] : city;
  });
}

/**
 * The codes of a city by its name. A municipality, and a place that the table does not know, stand for their whole
 * province. Undefined for a name that nobody knows.
 */
export function codesOf(regions: Regions, city: string, province = city): ShopperPlace | undefined {
  const provinces = provincesOf(regions);
  for (const { code: provinceCode } of provinces) {
    const found = citiesOf(regions, provinceCode).find(({ name }) => name === city);
    if (found) return { provinceCode, cityCode: found.code };
  }
  const whole = provinces.find(({ name }) => name === city || name === province);
  return whole && { provinceCode: whole.code, cityCode: wholeProvince };
}

/** A region as one says it: 杭州, 内蒙古. Stored names are whole, since codes are found by them. */
export const shortName = (name: string) =>
  name.length > 2 ? name.replace(/([省市]|特别行政区|(维吾尔|壮族|回族)?自治区)$/, '') : name;

/** 浙江全省, 新疆全区; a municipality is whole by itself. */
export const wholeName = (name: string) =>
  shortName(name) + (/省$/.test(name) ? '全省' : /自治区$/.test(name) ? '全区' : '');
