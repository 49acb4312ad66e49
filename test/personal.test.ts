/*
 * Drives the member's centre in a browser, against one mall that every test here shares. A test
 * logs a member in, either by putting stored records into a new page with visitAs or by filling in
 * the login form, then acts through the visible names of buttons. It checks the outcome on the
 * page and, in places, in the member's record inside the mall. Troubled answers are arranged per
 * request path with shop.mall.next, before the action that sends the request. Records and
 * arrangements outlive a test, so a change to either can reach the tests further down.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import { addressIn, arriveAt, logIn, openSharedShop, type Setting, submitLogin } from './browser';

const shop = await openSharedShop();

const password = 'lumvia2027';
const newcomer = '13600010002';
const richest = '13600010004';
const usual = '13857126021';

/**
 * Returns the mall's own object, not a copy: tests read it again after an action to see what the
 * mall booked, and write to it to change what the page will be told. An unknown account fails here
 * and not later as undefined.
 */
function member(account: string) {
  const found = [...shop.mall.mall.members.values()].find(({ user_account }) => user_account === account);
  assert(found);
  return found;
}

/** Opens a page for one of the mall's members. */
async function visitAs(account: string, address = 'personal.html', setting: Setting = 'browser') {
  const page = await shop.newVisitor(setting);
  const records = await logIn(shop.mall, { account, password });
  // Has to be registered before goto, because an init script runs ahead of the page's own scripts
  // and the page must find the member already logged in. The records go in as an argument, since
  // the function is sent to the browser without its surrounding scope.
  await page.addInitScript((records) => {
    // The script runs again on every load. Keeping what is already stored lets values the page has
    // written since survive a reload.
    for (const { name, value } of records) if (!localStorage.getItem(name)) localStorage.setItem(name, value);
  }, records);
  await page.goto(addressIn(setting, address, shop.mall.port).whole);
  return { page, frame: await arriveAt(page, address) };
}

const titles = (frame: Frame | Page) => frame.locator('.centre-card h2').allInnerTexts();
/**
 * A locator is looked up afresh at each use, so the same call works before and after a reload.
 */
const balance = (frame: Frame | Page, title: string) =>
  frame.locator('.wallet button', { hasText: title }).locator('b');

test('a newcomer and a member of the highest level find what is theirs', async () => {
  const { page: first } = await visitAs(newcomer);
  // Reading the titles and counting buttons do not wait for anything, so the page must have
  // settled first; otherwise a count of 0 could merely mean "not yet".
  await first.getByRole('button', { name: '入驻申请' }).waitFor();
  assert.deepEqual(await titles(first), ['我的订单', '我的优惠券', '我的钱包', '必备工具']);
  for (const name of ['更多服务', '每日签到', '领取分红', '二维码', '代理商入口'])
    assert.equal(await first.getByRole('button', { name }).count(), 0, name);

  const { page } = await visitAs(richest);
  await page.getByText('充值货款').waitFor();
  await page.getByRole('button', { name: '日排行榜' }).waitFor();
  assert.equal(await page.getByRole('button', { name: '入驻申请' }).count(), 0);
  // Listening starts before the click, since a request sent at once would otherwise be missed.
  const [request] = await Promise.all([
    page.waitForRequest(/transfer\.html/),
    page.getByRole('button', { name: '代理商入口' }).click(),
  ]);
  const { hostname, searchParams } = new URL(request.url());
  assert.deepEqual(
    [
      hostname,
      searchParams.get('userAccount'),
      searchParams.get('userid'),
      searchParams.get('token')?.length,
    ],
    ['agent.localhost', richest, String(member(richest).id), 48],
  );
});

test("in the app the agents' site stands within the mall, which leads back", async () => {
  const { page, frame } = await visitAs(richest, 'personal.html', 'app');
  await frame.getByRole('button', { name: '代理商入口' }).click();
  // This address contains a colon and slashes, so it is encoded below to stay one value within the
  // viewer's query.
  const site = `http://agent.localhost:${shop.mall.port}/dist/`;
  const viewer = await arriveAt(page, `thirdParty.html?extraPageUrl=${encodeURIComponent(site)}`);
  const agents = viewer.frameLocator('iframe');
  await agents.locator('.tab-bar >> text=我的').click();
  await agents.getByRole('button', { name: '我的云仓' }).waitFor();
  assert.equal(await agents.getByText('返回主商城').count(), 0);
  await viewer.getByLabel('返回商城').click();
  // Strict equality on the Frame object: the way back must end in the very frame that was left,
  // not in another one showing the same address.
  assert.equal(await arriveAt(page, 'personal.html'), frame);
});

