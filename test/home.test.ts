/*
 * Runs the home page and its tab bar in a browser, in the app and in WeChat, all against one
 * shared mall. The tests cover the choice of city, turning and refreshing tabs, coming back to a
 * place in a list, claiming coupons, and what is left to the shopper when the mall does not
 * answer. Most steps act on the page, wait for a visible sign, and then compare storage or the
 * mall's log of requests. Since that log, the mall's data and its prepared answers outlive a test,
 * counts are taken relative to an earlier one, and lasting failures are lifted again.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import { offeredCoupons, takeCoupon } from '../mall/data/coupons';
import type * as ShellModule from '../src/shell';
import {
  arriveAt,
  drag,
  frontFrame,
  openSharedShop,
  phoneBrowser,
  pressBack,
  restsAtItsPlace,
  submitLogin,
  told,
  until,
} from './browser';

declare const Shell: typeof ShellModule;

const shop = await openSharedShop();

/**
 * The values come in the order of the keys, with null for a key that is not stored. The keys are
 * passed as an argument because the function runs in the page and cannot see the variables of the
 * test.
 */
const stored = (frame: Page | Frame, ...keys: string[]) =>
  frame.evaluate((keys) => keys.map((key) => localStorage.getItem(key)), keys);

/** What the shopper sees of a tab. */
const shown = '.tab-pager > [aria-hidden="false"]';
const turnTo = (page: Page | Frame, tab: string) => page.click(`.home-tabs >> text=${tab}`);
/**
 * A tab scrolls in a box of its own, so the scroll position is read from there and not from the
 * window.
 */
const boxOf = (page: Page) => page.locator(`${shown} .pull-down`);
const topOf = (page: Page) => boxOf(page).evaluate((box) => box.scrollTop);

/** Scrolls down until the tab says that this was all. */
async function scrollToEnd(page: Page): Promise<void> {
  const end = page.locator(`${shown} >> text=已经显示全部产品了`);
  // One jump is not enough, since goods that arrive make the box higher. It jumps to the current
  // bottom again and again until the closing words are there.
  await until('there is no end', async () => {
    await boxOf(page).evaluate((box) => box.scrollTo(0, box.scrollHeight));
    return end.count();
  });
}

const inShanghai = { lng: 121.4737, lat: 31.2304, city: '上海市' };
const inBeijing = { lng: 116.4074, lat: 39.9042, city: '北京市' };

test('in the app the city follows the phone, until the shopper chooses one himself', async () => {
  const phone = await shop.visit('app', 'index.html');
  const home = phone.frameLocator('iframe.front');
  // The position is set before the restart, so that the app finds it when it starts. A city of
  // null stands for a place that the map service cannot name.
  const startIn = (place: { lng: number; lat: number; city: string | null }) =>
    phone.evaluate((place) => {
      window.phone.setPosition(place as typeof place & { city: string });
      window.phone.restart();
    }, place);
  await home.locator('.city >> text=杭州').waitFor();
  const frame = await frontFrame(phone);
  // The label may be drawn before the codes are stored, so the test waits for the last of them to
  // appear before it reads them.
  await frame.waitForFunction(() => localStorage.getItem('cityCode'));
  assert.deepEqual(await stored(frame, 'cityName', 'provinceCode', 'cityCode'), [
    '杭州市',
    '330000',
    '330100',
  ]);
  await turnTo(frame, '附近');
  await frame.waitForSelector('text=近邻优选 · 湖滨店');

  // He travels, while the app lives on. Until home knows the new city, he is sold what he was.
  await phone.evaluate((place) => window.phone.setPosition(place), inShanghai);
  // The void keeps evaluate from waiting for what goTo returns, as the page that waits is the one
  // being left.
  await frame.evaluate(() => void Shell.goTo('search'));
  const search = await arriveAt(phone, 'search.html');
  // The point has already moved to Shanghai while the city is still Hangzhou. The two are stored
  // apart, and the city changes only once home is in front again.
  await search.waitForFunction(() => localStorage.getItem('point')?.includes('121.'));
  assert.deepEqual(await stored(search, 'cityName', 'cityCode'), ['杭州市', '330100']);
  await pressBack(phone);
  await home.locator('.city >> text=上海').waitFor();
  assert.deepEqual(await stored(frame, 'cityName', 'provinceCode'), ['上海市', '310000']);
  // The log holds parameters as text, hence the comparison with String(121.4737) below.
  const lastAsked = () => shop.asked('near/shops/find_near_shops').pop()?.params.lng;
  await until('the shops near there', () => lastAsked() === String(inShanghai.lng));

  await startIn(inShanghai);
  await home.locator('.city >> text=上海').click();
  await home.locator('.city-picker >> text=成都').click();
  await home.locator('.city >> text=成都').waitFor();
  await startIn(inBeijing);
  await home.locator('.city >> text=成都').waitFor();
  // Gives a late position the time to replace the chosen city. Without the pause the check could
  // pass too early.
  await phone.waitForTimeout(300);
  assert.equal(await home.locator('.city').textContent(), '成都');
  // Asking to be located gives up the chosen city, so the label goes from 成都 to the phone's 北京.
  await home.locator('.locate').click();
  await home.locator('.city >> text=北京').waitFor();

  // Where no map service names the place, he goes on shopping where he did.
  await startIn({ ...inShanghai, city: null });
  await home.locator(`${shown} .module`).first().waitFor();
  await phone.waitForTimeout(300);
  assert.equal(await home.locator('.city').textContent(), '北京');
});

