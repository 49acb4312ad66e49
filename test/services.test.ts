import assert from 'node:assert/strict';
import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterEach, test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import { archiveOf } from '../build/archive';
import { signingKey } from '../build/signing';
import { packet, services } from '../mall/answers/promotions/rewards';
import type {} from '../phone/control';
import type * as ShellModule from '../src/shell';
import { addressIn, frontFrame, logIn, openSharedShop, type Setting, told, until } from './browser';
import { testPackage } from './package';

declare const Shell: typeof ShellModule;

const shop = await openSharedShop();
const member = shop.member();
afterEach(() => assert.deepEqual(shop.mall.unanswered, []));

/** Opens the home page on a day on which nobody has seen a pop-up yet, or on which only these were seen. */
async function startDay(page: Page, seen: string[] = []): Promise<Frame> {
  const home = await frontFrame(page);
  await home.waitForSelector('.tab-bar');
  await home.evaluate((seen) => {
    for (const name of ['advTime', 'signInTime']) if (!seen.includes(name)) localStorage.removeItem(name);
  }, seen);
  await page.reload();
  return frontFrame(page);
}

const close = '#daily [aria-label=关闭]';

for (const setting of ['browser', 'app'] as Setting[]) {
  test(`a member sees an advert and an invitation to sign in, once a day (${setting})`, async () => {
    const { signs, consecut_check_days } = structuredClone(member);
    const page = await shop.visit(setting, 'index.html', 'member');
    const home = await startDay(page);
    await home.click(close);
    // Four days in a row until yesterday make today the fifth.
    await home.click('#daily >> text=50');
    await until('at the sign-in page', async () =>
      (await frontFrame(page)).url().endsWith('/pubIndex.html?p=signIn'),
    );

    const before = shop.asked('phone/rebate/find_rebate_receive').length;
    await page.goto(addressIn(setting, 'index.html', shop.mall.port).whole);
    await until(
      'only the red packets are looked for',
      () => shop.asked('phone/rebate/find_rebate_receive').length > before,
    );
    assert.equal(await (await frontFrame(page)).locator('#daily').count(), 0);
    // The sign-in page has signed him in.
    Object.assign(member, { signs, consecut_check_days });
  });
}

test('who has signed in today is not invited, and a tap on the advert opens it', async () => {
  const page = await shop.visit('browser', 'index.html', 'member');
  const { signs } = member;
  member.signs = [...signs, { time: Date.now(), integral: 50 }];
  const home = await startDay(page, ['advTime']);
  await until('the day is done', () => home.evaluate(() => localStorage.getItem('signInTime')));
  assert.equal(await home.locator('#daily').count(), 0);
  member.signs = signs;

  const again = await startDay(page);
  await again.click('#daily [aria-label=查看活动]');
  await page.waitForURL(/goodDetails\.html\?id=10205/);
});

test('a red packet for joining is shown once, and not lost when the mall cannot mark it', async () => {
  const { packets } = services(shop.mall.mall);
  const welcome = packet(92, 5);
  packets.set(1, [welcome]);
  shop.mall.next('phone/rebate/updateById', { refuse: '系统繁忙' });
  const page = await shop.visit('browser', 'index.html', 'member');
  await told(page, '系统繁忙');
  shop.mall.next('phone/rebate/updateById', { delay: 800 });
  const before = shop.asked('phone/rebate/updateById').length;
  await page.reload();
  // Each tab looks for it. On a busy machine it may be there already, and lie over them.
  for (const tab of ['居家', '美妆', '服饰']) await page.dispatchEvent(`.home-tabs >> text=${tab}`, 'click');
  await page.click('#reward >> text=5.0 >> xpath=../button');
  assert.equal(welcome.state, 1);
  assert.equal(shop.asked('phone/rebate/updateById').length, before + 1);

  packets.set(1, [packet(5, 0.1), packet(56, 0.2)]);
  const balance = member.user_balance;
  await page.reload();
  await page.click('[aria-label=拆红包]');
  await page.waitForSelector('#cashbalance strong >> text=/^0.3$/');
  assert.equal(member.user_balance, Math.round((balance + 0.3) * 100) / 100);
  assert.equal(shop.asked('phone/rebate/rebate_receive').length, 1);
  packets.set(1, []);
});

