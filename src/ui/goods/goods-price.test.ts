/*
 * Runs each row through both functions, so that amount and packet line are checked on the same
 * record.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { cardPrice, packetLine } from './goods-price';

test('a card says what the member pays, and what the red packets take off', () => {
  const cases: [price: number, packets: number, isDesignat: number, shown: string, line: string][] = [
    [100, 5, 1, '95.00', '消耗 5 红包'],
    [100, 5, 0, '100.00', '￥95 消耗 5 红包'],
    [17.46, 5, 0, '17.46', '￥12.5 消耗 5 红包'],
    [100, 0, 0, '100.00', ''],
    [Number.NaN, 5, 0, '--', '消耗 5 红包'],
  ];
  for (const [product_shop_money, product_integral, is_designat, shown, line] of cases) {
    const product = { product_shop_money, product_integral, is_designat, discount_type: 1 };
    assert.equal(cardPrice(product), shown);
    // With a price of NaN the rest is NaN too, so packetLine leaves the amount out and keeps the
    // packets.
    assert.equal(packetLine(product), line);
  }
});
