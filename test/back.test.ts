/*
 * Checks where back and forward lead: over layers such as sheets and notices, through signing in
 * and paying, and when taps come twice or pages come late. Most tests begin at rule.html and open
 * the page in question from there, so that a known page lies behind it; a step too many then shows
 * by landing there too early. Shell is called inside the pages to open pages and layers without a
 * button. Several checks wait a while and look again, since a second step back would only show
 * with a delay.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { setTimeout as pause } from 'node:timers/promises';
import type { Frame, Page } from 'playwright-core';

import type * as ShellModule from '../src/shell';
import { arriveAt, frontFrame, openSharedShop, pressBack, sees, submitLogin, unlessLeft } from './browser';

/**
 * Exists only in the pages, so it may be used just inside functions that evaluate sends there. The
 * import above brings nothing but its types.
 */
declare const Shell: typeof ShellModule;

/** Honey in two sizes. */
const honey = 'goodDetails.html?id=10205';

const shop = await openSharedShop();

/** Opens a page from a page that lies behind it then. */
async function follow(page: Page, address: string): Promise<Frame> {
  // The page must be at rule.html already; this waits for it and doesn't go there.
  await arriveAt(page, 'rule.html');
  const rules = await frontFrame(page);
  // The address is handed over as an argument, as the function runs in the page and can't see
  // variables of the test. Leaving the page may cut the call short, for which the catch is there.
  await rules.evaluate((address) => Shell.goTo(address), address).catch(unlessLeft);
  return arriveAt(page, address);
}

/** From now on these pages take their time to come. */
const slowDown = (page: Page, ...names: string[]) =>
  page.route(new RegExp(`/(${names.join('|')})\\.html`), async (route) => {
    // Holds the request back for a second and a half and then lets it through unchanged. In that
    // time the old page is still there and can be pressed.
    await pause(1500);
    await route.continue();
  });

/** Taps once more where the mouse is, as quickly as in a double tap. */
async function tapQuickly(page: Page): Promise<void> {
  // A count of 2 makes the browser report the second click of a double click, though no first one
  // was sent here. The mouse isn't moved, so the caller decides where it lands.
  await page.mouse.down({ clickCount: 2 });
  await page.mouse.up({ clickCount: 2 });
}

const openNotice = (frame: Frame) =>
  frame.evaluate(() => Shell.pop_init('notice', true, undefined, '公告').show('放假通知'));

