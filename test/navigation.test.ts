/*
 * Drives a real browser through the shop's pages against one running mall and checks where a
 * visitor lands after opening, leaving or going back from a page. A test usually makes a visit in
 * some setting, waits with `arriveAt` for the expected address, and acts in the frame that this
 * returns, since in the app each place may live in a frame of its own. Steps must wait for arrival
 * before the next press, or a press would reach the page that is being left. The mall's sessions,
 * request log and `tamper` hook are shared by all tests here, so counts are compared with an
 * earlier reading.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { setTimeout as pause } from 'node:timers/promises';
import type { Frame } from 'playwright-core';
import { runtimeMarker } from '../src/platform/runtime';
import type * as ShellModule from '../src/shell';
import {
  addressIn,
  arriveAt,
  openSharedShop,
  phoneBrowser,
  pressBack,
  settings,
  submitLogin,
  unlessLeft,
  until,
} from './browser';

/**
 * `Shell` exists in the page alone. Functions given to `evaluate` are sent there as source text,
 * so they can use `Shell` but no variable of the test, except what is passed as an argument.
 */
declare const Shell: typeof ShellModule;

/**
 * The tests run one after another against this single mall. Clearing its sessions therefore ends
 * those of every page still open, which is why the tests make their visits anew.
 */
const shop = await openSharedShop();

/**
 * Moves by the page's own `toPage`. `void` keeps `evaluate` from waiting for its result, and as
 * the move can destroy the page before `evaluate` answers, the failure is handed to `unlessLeft`.
 */
const open = (frame: Frame, address: string) =>
  frame.evaluate((address) => void Shell.toPage('', '', address), address).catch(unlessLeft);

test('the app keeps the pages of the tab bar, and refreshes them when they are shown again', async () => {
  const phone = await shop.visit('app', 'index.html', 'member');
  const home = await arriveAt(phone, 'index.html');
  await home.click('.tab-bar >> text=购物车');
  const cart = await arriveAt(phone, 'cart.html');
  // The mark lives in this document's body and the new `cart_init` in its script state, so both
  // would be gone if the cart were loaded afresh. A later '1' thus proves two things: the document
  // was kept, and its refresh ran when it was shown.
  await cart.evaluate(() => {
    document.body.dataset.refreshed = '0';
    Shell.offer({
      cart_init: () => {
        document.body.dataset.refreshed = '1';
      },
    });
  });

  await open(cart, 'index');
  // Compares the frame objects themselves: a new web view with the same address would bring
  // another object and fail. Home must also still be the view with the key 'launch'.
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
  // Waits here, unlike the direct reading of the campaign's colour above, because the bar may
  // change a moment after the page has arrived. Going back must bring the campaign's colour again,
  // though nothing opens that page anew.
  await phone.waitForFunction(() => window.phone.statusBar().background === '#FFFFFF');
  await pressBack(phone);
  await phone.waitForFunction(() => window.phone.statusBar().background === '#af002b');
});

test('in the app, back shows the places that one came from, however many there were of one kind', async () => {
  const phone = await shop.visit('app', 'index.html', 'member');
  let page = await arriveAt(phone, 'index.html');
  const products = [10201, 10202, 10203, 10204].map((id) => `goodDetails.html?id=${id}`);
  // Twelve places: a store, four products and the cart, then the same six again. As each address
  // occurs twice, going back can't rely on an address to tell one place from another.
  const way = ['store.html?id=4', ...products, 'cart.html', 'store.html?id=4', ...products, 'cart.html'];
  for (const address of way) {
    await open(page, address);
    page = await arriveAt(phone, address);
  }
  /** Beside home and the other five of the tab bar. */
  const views = async () => (await phone.evaluate(() => window.phone.views().length)) - 6;
  // With twelve places opened, fewer than twelve views may exist beyond the six permanent ones.
  // Some places must therefore be opened again on the way back, which the loop below walks in
  // full.
  assert((await views()) < way.length, 'a phone does not bear a web view for each');
  // Not every phone has a back button.
  await page.click('[aria-label="返回"]');
  // The click has already left the last cart, so eleven places remain, from product 10204 back to
  // the first store. Each is awaited before the next press; the eleventh press leads home.
  for (const address of way.slice(0, -1).reverse()) {
    await arriveAt(phone, address);
    await pressBack(phone);
  }
  await arriveAt(phone, 'index.html');

  await open(await arriveAt(phone, 'index.html'), 'goodDetails?id=10201');
  await open(await arriveAt(phone, 'goodDetails.html?id=10201'), 'cart');
  await (await arriveAt(phone, 'cart.html')).click('.tab-bar >> text=首页');
  await arriveAt(phone, 'index.html');
  // The way was home, product, cart, then the home tab. Choosing a tab must drop the product's
  // view, so the count beyond the six falls to 0. It is polled, since the view may close after
  // home has arrived.
  await until('nothing lies before a page of the tab bar', async () => (await views()) === 0);
});

