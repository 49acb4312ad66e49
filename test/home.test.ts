import assert from 'node:assert/strict';
import { after, afterEach, before, test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import { frontFrame, openShop, phoneBrowser, type Shop } from './browser';

let shop: Shop;
before(async () => {
  shop = await openShop();
});
after(() => shop.close());
afterEach(() => Promise.all(shop.browser.contexts().map((context) => context.close())));

const stored = (frame: Page | Frame, ...keys: string[]) =>
  frame.evaluate((keys) => keys.map((key) => localStorage.getItem(key)), keys);

/** What the shopper sees of a tab. */
const shown = '.tab-pager > [aria-hidden="false"]';
const turnTo = (page: Page | Frame, tab: string) => page.click(`.home-tabs >> text=${tab}`);
const boxOf = (page: Page) => page.locator(`${shown} .pull-down`);
const topOf = (page: Page) => boxOf(page).evaluate((box) => box.scrollTop);

/** Scrolls down until the tab says that this was all. */
async function scrollToEnd(page: Page): Promise<void> {
  const end = page.locator(`${shown} >> text=已经显示全部产品了`);
  for (let step = 0; step < 100 && !(await end.count()); step += 1) {
    await boxOf(page).evaluate((box) => box.scrollTo(0, box.scrollHeight));
    await page.waitForTimeout(50);
  }
  assert.equal(await end.count(), 1);
}

/** A finger that goes from one point to another, as the browser itself sees it. */
async function drag(page: Page, from: [number, number], to: [number, number]): Promise<void> {
  const tools = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x = 0, y = 0) =>
    tools.send('Input.dispatchTouchEvent', { type, touchPoints: type === 'touchEnd' ? [] : [{ x, y }] });
  await touch('touchStart', ...from);
  for (let step = 1; step <= 12; step += 1) {
    const at = (axis: 0 | 1) => from[axis] + ((to[axis] - from[axis]) * step) / 12;
    await touch('touchMove', at(0), at(1));
    await page.waitForTimeout(16);
  }
  await touch('touchEnd');
}

test('a phone that tells where it is shops there, and one that refuses shops all the same', async () => {
  const phone = await shop.visit('app', 'index.html');
  await (await frontFrame(phone)).waitForSelector('.city >> text=杭州');
  const home = await frontFrame(phone);
  await home.waitForFunction(() => localStorage.getItem('cityCode'));
  assert.deepEqual(await stored(home, 'cityName', 'provinceCode', 'cityCode'), [
    '杭州市',
    '330000',
    '330100',
  ]);
  await turnTo(home, '附近');
  await home.waitForSelector('text=近邻优选 · 湖滨店');

  const page = await shop.visit('browser', 'index.html');
  await page.waitForSelector('.city >> text=选择城市');
  await page.waitForSelector(`${shown} .module`);
  await turnTo(page, '附近');
  await page.click('.no-place .button');
  await page.waitForSelector('.toast >> text=没有找到您的位置');

  await page.context().grantPermissions(['geolocation']);
  await page.context().setGeolocation({ longitude: 121.47, latitude: 31.23 });
  await page.click('.no-place .button');
  await page.waitForSelector('.city >> text=上海');
  assert.deepEqual(await stored(page, 'provinceCode', 'cityCode'), ['310000', '-1']);
});

test('another city has other goods', async () => {
  const page = await shop.visit('browser', 'index.html');
  const crab = page.locator(`${shown} .goods-grid >> text=大闸蟹礼盒`);
  const choose = async (province: string, city: string) => {
    await page.click('.city');
    await page.click(`[aria-label="省份"] >> text=${province}`);
    await page.click(`[aria-label="城市"] >> text=${city}`);
    await page.waitForSelector('.city-picker', { state: 'detached' });
  };
  await turnTo(page, '生鲜');
  await page.waitForSelector(`${shown} .goods-grid .goods-card`);
  await scrollToEnd(page);
  assert.equal(await crab.count(), 0);
  await choose('浙江省', '杭州市');
  await crab.waitFor({ state: 'attached' });
  await choose('四川省', '成都市');
  await crab.waitFor({ state: 'detached' });
  await scrollToEnd(page);
  assert.equal(await crab.count(), 0);
  assert.deepEqual(await stored(page, 'cityName', 'provinceCode', 'cityCode'), [
    '成都市',
    '510000',
    '510100',
  ]);
  await page.click('.city');
  await page.click('.city-picker >> text=全国');
  await page.waitForSelector('.city >> text=全国');
  assert.deepEqual(await stored(page, 'provinceCode', 'cityCode'), [null, null]);
});

