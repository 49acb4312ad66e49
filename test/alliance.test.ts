/*
 * Walks through the alliance pages with Playwright as a guest or a member would, from finding a
 * merchant to paying, reading the orders, sharing, finding the way and scanning codes. The tests
 * share one shop and one member, so orders and the merchants' money carry over from test to test,
 * and most checks on them compare with a count or sum taken beforehand. A test acts on the page,
 * then reads the outcome both on the screen and directly in the mall's data through `newest` and
 * `member`. Answers are lost, delayed or refused through `shop.mall.next` or a Playwright route,
 * which must be set before the tap that sends the request.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import { allianceOrdersOf, payAllianceOrder } from '../mall/data/alliance-orders';
import {
  addressIn,
  answer,
  arriveAt,
  frontFrame,
  openSharedShop,
  pressBack,
  type Setting,
  sees,
  submitLogin,
  told,
  until,
} from './browser';

/**
 * The tests type this digit by digit where a payment should succeed; `111111` stands in for a
 * wrong password.
 */
const payPassword = '202718';
/** The pages belong to the merchant "巷口面馆", his owner is member 4. */
const atCounter = 'alliance/offlinePay.html?id=1&type=2';

/**
 * Opened once for the whole run, so a test that changes an offer or the member's password has to
 * put the old value back itself.
 */
const shop = await openSharedShop();
/**
 * This is the object the mall itself works with: setting a balance here changes what the next
 * request finds, and a payment made on the page shows up here.
 */
const member = shop.member();
beforeEach(() => {
  // Emptied in place, since the mall keeps writing to this same array; the counts of requests then
  // begin at zero in each test.
  shop.mall.asked.length = 0;
  // The expected balances below count down from these numbers, for example 100 - 26 = 74. Orders
  // are not reset.
  Object.assign(member, { user_balance: 100, user_integral: 50, goods_balance: 0 });
});

const orders = () => allianceOrdersOf(shop.mall.mall, member);
const newest = () => {
  // Relies on the list beginning with the latest order. Read it again after each step, because a
  // new order changes which one comes first.
  const [order] = orders();
  assert(order);
  return order;
};

/**
 * Permission and position belong to the browser context, so other pages opened in it are placed as
 * well. The default position is the one for which the pages show 杭州市.
 */
async function bePlaced(page: Page, longitude = 120.1551, latitude = 30.2741): Promise<void> {
  await page.context().grantPermissions(['geolocation']);
  await page.context().setGeolocation({ longitude, latitude });
}

async function type(frame: Page | Frame, keys: string): Promise<void> {
  // The tap on the amount comes before the keys, and the keys add to what already stands there
  // instead of replacing it.
  await frame.click('.counter-amount');
  for (const key of keys) {
    // `<` and `.` are found by their labels. Any other key gives undefined here and is found by
    // its text below, where the quotes ask for an exact match.
    const name = { '<': '[aria-label=删除]', '.': '[aria-label=点]' }[key];
    await frame.click(`.counter-keys >> ${name ?? `text="${key}"`}`);
  }
}

async function typePassword(frame: Page | Frame, digits = payPassword): Promise<void> {
  // Each click waits for the sheet to be there, so this can follow directly on the tap that asks
  // for payment. The selector is bound to the sheet to keep clear of the counter's own keys.
  for (const digit of digits) await frame.click(`.password-sheet .keypad >> text="${digit}"`);
}

/** The two ways of paying, as their switches stand. */
const ways = (frame: Page | Frame) =>
  frame.$$eval('.counter-ways [role=switch]', (rows) =>
    rows.map((row) => row.getAttribute('aria-checked')).join(),
  );

