/*
 * Tries what surrounds a purchase on the product page: coupons, favourites, sharing, maps, the
 * chat and the ticker of recent orders. Visitors come with a plain browser, the app or WeChat. In
 * the last two the page runs in a frame on a simulated phone, so `phone` takes the taps on the
 * phone's own menus and `page` those on the product. The shop and its member are shared by the
 * tests. Refusals, delays and broken connections are ordered from the mall ahead of the request
 * that is to meet them, and long waits run on a clock that the test moves.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import { frontFrame, openSharedShop, pressBack, submitLogin, tapBeside, told } from './browser';

const account = '13857126021';
const honey = 'goodDetails.html?id=10205';
/** Sold by a shop nearby, which one can be led to. */
const nearby = 'goodDetails.html?id=21001';

const shop = await openSharedShop();

/**
 * Gives the frame that is in front when it is called, once there is something to tap on. It does
 * not follow the phone: the test of the maps calls it again after the system has been switched.
 */
async function shownIn(phone: Page): Promise<Frame> {
  await phone.waitForSelector('iframe.front');
  const frame = await frontFrame(phone);
  await frame.waitForSelector('.buy-bar, .goods');
  return frame;
}

test('a coupon is taken once, and a refusal leaves it to be tried again', async () => {
  const page = await shop.visit('browser', honey, 'member');
  await page.click('.coupon-row');
  const coupon = page.locator('.coupon', { has: page.locator('button:enabled') }).first();
  const name = await coupon.locator('.scope').innerText();
  // The locator above looks for an enabled button each time it is used. Once the coupon is taken
  // it would find another one, so this one goes by the second line of the coupon's text.
  const same = page.locator('.coupon', { hasText: name.split('\n')[1] }).first();

  shop.mall.next('phone/coupon/add_coupon_user', { refuse: '活动太火爆，请稍后再试' });
  await coupon.locator('button').click();
  await told(page, '活动太火爆，请稍后再试');
  // The refusal was meant for one request. The button must still be enabled, or the locator would
  // pass on to a different coupon.
  await coupon.locator('button').click();
  await told(page, '恭喜您，领取优惠券成功！');
  assert.equal(await same.locator('button').innerText(), '已领取');
  assert.equal(await same.locator('button').isDisabled(), true);

  // After a reload the label can no longer be a mere trace of the tap.
  await page.reload();
  await page.click('.coupon-row');
  assert.equal(await same.locator('button').innerText(), '已领取');
});

test('a guest signs in at once for what needs a member, finds it done, and keeps what he had', async () => {
  const own = shop.member();
  const isMarked = (marks: 'favorites' | 'follows', id: number) =>
    own[marks].some(({ obj_id }) => obj_id === id);
  const [mask, maskSeller] = [10802, shop.mall.mall.products.get(10802)?.merchant_id ?? 0];
  // Honey and its shop are marked beforehand, the mask and its shop are not. A guest's page can't
  // tell, so his tap on what is marked already must leave the mark instead of taking it away.
  assert.deepEqual([isMarked('favorites', 10205), isMarked('follows', 2)], [true, true]);
  assert.deepEqual([isMarked('favorites', mask), isMarked('follows', maskSeller)], [false, false]);

  const cases: [address: string, taps: string[], done: string][] = [
    [honey, ['.buy-bar >> text=收藏'], '.buy-bar >> text=已收藏'],
    [honey, ['text=关注店铺'], 'text=已关注'],
    [`goodDetails.html?id=${mask}`, ['.buy-bar >> text=收藏'], '.buy-bar >> text=已收藏'],
    [`goodDetails.html?id=${mask}`, ['text=关注店铺'], 'text=已关注'],
    [honey, ['.coupon-row', '.coupon:last-child >> text=立即领取'], '.coupon:last-child >> text=已领取'],
    [honey, ['text=客服'], '.chat-panel iframe'],
    [honey, ['.share'], '.share-poster img'],
  ];
  for (const [address, taps, done] of cases) {
    // A new visitor for each case, as the sign-in of one would otherwise serve the next.
    const page = await shop.visit('browser', address);
    for (const target of taps) await page.click(target);
    await submitLogin(page, { account });
    // Nothing is tapped again after the sign-in: the page has to finish by itself what was asked
    // of it.
    await page.waitForSelector(done);
    await page.context().close();
  }
  for (const id of [10205, mask]) assert(isMarked('favorites', id));
  for (const id of [2, maskSeller]) assert(isMarked('follows', id));
});