test('in the app, back leads once to a list that has taken the place of what was chosen on it', async () => {
  const cards = ['p=vipList', 'p=vipGood&id=3', 'p=vipList'];
  // Who has shipped goods comes to his orders, and goes back for the next goods.
  const goods = ['retail&f=1', 'confirm&f=1', 'order&f=1'].map((type) => `p=cloudstore&type=${type}`);
  // In the first case the third page equals the first, so the list would lie twice in a row and
  // one press must pass both, to home. In the second the orders differ from the list of goods, so
  // one press leads to that list. Both arrays hold three entries; the empty defaults are there for
  // the types.
  for (const [[list = '', chosen = '', next = ''], before] of [
    [cards, 'index.html'],
    [goods, `pubIndex.html?${goods[0]}`],
  ] as const) {
    const phone = await shop.visit('app', 'index.html', 'member');
    await open(await arriveAt(phone, 'index.html'), `pubIndex?${list}`);
    await open(await arriveAt(phone, `pubIndex.html?${list}`), `pubIndex?${chosen}`);
    const page = await arriveAt(phone, `pubIndex.html?${chosen}`);
    // 'replace' puts the next page in the place of the chosen one, so the chosen one must not turn
    // up on the way back.
    await page.evaluate((next) => Shell.goTo(`pubIndex?${next}`, 'replace'), next).catch(unlessLeft);
    await arriveAt(phone, `pubIndex.html?${next}`);
    await pressBack(phone);
    await arriveAt(phone, before);
  }
});

for (const setting of ['browser', 'wechat'] as const) {
  // Covers two ways to lose the session: signing out on the settings page, and a session that ends
  // at the mall while the browser still holds its credentials. In both, back from the login page
  // must skip the member's pages, which would only ask for a login again.
  test(`behind the login page lies home, when the member's own pages have closed (${setting})`, async () => {
    const page = await shop.visit(setting, 'index.html', 'member');
    await (await arriveAt(page, 'index.html')).click('.tab-bar >> text=我的');
    await open(await arriveAt(page, 'personal.html'), 'setting');
    const own = await arriveAt(page, 'setting.html');
    await own.click('text=退出当前账户');
    await own.click('#dialog .answers >> text=确定');
    await arriveAt(page, 'login.html');
    await pressBack(page);
    await arriveAt(page, 'index.html');

    const other = await shop.visit(setting, 'index.html', 'member');
    await (await arriveAt(other, 'index.html')).click('.tab-bar >> text=我的');
    const centre = await arriveAt(other, 'personal.html');
    // Lets the page finish its own requests first. One still under way when the sessions are
    // cleared could be refused and bring the login page before the tap on the cart, with another
    // redirect.
    await centre.waitForLoadState('networkidle');
    shop.mall.mall.sessions.clear();
    await centre.click('.tab-bar >> text=购物车');
    await arriveAt(other, 'login.html?redirect=cart.html');
    await pressBack(other);
    await arriveAt(other, 'index.html');
  });
}