test('a guest finds a merchant nearby, signs in on the way, and has bought an offer that waits for him', async () => {
  const page = await shop.newVisitor('browser');
  await bePlaced(page);
  await page.goto(`${shop.mall.url}/dist/index.html`);
  await page.click('text=附近商家');
  await page.waitForURL('**/alliance/index.html');
  await page.click('.parts >> text=面食点心');
  await page.waitForURL(/alliance\/classify/);
  await page.click('.merchant-rows >> text=巷口面馆');
  await page.click('.offer-rows >> text=招牌片儿川');
  await page.click('text=立即抢购');
  await page.waitForURL(/login\.html/);
  // The login comes between the offer and its payment page; the address awaited next shows that
  // the offer's number and type survive it.
  await submitLogin(page);
  await page.waitForURL(/alliance\/offlinePay\.html\?id=1011&type=3/);
  await page.fill('[aria-label=留言]', '不要葱');
  await page.waitForSelector('.counter-amount >> text=26.00');
  await page.click('text=余额支付');
  await page.click('text=立即支付');
  await typePassword(page);
  await page.waitForSelector('text=恭喜您，支付成功！');
  // The offer costs 32, of which 6 are covered by `user_integral`: the balance falls from 100 to
  // 74 and the integral from 50 to 44.
  assert.deepEqual([member.user_balance, member.user_integral, newest().payRemarks], [74, 44, '不要葱']);
  await page.click('text=查看订单');
  await page.waitForURL(/order1\.html\?key=2&alliance=1/);
  // The pager holds several lists at once and marks those out of view as inert, so the selector
  // must leave them out.
  await page.click(`.tab-pager > section:not([inert]) li:has-text("${newest().orderNumber}") .body`);
  // The order knows only that it is for an offer, and not of which kind.
  await page.click('.order-goods >> text=招牌片儿川');
  await page.waitForSelector('.offer-card >> text=脆萝卜');
});

test('any sum is paid at the counter: from the balance, through WeChat, or from both together', async () => {
  const owner = shop.member(4);
  for (const setting of ['browser', 'app', 'wechat'] as const) {
    // Every round takes 30 from the balance, so it is filled up again to let each setting start
    // from the same 100.
    member.user_balance = 100;
    const before = owner.alliances_money;
    const page = await shop.visit(setting, atCounter, 'member');
    const counter = await arriveAt(page, atCounter);
    await type(counter, '30');
    await counter.click('text=余额支付');
    // The first switch is the balance and the second WeChat. 30 is within the 100 he has, so the
    // balance alone is enough.
    assert.equal(await ways(counter), 'true,false');
    // While he types, the sum rises above what he has, and falls again.
    await type(counter, '0.5');
    // `30` followed by `0.5` reads 300.5. Less the 100 of the balance, 200.50 is left for WeChat,
    // whose switch therefore turns on by itself.
    await counter.waitForSelector('text=￥200.50');
    assert.equal(await ways(counter), 'true,true');
    // Three deletions turn 300.5 back into 30, and the second way of paying has to go off again
    // without a tap.
    await type(counter, '<<<');
    assert.equal(await ways(counter), 'true,false');
    await counter.click('text=立即支付');
    await typePassword(counter);
    await sees(page, '恭喜您，支付成功！');
    const { price, orderState } = newest();
    assert.deepEqual([price, orderState, member.user_balance], [30, 4, 70], setting);
    // Only the growth counts, since the owner keeps what earlier rounds brought in. Rounding lets
    // small fractions in the difference pass.
    assert.equal(Math.round(owner.alliances_money - before), 30);
  }

  // `due` is what WeChat asks for and `left` the balance afterwards. Without a tap WeChat takes
  // all 12.50 and the 100 stay; with the balance switched on, 130 splits into 100 from the balance
  // and 30 from WeChat.
  const inWeChat: [sum: string, taps: string[], due: string, left: number][] = [
    ['12.5', [], '¥12.50', 100],
    ['130', ['余额支付'], '¥30.00', 0],
  ];
  for (const [sum, taps, due, left] of inWeChat) {
    member.user_balance = 100;
    const page = await shop.visit('wechat', atCounter, 'member');
    // Run twice for each sum, first to fail and then to succeed, so it looks up the counter anew
    // each time instead of keeping a frame from before.
    const pay = async () => {
      const counter = await arriveAt(page, atCounter);
      await type(counter, sum);
      for (const tap of taps) await counter.click(`text=${tap}`);
      await counter.click('text=立即支付');
      await sees(page, due);
    };
    await pay();
    await answer(page, '支付失败');
    await arriveAt(page, 'order1.html?key=1&alliance=1');
    // After the refusal the balance must still be 100, also where it was to bear part of the sum:
    // its share is not taken ahead of WeChat's.
    assert.deepEqual([newest().payState, member.user_balance], [1, 100], 'neither is charged alone');
    // The page shown inside is named by the `page` parameter of the outer address, so replacing
    // that leads back to the counter in the same visit.
    await page.goto(page.url().replace(/page=.*/, `page=${encodeURIComponent(atCounter)}`));
    await pay();
    await answer(page, '确认支付');
    await sees(page, '恭喜您，支付成功！');
    // The order carries the full sum, such as 130, and not just the 30 that went through WeChat.
    assert.deepEqual([newest().price, newest().payState, member.user_balance], [Number(sum), 2, left]);
  }
  assert.deepEqual(shop.mall.unanswered, []);
});

