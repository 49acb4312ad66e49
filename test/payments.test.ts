/*
 * Pays orders and typed sums in the settings a shopper may use, and compares what he reads with
 * the orders and balances in the mall. An order is made in the mall, pay opens the unpaid list and
 * presses through to the chosen way, and the test then answers for the payment service or types
 * the password. Lost answers, refusals and repeated tries are staged with shop.mall.next, to show
 * that money moves once. The tests share one mall, so balance, orders and the record of requests
 * are set back before each.
 */
import assert from 'node:assert/strict';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import { build } from '../build/build';
import { addToCart, cartLines, cartOf } from '../mall/data/carts';
import { lineOf, ordersOf, type PlacedOrder, placeOrder } from '../mall/data/orders';
import { startMall } from '../mall/server';
import { signedIn } from '../mall/visit';
import type * as ShellModule from '../src/shell';
import {
  answer,
  arriveAt,
  frontFrame,
  logIn,
  makeVisitor,
  openSharedShop,
  phoneBrowser,
  type Setting,
  type Shop,
  sees,
  submitLogin,
  told,
} from './browser';

/**
 * A global of the pages, declared here for its types. It can be used only inside callbacks that
 * run in a page.
 */
declare const Shell: typeof ShellModule;

const payPassword = '202718';

const shop = await openSharedShop();
beforeEach(() => {
  // Emptying the array in place keeps it the same array, which the mall goes on filling. Counts of
  // requests in a test thus start at zero.
  shop.mall.asked.length = 0;
  // Sums such as 970 or 980 in the tests below are reckoned from this balance.
  shop.member().user_balance = 1000;
  for (const order of ordersOf(shop.mall.mall, shop.member())) order.isDeleted = true;
});

/** An order of the member that is still to be paid. */
function unpaidOrder(total_amount = 30, advance_pay = 2): PlacedOrder {
  const chestnuts = shop.mall.mall.products.get(10206);
  assert(chestnuts);
  const { merchant_id, merchant_name } = chestnuts;
  const product_list = [lineOf(chestnuts, '无属性库存')];
  return placeOrder(shop.mall.mall, shop.member(), {
    ...{ merchant_id, merchant_name, product_list, total_amount, total_integral: 0, advance_pay },
  });
}

/** Opens the member's unpaid orders, and pays one of them in this way. */
async function pay(setting: Setting, way: string, order = unpaidOrder()): Promise<Page> {
  // The page returned has already pressed 立即付款. What follows, a password or the answer of a
  // payment service, is left to the caller, as it differs by way.
  const page = await shop.visit(setting, 'order.html?key=1', 'member');
  await payAgain(page, way, order);
  return page;
}

async function payAgain(page: Page, way: string, { order_number }: PlacedOrder): Promise<void> {
  // Needs a page that is at the unpaid list or on its way there. In the app the result is the
  // frame that shows it.
  const list = await arriveAt(page, 'order.html?key=1');
  // The card is found by its number, because orders of other journeys may stand in the same list
  // at the same time.
  await list.click(`li:has-text("${order_number}") >> text=去付款`);
  await list.click(`.way-list >> text=${way}`);
  await list.click('text=立即付款');
}

async function typePassword(page: Page, digits = payPassword): Promise<void> {
  // The keypad belongs to the page in front, which in the app is a frame inside the phone.
  const frame = await frontFrame(page);
  for (const digit of digits) await frame.click(`.password-sheet .keypad >> text="${digit}"`);
}

/** Most of a journey is waiting, so that several together take little longer than one. */
const sideBySide = async <Case>(cases: Case[], journey: (one: Case) => Promise<void>): Promise<void> => {
  // Nine cases run as 0 to 3, 4 to 7 and 8 alone. A group begins when the one before has ended,
  // which limits the pages open at once.
  for (let from = 0; from < cases.length; from += 4)
    await Promise.all(cases.slice(from, from + 4).map(journey));
};

const isPaid = ({ order_transaction_state }: PlacedOrder) => order_transaction_state === 2;