test('amounts stay hidden until their owner wants to see them, and follow a claimed dividend', async () => {
  const own = member(usual);
  const { page } = await visitAs(usual);
  assert.equal(await balance(page, '现金红包').innerText(), '****');
  await page.getByRole('button', { name: '显示金额' }).click();
  await balance(page, '今日收益').getByText('12.8').waitFor();
  // Taken as a number now, because own is live and its balance changes with the claim.
  const before = own.user_balance;
  shop.mall.next('phone/option/user_option_info', { lose: true });
  await page.getByRole('button', { name: '领取分红' }).click();
  await page.getByText('恭喜您,成功领取6.20元期权分红！').waitFor();
  await balance(page, '现金红包')
    .getByText(String(before + 6.2))
    .waitFor();
  // The dividend goes to the cash balance alone: today's earnings still start with 12.8 and have
  // not become 19.
  assert.match(await balance(page, '今日收益').innerText(), /^12\.8/);
  await page.getByRole('button', { name: '收下' }).click();

  await page.reload();
  // Nobody asks for the amounts again after the reload, so the choice to show them must have been
  // kept.
  await balance(page, '现金红包').getByText(String(own.user_balance)).waitFor();
  await page.getByRole('button', { name: '领取分红' }).click();
  await page.getByText('今天的分红已领取，请明天再来').waitFor();
  // Two claims, one payment: the balance is before + 6.2, not before + 12.4.
  assert.equal(own.user_balance, before + 6.2);
});

for (const setting of ['browser', 'app'] as const) {
  test(`a member signs in for the day, and finds his centre up to date when he comes back (${setting})`, async () => {
    // Both runs share the mall and each needs a member who can still sign in today, hence a
    // separate account for the app.
    const own = member(setting === 'app' ? '13600010006' : usual);
    const { page, frame } = await visitAs(own.user_account, 'personal.html', setting);
    await frame.getByRole('button', { name: '显示金额' }).click();
    const packets = own.user_integral;
    // Unlike innerText, textContent also reads text that is not being displayed.
    assert.equal(await balance(frame, '购物红包').textContent(), String(packets));

    shop.mall.next('phone/user/sign', { lose: true });
    await frame.getByRole('button', { name: '每日签到' }).click();
    const sign = await arriveAt(page, 'pubIndex.html?p=signIn');
    await sign.getByRole('button', { name: '已签' }).waitFor();
    // Without any entry, last is undefined and Number gives NaN, so the sum below cannot match and
    // the test fails.
    const [last] = own.signs.slice(-1);
    assert.equal(own.user_integral, packets + Number(last?.integral));
    await sign.getByText(`已经获得${last?.integral}元红包`).waitFor();
    await sign.getByText('下次签到即可获得').waitFor();

    // Emptied behind the page's back: the centre can show 0 favourites only if it asks the mall
    // again on return.
    own.favorites = [];
    own.trail = [];
    await sign.getByRole('button', { name: '返回' }).click();
    const centre = await arriveAt(page, 'personal.html');
    await centre
      .locator('.wallet button', { hasText: '购物红包' })
      .getByText(String(own.user_integral))
      .waitFor({ state: 'attached' });
    await centre.getByRole('button', { name: '更多服务' }).click();
    assert.match(await centre.getByRole('button', { name: '收藏商品' }).innerText(), /^0/);
    assert.equal(await centre.locator('.due').count(), 0);
  });
}

test('a guest who wants to sign in for the day has done so when he comes back as a member', async () => {
  const own = member('13600010007');
  const signs = own.signs.length;
  const page = await shop.visit('browser', 'pubIndex.html?p=signIn');
  await page.getByRole('button', { name: '签到' }).click();
  // The inner question mark and equals sign are encoded, so p=signIn belongs to the redirect and
  // not to the login page.
  await arriveAt(page, 'login.html?redirect=pubIndex.html%3Fp%3DsignIn');
  await submitLogin(page, { account: own.user_account });
  // There is no second click on the sign-in button: the wish expressed as a guest must be carried
  // out after login, and exactly once.
  await page.getByText('已经获得10元红包').waitFor();
  assert.equal(own.signs.length, signs + 1);
});

test('red packets that are opened are in the balance at once', async () => {
  const { page } = await visitAs('13600010003');
  await page.getByRole('button', { name: '显示金额' }).click();
  await page.getByRole('button', { name: '领取红包' }).click();
  shop.mall.next('phone/rebate/rebate_receive', { lose: true, always: true });
  await page.getByRole('button', { name: '拆红包' }).click();
  await page.getByText('共收到').waitFor();
  await balance(page, '现金红包').getByText('75.18').waitFor();
  assert.equal(await page.getByRole('button', { name: '领取红包' }).count(), 0);
});