test('who does not tell where he is shops all the same, and a late position does not undo his choice', async () => {
  const page = await shop.visit('browser', 'index.html');
  await page.waitForSelector('.city >> text=选择城市');
  await page.waitForSelector(`${shown} .module`);
  await turnTo(page, '附近');
  await page.click('.nothing .button');
  // The step to xpath=.. goes from the message up to its parent, so the button is looked for next
  // to this very message.
  await page.click('[role=dialog] >> text=请在浏览器的网站设置中允许 >> xpath=.. >> text=确定');

  await page.context().grantPermissions(['geolocation']);
  await page.context().setGeolocation({ longitude: 121.47, latitude: 31.23 });
  // The name of the place is held back for a second, which leaves time to open the picker at
  // 定位中... and choose 西安 before it arrives.
  shop.mall.next('place', { delay: 1000 });
  await page.click('.nothing .button');
  await page.click('.city >> text=定位中...');
  await page.click('.city-picker >> text=西安');
  assert.equal(await page.textContent('.city'), '西安');
  await page.waitForSelector('text=近邻优选');
  assert.equal(await page.textContent('.city'), '西安');

  await page.click('.locate');
  await page.waitForSelector('.city >> text=上海');
  // Here the city code is stored as -1, whereas the choice of 全国 leaves no code in storage at all.
  assert.deepEqual(await stored(page, 'provinceCode', 'cityCode'), ['310000', '-1']);
});

