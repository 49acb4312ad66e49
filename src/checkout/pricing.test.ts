/*
 * Runs made-up purchases through billOf and compares the results exactly, to the cent. The
 * builders fill a line, a coupon and a purchase with neutral values, so that a case names just
 * what it changes. Strings stand among the numbers because the pricing code takes both. Besides
 * worked amounts, a generated series checks that orders and lines add up to the total. The last
 * test needs no bill: totalInOtherWay works from an order's old amount and the price rows.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { FreightTemplate } from './freight';
import {
  type Bill,
  billOf,
  isCovered,
  type MemberCoupon,
  type PricedLine,
  type Purchase,
  totalInOtherWay,
} from './pricing';

const now = 1_000_000;

/**
 * Both prices agree, so the surcharge, which is their difference, is zero unless a case overrides
 * one of them. Without freight_id the line travels free.
 */
const line = (single_money: number, more: Partial<PricedLine> = {}): PricedLine => ({
  product_id: 1,
  product_number: 1,
  single_money,
  product_shop_money: single_money,
  discount_type: 1,
  product_integral: 0,
  ...more,
});

/**
 * The amount doubles as the id, so an expected 10 means the coupon of 10. It starts and ends at
 * now, which fits because both ends count.
 */
const coupon = (coupon_money: number, more: Partial<MemberCoupon> = {}): MemberCoupon => ({
  id: coupon_money,
  coupon_name: `立减 ${coupon_money} 元`,
  coupon_type: 3,
  coupon_type_id: 0,
  coupon_money,
  coupon_max_money: 0,
  coupon_start_time: now,
  coupon_end_time: now,
  ...more,
});

const template: FreightTemplate = {
  id: 7,
  freeShipCode: '310000,330000',
  nonDistributionCode: '810000',
  freightMails: [
    {
      nationalCode: '650000',
      money: 10,
      number: 1,
      addNumber: 2,
      addMoney: 3,
      isSesignatFree: 0,
      fullNumber: 0,
    },
    {
      nationalCode: '540000',
      money: 10,
      number: 1,
      addNumber: 2,
      addMoney: 3,
      isSesignatFree: 1,
      fullNumber: 3,
    },
    {
      nationalCode: '630000',
      money: 8,
      number: 1,
      addNumber: 0,
      addMoney: 3,
      isSesignatFree: 0,
      fullNumber: 0,
    },
  ],
};

/** Every list of lines is a merchant's: the first merchant has number 1. */
const bill = (merchants: PricedLine[][], more: Partial<Purchase> = {}): Bill =>
  billOf({
    groups: merchants.map((product_list, place) => ({
      merchant_id: place + 1,
      merchant_name: '',
      product_list,
    })),
    prices: [],
    discount: 100,
    packets: 0,
    coupons: [],
    freight: new Map([['7', template]]),
    now,
    ...more,
  });

// Half of 0.25 is 0.125: the running total goes 0.13, then 0.255, which becomes 0.26, where
// rounding once at the end would give 0.25. A piece keeps its fractions: 31.6635 × 3 is 94.99, not
// 3 × 31.66. Type 1 takes both discounts, 100 × 0.95 × 0.9 = 85.5, type 3 the first alone, and 0
// or empty counts as 1. With surcharges, 96 + 0 and 96 + 10 make 202.
test('goods cost what the way and the level say, rounded after every line', () => {
  const row = (pay_money: number, product_id = 1) => ({ product_id, pay_money });
  const cases: [goods: number, lines: PricedLine[], more?: Partial<Purchase>][] = [
    [0.26, [line(0.25), line(0.25)], { discount: 50 }],
    [94.99, [line(33.33, { product_number: 3 })], { discount: '95' }],
    [85.5, [line(100)], { discount: '95,90' }],
    [95, [line(100, { discount_type: 3 })], { discount: '95,90' }],
    [90, [line(100, { discount_type: 0 })], { discount: '90' }],
    [90, [line(100, { discount_type: '' })], { discount: '90' }],
    // Two specifications of one product keep their surcharges.
    [202, [line(100), line(110, { product_shop_money: 100 })], { prices: [row(96)] }],
    [100, [line(100)], { prices: [row(80, 2)] }],
  ];
  for (const [goods, lines, more] of cases) assert.equal(bill([lines], more).goods, goods);
});

// To 650000 the first piece costs 10 and every 2 more, even if just begun, cost 3: 5 pieces make
// 10 + 2 × 3 = 16. To 540000 three pieces reach fullNumber and go free. To 630000 an addNumber of
// 0 keeps 9 pieces at 8. A province that the template doesn't list costs nothing, like an unknown
// one.
test('freight follows the province and the pieces', () => {
  const cases: [freight: number, province: string | number | undefined, pieces: number][] = [
    [0, 330000, 5],
    [999, '810000', 1],
    [0, '110000', 1],
    [0, undefined, 1],
    [10, '650000', 1],
    [13, '650000', 2],
    [13, '650000', 3],
    [16, '650000', 5],
    [13, '540000', 2],
    [0, '540000', 3],
    [8, '630000', 9],
  ];
  for (const [freight, province, product_number] of cases) {
    // The second line has no template, so its piece must not count: otherwise one piece to 650000
    // would cost 13 instead of 10.
    const goods = [line(20, { freight_id: 7, product_number }), line(5)];
    assert.deepEqual(bill([goods], { province }).freight, [freight], `${product_number} to ${province}`);
  }
});