test('WeChat takes a payment only in its own browser; elsewhere the order waits', async () => {
  for (const setting of ['browser', 'app'] as Setting[]) {
    const page = await shop.visit(setting, atCounter, 'member');
    const counter = await arriveAt(page, atCounter);
    await type(counter, '8');
    await counter.click('text=立即支付');
    if (setting === 'browser') await page.waitForSelector('text=请在微信客户端打开链接');
    else {
      // The front frame is looked up on every call, because it changes as pages are opened and
      // closed in the app.
      const isShown = async () => /thirdParty/.test((await frontFrame(page)).url());
      await until('the shop around it', isShown);
      const shown = await frontFrame(page);
      // In the app the hint stands in a page embedded in another one, so it has to be reached
      // through the iframe. The way back belongs to the page around it.
      await shown.frameLocator('iframe').getByText('请在微信客户端打开链接').waitFor();
      await shown.click('.float-back');
      await until('another page', async () => !(await isShown()));
    }
    // The order exists with state 1 although no money has moved; it is not dropped when WeChat
    // cannot be used.
    assert.deepEqual([newest().price, newest().orderState], [8, 1]);
  }
});

test('an order is placed once and paid once, whichever answer gets lost, and can wait for its money', async () => {
  const page = await shop.visit('browser', atCounter, 'member');
  const count = orders().length;
  await type(page, '20');
  await page.click('text=余额支付');
  const empty = { json: { status: '0', errMsg: '' } };
  // Answered in the browser for one request, so this first attempt does not reach the mall and
  // cannot have left an order there.
  await page.route('**/alliancesOrder/saveOrder*', (route) => route.fulfill(empty), { times: 1 });
  await page.click('text=立即支付');
  await told(page, '网络异常，请稍后再试');
  // The same message is expected again below. Unless the first one has gone, the second check
  // could be met by the old toast.
  await page.waitForSelector('.toast', { state: 'detached' });
  // Once a browser would repeat it by itself.
  shop.mall.next('phone/alliancesOrder/saveOrder', { lose: true, always: true });
  await page.click('text=立即支付');
  await told(page, '网络异常，请稍后再试');
  // Called without options, this ends the loss, and the next attempt gets its answer.
  shop.mall.next('phone/alliancesOrder/saveOrder');
  await page.click('text=立即支付');
  await page.click('.password-sheet [aria-label=关闭]');
  await page.waitForURL(/order1\.html\?key=1&alliance=1/);
  // Three taps add one order: the first did not arrive, the second was saved but its answer lost,
  // and the third must find that order instead of adding another. Closing the password sheet
  // leaves it unpaid.
  assert.deepEqual([orders().length - count, newest().price], [1, 20]);

  const { orderNumber } = newest();
  await page.click(`li:has-text("${orderNumber}") >> text=去付款`);
  await page.waitForURL(/alliance\/offlinePay/);
  // What the address says of the sum counts for nothing.
  await page.goto(page.url().replace(/price=.*/, 'price=0.01'));
  await page.waitForSelector('.counter-amount >> text=20.00');
  await page.click('text=余额支付');
  await page.click('text=立即支付');
  await typePassword(page, '111111');
  await told(page, '支付密码不正确');
  // The digits of the wrong password must be cleared before the right ones are typed, or the two
  // would mix.
  await page.waitForSelector('[aria-label="支付密码，已输入0位"]');
  // The payment is carried out but its answer is lost, so the page has to learn of the success in
  // another way. One charge of 20 leaves 80.
  shop.mall.next('phone/alliancesOrder/alliancesOrderPay', { lose: true, always: true });
  await typePassword(page);
  await page.waitForSelector('text=恭喜您，支付成功！');
  assert.deepEqual([orders().length - count, newest().payState, member.user_balance], [1, 2, 80]);

  // The address of an order that is already paid leads on to the list of finished ones instead of
  // offering to take the money again.
  await page.goto(`${shop.mall.url}/dist/${atCounter}&orderNumber=${orderNumber}`);
  await page.waitForURL(/order1\.html\?key=4&alliance=1/);
});