test('another city has other goods', async () => {
  const page = await shop.visit('browser', 'index.html');
  const crab = page.locator(`${shown} .goods-grid >> text=大闸蟹礼盒`);
  const choose = async (province: string, city: string) => {
    await page.click('.city');
    // The pattern is bound at both ends, so that only an entry with exactly this name is tapped.
    await page.click(`[aria-label="省份"] >> text=/^${province}$/`);
    await page.click(`[aria-label="城市"] >> text=/^${city}$/`);
    // The picker has to be gone before the next step, or a following tap could meet the one that
    // is still closing.
    await page.waitForSelector('.city-picker', { state: 'detached' });
  };
  await turnTo(page, '生鲜');
  await page.waitForSelector(`${shown} .goods-grid .goods-card`);
  // That the crab is missing means something only when the whole list is loaded, since it could be
  // in a later batch.
  await scrollToEnd(page);
  assert.equal(await crab.count(), 0);
  await choose('浙江', '杭州');
  await crab.waitFor({ state: 'attached' });
  await choose('四川', '成都');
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

test('tabs turn with a finger, scroll to their end, and are asked anew when they are pulled down', async () => {
  const page = await shop.visit('browser', 'index.html');
  await page.waitForSelector(`${shown} .module`);
  await page.click('.app-banner [aria-label="关闭"]');
  await page.waitForSelector('.home-tabs [aria-current] >> text=精选');
  const icons = await page.locator(`${shown} .icons`).boundingBox();
  // The drag runs 60 pixels below the upper edge of the icons. It goes 290 pixels to the left,
  // which brings the next tab.
  const y = (icons?.y ?? 0) + 60;
  await drag(page, [330, y], [40, y]);
  await page.waitForSelector('.home-tabs [aria-current] >> text=生鲜');
  await page.waitForSelector(`${shown} .goods-grid .goods-card`);

  await scrollToEnd(page);
  await page.click('.back-top');
  await page.waitForSelector('.back-top', { state: 'detached' });
  // The button can vanish while the box is still scrolling. The pull below has to begin at the
  // top, where there is nothing left to scroll.
  await page.waitForFunction((shown) => !document.querySelector(`${shown} .pull-down`)?.scrollTop, shown);

  const asked = () => shop.asked('productshow/find_for_you').length;
  const before = asked();
  await drag(page, [190, 250], [190, 560]);
  await page.waitForSelector('text=正在刷新...', { state: 'detached' });
  // A refresh may ask for more than one batch, so the count has to grow but not by a fixed number.
  assert(asked() > before);
  assert.equal(await topOf(page), 0);
});

test('who comes back finds the tab and the goods that he left, and who opens the page afresh begins anew', async () => {
  // The address names 活动, and the shopper then turns to 精选. Coming back must therefore restore the
  // tab he left, not the one in the address.
  const page = await shop.visit('browser', 'index.html?p=9');
  await page.waitForSelector('.home-tabs [aria-current] >> text=活动');
  await turnTo(page, '精选');
  // The modules of this tab come in batches, and its goods after them.
  await scrollToEnd(page);
  // Going 1500 pixels up from the end leaves goods above and below, so neither end of the list can
  // pass for the right place by chance.
  await boxOf(page).evaluate((box) => box.scrollBy(0, -1500));
  await restsAtItsPlace(page);
  const inTheMiddle = () =>
    page.evaluate(() => {
      // Takes the card under the point that is tapped later, with its text and its upper edge.
      // Where there is no card the result is empty.
      const card = document.elementFromPoint(100, 400)?.closest('.paged-list > li');
      return card && [card.textContent, card.getBoundingClientRect().top];
    });
  const left = await inTheMiddle();
  assert(left);
  await page.mouse.click(100, 400);
  await page.waitForURL(/goodDetails/);
  await page.goBack();
  await page.waitForSelector('.home-tabs [aria-current] >> text=精选');
  await page.waitForFunction(
    (name) => document.elementFromPoint(100, 400)?.closest('.paged-list > li')?.textContent === name,
    left[0],
  );
  const [, top] = (await inTheMiddle()) ?? [];
  // A shift of 3 pixels passes and one of 6 does not. If no card is found, top is undefined, the
  // difference is NaN and the check fails.
  assert(Math.abs(Number(top) - Number(left[1])) < 5, `${top} instead of ${left[1]}`);

  await page.click('.tab-bar >> text=分类');
  await page.waitForURL(/sort/);
  // The way through the tab bar opens the page afresh, unlike goBack above, so the list starts at
  // its top.
  await page.click('.tab-bar >> text=首页');
  await page.waitForSelector('.home-tabs [aria-current] >> text=精选');
  await page.waitForSelector(`${shown} .module`);
  assert.equal(await topOf(page), 0);
});

test('a drag on a carousel turns the carousel only', async () => {
  const page = await shop.visit('browser', 'index.html');
  await page.click('.app-banner [aria-label="关闭"]');
  const carousel = await page.waitForSelector(`${shown} .carousel`);
  const box = await carousel.boundingBox();
  assert(box);
  const y = box.y + box.height / 2;
  // One drag forward is followed by two back, so the last goes further back than the first went
  // forward. Even then the tabs must stay where they are.
  for (const [from, to] of [
    [330, 40],
    [40, 330],
    [40, 330],
  ] as const) {
    await drag(page, [from, y], [to, y]);
    // A tab that turned by mistake would need a moment to show it.
    await page.waitForTimeout(500);
    assert.equal(await page.textContent('.home-tabs [aria-current]'), '精选');
  }
});

test('WeChat shares the tab that is in front', async (t) => {
  const shares = (phone: Page, text: string) =>
    phone.waitForFunction((text) => {
      // As long as shareMessage throws, the answer is false and the waiting goes on. Title and
      // description are joined, and only their beginning is compared.
      try {
        const { title, desc } = window.phone.shareMessage();
        return `${title}，${desc}`.startsWith(text);
      } catch {
        return false;
      }
    }, text);
  const phone = await shop.visit('wechat', 'index.html');
  await shares(phone, '精选');
  await turnTo(await frontFrame(phone), '生鲜');
  await shares(phone, '生鲜');

  // The texts of other pages come with the tab bar, which may be later than WeChat is ready.
  t.after(() => shop.mall.next('common/find_column'));
  shop.mall.next('common/find_column', { delay: 1000, always: true });
  // This changes the mall's own data, so the tests that follow see these titles too.
  for (const tab of shop.mall.mall.tabBar) tab.share_title = tab.column_name;
  await shares(await shop.visit('wechat', 'sort.html'), '分类');
});

/** Opens the home page for someone who is in Hangzhou, and turns to its coupons. */
async function visitCoupons(as: 'guest' | 'member'): Promise<Page> {
  // Another page comes first, so that the permission and the position are in place before the home
  // page asks for them.
  const page = await shop.visit('browser', 'rule.html', as);
  await page.context().grantPermissions(['geolocation']);
  await page.context().setGeolocation({ longitude: 120.15, latitude: 30.27 });
  await page.goto(page.url().replace('rule', 'index'));
  await turnTo(page, '领券');
  await page.waitForSelector('.coupon-card');
  return page;
}
/**
 * Counts the claims of all tests in this file so far, so a test compares it with the number it
 * started from.
 */
const claims = () => shop.asked('phone/coupon/addCouponUser').length;

test('a coupon is claimed once, and then leads to where it can be spent', async () => {
  const page = await visitCoupons('member');
  const button = page.locator('.coupon-card', { hasText: '近邻优选' }).first().locator('.button');
  // A coupon of which nothing is left cannot be claimed. The label is part of the text searched
  // for, so 剩余10% does not match.
  assert(await page.locator('.coupon-card', { hasText: '剩余0%' }).first().locator('.button').isDisabled());
  const before = claims();
  await button.click();
  await told(page, '恭喜您，领取优惠券成功！');
  assert.equal(await button.textContent(), '立即使用');
  await button.click();
  await page.waitForURL(/offlineStore\.html\?mid=2\d/);
  // The button was tapped twice, but the second tap led to the store and sent no claim.
  assert.equal(claims(), before + 1);
  await page.goBack();
  await page.waitForSelector('.coupon-card.held >> text=近邻优选');

  // He takes another one on a page of its own, and comes back to this one, which the app has kept.
  const other = page.locator('.coupon-card:not(.held)', { hasText: '近邻优选' }).first();
  const [name = ''] = /近邻优选 · \S+店/.exec(await other.innerText()) ?? [];
  const offered = offeredCoupons(shop.mall.mall).find((coupon) => coupon.coupon_type_name === name);
  // The coupon is taken directly in the mall's data, so the open page sends no request and cannot
  // know of it yet.
  takeCoupon(shop.mall.mall, shop.member(), Number(offered?.id));
  // A browser sends this event with persisted set when it shows a page that it has kept. Here it
  // is sent by hand, and the page has to ask anew which coupons are held.
  await page.evaluate(() => dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })));
  await page.waitForSelector(`.coupon-card.held >> text=${name}`);

  // The first one is the member's already. All goods can be bought with it.
  await page.click('.coupon-card:first-child.held .button');
  await page.waitForSelector('.home-tabs [aria-current] >> text=精选');
});