test('an order is paid in every way, wherever the shopper is', async () => {
  // The code is what advance_pay must be in the end. Orders begin with 2, so 4, 6 and 1 show that
  // the chosen way has been written into the order.
  const cases: [setting: Setting, way: string, code: number][] = [
    ['browser', '微信支付', 2],
    ['drawn', '微信支付', 2],
    ['browser', '支付宝支付', 6],
    ['browser', '余额支付', 1],
    ['wechat', '微信支付', 2],
    ['wechat', '余额支付', 1],
    ['app', '微信支付', 4],
    ['app', '支付宝支付', 6],
    ['app', '余额支付', 1],
  ];
  await sideBySide(cases, async ([setting, way, code]) => {
    const order = unpaidOrder();
    const page = await pay(setting, way, order);
    // Only the balance is paid with a password in the shop itself; the other ways are confirmed at
    // the payment service.
    if (code === 1) await typePassword(page);
    else await answer(page, '确认支付');
    await sees(page, '恭喜您，支付成功！');
    assert.deepEqual([isPaid(order), order.advance_pay], [true, code], `${setting}: ${way}`);
    await page.context().close();
  });
  assert.deepEqual(shop.mall.unanswered, []);
});

test('a payment that was not made leaves the order to be paid, and the shopper knows it', async () => {
  const cases: [setting: Setting, way: string, button: string, seen: string][] = [
    ['app', '微信支付', '取消', '用户中途取消'],
    ['app', '微信支付', '微信不支持', '微信不支持'],
    ['app', '支付宝支付', '支付失败', '未知错误'],
    ['browser', '支付宝支付', '取消', '待付款'],
    ['browser', '支付宝支付', '支付失败', '待付款'],
    ['wechat', '微信支付', '取消', '待付款'],
  ];
  await sideBySide(cases, async ([setting, way, button, seen]) => {
    const order = unpaidOrder();
    const page = await pay(setting, way, order);
    // Taken before the answer, while the checkout is still in front, because the app shows the
    // refusal in that very frame.
    const checkout = await frontFrame(page);
    await answer(page, button);
    // In the app he stays in the checkout and reads a toast; elsewhere he comes back to a page
    // that shows the state of the order.
    if (setting === 'app') await told(checkout, seen);
    else await sees(page, seen);
    assert(!isPaid(order), `${setting}: ${way}`);
    const list = await arriveAt(page, 'order.html?key=1');
    // The sheet may still be open from the first try and covers the list then, so the second try
    // starts from wherever he has been left.
    if (await list.isVisible('.sheet')) await list.click('.sheet >> text=立即付款');
    else await payAgain(page, way, order);
    await answer(page, '确认支付');
    await sees(page, '恭喜您，支付成功！');
    assert(isPaid(order));
    await page.context().close();
  });
});

test('the result page says what the mall knows, and only that', async () => {
  const order = unpaidOrder();
  const page = await shop.newVisitor('browser', 'member');
  // Installed before the first page loads, so that its timers follow the test's clock and half a
  // minute passes at once.
  await page.clock.install();
  await page.goto(`${shop.mall.url}/dist/order.html?key=1`);
  await payAgain(page, '微信支付', order);
  await page.waitForURL(/cashier/);
  // Meanwhile he pays something else in another tab.
  const paid = Object.assign(unpaidOrder(), { order_transaction_state: 2 });
  // The record of orders being paid now names another order, which is paid. If the result page
  // relied on it, it would report success for an order that isn't.
  await page.evaluate(
    (number) => localStorage.setItem('payingOrders', JSON.stringify([number])),
    paid.order_number,
  );
  // From here WeChat comes back without a word on how it went.
  await answer(page, '取消');
  await sees(page, '正在确认支付结果');
  // The page keeps asking for a while and then gives up; 31 seconds are enough to see it do so.
  await page.clock.runFor(31_000);
  await sees(page, '还没有收到您的付款');
  await page.click('text=重新查询');
  await sees(page, '正在确认支付结果');
  // The payment arrives late. It is entered in the mall, not in the page, so only a further
  // question of the page's can bring the news.
  order.order_transaction_state = 2;
  await page.clock.runFor(3000);
  await sees(page, '恭喜您，支付成功！');

  // In the first address data decodes to {no, which isn't valid JSON, and the page must still show
  // its result.
  const visits: [query: string, seen: string][] = [
    ['tradeStatus=success&attach=7&data=%7Bno', '恭喜您，支付成功！'],
    ['tradeStatus=fail&attach=&data=', '待付款'],
  ];
  for (const [query, seen] of visits) {
    await page.goto(`${shop.mall.url}/dist/paymentSuccess.html?${query}`);
    await sees(page, seen);
  }
  // The wait is set up before the page opens, or a quick redirect would be missed. With attach=2
  // the visitor is sent on to the other host, where attach is empty and data, {"a":1} when
  // decoded, is unchanged.
  const handedOver = page.waitForRequest(
    /health\.localhost.*\/paymentSuccess.html\?.*attach=&data=%7B%22a%22%3A1%7D/,
  );
  await page.goto(
    `${shop.mall.url}/dist/paymentSuccess.html?tradeStatus=success&attach=2&data=%7B%22a%22%3A1%7D`,
  );
  await handedOver;

  // This visitor is a new one without any record of an order, so neither success nor failure may
  // be claimed.
  const other = await shop.visit('browser', 'paymentSuccess.html?total_amount=30', 'member');
  await sees(other, '暂时无法确认支付结果');
});

