import assert from 'node:assert/strict';
import { after, afterEach, before, test } from 'node:test';
import type { Frame } from 'playwright-core';
import type * as ShellModule from '../src/shell';
import { arriveAt, openShop, type Shop, settings } from './browser';

declare const Shell: typeof ShellModule;

let shop: Shop;
before(async () => {
  shop = await openShop();
});
after(() => shop.close());
afterEach(() => Promise.all(shop.browser.contexts().map((context) => context.close())));

const open = (frame: Frame, address: string) =>
  frame.evaluate((address) => void Shell.toPage('', '', address), address);

test('the app keeps the pages of the tab bar, and refreshes them when they are shown again', async () => {
  const phone = await shop.visit('app', 'index.html', 'member');
  const home = await arriveAt(phone, 'index.html');
  await home.click('.tab-bar >> text=购物车');
  const cart = await arriveAt(phone, 'cart.html');
  await cart.evaluate(() => {
    document.body.dataset.refreshed = '0';
    Shell.offer({
      cart_init: () => {
        document.body.dataset.refreshed = '1';
      },
    });
  });

  await open(cart, 'index');
  assert.equal(await arriveAt(phone, 'index.html'), home);
  assert.equal(await phone.evaluate(() => window.phone.front()?.key), 'launch');
  await home.click('.tab-bar >> text=购物车');
  assert.equal(await arriveAt(phone, 'cart.html'), cart);
  await cart.waitForSelector('body[data-refreshed="1"]');
  const { background, text } = await phone.evaluate(() => window.phone.statusBar());
  assert.deepEqual({ background, text }, { background: '#FFFFFF', text: 'dark' });

  await open(cart, 'act817');
  const campaign = await arriveAt(phone, 'act817.html');
  assert.equal((await phone.evaluate(() => window.phone.statusBar())).background, '#af002b');
  await open(campaign, 'search');
  await arriveAt(phone, 'search.html');
  await phone.waitForFunction(() => window.phone.statusBar().background === '#FFFFFF');
});

test('two quick presses on the back button leave the app, two slow ones do not', async () => {
  const phone = await shop.visit('app', 'index.html');
  const home = await arriveAt(phone, 'index.html');
  const press = () => phone.evaluate(() => window.phone.pressBack());
  await press();
  await home.waitForSelector('.toast >> text=再按一次退出应用');
  await phone.waitForTimeout(2100);
  await press();
  assert.equal(await phone.evaluate(() => window.phone.hasQuit), false);
  await press();
  await phone.waitForFunction(() => window.phone.hasQuit);
});

for (const setting of settings) {
  test(`pages open by their address, and send a guest to sign in where they need a member (${setting})`, async () => {
    await arriveAt(await shop.visit(setting, 'rule.html'), 'rule.html');
    const visitor = await shop.visit(setting, 'index.html?user_referee=88');
    const home = await arriveAt(visitor, 'index.html?user_referee=88');
    assert.equal(await home.evaluate(() => Shell.$_GET.user_referee), '88');
    await home.waitForSelector('.goods-card');

    const guest = await shop.visit(setting, 'order.html?key=1');
    await arriveAt(guest, 'login.html?redirect=order.html%3Fkey%3D1');
    const member = await shop.visit(setting, 'order.html?key=1', 'member');
    await arriveAt(member, 'order.html?key=1');
  });

  test(`a session that the mall has ended leads to the login page where one is needed (${setting})`, async () => {
    const page = await shop.visit(setting, 'rule.html?a=1', 'member');
    const frame = await arriveAt(page, 'rule.html?a=1');
    const session = () => frame.evaluate(() => localStorage.getItem('phoneCredentials'));
    assert(await session());
    shop.mall.mall.sessions.clear();
    // Nobody has asked for what this page learns by itself.
    await frame.evaluate(() => Shell.find_userbyid(1).catch(Shell.unlessSilent));
    assert.equal(await session(), null);
    await page.waitForTimeout(700);
    await arriveAt(page, 'rule.html?a=1');
    await frame.evaluate(() => void Shell.find_userbyid(1));
    await arriveAt(page, 'login.html?redirect=rule.html%3Fa%3D1');

    const other = await shop.visit(setting, 'order.html?key=1', 'member');
    const orders = await arriveAt(other, 'order.html?key=1');
    shop.mall.mall.sessions.clear();
    await orders.evaluate(() => Shell.find_userbyid(1).catch(Shell.unlessSilent));
    await arriveAt(other, 'login.html?redirect=order.html%3Fkey%3D1');
  });
}

test("the app takes newer code from the mall's site only when the mall has signed it", async () => {
  const source = async () => {
    const phone = await shop.visit('app', 'index.html');
    const home = await arriveAt(phone, 'index.html');
    await home.waitForSelector('.goods-card');
    // The page's own script is the last that the loader has put there; libraries come later, when they are needed.
    return home.evaluate(() => {
      const scripts = [...document.scripts].filter(({ src }) => !src.includes('/library_'));
      return new URL(scripts[scripts.length - 1]?.src ?? '').protocol;
    });
  };
  assert.equal(await source(), 'blob:');
  for (const spoilt of ['js/shell.js', 'js/page_index.js', 'digests.txt']) {
    shop.mall.tamper = (file, bytes) => {
      if (file !== spoilt) return bytes;
      const changed = Buffer.from(bytes);
      changed[100] = (changed[100] ?? 0) ^ 1;
      return changed;
    };
    assert.equal(await source(), 'http:', spoilt);
  }
});
