/*
 * Checks in a browser that the shop stays usable in windows too low for its layout: 812 by 375 for
 * a phone on its side, and 375 by 340 once a keyboard has come up. Where something lies out of
 * sight, the sideways tests move a finger instead of scrolling by script, so that the screen and
 * the list inside it take turns as they would for a member. One shop serves these tests, so what
 * one of them changes there, such as a payment password, stays for those after it.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { fits } from '../mall/data/members';
import { codeAfter } from '../mall/visit';
import { drag, openSharedShop, told, until } from './browser';

const shop = await openSharedShop();

/** A phone held sideways. */
async function sideways(address: string): Promise<Page> {
  const page = await shop.newVisitor('browser', 'member');
  await page.setViewportSize({ width: 812, height: 375 });
  await page.goto(`http://shop.localhost:${shop.mall.port}/dist/${address}`);
  return page;
}

/** Draws a finger over the page, and waits until that rests. */
async function swipe(page: Page, way: 'up' | 'down'): Promise<void> {
  await (way === 'up' ? drag(page, [400, 330], [400, 130]) : drag(page, [400, 130], [400, 330]));
  let last = '';
  // The reading joins the scrollTop of the page's elements into one string, so a movement of the
  // screen counts as well as one of a list inside it. `last` starts empty and cannot match the
  // first reading, so rest means two equal readings about 100 ms apart.
  await until('the page comes to rest', async () => {
    const before = last;
    last = await page.evaluate(() => [...document.querySelectorAll('*')].map((box) => box.scrollTop).join());
    await page.waitForTimeout(100);
    return before === last;
  });
}

const isInSight = (page: Page, selector: string) =>
  page
    .locator(selector)
    .first()
    .evaluate((element) => {
      // Asks what lies at the middle of the element. Outside the window elementFromPoint gives
      // null, and under a cover it gives the cover; contains is false for both, so a covered
      // element counts as out of sight.
      const { left, top, width, height } = element.getBoundingClientRect();
      return element.contains(document.elementFromPoint(left + width / 2, top + height / 2));
    });

async function swipeTo(page: Page, selector: string, way: 'up' | 'down'): Promise<void> {
  // Looks before it swipes, so nothing moves if the element is in sight already. After 12 swipes
  // it fails instead of going on for ever.
  for (let swipes = 0; !(await isInSight(page, selector)); swipes += 1) {
    assert(swipes < 12, `${selector} cannot be reached`);
    await swipe(page, way);
  }
}

test('on a phone held sideways the screen scrolls first, then its list, and back again to the tabs', async () => {
  const page = await sideways('order.html?key=0');
  const list = page.locator('section:not([inert]) > .pull-down');
  await list.locator('.order-card').first().waitFor();
  const asked = () => shop.asked('phone/order/find_order').length;
  const before = asked();

  await swipe(page, 'up');
  const { top, bottom } = await list.evaluate((box) => box.getBoundingClientRect());
  // The title bar is 95 high.
  assert.deepEqual([top, bottom].map(Math.round), [95, 375], 'the list has the whole screen');
  assert.equal(await list.evaluate((box) => box.scrollTop), 0);
  await swipe(page, 'up');
  assert(await list.evaluate((box) => box.scrollTop > 0));

  await swipeTo(page, '.tab-strip .tab', 'down');
  assert.equal(asked(), before, 'what leads back to the tabs asks for nothing');
  await drag(page, [400, 200], [400, 360]);
  await until('at the head of all a pull asks anew', () => asked() > before);
});

test('on a phone held sideways a form is filled in and sent', async () => {
  const page = await sideways('exchange.html');
  await page.waitForSelector('.purse b:text("1240")');
  await swipeTo(page, 'section:not([inert]) input', 'up');
  await page.locator('section:not([inert]) input').first().fill('20');
  await swipeTo(page, 'section:not([inert]) button:text-is("确定")', 'up');
  await page.locator('section:not([inert]) button:text-is("确定")').tap();
  await told(page, '兑换成功');
});

test('on a phone held sideways a member sets his payment password', async () => {
  const page = await sideways('modifyPsw.html?type=secpwd');
  const code = await codeAfter(shop.mall, () => page.tap('button:text("获取验证码")'));
  await told(page, '短信已发到');
  await page.fill('input', code);
  await page.tap('text=下一步');
  // A tap fails where something lies over the key, or over the button.
  for (const key of '012345012345') await page.tap(`.keypad >> text="${key}"`);
  await page.tap('text=确定');
  await told(page, '设置二级密码成功');
  // The twelve taps were one password of six digits, typed and then repeated, so the mall must
  // keep something that fits those six.
  assert(fits('012345', shop.member().paypassword ?? ''));
});

test('while somebody types on a phone held upright, whose keyboard lowers the window, the page keeps its form', async () => {
  const page = await shop.visit('browser', 'stock.html', 'member');
  const password = page.locator('section:not([inert]) section:not([inert]) input').last();
  await password.tap();
  await page.setViewportSize({ width: 375, height: 340 });
  await password.scrollIntoViewIfNeeded();
  assert(await isInSight(page, '.own-stock > .tab-strip'));
  assert(await password.evaluate((field) => field === document.activeElement));
});