test('a payment counts once, also when its answer is lost or two are begun', async () => {
  const order = unpaidOrder();
  const page = await pay('app', '微信支付', order);
  await answer(page, '已付款，但应用没有得知');
  await sees(page, '恭喜您，支付成功！');
  assert(isPaid(order));

  const second = unpaidOrder(50);
  // Both pages reach the payment service for the same order before either payment is confirmed.
  const [one, other] = await Promise.all([
    pay('browser', '支付宝支付', second),
    pay('browser', '微信支付', second),
  ]);
  await answer(one, '确认支付');
  await sees(one, '恭喜您，支付成功！');
  await answer(other, '确认支付');
  // The order was paid through the first page by then, so the second payment must not count.
  await sees(other, '您的钱没有被扣除');
  // The code of Alipay, the way that was confirmed first; the later WeChat payment has not
  // replaced it.
  assert.equal(second.advance_pay, 6);

  const third = unpaidOrder(50);
  const balance = await pay('browser', '余额支付', third);
  // The mall takes the money, but the page doesn't hear of it. However it finds out, the balance
  // may go down by 50 only once.
  shop.mall.next('phone/order/order_pay', { lose: true });
  await typePassword(balance);
  await sees(balance, '恭喜您，支付成功！');
  assert.equal(shop.member().user_balance, 1000 - third.total_amount);
});

test('a wrong password is typed anew, and too many of them are refused', async () => {
  const order = unpaidOrder();
  const page = await pay('browser', '余额支付', order);
  // The first mishap lasts until the next call replaces it. In the last row undefined clears the
  // path, so that the mall itself judges the wrong password.
  const refusals: [mishap: Parameters<Shop['mall']['next']>[1], text: string][] = [
    [{ drop: true, always: true }, '网络异常，请稍后再试'],
    [{ refuse: '您操作过快，请稍后在试!' }, '您操作过快，请稍后在试!'],
    [undefined, '支付密码不正确'],
  ];
  for (const [mishap, text] of refusals) {
    shop.mall.next('phone/order/order_pay', mishap);
    await typePassword(page, '012345');
    await told(page, text);
    // The digits of the failed try must be gone before the next one, or the two would run
    // together.
    await page.waitForSelector('[aria-label="支付密码，已输入0位"]');
  }
  assert.equal(shop.asked('phone/order/order_pay').pop()?.params.user_paypassword, '012345');
  // The delay keeps the waiting text on the page long enough to be found.
  shop.mall.next('phone/order/order_pay', { delay: 500 });
  await typePassword(page);
  await page.waitForSelector('text=正在支付请稍后');
  await sees(page, '恭喜您，支付成功！');
  assert(isPaid(order));

  // Another account is used up here, since a lock on the shared member would spoil the tests that
  // follow.
  const ask = await signedIn(shop.mall, '13600010005');
  const pays = async (password: string) => {
    const form = { alliancesId: 1, alliancesUserId: 4, money: 1, password };
    return (await ask('phone/user/payment_to_alliances', form)).errMsg;
  };
  for (let tries = 0; tries < 5; tries += 1) assert.match(await pays('000000'), /不正确/);
  // Five wrong tries came before, so now even the right password is refused.
  assert.match(await pays(payPassword), /次数过多/);
});