test("a share in the WeChat browser carries the member's account, and is rewarded once", async () => {
  const link = async (address: string, as?: 'member') => {
    const page = await shop.visit('wechat', address, as);
    await until('the share is set', () => page.evaluate(() => window.phone.shareMessage().desc));
    return { page, ...(await page.evaluate(() => window.phone.shareMessage())) };
  };
  const cases: [address: string, link: string, as?: 'member'][] = [
    [
      'goodCommentList.html?goodId=9&p=1',
      '/dist/goodCommentList.html?goodId=9&user_referee=13857126021',
      'member',
    ],
    ['order.html?key=1', '/dist/index.html?user_referee=13857126021', 'member'],
    ['search.html?user_referee=123', '/dist/search.html?user_referee=123'],
    ['search.html?user_referee=undefined', '/dist/search.html'],
    [
      'pubIndex.html?p=vipGood&id=2&com=1',
      '/dist/pubIndex.html?p=vipGood&id=2&user_referee=13857126021',
      'member',
    ],
  ];
  for (const [address, expected, as] of cases) {
    const shared = new URL((await link(address, as)).link);
    assert.equal(shared.pathname + shared.search, expected);
  }

  const { page } = await link('pubIndex.html?p=rule&id=3&user_referee=5', 'member');
  const before = member.user_integral;
  await page.evaluate(() => window.phone.share('timeline'));
  const frame = await frontFrame(page);
  await frame.click('[aria-label=领取分享奖励]');
  await frame.waitForSelector('#sharebox [aria-label=好的]');
  assert.equal(member.user_integral, before + 2);
  const { shareUrl, platformType, shareType } =
    shop.asked('phone/shareRecord/addShareIntegral')[0]?.params ?? {};
  assert.deepEqual([shareUrl, platformType, shareType], ['pubIndex.html?id=3', '3', '2']);

  await frame.evaluate(() => document.getElementById('sharebox')?.remove());
  const asked = shop.asked('phone/shareRecord/findUserShare').length;
  await page.evaluate(() => window.phone.share('friend'));
  await until('the reward is looked for', () => shop.asked('phone/shareRecord/findUserShare').length > asked);
  await page.waitForTimeout(200);
  assert.equal(await frame.locator('#sharebox').count(), 0);
});

test("only pages in WeChat's browser load its script, and none that was given a session in its address", async () => {
  const { id, user_account } = shop.member(2);
  const [session] = await logIn(shop.mall, { account: user_account, password: 'lumvia2027' });
  const { token } = JSON.parse(session?.value ?? '');
  const cases: [setting: Setting, address: string, shown: string][] = [
    ['browser', 'alliance/index.html', '.tab-strip'],
    ['app', 'alliance/index.html', '.tab-strip'],
    ['wechat', `transfer.html?userAccount=${user_account}&token=${token}`, '.answers'],
    ['wechat', `alliance/transfer.html?userid=${id}&token=${token}`, '.answers'],
  ];
  const signed = shop.asked('wxpay/share').length;
  for (const [setting, address, shown] of cases) {
    const page = await shop.newVisitor(setting);
    const scripts: string[] = [];
    page.on('request', (request) => scripts.push(request.url()));
    await page.goto(addressIn(setting, address, shop.mall.port).whole);
    const frame = await frontFrame(page);
    await frame.waitForSelector(shown);
    assert.equal(await frame.evaluate(() => Shell.weChat().catch(() => 'none')), 'none');
    assert(!scripts.some((script) => script.endsWith('/wechat.js')), address);
  }
  assert.equal(shop.asked('wxpay/share').length, signed);
});

