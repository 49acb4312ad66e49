/*
 * Follows prices through the mall's pages in a browser and compares what a page shows with what
 * the mall holds. Pages are driven by taps, while products, carts and orders are read and altered
 * directly, so a price can change or an order can close without the page knowing. The tests share
 * one shop and run in the order written. What one changes stays for the next: the second raises
 * the honey's price from the values set up here.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { addToCart } from '../mall/data/carts';
import { heldCoupons } from '../mall/data/coupons';
import { closeOrder, ordersOf } from '../mall/data/orders';
import { openSharedShop, told, until } from './browser';

const shop = await openSharedShop();
const member = shop.member();

/** Honey in two sizes. Its price ends in half a cent for this member, and is shown without its red packets. */
const honey = shop.mall.mall.products.get(10205);
assert(honey);
honey.is_designat = 1;
for (const coupon of heldCoupons(shop.mall.mall, member)) coupon.is_use = 2;
/**
 * One yuan on the list makes 0.855 for this member. The larger size comes to 134.495 and shows as
 * 134.50. Three pieces come to 403.485 and are charged at 403.49, where three rounded prices would
 * make 403.50.
 */
const [small, large, three] = ['￥66.10', '￥134.50', '￥403.49'];

/** Waits until a part of the page shows this price. */
const shows = (page: Page, part: string, price: string) =>
  page.waitForSelector(`${part} .price:has-text("${price}")`);

/**
 * Returns after the second tap, not when the mall has answered. A caller has to wait for what
 * follows: a message, a dialog or a new order.
 */
async function order(page: Page): Promise<void> {
  await page.click('.pay-bar >> text=立即付款');
  await page.click('#modal .answers >> text=确认');
}

test('one price, from the card to the order', async () => {
  const page = await shop.visit('browser', 'search.html', 'member');
  await page.fill('input', '土蜂蜜');
  await page.press('input', 'Enter');
  await shows(page, '.goods-card', small);

  await page.click('.goods-card');
  await shows(page, '.headline', small);
  await page.click('text=选择 净含量');
  await shows(page, '.choice', small);
  await page.click('.choice >> text=1kg');
  await shows(page, '.choice', large);
  await page.click('.choice >> text=加入购物车');
  await told(page, '加入购物车成功');

  // The quotes ask for the whole text. Without them 加入购物车 would match too.
  await page.click('.buy-bar >> text="购物车"');
  await shows(page, '.cart-line', large);
  await page.click('.cart-line .tick');
  await shows(page, '.cart-bar', large);
  // The half cents of three pieces are charged together.
  for (const _ of [2, 3]) await page.click('.cart-line [aria-label=增加]');
  await shows(page, '.cart-bar', three);

  await page.click('text=立即购买');
  await page.waitForSelector('.pay-bar[aria-busy=false] .price');
  await shows(page, '.merchant-goods', large);
  await shows(page, '.pay-bar', three);
  await page.click('.pay-bar >> text=立即付款');
  await shows(page, '#modal', three);
  await page.click('#modal .answers >> text=确认');
  await page.waitForSelector('text=确认支付');
  // In this test `order` is this record and hides the helper above, so the helper can't be called
  // anywhere in it.
  const [order] = ordersOf(shop.mall.mall, member);
  assert.equal(`￥${order?.total_amount}`, three);

  // Somebody cancels it on another phone. It is no longer to be paid.
  assert(order);
  closeOrder(shop.mall.mall, order);
  await page.goBack();
  await shows(page, '.placed', three);
  await page.click('.placed >> text=立即付款');
  await told(page, '已支付或取消');
});

