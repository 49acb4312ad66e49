import assert from 'node:assert/strict';
import { test } from 'node:test';
import { memberDiscount } from '../shell/values/money';
import {
  areTicked,
  type CartGroup,
  type CartLine,
  chosenGroups,
  inventoryOf,
  linesOf,
  overLimit,
  specificationText,
  sumOf,
  toggled,
} from './cart';

const line = (id: number, own: Partial<CartLine> = {}): CartLine => ({
  id,
  product_id: 100 + id,
  product_name: `商品 ${id}`,
  product_cover_image: '',
  product_number: 1,
  attribute: '[]',
  attribute_ids: '',
  product_attribute_names: '',
  single_money: '10.00',
  product_shop_money: 10,
  product_supply_money: 7,
  product_money: 5,
  discount_type: 1,
  product_integral: 0,
  is_designat: 0,
  is_autarky: 0,
  product_limit: 0,
  ...own,
});

test('the total is what checkout takes for the goods', () => {
  const cases: [name: string, discount: string, lines: Partial<CartLine>[], sum: string][] = [
    ['nothing', '100', [], '0.00'],
    ['half a cent of each piece is kept', '95,90', [{ single_money: 69, product_number: 3 }], '176.98'],
    [
      'without red packets',
      '100',
      [{ single_money: 100, product_integral: 20, is_designat: 1, product_number: 2 }],
      '160.00',
    ],
    ['red packets are not taken off', '100', [{ single_money: 100, product_integral: 20 }], '100.00'],
    ['the second discount only', '50,90', [{ discount_type: 2 }], '9.00'],
    ['no type is all discounts', '50,90', [{ discount_type: 0 }, { discount_type: '' }], '9.00'],
    ['tenths of cents do not creep in', '100', [{ single_money: 0.1 }, { single_money: 0.2 }], '0.30'],
  ];
  for (const [name, discount, lines, sum] of cases) {
    memberDiscount.value = discount;
    assert.equal(sumOf(lines.map((own, place) => line(place, own))), sum, name);
  }
  memberDiscount.value = 100;
});

test('what is ticked goes to checkout by merchant, in the order of the cart', () => {
  const groups: CartGroup[] = [
    { merchant_id: 1, merchant_name: '甲', product_list: [line(11), line(12)] },
    { merchant_id: 2, merchant_name: '乙', product_list: [line(21)] },
    { merchant_id: 3, merchant_name: '丙', product_list: [line(31)] },
  ];
  const shape = (ticked: ReadonlySet<number>) =>
    chosenGroups(groups, ticked).map(({ merchant_id, checked, product_list }) => [
      merchant_id,
      checked,
      product_list.map((one) => one.id * one.checked),
    ]);
  assert.deepEqual(shape(new Set([21, 12])), [
    [1, 0, [12]],
    [2, 1, [21]],
  ]);

  const all = linesOf(groups);
  const most = toggled(all.slice(0, 3), new Set([21]));
  assert.deepEqual([most.size, areTicked(all, most)], [3, false]);
  assert.equal(areTicked(all, toggled(all, most)), true);
  assert.equal(toggled(all, toggled(all, most)).size, 0);
  assert.equal(areTicked([], new Set()), false);
});

test('limits and stock are asked for by what was chosen', () => {
  const cases: [limit: number | string, number: number, isOver: boolean][] = [
    [0, 99, false],
    [5, 5, false],
    ['5', 10, true],
  ];
  for (const [limit, product_number, isOver] of cases) {
    const own = { product_limit: limit as number, product_number };
    assert.equal(Boolean(overLimit([line(1, own)])), isOver);
  }
  const product_list = [line(1, { product_attribute_names: '尺码:L' }), line(2)];
  const [asked] = inventoryOf([{ merchant_id: 1, merchant_name: '甲', product_list }]);
  assert.deepEqual(
    asked?.product_list.map(({ product_attribute_names }) => product_attribute_names),
    ['尺码:L', '无属性库存'],
  );
  assert.deepEqual(['["颜色:红","尺码:L"]', '[]', 'spoilt'].map(specificationText), [
    '颜色:红、尺码:L',
    '',
    '',
  ]);
});
