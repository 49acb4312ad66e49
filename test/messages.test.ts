/*
 * Drives the mall in a real browser and checks the message page and the page that frames outside
 * addresses, comparing what is on screen with what the mall's records hold. The tests share one
 * shop and one member record, `own`, which they change directly to make news arrive; the hook
 * before each test puts its messages back. Answers that the mall is to refuse are queued just
 * before the step that asks for them. Since a step may put another document in front, the frame is
 * taken anew from `arriveAt` after moving.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import type * as ShellModule from '../src/shell';
import { addressIn, arriveAt, openSharedShop, pressBack, told, unlessLeft, until } from './browser';

/**
 * Only the type is known here. The callback handed to `evaluate` runs inside the page, where the
 * global of this name has to exist.
 */
declare const Shell: typeof ShellModule;

const shop = await openSharedShop();
const own = shop.member();
/**
 * Taken before any test runs, and as a deep copy, so that marking or deleting through `own` cannot
 * reach it.
 */
const sent = structuredClone({ notices: own.notices, dynamics: own.dynamics });
// Cloned again for every test, or the first test would spoil the copy for the next.
// `Object.assign` swaps the two lists but keeps the `own` object itself, to which the shop's
// reference stays valid.
beforeEach(() => Object.assign(own, structuredClone(sent)));

/** Waits for the numbers on the tabs of the message page and on the tab bar, in this order. */
const counts = (frame: Frame, ...numbers: string[]) =>
  frame.waitForFunction(
    (numbers) =>
      [...document.querySelectorAll('.badge-count')].map((badge) => badge.textContent).join() === numbers,
    numbers.join(),
  );

/**
 * A locator looks afresh at each use, so it can be made before the message is there. The title
 * matches as part of the item's text.
 */
const unread = (frame: Frame, title: string) => frame.locator(`li:has-text("${title}") [aria-label="未读"]`);

test('messages are marked and deleted, and the numbers follow on every page', async () => {
  const phone = await shop.visit('app', 'index.html', 'member');
  const home = await arriveAt(phone, 'index.html');
  // The home page has a single number, the total. The message page below has one for each tab and
  // then the total: 2 + 2 + 1 = 5.
  await counts(home, '5');
  await home.click('.tab-bar >> text=消息');
  const messages = await arriveAt(phone, 'message.html');
  await counts(messages, '2', '2', '1', '5');

  await messages.click('.tab-strip >> text=动态');
  await messages.click('text=编辑');
  // Nothing is ticked yet, so a hint comes instead of a change.
  await messages.click('text=标记已读');
  await told(messages, '请选择需要标记的消息!');
  await messages.click('li:has-text("签到提醒") .mark');
  // The refusal holds for one request. The tick must outlive it, because the next click marks the
  // message without choosing it again.
  shop.mall.next('phone/dynamic/update_dynamic', { refuse: '系统繁忙' });
  await messages.click('text=标记已读');
  await told(messages, '系统繁忙');
  await messages.click('text=标记已读');
  await told(messages, '标记成功');
  await counts(messages, '2', '1', '1', '4');
  // This is the frame from before the message page was opened. It was not loaded again, so the new
  // total must have reached it from the other page.
  await counts(home, '4');

  await messages.click('text=编辑');
  await messages.click('text=全选');
  // What is ticked on one tab is not there to be deleted on another.
  await messages.click('.tab-strip >> text=物流');
  await messages.click('text=编辑');
  await messages.click('text=全选');
  await messages.click('.actions >> text=删除');
  await messages.waitForSelector('text=确定删除这些信息吗?');
  // The pattern wants the whole text, since the question in the dialog contains the same word as
  // its button.
  await messages.click('#dialog >> text=/^确定$/');
  await messages.waitForSelector('text=暂无物流信息');
  // A tab with nothing unread has no badge at all, so three numbers remain: 2 + 1 = 3.
  await counts(messages, '2', '1', '3');
  await counts(home, '3');
  assert.deepEqual(
    own.dynamics.filter(({ type }) => type === 3),
    [],
  );
  // All messages of the first tab had been ticked too; that these are still here shows that the
  // deletion kept to the tab in front.
  assert.equal(own.dynamics.length, 14);
});