// Neither browser tells of presses on the phone's back button.
for (const setting of ['safari', 'wechat'] as const) {
  // Opens the sheet first and the notice over it. Each press may take away only the upper one, so
  // the sheet has to be visible still after the first press.
  test(`back closes what lies over a page, one after the other, and then leaves it (${setting})`, async () => {
    const page = await shop.visit(setting, 'rule.html');
    const home = await follow(page, 'index.html');
    const sheet = home.getByRole('dialog', { name: '选择城市' });
    const notice = home.getByRole('dialog', { name: '公告' });
    await home.click('.city');
    await sheet.waitFor();
    await openNotice(home);
    await notice.waitFor();
    await pressBack(page);
    await notice.waitFor({ state: 'detached' });
    assert(await sheet.isVisible());
    await pressBack(page);
    await sheet.waitFor({ state: 'detached' });
    // The same frame as at the beginning: the two presses have left the page itself alone.
    assert.equal(await arriveAt(page, 'index.html'), home);

    // What a tap has closed takes no press of its own, and leaves nothing behind the next page.
    await home.click('.city');
    // Closed by its button this time. If the sheet left a step in the history, the second press
    // below would still be at index.html instead of rule.html.
    await sheet.getByRole('button', { name: '关闭' }).click();
    await home.click('.tab-bar >> text=我的');
    await arriveAt(page, 'login.html?redirect=personal.html');
    await pressBack(page);
    await arriveAt(page, 'index.html');
    await pressBack(page);
    await arriveAt(page, 'rule.html');
  });

  // A closed sheet can leave something to go forward to. The next page must take its place, so
  // going forward from sort.html stays at sort.html.
  test(`forward never leads to a page that another has replaced (${setting})`, async () => {
    const page = await shop.visit(setting, 'rule.html');
    const home = await follow(page, 'index.html');
    await home.click('.city');
    await home.getByRole('dialog', { name: '选择城市' }).getByRole('button', { name: '关闭' }).click();
    await home.click('.tab-bar >> text=分类');
    await arriveAt(page, 'sort.html');
    await page.goForward().catch(unlessLeft);
    const sort = await arriveAt(page, 'sort.html');
    await sort.click('.tab-bar >> text=首页');
    await arriveAt(page, 'index.html');
    // One press is enough after three pages of the tab bar, because they replace each other
    // instead of piling up.
    await pressBack(page);
    await arriveAt(page, 'rule.html');
  });

  // The visitor isn't signed in, so buying leads through the login to the checkout. Of the whole
  // way only the product and rule.html may be left in the history.
  test(`nothing of a purchase lies behind or ahead of it, and nothing of signing in (${setting})`, async () => {
    const page = await shop.visit(setting, 'rule.html');
    const product = await follow(page, honey);
    await product.click('.buy-bar >> text=立即购买');
    await product.click('fieldset >> text=500g');
    await product.click('.choice .purposes >> text=确定');
    await submitLogin(await arriveAt(page, `login.html?redirect=${encodeURIComponent(honey)}`));
    const checkout = await arriveAt(page, 'ensurePurchase.html');
    await checkout.click('.way-list >> text=余额支付');
    await checkout.click('.pay-bar >> text=立即付款');
    // Refusing once and paying after all opens and closes a further layer, which must not leave a
    // step behind either.
    await checkout.click('#modal .answers >> text=取消');
    await checkout.click('.pay-bar >> text=立即付款');
    await checkout.click('#modal .answers >> text=确认');
    // The quotes ask for a key with exactly this text.
    for (const digit of '202718') await checkout.click(`.password-sheet .keypad >> text="${digit}"`);
    await sees(page, '恭喜您，支付成功！');
    // What has been paid isn't offered for payment ahead of it either.
    await page.goForward().catch(unlessLeft);
    await sees(page, '恭喜您，支付成功！');
    // One press leads from the paid order to the product, past the checkout and the login.
    await pressBack(page);
    await arriveAt(page, honey);
    await pressBack(page);
    await arriveAt(page, 'rule.html');
  });
}

test('the second tap of a double tap does nothing to what the first one has opened or uncovered', async () => {
  const home = await shop.visit('browser', 'index.html');
  const sheet = home.getByRole('dialog', { name: '选择城市' });
  const notice = home.getByRole('dialog', { name: '公告' });
  // Two layers with what opens them: the sheet has its button on the page, while the notice gets a
  // listener on the tab bar in its own round.
  for (const [layer, lead] of [
    [sheet, home.locator('.city')],
    [notice, home.locator('.tab-bar')],
  ] as const) {
    await lead.waitFor();
    if (layer === notice)
      await lead.evaluate((bar) => {
        const open = () => Shell.pop_init('notice', true, undefined, '公告').show('放假通知');
        bar.addEventListener('click', open);
      });
    // The clicks go to a point 5 pixels inside the corner of what opens the layer, and later ones
    // hit whatever lies over that same point.
    const { x = 0, y = 0 } = (await lead.boundingBox()) ?? {};
    if (layer === sheet) {
      // The first one may have led to this page.
      await home.mouse.move(x + 5, y + 5);
      await tapQuickly(home);
      // Gives a sheet the time to come up, as counting alone would look too early.
      await home.waitForTimeout(300);
      assert.equal(await sheet.count(), 0);
    }
    // The first tap opens the layer, and the second one falls on it or its surroundings a moment
    // later. It must not close it again.
    await home.mouse.dblclick(x + 5, y + 5, { delay: 30 });
    // Closed, it would be gone by then.
    await home.waitForTimeout(500);
    assert(await layer.isVisible());
    // Nor does the second one open it anew, where its button lies below.
    await home.mouse.dblclick(x + 5, y + 5, { delay: 30 });
    // Here the first tap closes the layer, which bares the opening button under the finger. Only
    // if the second tap is ignored does the layer stay away.
    await layer.waitFor({ state: 'detached' });
  }

  // Nor does it press what has come up below the finger. A quick tap at another place is meant.
  await home.evaluate(() => {
    const keys = [...'一二三'].map((key) => {
      const button = document.createElement('button');
      button.textContent = key;
      // Three bars of 60 pixels, from 100 downwards, above everything else: y = 130 meets 一, 190
      // meets 二 and 250 meets 三.
      button.style.cssText = 'position: fixed; left: 0; width: 100%; height: 60px; z-index: 1000';
      button.style.top = `${100 + '一二三'.indexOf(key) * 60}px`;
      return button;
    });
    const [opener] = keys;
    const pressed: string[] = [];
    const press = ({ target }: Event) => {
      pressed.push((target as Element).textContent ?? '');
      document.body.dataset.pressed = pressed.join('');
    };
    // Works once only. The listeners that note a press are added during this first click, so the
    // click itself isn't noted, but a second tap on 一 would be.
    opener?.addEventListener(
      'click',
      () => {
        Shell.pop_init('notice').show('密码');
        for (const key of keys) key.addEventListener('click', press);
      },
      { once: true },
    );
    document.body.append(...keys);
  });
  await home.mouse.dblclick(100, 130, { delay: 30 });
  // Marked as second taps too, but away from the place of the double click, so they count, even
  // twice on 二. The result 二二三 has no 一 in it: the second tap there was dropped.
  for (const y of [190, 190, 250]) {
    await home.mouse.move(100, y);
    await tapQuickly(home);
  }
  assert.equal(await home.getAttribute('body', 'data-pressed'), '二二三');
});

