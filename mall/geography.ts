/*
 * Stands in for a map with one table of districts, read in both directions. placeAt goes from a
 * point to the nearest district, and pointOfAddress from the text of an address to a district's
 * point. Distances come from the app's own function, rounded to whole metres.
 */
import { metresBetween as distance } from '../src/platform/geocode';

export interface Point {
  lng: number;
  lat: number;
}

/** The inner districts of some cities: enough to tell a phone roughly where it is. */
const districts: [province: string, city: string, district: string, lng: number, lat: number][] = [
  ['浙江省', '杭州市', '上城区', 120.1697, 30.2425],
  ['浙江省', '杭州市', '西湖区', 120.1302, 30.2594],
  ['浙江省', '杭州市', '拱墅区', 120.1419, 30.3195],
  ['浙江省', '杭州市', '滨江区', 120.2119, 30.2084],
  ['浙江省', '杭州市', '余杭区', 119.9783, 30.2738],
  ['浙江省', '宁波市', '海曙区', 121.5509, 29.8599],
  ['上海市', '上海市', '黄浦区', 121.4846, 31.2315],
  ['上海市', '上海市', '浦东新区', 121.5447, 31.2215],
  ['江苏省', '南京市', '玄武区', 118.7979, 32.0486],
  ['江苏省', '苏州市', '姑苏区', 120.6173, 31.3364],
  ['北京市', '北京市', '东城区', 116.4164, 39.9284],
  ['北京市', '北京市', '海淀区', 116.2982, 39.9593],
  ['天津市', '天津市', '和平区', 117.2147, 39.1169],
  ['重庆市', '重庆市', '渝中区', 106.5685, 29.5527],
  ['广东省', '广州市', '越秀区', 113.2668, 23.1286],
  ['广东省', '深圳市', '南山区', 113.9304, 22.5332],
  ['福建省', '厦门市', '思明区', 118.0824, 24.4454],
  ['湖北省', '武汉市', '江汉区', 114.2707, 30.6014],
  ['湖北省', '仙桃市', '', 113.4543, 30.3627],
  ['湖南省', '长沙市', '岳麓区', 112.9313, 28.2352],
  ['四川省', '成都市', '锦江区', 104.0833, 30.6573],
  ['陕西省', '西安市', '碑林区', 108.9402, 34.2565],
  ['山东省', '青岛市', '市南区', 120.4123, 36.0757],
  ['辽宁省', '沈阳市', '和平区', 123.4204, 41.7897],
];

export function placeAt(point: Point) {
  // Keeps the caller's own coordinates and takes only the names from the table, however far away
  // the nearest district is.
  const places = districts.map(([province, city, district, lng, lat]) => ({
    place: { ...point, province, city, district },
    metres: metresBetween(point, { lng, lat }),
  }));
  return places.toSorted((a, b) => a.metres - b.metres)[0]?.place;
}

export const metresBetween = (a: Point, b: Point): number => Math.round(distance(a, b));

/** Where an address lies, as far as this mall's map knows: in the middle of its district. */
export function pointOfAddress(address: string): Point | undefined {
  // The city has to match first, as 和平区 is in both 天津市 and 沈阳市. An address with the city alone
  // gets its first row: 杭州市 gives 上城区.
  const named = districts.filter(([, city]) => address.includes(city));
  const [, , , lng = 0, lat = 0] =
    named.find(([, , district]) => address.includes(district)) ?? named[0] ?? [];
  // No row has a longitude of 0, so 0 means that no city was found.
  return lng ? { lng, lat } : undefined;
}