test('two quick presses on the back button leave the app, two slow ones do not', async () => {
  const phone = await shop.visit('app', 'index.html');
  const home = await arriveAt(phone, 'index.html');
  // Its time passes as the test says, so that presses are quick on a slow machine too.
  await phone.clock.install();
  // The clock can only be moved forward, so the stopping point lies a minute ahead of now. From
  // there time passes by `runFor` alone.
  await phone.clock.pauseAt(Date.now() + 60_000);
  const press = async () => {
    await pressBack(phone);
    // The page hears of it, and then the phone of what the page wants.
    for (const _ of [1, 2]) await phone.clock.runFor(50);
  };
  // The first press shows the hint. With 100 ms run by each press and 2000 ms between them, the
  // second comes about 2100 ms after the first, too late to quit, and counts as a first press
  // again. The third follows after some 100 ms and quits.
  await press();
  await home.waitForSelector('.toast >> text=再按一次退出应用');
  await phone.clock.runFor(2000);
  await press();
  assert.equal(await phone.evaluate(() => window.phone.hasQuit), false);
  await press();
  assert.equal(await phone.evaluate(() => window.phone.hasQuit), true);
});

test('the app prepares the tabs, those of members only for a member', async () => {
  const tabs = { guest: ['sort', 'videoList'], member: ['cart', 'message', 'personal', 'sort', 'videoList'] };
  for (const as of ['guest', 'member'] as const) {
    const phone = await shop.visit('app', 'index.html', as);
    const prepared = () =>
      phone.evaluate(() => window.phone.views().flatMap(({ key, isShown }) => (isShown ? [] : [key])));
    // Waits for at least the expected number of hidden, loaded views; the exact comparison below
    // then catches one too many, such as a member's tab made for a guest. Home is shown, so it is
    // in neither list.
    await phone.waitForFunction(
      (count) =>
        window.phone.views().filter(({ isShown, isLoading }) => !isShown && !isLoading).length >= count,
      tabs[as].length,
    );
    assert.deepEqual((await prepared()).sort(), tabs[as]);
  }
});

for (const setting of settings) {
  test(`a guest who signs in for a page finds no form behind it (${setting})`, async () => {
    const page = await shop.visit(setting, 'index.html');
    const home = await arriveAt(page, 'index.html');
    const toOrders = () => open(home, 'order?key=1');
    // The target's own query is encoded, so `order.html?key=1` travels as one value. Unencoded,
    // `key=1` after a further `&` or `?` could be mistaken for a part of the login page's address.
    const login = 'login.html?redirect=order.html%3Fkey%3D1';
    await toOrders();
    await arriveAt(page, login);
    // The first round gives up at the form, the second signs in. After both, a single press must
    // reach home, so neither the abandoned form nor the used one may stay in the history.
    await pressBack(page);
    await open(await arriveAt(page, 'index.html'), 'order?key=1');
    const form = await arriveAt(page, login);
    await submitLogin(form);
    await arriveAt(page, 'order.html?key=1');
    await pressBack(page);
    await arriveAt(page, 'index.html');
  });
}

for (const setting of [...settings, 'safari'] as const) {
  test(`behind a purchase for which a guest had to sign in lies the product, however late its pictures come (${setting})`, async () => {
    const product = 'goodDetails.html?id=10205';
    const page = await shop.visit(setting, 'rule.html');
    await open(await arriveAt(page, 'rule.html'), product);
    const choice = await arriveAt(page, product);
    for (const name of [
      '.buy-bar >> text=立即购买',
      'fieldset >> text=500g',
      '.choice .purposes >> text=确定',
    ])
      await choice.click(name);
    const login = await arriveAt(page, `login.html?redirect=${encodeURIComponent(product)}`);
    // `come` gets the promise's resolver, which runs at once in the constructor, so it is set
    // before any request can wait for it.
    let come = () => {};
    const pictures = new Promise<void>((resolve) => {
      come = resolve;
    });
    // Holds back all requests to the file host until `come()` is called. It is set before the
    // login is sent, so the checkout page arrives while its pictures are still missing and can't
    // finish loading.
    await page.route(`http://files.localhost:${shop.mall.port}/**`, async (route) => {
      await pictures;
      await route.continue();
    });
    await submitLogin(login);
    // To ask a page for anything counts as a tap on it.
    const isThere = () => page.frames().some((frame) => frame.url().endsWith('/ensurePurchase.html'));
    await until('checkout', isThere);
    // The pictures are let through only once checkout stands in a frame. From there one press must
    // lead to the product and the next to the page before it, with no login form and no second
    // copy of the product between.
    come();
    await arriveAt(page, 'ensurePurchase.html');
    await pressBack(page);
    await arriveAt(page, product);
    await pressBack(page);
    await arriveAt(page, 'rule.html');
  });
}