test('what does not come can be asked for again, and what was there stays', async () => {
  const { page } = await visitAs(usual);
  // The first visit has to succeed completely, as it supplies what should remain on show when the
  // requests fail after the reload.
  await page.getByRole('button', { name: '修改密码' }).waitFor();
  const paths = [
    'phone/password/find_user_byid',
    'common/find_star_user_permission',
    'phone/order/find_order_number',
  ];
  for (const path of paths) shop.mall.next(path, { drop: true, always: true });
  await page.reload();
  const again = page.locator('.stale button');
  await again.waitFor();
  await page.getByRole('heading', { name: '林小满' }).waitFor();
  await page.getByRole('button', { name: '修改密码' }).waitFor();
  await balance(page, '现金红包').waitFor();
  // Calling next without options ends the lasting failure, which must happen before the retry is
  // clicked.
  for (const path of paths) shop.mall.next(path);
  await again.click();
  await again.waitFor({ state: 'detached' });
  await page
    .getByRole('button', { name: /待发货/ })
    .getByText('3')
    .waitFor();
});

test('a member reads why the mall refuses to show his account, but not that a page was too quick by itself', async () => {
  const { page } = await visitAs(usual);
  await page.getByRole('button', { name: '修改密码' }).waitFor();
  const path = 'phone/password/find_user_byid';
  // Imitates a return through the browser's back-forward cache, which fires pageshow with
  // persisted set. The wait for the answer begins before the event and ends after it, so callers
  // know the mall has replied.
  const comesBack = async () => {
    const answer = page.waitForResponse(`**/${path}*`);
    await page.evaluate(() => window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })));
    await answer;
  };
  const row = page.getByRole('alert');
  const haste = '您操作过快，请稍后在试!';
  shop.mall.next(path, { refuse: haste, always: true });
  await comesBack();
  // A refusal for haste on a load he did not ask for shows only the general retry text; the mall's
  // own words appear once he clicks. The refusal is lasting so that this retry meets it too.
  await row.getByText('加载失败，点击重试').click();
  // Now he waits for it.
  await row.getByText(haste).waitFor();

  const frozen = '账号已被冻结，请联系客服';
  shop.mall.next(path, { refuse: frozen, always: true });
  for (const address of ['personal.html', 'wallet.html?type=amount']) {
    await page.goto(`${shop.mall.url}/dist/${address}`);
    await page.getByText(frozen).waitFor();
  }
  shop.mall.next(path);
  // The loop ended on wallet.html, so this is the reload button of that page.
  await page.getByRole('button', { name: '重新加载' }).click();
  await page.getByText(frozen).waitFor({ state: 'detached' });

  shop.mall.next('phone/rebate/find_rebate_pool', { refuse: frozen, always: true });
  await page.goto(`${shop.mall.url}/dist/walletGroup.html`);
  await page.getByText(frozen).waitFor();
  shop.mall.next('phone/rebate/find_rebate_pool');
});

test('a member learns that the mall has not said whether he can sign in for the day', async () => {
  // Arranged before the visit, so that the very first load already goes without an answer.
  shop.mall.next('common/find_sign', { drop: true, always: true });
  const { page } = await visitAs(usual);
  const again = page.locator('.stale button');
  await again.waitFor();
  shop.mall.next('common/find_sign');
  await again.click();
  await page.getByRole('button', { name: '每日签到' }).waitFor();
  await again.waitFor({ state: 'detached' });
});

test('a ranking that does not come leaves the other one, and what a lower level has no part in goes', async () => {
  const { page } = await visitAs(usual);
  const board = page.locator('.ranking');
  // The ranking shown first must have arrived before its path starts to fail, leaving only the
  // monthly one without data.
  await board.locator('td').first().waitFor();
  shop.mall.next('phone/user/find_user_top', { drop: true, always: true });
  await board.getByRole('button', { name: '月排行榜' }).click();
  const again = board.getByRole('button', { name: '加载失败，点击重试' });
  await again.waitFor();
  await board.getByRole('button', { name: '日排行榜' }).waitFor();
  shop.mall.next('phone/user/find_user_top');
  await again.click();
  await board.locator('td').first().waitFor();

  const own = member(usual);
  const { star } = own;
  // The level is lowered in the mall's record and put back at the end, because the poster test
  // below uses the same member and needs the QR code button.
  own.star = 1;
  await page.reload();
  await page.getByText('新会员').waitFor();
  // Waiting for detachment, unlike counting, allows the button to stand there at first and go once
  // the new level is known.
  await page.getByRole('button', { name: '每日签到' }).waitFor({ state: 'detached' });
  await page.getByRole('button', { name: '二维码' }).waitFor({ state: 'detached' });
  own.star = star;
});

