import assert from 'node:assert/strict';
import { test } from 'node:test';
import { regions } from '../../libraries/regions';
import { entriesOf, nowhere, regionNamed, regionText, withChosen } from './regions';

test('a place that a map service names is found as far as the table knows it', () => {
  const cases: [province: string, city: string, district: string, text: string, codes: string][] = [
    ['浙江省', '杭州市', '西湖区', '浙江省 杭州市 西湖区', '330000 330100 330106'],
    ['北京市', '北京市', '海淀区', '北京市 海淀区', '110000 110100 110108'],
    ['重庆市', '重庆市', '城口县', '重庆市 城口县', '500000 500200 500229'],
    ['重庆市', '重庆市', '两江新区', '重庆市', '500000 500100'],
    ['浙江省', '杭州市', '临平区', '浙江省 杭州市 临平区', '330000 330100 330113'],
    ['浙江省', '杭州市', '下城区', '浙江省 杭州市', '330000 330100'],
    ['湖北省', '仙桃市', '', '湖北省 仙桃市', '420000 429000 429004'],
    ['湖北省', '', '仙桃市', '湖北省 仙桃市', '420000 429000 429004'],
    ['香港特别行政区', '香港特别行政区', '中西区', '香港特别行政区 香港岛 中西区', '810000 810100 810101'],
    ['浙江省', '', '', '浙江省', '330000'],
    ['Zhejiang', 'Hangzhou', '', '', ''],
  ];
  for (const [province, city, district, text, codes] of cases) {
    const region = regionNamed(regions, province, city, district);
    const found = [region.province_code, region.city_code, region.region_code].filter(Boolean).join(' ');
    assert.deepEqual([regionText(region), found], [text, codes], `${province} ${city} ${district}`);
  }
});

test('every city of the table has districts to choose from, and another choice above takes them away', () => {
  for (const province of entriesOf(regions, 'province', nowhere)) {
    const inProvince = withChosen(nowhere, 'province', province);
    const cities = entriesOf(regions, 'city', inProvince);
    assert(cities.length, province.name);
    for (const city of cities) {
      const inCity = withChosen(inProvince, 'city', city);
      const other = entriesOf(regions, 'region', inCity).at(-1);
      assert.deepEqual(other, { code: `${city.code}99`, name: '其他区' });
      const whole = withChosen(inCity, 'region', other);
      assert.deepEqual(withChosen(whole, 'province', province), inProvince);
    }
  }
});
