/*
 * Drives the demo pages in browser windows against one shared shop and compares what they show
 * with what was tapped, typed or scanned. Each test opens windows of its own, waits until the page
 * has reached a state, and only then asserts. In the app and in WeChat the shop's page sits in a
 * frame, so these tests work with two handles: the outer window and the frame that arriveAt gives.
 * The members of the mall outlive a single test, which is why the last test first removes accounts
 * that came from WeChat.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Frame } from 'playwright-core';
import { testAccount } from '../src/demos/test-account';
import type * as ShellModule from '../src/shell';
import { arriveAt, frontFrame, openSharedShop, told, unlessLeft, until } from './browser';

/**
 * Exists only as a global of the page, so it may be used only inside callbacks that evaluate runs
 * there; in Node it would throw a ReferenceError.
 */
declare const Shell: typeof ShellModule;

const shop = await openSharedShop();

test('a clip plays with sound or stops at a tap', async () => {
  const page = await shop.visit('browser', '1_video.html');
  // Picks two plain booleans, because a video element itself can't be handed from the page to
  // Node.
  const state = () =>
    page.evaluate(() => {
      const { paused, muted } = document.querySelector('video') as HTMLVideoElement;
      return { paused, muted };
    });
  // The clip starts by itself and without sound: the first tap stops it while it is still muted,
  // and the second one plays it with sound.
  await until('the clip to play', async () => !(await state()).paused);
  await page.click('video');
  assert.deepEqual(await state(), { paused: true, muted: true });
  await page.click('video');
  assert.deepEqual(await state(), { paused: false, muted: false });
});

test('two developers chat, and read what they wrote as text', async () => {
  const [one, other] = await Promise.all([1, 2].map(() => shop.visit('browser', '1_websocket1.html')));
  assert(one && other);
  // Both connections must be open before anything is written, or the lines counted below would
  // depend on which page was quicker.
  for (const page of [one, other]) await page.waitForSelector('text=Info: WebSocket connection opened.');
  await one.press('#chat', 'Enter');
  for (let number = 1; number <= 26; number += 1) {
    await one.fill('#chat', `<b>${number}</b>`);
    await one.press('#chat', 'Enter');
  }
  // Matches visible text, so a page that took the line for markup would show a bare 26 and this
  // would time out.
  await other.waitForSelector('text=<b>26</b>');
  const lines = await other.locator('#console p').allInnerTexts();
  // Of 26 lines a page keeps the last 25: number 1 and the notice of the connection have dropped
  // out, so the oldest is 2.
  assert.deepEqual([lines.length, lines[0]], [25, '<b>2</b>']);
  assert.equal(await one.inputValue('#chat'), '');
});

test('lists grow at their end, and a tab begins anew; a strip of tabs and its content follow each other', async () => {
  const page = await shop.visit('browser', '1_tabs.html');
  const items = (tab: string) => page.locator(`#${tab} li`).allInnerTexts();
  const scrollToEnd = () => page.locator('#tab1').evaluate((body) => body.scrollTo(0, body.scrollHeight));
  assert.equal((await items('tab1')).length, 10);
  await scrollToEnd();
  await until('ten more', async () => (await items('tab1')).length === 20);
  // Each batch of ten counts from 0 again, so the twentieth item, at index 19, is number 9 of the
  // second batch.
  assert.equal((await items('tab1'))[19], 'tab1__9');
  await page.click('text=选项二');
  assert.equal((await items('tab2'))[0], 'tab2__0');
  await page.click('text=选项一');
  // Ten and not twenty: the batch that scrolling had added is gone after a visit to the other tab.
  assert.equal((await items('tab1')).length, 10);

  const carousel = await shop.visit('browser', '1_carousel.html');
  // Polls, because the strip may still be scrolling. An element is in view when it lies between
  // the left and right edges of its parent, with one pixel allowed for fractions.
  const isInView = (selector: string) =>
    until(selector, () =>
      carousel.locator(selector).evaluate((element) => {
        const { left, right } = element.getBoundingClientRect();
        const box = element.parentElement?.getBoundingClientRect();
        return box && left >= box.left - 1 && right <= box.right + 1;
      }),
    );
  await carousel.click('text=版块5');
  await isInView('text=slider5');
  // Panels count from 0, so seven widths lead to the eighth: at a width of 375 that is 2625
  // pixels.
  await carousel
    .locator('#content')
    .evaluate((content) => content.scrollTo({ left: 7 * content.clientWidth }));
  await carousel.waitForSelector('.active:text-is("版块8")');
  await isInView('text=版块8');
});

test('the scanner of the app is started, lit and cancelled, and tells what kind of code it has read', async () => {
  const phone = await shop.visit('app', 'snap1.html');
  // The scanner belongs to the phone around the page, while the buttons that steer it belong to
  // the page, hence the two handles.
  const page = await arriveAt(phone, 'snap1.html');
  await page.click('text=开始扫描');
  await phone.waitForSelector('.scanner');
  await page.click('text=开启/关闭闪光灯');
  await phone.waitForSelector('.scanner.lit');
  await page.click('text=取消扫描');
  await phone.waitForSelector('.scanner', { state: 'detached' });
  // The code is the same in all three rounds, so only the type can change the words; code128
  // stands for a type that the page has no name for.
  for (const [type, shown] of [
    ['qr', 'QR: abc'],
    ['ean13', 'EAN13: abc'],
    ['code128', '未知: abc'],
  ] as const) {
    await page.click('text=开始扫描');
    await phone.selectOption('.scanner [name=type]', type);
    await phone.fill('.scanner [name=code]', 'abc');
    await phone.click('text=识别');
    await page.waitForSelector(`#dialog >> text=${shown}`);
    await page.click('#dialog >> text=确定');
  }
});

