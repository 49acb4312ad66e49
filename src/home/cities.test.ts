import assert from 'node:assert/strict';
import { test } from 'node:test';
import { regions } from '../libraries/regions';
import { citiesOf, codesOf } from './cities';

test('a city is known by its name', () => {
  const cases: [city: string, province: string, codes: string | undefined][] = [
    ['杭州市', '浙江省', '330000,330100'],
    ['上海市', '上海市', '310000,-1'],
    ['浙江省', '浙江省', '330000,-1'],
    // Districts are called like cities elsewhere, and county towns are no cities of the table.
    ['仙桃市', '湖北省', '420000,-1'],
    ['市辖区', '市辖区', undefined],
    ['巴黎', '法兰西岛', undefined],
  ];
  for (const [city, province, codes] of cases) {
    const found = codesOf(regions, city, province);
    assert.equal(found && `${found.provinceCode},${found.cityCode}`, codes, city);
  }
});

test('a municipality has no cities to choose from', () => {
  assert.deepEqual(citiesOf(regions, '500000'), []);
  assert.equal(citiesOf(regions, '330000')[0]?.name, '杭州市');
});
