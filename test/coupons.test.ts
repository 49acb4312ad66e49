/*
 * Follows coupons from the coupon centre, where guests and members take them, to the member's own
 * list, where they are sorted into unused, used and expired. Each step is checked on the page and,
 * where it matters, by the number of claims sent to the mall. Mall, member and request log are
 * shared by all tests and keep what earlier ones did, so claims are compared with a count taken
 * shortly before, and coupons are picked by their present state.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { heldCoupons, offeredCoupons, takeCoupon } from '../mall/data/coupons';
import { arriveAt, openSharedShop, settings, submitLogin, told, unlessLeft } from './browser';

const shop = await openSharedShop();
const member = shop.member();

/**
 * Counts requests, so a refused claim counts too; `held` reads the mall's data instead.
 */
const claims = () => shop.asked('phone/coupon/add_coupon_user').length;
const held = () => heldCoupons(shop.mall.mall, member).map(({ coupon_id }) => coupon_id);

test('a guest looks at the coupons, and signs in only to take one', async () => {
  for (const [place, setting] of settings.slice(0, 2).entries()) {
    const before = claims();
    const phone = await shop.visit(setting, 'coupon.html');
    const centre = await arriveAt(phone, 'coupon.html');
    // The first round takes card 2, the second card 3: by then the member holds the former, which
    // no longer offers itself to be taken.
    const card = `[aria-hidden=false] .coupon-card:nth-child(${place + 2})`;
    await centre.click(`${card} >> text=立即领取`);
    const login = await arriveAt(phone, 'login.html?redirect=coupon.html');
    await submitLogin(login);
    const back = await arriveAt(phone, 'coupon.html');
    await back.waitForSelector(`${card}.held >> text=立即使用`);
    assert.equal(claims(), before + 1);

    // The reload can cut off the very call that starts it, so a rejection goes to `unlessLeft`.
    await back.evaluate(() => location.reload()).catch(unlessLeft);
    await (await arriveAt(phone, 'coupon.html')).waitForSelector(`${card}.held`);
    assert.equal(claims(), before + 1);
  }
});

test('a coupon is taken once, and leads to what it is for', async () => {
  const page = await shop.visit('browser', 'coupon.html', 'member');
  const tile = page.locator('.platform-coupons li', { hasText: '满 199 元使用' });
  const before = claims();
  shop.mall.next('phone/coupon/add_coupon_user', { refuse: '活动太火爆，请稍后再试' });
  await tile.locator('button').click();
  await told(page, '活动太火爆，请稍后再试');
  await tile.locator('button').click();
  await told(page, '恭喜您，领取优惠券成功！');
  await tile.locator('text=已领取').waitFor();
  // One refused and one accepted request make two.
  assert.equal(claims(), before + 2);
  assert.equal(
    await page.locator('.platform-coupons li', { hasText: '已领完' }).locator(':disabled').count(),
    1,
  );
  await tile.locator('button').click();
  await page.waitForURL('**/index.html');
  await page.goBack();

  await page.click('text=商家优惠券');
  const shopCoupon = page.locator('[aria-hidden=false] .coupon-card', { hasText: '仅限此店铺使用' }).first();
  // The mall has given it to him, and its answer is lost.
  shop.mall.next('phone/coupon/add_coupon_user', { lose: true });
  await shopCoupon.locator('text=立即领取').click();
  await shopCoupon.locator('text=立即使用').waitFor();
  await told(page, '恭喜您，领取优惠券成功！');
  // Counted only now, since the test leaves open how many requests the lost answer costs. Using a
  // held coupon must add none.
  const sent = claims();
  await shopCoupon.locator('text=立即使用').click();
  await page.waitForURL(/store\.html\?id=\d+$/);
  assert.equal(claims(), sent);
});

test('what does not arrive in the coupon centre can be asked for again', async () => {
  shop.mall.next('common/find_coupon', { drop: true, always: true });
  const page = await shop.visit('browser', 'coupon.html');
  await page.waitForSelector('.nothing >> text=加载失败');
  // One button asks for all of it.
  await page.waitForSelector('.missing', { state: 'hidden' });
  // Called without an answer to give, this ends the lasting drop, so the retry gets through.
  shop.mall.next('common/find_coupon');
  await page.click('.nothing >> text=重新加载');
  await page.waitForSelector('.platform-coupons li');
  await page.waitForSelector('.coupon-card');
});

test('a member finds his coupons by what has become of them', async () => {
  const { mall } = shop.mall;
  const ids = offeredCoupons(mall).map(({ id }) => id);
  // The filter is done before the first coupon is taken, so the chosen ids stay fixed while
  // `held()` grows.
  for (const id of ids.filter((id) => !held().includes(id)).slice(-12)) takeCoupon(mall, member, id);
  const isOpen = ({ is_use, coupon_end_time }: { is_use: number; coupon_end_time: number }) =>
    is_use === 1 && coupon_end_time > Date.now();
  const open = heldCoupons(mall, member).filter(isOpen);
  assert(open.length > 10);
  const [soon] = open;
  assert(soon);
  // One hour ahead: when the tab is drawn slightly less is left, such as 00:59:52, which the
  // pattern below accepts. After more than a minute it would read 00:58 and fail. The coupon
  // remains open, so `open.length` still holds.
  soon.coupon_end_time = Date.now() + 3600_000;

  const page = await shop.visit('browser', 'userCoupon.html?tab=2', 'member');
  const tab = page.locator('.tab-pager > [aria-hidden=false]');
  await tab.locator('.own-coupon >> text=已过期').waitFor();
  assert.equal(await tab.locator('button:enabled').count(), 1, 'only the way to the coupon centre');
  await page.click('.tab-strip >> text=已使用');
  await tab.locator('.own-coupon .button >> text=已使用').waitFor();

  await page.click('.tab-strip >> text=未使用');
  await tab.locator('text=/还剩00:59:\\d\\d/').waitFor();
  await page.waitForFunction(
    (count) => document.querySelectorAll('[aria-hidden=false] .own-coupon').length === count,
    open.length,
  );
  await tab.locator('.own-coupon', { hasText: '指定产品' }).first().click();
  await page.waitForURL(/goodDetails\.html\?id=\d+$/);
});

test('who has no coupon is led to the coupon centre, also within another app', async () => {
  const page = await shop.newVisitor('browser', 'member');
  const own = heldCoupons(shop.mall.mall, member);
  // Empties the array in place, which reaches the page only because `heldCoupons` hands out the
  // mall's own list. The same array is refilled before going back.
  const kept = own.splice(0);
  await page.goto(`${shop.mall.url}/dist/userCoupon.html?wxapp=1`);
  await page.waitForSelector('text=暂无优惠券，请前往');
  assert.deepEqual([await page.title(), await page.locator('.title-bar').count()], ['我的优惠券', 0]);
  await page.click('text=前往领券中心');
  await page.waitForURL('**/coupon.html?wxapp=1');
  await page.waitForSelector('.platform-coupons li');
  assert.deepEqual([await page.title(), await page.locator('.title-bar').count()], ['领券中心', 0]);

  // He finds what he has taken there when he comes back.
  own.push(...kept);
  await page.goBack();
  await page.waitForSelector('.own-coupon');
});