test('who has paid an order from his list whose number had got lost can pay the same sum once more', async () => {
  const page = await shop.visit('browser', atCounter, 'member');
  const pay = async (sum?: string) => {
    if (sum) await type(page, sum);
    await page.click('text=余额支付');
    await page.click('text=立即支付');
  };
  // The mall saves the order while the page does not hear its number; the member then finds it in
  // his list and pays it from there.
  shop.mall.next('phone/alliancesOrder/saveOrder', { lose: true, always: true });
  await pay('20');
  await told(page, '网络异常，请稍后再试');
  shop.mall.next('phone/alliancesOrder/saveOrder');
  await page.goto(`${shop.mall.url}/dist/order1.html?key=1&alliance=1`);
  await page.click(`li:has-text("${newest().orderNumber}") >> text=去付款`);
  // The first round pays the order from the list, whose sum is already there, so nothing is typed.
  // The next two are new payments of 20. Were one taken for the order already paid, the balance
  // would stop falling at 80.
  for (const left of [80, 60, 40]) {
    await page.waitForSelector('.counter-amount');
    await pay(left === 80 ? '' : '20');
    await typePassword(page);
    await page.waitForSelector('text=恭喜您，支付成功！');
    assert.equal(member.user_balance, left);
    await page.goto(`${shop.mall.url}/dist/${atCounter}`);
  }

  // Where there is no such order, nothing can be paid.
  await page.goto(`${shop.mall.url}/dist/${atCounter}&orderNumber=LM1`);
  await page.waitForSelector('.nothing >> text=订单不存在');
  // `isVisible` answers at once without waiting, so the notice has to be there before the missing
  // button proves anything.
  assert.equal(await page.isVisible('text=立即支付'), false);
});

test('who loads the page again while his payment is on its way pays once, and hears of it', async () => {
  const page = await shop.visit('browser', atCounter, 'member');
  const count = orders().length;
  const pay = async () => {
    await type(page, '20');
    await page.click('text=余额支付');
    await page.click('text=立即支付');
  };
  const beginToPay = async () => {
    // A placeholder until the promise is made. Its callback runs at once, so the real function has
    // taken its place before anything below uses it.
    let resolve = () => {};
    const promise = new Promise<void>((arrive) => {
      resolve = arrive;
    });
    // The mall holds the payment back until the returned function is called, which lets a test
    // reload the page in between.
    shop.mall.next('phone/alliancesOrder/alliancesOrderPay', { after: promise });
    const payments = shop.asked('phone/alliancesOrder/alliancesOrderPay').length;
    await pay();
    await typePassword(page);
    // The reload must wait until the mall has received the request; otherwise it could cut the
    // payment off before it was sent.
    await until('the payment', () => shop.asked('phone/alliancesOrder/alliancesOrderPay').length > payments);
    await page.reload();
    return resolve;
  };

  let arrive = await beginToPay();
  arrive();
  // Nor is he through with it when he loads the page again before he has read so, or signs out.
  const notice = '#dialog:has-text("您刚才向巷口面馆支付的￥20.00已成功")';
  await page.waitForSelector(`${notice} .answers`);
  await page.reload();
  await page.waitForSelector(`${notice} .answers`);
  // A mall that is too busy to look has said nothing of it.
  const look = 'phone/alliancesOrder/selectByOrderNumber';
  const looks = shop.asked(look).length;
  // The look is refused, so the page cannot tell whether the money went through. It must keep the
  // payment in mind, and the next attempt brings the notice instead of a second order.
  shop.mall.next(look, { refuse: '系统繁忙' });
  await page.reload();
  await until('a look', () => shop.asked(look).length > looks);
  await pay();
  await page.waitForSelector(`${notice} .answers`);
  await page.goto(`${shop.mall.url}/dist/setting.html`);
  await page.click('text=退出当前账户');
  await page.click('.answers >> text=确定');
  await page.waitForURL(/login\.html/);
  await page.goto(`${shop.mall.url}/dist/${atCounter}`);
  await submitLogin(page);
  // Signing out and in again has not lost the notice; opening the result is what settles it.
  // Through all of this there is one order and one charge of 20.
  await page.click(`${notice} >> text=查看结果`);
  await page.waitForSelector('text=恭喜您，支付成功！');
  assert.deepEqual([orders().length - count, member.user_balance], [1, 80]);

  // The first is still on its way when he pays again, and mistypes his password.
  await page.goto(`${shop.mall.url}/dist/${atCounter}`);
  arrive = await beginToPay();
  await pay();
  await typePassword(page, '111111');
  await told(page, '支付密码不正确');
  await page.reload();
  await pay();
  await typePassword(page);
  await page.waitForSelector('text=恭喜您，支付成功！');
  // The delayed first payment is let go after the second has succeeded. Both are for the same
  // order, so this part adds one order and takes 20, from 80 to 60.
  arrive();
  await page.reload();
  await page.waitForSelector('text=恭喜您，支付成功！');
  assert.deepEqual([orders().length - count, member.user_balance], [2, 60]);

  // He has to sign in again while the password is asked for.
  await page.goto(`${shop.mall.url}/dist/${atCounter}`);
  await pay();
  await page.waitForSelector('.password-sheet');
  // No request may be under way when the sessions go, so that it is the payment itself that meets
  // the missing login.
  await page.waitForLoadState('networkidle');
  shop.mall.mall.sessions.clear();
  await typePassword(page);
  await submitLogin(page);
  await pay();
  await typePassword(page);
  await page.waitForSelector('text=恭喜您，支付成功！');
  // He asked to pay twice, before and after the login, yet one order is added: the second time
  // takes up the one already placed.
  assert.deepEqual([orders().length - count, member.user_balance], [3, 40]);

  // What he has left unpaid is paid right after the page has asked for it.
  await page.goto(`${shop.mall.url}/dist/${atCounter}`);
  await pay();
  await page.waitForSelector('.password-sheet');
  await page.reload();
  const order = newest();
  let questions = 0;
  await page.route('**/selectByOrderNumber*', (route) => {
    questions += 1;
    // The payment is made before the second question is passed on to the mall, so its answer
    // already tells of a paid order. The page must then give the notice and not charge again.
    if (questions === 2) payAllianceOrder(shop.mall.mall, order, order.price);
    return route.fallback();
  });
  await pay();
  await page.waitForSelector(`${notice} .answers`);
  assert.deepEqual([orders().length - count, member.user_balance], [4, 20]);
  // He reads of it among his orders, and pays the same merchant once more.
  await page.goto(`${shop.mall.url}/dist/order1.html?key=0&alliance=1`);
  await page.waitForSelector(`li:has-text("${order.orderNumber}"):has-text("已完成")`);
  await page.goto(`${shop.mall.url}/dist/${atCounter}`);
  await pay();
  // The password sheet shows that the settled payment no longer stands in the way of a new one.
  // Nothing is charged here.
  await page.waitForSelector('.password-sheet');
});

