/*
 * Checks how a visitor becomes a member and stops being one: by password, through WeChat, by
 * binding a phone number, by a link that carries a session, and by signing out. The tests look at
 * the page that he arrives at, at what the browser has stored under keys such as `phoneUser`, and
 * at the members and sessions in the mall's memory. They share that mall and run one after
 * another, so several first reset fields like `unionid` to get their starting point. Clearing
 * `sessions` signs members out on the mall's side only; a page finds out when it next asks for
 * something.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Frame } from 'playwright-core';
import { codeAfter, signedIn, visit } from '../mall/visit';
import type * as ShellModule from '../src/shell';
import {
  addressIn,
  arriveAt,
  frontFrame,
  logIn,
  openSharedShop,
  pressBack,
  type Setting,
  settings,
  submitLogin,
  told,
  unlessLeft,
} from './browser';

/**
 * Only a type for the checker; there is no such value in the test's own process. `Shell` may be
 * used only inside functions handed to evaluate or waitForFunction, which run in the page.
 */
declare const Shell: typeof ShellModule;

const shop = await openSharedShop();

/**
 * The usual account is typed with spaces between its groups of digits, and the first test checks
 * that it is stored without them.
 */
async function fill(login: Frame, password: string, account = '138 5712 6021'): Promise<void> {
  await submitLogin(login, { account, password });
}

/**
 * The key is handed over as an argument because the inner function is sent to the browser as text
 * and cannot see variables of the test.
 */
const stored = (frame: Frame, key: string) => frame.evaluate((key) => localStorage.getItem(key), key);
/**
 * Gives undefined, and doesn't throw, when nobody is signed in; the test of the links relies on
 * that for a guest.
 */
const account = async (frame: Frame) => JSON.parse((await stored(frame, 'phoneUser')) ?? '{}').user_account;

for (const setting of settings) {
  test(`a guest signs in and lands on the page that he wanted (${setting})`, async () => {
    const page = await shop.visit(setting, 'order.html?key=2');
    const login = await arriveAt(page, 'login.html?redirect=order.html%3Fkey%3D2');
    // The blanks around the password must not keep him out.
    await fill(login, ' lumvia2027 ');
    const order = await arriveAt(page, 'order.html?key=2');
    assert.equal(await account(order), '13857126021');
    assert.deepEqual(
      [await stored(order, 'goodAddressId'), await stored(order, 'secondPswExist')],
      ['1', 'true'],
    );
  });
}

