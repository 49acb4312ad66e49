/*
 * Checks how raw attributes and stock rows become values to choose between, and when a product can
 * be bought. Several tests share one coat and its stock rows, built once and only read. Ids go
 * through choiceOf, whose choice then yields price, texts and stock, while fitting and firstChoice
 * answer with ids. The last two tests pass the time in as a number.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Attribute, Stock } from './records';
import { saleClock, saleHindrance } from './sale';
import {
  choiceOf,
  chosenTexts,
  findUnchosen,
  firstChoice,
  fitting,
  isSoldOut,
  specificationsOf,
  stockOf,
  unitPrice,
} from './specifications';

const attribute = (id: number, key: string, value: string, jia_money = 0, type = 2): Attribute => ({
  id,
  key,
  value,
  type,
  image: '',
  jia_money,
});
/**
 * Without trimming, '尺码' and '尺码 ' would be two specifications. Ids 2 and 4 are the sizes M and L,
 * 3 and 5 red and blue; the wool has type 1 and is dropped.
 */
const coat = specificationsOf([
  attribute(1, '面料', '羊毛', 0, 1),
  attribute(2, '尺码', 'M'),
  attribute(3, ' 颜色', '红 ', 0.1),
  attribute(4, '尺码 ', 'L', 10.2),
  attribute(5, '颜色', '蓝'),
]);
/**
 * Rows keep the order in which their keys are written, on which stockOf depends.
 */
const stock = (rows: Record<string, number>): Stock[] =>
  Object.entries(rows).map(([product_attribute_names, product_attribute_stock]) => ({
    product_attribute_names,
    product_attribute_stock,
  }));
const coats = stock({ '尺码:M,颜色:红': 0, '尺码:M,颜色:蓝': 3, '尺码:L,颜色:红': 0, '尺码:L,颜色:蓝': 0 });

test('values are grouped by specification, blanks and plain parameters left out', () => {
  assert.deepEqual(
    coat.map(({ name, values }) => [name, values.map(({ value }) => value).join()]),
    [
      ['尺码', 'M,L'],
      ['颜色', '红,蓝'],
    ],
  );
});

test('a choice has its price, its texts and what is missing', () => {
  // For ids 3 and 4 the price is 89.7 + 10.2 + 0.1. The ids come out as '4,3' because the order of
  // the specifications counts, not that of the choosing.
  const cases: [ids: number[], price: string, ids: string, pairs: string[], missing: string[]][] = [
    [[], '89.70', '', [], ['尺码', '颜色']],
    [[3], '89.80', '3', ['颜色:红'], ['尺码']],
    [[3, 4], '100.00', '4,3', ['尺码:L', '颜色:红'], []],
  ];
  for (const [ids, price, attribute_ids, pairs, missing] of cases) {
    const choice = choiceOf(coat, ids);
    assert.equal(unitPrice(89.7, choice), price);
    assert.deepEqual(chosenTexts(coat, choice), { attribute_ids, attribute: JSON.stringify(pairs) });
    assert.deepEqual(findUnchosen(coat, choice), missing);
  }
});

test('the stock of a choice is that of the last row that fits it', () => {
  // M alone fits none of the coat's rows, since each names a colour too. The row 无属性库存 gives its
  // count but no name. Swapping the last two rows turns 2 into 4.
  const cases: [rows: Stock[], ids: number[], names: string, count: number][] = [
    [coats, [2, 5], '尺码:M,颜色:蓝', 3],
    [coats, [2], '', 0],
    [stock({ 无属性库存: 7 }), [], '', 7],
    [stock({ '尺码:M': 4, '颜色:红,尺码:M': 2 }), [2, 3], '颜色:红,尺码:M', 2],
    [stock({ '颜色:红,尺码:M': 2, '尺码:M': 4 }), [2, 3], '尺码:M', 4],
  ];
  for (const [rows, ids, names, count] of cases) {
    assert.deepEqual(stockOf(rows, choiceOf(coat, ids)), { names, count });
  }
});