test('a price or a balance that has changed meanwhile is shown before anybody pays', async () => {
  const page = await shop.visit('browser', atCounter, 'member');
  await type(page, '130');
  await page.click('text=余额支付');
  await page.waitForSelector('.rest >> text=￥30.00');
  // Changed behind the page's back: it still shows 100 from the balance and 30 to pay otherwise.
  // The tap has to be turned down and the rest become 130 - 60 = 70.
  member.user_balance = 60;
  await page.click('text=立即支付');
  await told(page, '余额已变化，请刷新后重试');
  await page.waitForSelector('.rest >> text=￥70.00');

  const offer = shop.mall.mall.alliance.offers.get(1011);
  assert(offer);
  // Kept to be put back at the end, because the offer belongs to the shop that all tests share.
  const { price } = offer;
  await page.goto(`${shop.mall.url}/dist/alliance/offlinePay.html?id=1011&type=3`);
  await page.waitForSelector('.counter-amount >> text=26.00');
  // With 6 covered by the integral, a price of 35 makes 29, where the page still shows 26.
  offer.price = 35;
  await page.click('text=余额支付');
  await page.click('text=立即支付');
  await told(page, '价格已变化，请刷新后重试');
  await page.waitForSelector('.counter-amount >> text=29.00');

  // Where red packets cover all of it there is nothing for WeChat to take.
  offer.price = offer.integral;
  await page.reload();
  await page.waitForSelector('.counter-amount >> text=0.00');
  await page.click('text=立即支付');
  await typePassword(page);
  await page.waitForSelector('text=恭喜您，支付成功！');
  assert.deepEqual([newest().payState, member.user_balance, member.user_integral], [2, 60, 44]);
  offer.price = price;
});

test('who has no payment password sets one before he orders; a result without a payment is none', async () => {
  const { paypassword } = member;
  member.paypassword = '';
  const count = orders().length;
  const page = await shop.visit('browser', atCounter, 'member');
  await type(page, '5');
  await page.click('text=余额支付');
  await page.click('text=立即支付');
  await page.waitForSelector('text=您还未设置支付密码');
  // The question about the password must come before the order is saved, or a member who turns
  // back would leave an unpaid order behind.
  assert.equal(orders().length, count);
  member.paypassword = paypassword;

  // The address below claims that 9 were paid for this order, while the mall holds it as unpaid.
  // The page must go on confirming and not believe the address.
  const unpaid = orders().find(({ payState }) => payState === 1)?.orderNumber;
  await page.goto(
    `${shop.mall.url}/dist/alliance/payResult.html?total_amount=9&type=2&out_trade_no=${unpaid}`,
  );
  await page.waitForSelector('text=正在确认支付结果');
  // Without a `type` the number means a shop outside the alliance, so the visitor is led to the
  // payment page one folder up, where number 1 is a different shop.
  await page.goto(`${shop.mall.url}/dist/alliance/offlinePay.html?id=1`);
  await page.waitForURL(/dist\/offlinePay\.html\?id=1$/);
  await page.waitForSelector('text=近邻优选 · 文三路店');
});