test('a wrong password, no answer and a foreign redirect leave a form that works', async () => {
  const page = await shop.visit('browser', 'login.html?redirect=https%3A%2F%2Fevil.example%2Forder.html');
  // Cuts the address down to what follows dist/, the form in which `arriveAt` expects it.
  const login = await arriveAt(page, page.url().replace(/.*dist\//, ''));
  await fill(login, 'lumvia2026');
  await told(login, '账号或密码错误');
  // `drop` leaves the call without an answer, and `always` holds for repeated attempts too, until
  // the bare `next` below ends it.
  shop.mall.next('user_login', { drop: true, always: true });
  await fill(login, 'lumvia2027');
  await told(login, '网络异常，请稍后再试');
  shop.mall.next('user_login');
  // The password is right this time and only the request for his address is refused. That must not
  // undo the sign-in. As the redirect points to a foreign site, he lands on the home page instead.
  shop.mall.next('phone/user/find_user_address', { refuse: '系统繁忙' });
  await fill(login, 'lumvia2027');
  await arriveAt(page, 'index.html');
});

test('who signs in on a phone that is drawn stays on it', async () => {
  const page = await shop.visit('drawn', 'login.html?redirect=personal.html');
  const form = await arriveAt(page, 'login.html?redirect=personal.html');
  await form.click('text=用户登录');
  await submitLogin(await arriveAt(page, 'login.html'));
  const home = await arriveAt(page, 'index.html');
  // The phone is drawn inside an outer page, so the frame's host is compared with that of the page
  // around it: signing in must not carry him to another host.
  assert.equal(new URL(home.url()).host, new URL(page.url()).host);
});

test('a guest signs in with WeChat from the login page, also after he has refused at first', async () => {
  for (const setting of ['app', 'wechat'] as const) {
    const page = await shop.visit(setting, 'order.html?key=2');
    // This address has no `user_referee`, so in the WeChat browser too the guest gets the login
    // page and has to choose WeChat himself.
    const login = await arriveAt(page, 'login.html?redirect=order.html%3Fkey%3D2');
    if (setting === 'app') {
      // After a refusal the same button has to work again, without loading the page anew.
      await login.click('text=微信登录');
      await page.click('text=拒绝');
      await told(login, '未登录授权');
    }
    await login.click('text=微信登录');
    await page.click('text=同意');
    await page.waitForFunction(() => localStorage.getItem('phoneUser'));
    assert.match(await account(await arriveAt(page, 'order.html?key=2')), /^wx/);
  }
});

test('where the phone keeps nothing the shop opens, and signing in says why it cannot', async () => {
  // Takes both storages away by getters that throw a SecurityError, as a browser does that blocks
  // them. The outermost page at the root address is spared. The function runs in the browser
  // before the page's own scripts, so it must not use anything from the test around it.
  const denyStorage = () => {
    if (window.top === window && location.pathname === '/') return;
    for (const name of ['localStorage', 'sessionStorage']) {
      const get = () => {
        throw new DOMException('denied', 'SecurityError');
      };
      Object.defineProperty(window, name, { get });
    }
  };
  const open = async (setting: Setting, address: string) => {
    const page = await shop.newVisitor(setting);
    await page.addInitScript(denyStorage);
    await page.goto(addressIn(setting, address, shop.mall.port).whole);
    return page;
  };
  const page = await open('browser', 'order.html');
  const login = await arriveAt(page, 'login.html?redirect=order.html');
  await fill(login, 'lumvia2027');
  await told(login, '手机存储不可用，无法登录');
  // Without storage he stays a guest, and a guest must still see the goods.
  await page.goto(`${shop.mall.url}/dist/index.html`);
  await page.waitForSelector('.goods-card');
  // To WeChat he would go again and again.
  const reader = await open('wechat', 'order.html?user_referee=13600010005');
  await arriveAt(reader, 'login.html?redirect=order.html&user_referee=13600010005');
});

test('whoever tries passwords is kept waiting, even with the right one', async () => {
  const guest = visit(shop.mall);
  // An account that the other tests here don't sign in with, as it is locked for ten minutes
  // afterwards.
  const login = { user_account: '13600010008', user_password: 'lumvia2027' };
  // Five wrong attempts, the passwords 0 to 4, use up what is allowed. The sixth is right and is
  // refused all the same.
  for (let tries = 0; tries < 5; tries += 1)
    await guest('user_login', { ...login, user_password: `${tries}` });
  assert.match((await guest('user_login', login)).errMsg, /请10分钟后再试/);
});

/** Opens a link that a member has shared, in the WeChat browser, and agrees to be known. */
async function joinThroughWeChat(address: string) {
  const page = await shop.visit('wechat', address);
  await page.click('text=同意');
  await page.waitForFunction(() => localStorage.getItem('phoneUser'));
  const frame = await arriveAt(page, address);
  const own = await account(frame);
  // The page knows him only by his account, so the member is looked up by it in the mall. Callers
  // get the mall's own object and see later changes in it.
  const member = [...shop.mall.mall.members.values()].find(({ user_account }) => user_account === own);
  assert(member);
  return { page, frame, member };
}

test('in the WeChat browser a shared link makes its reader a member, and nobody else', async () => {
  const address = 'order.html?key=2&user_referee=13600010005';
  // Removes the members who are tied to WeChat already, so that the reader has to become a new
  // one. A Map may lose entries while it is being walked through.
  for (const { unionid, id } of shop.mall.mall.members.values())
    if (unionid) shop.mall.mall.members.delete(id);
  const { frame, member } = await joinThroughWeChat(address);
  assert.deepEqual([member.user_name, member.user_referee], ['青禾', '13600010005']);
  assert.equal(await stored(frame, 'wxlogin'), null);

  // The link names the real `unionid` of the member who has just joined. Opening it, with or
  // without a `wxback`, must sign nobody in, so the next reader is still a guest.
  const profile = `openid=1&unionid=${member.unionid}&nickname=x`;
  for (const link of [`index.html?${profile}`, `index.html?wxback=abc&${profile}`]) {
    const reader = await arriveAt(await shop.visit('wechat', link), link);
    await reader.waitForSelector('.tab-bar');
    assert.equal(await stored(reader, 'phoneUser'), null);
  }
});

test('a guest whom WeChat cannot sign in comes to the login page', async () => {
  shop.mall.next('find_wechat_user_new', { refuse: '账号已停用' });
  const page = await shop.visit('wechat', 'order.html?user_referee=13600010005');
  await page.click('text=同意');
  // The page that he wanted goes into `redirect`, while `user_referee` stays beside it as a
  // parameter of its own, so that whoever invited him is not lost on the way.
  await arriveAt(page, 'login.html?redirect=order.html&user_referee=13600010005');
});

test('a guest who turns back from WeChat is where he was, and gets the login page the next time', async () => {
  const address = 'index.html?user_referee=13600010005';
  const page = await shop.visit('wechat', address);
  // The first tap on the cart leads to WeChat, as the address has a `user_referee`. After the
  // refusal the same tap must lead to the login page, or he would be asked by WeChat over and
  // over.
  await (await arriveAt(page, address)).click('.tab-bar >> text=购物车');
  await page.click('text=拒绝');
  await (await arriveAt(page, address)).click('.tab-bar >> text=购物车');
  await arriveAt(page, 'login.html?redirect=cart.html&user_referee=13600010005');
});

/** Fills in the question for a phone number, and sends it. */
async function bindPhone(frame: Frame, number: string): Promise<void> {
  await frame.fill('[aria-label="手机号"]', number);
  await frame.fill('[aria-label="服务顾问邀请码"]', '13600010005');
  // The code exists only once the mall has been asked for it, so `codeAfter` makes the tap itself
  // and then hands over what was sent.
  const code = await codeAfter(shop.mall, () => frame.click('text=获取验证码'));
  await told(frame, '短信已发到');
  await frame.fill('[aria-label="短信验证码"]', code);
  await frame.click('text=提交并绑定');
}

test('a member whom WeChat has brought binds his phone before his first order', async () => {
  const { page, frame, member } = await joinThroughWeChat('order.html?user_referee=13600010005');
  // `void` keeps evaluate from waiting for the result of the call. The page may be left while
  // evaluate still runs, and that error alone is let pass by `unlessLeft`.
  await frame.evaluate(() => void Shell.toPage('', '', 'shoppingAddress?flag=1')).catch(unlessLeft);
  // He has another account from then on, whether he hears of it or not.
  shop.mall.next('bind_wechat_user', { lose: true });
  await bindPhone(frame, '13700010001');
  // The answer to the binding was lost, so the stored account can be the new one only if the page
  // has found out for itself what the mall has done.
  await page.waitForFunction(() => localStorage.getItem('phoneUser')?.includes('13700010001'));
  assert.deepEqual([member.user_account, member.is_wechat], ['13700010001', 1]);
  // The mall knows the member under his new account, and the page has loaded again.
  await frame.waitForFunction(() => 'Shell' in window && Shell.phoneUser.value?.is_wechat === 1);
});

for (const setting of ['wechat', 'app'] as const) {
  test(`who binds a number that a stranger has joined with reads that he needs a new password (${setting})`, async () => {
    // With these ties blank, WeChat leads to no member who exists already, and the visitor starts
    // with a new account that has no phone.
    for (const one of shop.mall.mall.members.values()) one.unionid = '';
    // The mall is shared by both settings, so each needs a number that nobody has joined with yet.
    const user_phone = setting === 'app' ? '13911110001' : '13911110002';
    const joined = { user_phone, user_password: 'burglar', user_name: '小雪', user_referee: '13857126021' };
    await visit(shop.mall)('common/add_user', joined);
    // Opened before the binding and kept, so that the last step can try whether this session
    // outlives it.
    const stranger = await signedIn(shop.mall, user_phone, 'burglar');

    const page = await shop.visit(setting, 'personal.html');
    const login = await arriveAt(page, 'login.html?redirect=personal.html');
    await login.click('text=微信登录');
    await page.click('text=同意');
    const centre = await arriveAt(page, 'personal.html');
    await centre.click('text=未绑定');
    await bindPhone(centre, user_phone);
    await centre.click('#dialog:has-text("请点“忘记密码”设置新密码") >> text=确定');
    await told(centre, '绑定成功');
    // He now is in the account that the number belonged to, which still bears the name that the
    // stranger gave it.
    await (await arriveAt(page, 'personal.html')).waitForSelector('.own-name:text("小雪")');
    // Once the number has been bound, the stranger's older session must get the status -999 for a
    // call about the member.
    assert.equal((await stranger('phone/password/find_user_byid')).status, '-999');
  });
}

test('a member without a phone is asked for one before he sets a password, and where his profile has none', async () => {
  for (const one of shop.mall.mall.members.values()) one.unionid = '';
  const { page, frame } = await joinThroughWeChat('modifyPsw.html?type=secpwd&user_referee=13600010005');
  const question = '[role="dialog"] >> text=为保证账号安全，请绑定您的手机号';
  // The question can be closed, but the page then shows a button that brings it back, and not the
  // form for a password.
  await frame.click('[role="dialog"] >> [aria-label="关闭"]');
  await frame.waitForSelector('[role="dialog"]', { state: 'detached' });
  await frame.click('button >> text="绑定手机号"');
  await frame.waitForSelector(question);

  // The address given here has no `user_referee`, yet the profile page opens with it: the shell
  // carries it along from page to page.
  await frame.evaluate(() => void Shell.goTo('amendUserInfo')).catch(unlessLeft);
  const profile = await arriveAt(page, 'amendUserInfo.html?user_referee=13600010005');
  await profile.click('text=点击绑定手机号');
  await profile.waitForSelector(question);
});

test('a signed-in member ties WeChat to his account, in the WeChat browser and in the app', async () => {
  const { members } = shop.mall.mall;
  const member = members.get(1);
  assert(member);
  // No member may hold the tie beforehand, so that what member 1 has afterwards comes from this
  // sign-in.
  for (const one of members.values()) one.unionid = '';
  const page = await shop.newVisitor('wechat', 'member');
  await page.goto(`${addressIn('wechat', 'order.html?key=1', shop.mall.port).whole}&system=ios`);
  await (await arriveAt(page, 'order.html?key=1')).evaluate(() => void Shell.to_bindUser());
  await page.click('text=同意');
  // Waits until the stored member says that he is tied; the mall's own record is read further
  // down.
  await page.waitForFunction(() => JSON.parse(localStorage.getItem('phoneUser') ?? '{}').is_wechat === 1);
  await arriveAt(page, 'order.html?key=1');
  // The page has taken what WeChat has told of him out of its address, which an iPhone doesn't notice.
  await page.waitForFunction(() => window.phone.shareMessage().desc);
  const { unionid } = member;
  assert(unionid);

  // Unties him by hand, so that the app has to do it anew. The same visitor must get the same
  // `unionid` there as in the WeChat browser.
  Object.assign(member, { unionid: '', is_wechat: 0 });
  const phone = await shop.visit('app', 'order.html?key=1', 'member');
  const order = await arriveAt(phone, 'order.html?key=1');
  await order.waitForFunction(() => Shell.isOauthReady.value);
  // Left without await, because the promise settles only after the tap on 同意 in the next line.
  // Waiting for it here would never end.
  const tied = order.evaluate(() => Shell.bindWeChat());
  await phone.click('text=同意');
  assert.equal(await tied, true);
  assert.deepEqual([member.unionid, member.is_wechat], [unionid, 1]);
});

test('a member ties WeChat to his account and unties it on the settings page, and signs out there', async () => {
  const member = shop.member();
  Object.assign(member, { is_wechat: 0, unionid: '' });
  const phone = await shop.visit('app', 'setting.html', 'member');
  const settings = await arriveAt(phone, 'setting.html');
  await settings.click('text=绑定微信');
  await phone.click('text=同意');
  await told(settings, '绑定微信成功');
  assert.equal(member.is_wechat, 1);

  // Loads the page again, so that 解绑微信 is offered from what the mall knows and not from what the
  // page remembers.
  await phone.goto(phone.url());
  const again = await arriveAt(phone, 'setting.html');
  await again.click('text=解绑微信');
  await told(again, '解绑微信成功');
  assert.equal(member.unionid, '');

  const page = await shop.visit('browser', 'setting.html?alliance=1', 'member');
  // A value that has nothing to do with the member. It must outlast the sign-out, while
  // `phoneUser` must go.
  await page.evaluate(() => localStorage.setItem('loadDate', '1798761600000'));
  const { token } = JSON.parse((await stored(page.mainFrame(), 'phoneCredentials')) ?? '{}');
  assert(shop.mall.mall.sessions.has(token));
  await page.click('text=退出当前账户');
  await page.click('.answers >> text=确定');
  await arriveAt(page, 'login.html?alliance=1');
  // The session has to end in the mall too; clearing the browser alone would leave the token
  // valid.
  assert.equal(shop.mall.mall.sessions.has(token), false);
  // Read as properties, so a missing key gives undefined, where getItem would give null.
  const kept = await page.evaluate(() => [localStorage.phoneUser, localStorage.loadDate]);
  assert.deepEqual(kept, [undefined, '1798761600000']);
});

test("a link from the operator's other sites brings its member along, if whoever is here agrees", async () => {
  const { members } = shop.mall.mall;
  const [own, other] = [members.get(1)?.user_account ?? '', members.get(2)?.user_account ?? ''];
  // Signs in apart from the page under test, and takes the token out of the first stored value.
  // The page itself keeps its own session.
  const sessionOf = async (account: string) => {
    const session = await logIn(shop.mall, { account, password: 'lumvia2027' });
    return JSON.parse(session[0]?.value ?? '{}').token;
  };
  const page = await shop.visit('browser', 'rule.html', 'member');
  // Follows a link, answers its question if `answer` is given, and returns the account that is
  // signed in on arrival. Without `answer` a question would hold the page back and `arriveAt`
  // would fail, so leaving it out also checks that nothing is asked.
  const open = async (link: string, arrival: string, answer?: '取消' | '确定') => {
    await page.goto(`${shop.mall.url}/dist/${link}`);
    if (answer) {
      await page.waitForSelector('.answers');
      // While the question stands, the token must be gone from the address already, so that it is
      // not passed on with the address or kept in the history.
      assert(!/token|[0-9a-f]{48}/.test(page.url()), page.url());
      await page.click(`.answers >> text=${answer}`);
    }
    return account(await arriveAt(page, arrival));
  };
  await page.evaluate(() => localStorage.setItem('payAppId', 'kept'));
  const target = `target=${encodeURIComponent('order?key=2')}`;
  const linkOf = (account: string, token: string) =>
    `transfer.html?userAccount=${account}&token=${token}&${target}`;
  // A link for the account that is signed in already leads straight to its target, even with a
  // useless token. For another account a wrong token changes nothing, and he gets the home page in
  // place of the target.
  assert.equal(await open(linkOf(own, 'x'), 'order.html?key=2'), own);
  assert.equal(await open(linkOf(other, 'wrong'), 'index.html'), own);
  assert.equal(await open('alliance/transfer.html?userid=2&token=wrong', 'alliance/index.html'), own);
  const link = linkOf(other, await sessionOf(other));
  // A sender can take the visitor's name, but not his number.
  shop.member(2).user_name = '林小满（138****6021）';
  await page.goto(`${shop.mall.url}/dist/${link}`);
  await page.waitForSelector(
    `text=当前账号是 ${own}，切换为 ${other}（昵称：林小满（138****6021））？别人发来的链接请取消`,
  );
  // Refusing keeps his account and what was stored, but still takes him to the page. Agreeing
  // changes the account, and `payAppId` of the former member goes with it.
  assert.equal(await open(link, 'order.html?key=2', '取消'), own);
  assert.equal(await page.evaluate(() => localStorage.getItem('payAppId')), 'kept');
  assert.equal(await open(link, 'order.html?key=2', '确定'), other);
  assert.equal(await page.evaluate(() => localStorage.getItem('payAppId')), null);

  const alliance = `alliance/transfer.html?userid=1&token=${await sessionOf(own)}`;
  assert.equal(await open(alliance, 'alliance/index.html', '确定'), own);
  // A target on a foreign site is not followed, and the home page opens instead.
  assert.equal(await open('transfer.html?target=https%3A%2F%2Fevil.example%2F', 'index.html'), own);

  // In another's account a guest would give him what he types.
  await page.evaluate(() => localStorage.clear());
  // The visitor is a guest now, and he too must be asked before either kind of link signs him in.
  // If he declines he stays a guest, so `account` gives undefined.
  for (const link of [alliance, `transfer.html?userAccount=${own}&token=${await sessionOf(own)}`]) {
    const home = link === alliance ? 'alliance/index.html' : 'index.html';
    assert.equal(await open(link, home, '取消'), undefined);
  }
  assert.equal(await open(alliance, 'alliance/index.html', '确定'), own);
});

for (const setting of ['browser', 'app'] as const) {
  test(`whoever signs out, even of a session that has ended, gets back to the home page at once (${setting})`, async () => {
    const page = await shop.visit(setting, 'index.html', 'member');
    // Builds up a history of four pages behind the home page, so that going back later shows
    // whether they have been passed over.
    for (const address of ['cart.html', 'personal.html', 'order.html?key=1', 'setting.html']) {
      await (await frontFrame(page)).waitForFunction(() => 'Shell' in window);
      await (await frontFrame(page)).evaluate((address) => Shell.goTo(address), address).catch(unlessLeft);
      await arriveAt(page, address);
    }
    const settings = await arriveAt(page, 'setting.html');
    // Waits for text that stands on the loaded page, so that clearing the sessions strikes the
    // sign-out and not the loading.
    await settings.waitForSelector('text=400-820-2027');
    shop.mall.mall.sessions.clear();
    await settings.click('text=退出当前账户');
    await settings.click('.answers >> text=确定');
    await arriveAt(page, 'login.html');
    // The session's end by itself would lead to the login page half a second later.
    await page.waitForTimeout(700);
    await arriveAt(page, 'login.html');
    // A single step back must reach the home page, and none of the four pages that belonged to the
    // member.
    await pressBack(page);
    const home = await arriveAt(page, 'index.html');
    assert.equal(await home.evaluate(() => Shell.phoneUser.value), null);
  });
}

test('a kept page shows the prices and the messages of whoever is signed in now', async () => {
  const phone = await shop.visit('app', 'index.html', 'member');
  const open = async (from: Frame, address: string) => {
    await from.evaluate((address) => Shell.goTo(address), address).catch(unlessLeft);
    return arriveAt(phone, address);
  };
  // Tells a member's home page from a guest's by two signs: the price is 67.55 with one badge for
  // the member, and 79.00 without a badge for the guest.
  const isMembers = (home: Frame, price: string, badge: number) =>
    home.waitForFunction(
      ([price, badge]) =>
        document.querySelector('#page')?.textContent?.includes(price) &&
        document.querySelectorAll('.badge-count').length === badge,
      [price, badge] as const,
    );
  const home = await arriveAt(phone, 'index.html');
  await isMembers(home, '￥67.55', 1);

  const product = await open(home, 'goodDetails.html?id=5');
  const search = await open(product, 'search.html');
  shop.mall.mall.sessions.clear();
  // The sessions are gone but the pages don't know it yet. This request runs into that, and the
  // shell then treats him as a guest; the error it may raise is expected here.
  await search.evaluate(() => Shell.find_userbyid(1).catch(Shell.unlessSilent));
  // The product's page is kept too. It must not draw itself anew in place of the product that was tapped.
  const other = await open(search, 'goodDetails.html?id=9');
  // Gives a kept page time to do something wrong before the address is checked a second time.
  await phone.waitForTimeout(500);
  await arriveAt(phone, 'goodDetails.html?id=9');
  // The same frame object comes back, so the home page was kept and not loaded again. It must have
  // changed its prices in place.
  assert.equal(await open(other, 'index.html'), home);
  await isMembers(home, '￥79.00', 0);

  await home.click('.tab-bar >> text=消息');
  await fill(await arriveAt(phone, 'login.html?redirect=message.html'), 'lumvia2027');
  assert.equal(await open(await arriveAt(phone, 'message.html'), 'index.html'), home);
  await isMembers(home, '￥67.55', 1);
});

test('whoever signs in after another finds nothing of his, but what he was doing himself', async () => {
  const page = await shop.visit('browser', 'login.html?redirect=rule.html%3Fid%3D2');
  await fill(page.mainFrame(), 'lumvia2027');
  const rule = await arriveAt(page, 'rule.html?id=2');
  await rule.evaluate(() => {
    // The third key stands for something that no list of names foresees. It must vanish as well,
    // so clearing goes by what may stay, such as `cityName`, and not by what must go.
    for (const name of ['historyVal', 'noReadData', 'not thought of']) localStorage.setItem(name, '["茶"]');
    localStorage.setItem('cityName', '杭州市');
    sessionStorage.setItem('userMessage', '{}');
  });
  shop.mall.mall.sessions.clear();
  const action = { name: 'isxg', argument: 'immediatelyBuy' };
  // His session has ended, so the request inside fails and leads to the login page. The action is
  // kept meanwhile, and must still be there although somebody else signs in and the rest is
  // cleared.
  await rule.evaluate((action) => void Shell.asMember(action, () => Shell.find_userbyid(1)), action);
  const login = await arriveAt(page, 'login.html?redirect=rule.html%3Fid%3D2');
  await fill(login, 'lumvia2027', '13600010002');
  await arriveAt(page, 'rule.html?id=2');
  const left = ['historyVal', 'noReadData', 'not thought of', 'cityName'].map((name) => stored(rule, name));
  assert.deepEqual(await Promise.all(left), [null, null, null, '杭州市']);
  assert.equal(await rule.evaluate(() => sessionStorage.getItem('userMessage')), null);
  assert.deepEqual(await rule.evaluate(() => Shell.takePending()), action);
});

test('the login page leads to no form', async () => {
  // A form as the target would put somebody who has just signed in before another form. The names
  // are tried with and without .html.
  for (const form of ['login', 'register.html', 'forgetPsw']) {
    const page = await shop.visit('browser', `login.html?redirect=${form}`);
    await fill(page.mainFrame(), 'lumvia2027');
    await arriveAt(page, 'index.html');
  }
});

test('what a guest was doing on a page waits there for him, once, and nowhere else', async () => {
  const address = 'rule.html?id=2';
  const action = { name: 'isxg', argument: 'immediatelyBuy' };
  // In the first round he signs in at once and finds his action. In the second he opens the login
  // page by himself, without a `redirect`, and the action must then be gone, even when he comes
  // back to the same page.
  for (const isStraying of [false, true]) {
    const page = await shop.visit('browser', address);
    await (await arriveAt(page, address)).evaluate((action) => {
      // Nobody is signed in, so the callback must not run; it throws to make that visible. The
      // action is put aside and the login page opens.
      Shell.asMember(action, () => {
        throw new Error('a guest has done it');
      });
    }, action);
    await arriveAt(page, 'login.html?redirect=rule.html%3Fid%3D2');
    if (isStraying) await page.goto(`${shop.mall.url}/dist/login.html`);
    await fill(page.mainFrame(), 'lumvia2027');
    const next = await arriveAt(page, isStraying ? 'index.html' : address);
    if (isStraying) await page.goto(`${shop.mall.url}/dist/${address}`);
    // Taken twice in a row: the first call gives the action and removes it, so the second has to
    // give null, and nothing can be done twice.
    const taken = await next.evaluate(() => [Shell.takePending(), Shell.takePending()]);
    assert.deepEqual(taken, [isStraying ? null : action, null]);
  }
});
