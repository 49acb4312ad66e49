/** The region table: the children of every code, `{ code: name }`. "86" holds the provinces. */
export type Regions = Record<string, Record<string, string> | undefined>;

/** A place down to its district, as addresses hold it. A level without a code is not chosen yet. */
export interface Region {
  province: string;
  city: string;
  region: string;
  province_code: string;
  city_code: string;
  region_code: string;
}

export const nowhere: Region = {
  province: '',
  city: '',
  region: '',
  province_code: '',
  city_code: '',
  region_code: '',
};

export interface Entry {
  code: string;
  name: string;
}

export const levels = ['province', 'city', 'region'] as const;
export type Level = (typeof levels)[number];

/** What can be chosen on a level. Every city has a district for what the table does not name. */
export function entriesOf(table: Regions, level: Level, { province_code, city_code }: Region): Entry[] {
  const parent = { province: '86', city: province_code, region: city_code }[level];
  const entries = Object.entries(table[parent] ?? {}).map(([code, name]) => ({ code, name }));
  return level === 'region' ? [...entries, { code: `${city_code}99`, name: '其他区' }] : entries;
}

/** The names under which the table knows a place. */
export function namesOf(table: Regions, { province_code, city_code, region_code }: Codes): Names {
  const province = table['86']?.[province_code] ?? '';
  const city = table[province_code]?.[city_code] ?? '';
  return { province, city, region: table[city_code]?.[region_code] ?? '' };
}
type Codes = Pick<Region, 'province_code' | 'city_code' | 'region_code'>;
type Names = Pick<Region, 'province' | 'city' | 'region'>;

/** Chooses an entry of a level. What was chosen below a province or city goes with the old one. */
export function withChosen(region: Region, level: Level, { code, name }: Entry): Region {
  if (level === 'province') return { ...nowhere, province: name, province_code: code };
  if (level === 'region') return { ...region, region: name, region_code: code };
  const { province, province_code } = region;
  return { ...nowhere, province, province_code, city: cityName(name, province), city_code: code };
}

/** Towns that belong to no city, such as 仙桃市, stand together under this heading in the place of a city. */
export const isOfTowns = (city: string) => /直辖县(级行政区划)?$/.test(city);

/**
 * Where districts belong to no city, the table has headings for them, or had some when an address was written. A
 * parcel's address names the province instead.
 */
export const isHeading = (city: string) => /^(市辖区|县)$/.test(city) || isOfTowns(city);
export const cityName = (city: string, province: string) => (isHeading(city) ? province : city);

export const isWhole = ({ province_code, city_code, region_code }: Region) =>
  Boolean(province_code && city_code && region_code);

/** 浙江省 杭州市 西湖区; for a town or a district without a city 湖北省 仙桃市, 北京市 海淀区. */
export const regionText = ({ province, city, region }: Pick<Region, Level>) =>
  [...new Set([province, cityName(city, province), region])].filter(Boolean).join(' ');

/** The region that a map service names, as far as the table knows its names. */
export function regionNamed(table: Regions, province: string, city: string, district: string): Region {
  const find = (level: Level, region: Region, fits: (entry: Entry) => boolean) => {
    const entry = entriesOf(table, level, region).find(fits);
    return entry && withChosen(region, level, entry);
  };
  const inProvince = find('province', nowhere, ({ name }) => name === province);
  if (!inProvince) return nowhere;

  // A town is the city, the district or both to a map service.
  const isThere = ({ name }: { name: string }) => name === district || name === city;
  const holdsIt = ({ code }: Entry) =>
    entriesOf(table, 'region', { ...inProvince, city_code: code }).some(isThere);
  const isNamed = ({ name }: Entry) => name === city;
  const inCity =
    find(
      'city',
      inProvince,
      (entry) => (isNamed(entry) || isHeading(entry.name) || city === province) && holdsIt(entry),
    ) ?? find('city', inProvince, isNamed);
  return inCity ? (find('region', inCity, isThere) ?? inCity) : inProvince;
}