test("the phone's back button closes what lies over the product before it leaves it", async () => {
  const phone = await shop.visit('app', nearby, 'member');
  const page = await shownIn(phone);
  await page.waitForSelector('.merchant-box');
  // A closed chat may stay in the document, which is why `:not(.closed)` belongs to its selector:
  // 'detached' then means that nothing matches any more. The viewer comes last, because the panel
  // below it stays open.
  const cases: [taps: string[], opened: string][] = [
    [['text=客服'], '.chat-panel:not(.closed)'],
    [['text=一键导航'], '.map-apps'],
    [['[aria-label=更多]'], '.fast-entrance:not(.closed)'],
    [['text=规格', '[aria-label=查看大图]'], '.viewer'],
  ];
  for (const [taps, opened] of cases) {
    for (const target of taps) await page.click(target);
    await page.waitForSelector(opened);
    await pressBack(phone);
    await page.waitForSelector(opened, { state: 'detached' });
  }
  assert(await page.isVisible('.choice'), 'the panel below the viewer stays');
});

test('the poster leads newcomers to the product in the name of who shares it', async () => {
  const page = await shop.visit('browser', honey, 'member');
  await page.click('.share');
  const address = await page.getAttribute('.share-poster img', 'src');
  // The address of the poster carries its content as JSON in base64url. Without a match the empty
  // text can't be parsed, and the test fails here.
  const { link, price } = JSON.parse(
    Buffer.from(address?.match(/posters\/([\w-]+)/)?.[1] ?? '', 'base64url').toString(),
  );
  const { searchParams } = new URL(link);
  // Compared as a whole, so a further parameter in the link fails as well.
  assert.deepEqual(Object.fromEntries(searchParams), { id: '10205', user_referee: account });
  assert.equal(price, shop.mall.mall.products.get(10205)?.product_shop_money.toFixed(2));

  await tapBeside(page.locator('.share-poster .backdrop'));
  // A browser tries once more when a connection breaks.
  shop.mall.next('qiniu/qr_code_share', { drop: true, always: true });
  await page.click('.share');
  await told(page, '网络异常，请稍后再试');
  // Without options this ends the standing `always`, and posters can be made again.
  shop.mall.next('qiniu/qr_code_share');
  assert.equal(await page.locator('.share-poster').count(), 0);

  // The handler neither answers nor aborts, so the picture stays on its way.
  await page.route('**/posters/**', () => undefined);
  // The clock is replaced before the tap. Otherwise the page would wait on the real one, and the
  // jump of fifteen seconds would not reach its timer.
  await page.clock.install();
  await Promise.all([page.waitForRequest('**/posters/**'), page.click('.share')]);
  await page.clock.fastForward(15_000);
  await told(page, '网络异常，请稍后再试');
});

test('the app sends the product to a friend, and saves its poster on the phone', async () => {
  const phone = await shop.visit('app', honey, 'member');
  const page = await shownIn(phone);
  await page.click('.share');
  // This menu belongs to the phone and the poster to the page, hence the change between the two.
  await phone.click('text=生成推广图片');
  await page.click('text=保存图片');
  await told(page, '已保存到手机相册');
  assert.equal((await phone.evaluate(() => window.phone.gallery())).length, 1);

  await tapBeside(page.locator('.share-poster .backdrop'));
  await page.click('.share');
  await phone.click('text=发送给微信好友');
  const card = phone.locator('.link-card');
  assert.match(await card.innerText(), new RegExp(`id=10205&user_referee=${account}`));
  await phone.click('text=发送给朋友');
  await told(page, '分享成功!');
});

test('a member learns why he got no reward for a share, and can ask for it again', async () => {
  const phone = await shop.visit('wechat', honey, 'member');
  const page = await shownIn(phone);
  await phone.waitForFunction(() => window.phone.shareMessage().desc);
  await phone.evaluate(() => window.phone.share('friend'));
  // Refuses one request only, so the second tap on the same button gets through.
  shop.mall.next('phone/shareRecord/addShareIntegral', { refuse: '今日分享奖励已领完' });
  await page.click('[aria-label=领取分享奖励]');
  await told(page, '今日分享奖励已领完');
  await page.click('[aria-label=领取分享奖励]');
  await page.waitForSelector('#sharebox [aria-label=好的]');
});