test('who is not found asks again, and sees what is near wherever he moves or is said to be', async () => {
  const page = await shop.visit('browser', 'alliance/index.html');
  await page.waitForSelector('text=没有找到您的位置');
  await bePlaced(page);
  await page.click('text=重新定位');
  await page.waitForSelector('.merchant-rows >> text=巷口面馆');
  const firstPages = shop.asked('alliancesBusiness/select').filter(({ params }) => params.page === '1');
  // The failed search for his place and the successful one together ask for the first page of
  // merchants once.
  assert.equal(firstPages.length, 1);

  const phone = await shop.visit('app', 'alliance/index.html', 'member');
  const home = await arriveAt(phone, 'alliance/index.html');
  await home.waitForSelector('.merchant-rows >> text=巷口面馆');
  await phone.evaluate(() => window.phone.setPosition({ lng: 121.4737, lat: 31.2304, city: '上海市' }));
  // Moving the phone alone is not relied on to change the list; the tap on the city looks for the
  // place again.
  await home.click('.alliance-head .city');
  await home.waitForSelector('.merchant-rows >> text=日出咖啡 · 上海店');
  assert.equal(await home.isVisible('text=巷口面馆'), false);
  const shopsIn = () => home.evaluate(() => localStorage.getItem('cityName'));
  assert.notEqual(await shopsIn(), '上海市', 'he shops where he did');

  const named = 'lng=104.0668&lat=30.5728&city=%E6%88%90%E9%83%BD%E5%B8%82';
  await page.goto(`${shop.mall.url}/dist/alliance/index.html?${named}`);
  await page.waitForSelector('.alliance-head >> text=成都市');
  await page.click('.merchant-rows >> text=成都店');
  await page.click('.merchant-tiles >> text=成都店');
  await page.goto(`${shop.mall.url}/dist/personal.html?alliance=1`);
  await submitLogin(page);
  await page.click('.tab-bar >> text=首页');
  // The named place is kept through the merchant, the member's centre and the login, and the first
  // tab leads back to exactly that address.
  await page.waitForURL((address) => address.href.endsWith(named));
  // A second tab shares the login and the position but not the named place, so it shows the city
  // where he really is.
  const another = await page.context().newPage();
  await another.goto(`${shop.mall.url}/dist/personal.html?alliance=1`);
  await another.click('.tab-bar >> text=首页');
  await another.waitForSelector('.alliance-head >> text=杭州市');
  // Coordinates without a city do not count as a named place, and the page falls back to his own
  // position.
  await page.goto(`${shop.mall.url}/dist/alliance/index.html?lng=104.0668&lat=30.5728`);
  await page.waitForSelector('.alliance-head >> text=杭州市');
});

test('what is shared names the category or the merchant in front, and who has shared it', async () => {
  const page = await shop.visit('wechat', 'alliance/index.html?user_referee=999', 'member');
  const shared = () => page.evaluate(() => window.phone.shareMessage());
  // The title follows the page with some delay, so it is polled; the title also names the wait.
  const shares = (title: string) => until(title, async () => (await shared()).title === title);
  await shares('商家联盟 - 美食');
  const home = await frontFrame(page);
  await home.click('.tab-strip >> text=酒店');
  await shares('商家联盟 - 酒店');
  // The visitor came with the referee 999, but the link he passes on must carry the member's own
  // number instead.
  assert.match((await shared()).link, /\/alliance\/index\.html\?user_referee=13857126021$/);
  await home.click('.tab-strip >> text=美食');
  await home.click('.merchant-rows >> text=巷口面馆');
  await shares('巷口面馆(拱墅区中山北路 62 号)');

  // What he pays is nobody else's business.
  const payment = await shop.visit('wechat', `${atCounter}&price=20&orderNumber=1`, 'member');
  const link = () => payment.evaluate(() => window.phone.shareMessage().link);
  await until('a link', async () => (await link()).endsWith('/alliance/index.html?user_referee=13857126021'));
});