for (const [setting, address] of [
  ['browser', honey],
  ['app', 'rotaryDraw.html'],
] as const) {
  // Both pages have their back button at the same place, so a second tap falls on the button of
  // the page that has just come to light.
  test(`two taps on a page's own back button lead back over one page (${setting})`, async () => {
    const page = await shop.visit(setting, 'rule.html');
    const first = await follow(page, address);
    await first.evaluate(() => Shell.goTo('search.html')).catch(unlessLeft);
    const search = await arriveAt(page, 'search.html');
    const { x = 0, y = 0 } = (await search.locator('[aria-label="返回"]').boundingBox()) ?? {};
    // The point lies 22 pixels inside the button and is used again for the later taps.
    await page.mouse.click(x + 22, y + 22);
    await arriveAt(page, address);
    // In the app the other page slides away first.
    await pause(500);
    await tapQuickly(page);
    // Long enough for a wrong step to rule.html to show before the address is checked.
    await pause(1000);
    await arriveAt(page, address);
    // A single tap of its own does work, so the button was only deaf to the second tap.
    await page.mouse.click(x + 22, y + 22);
    await arriveAt(page, 'rule.html');
  });
}

test('who has sent a link still counts as the one who has brought a guest when that one goes home first', async () => {
  // Each link is opened with no page of the shop behind it, so back has to choose a home. The
  // sender's number goes along, the word undefined is dropped, and an article leads to the list of
  // articles instead of index.html.
  const ways: [from: string, home: string][] = [
    [`${honey}&user_referee=13600010005`, 'index.html?user_referee=13600010005'],
    [`${honey}&user_referee=undefined`, 'index.html'],
    ['mallInforDetail.html?id=302&user_referee=88', 'mallInformation.html?user_referee=88'],
    ['rule.html?refer=1&user_referee=88', 'index.html?user_referee=88'],
  ];
  for (const [address, home] of ways) {
    const page = await shop.visit('browser', address);
    await page.getByRole('button', { name: '返回' }).first().click();
    await arriveAt(page, home);
  }
});

test('back leads home from a page behind which nothing lies, whatever has lain over it', async () => {
  const first = await shop.visit('safari', 'rule.html');
  await arriveAt(first, 'rule.html');
  // Listens before the window is opened, so that its page can't be missed.
  const opened = first.context().waitForEvent('page');
  // Void keeps the new window from being returned, as evaluate would try to hand the result over
  // to the test.
  await first.evaluate((address) => void window.open(address), honey);
  const page = await opened;
  const product = await arriveAt(page, honey);
  // A layer that has been opened and closed must not pass for a page to go back to; otherwise the
  // button would stay on the product.
  await openNotice(product);
  await product.click('[role=dialog] >> [aria-label=关闭]');
  await product.click('.goods-bar .back');
  await arriveAt(page, 'index.html');
});

