/*
 * Checks the functions that decide how goods can be paid: which ways are offered, which one the
 * choice begins with, and how a title tells the carrier. The helpers build just the data that
 * these read. Results are compared by `dict_code`, since `offeredWays` returns copies of the ways.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { type Circumstances, carrierOf, offeredWays, usualWay, type Way, wayOfOrder } from './way-rules';

const way = (dict_code: number, title: string, is_default = 0): Way => ({
  dict_code,
  title,
  is_default,
  app_id: '',
  payment_logo: '',
});
const ways = [
  way(1, '余额支付', 1),
  way(2, '微信支付'),
  way(4, '微信支付'),
  way(6, '支付宝支付'),
  way(7, '线下支付'),
];
/** Prices of one product, in these ways; the usual one is marked. */
const prices = (product_id: number, codes: number[], usual = 0) =>
  codes.map((pay_type) => ({ product_id, pay_type, pay_money: 10, is_default: pay_type === usual ? 1 : 0 }));

const all = [1, 2, 4, 6, 7];

test('a way is offered where the level permits it and every product has a price for it', () => {
  const cases: [change: Partial<Circumstances>, offered: number[]][] = [
    [{}, [1, 2, 6]],
    [{ offline: true }, [1, 2, 6, 7]],
    [{ permitted: [1, 7] }, [1]],
    [{ permitted: [] }, []],
    [{ setting: 'app' }, [1, 4, 6]],
    [{ setting: 'app', permitted: [1, 2] }, [1]],
    [{ setting: 'wechat' }, [1, 2]],
    [{ prices: [...prices(1, all), ...prices(2, [2, 6])] }, [2, 6]],
    [{ prices: [...prices(1, [1]), ...prices(2, [2])] }, []],
    // Of another product there are no prices at all.
    [{ prices: [] }, [1, 2, 6]],
  ];
  for (const [change, offered] of cases) {
    // In the app way 4 is dropped and way 2 takes over its code, hence `[1, 4, 6]`; a level that
    // permits only 1 and 2 then keeps just 1.
    const usual: Circumstances = {
      ways,
      permitted: all,
      prices: prices(1, all),
      setting: 'browser',
      payAppWeChatId: 4,
      offline: false,
    };
    const codes = offeredWays({ ...usual, ...change }).map(({ dict_code }) => dict_code);
    assert.deepEqual(codes, offered, JSON.stringify(change));
  }
});

test('the choice begins with the way of the products, or of the order', () => {
  const offered = [way(1, '余额支付'), way(2, '微信支付'), way(6, '支付宝支付', 1)];
  assert.equal(usualWay(offered, prices(1, all, 2))?.dict_code, 2);
  // The first price found for a code counts: product 1 marks 6, and the unmarked 6 of product 2
  // comes later.
  assert.equal(usualWay(offered, [...prices(1, all, 6), ...prices(2, all)])?.dict_code, 6);
  // The mark on way 6 itself plays no part here, so the first way is left.
  assert.equal(usualWay(offered, prices(1, all))?.dict_code, 1);
  assert.equal(usualWay([], []), undefined);
  assert.equal(wayOfOrder(offered, 2)?.dict_code, 2);
  assert.equal(wayOfOrder(offered, 4)?.dict_code, 6, 'placed in the app, paid in a browser');
  assert.equal(wayOfOrder(offered.slice(0, 2), 4)?.dict_code, 1);
});

test('the words of a title tell how it is paid', () => {
  const titles = ['微信APP支付', '支付宝支付', '余额代付', '好友代付', '线下支付'];
  // `余额代付` holds two of the known words, and `余额` wins because it is listed before `代付`. The arrow
  // keeps the index of `map` from becoming `otherwise`.
  assert.deepEqual(
    titles.map((title) => carrierOf(title)),
    ['weChat', 'alipay', 'balance', 'friend', 'offline'],
  );
  assert.equal(carrierOf('货到付款', 'friend'), 'friend');
});