test('the mall takes the right amount only, and from nobody but the buyer', async () => {
  const { order_number: out_trade_no, total_amount } = unpaidOrder(30, 1);
  const form = { out_trade_no, total_amount, user_paypassword: payPassword };
  // The rows build on each other: a wrong amount and another account are refused and leave the
  // order unpaid, the third row pays it, and the fourth repeats the third and finds it paid.
  const cases: [account: string | undefined, change: Partial<typeof form>, refusal: RegExp][] = [
    [undefined, { total_amount: 0.01 }, /金额已变化/],
    ['13600010004', {}, /不存在/],
    [undefined, {}, /^$/],
    [undefined, {}, /已被支付/],
  ];
  for (const [account, change, refusal] of cases) {
    const ask = await signedIn(shop.mall, account);
    const { errMsg } = await ask('phone/order/order_pay', { ...form, ...change });
    assert.match(errMsg, refusal);
  }
  // Of the four tries just one took money: 1000 - 30 = 970.
  assert.equal(shop.member().user_balance, 970);
});

test('nothing that the mall returns leads a payer to an unsafe place', async () => {
  const order = unpaidOrder();
  const page = await shop.visit('browser', 'order.html?key=1', 'member');
  // A script, a plain http address, the scheme of an app, and nothing at all; the page has to turn
  // down each of them.
  const addresses = ['javascript:document.title="broken"', 'http://pay.example/', 'weixin://pay', ''];
  for (const qr_code of addresses) {
    const json = { status: '0', errMsg: '', data: { data: { qr_code } } };
    // The forged answer serves one request. It is in place before the press that sends it, and
    // each round sets up its own.
    await page.route('**/xfpay/PreCreate.shtml*', (route) => route.fulfill({ json }), { times: 1 });
    // After a refusal the sheet stays open, so only the first round has to come from the list.
    if (await page.isVisible('.sheet')) await page.click('.sheet >> text=立即付款');
    else await payAgain(page, '支付宝支付', order);
    await told(page, '支付暂时无法进行');
  }
  assert.match(page.url(), /order\.html/);
  // The script would have set this title if the page had opened it as an address.
  assert.notEqual(await page.title(), 'broken');
});

test("without a payment service, or a prepared payment, the shopper learns that he can't pay now", async () => {
  const order = unpaidOrder();
  const page = await shop.visit('app', 'order.html?key=1', 'member');
  const list = await arriveAt(page, 'order.html?key=1');
  // An answer that reports success but brings no data for the payment.
  const json = { status: '0', errMsg: '' };
  await page.route('**/tenpay/prepay.shtml*', (route) => route.fulfill({ json }), { times: 1 });
  await payAgain(page, '微信支付', order);
  await told(list, '网络异常，请稍后再试');
  // The open sheet would cover the list, from which payAgain starts.
  await list.click('.sheet [aria-label=关闭]');
  // This runs in the list's own frame and takes away the payment services that the app has
  // reported to it.
  await list.evaluate(() => {
    Shell.payment_channels.value = [];
  });
  await payAgain(page, '微信支付', order);
  await told(list, '手机上没有可用的微信支付');
});

test('who has no payment password is led to where he can set it', async (t) => {
  const { paypassword } = shop.member();
  // The password belongs to the shared member, and later tests type it, so it has to come back.
  t.after(() => Object.assign(shop.member(), { paypassword }));
  shop.member().paypassword = '';
  const page = await pay('browser', '余额支付');
  // From the question the selector steps up to its parent and looks for the button there, so no
  // other 确定 is pressed.
  await page.click('text=您还未设置支付密码，是否前往设置? >> xpath=.. >> text=确定');
  await page.waitForURL('**/modifyPsw.html?type=secpwd');
});