for (const setting of ['browser', 'wechat'] as const) {
  test(`back leads one page back, however often it is pressed before that is there (${setting})`, async () => {
    const page = await shop.visit(setting, 'rule.html');
    const home = await follow(page, 'index.html');
    await home.evaluate((address) => Shell.goTo(address), honey).catch(unlessLeft);
    const product = await arriveAt(page, honey);
    // Set only now, when index.html has been loaded once, so that it delays just the pages still
    // to come.
    await slowDown(page, 'index', 'search');
    // Neither a call nor a page further on that is still to come keeps anybody here.
    await product.evaluate(() => {
      location.href = 'tel:057112345678';
    });
    await pause(100);
    // Calling a number opens no page. If it counted as leaving, the page would ignore the back
    // button from then on.
    assert.equal(await product.evaluate(() => Shell.isLeaving.value), false);
    await product.evaluate(() => {
      const press = () => document.querySelector<HTMLElement>('.goods-bar .back')?.click();
      Shell.goTo('search');
      // Both presses, after 100 and 400 milliseconds, come well before the search page or
      // index.html can arrive, which take 1500. Together they may lead only to index.html, not on
      // to rule.html.
      for (const time of [100, 400]) setTimeout(press, time);
    });
    await arriveAt(page, 'index.html');
    // A second step back would have shown by now.
    await pause(500);
    await arriveAt(page, 'index.html');
  });

  test(`an order goes to the new address, also when somebody goes back before the form does (${setting})`, async () => {
    const page = await shop.visit(setting, 'rule.html', 'member');
    const product = await follow(page, honey);
    await product.click('.buy-bar >> text=立即购买');
    await product.click('fieldset >> text=500g');
    await product.click('.choice .purposes >> text=确定');
    // Waits until the place for the address is ready to be tapped, then goes by way of the address
    // list to the form for a new one.
    await (await arriveAt(page, 'ensurePurchase.html')).click('.place:not(.waiting)');
    await (await arriveAt(page, 'shoppingAddress.html?flag=1')).click('text=新增地址');
    const editor = await arriveAt(page, 'makeAddress.html?id=-2&flag=1');
    await editor.click('text=请选择地区');
    for (const name of ['广东省', '广州市', '越秀区']) await editor.click(`.entries >> text=${name}`);
    await editor.fill('[aria-label="详细地址"]', '新路 1 号');
    await editor.fill('[aria-label="收货人"]', '小满');
    await editor.fill('[aria-label="手机号码"]', '13900010099');
    // The pages behind the form have been loaded at normal speed before; only coming back to them
    // is slow.
    await slowDown(page, 'shoppingAddress', 'ensurePurchase');
    await editor.click('text=保存地址');
    await editor.waitForSelector('text=保存成功');
    // The form is about to go back by itself, and this press comes in between. The two must end at
    // the checkout, with the new address in it.
    await pressBack(page);
    const checkout = await arriveAt(page, 'ensurePurchase.html');
    await checkout.waitForSelector('.place >> text=新路 1 号');
  });
}

test('a form leads back once, also in an old browser where the phone’s own button was pressed first', async () => {
  const page = await shop.newVisitor('browser', 'member');
  // Has to be in place before the first page loads, hence a new visitor and the visit by hand
  // below. Without window.navigation the pages must manage as in a browser that lacks it.
  await page.context().addInitScript(() => Object.defineProperty(window, 'navigation', { value: undefined }));
  await page.goto(`${shop.mall.url}/dist/rule.html`);
  const messages = await follow(page, 'message.html');
  await messages.evaluate(() => Shell.goTo('feedback')).catch(unlessLeft);
  const form = await arriveAt(page, 'feedback.html');
  await slowDown(page, 'message');
  await form.fill('textarea', '字可以再大一点');
  await form.click('text=提交');
  await form.waitForSelector('text=提交成功');
  await pressBack(page);
  // As long as message.html is held back, so that a second step, to rule.html, would have had time
  // to begin.
  await pause(1500);
  await arriveAt(page, 'message.html');
});