test('a value is sold out when all its combinations are', () => {
  const soldOut = (rows: Stock[]) =>
    coat.flatMap(({ name, values }) =>
      values.filter(({ value }) => isSoldOut(rows, name, value)).map(({ value }) => value),
    );
  assert.deepEqual(soldOut(coats), ['L', '红']);
  // Blue has no row here and still doesn't count as sold out: only a value that some row names can
  // be.
  assert.deepEqual(soldOut(stock({ '尺码:M,颜色:红': 0, '尺码:L,颜色:红': 1 })), ['M']);
  assert.deepEqual(soldOut(stock({ 无属性库存: 0 })), []);
});

test('a value that does not fit the others takes those back, and no more than needed', () => {
  const shirt = specificationsOf([
    ...coat.flatMap(({ name, values }) => values.map(({ id, value }) => attribute(id, name, value))),
    attribute(6, '袖长', '短袖'),
    attribute(7, '袖长', '长袖'),
  ]);
  const rows = stock({
    '尺码:M,颜色:红,袖长:短袖': 1,
    '尺码:L,颜色:蓝,袖长:短袖': 2,
    '尺码:L,颜色:红,袖长:长袖': 0,
  });
  // Chosen ids are tried from the last to the first. For [2, 6, 5] blue is kept, short sleeves go
  // with it in size L, and M is dropped because no row has all three. Rows that name only one
  // specification don't contradict the others, and without any rows the ids come back untouched.
  const cases: [rows: Stock[], chosen: number[], kept: number[]][] = [
    [rows, [2, 3, 6], [2, 3, 6]],
    [rows, [2, 6, 5], [6, 5]],
    [rows, [3, 4], [4]],
    [stock({ '尺码:M': 3, '颜色:红': 3 }), [2, 3], [2, 3]],
    [stock({}), [2, 3], [2, 3]],
  ];
  for (const [rows, chosen, kept] of cases) assert.deepEqual(fitting(shirt, rows, chosen), kept);
});

test('a choice to begin with can be had, where anything can', () => {
  // When every value is sold out, as in the third case, the first value of each specification is
  // taken all the same.
  const cases: [rows: Stock[], chosen: number[]][] = [
    [coats, [2, 5]],
    [stock({ '尺码:M,颜色:蓝': 0, '尺码:L,颜色:红': 0, '尺码:L,颜色:蓝': 2 }), [4, 5]],
    [stock({ '尺码:M,颜色:红': 0, '尺码:L,颜色:蓝': 0 }), [2, 3]],
    [stock({}), [2, 3]],
  ];
  for (const [rows, chosen] of cases) assert.deepEqual(firstChoice(coat, rows), chosen);
});

test('a product is for sale between the start and the end of its sale, on the shelf and in stock', () => {
  const sale = { product_isgrounding: 1, type: 2, qg_start_time: 1000, qg_end_time: 5000, product_stock: 9 };
  // The start belongs to the sale and the end doesn't. Type 1 ignores both times, and a product
  // off the shelf says so even when its stock is 0.
  const cases: [change: Partial<typeof sale>, now: number, hindrance: string][] = [
    [{}, 999, '即将开始'],
    [{}, 1000, ''],
    [{}, 4999, ''],
    [{}, 5000, '活动已结束'],
    [{ product_stock: 0 }, 2000, '已抢光'],
    [{ type: 1 }, 5000, ''],
    [{ type: 1, product_stock: 0 }, 5000, '产品已售空'],
    [{ product_isgrounding: 2, product_stock: 0 }, 2000, '即将上线'],
    [{ product_isgrounding: 0 }, 2000, '产品已下架'],
  ];
  for (const [change, now, hindrance] of cases) {
    assert.equal(saleHindrance({ ...sale, ...change }, now), hindrance, JSON.stringify({ change, now }));
  }
});

test("a sale's clock counts to its start, then to its end, as long as there is something left", () => {
  const hour = 3600_000;
  const sale = { qg_start_time: 30 * hour, qg_end_time: 32 * hour, product_stock: 1 };
  // Joins the clock's fields in their own order, so '已抢光' alone also proves that no time comes
  // with it.
  const shown = (now: number, product_stock = 1) =>
    Object.values(saleClock({ ...sale, product_stock }, now)).join(' ');
  assert.equal(shown(0), '即将开始 30:00:00');
  assert.equal(shown(30 * hour - 1), '即将开始 00:00:00');
  assert.equal(shown(30 * hour), '活动倒计时： 02:00:00');
  assert.equal(shown(30 * hour, 0), '已抢光');
  assert.equal(shown(33 * hour), '已结束');
});