test('a guest who claims a coupon signs in at once, and finds it claimed when he is back', async () => {
  // The first one is the member's already, and stays his.
  for (const [place, claimed] of [
    [1, 0],
    [2, 1],
  ]) {
    // With n claims before, the first round expects n again, as the coupon is held already, and
    // the second expects n + 1.
    const before = claims();
    const page = await visitCoupons('guest');
    await page.click(`.coupon-card:nth-child(${place}) .button`);
    // No second tap follows the sign-in, so the claim has to be carried through it.
    await submitLogin(page);
    await page.waitForSelector(`.coupon-card:nth-child(${place}).held`);
    assert.equal(claims(), before + Number(claimed));
  }
});

test('a shop without its columns says so, and can be asked again', async () => {
  // With always the failure lasts over any number of attempts, until next is called for the same
  // path without an answer.
  shop.mall.next('common/find_column', { drop: true, always: true });
  const page = await shop.visit('browser', 'index.html');
  await page.waitForSelector('main >> text=加载失败');
  shop.mall.next('common/find_column');
  await page.click('main >> text=重新加载');
  await page.waitForSelector(`${shown} .module`);

  // In the app they are asked for as soon as somebody comes back to the page.
  shop.mall.next('common/find_column', { drop: true, always: true });
  const phone = await shop.visit('app', 'index.html');
  const home = phone.frameLocator('iframe.front');
  await home.locator('main >> text=加载失败').waitFor();
  await home.locator('text=请输入关键字').click();
  await arriveAt(phone, 'search.html');
  shop.mall.next('common/find_column');
  // Coming back is enough here: the modules appear without a tap on 重新加载.
  await pressBack(phone);
  await home.locator(`${shown} .module`).first().waitFor();
});

