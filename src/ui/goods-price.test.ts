/*
 * Checks the price text, the red packet line and the limits of a flash sale with plain records;
 * the sale gets its instant as an argument, so no clock is involved.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { cardPrice, isOnSale, packetLine, shareLeft } from './goods-price';

test('a card says what the member pays, and what the red packets take off', () => {
  const cases: [price: number, packets: number, isDesignat: number, shown: string, line: string][] = [
    [100, 5, 1, '95.00', '消耗 5 红包'],
    [100, 5, 0, '100.00', '￥95 消耗 5 红包'],
    [17.46, 5, 0, '17.46', '￥12.5 消耗 5 红包'],
    [100, 0, 0, '100.00', ''],
  ];
  for (const [product_shop_money, product_integral, is_designat, shown, line] of cases) {
    const product = { product_shop_money, product_integral, is_designat, discount_type: 1 };
    assert.equal(cardPrice(product), shown);
    // A rest of 12.46 (17.46 less 5) is expected as 12.5, while a whole 95 keeps no decimals.
    assert.equal(packetLine(product), line);
  }
});

test('a flash sale ends with its time or its stock', () => {
  const share = (product_stock: number, product_sales: number) => shareLeft({ product_stock, product_sales });
  assert.deepEqual([share(3, 7), share(2, 1), share(0, 0)], [30, 66, 0]);
  const open = (qg_end_time: number, product_stock: number) => isOnSale({ qg_end_time, product_stock }, 1000);
  // The end itself still counts as on sale here: 1000 passes at instant 1000, 999 doesn't.
  assert.deepEqual([open(1000, 1), open(999, 1), open(2000, 0)], [true, false, false]);
});