test('the menus of the WeChat browser share the product, and carry on who brought a guest', async () => {
  const phone = await shop.visit('wechat', `${honey}&user_referee=13600010004`);
  await shownIn(phone);
  const { product_name } = shop.mall.mall.products.get(10205) ?? {};
  await phone.waitForFunction((name) => {
    const { title, desc } = window.phone.shareMessage();
    // Without a text it is the page's own title.
    return title === name && desc;
  }, product_name);
  const { link } = await phone.evaluate(() => window.phone.shareMessage());
  // The visitor is a guest, so the link keeps the referee he came with. The `$` rules out anything
  // after it.
  assert.match(link, /goodDetails\.html\?id=10205&user_referee=13600010004$/);
});

test('a map app leads to the shop; from the WeChat browser one has to leave first', async () => {
  const phone = await shop.visit('app', nearby);
  const page = await shownIn(phone);
  await page.click('text=一键导航');
  await page.click('text=高德地图');
  await phone.waitForFunction(() => window.phone.handedOver().length === 1);
  const [address = ''] = await phone.evaluate(() => window.phone.handedOver());
  const { searchParams } = new URL(address);
  assert.equal(searchParams.get('lat'), '30.2776');
  assert.equal(searchParams.get('poiname'), '浙江省杭州市西湖区文三路 398 号');
  await page.waitForSelector('.map-mark', { state: 'attached' });

  await phone.evaluate(() => window.phone.setSystem('ios'));
  const onIphone = await shownIn(phone);
  await onIphone.click('text=一键导航');
  await onIphone.click('text=苹果地图');
  await phone.waitForFunction(() => window.phone.front()?.key === 'thirdParty');

  const weChat = await shownIn(await shop.visit('wechat', nearby));
  await weChat.click('text=一键导航');
  await weChat.waitForSelector('text=点击右上角，选择 `在浏览器打开`');
});

test('a conversation with the shop outlives its panel for half an hour', async () => {
  shop.mall.next('common/find_merchant', { delay: 500 });
  const page = await shop.visit('browser', honey, 'member');
  const frame = page.locator('.chat-panel iframe');
  const close = () => page.click('.chat-panel .back');
  // The shop is not known yet.
  await page.click('text=客服');
  await frame.waitFor();
  await close();
  // Timers set before this stay on the real clock. The panel is therefore opened once more, and
  // the closings that are measured come later.
  await page.clock.install();
  await page.click('text=客服');
  const address = (await frame.getAttribute('src')) ?? '';
  assert(!address.includes(account), 'the address names the member');
  // The records come back in the order of these keys: member, shop, product.
  const kept = await page.evaluate(() =>
    ['socketUser', 'socketMerchant', 'socketGoodDetails'].map((key) =>
      JSON.parse(sessionStorage.getItem(key) ?? '{}'),
    ),
  );
  const merchant = shop.mall.mall.merchants.get(kept[1].merchant_id);
  assert.equal(kept[0].user_account, account);
  assert.equal(kept[1].merchant_account, merchant?.service_account);
  assert.equal(kept[2].id, 10205);

  await close();
  // Twenty minutes closed and twenty open make forty since the closing, yet the frame keeps its
  // address, so the half hour does not run on while the panel is open. The last closing starts it
  // afresh, and 30:01 is just past it.
  await page.clock.fastForward('20:00');
  await page.click('text=客服');
  await page.clock.fastForward('20:00');
  assert.equal(await frame.getAttribute('src'), address);
  await close();
  await page.clock.fastForward('30:01');
  await frame.waitFor({ state: 'detached' });
});

test('recent orders of others come and go, and lead to what was ordered', async () => {
  // Another page comes first, so that the clock is in place before the product page sets a timer.
  const page = await shop.visit('browser', 'rule.html');
  await page.clock.install();
  await page.goto(page.url().replace('rule.html', honey));
  const ticker = page.locator('.order-ticker');
  await ticker.waitFor();
  const first = await ticker.innerText();
  // `runFor` fires the timers one after another as they fall due. A jump with `fastForward` would
  // fire each at most once.
  await page.clock.runFor(5500);
  await ticker.waitFor({ state: 'hidden' });
  await page.clock.runFor(4000);
  await ticker.waitFor();
  assert.notEqual(await ticker.innerText(), first);
  await ticker.click();
  await page.waitForURL((url) => /goodDetails\.html\?id=\d+$/.test(url.href) && !url.href.endsWith('10205'));
});