test('a friend pays what he is shown, and nobody pays again', async () => {
  const orders = [unpaidOrder(30), unpaidOrder(12.5)];
  const [first, second] = orders;
  const page = await shop.visit('browser', 'generationPay.html', 'member');
  await sees(page, '没有等待代付的订单');
  // The page reads the orders when it loads, hence the second goto. The sum to be shown is 30 +
  // 12.5 = 42.50.
  await page.evaluate((orders) => localStorage.setItem('orderInfo', JSON.stringify(orders)), orders);
  await page.goto(page.url());
  await sees(page, '42.50');
  await page.press('input', 'Enter');
  await told(page, '请先输入对方的会员账号!');

  await page.fill('input', '13600010004');
  shop.mall.next('phone/order/initiate_payment', { refuse: '您操作过快，请稍后在试!' });
  await page.click('form .button');
  await told(page, '您操作过快');
  await page.waitForSelector('text=陈立秋');
  await page.click('form .button');
  await told(page, '发送成功');
  await page.waitForURL('**/order.html?key=1');
  // The first press asks for both orders and one is refused; the second press asks for that one
  // alone. That makes 2 + 1 = 3, where sending both again would make 4.
  assert.equal(shop.asked('phone/order/initiate_payment').length, 3, 'only what was missing is sent again');

  const friend = shop.member(4);
  const { notices } = friend;
  const ask = await signedIn(shop.mall);
  const { order_number: number = '', total_amount: pay_money = 0 } = first ?? {};
  const again = { order_number: number, pay_money, user_account: friend.user_account };
  // Asks the friend for the same order with a slightly different link, so what counts as the same
  // request is the order, not the address.
  const askAgain = () =>
    ask('phone/order/initiate_payment', { ...again, url: `donePayment.html?order_number=${number}&again=1` });
  await askAgain();
  assert.equal(friend.notices.length, notices.length, 'he has the message');
  // The friend deletes the message. Now asking again has to bring it back, whereas above it added
  // nothing.
  friend.notices = notices.filter(({ content }) => !content.includes(number));
  await askAgain();
  assert.equal(friend.notices.length, notices.length, 'he had deleted it');
  friend.notices = notices;
  // A message is JSON in a text, and the link in it is the one the friend follows.
  const urls = friend.notices.map(({ content }) => JSON.parse(content).data[0].url as string);
  const url = urls.find((one) => one.includes(`${first?.order_number}`)) ?? '';
  const records = await logIn(shop.mall, { account: friend.user_account, password: 'lumvia2027' });
  const payer = await shop.newVisitor('browser');
  await payer.goto(`${shop.mall.url}/dist/index.html`);
  // Local storage belongs to a site, so the records of the login can be written only once a page
  // of the shop is open.
  await payer.evaluate((records) => {
    for (const { name, value } of records) localStorage.setItem(name, value);
  }, records);
  // Whatever the link says, the mall knows what the order costs.
  await payer.goto(`${shop.mall.url}/dist/${url.replace('pay_money=30', 'pay_money=1')}`);
  await sees(payer, '林小满');
  await sees(payer, '其中￥ 0.60为手续费');
  const before = friend.user_balance;
  await payer.click('text=慷慨付款');
  await typePassword(payer);
  await told(payer, '恭喜您，代付成功！');
  // Counted in cents to be rid of tiny remainders: 30.00 and the fee of 0.60 are 3060.
  assert.equal(Math.round((before - friend.user_balance) * 100), 3060);
  assert.deepEqual(orders.map(isPaid), [true, false]);
  await payer.waitForURL('**/message.html');
  // Going back leads to the payment again, which must now find the order paid instead of offering
  // the button.
  await payer.goBack();
  await sees(payer, '该订单已被支付！');
  // The other one he pays as well, though the answer gets lost.
  await payer.goto(`${shop.mall.url}/dist/${urls.find((one) => one.includes(`${second?.order_number}`))}`);
  await payer.click('text=慷慨付款');
  shop.mall.next('phone/order/proxy_payment', { lose: true });
  await typePassword(payer);
  await told(payer, '恭喜您，代付成功！');
  // The fee is 2% here too: 12.50 and 0.25 make 1275 cents, taken once in spite of the lost
  // answer.
  assert.equal(Math.round((before - friend.user_balance) * 100), 3060 + 1275);

  const stranger = await signedIn(shop.mall, '13600010005');
  const { order_number = '' } = second ?? {};
  // An account that has nothing to do with the order gets the same answer as for one that doesn't
  // exist.
  const { errMsg } = await stranger('phone/order/find_order_detail', { order_number });
  assert.equal(errMsg, '订单不存在');
});