test('tabs turn with a finger, scroll to their end, and are where the shopper left them', async () => {
  const page = await shop.visit('browser', 'index.html');
  await page.waitForSelector(`${shown} .module`);
  await page.click('.app-banner [aria-label="关闭"]');
  await page.waitForSelector('.home-tabs [aria-current] >> text=精选');
  const icons = await page.locator(`${shown} .icons`).boundingBox();
  const y = (icons?.y ?? 0) + 60;
  await drag(page, [330, y], [40, y]);
  await page.waitForSelector('.home-tabs [aria-current] >> text=生鲜');
  await page.waitForSelector(`${shown} .goods-grid .goods-card`);

  await scrollToEnd(page);
  await boxOf(page).evaluate((box) => box.scrollTo(0, 1500));
  await page.waitForSelector('.back-top');
  await page.reload();
  await page.waitForSelector('.home-tabs [aria-current] >> text=生鲜');
  await page.waitForFunction(
    (shown) => Math.abs((document.querySelector(`${shown} .pull-down`)?.scrollTop ?? 0) - 1500) < 5,
    shown,
  );
  await page.click('.back-top');
  await page.waitForSelector('.back-top', { state: 'detached' });
  await page.waitForFunction((shown) => !document.querySelector(`${shown} .pull-down`)?.scrollTop, shown);

  const asked = () => shop.mall.asked.filter(({ path }) => path === 'productshow/find_for_you').length;
  const before = asked();
  await drag(page, [190, 250], [190, 560]);
  await page.waitForSelector('text=正在刷新...', { state: 'detached' });
  assert(asked() > before);
  assert.equal(await topOf(page), 0);

  // The modules of this tab come in batches, and its goods after them.
  await page.evaluate(() => {
    sessionStorage.setItem('scrollTop', '0,7000');
    sessionStorage.setItem('mainTabIndex', '1');
  });
  await page.reload();
  await page.waitForFunction(
    (shown) => Math.abs((document.querySelector(`${shown} .pull-down`)?.scrollTop ?? 0) - 7000) < 5,
    shown,
  );

  await page.goto(page.url().replace(/index.*/, 'index.html?p=9'));
  await page.waitForSelector('.home-tabs [aria-current] >> text=活动');
});

test('a drag on a carousel turns the carousel only', async () => {
  const page = await shop.visit('browser', 'index.html');
  await page.click('.app-banner [aria-label="关闭"]');
  const carousel = await page.waitForSelector(`${shown} .carousel`);
  const box = await carousel.boundingBox();
  assert(box);
  const y = box.y + box.height / 2;
  for (const [from, to] of [
    [330, 40],
    [40, 330],
    [40, 330],
  ] as const) {
    await drag(page, [from, y], [to, y]);
    await page.waitForTimeout(500);
    assert.equal(await page.textContent('.home-tabs [aria-current]'), '精选');
  }
});

test('WeChat shares the tab that is in front', async () => {
  const phone = await shop.visit('wechat', 'index.html');
  const home = await frontFrame(phone);
  const title = (start: string) =>
    phone.waitForFunction((start) => {
      try {
        return window.phone.shareMessage().title.startsWith(start);
      } catch {
        return false;
      }
    }, start);
  await title('精选');
  await turnTo(home, '生鲜');
  await title('生鲜');
});

test('a coupon is claimed once, by a member', async () => {
  const page = await shop.visit('browser', 'rule.html', 'member');
  await page.context().grantPermissions(['geolocation']);
  await page.context().setGeolocation({ longitude: 120.15, latitude: 30.27 });
  await page.goto(page.url().replace('rule.html', 'index.html?p=8'));
  const coupon = page.locator('.home-coupon', { hasText: '近邻优选' }).first();
  const button = coupon.locator('.button');
  // The first one is the member's already.
  await page.waitForSelector('.home-coupon:first-child.held');
  await button.click();
  await page.waitForSelector('.toast >> text=恭喜您，领取优惠券成功！');
  assert.equal(await button.textContent(), '立即使用');
  const claims = () => shop.mall.asked.filter(({ path }) => path === 'phone/coupon/addCouponUser').length;
  assert.equal(claims(), 1);
  await page.waitForSelector('.toast', { state: 'detached' });
  await button.click();
  await page.waitForURL(/store\.html\?id=2\d/);
  assert.equal(claims(), 1);
  await page.goto(page.url().replace(/store.*/, 'index.html?p=8'));
  await page.waitForSelector('.home-coupon.held >> text=近邻优选');
});

test('a shop without its columns says so, and can be asked again', async () => {
  shop.mall.next('common/find_column', { drop: true, always: true });
  const page = await shop.visit('browser', 'index.html');
  const retry = await page.waitForSelector('text=加载失败，点击重试');
  shop.mall.next('common/find_column');
  await retry.click();
  await page.waitForSelector(`${shown} .module`);
});

test('WeChat tells whether a member follows the mall, and the banner invites him accordingly', async () => {
  const page = await shop.visit('browser', 'rule.html', 'member');
  const tools = await page.context().newCDPSession(page);
  const userAgent = `${phoneBrowser.userAgent} MicroMessenger/8.0`;
  await tools.send('Emulation.setUserAgentOverride', { userAgent });
  await page.goto(page.url().replace('rule', 'index'));
  await page.waitForURL(/\/authorise\?/);
  const back = new URL(page.url()).searchParams.get('redirect_uri');
  await page.goto(`${back}&code=1`);
  await page.waitForSelector('.app-banner >> text=关注公众号');
  await page.click('.app-banner [aria-label="关闭"]');
  await page.reload();
  await page.waitForSelector('.home-tabs');
  assert.equal(await page.locator('.app-banner').count(), 0);
});