test('the way to a merchant leads to a map app and back', async () => {
  for (const setting of ['browser', 'app'] as const) {
    const page = await shop.newVisitor(setting);
    if (setting === 'browser') await bePlaced(page);
    // A link has named another city, but the way begins where he stands.
    const named = 'alliance/index.html?lng=104.0668&lat=30.5728&city=%E6%88%90%E9%83%BD%E5%B8%82';
    await page.goto(addressIn(setting, named, shop.mall.port).whole);
    await (await arriveAt(page, named)).waitForSelector('.merchant-rows >> text=成都店');
    await page.goto(addressIn(setting, 'alliance/store.html?id=105', shop.mall.port).whole);
    await (await arriveAt(page, 'alliance/store.html?id=105')).click('text=定位');
    await sees(page, '驾车');
    const place = await frontFrame(page);
    // A distance of one digit before the point shows that the way starts near the merchant's
    // street. From the place named in the link it would be far longer.
    assert.match((await place.textContent('footer [role=status]')) ?? '', /^驾车 \d(\.\d)?千米/);
    await place.waitForSelector('.map-way');
    await place.click('[aria-label=打开地图应用]');
    const link = place.locator('.map-apps >> text=高德地图');
    assert.match(
      (await link.getAttribute('href')) ?? '',
      /^androidamap:.*%E6%B5%99%E6%B1%9F%E7%9C%81.*&lat=30\.\d+&lon=120\./,
    );
    // In the browser the address of the map app is enough; in the app the tap is also confirmed,
    // and exactly one address must have been handed over.
    if (setting === 'app') {
      await link.click();
      await answer(page, '确定');
      assert.equal((await page.evaluate(() => window.phone.handedOver())).length, 1);
    }
    await place.click('.map-apps >> text=取消');
    await place.click('[aria-label=返回]');
    await arriveAt(page, 'alliance/store.html?id=105');
  }
});

test("in the app, back leads from the member's centre to the alliance", async () => {
  const phone = await shop.visit('app', 'alliance/index.html', 'member');
  await (await arriveAt(phone, 'alliance/index.html')).click('text=个人中心');
  await arriveAt(phone, 'personal.html?alliance=1');
  await phone.evaluate(() => window.phone.pressBack());
  await arriveAt(phone, 'alliance/index.html');

  const started = await shop.visit('app', 'index.html', 'member');
  await (await arriveAt(started, 'index.html')).click('text=附近商家');
  await (await arriveAt(started, 'alliance/index.html')).click('text=个人中心');
  await (await arriveAt(started, 'personal.html?alliance=1')).waitForSelector('.tab-bar >> text=入驻流程');
  // The home to which its first tab leads is the one that he has come from.
  await (await frontFrame(started)).click('.tab-bar >> text=首页');
  await arriveAt(started, 'alliance/index.html');
  // The tab must have gone back to the alliance that was already open. A second copy on top would
  // make this step end at the member's centre and not at the home.
  await started.evaluate(() => window.phone.pressBack());
  await arriveAt(started, 'index.html');
});

test("back leads from the alliance's orders to the member centre that one has come from", async () => {
  for (const setting of ['browser', 'app'] as const) {
    const page = await shop.visit(setting, 'alliance/index.html', 'member');
    await (await arriveAt(page, 'alliance/index.html')).click('text=个人中心');
    await (await arriveAt(page, 'personal.html?alliance=1')).click('text=待付款');
    await (await arriveAt(page, 'order1.html?key=1&alliance=1')).click('[aria-label=返回]');
    await arriveAt(page, 'personal.html?alliance=1');
    // After the arrow has led from the orders to the member's centre, one more step back reaches
    // the alliance, so the list must not be left in between.
    await pressBack(page);
    await arriveAt(page, 'alliance/index.html');
  }
});

test('in the app, an order that is paid from the list leads to the list, which lies there once', async () => {
  const phone = await shop.visit('app', 'alliance/index.html', 'member');
  await (await arriveAt(phone, 'alliance/index.html')).click('text=个人中心');
  await (await arriveAt(phone, 'personal.html?alliance=1')).click('text=待付款');
  const list = await arriveAt(phone, 'order1.html?key=1&alliance=1');
  // No order is placed in this test; it needs one that is still unpaid in the shop's data, and a
  // balance of 100 that covers it.
  await list.click('text=去付款');
  await until('the payment', async () => /offlinePay/.test((await frontFrame(phone)).url()));
  const counter = await frontFrame(phone);
  await counter.click('text=余额支付');
  await counter.click('text=立即支付');
  await typePassword(counter);
  await sees(phone, '恭喜您，支付成功！');
  await (await frontFrame(phone)).click('text=查看订单');
  await until('the paid orders', async () => /order1\.html\?key=[24]/.test((await frontFrame(phone)).url()));
  // One step back from the paid orders has to skip the result, the counter and the earlier view of
  // the list, and arrive where the list was opened.
  await phone.evaluate(() => window.phone.pressBack());
  await arriveAt(phone, 'personal.html?alliance=1');
});