test('a sum that somebody types is paid once', async () => {
  const type = async (page: Page, keys: string) => {
    const frame = await frontFrame(page);
    for (const key of keys) await frame.click(`.typed-payment .keys >> text="${key}"`);
  };
  const store = await shop.visit('wechat', 'offlinePay.html?id=1');
  await sees(store, '近邻优选 · 文三路店');
  await type(store, '12.5');
  await (await frontFrame(store)).click('.keys .button');
  await sees(store, '¥12.50');
  await answer(store, '确认支付');
  await sees(store, '付款成功');
  const elsewhere = await shop.visit('browser', 'offlinePay.html?id=1');
  await elsewhere.waitForSelector('text=该店铺使用微信收款');
  // With no way to pay here, there must be no keys to type a sum with either.
  assert.equal(await elsewhere.locator('.keys').count(), 0);

  const owner = shop.member(4);
  const before = owner.alliances_money;
  const page = await shop.visit('browser', 'offlinePay.html?id=1&type=2');
  await sees(page, '巷口面馆');
  await type(page, '0');
  await page.click('.keys .button');
  await told(page, '请输入金额');
  // The zero is still in the field and has to go before the real sum is typed.
  await page.click('.keys .delete');
  await type(page, '20');
  await page.click('.keys .button');
  await page.waitForURL(/login\.html\?redirect=/);
  await submitLogin(page);
  // The sum typed before the login must still be there after it, without being typed again.
  await page.waitForSelector('.password-sheet >> text=20');
  shop.mall.next('phone/user/payment_to_alliances', { refuse: '余额不足' });
  await typePassword(page);
  await told(page, '余额不足');
  // The mall pays, but no answer gets through as long as this is set, so the page can only say
  // that it doesn't know.
  shop.mall.next('phone/user/payment_to_alliances', { lose: true, always: true });
  await typePassword(page);
  await page.waitForSelector('text=没有收到付款结果');
  shop.mall.next('phone/user/payment_to_alliances');
  await page.click('text=知道了');
  assert.equal(await page.textContent('output'), '', 'a second tap must not pay again');
  const sums = () => [shop.member().user_balance, Math.round(owner.alliances_money - before)];
  // The refused try took nothing and the lost one counted: 1000 - 20 = 980 for him and 20 more for
  // the owner.
  assert.deepEqual(sums(), [980, 20], 'the money has gone all the same');
  // He tries again, also after a reload. Another sum is another payment, and so is the same one to somebody else.
  const payAgain = async (id: number, sum: string) => {
    // Loading the address anew drops what the page had in memory, so recognising a repeated
    // payment can't depend on that.
    await page.goto(`${shop.mall.url}/dist/offlinePay.html?id=${id}&type=2`);
    await type(page, sum);
    await page.click('.keys .button');
    await typePassword(page);
  };
  // The same sum to another merchant is a payment of its own: 980 - 20 = 960, while the owner's 20
  // stay.
  await payAgain(2, '20');
  await told(page, '付款成功');
  // From there the page leads home.
  await page.waitForURL(/index\.html/);
  assert.deepEqual(sums(), [960, 20], 'the other one has his money');
  // Typed differently but the same amount, so it must be taken for the try whose answer was lost.
  await payAgain(1, '20.0');
  await page.click('#dialog:has-text("只执行了一次") >> text=知道了');
  await page.goto(`${shop.mall.url}/dist/setting.html`);
  await page.click('text=退出当前账户');
  await page.click('.answers >> text=确定');
  await page.waitForURL(/login\.html/);
  // After signing out he meets the login in the middle of payAgain, which then waits for the
  // password keypad. The login has to be handled beside it; one after the other, the test would
  // stand still.
  await Promise.all([
    payAgain(1, '20'),
    page.waitForURL(/login\.html\?redirect=/).then(() => submitLogin(page)),
  ]);
  await page.click('#dialog:has-text("只执行了一次") >> text=知道了');
  assert.deepEqual(sums(), [960, 20]);
  await payAgain(1, '15');
  await told(page, '付款成功');
  // The new sum is paid in full: 960 - 15 = 945, and 20 + 15 = 35 for the owner.
  assert.deepEqual(sums(), [945, 35]);
});