for (const where of ['browser', 'app'] as const) {
  test(`an opened message is read when the member comes back to his list (${where})`, async () => {
    const page = await shop.visit(where, 'message.html?key=1', 'member');
    let messages = await arriveAt(page, 'message.html?key=1');
    await unread(messages, '会员日').waitFor();
    await messages.click('text=会员日');
    const details = await arriveAt(page, 'messageDetails.html?id=2');
    await details.waitForSelector('text=亲爱的用户');
    // The mall learns of it, and of news that have come meanwhile the member does.
    await until('it is read', () => own.dynamics.find(({ id }) => id === 2)?.is_read);
    // Put straight into the mall's record while the details are open, so the list can learn of it
    // only by asking again on return.
    own.dynamics.push({ ...sent.dynamics[0], id: 90, title: '新活动', create_time: Date.now() } as never);
    await details.click('[aria-label=返回]');
    messages = await arriveAt(page, 'message.html?key=1');
    await unread(messages, '新活动').waitFor();
    // `count` does not wait. The wait for the new message above shows that the list is already the
    // refreshed one.
    assert.equal(await unread(messages, '会员日').count(), 0);
    // One message was read and one has come, so the second tab stays at 2 and the total at 5.
    await counts(messages, '2', '2', '1', '5');

    await messages.click('.tab-strip >> text=通知');
    await messages.click('text=当季土蜂蜜开售');
    await arriveAt(page, 'goodDetails.html?id=10205');
    await pressBack(page);
    messages = await arriveAt(page, 'message.html?key=1');
    // Opening the notice takes the first tab from 2 to 1 and the total from 5 to 4.
    await counts(messages, '1', '2', '1', '4');
    await unread(messages, '当季土蜂蜜开售').waitFor({ state: 'detached' });
  });
}

test('a notice that cannot be read leaves the others, and a friend’s request leads to its payment', async () => {
  // The JSON breaks off in the middle and cannot be parsed, yet the notice is unread and counts as
  // such.
  own.notices.unshift({ id: 80, mould_id: 2, is_read: 0, create_time: Date.now(), content: '{"data":[' });
  const content = JSON.stringify({ data: [{ title: '今天照常发货', url: '' }] });
  own.notices.unshift({ id: 81, mould_id: 2, is_read: 0, create_time: Date.now(), content });
  // The first request for the list fails, so the page has to offer another try before anything can
  // be shown.
  shop.mall.next('phone/dynamic/find_notice', { refuse: '系统繁忙' });
  const page = await shop.visit('browser', 'message.html', 'member');
  await page.waitForSelector('.nothing >> text=系统繁忙');
  await page.click('text=重新加载');
  await page.waitForSelector('text=当季土蜂蜜开售');
  assert.equal(await page.locator('.message').count(), 4);
  // It leads nowhere, and is read all the same.
  await page.click('text=今天照常发货');
  // Two notices were unread and two were added, which makes 4; reading number 81 leaves 3, the
  // broken one among them. The total is 3 + 2 + 1 = 6.
  await counts(page.mainFrame(), '3', '2', '1', '6');
  assert.equal(own.notices.find(({ id }) => id === 81)?.is_read, 1);
  await page.click('text=吴惊蛰请你帮忙付一笔订单');
  const payment = await arriveAt(
    page,
    'donePayment.html?order_number=20270108000016&pay_money=39.9&user_id=6&notice_id=2',
  );
  await payment.waitForSelector('text=慷慨付款');
  await payment.click('[aria-label=返回]');
  const messages = await arriveAt(page, 'message.html');
  await messages.waitForSelector('li:has-text("好友代付") >> text=已查看');
});

/** Opens an outside address as any link of the mall does. */
async function openOutside(page: Page, address: string): Promise<Frame> {
  const opener = await arriveAt(page, 'aboutUs.html');
  // Going away can destroy the page before `evaluate` has answered, and the call then rejects
  // although the step worked. `unlessLeft` receives that rejection.
  await opener.evaluate((address) => Shell.goTo(address), address).catch(unlessLeft);
  // Encoded, so that an address with its own `?` and `&` remains a single parameter.
  return arriveAt(page, `thirdParty.html?extraPageUrl=${encodeURIComponent(address)}`);
}