test('the highest coupon that fits is used, unless the member has chosen another', () => {
  // All goods cost 130.01, those of merchant 1 cost 100.01, and product 2 costs 40.01. The limits
  // below sit on or just under these sums, since a coupon needs more than its limit, not as much.
  const lines = [[line(60), line(40.01, { product_id: 2 })], [line(30, { product_id: 3 })]];
  // Gives the ids in listed order, negative where the goods don't cost enough, and then the id of
  // the coupon used.
  const chosen = (coupons: MemberCoupon[], more: Partial<Purchase> = {}) => {
    const { coupons: listed, coupon } = bill(lines, { coupons, ...more });
    return [listed.map(({ id, isUsable }) => (isUsable ? id : -id)), coupon?.id];
  };
  const ofShop = { coupon_type: 2, coupon_type_id: 1 };
  const ofProduct = { coupon_type: 1, coupon_type_id: 2 };
  const three = [coupon(20, { coupon_max_money: 130.01 }), coupon(5), coupon(10)];
  assert.deepEqual(chosen(three), [[-20, 10, 5], 10]);
  assert.deepEqual(chosen(three, { couponId: 5 }), [[-20, 10, 5], 5]);
  assert.deepEqual(chosen(three, { couponId: 20 }), [[-20, 10, 5], 10], 'no longer usable');
  assert.deepEqual(chosen([coupon(9, { ...ofShop, coupon_max_money: 100 })]), [[9], 9]);
  assert.deepEqual(chosen([coupon(9, { ...ofShop, coupon_max_money: 100.01 })]), [[-9], undefined]);
  assert.deepEqual(chosen([coupon(9, { ...ofProduct, coupon_max_money: 40 })]), [[9], 9]);
  // A coupon for goods that aren't bought is left out, not listed as unusable. The same goes for
  // one outside its time.
  assert.deepEqual(chosen([coupon(9, { ...ofProduct, coupon_type_id: 4 })]), [[], undefined]);
  assert.deepEqual(
    chosen([coupon(9, { coupon_end_time: now - 1 }), coupon(8, { coupon_start_time: now + 1 })]),
    [[], undefined],
  );
  // Before the discount, both specifications of a product, and to the cent: 19.99 is more than 19.98.
  const twice = [line(9.99), line(10)];
  // At half price the goods would miss the limit by far. In plain floating point 19.99 * 100 falls
  // just under 1999, and cutting that off would leave 19.98, which is not enough.
  const { coupon: used } = bill([twice], { coupons: [coupon(1, { coupon_max_money: 19.98 })], discount: 50 });
  assert.equal(used?.id, 1);
});

// What a coupon has left over goes against freight: 10 - 15 + 8 = 3. Of 88 packets the line takes
// no more than its product_integral, 5.
test('the total is what the goods cost, less packets and coupon, with freight, and never below the least', () => {
  const far = { province: '630000' };
  const cases: [total: number, lines: PricedLine[], more?: Partial<Purchase>][] = [
    [3, [line(10, { freight_id: 7 })], { ...far, coupons: [coupon(15)] }],
    [0, [line(10)], { coupons: [coupon(15)] }],
    [0.01, [line(10)], { coupons: [coupon(15)], least: 0.01 }],
    [95, [line(100, { product_integral: 5 })], { packets: 88 }],
    [97.5, [line(100, { product_integral: 5 })], { packets: '2.5' }],
    [100, [line(100, { product_integral: 5 })]],
  ];
  for (const [total, lines, more] of cases) assert.equal(bill([lines], more).total, total);
  const paid = bill([[line(80, { product_integral: 80, freight_id: 7 })]], { packets: 100, ...far });
  assert.deepEqual([isCovered(paid), paid.total], [true, 8], 'only freight is left');
});