test('the orders of one checkout are paid together; those of a nearby shop also over its counter', async () => {
  const { mall } = shop.mall;
  // Goods with a single stock entry need no choice of attributes, so they can go into the cart
  // with an empty text below.
  const goods = [...mall.products.values()].filter(
    ({ type, is_address, productAttributeStock }) =>
      type !== 2 && !is_address && productAttributeStock.length === 1,
  );
  const honey = goods.find(({ merchant_id }) => merchant_id === 1);
  const rice = goods.find(({ merchant_id }) => merchant_id === 4);
  const snack = goods.find(({ merchant_id }) => merchant_id === 21);
  // Honey and rice come from two merchants and make two orders that one payment must settle. The
  // codes are again what advance_pay has to be.
  const cases: [products: typeof goods, query: string, way: string, code: number][] = [
    [goods.filter((one) => one === honey || one === rice), '', '微信支付', 2],
    [goods.filter((one) => one === snack), '?mid=21', '线下支付', 7],
    [goods.filter((one) => one === honey), '', '余额支付', 1],
  ];
  for (const [products, query, way, code] of cases) {
    // Empties the member's cart itself, so that goods of the round before don't join this
    // checkout.
    cartOf(mall, shop.member()).length = 0;
    for (const product of products) addToCart(mall, shop.member(), product, '', 1);
    // Each line becomes a group of its own, which fits because the goods of a case come from
    // different merchants.
    const groups = cartLines(mall, shop.member()).map((row) => ({
      merchant_id: row.merchant_id,
      merchant_name: row.merchant_name,
      product_list: [row],
    }));
    const page = await shop.visit('browser', 'rule.html', 'member');
    const records = { temporaryOrder: JSON.stringify(groups), checkoutId: way, goodAddressId: '1' };
    // The checkout page reads its goods and address from local storage, so another page of the
    // shop is opened first to fill it.
    await page.evaluate((records) => Object.assign(localStorage, records), records);
    await page.goto(`${shop.mall.url}/dist/ensurePurchase.html${query}`);
    await page.click(`.way-list >> text=${way}`);
    await page.click('.pay-bar[aria-busy=false] >> text=立即付款');
    await page.click('#modal .answers >> text=确认');
    // The newest orders stand first, so the front of the list, as long as the products, is what
    // this checkout made.
    const orders = () => ordersOf(mall, shop.member()).slice(0, products.length);
    if (code === 1) {
      // Who closes the keypad finds his order among the unpaid ones.
      await page.click('.password-sheet [aria-label=关闭]');
      await payAgain(page, way, orders()[0] as PlacedOrder);
      await typePassword(page);
    }
    if (code === 2) await answer(page, '确认支付');
    // Payment over the counter involves no payment service and no password; he goes straight to
    // the orders waiting to be sent.
    if (code === 7) await page.waitForURL('**/order.html?key=2');
    else await sees(page, '恭喜您，支付成功！');
    assert.deepEqual(
      orders().map((order) => [isPaid(order), order.advance_pay]),
      products.map(() => [true, code]),
    );
  }
});

test('where Alipay sends a form of its own, only the form leads there', async (t) => {
  const folder = await mkdtemp(join(tmpdir(), 'mall-client-'));
  // The shared shop's client is of another edition, so this test builds its own and starts a
  // second mall with it.
  await build({ tenant: 'rivashop', edition: 2, local: true, minify: false, out: folder });
  const mall = await startMall({ package: folder });
  // Both are given back even when the test fails: the mall's port and the folder, which belong to
  // this test alone.
  t.after(() => Promise.all([mall.close(), rm(folder, { recursive: true })]));
  const site = `http://health.localhost:${mall.port}`;
  // The records of the login are placed in the context for this site in advance, so the first page
  // already opens signed in.
  const storageState = { cookies: [], origins: [{ origin: site, localStorage: await logIn(mall) }] };
  const context = await shop.browser.newContext({ ...phoneBrowser, storageState });
  await makeVisitor(context);
  const page = await context.newPage();
  await page.goto(`${site}/dist/order.html?key=1`);
  await page.click('text=去付款');
  await page.click('.way-list >> text=支付宝支付');
  const pay = () => page.click('.sheet >> text=立即付款');

  const attack = '<img src=x onerror="document.title=1"><script>document.title=1</script>';
  // Three forms whose targets the page must turn down. The markup after each form would change the
  // title if the page took over the whole answer and not just the form.
  for (const action of ['javascript:document.title=1', 'http://pay.example/', '']) {
    const body = `<form action="${action}"><input name="a"></form>${attack}`;
    await page.route('**/pay_dopost.shtml*', (route) => route.fulfill({ body }), { times: 1 });
    await pay();
    await told(page, '支付暂时无法进行');
  }
  assert.notEqual(await page.title(), '1');
  // The forged answers are used up, so this press gets the mall's own form and the payment goes
  // through.
  await pay();
  await answer(page, '确认支付');
  await sees(page, '恭喜您，支付成功！');
  // After the payment service he has to be back at the site where he began.
  assert.equal(new URL(page.url()).origin, site);
});
