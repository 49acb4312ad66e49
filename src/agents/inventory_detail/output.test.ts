import assert from 'node:assert/strict';
import { test } from 'node:test';
import { readOutput, type StockDetail } from './output';

test('no more goes out than there is, whichever rows it stands in', () => {
  const detailOf = (stocks: Record<string, number>): StockDetail => ({
    productId: 7,
    productName: '围巾',
    productStocks: Object.entries(stocks).map(([productAttributeNames, productAttributeStock]) => ({
      productAttributeNames,
      productAttributeStock,
    })),
  });
  const scarf = detailOf({ '颜色:红': 3, '颜色:蓝': 0, '颜色:灰': 9 });
  const plain = detailOf({ '': 3 });
  const cases: [StockDetail, [names: string, number: string][], string | [names: string, count: number][]][] =
    [
      [plain, [['', '5']], '该产品出货量不能大于3'],
      [plain, [['', '3件']], [['', 3]]],
      [plain, [['', 'x3']], '出货量不能为空'],
      [plain, [['', '-2']], '出货量不能为空'],
      [
        scarf,
        [
          ['颜色:红', '2'],
          ['颜色:红', '2'],
        ],
        '颜色:红出货量不能大于3',
      ],
      [
        scarf,
        [
          ['颜色:红', '4'],
          ['颜色:蓝', '1'],
        ],
        '颜色:蓝没有出货量了',
      ],
      // A negative number would else make room for the other row.
      [
        scarf,
        [
          ['颜色:红', '4'],
          ['颜色:红', '-1'],
        ],
        '颜色:红出货量不能大于3',
      ],
      [
        scarf,
        [
          ['颜色:红', '3'],
          ['颜色:蓝', ''],
          ['颜色:灰', '9'],
        ],
        [
          ['颜色:红', 3],
          ['颜色:灰', 9],
        ],
      ],
    ];
  for (const [detail, rows, expected] of cases) {
    const found = readOutput(
      rows.map(([names, number]) => ({ names, number })),
      { id: '5', day_time: 0, detail },
    );
    const read =
      typeof found === 'string'
        ? found
        : found.map((entry) => [entry.product_attribute_names, entry.product_attribute_stock]);
    assert.deepEqual(read, expected, JSON.stringify(rows));
  }
});
