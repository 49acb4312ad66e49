/*
 * Checks how a store's address is put together, which found stores have the goods, and which one
 * delivers to a place, with radii set right at the measured distance.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { metresBetween } from '../platform/geocode';
import { deliveringStore, holdingStores, type PickupStore, storeAddress } from './stores';

const store = (more: Partial<PickupStore> = {}): PickupStore => ({
  id: 1,
  agentName: '近邻优选',
  agentAdmin: '陈立秋',
  agentPhone: '0571-88001010',
  province: '浙江省',
  city: '杭州市',
  region: '西湖区',
  agentDetailedAddress: '文三路 398 号',
  anglex: 120.13,
  angley: 30.27,
  angleOther: 5000,
  merchantIds: '21',
  userId: 4,
  ...more,
});

test('a store address names its region once', () => {
  const whole = '浙江省杭州市西湖区文三路 398 号';
  assert.equal(storeAddress(store()), whole);
  assert.equal(storeAddress(store({ agentDetailedAddress: whole })), whole);
  assert.equal(storeAddress(store({ agentDetailedAddress: '西湖区文三路 398 号' })), whole);
});

test('only stores that have the goods hand them over', () => {
  // Renames the region fields to those of a search result, so that holdingStores has to name them
  // back.
  const { province, city, region, ...rest } = store();
  const found = { ...rest, agentProvince: province, agentCity: city, agentRegion: region };
  assert.deepEqual(
    holdingStores([
      { ...found, isProduct: 0 },
      { ...found, id: 2, isProduct: 1 },
    ]).map(({ id, city }) => [id, city]),
    [[2, '杭州市']],
  );
});

test('the nearest store whose radius covers the address delivers', () => {
  const home = { lng: 120.13, lat: 30.25 };
  // Rounded to two decimals like the distance in deliveringStore; otherwise a radius of exactly
  // this length might fall short by a fraction.
  const distance = Number(metresBetween(home, { lng: 120.13, lat: 30.27 }).toFixed(2));
  assert(Math.abs(distance - 2224) < 1);
  const far = { anglex: 120.2 };
  // A radius that just reaches is enough, and one centimetre less is not. A wide radius doesn't
  // beat a nearer store, but a nearer one that doesn't reach is passed over. At equal distance the
  // first wins.
  const cases: [id: number | undefined, stores: PickupStore[]][] = [
    [1, [store({ angleOther: distance })]],
    [undefined, [store({ angleOther: distance - 0.01 })]],
    [2, [store({ ...far, angleOther: 50_000 }), store({ id: 2 })]],
    [1, [store(), store({ id: 2 })]],
    [1, [store({ ...far, angleOther: 50_000 }), store({ id: 2, angleOther: 100 })]],
    [undefined, []],
  ];
  for (const [id, stores] of cases) assert.equal(deliveringStore(stores, home)?.id, id);
  assert.equal(deliveringStore([store()], null), undefined);
});