test('a poster that fails leaves the others, and each can be saved in the app', async () => {
  const { page, frame } = await visitAs(usual, 'personal.html', 'app');
  shop.mall.next('phone/user/add_user_tg_image', { refuse: '海报生成失败' });
  await frame.getByRole('button', { name: '二维码' }).click();
  const viewer = frame.getByRole('dialog', { name: '我的推广二维码' });
  await viewer.locator('img').first().waitFor({ state: 'attached' });
  await viewer.getByRole('button', { name: '加载失败，点击重试' }).first().waitFor({ state: 'attached' });
  // Clicks from inside the page, because an ordinary click insists on a visible element that can
  // be reached, and this button is only known to be attached.
  await viewer
    .getByRole('button', { name: '加载失败，点击重试' })
    .first()
    .evaluate((button: HTMLElement) => button.click());
  await frame.waitForFunction(
    () => document.querySelectorAll('.centre-pictures li:not([aria-hidden]) img').length === 3,
  );
  const posters = await viewer.locator('li:not([aria-hidden]) img').evaluateAll((pictures) =>
    pictures.map((picture) => {
      // The picture's file name is URL-safe base64 of JSON: "-" and "_" are turned back into "+"
      // and "/". Since atob yields one character per byte, the bytes are collected and decoded as
      // UTF-8 to keep non-Latin text whole.
      const [, path = ''] = /\/invitations\/(.+)\.svg/.exec((picture as HTMLImageElement).src) ?? [];
      const bytes = Uint8Array.from(atob(path.replace(/-/g, '+').replace(/_/g, '/')), (one) =>
        one.charCodeAt(0),
      );
      return JSON.parse(new TextDecoder().decode(bytes));
    }),
  );
  assert.deepEqual(
    posters.map(({ kind }) => kind),
    [1, 2, 3],
  );
  assert.match(posters[0].link, /\/register\.html\?user_referee=13857126021$/);

  const inView = viewer.locator('li:not([aria-hidden]) img').first();
  // An earlier toast has to be gone, so that the message awaited below comes from this press.
  await frame.locator('.toast').waitFor({ state: 'detached' });
  await inView.hover();
  // The button stays down until the message appears: holding the picture is what saves it, not a
  // completed click.
  await page.mouse.down();
  await frame.getByText('已保存到手机相册').waitFor();
  await page.mouse.up();
});

test('nothing of a member is left for the next one', async () => {
  // Both members use one page and therefore one localStorage. visitAs would not do, as its init
  // script would put the first member's records back on later loads.
  const page = await shop.visit('browser', 'login.html?redirect=personal.html');
  const enter = async (account: string) => {
    await submitLogin(page, { account });
    await arriveAt(page, 'personal.html');
  };
  await enter(richest);
  await page.getByRole('button', { name: '显示金额' }).click();
  await page.getByRole('button', { name: '代理商入口' }).waitFor();
  // As when the mall has ended his session.
  await page.evaluate(() => {
    // Only the login records go; whatever else the first member left in storage stays, for the
    // next login to deal with.
    localStorage.removeItem('phoneUser');
    localStorage.removeItem('phoneCredentials');
  });
  await page.goto(`${shop.mall.url}/dist/login.html?redirect=personal.html`);
  // Deliberately not awaited yet: the promise is handed to the mall so that the permission answer
  // comes after the titles are read. The titles must thus be right for the newcomer without that
  // answer, and not still be those of the member before him.
  const firstTitles = enter(newcomer).then(() => titles(page));
  shop.mall.next('common/find_star_user_permission', { after: firstTitles });
  assert.deepEqual(await firstTitles, ['我的订单', '我的优惠券', '我的钱包', '必备工具']);
  await page.getByRole('button', { name: '入驻申请' }).waitFor();
  assert.equal(await balance(page, '现金红包').innerText(), '****');
  // Storage holds text, hence '0'; reading a missing key as a property gives undefined, where
  // getItem would give null.
  const kept = await page.evaluate(() => [
    localStorage.is_uog,
    localStorage.user_balance,
    localStorage.seeKey,
  ]);
  assert.deepEqual(kept, ['0', '0', undefined]);
});