test('a code is followed where it leads to an address, and read where it does not', async () => {
  const payee = shop.member(2);
  // What a member shows to be paid.
  const own = await shop.visit('app', 'alliance/index.html');
  const guest = await arriveAt(own, 'alliance/index.html');
  await guest.click('[aria-label=更多]');
  await guest.click('text=付款码');
  await submitLogin(await arriveAt(own, 'login.html?redirect=alliance%2Findex.html'), {
    account: payee.user_account,
  });
  const picture = await (await arriveAt(own, 'alliance/index.html')).getAttribute('.code-card img', 'src');
  // The picture's file name holds the code's text in base64url, so the test can feed the scanner
  // what another phone would read. A missing picture gives an empty text.
  const code = Buffer.from(/codes\/(.+)\.svg/.exec(picture ?? '')?.[1] ?? '', 'base64url').toString();

  // The member's code stands last because it leads away from the scanner, while the other two are
  // shown in a dialog and leave it open. The `javascript:` text must be shown as it is and not
  // run.
  const texts: [text: string, shown: string][] = [
    ['桌号 12', '桌号 12'],
    ['javascript:alert(1)', 'javascript:alert(1)'],
    [code, payee.user_name],
  ];
  const phone = await shop.visit('app', 'alliance/index.html', 'member');
  await (await frontFrame(phone)).click('[aria-label=更多]');
  await (await frontFrame(phone)).click('text=扫一扫');
  const scanner = await arriveAt(phone, 'snap.html');
  for (const [text, shown] of texts) {
    await phone.evaluate((text) => window.phone.setCamera(text), text);
    await sees(phone, shown);
    if (text === code) continue;
    // The camera loses the text before the dialog is closed; otherwise the scanner could read the
    // same code again at once.
    await phone.evaluate(() => window.phone.setCamera(''));
    await scanner.click('#dialog >> text=确定');
  }
  assert.match((await frontFrame(phone)).url(), /cash\.html\?phone=/);
  await until('the camera is off', async () => !(await phone.evaluate(() => window.phone.isCameraOn())));
  // The scanner gives way to the page it leads to, so one step back arrives at the alliance.
  await phone.evaluate(() => window.phone.pressBack());
  await arriveAt(phone, 'alliance/index.html');

  // A fresh visitor is needed because the script has to be blocked before the first page loads.
  const weChat = await shop.newVisitor('wechat', 'member');
  await weChat.route('**/wechat.js', (script) => script.abort());
  await weChat.goto(addressIn('wechat', 'alliance/index.html', shop.mall.port).whole);
  const unknown = await arriveAt(weChat, 'alliance/index.html');
  await unknown.click('[aria-label=更多]');
  await unknown.click('text=扫一扫');
  await told(unknown, '网络异常，请稍后再试');
  // The page is not loaded again after this, so the next tap on the scanner must fetch the script
  // anew and not hold on to the failure.
  await weChat.unroute('**/wechat.js');
  for (const [text, shown] of texts) {
    const home = await arriveAt(weChat, 'alliance/index.html');
    await home.click('[aria-label=更多]');
    await home.click('text=扫一扫');
    await weChat.fill('.scanner [name=code]', text);
    await weChat.click('text=识别');
    await sees(weChat, shown);
    if (text !== code) await home.click('#dialog >> text=确定');
  }
});

test('without a camera the phone scans in another way, or the page says so and looks again on a tap', async () => {
  const phone = await shop.visit('app', 'alliance/index.html', 'member');
  const home = await arriveAt(phone, 'alliance/index.html');
  // Without an argument the phone has no camera, whereas a string, even an empty one as below,
  // gives it one. The app then offers its other scanner, and turning that down brings the page's
  // own message.
  await phone.evaluate(() => window.phone.setCamera());
  await home.click('[aria-label=更多]');
  await home.click('text=扫一扫');
  await phone.click('.scanner [aria-label=取消]');
  const scanner = await arriveAt(phone, 'snap.html');
  await scanner.waitForSelector('text=没有打开相机');
  await phone.evaluate(() => window.phone.setCamera(''));
  await scanner.click('text=重新扫码');
  // The tap alone has to bring up the video; the page is neither left nor loaded again.
  await scanner.waitForSelector('video');

  const browser = await shop.visit('browser', 'snap.html');
  await told(browser, '当前浏览器不支持扫码');
  await browser.waitForSelector('text=没有打开相机');
});
