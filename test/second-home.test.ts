import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import { packet, services } from '../mall/answers/promotions/rewards';
import { addressIn, arriveAt, openSharedShop, phoneBrowser, type Setting, settings, until } from './browser';

const shop = await openSharedShop();
const daily = services(shop.mall.mall);
const adverts = daily.adverts;
const address = 'pubIndex.html?p=index1';
const shown = '.tab-pager > [aria-hidden="false"]';

beforeEach(() => {
  shop.mall.asked.length = 0;
  daily.adverts = adverts;
});

/** Opens the page for a member who has seen nothing of what the day has for him. */
async function openToday(setting: Setting): Promise<Page> {
  const page = await shop.newVisitor(setting, 'member');
  await page.context().grantPermissions(['geolocation']);
  await page.context().setGeolocation({ longitude: 120.15, latitude: 30.27 });
  const { whole } = addressIn(setting, address, shop.mall.port);
  await page.addInitScript(() => {
    if (document.cookie.includes('cleared')) return;
    // biome-ignore lint/suspicious/noDocumentCookie: The one thing that no page of the mall changes.
    document.cookie = 'cleared=1; path=/';
    localStorage.removeItem('advTime');
    // In WeChat it would leave for the follow check first.
    localStorage.setItem('subscribe', '1');
  });
  await page.goto(whole);
  return page;
}

for (const setting of settings) {
  test(`the second home page shows its columns, feeds and city, and the advert until it is closed (${setting})`, async () => {
    const page = await openToday(setting);
    const home = await arriveAt(page, address);
    await home.waitForSelector('.daily-advert');
    assert.equal(await home.locator('.app-banner').count(), setting === 'app' ? 0 : 1);
    await home.click('#daily [aria-label=关闭]');
    await home.waitForSelector('.daily-advert', { state: 'detached' });
    await home.waitForSelector('.city >> text=杭州');
    await home.waitForSelector(`${shown} >> text=/^￥62.5\\+5红包/`);
    await home.click('.home-tabs >> text=领券');
    await home.waitForSelector(`${shown} .coupon-card >> text=/剩余\\d+\\.\\d%/`);
    await home.click('.home-tabs >> text=生鲜');
    await home.waitForSelector(`${shown} .layout-11 >> text=蜜橘`);
    await home.waitForSelector(`${shown} [data-kind="24"] img[width="165"]`);
    await home.locator(`${shown} .feed-heading`).evaluate((heading) => heading.scrollIntoView());
    await home.waitForSelector(`${shown} .paged-list > li`);
    assert.equal(await home.locator('.daily-advert').count(), 0);
    assert.equal(shop.asked('common/find_sign').length, 0, 'an advert leads to no invitation');
  });
}

test('the red packets that wait for a member come first, and then the advert', async () => {
  const own = shop.member();
  daily.packets.set(own.id, [packet(5, 3.5)]);
  const page = await openToday('browser');
  await page.waitForSelector('text=个未拆红包');
  assert.equal(await page.locator('.daily-advert').count(), 0);
  await page.click('#cashbalance [aria-label=关闭]');
  await page.waitForSelector('.daily-advert');
  daily.packets.delete(own.id);
});

test('without an advert the second tab invites members everywhere', async () => {
  daily.adverts = [];
  for (const setting of settings) {
    const home = await arriveAt(await openToday(setting), address);
    await home.waitForSelector('.invitation-offer >> text=50');
  }
});

test('a member is invited to sign in for what he really gets, and not once he has', async () => {
  daily.adverts = [];
  const member = shop.member();
  const signs = member.signs;
  const page = await openToday('browser');
  await page.waitForSelector('.invitation-offer >> text=50');
  // He has signed in elsewhere.
  member.signs = [...signs, { time: Date.now(), integral: 50 }];
  const asked = () => shop.asked('phone/password/find_user_byid').length;
  const before = asked();
  await page.reload();
  await until('his record is asked for', () => asked() > before);
  await page.waitForSelector(`${shown} .module`);
  assert.equal(await page.locator('.invitation-offer').count(), 0);
  // A streak that is broken begins anew.
  member.signs = signs.map((one) => ({ ...one, time: one.time - 3 * 86_400_000 }));
  await page.reload();
  await page.waitForSelector('.invitation-offer >> text=10');
  await page.click('#daily .red-packet');
  await page.waitForURL(/p=signIn/);
  member.signs = signs;
});

test('who turns back from the follow check sees the page, and is not sent there again', async () => {
  daily.adverts = [];
  const page = await shop.visit('browser', 'rule.html');
  const tools = await page.context().newCDPSession(page);
  await tools.send('Emulation.setUserAgentOverride', {
    userAgent: `${phoneBrowser.userAgent} MicroMessenger/8.0`,
  });
  const home = page.url().replace('rule.html', address);
  await page.goto(home);
  await page.waitForURL(/\/authorise\?/);
  const back = new URL(page.url()).searchParams.get('redirect_uri');
  await page.goBack();
  await page.waitForSelector(`${shown} .module`);
  await page.reload();
  await page.waitForSelector('.app-banner >> text=关注Lumvia商城公众号');
  await page.goto(`${back}&code=1`);
  await page.waitForURL(/p=index1&iback=1&subscribe=0/);
  await page.click('.app-banner [aria-label="关闭"]');
  await page.reload();
  await page.waitForSelector(`${shown} .module`);
  assert.equal(await page.locator('.app-banner').count(), 0);
});

test('its address names the tab that it starts with, on which the mark of own goods stands below the price', async () => {
  const page = await shop.visit('browser', `${address}&tab=4`, 'member');
  const card = page.locator(`${shown} [data-kind="14"] .goods-card`, { hasText: '自营' }).first();
  await card.scrollIntoViewIfNeeded();
  const below = await card.evaluate((card) => {
    const top = (part: string) => card.querySelector(part)?.getBoundingClientRect().top ?? Number.NaN;
    return top('.self-run') - top('.price');
  });
  assert(below > 0);
});

test('a single column has its tab', async () => {
  const { columns } = shop.mall.mall;
  shop.mall.mall.columns = columns.filter(
    ({ column_fid, column_name }) => column_fid || column_name === '精选',
  );
  const page = await shop.visit('browser', address, 'member');
  await page.waitForSelector('.home-tabs >> text=精选');
  shop.mall.mall.columns = columns;
});