test('a press on the back button closes what was shown last, and leaves the page when nothing covers it', async () => {
  for (const setting of ['app', 'browser'] as const) {
    const page = await shop.visit(setting, 'index.html');
    const home = await arriveAt(page, 'index.html');
    // A browser hears of the phone's button as of this key.
    const press = () => (setting === 'app' ? pressBack(page) : page.keyboard.press('Escape'));
    await home.click('.city');
    const sheet = home.getByRole('dialog', { name: '选择城市' });
    await sheet.waitFor();
    // Opens a second layer over the city sheet, so that the order of closing shows: the first
    // press must take the notice and leave the sheet, the second takes the sheet, and home is
    // still in front.
    await home.evaluate(() => Shell.pop_init('notice', true, undefined, '公告').show('放假通知'));
    const notice = home.getByRole('dialog', { name: '公告' });
    await notice.waitFor();
    await press();
    await notice.waitFor({ state: 'detached' });
    assert(await sheet.isVisible());
    await press();
    await sheet.waitFor({ state: 'detached' });
    assert.equal(await arriveAt(page, 'index.html'), home);
  }
});

test('a button that leads to another page does its work once, however late that page comes', async () => {
  const page = await shop.visit('browser', 'login.html?redirect=rule.html');
  await page.route('**/rule.html', async (route) => {
    await pause(500);
    await route.continue();
  });
  await page.fill('[aria-label=手机号]', '13857126021');
  await page.fill('[aria-label=登录密码]', 'lumvia2027');
  // The mall's log also holds logins of earlier tests, so the test compares the count before and
  // after.
  const signIns = () => shop.asked('user_login').length;
  const before = signIns();
  // Presses submit every 20 ms while the next page is held back for 500 ms, which gives some 25
  // presses after the login is answered. The timer ends with the document. One login request in
  // all is allowed.
  await page.evaluate(() => {
    setInterval(() => document.querySelector<HTMLElement>('[type=submit]')?.click(), 20);
  });
  await arriveAt(page, 'rule.html');
  assert.equal(signIns(), before + 1);
});

test('a tap on the tab bar is no way past a page that is coming', async () => {
  const page = await shop.visit('browser', 'index.html');
  await page.route('**/search.html', async (route) => {
    await pause(500);
    await route.continue();
  });
  await page.waitForSelector('.tab-bar button');
  // The move and the taps on all tabs happen in one call, so no navigation can finish between
  // them. If a tap won, the page would end on that tab and `search.html` would never arrive.
  await page.evaluate(() => {
    Shell.goTo('search');
    for (const tab of document.querySelectorAll<HTMLElement>('.tab-bar button')) tab.click();
  });
  await arriveAt(page, 'search.html');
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
    // The refused call removes the stored credentials even though its error is silenced, yet the
    // page stays, as `rule.html` needs no member. That nothing happens can't be awaited, hence the
    // fixed pause before the address is checked again.
    assert.equal(await session(), null);
    await page.waitForTimeout(700);
    await arriveAt(page, 'rule.html?a=1');
    // The same call without a handler for its error: now the refusal leads to the login page, with
    // the present address as the way back.
    await frame.evaluate(() => void Shell.find_userbyid(1));
    await arriveAt(page, 'login.html?redirect=rule.html%3Fa%3D1');

    // On a page that needs a member, even a silenced refusal leads to the login page.
    const other = await shop.visit(setting, 'order.html?key=1', 'member');
    const orders = await arriveAt(other, 'order.html?key=1');
    shop.mall.mall.sessions.clear();
    await orders.evaluate(() => Shell.find_userbyid(1).catch(Shell.unlessSilent));
    await arriveAt(other, 'login.html?redirect=order.html%3Fkey%3D1');
  });
}

test("the app takes newer code from the mall's site only when the mall has signed it", async () => {
  // Tells by the protocol where the running script came from: `blob:` for code that the loader
  // took from the mall's site, `http:` for the code used instead. With no script at all, `new
  // URL('')` throws, so the test can't pass by accident.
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
    // Flips the lowest bit of byte 100 in one file, for example 0x61 to 0x60, and leaves its
    // length and all other files as they are. A change in a script or in the list of digests must
    // each be enough to refuse the newer code.
    shop.mall.tamper = (file, bytes) => {
      if (file !== spoilt) return bytes;
      const changed = Buffer.from(bytes);
      changed[100] = (changed[100] ?? 0) ^ 1;
      return changed;
    };
    assert.equal(await source(), 'http:', spoilt);
  }
});

