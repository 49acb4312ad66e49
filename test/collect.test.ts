/*
 * Drives a real browser as a member, and once as a guest, against a test mall, and checks the kept
 * lists on collect.html and the flash sale page. The tests share one mall and one `member` record,
 * which the mall works on directly: a test writes goods or times into it, taps through the page,
 * then compares the rows shown or the record itself. They run in order, and the first one empties
 * the three lists, so later ones fill the list they need.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { arriveAt, openSharedShop, toLast, told } from './browser';

const shop = await openSharedShop();
const member = shop.member();

test('a member finds again what he liked, followed and looked at, and removes it', async () => {
  const kinds = [
    ['favorites', '取消收藏', '取消收藏成功', '您暂时没有收藏商品哦~', /goodDetails\.html\?id=10205$/],
    ['follows', '取消关注', '取消关注成功', '暂无关注店铺哦~', /store\.html\?id=2$/],
    ['trail', '删除', '删除成功', '暂时没有浏览记录哦~', /goodDetails\.html\?id=10205$/],
  ] as const;
  // The index is the typeid, so the order of `kinds` is fixed: 0 favourites, 1 follows, 2 trail.
  // `deletions` has to keep the same order.
  for (const [typeid, [marks, remove, removed, empty, target]] of kinds.entries()) {
    const page = await shop.visit('browser', `collect.html?typeid=${typeid}`, 'member');
    await page.click('.kept-row .about >> nth=0');
    await page.waitForURL(target);
    await page.goBack();
    await page.waitForSelector('.kept-row');
    assert.equal(await page.locator('.kept-row').count(), member[marks].length);

    // The first two tries are one: the mall refuses, and the row stays open.
    for (let left = member[marks].length; left > 0; left -= 1) {
      await page.locator('.swipe-opener').first().click();
      const button = page.locator(`.slideleft >> text=${remove}`).first();
      // The refusal holds for one request. With `left` at 1 the first click fails, and the second,
      // on the button that is still open, removes the last row.
      if (left === 1) {
        shop.mall.next(`phone/user/${deletions[typeid]}`, { refuse: '系统繁忙' });
        await button.click();
        await told(page, '系统繁忙');
      }
      await button.click();
      await told(page, removed);
      assert.equal(member[marks].length, left - 1);
    }
    await page.waitForSelector(`text=${empty}`);
  }
});
/**
 * Read only after the first await in the test above, when the module has already run past this
 * line.
 */
const deletions = ['delete_favorite', 'delete_follow', 'delete_user_trail'];

test('what has been removed on another page leaves the list as well', async () => {
  member.trail = [10205, 10402].map((obj_id, place) => ({ id: place + 1, obj_id, create_time: 0 }));
  const page = await shop.visit('browser', 'collect.html?typeid=2', 'member');
  await page.locator('.swipe-opener').first().click();
  // Takes entry 1 from the mall's record while the page still draws both rows, so the page deletes
  // from an outdated list. One row has to remain.
  member.trail.shift();
  await page.locator('.slideleft >> text=删除').first().click();
  await told(page, '删除成功');
  await page.waitForFunction(() => document.querySelectorAll('.kept-row').length === 1);
});

test('far down a list that has not come anew, the way to ask again is in sight', async () => {
  const goods = [...shop.mall.mall.products.keys()].slice(0, 30);
  member.favorites = goods.map((obj_id, place) => ({ id: place + 1, obj_id, create_time: 0 }));
  const page = await shop.visit('browser', 'collect.html?typeid=0', 'member');
  await toLast(page.locator('.kept-row'));
  await page.locator('.kept-row').nth(15).scrollIntoViewIfNeeded();
  await page.route(/find_favorite.*[?&]x=0&/, (route) => route.abort());
  await page.locator('.swipe-opener').nth(15).click();
  await page.locator('.slideleft').nth(15).click();
  const retry = page.locator('text=加载失败，点击重试');
  const place = await retry.boundingBox();
  assert(place && place.y > 0 && place.y < 812);
  // The abort has to end first, or the repeated request would fail as well.
  await page.unrouteAll();
  await retry.click();
  await page.waitForSelector('ul[aria-busy="false"]');
});

test('the price of a favourite names its red packets, and a guest signs in first', async () => {
  member.favorites = [10205, 10402].map((obj_id, place) => ({ id: place + 1, obj_id, create_time: 0 }));
  const page = await shop.visit('app', 'collect.html?typeid=0', 'member');
  const list = await arriveAt(page, 'collect.html?typeid=0');
  await list.waitForSelector('.kept-row');
  const prices = await list.locator('.price-line').allInnerTexts();
  assert.deepEqual(prices, ['￥76.10 + 10红包', '￥281.30']);
  const guest = await shop.visit('browser', 'collect.html?typeid=1');
  await guest.waitForURL(/login\.html/);
});

test('a flash sale begins and ends while one looks, and its last piece goes', async () => {
  const { products } = shop.mall.mall;
  const sales = [...products.values()].filter(({ type }) => type === 2);
  const [coming, ending, last] = sales;
  assert(coming && ending && last);
  const minute = 60_000;
  // `coming` starts in 10 minutes and ends in 70, `ending` stops in 11, `last` in 70. Since `soon`
  // is taken before the page's clock is installed, moving that clock by 10 minutes lands at or
  // just past the start, and one more minute ends `ending`.
  const soon = Date.now() + 10 * minute;
  Object.assign(coming, { qg_start_time: soon, qg_end_time: soon + 60 * minute, product_stock: 5 });
  Object.assign(ending, { qg_start_time: 0, qg_end_time: soon + minute, product_stock: 5 });
  Object.assign(last, { qg_start_time: 0, qg_end_time: soon + 60 * minute, product_stock: 1 });

  const page = await shop.newVisitor('browser');
  // Installed before the page loads, so that its scripts get this clock from the start. The clock
  // of the test itself doesn't move.
  await page.clock.install();
  await page.goto(`${shop.mall.url}/dist/flashsale.html`);
  const card = ({ product_name }: { product_name: string }) =>
    page.locator('.goods-card', { hasText: product_name });
  await card(coming).locator('text=即将开始').waitFor();
  assert.equal(await card(ending).count(), 1);
  await page.clock.fastForward(10 * minute);
  await card(coming).locator('text=立即秒杀').waitFor();
  await page.clock.fastForward(minute);
  await card(ending).waitFor({ state: 'detached' });

  await card(last).locator('text=立即秒杀').click();
  await page.waitForURL(`**/goodDetails.html?id=${last.id}`);
  last.product_stock = 0;
  await page.goBack();
  await card(last).locator('text=已抢光').waitFor();
  assert.equal(await card(last).locator('button').isDisabled(), true);
});