for (const where of ['browser', 'older browser', 'app'] as const) {
  test(`an outside page is shown, and back leads to where one was (${where})`, async () => {
    const setting = where === 'app' ? 'app' : 'browser';
    const page = await shop.newVisitor(setting, 'member');
    // An init script runs before the page's own scripts in every document, so the code under test
    // finds no Navigation API from its first line on.
    if (where === 'older browser')
      await page.addInitScript(() => Object.defineProperty(window, 'navigation', { value: undefined }));
    // The outside world, which knows three pages.
    await page.context().route('http://outside.example/**', (route) => {
      // The path without its slash is the number: `/3` is answered with page 3, whose link leads
      // to `/4`.
      const place = Number(new URL(route.request().url()).pathname.slice(1));
      return route.fulfill({
        contentType: 'text/html',
        body: `<p style="margin-top: 80px">page ${place}</p><a href="/${place + 1}" id="next">on</a><a href="/9" target="_blank">beside</a>`,
      });
    });
    await page.goto(addressIn(setting, 'setting.html', shop.mall.port).whole);
    await (await arriveAt(page, 'setting.html')).click('text=关于我们');
    const viewer = await openOutside(page, 'http://outside.example/1');
    const outside = viewer.frameLocator('iframe');
    // Three clicks lead from page 1 to page 4 inside the frame. Each adds to the history, which a
    // plain step back would merely undo one by one.
    for (const place of [1, 2, 3]) {
      await outside.getByText(`page ${place}`).waitFor();
      await outside.locator('#next').click();
    }
    await outside.getByText('page 4').waitFor();
    assert.equal(await viewer.innerText('.host bdi'), 'outside.example');
    // The wait has to begin before the click, or the new page could open unnoticed. In the app the
    // value is false and there is nothing to close.
    const beside = setting === 'browser' && page.context().waitForEvent('page');
    await outside.getByText('beside').click();
    if (beside) await (await beside).close();

    // Taken elsewhere it stays there, and does not lead back.
    const control = viewer.getByLabel('返回');
    const box = await control.boundingBox();
    assert(box);
    // Pressed at 20, 20 within the control and released at 120, 320, so the control has to move by
    // 100 and 300.
    await page.mouse.move(box.x + 20, box.y + 20);
    await page.mouse.down();
    await page.mouse.move(box.x + 120, box.y + 320, { steps: 4 });
    await page.mouse.up();
    const moved = await control.boundingBox();
    assert.deepEqual(
      [moved?.x, moved?.y].map(Math.round as never),
      [box.x + 100, box.y + 300].map(Math.round),
    );
    // Letting go after the drag must not count as a tap, which would have left the viewer.
    await outside.getByText('page 4').waitFor();
    // A tap without movement leaves the viewer in one go, past all four outside pages.
    await control.click();
    const about = await arriveAt(page, 'aboutUs.html');
    await about.click('[aria-label=返回]');
    await arriveAt(page, 'setting.html');
    // In the app nothing would have told whose page lay over all others.
    assert.equal(page.context().pages().length, 1);
  });
}

test('the viewer opens web pages only, gives a session to the operator’s sites only, and runs no article', async () => {
  const page = await shop.newVisitor('browser', 'member');
  const open = (address: string) =>
    page.goto(
      `http://shop.localhost:${shop.mall.port}/dist/thirdParty.html?extraPageUrl=${encodeURIComponent(address)}`,
    );
  await open('javascript:top.broken=1');
  await page.waitForSelector('text=无法打开该链接');

  const framed = async (address: string) => {
    await open(address);
    return page.locator('iframe').getAttribute('src');
  };
  const sister = `http://health.localhost:${shop.mall.port}/dist/`;
  assert.match(
    (await framed(`${sister}goodDetails.html?id=3`)) ?? '',
    /\/transfer\.html\?userAccount=1385.*token=\w+/,
  );
  assert.equal(await page.title(), 'Vantaro 健康');
  assert.equal(await page.isVisible('.host'), false);
  // The operator's address stands merely in the query of a foreign one. The address is framed
  // unchanged, with no token added.
  assert.equal(await framed(`http://outside.example/?${sister}`), `http://outside.example/?${sister}`);

  shop.mall.asked.length = 0;
  // Listening starts before the page is opened, as the request may go out before `open` returns.
  const asked = page.waitForRequest('**/relay.localhost:*/**');
  const address = `http://weixin.localhost:${shop.mall.port}/s/honey?from=1`;
  await open(address);
  const request = await asked;
  assert.ok(request.url().endsWith(`/${address}`));
  // Header names arrive in lower case, hence `useraccount`. The relay is asked without the
  // member's session.
  assert.deepEqual([request.headers().token, request.headers().useraccount], [undefined, undefined]);
  const article = page.frameLocator('iframe');
  await article.getByText('原文见 https://weixin.example/s/honey').waitFor();
  // The article is on show by now, so a script in it that set `broken` on the top window would
  // have left its trace.
  assert.equal(await page.evaluate(() => 'broken' in window), false);
});