test('goods that have changed lead back to them, and are bought at the price of now', async () => {
  const page = await shop.visit('browser', 'cart.html', 'member');
  addToCart(shop.mall.mall, member, honey, '1020504', 1);
  await page.reload();
  await page.click('.cart-line .tick');
  await page.click('text=立即购买');
  await page.waitForSelector('.pay-bar[aria-busy=false] .price');

  // A price that rises is no matter of the way in which it is paid.
  honey.product_shop_money += 1;
  // The checkout was opened at 134.495. One yuan more adds 0.855 and makes 135.35, which the tap
  // has to bring to light.
  await order(page);
  await told(page, '价格有变化');
  await shows(page, '.merchant-goods', '￥135.35');
  await shows(page, '.pay-bar', '￥135.35');
  assert.equal(await page.locator('.amounts >> text=加价').count(), 0);

  // What the larger size costs more, the page can't ask for.
  const larger = honey.product_attribute.find(({ id }) => id === 1020504);
  assert(larger);
  // Ten yuan more on the size add 8.55, so 135.35 becomes 143.90. This time the answer is a dialog
  // that leads back to the cart.
  larger.jia_money += 10;
  await order(page);
  await page.click('#dialog:has-text("秦岭土蜂蜜") >> text=返回购物车');
  await shows(page, '.cart-line', '￥143.90');
  await page.click('text=立即购买');
  await page.waitForSelector('.pay-bar[aria-busy=false] .price');
  // The member has an order from the first test, so only a longer list proves a new one.
  const before = ordersOf(shop.mall.mall, member).length;
  await order(page);
  await until('the order', () => ordersOf(shop.mall.mall, member).length > before);
  assert.equal(ordersOf(shop.mall.mall, member)[0]?.total_amount, 143.9);
});

test('a nearby shop takes what its product page says, and counts what lies in its cart', async () => {
  const latte = [...shop.mall.mall.products.values()].find(
    ({ merchant_id, product_name }) => merchant_id === 21 && product_name === '现磨拿铁',
  );
  const page = await shop.visit('browser', `goodDetails.html?id=${latte?.id}&mid=21`, 'member');
  await shows(page, '.headline', '￥13.59');
  await page.click('.buy-bar >> text=加入购物车');
  await page.click('.choice >> text=大杯');
  await page.click('.choice >> text="热"');
  await shows(page, '.choice', '￥16.16');
  await page.click('.choice .purposes button');
  await told(page, '加入购物车成功');
  assert.equal(await page.innerText('.buy-bar .badge-count'), '1');
  await page.click('.buy-bar >> text="购物车"');
  await page.waitForSelector('.shop-cart >> text=会员价 ￥16.16');
  await page.click('.shop-cart >> text=去结算');
  await page.waitForSelector('.pay-bar[aria-busy=false] .price');
  await shows(page, '.merchant-goods', '￥16.16');
  await shows(page, '.pay-bar', '￥16.16');
});

test('a struck price shows whole or not at all', async () => {
  const sales = [...shop.mall.mall.products.values()].filter(({ type }) => type === 2);
  // Beside the second, there is no room for it.
  sales.forEach((sale, place) => {
    // The sales take turns: places 0 and 2 get 9 yuan, which leaves room for the struck price, and
    // places 1 and 3 get 12999.5, which doesn't.
    Object.assign(sale, { product_market_money: 19888.88, product_shop_money: place % 2 ? 12999.5 : 9 });
  });
  const page = await shop.newVisitor('browser');
  await page.setViewportSize({ width: 360, height: 640 });
  await page.goto(`${shop.mall.url}/dist/flashsale.html`);
  await page.waitForSelector('.prices');
  const seen = await page.locator('.prices').evaluateAll((boxes) =>
    boxes.slice(0, 4).map((box) => {
      const frame = box.getBoundingClientRect();
      const text = document.createRange();
      // A range measures the text itself, which can run on beyond the box of its element.
      text.selectNodeContents(box.lastElementChild as Element);
      const { top, right } = text.getBoundingClientRect();
      // A text that begins at the lower edge of the frame or below has wrapped out of sight. One
      // that begins higher has to end within the right edge too, or it is cut.
      if (top >= frame.bottom - 1) return 'none';
      return right <= frame.right + 1 ? 'whole' : 'cut';
    }),
  );
  assert.deepEqual(new Set(seen), new Set(['whole', 'none']));
});
