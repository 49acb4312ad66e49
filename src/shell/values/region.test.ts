/*
 * Checks to which places a regional restriction lets a product be sold, first one product at a
 * time through `isSoldIn`, then a whole list through `filter_data`. Both tests share the fixtures
 * below; the second also sets up a small `localStorage` backed by a map, from which the shopper's
 * codes come.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { filter_data, isSoldIn, type RegionRestricted, type ShopperPlace } from './region';

const hangzhou = { provinceCode: '330000', cityCode: '330100' };
const wholeZhejiang = { provinceCode: '330000', cityCode: '-1' };
const beijing = { provinceCode: '110000', cityCode: '110100' };
const nowhere = { provinceCode: null, cityCode: null };

/**
 * The fixtures after this one spread it and so keep its provinces: `otherCity` still names 330000,
 * and only its cities lack 330100.
 */
const byProvince = { is_address: 1, restriction_type: 1, province_code: '440000,330000' };
const byCity = { ...byProvince, restriction_type: 2, city_code: '440100,330100' };
const byDistrict = { ...byCity, restriction_type: 3 };
const otherCity = { ...byCity, city_code: '440100,330200' };

test('where a product is sold', () => {
  // Splitting an empty list of codes gives one empty code, which would match a shopper's empty
  // code; `names` therefore refuses empty values before it compares.
  const cases: [name: string, product: RegionRestricted, place: ShopperPlace, sold: boolean][] = [
    ['everywhere', { is_address: 0 }, nowhere, true],
    ['everywhere, as text', { is_address: '0' }, nowhere, true],
    ['restricted, place unknown', byProvince, nowhere, false],
    [
      'restricted, place emptied',
      { ...byProvince, province_code: '' },
      { provinceCode: '', cityCode: '' },
      false,
    ],
    ['its province', byProvince, hangzhou, true],
    ['another province', byProvince, beijing, false],
    ['its city', byCity, hangzhou, true],
    ['another city of its province', otherCity, hangzhou, false],
    ['the whole province', otherCity, wholeZhejiang, true],
    ['a district counts as its city', byDistrict, hangzhou, true],
    ['its city, as text', { ...byCity, restriction_type: '2' }, hangzhou, true],
    ['a district in another city', { ...otherCity, restriction_type: 3 }, hangzhou, false],
    ['unknown restriction', { ...byCity, restriction_type: 4 }, hangzhou, false],
    ['no word on restrictions', { province_code: '330000' }, hangzhou, false],
    ['no provinces named', { is_address: 1, restriction_type: 1 }, hangzhou, false],
    ['no cities named', { ...byCity, city_code: null }, hangzhou, false],
    ['no cities named, whole province', { ...byCity, city_code: null }, wholeZhejiang, true],
  ];
  for (const [name, product, place, sold] of cases) assert.equal(isSoldIn(product, place), sold, name);
});

test('a list is filtered by the place that the phone keeps now', () => {
  const stored = new Map<string, string>();
  // The module is loaded by now, so the codes have to be looked up at the time of each call. A key
  // that was not set gives null, as in a browser.
  Object.defineProperty(globalThis, 'localStorage', {
    configurable: true,
    value: { getItem: (key: string) => stored.get(key) ?? null },
  });
  const list = [
    { id: 1, ...byCity },
    { id: 2, is_address: 0 },
    { id: 3, ...otherCity },
  ];
  const ids = () => filter_data(list).map(({ id }) => id);

  // Without stored codes only the unrestricted product remains.
  assert.deepEqual(ids(), [2]);
  stored.set('provinceCode', '330000').set('cityCode', '330100');
  assert.deepEqual(ids(), [1, 2]);
  // '-1' opens the whole province, so product 3, which names other cities there, joins the list.
  stored.set('cityCode', '-1');
  assert.deepEqual(ids(), [1, 2, 3]);
  // The caller's list stays whole, since filtering makes a new array.
  assert.equal(list.length, 3);
});