test('the tab bar leads on from the first moment, whether the mall answers or not', async (t) => {
  // Runs even if a check fails, so the missing columns do not spill over into the next test.
  t.after(() => shop.mall.next('common/find_column'));
  const entries = (page: Page | Frame) => page.locator('.tab-bar button');
  // The promise hands over its resolving function as soon as it is made, so answer is the real one
  // by the time it is called.
  let answer = () => {};
  shop.mall.next('common/find_column', { after: new Promise<void>((done) => (answer = done)), always: true });
  const page = await shop.visit('browser', 'sort.html');
  // Counting starts at zero, so this waits for a sixth mark in the bar while the mall's answer is
  // still held back.
  await page.waitForSelector('.tab-bar i >> nth=5');
  answer();
  await entries(page).first().waitFor();

  // Another tab of the browser, without a network, knows what the mall has said.
  const [first] = shop.mall.mall.tabBar;
  shop.mall.next('common/find_column', { drop: true, always: true });
  // A page in the same context shares its storage, which is how it can know the image although its
  // own question is dropped.
  const other = await page.context().newPage();
  await other.goto(page.url());
  assert.equal(await entries(other).first().locator('img').getAttribute('src'), first?.image);

  // Who has never heard of the mall finds his way all the same. Once he comes back, the mall is asked again.
  const phone = await shop.visit('app', 'cart.html', 'member');
  // The columns are still dropped on this phone, so the entry tapped here cannot come from the
  // mall.
  await (await arriveAt(phone, 'cart.html')).click('.tab-bar >> text=分类');
  await arriveAt(phone, 'sort.html');
  shop.mall.next('common/find_column');
  await (await frontFrame(phone)).click('.tab-bar >> text=购物车');
  await (await arriveAt(phone, 'cart.html')).waitForSelector('.tab-bar img:not([data-lost])');
});

test('a tab brings what it lacks when it is pulled down, and when one tap asks for it', async () => {
  const missing = ['common/find_column_css', 'common/find_product_list'];
  for (const path of missing) shop.mall.next(path, { drop: true, always: true });
  const page = await shop.visit('browser', 'index.html?p=3');
  await page.waitForSelector(`${shown} >> text=加载失败，点击重试`);
  // Its goods are there all the same.
  await page.waitForSelector(`${shown} .paged-list > li`);

  // Only the columns work again. The list of products goes on failing, so the pull brings the
  // modules but not their goods.
  shop.mall.next('common/find_column_css');
  await drag(page, [190, 250], [190, 560]);
  // Two modules lack their goods, and one tap brings both.
  const buttons = page.locator(`${shown} .module .retry`);
  // The second button need not be visible, only present: of the two or more that exist, the next
  // check allows one to be seen.
  await buttons.nth(1).waitFor({ state: 'attached' });
  assert.equal(await buttons.filter({ visible: true }).count(), 1);
  shop.mall.next('common/find_product_list');
  await page.click(`${shown} .module .retry`);
  await page.waitForSelector(`${shown} .module .goods-rows .goods-card`);
  await page.waitForSelector(`${shown} .module .goods-grid .goods-card`);
});

test('WeChat tells whether a member follows the mall, and the banner invites him accordingly', async () => {
  // The page for the rules is opened first, since the browser has to call itself WeChat before the
  // home page loads.
  const page = await shop.visit('browser', 'rule.html', 'member');
  const tools = await page.context().newCDPSession(page);
  const userAgent = `${phoneBrowser.userAgent} MicroMessenger/8.0`;
  await tools.send('Emulation.setUserAgentOverride', { userAgent });
  await page.goto(page.url().replace('rule', 'index'));
  await page.waitForURL(/\/authorise\?/);
  const back = new URL(page.url()).searchParams.get('redirect_uri');
  // The test plays the part of WeChat and returns to the given address with a code. Joining it
  // with & relies on that address having a query already.
  await page.goto(`${back}&code=1`);
  await page.waitForSelector('.app-banner >> text=关注公众号');
  await page.click('.app-banner [aria-label="关闭"]');
  await page.reload();
  // The tabs show that the page is drawn. Counting banners earlier would give 0 even if one were
  // still to come.
  await page.waitForSelector('.home-tabs');
  assert.equal(await page.locator('.app-banner').count(), 0);
});