test('the mock-up says what was touched', async () => {
  const page = await shop.newVisitor('browser', 'member');
  // Now and then a browser tells of its first frame as of a new size, with which the shop's own measure returns.
  await page.addInitScript(() => addEventListener('resize', (event) => event.stopImmediatePropagation()));
  await page.goto(`${shop.mall.url}/dist/test.html`);
  // nth counts from 0, as do the spots: the third button reports number 2.
  await page.click('.part3 .spots button >> nth=2');
  await told(page, '2 part3');
  await page.click('.part1 img');
  await told(page, 'image/t/1.jpg');
  // The root font size is the width over 3.2, here 375 / 3.2 = 117.19; rounding both sides to 117
  // leaves fractions out of it.
  const rem = await page.evaluate(() => Number.parseFloat(document.documentElement.style.fontSize));
  assert.equal(Math.round(rem), Math.round(375 / 3.2));
  const pictures = page.locator('.mockup img');
  const sizes = await pictures.evaluateAll((all) => all.map((one) => (one as HTMLImageElement).naturalWidth));
  // A picture that has not loaded has a natural width of 0, so this also proves that all 24 have
  // arrived.
  assert.deepEqual(sizes, Array(24).fill(375));
});

const memberOn = (frame: Frame) => frame.evaluate(() => Shell.phoneUser.value?.user_account);
/**
 * The call can take the frame to another page, which makes evaluate reject; unlessLeft is there
 * for that case.
 */
const getPhoneUser = (frame: Frame) => frame.evaluate(() => window.getPhoneUser()).catch(unlessLeft);

test('developers try signing in through WeChat, which nobody does by a link', async () => {
  const weChat = await shop.visit('wechat', 'wx.html?unionid=somebody');
  const guest = await arriveAt(weChat, 'wx.html?unionid=somebody');
  await guest.waitForSelector('text=微信登录');
  await guest.evaluate(() => {
    window.set_userLogin();
    window.set_userLogin();
  });
  assert.equal(await guest.locator('text=绑定已有账号').count(), 2);

  // The first call leads to WeChat and back, the second takes what it has told.
  await getPhoneUser(guest);
  // The drafts were added by script, so their absence tells a fresh page from the old one. The
  // frame is looked up on each try, and an error while pages change counts as not yet.
  const isBack = async () =>
    (await frontFrame(weChat)).evaluate(() => !document.querySelector('.bind-draft'));
  await until('WeChat to lead back', () => isBack().catch(() => false));
  const returned = await arriveAt(weChat, 'wx.html?unionid=somebody');
  // Coming back signs nobody in; only the next call of getPhoneUser does.
  assert.equal(await memberOn(returned), undefined);
  await getPhoneUser(returned);
  const joined = await memberOn(returned);
  assert.match(joined ?? '', /^wx/);
  // The unionid in the address has to count for nothing: the new account begins with wx, and no
  // request has carried "somebody".
  assert.equal(
    shop.asked('find_wechat_user_new').some(({ params }) => params.unionid === 'somebody'),
    false,
  );
  assert.equal(await returned.evaluate(() => localStorage.getItem('secondPswExist')), 'false');

  // What the page asks while it goes gets no answer.
  const isLoadedAnew = returned.waitForNavigation();
  await returned.evaluate(() => location.reload()).catch(unlessLeft);
  await isLoadedAnew;
  await until('the test account', async () => {
    const frame = await arriveAt(weChat, 'wx.html?unionid=somebody');
    await getPhoneUser(frame);
    return (await memberOn(frame)) === testAccount.user_account;
  });
});

test('who comes back from WeChat to the test page is signed in there, and it stays as it is', async () => {
  // Removes earlier accounts with a unionid, so that signing in below can't fall back on one.
  // Deleting from a Map while walking through it is allowed.
  for (const { unionid, id } of shop.mall.mall.members.values())
    if (unionid && id !== 1) shop.mall.mall.members.delete(id);
  const address = 'wx.html?user_referee=13600010005';
  const weChat = await shop.visit('wechat', address);
  await (await arriveAt(weChat, address)).evaluate(() => Shell.toLogin()).catch(unlessLeft);
  await weChat.click('text=同意');
  // until gives back the first truthy value, here the frame in which the member is known.
  const page = await until('a member', async () => {
    const frame = await arriveAt(weChat, address);
    return (await memberOn(frame)) ? frame : undefined;
  });
  // The browser notes how a page was opened: one that had reloaded itself would say "reload" here.
  const [visit] = await page.evaluate(() =>
    performance.getEntriesByType('navigation').map((one) => one.toJSON()),
  );
  assert.equal(visit.type, 'navigate');
});