test('a link to a screen that this client does not have says so, and leads back', async () => {
  const visitor = await shop.visit('browser', 'service.html', 'member');
  await arriveAt(visitor, 'service.html');
  await open(visitor.mainFrame(), 'pubIndex?p=summerSale');
  await visitor.waitForSelector('text=没有找到这个页面');
  await visitor.click('text=返回 >> visible=true');
  await arriveAt(visitor, 'service.html');
});

test("links to the mall's own site stay in the app, also to a page that only the site has", async () => {
  const phone = await shop.visit('app', 'index.html');
  const home = await arriveAt(phone, 'index.html');
  const site = `http://shop.localhost:${shop.mall.port}/dist`;
  // An address on the mall's own host becomes a screen of the app: `summer.html?day=2` turns into
  // `p=summer` with the rest of the query kept. Each round returns home, so the `home` frame can
  // be used for the next.
  for (const [address, leadsTo] of [
    [`${site}/summer.html?day=2`, 'pubIndex.html?p=summer&day=2'],
    ['pubIndex?p=trainReg', 'pubIndex.html?p=trainReg'],
  ] as const) {
    await open(home, address);
    await (await arriveAt(phone, leadsTo)).getByRole('button', { name: '返回' }).click();
    await arriveAt(phone, 'index.html');
  }
  // As a plain link it leads there, too.
  assert.equal(await home.evaluate(() => Shell.toPage(null, '', 'summer.html', 1)), 'pubIndex.html?p=summer');
  // The bare address of the site, without a page, counts as home, and must bring the kept home
  // view to the front instead of a new one.
  await open(home, 'search');
  await open(await arriveAt(phone, 'search.html'), site);
  assert.equal(await arriveAt(phone, 'index.html'), home);
});

test("the operator's other sites work within the app, which leaves them alone", async () => {
  const page = await shop.newVisitor('agents', 'store');
  const tools = await page.context().newCDPSession(page);
  const userAgent = `${phoneBrowser.userAgent} ${runtimeMarker}/1.0`;
  // Has to be in force before `goto`, so that the page's scripts find the app's marker in the user
  // agent from their first line on.
  await tools.send('Emulation.setUserAgentOverride', { userAgent });
  await page.goto(addressIn('agents', 'index.html', shop.mall.port).whole);
  await page.click('.city');
  const sheet = page.getByRole('dialog', { name: '选择城市' });
  await sheet.waitFor();
  // The app takes the phone's back button, and goes back in the web view's history.
  await pressBack(page);
  await sheet.waitFor({ state: 'detached' });
  await page.tap('.goods-card');
  await page.waitForURL(/goodDetails\.html\?id=/);
  await page.click('[aria-label=返回]');
  await arriveAt(page, 'index.html');
  await page.click('.tab-bar >> text=分类');
  await arriveAt(page, 'sort.html');
});

test("the mall's own sites show its pages within theirs; nobody else does, or runs its scripts", async () => {
  const { port } = shop.mall;
  const page = await shop.newVisitor('browser');
  for (const [host, isShown] of [
    ['health', true],
    ['files', false],
    ['stranger', false],
  ] as const) {
    await page.goto(`http://${host}.localhost:${port}/around`);
    // A browser fires `load` for a refused frame too, having put an error page there, so the event
    // merely says that the outcome is settled. The frame's address then tells whether the page was
    // shown.
    await page.evaluate((address) => {
      const frame = document.createElement('iframe');
      frame.src = address;
      document.body.append(frame);
      return new Promise((loaded) => frame.addEventListener('load', loaded));
    }, `http://shop.localhost:${port}/dist/rule.html`);
    assert.equal(page.frames()[1]?.url().endsWith('/rule.html'), isShown, host);
  }
  const script = { url: `http://shop.localhost:${port}/dist/js/shell.js` };
  // The loop ended on the `stranger` host, and the page still stands there. The promise rejects
  // when the script element reports an error, so a script that loads would fail the test.
  await assert.rejects(page.addScriptTag(script));
});