test('the orders of one purchase add up to its total, whatever comes off', () => {
  // Checks what must hold for any purchase, then returns the order totals for cases that know
  // them. Sums are compared in whole cents, as adding fractions of a yuan would drift.
  const shares = (...given: Parameters<typeof bill>) => {
    const { orders, total, packets } = bill(...given);
    const cents = (amounts: number[]) => amounts.reduce((sum, amount) => sum + Math.round(amount * 100), 0);
    assert.equal(cents(orders.map((order) => order.total)), Math.round(total * 100));
    assert.equal(cents(orders.flatMap((order) => order.linePackets)), Math.round(packets * 100));
    assert(orders.every((order) => order.total >= 0));
    for (const { total, lineTotals } of orders) {
      // No line in this test has freight, so the lines make up the whole order total.
      assert.equal(cents(lineTotals), Math.round(total * 100), 'all of it comes back');
      assert(lineTotals.every((amount) => amount >= 0));
    }
    return orders.map((order) => order.total);
  };
  const three = [[line(10)], [line(10)], [line(10)]];
  // Shares are rounded cumulatively: 333, 667 and 1000 cents give 333, 334 and 333.
  assert.deepEqual(shares(three, { coupons: [coupon(10)] }), [6.67, 6.66, 6.67]);
  // Every order falls to zero, and the cent that is still to be paid goes to the first.
  assert.deepEqual(shares(three, { coupons: [coupon(99)], least: 0.01 }), [0.01, 0, 0]);
  const ofSecond = coupon(15, { coupon_type: 2, coupon_type_id: 2 });
  // The second order can bear 10 of the 15, so the first bears the other 5.
  assert.deepEqual(shares([[line(100)], [line(10)]], { coupons: [ofSecond] }), [95, 0]);
  assert.deepEqual(shares([[line(100)], [line(50)]], { coupons: [ofSecond] }), [100, 35]);
  const packets = (product_integral: number) => ({ product_integral });
  assert.deepEqual(
    shares([[line(20, packets(10))], [line(20, packets(5)), line(3)]], { packets: 10 }),
    [13.33, 19.67],
  );

  // Amounts that don't divide well.
  for (let seed = 1; seed < 300; seed += 1) {
    // Whole cents below the given maximum, the same on every run, so a failing seed can be
    // repeated.
    const some = (most: number, salt: number) => ((seed * 7919 + salt * 104_729) % (most * 100)) / 100;
    const merchants = [1, 2, 3].map((salt) =>
      [4, 5].map((one) =>
        line(some(40, salt * one), { ...packets(some(9, salt + one)), product_number: 1 + (seed % 4) }),
      ),
    );
    // No amounts are expected here; the checks inside shares do the work.
    shares(merchants, { packets: some(60, 7), coupons: [coupon(some(50, 8))], discount: '93,97' });
  }
});

// The first line costs 100 × 0.9 × 0.8 = 72, less 20 packets 52; type 2 takes just the second
// discount, 50 × 0.8 = 40. A coupon of 10 for both is split as 52 to 40, into 5.65 and 4.35. One
// of 45 for product 2 exceeds its 40, and the other line bears 5. Freight never enters these
// amounts.
test('each line costs its own price, less its own red packets and the coupon that is for it', () => {
  const goods = (more: Partial<Purchase>) => {
    const { orders } = bill(
      [[line(100, { product_integral: 20 }), line(50, { product_id: 2, discount_type: 2, freight_id: 7 })]],
      { discount: '90,80', packets: 20, ...more },
    );
    return orders[0]?.lineTotals;
  };
  const cases: [paid: number[], more: Partial<Purchase>][] = [
    [[52, 40], {}],
    [[52, 40], { province: '630000' }],
    [
      [12, 10],
      {
        packets: 0,
        prices: [
          { product_id: 1, pay_money: 16.67 },
          { product_id: 2, pay_money: 12.5 },
        ],
      },
    ],
    [[52, 30], { coupons: [coupon(10, { coupon_type: 1, coupon_type_id: 2 })] }],
    [[42, 40], { coupons: [coupon(10, { coupon_type: 1, coupon_type_id: 1 })] }],
    [[46.35, 35.65], { coupons: [coupon(10)] }],
    [[46.35, 35.65], { coupons: [coupon(10, { coupon_type: 2, coupon_type_id: 1 })] }],
    [[47, 0], { coupons: [coupon(45, { coupon_type: 1, coupon_type_id: 2 })] }],
  ];
  for (const [paid, more] of cases) assert.deepEqual(goods(more), paid);
});

test('an unpaid order changes by the difference of every piece, at the discount', () => {
  // Product 2 has no price in way 1, so it stays out of the difference between 2 and 1.
  const rows = [
    { product_id: 1, pay_type: 2, pay_money: 10, is_default: 1 },
    { product_id: 1, pay_type: 1, pay_money: 9, is_default: 0 },
    { product_id: 2, pay_type: 2, pay_money: 20, is_default: 1 },
  ];
  const order = (total_amount: number | string, product_number = 3) => ({
    total_amount,
    lines: [
      { product_id: 1, product_number },
      { product_id: 2, product_number: 1 },
    ],
  });
  // Three pieces at 9 instead of 10 take 3 off; at 90 percent it is 2.70.
  assert.equal(totalInOtherWay(order('50.00'), [2, 1], rows, 100), 47);
  assert.equal(totalInOtherWay(order(40), [2, '1'], rows, '90'), 37.3);
  assert.equal(totalInOtherWay(order(37.3), [1, 2], rows, '90'), 40, 'and back');
  assert.equal(totalInOtherWay(order(1), [2, 1], rows, 100), 0);
  assert.equal(totalInOtherWay(order(50), [4, 1], rows, 100), 50, 'no price to compare with');
});
