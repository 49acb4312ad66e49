/*
 * Checks the city helpers against the real table of regions, so a change in that table can fail
 * these tests too. They cover finding codes by name, listing the cities of a province, and
 * shortening names for display.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { regions } from '../libraries/regions';
import { citiesOf, codesOf, provincesOf, shortName, wholeName } from './cities';

test('a city is known by its name', () => {
  // The expected text is the province's code and the city's. 仙桃市 gets its heading's code, 雄安新区
  // isn't in the table and falls back on 河北省 as a whole, and 市辖区 is a heading, which must not pass
  // for a city.
  const cases: [city: string, province: string, codes: string | undefined][] = [
    ['杭州市', '浙江省', '330000,330100'],
    ['上海市', '上海市', '310000,-1'],
    ['浙江省', '浙江省', '330000,-1'],
    ['仙桃市', '湖北省', '420000,429000'],
    ['石河子市', '新疆维吾尔自治区', '650000,659000'],
    ['五指山市', '海南省', '460000,469000'],
    ['雄安新区', '河北省', '130000,-1'],
    ['市辖区', '市辖区', undefined],
    ['巴黎', '法兰西岛', undefined],
  ];
  for (const [city, province, codes] of cases) {
    const found = codesOf(regions, city, province);
    // An undefined result stays undefined instead of becoming text; the city names the case that
    // failed.
    assert.equal(found && `${found.provinceCode},${found.cityCode}`, codes, city);
  }
});

test('a municipality has no cities to choose from', () => {
  assert.deepEqual(citiesOf(regions, '500000'), []);
  assert.deepEqual(citiesOf(regions, '110000'), []);
  assert.equal(citiesOf(regions, '330000')[0]?.name, '杭州市');
});

test('regions are named as one says them', () => {
  const provinces = provincesOf(regions).map(({ name }) => name);
  assert.equal(
    provinces.map(shortName).join(),
    '北京,天津,河北,山西,内蒙古,辽宁,吉林,黑龙江,上海,江苏,浙江,安徽,福建,江西,山东,河南,湖北,湖南,广东,广西,海南,重庆,四川,贵州,云南,西藏,陕西,甘肃,青海,宁夏,新疆,台湾,香港,澳门',
  );
  const whole = ['浙江省', '新疆维吾尔自治区', '北京市', '香港特别行政区'];
  assert.deepEqual(whole.map(wholeName), ['浙江全省', '新疆全区', '北京', '香港']);
  // 沙市 keeps its ending because names of two characters are left alone, and 自治州 isn't among the
  // endings that are cut.
  assert.deepEqual(['杭州市', '沙市', '延边朝鲜族自治州'].map(shortName), [
    '杭州',
    '沙市',
    '延边朝鲜族自治州',
  ]);
});