async function newerPackage(version: string) {
  const folder = await testPackage();
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  // Without the source maps, which are nearly half of it.
  const own = entries.filter((entry) => entry.isFile() && !entry.name.endsWith('.map'));
  const paths = own.map((entry) => join(entry.parentPath, entry.name));
  const files = new Map<string, Uint8Array>();
  for (const path of paths) files.set(path.slice(folder.length + 1), await readFile(path));
  const manifest = JSON.parse(String(files.get('manifest.json')));
  manifest.version = { name: version, code: 990000 };
  files.set('manifest.json', Buffer.from(JSON.stringify(manifest)));
  return Buffer.from(archiveOf(files, await signingKey()));
}

test('the app offers newer pages once a day, and installs them only when the mall has signed them', async () => {
  const genuine = await newerPackage('99.0.0');
  let served = Buffer.from(genuine);
  served[200] = (served[200] ?? 0) ^ 1;
  const page = await shop.visit('app', 'index.html');
  await page
    .context()
    .route('**/pages.zip', (route) =>
      route.fulfill({ body: served, headers: { 'Access-Control-Allow-Origin': '*' } }),
    );
  const offer = (version: string) =>
    Object.assign(shop.mall.mall.version, {
      android_change: 1,
      android_varsion: version,
      android_path: `${shop.mall.mall.files}/pages.zip`,
    });
  const start = async () => {
    await page.evaluate(() => window.phone.restart());
    return page.frameLocator('iframe.front');
  };
  const version = () =>
    page.evaluate(async () => (await (await fetch('/dist/manifest.json')).json()).version.name);

  offer('98.0.0');
  let home = await start();
  await home.locator('#upVersion >> text=更新').last().click();
  await home.locator('text=未通过安全校验').waitFor();
  assert.notEqual(await version(), '98.0.0');

  const asked = shop.asked('app_version/version_type').length;
  home = await start();
  await until('the app looks for an update', () => shop.asked('app_version/version_type').length > asked);
  await page.waitForTimeout(200);
  assert.equal(await home.locator('#upVersion').count(), 0);

  served = genuine;
  offer('99.0.0');
  home = await start();
  await home.locator('#upVersion >> text=更新').last().click();
  await home.locator('#upVersion >> text=确定').click();
  await until('the new pages are there', async () => (await version()) === '99.0.0');
  shop.mall.mall.version.android_change = 0;
});

test('a push message opens the messages that it belongs to, and the mall knows the phone', async () => {
  const page = await shop.visit('app', 'rule.html', 'member');
  const { clientid } = await until(
    'the phone is registered',
    () => shop.asked('phone/user/update_user_equipment')[0]?.params,
  );
  assert.equal(member.clientid, clientid);
  const arriveAt = (address: string) =>
    until(address, async () => (await frontFrame(page)).url().endsWith(`/dist/${address}`));

  await page.evaluate(() => window.phone.sendPush({ type: '5' }));
  await until('the notification is gone', () => page.evaluate(() => !window.phone.notifications().length));
  await arriveAt('rule.html');
  await page.evaluate(() => window.phone.sendPush({ type: '3' }));
  await arriveAt('message.html');
  await page.evaluate(() => window.phone.pressHome());
  await page.evaluate(() => window.phone.sendPush({ type: '4', title: '包裹' }));
  await page.getByRole('button', { name: '包裹' }).click();
  await arriveAt('message.html?key=2');
});

test("on the campaign's day the member signs in on the home page itself, once", async () => {
  const page = await shop.visit('browser', 'index.html', 'member');
  await page.clock.setFixedTime(new Date(2020, 9, 19, 12));
  await page.evaluate(() => localStorage.setItem('advTime', '2020.10.19'));
  await page.reload();
  const before = shop.asked('phone/user/sign').length;
  await page.click('#daily [aria-label=签到]');
  await page.waitForSelector('#daily >> text=恭喜您,成功领取50红包！');
  await page.click('#daily [aria-label=签到]');
  await page.click(close);
  assert.equal(await page.evaluate(() => localStorage.getItem('signInTime')), '2020.10.19');
  assert.equal(shop.asked('phone/user/sign').length, before + 1);
});
