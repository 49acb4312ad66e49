/*
 * Journeys through two campaign pages in one shop that the tests share. Between tests only the
 * visitors' contexts are closed, so what the mall was asked adds up. The first test therefore has
 * to run before a member opens the same page.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { arriveAt, openSharedShop, told } from './browser';

const shop = await openSharedShop();

test('whoever wants a higher level picks a product, and changes his mind', async () => {
  const page = await shop.visit('browser', 'act817.html');
  await page.click('.foot-bar >> text=一键开通');
  await told(page, '请选择商品,再一键开通!');
  assert.equal(shop.asked('phone/user/user_lb').length, 0, 'guests see no news of members');
  await page.click('[aria-label="选择达人礼包 槐花蜜三罐装"]');
  await page.click('[aria-label="选择达人礼包 羊毛围巾两条"]');
  // The second pick has replaced the first, so product 503 opens below.
  assert.equal(await page.locator('.upgrade [aria-pressed=true]').count(), 1);
  await page.click('.foot-bar >> text=一键开通');
  await arriveAt(page, 'goodDetails.html?id=503');
  await page.goBack();
  await page.waitForSelector('[aria-label="选择达人礼包 羊毛围巾两条"][aria-pressed=true]');
});

test('members read who has come to a higher level, and what did not load is asked for again', async () => {
  shop.mall.next('common/product_sort_big', { drop: true, always: true });
  const page = await shop.visit('browser', 'act817.html', 'member');
  await page.waitForSelector('text=活动加载失败');
  // Has to come before the tap, or the reload would fail like the first request.
  shop.mall.next('common/product_sort_big');
  await page.click('text=重新加载');
  await page.waitForSelector('text=浙江省的 苏** 刚刚升级成了达人');
  await page.waitForSelector('text=￥225.6 消耗 30 红包');
});

test('the activity shows its pictures when the app asks for them, all at once', async () => {
  const page = await shop.visit('app', 'activity.html', 'member');
  const activity = await arriveAt(page, 'activity.html');
  assert.equal(await activity.locator('#page img').count(), 0);
  // The promise's executor runs at once, so this holds the real `resolve` before the route can
  // need it.
  let sendLast = () => {};
  const isDue = new Promise<void>((resolve) => {
    sendLast = resolve;
  });
  // Holds back the first picture, so that it comes after the others.
  await page.route('**/activity-1.svg', async (route) => {
    await isDue;
    await route.continue();
  });
  await activity.evaluate(() => window.runtime?.views.own.run('set_imghtml'));
  await page.waitForResponse(/activity-4\.svg/);
  assert.equal(await activity.locator('#page img').count(), 0);
  sendLast();
  // `nth` counts from 0: this is the fourth picture.
  await activity.waitForSelector('#page img >> nth=3');
  // `activity-1.svg` becomes `1.svg`. The order is the page's, though the first came last.
  const shown = await activity.$$eval('#page img', (pictures) =>
    pictures.map((picture) => picture.getAttribute('src')?.slice(-5)),
  );
  assert.deepEqual(shown, ['1.svg', '2.svg', '3.svg', '4.svg']);
});
