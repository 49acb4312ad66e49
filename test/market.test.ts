/*
 * Plays the trading of options through the pages of the shop, and compares what a member reads
 * there with the cash and options that the mall holds for him. Several tests let the mall carry
 * out a call but lose its answer, then try the same again, to show that it is done once unless the
 * member asks for more. The tests share one mall and run one after another: the first expects the
 * amounts that the mall starts with, while later ones set a balance or compare with amounts read
 * before. Changed price lists and altered calls are put back for the tests that follow.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import { ledgerOf } from '../mall/data/ledger';
import { deal, market, optionsOf, placeOrder } from '../mall/data/market';
import { signedIn } from '../mall/visit';
import { arriveAt, frontFrame, openSharedShop, pressBack, sees, submitLogin, told, until } from './browser';

const shop = await openSharedShop();

async function type(page: Page | Frame, digits = '202718'): Promise<void> {
  // The quotes make the selector match the whole text of a key, so a longer text that merely
  // contains the digit is not taken. Without `digits` it types the password that the pay steps
  // below accept; one test passes a wrong one instead.
  for (const digit of digits) await page.click(`.keypad >> text="${digit}"`);
}

/** What a member has: cash, the platform's options, and a merchant's. */
function means(id = 1, merchantId = 2): number[] {
  // Read from the mall's own data and not from a page, so a comparison shows what was really
  // booked, whatever the browser has drawn. Callers rely on the order: index 0 is cash, 1 the
  // platform's options, 2 the merchant's.
  const member = shop.member(id);
  return [member.user_balance, member.option_stock, optionsOf(shop.mall.mall, member, merchantId)];
}

/**
 * Takes the first match in the list and looks at neither state nor merchant, so it suits only a
 * caller who knows which order of the member comes first.
 */
const orderOf = (id = 1) => market(shop.mall.mall).orders.find(({ userId }) => userId === id);

test('others deal with a part of an order, and the member takes the rest back', async () => {
  const ask = await signedIn(shop.mall);
  // These are the amounts of an untouched mall, so no test that changes member 1 may run before
  // this one.
  assert.deepEqual(means(), [326.5, 620, 80]);
  const page = await shop.visit('browser', 'pubIndex.html?p=transaction', 'member');
  await page.click('text=行情');
  const sell = page.locator('.order-form.sell');
  await sell.locator('text=620').waitFor();
  await sell.locator('[placeholder="卖出数量"]').fill('900');
  await page.click('.trans-toast:has-text("您卖出的期权不能超过620股") >> text=返回卖出');
  // The part after the point is cut off: 30.7 becomes 30, and 30 × 2.50 makes the 75.00 of the
  // question.
  await sell.locator('[placeholder="卖出数量"]').fill('30.7');
  await sell.locator('[placeholder="卖出金额"]').fill('2.5');
  await sell.locator('button[type=submit]').click();
  // The double click must place a single order: 620 − 30 leaves 590, and two orders would leave
  // 560.
  await page.dblclick('#dialog:has-text("30 股 × ￥2.50 = ￥75.00") .answers >> text=确定');
  await page.click('.trans-toast:has-text("您已成功卖出 30 股平台期权") >> text=继续卖出');
  await sell.locator('text=590').waitFor();
  // Somebody takes 10 of the 30. The cash grows by 10 × 2.50, from 326.50 to 351.50, while the
  // options stay at 590, because they left his stock when the order was placed.
  await ask('back-office/take-market-order', { step: 'part' });
  assert.deepEqual(means(), [351.5, 590, 80]);

  await page.click('.tab-bar >> text=我的');
  await page.waitForSelector('.market-member >> text=351.50');
  await page.click('.market-ways button:has(.badge-count:text("1"))');
  const orders = await arriveAt(page, 'pubIndex.html?p=transHangSale');
  await orders.waitForSelector('.own-order >> text=剩余 20 股');
  // Only the 20 that nobody took come back, so 590 becomes 610. The 25.00 for the other 10 stays
  // with him.
  await orders.click('text=撤回');
  await orders.click('#dialog .answers >> text=确定');
  await told(orders, '撤回成功');
  await orders.waitForSelector('text=暂无挂卖');
  assert.deepEqual(means(), [351.5, 610, 80]);
  // The page that he returns to must show 610 and no badge, though it showed one open order when
  // he left it.
  await pressBack(page);
  const home = await arriveAt(page, 'pubIndex.html?p=transaction');
  await home.waitForSelector('.held-option >> text=610');
  assert.equal(await home.locator('.badge-count').count(), 0);
});

test('an order that was taken back before anybody heard of it can be placed once more', async () => {
  const before = means();
  const page = await shop.visit('browser', 'pubIndex.html?p=transStoreDetail&merchantId=0', 'member');
  const sell = page.locator('.order-form.sell');
  const offer = async () => {
    await sell.locator('[placeholder="卖出数量"]').fill('30');
    await sell.locator('[placeholder="卖出金额"]').fill('2.5');
    await sell.locator('button[type=submit]').click();
  };
  // `lose` has the mall carry out the order and drops the answer. `always` keeps this up until
  // `next` is called for the same path without a setting, as happens below.
  shop.mall.next('phone/userOptionOrder/save', { lose: true, always: true });
  await offer();
  await page.click('#dialog:has-text("订单可能已经挂出") >> text=知道了');
  shop.mall.next('phone/userOptionOrder/save');
  const ask = await signedIn(shop.mall);
  // Withdrawn through a session of its own, so the page cannot know that its order was there and
  // is gone again.
  await ask('phone/userOptionOrder/cancelOptionList', { id: String(orderOf()?.id) });
  assert.deepEqual(means(), before);

  await offer();
  // The second offer equals the first and is therefore taken for a repetition, although the first
  // no longer stands. Only 再来一次 makes it an order of its own, and then 30 options leave his stock.
  await page.click('#dialog:has-text("只执行了一次") >> text=再来一次');
  await page.waitForSelector('.trans-toast >> text=您已成功卖出 30 股平台期权');
  assert.equal(means()[1], (before[1] ?? 0) - 30);
  // The order just placed is found by its state and taken back, so that its 30 options are in his
  // stock again for the tests below.
  const [placed] = market(shop.mall.mall).orders.filter(({ userId, state }) => userId === 1 && state === 1);
  await ask('phone/userOptionOrder/cancelOptionList', { id: String(placed?.id) });
});

test('an order to buy follows its price, and ends when all of it has come', async () => {
  const own = shop.member();
  // The numbers below follow from this sum: at 3.00 it buys 108 whole options (326.50 / 3 =
  // 108.8), half of that is 54, and 54 × 3.00 = 162.00.
  own.user_balance = 326.5;
  const ask = await signedIn(shop.mall);
  const address = 'pubIndex.html?p=transStoreDetail&merchantId=34&merchantName=';
  const page = await shop.visit('browser', `${address}${encodeURIComponent('秦岭山货铺')}`, 'member');
  // Whatever the link has said.
  await page.waitForSelector('h1:text("拾光照相馆")');
  const buy = page.locator('.order-form.buy');
  // A price below zero must not yield a number that can be bought.
  await buy.locator('[placeholder="买入金额"]').fill('-3');
  await buy.locator('[placeholder="买入数量"]').fill('2');
  await buy.locator('button[type=submit]').click();
  await told(page, '您没有可买入的数量');
  await buy.locator('[placeholder="买入金额"]').fill('3');
  await buy.locator('text=108').waitFor();
  await buy.locator('text=50%').click();
  await buy.locator('text=￥162.00').waitFor();
  // The answer gets lost, and he tries the same again.
  shop.mall.next('phone/userOptionOrder/save', { lose: true, always: true });
  // The mall takes 162.00 here and 164.50 remains, but the page has to go on without an answer.
  // Two taps must not make two orders either.
  await buy.locator('button[type=submit]').dblclick();
  await page.click('#dialog:has-text("订单可能已经挂出") >> text=知道了');
  shop.mall.next('phone/userOptionOrder/save');
  // Nor does the part of his means that he had chosen bring the number back.
  await buy.locator('[aria-label="买入金额加一分"]').click();
  assert.equal(await buy.locator('[placeholder="买入数量"]').inputValue(), '');
  // Back at 3.00 the page reckons with what the first order has left: 164.50 / 3 gives 54 again,
  // this time as the most that he can buy and not as half of it.
  await buy.locator('[aria-label="买入金额减一分"]').click();
  await buy.locator('text=54').first().waitFor();
  await buy.locator('[placeholder="买入数量"]').fill('54');
  await buy.locator('button[type=submit]').click();
  // With 知道了 he leaves it at the one order. A second would have taken another 162.00 from the
  // 164.50.
  await page.click('#dialog:has-text("只执行了一次") >> text=知道了');
  assert.equal(own.user_balance, 164.5);

  await ask('back-office/take-market-order', { step: 'part' });
  // The call before takes a part of the order, and this one the rest. The cash was taken when the
  // order was placed, so the balance stays at 164.50 while the options arrive. The two deals of
  // 108.00 and 54.00 add up to the single 162.00 in the ledger.
  await ask('back-office/take-market-order');
  assert.deepEqual([orderOf()?.state, optionsOf(shop.mall.mall, own, 34), own.user_balance], [3, 54, 164.5]);
  const deals = await shop.visit('browser', 'pubIndex.html?p=transRecord&merchantId=34', 'member');
  await deals.waitForSelector('.deal-row >> text=-108.00');
  await deals.waitForSelector('.deal-row >> text=-54.00');
  const ledger = await shop.visit('browser', 'wallet.html?type=amount&param=1', 'member');
  await ledger.waitForSelector('.movement:has-text("买入挂单") >> text=-162.00');
});

for (const setting of ['browser', 'app'] as const) {
  test(`a deal is paid once, and no way back leads to its password (${setting})`, async () => {
    const own = shop.member();
    // Both settings run on the same mall, so the balance is set anew. An option costs 3.16 here:
    // 326.50 pays for 103 of them (326.50 / 3.16 = 103.3), and 10 cost 31.60, which leaves 294.90.
    own.user_balance = 326.5;
    const [, , held = 0] = means();
    const phone = await shop.visit(setting, 'pubIndex.html?p=transSearch', 'member');
    await sees(phone, '热门搜索');
    await (await frontFrame(phone)).click('text=秦岭山货铺');
    await (await frontFrame(phone)).click('.found-options button');
    const name = encodeURIComponent('秦岭山货铺');
    const book = await arriveAt(phone, `pubIndex.html?p=transStore&id=2&name=${name}`);
    await book.click('.deal >> nth=0');
    await book.fill('.deal-sheet input', '9999');
    await told(book, '最大可购买103股');
    await book.fill('.deal-sheet input', '10');
    await book.click('.deal-sheet >> text=下单');
    await sees(phone, '余额支付');
    const step = await frontFrame(phone);
    // Keeps the address of the payment step while that step is in front, to open it later as a
    // link.
    const address = step.url().replace(/.*\/dist\//, '');
    await type(step, '111111');
    await step.click('text=确认支付');
    await told(step, '支付密码不正确');
    await type(step);
    // Two taps, one payment: paid twice, the balance would be 263.30 and he would have 20 options
    // more instead of 10.
    await step.dblclick('text=确认支付');
    const deals = await arriveAt(phone, 'pubIndex.html?p=transOrder&i=1');
    await deals.waitForSelector('.deal-row:has-text("秦岭山货铺") >> text=-31.60');
    assert.deepEqual([own.user_balance, means()[2]], [294.9, held + 10]);

    // One step back from the deals must lead past the payment step to the merchant's page, with
    // the new amounts and with the sheet for the number closed.
    await pressBack(phone);
    const again = await arriveAt(phone, `pubIndex.html?p=transStore&id=2&name=${name}`);
    await again.waitForSelector('.own-of-option >> text=294.90');
    await again.waitForSelector(`.own-of-option >> text="${held + 10}"`);
    await again.waitForSelector('.deal-sheet', { state: 'detached' });

    // Nor does a link of somebody's own making lead there.
    const linked = await shop.visit('browser', address, 'member');
    await linked.waitForSelector('text=前往交易市场');
    assert.equal(await linked.locator('.keypad').count(), 0);
  });
}

for (const setting of ['browser', 'app'] as const) {
  test(`who goes back before a deal is answered learns that it may be done (${setting})`, async () => {
    const phone = await shop.visit(setting, 'pubIndex.html?p=transStore&id=2', 'member');
    const book = await arriveAt(phone, 'pubIndex.html?p=transStore&id=2');
    await book.click('.deal >> nth=1');
    await book.fill('.deal-sheet input', '1');
    await book.click('.deal-sheet >> text=下单');
    await sees(phone, '余额支付');
    const step = await frontFrame(phone);
    const [cash = 0] = means();
    let answer = () => {};
    // Hands the resolver out of the promise, so that the test decides when the mall may go on. The
    // executor runs at once, so `answer` is the real resolver before anything calls it.
    const after = new Promise<void>((resolve) => {
      answer = resolve;
    });
    shop.mall.next('phone/userOptionOrder/businessOption', { after });
    await type(step);
    // Counted before the tap, so that the wait below ends only when the mall has this request.
    // Going back earlier would leave it open whether anything was sent.
    const sent = shop.asked('phone/userOptionOrder/businessOption').length;
    await step.click('text=确认支付');
    await until('the deal', () => shop.asked('phone/userOptionOrder/businessOption').length > sent);
    await pressBack(phone);
    await sees(phone, '期权可能已经成交');
    // Released only after the notice has been seen, which proves that the notice came while the
    // outcome was still open.
    answer();
    await (await frontFrame(phone)).click('text=查看订单');
    await arriveAt(phone, 'pubIndex.html?p=transOrder&i=1');
    // Arriving at the list of deals doesn't prove that this one is booked yet, so the cash is
    // polled and not compared once.
    await until('the options', () => means()[0] !== cash);
  });
}

test('who has read that a deal may be done reads it nowhere again, and can make another one', async () => {
  shop.member().user_balance = 326.5;
  const book = `${shop.mall.url}/dist/pubIndex.html?p=transStore&id=2`;
  const page = await shop.visit('browser', 'index.html', 'member');
  const [, , held = 0] = means();
  // Buys one option, from the merchant's page to the tap on 确认支付, and leaves what follows to the
  // caller, as it differs each time. It begins by loading the page anew, so a notice that came up
  // again there would get in the way of its taps. Within this test it hides the imported `deal`.
  const deal = async () => {
    await page.goto(book);
    await page.click('.deal >> nth=0');
    await page.fill('.deal-sheet input', '1');
    await page.click('.deal-sheet >> text=下单');
    await page.waitForURL(/transPayment/);
    await type(page);
    await page.click('text=确认支付');
  };
  const path = 'phone/userOptionOrder/businessOption';
  shop.mall.next(path, { lose: true, always: true });
  await deal();
  const notice = '#dialog:has-text("期权可能已经成交")';
  await page.waitForSelector(`${notice} .answers`);
  // He has not answered yet.
  await page.goto(book);
  await page.click(`${notice} >> text=知道了`);
  await deal();
  await page.click(`${notice} >> text=知道了`);
  shop.mall.next(path);
  // Told once more, he could not tap what lies under the notice.
  await deal();
  await page.click('#dialog:has-text("只执行了一次") >> text=知道了');
  await page.waitForSelector('text=前往交易市场');
  // Three attempts have reached the mall by now, and one option has come: the same purchase counts
  // once until he chooses 再来一次. That is why the next attempt gets the same question, and only its
  // other answer brings the second option.
  assert.equal(means()[2], held + 1);
  await deal();
  await page.click('#dialog:has-text("只执行了一次") >> text=再来一次');
  await told(page, '买入成功');
  assert.equal(means()[2], held + 2);
});

test('of two searches the last one counts, and the newest price heads the chart', async () => {
  const page = await shop.visit('browser', 'pubIndex.html?p=transSearch', 'member');
  let isAnswered = false;
  // Holds the first search back for 1.5 seconds, so that its answer arrives after that of the
  // second and could replace it.
  await page.route('**/merchant/selectList*', async (route) => {
    const isFirst = decodeURIComponent(route.request().url()).includes('秦岭山货铺');
    await page.waitForTimeout(isFirst ? 1500 : 0);
    await route.continue();
    // Set when the first request has been let through, which is before its answer can be drawn;
    // hence the further 300 ms below before the result is looked at again. `||=` keeps it true
    // when other requests pass.
    isAnswered ||= isFirst;
  });
  await page.click('text=秦岭山货铺');
  await page.fill('[aria-label=商家名称]', '青团');
  await page.click('.search-line button');
  await page.waitForSelector('.found-options >> text=青团记');
  await until('the first answer', () => isAnswered);
  await page.waitForTimeout(300);
  await page.waitForSelector('.found-options >> text=青团记');

  const { prices } = market(shop.mall.mall);
  const sent = prices.get(0) ?? [];
  // Key 0 holds the prices of the platform's options. The entries are for January and February
  // 2027, the older one first, so 2.22 has to head the chart and a page that took the first entry
  // would show 1.11.
  prices.set(
    0,
    [1.11, 2.22].map((money, place) => ({ money, showTime: Date.UTC(2027, place) })),
  );
  const home = await shop.visit('browser', 'pubIndex.html?p=transaction', 'member');
  await home.click('text=行情');
  await home.waitForSelector('.quote .cost:has-text("2.22")');
  // Other tests read the same list, so the former one goes back.
  prices.set(0, sent);
});

test('news of the price waits as long as the member reckons with it', async () => {
  const { prices } = market(shop.mall.mall);
  const sent = prices.get(0) ?? [];
  const page = await shop.visit('browser', 'pubIndex.html?p=transStoreDetail&merchantId=0', 'member');
  const [price, number] = ['金额', '数量'].map((what) => page.locator(`[placeholder="卖出${what}"]`));
  assert(price && number);
  const costs = (money: string) => until(money, async () => (await price.inputValue()) === money);
  const comeBackAt = async (money: number) => {
    prices.set(0, [{ money, showTime: Date.now() }]);
    // A browser sends `pageshow` with `persisted` set when it brings a page back from its cache.
    // The page then takes up the new price without being loaded again, so what he has typed is
    // still there.
    await page.evaluate(() => dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })));
    await page.waitForSelector(`.quote .cost:has-text("${money}")`);
  };
  await comeBackAt(1.11);
  await costs('1.11');
  await number.fill('3');
  // With a number entered, the quote moves to 2.22 while the field stays at 1.11, so the sum that
  // he has in mind doesn't change under his hands. Emptying the number lets the new price in.
  await comeBackAt(2.22);
  await costs('1.11');
  await number.fill('');
  await costs('2.22');
  await number.fill('3');
  // The quote now says 3.33 and the form 2.22. The order must go out at 2.22, the price in front
  // of him, and only after that may the field move on to 3.33.
  await comeBackAt(3.33);
  await page.locator('.order-form.sell button[type=submit]').click();
  await page.click('.trans-toast:has-text("您已成功卖出 3 股平台期权") >> text=继续卖出');
  assert.equal(orderOf()?.unitPrice, 2.22);
  await costs('3.33');
  prices.set(0, sent);
});

test('of two who deal with the same options only one gets them', async () => {
  const { mall } = shop.mall;
  const other = shop.member(5);
  const wanted = { merchantId: 0, type: 1, unitPrice: 9.9, totalOptionNumber: 12 } as const;
  // Type 1 is an order to buy, so it appears among the orders that a member can sell to. It is
  // placed directly in the mall, for member 5: 12 options at 9.90.
  const order = placeOrder(mall, other, wanted);
  const page = await shop.visit('browser', 'pubIndex.html?p=transaction', 'member');
  await page.click('text=我要卖');
  // He has sent most of his options from another phone since.
  const stock = shop.member().option_stock;
  await page.waitForSelector('.order-row:has-text("9.90")');
  // Lowered after the list has been drawn, so the sheet can say 11 only if it learns the present
  // stock when it opens. The order would take 12, but his stock is the tighter limit.
  shop.member().option_stock = 11;
  await page.click('.order-row:has-text("9.90") .deal');
  await page.waitForSelector('text=最多可卖出 11 股');
  await page.click('text=取消');
  shop.member().option_stock = stock;
  await page.click('.order-row:has-text("9.90") .deal');
  await page.click('text=全部卖出');
  await page.click('.deal-sheet button[type=submit]');
  await page.waitForSelector('text=收款金额');
  // Member 4 takes 5 of the 12 while the password step is open. The deal over 12 is then refused
  // as a whole and not cut down to the remaining 7, so his means must be what they were.
  deal(mall, shop.member(4), order, 5);
  const before = means();
  await type(page);
  await page.click('text="确定"');
  await told(page, '该订单只剩7股');
  assert.deepEqual(means(), before);
  await page.goBack();
  // The list has learnt of the other deal and offers 1 to 7; 7 × 9.90 makes the 69.30 below.
  await page.click('.order-row:has-text("9.90"):has-text("1-7") .deal');
  await page.click('text=全部卖出');
  await page.click('.deal-sheet button[type=submit]');
  await page.waitForSelector('text=￥69.30');

  // The mall does it, and nobody hears of it.
  shop.mall.next('phone/userOptionOrder/businessOption', { lose: true, always: true });
  await type(page);
  await page.click('text="确定"');
  await page.click('#dialog:has-text("期权可能已经成交") >> text=查看订单');
  shop.mall.next('phone/userOptionOrder/businessOption');
  await arriveAt(page, 'pubIndex.html?p=transOrder&i=1');
  await page.waitForSelector('.deal-row:has-text("平台期权") >> text=+69.30');
  assert.equal(order.state, 3);
  const [cash = 0, had = 0] = before;
  // Rounded to cents, because adding 69.3 to a floating-point number can miss the booked amount by
  // a tiny fraction.
  assert.deepEqual(means().slice(0, 2), [Math.round((cash + 69.3) * 100) / 100, had - 7]);
  assert.equal(ledgerOf(shop.member(), 'user_balance')[0]?.type, 154);
});

test('options go to another member once, the platform’s with a fee', async () => {
  const [own, payee] = [shop.member(), shop.member(10)];
  const page = await shop.visit('browser', 'pubIndex.html?p=transTransfer', 'member');
  const fill = async (number: string) => {
    await page.fill('.amount input', number);
    await page.fill('[placeholder="请输入会员账户"]', payee.user_account);
    await page.click('text=确认划转');
  };
  const [, stock = 0, held = 0] = means();
  await page.waitForSelector(`.follows >> text="${stock}"`);
  await fill('-5');
  await told(page, '请输入正确的期权值');
  await fill('100');
  // The fee of 5 comes on top of the 100: the sender loses 105, and the payee gets the full 100.
  await page.click('#dialog:has-text("其中5为手续费") .answers >> text=确定');
  await type(page);
  await told(page, '转出成功');
  assert.deepEqual([own.option_stock, payee.option_stock], [stock - 105, 100]);
  await page.waitForSelector(`.follows >> text="${stock - 105}"`);

  await page.click('text=商家选择');
  await page.click('.choose-one >> text=秦岭山货铺');
  await page.waitForSelector(`.follows >> text="${held}"`);
  // For a merchant's options no question about a fee comes up, so the password follows at once.
  // The form lets 2.5 through, and the refusal comes only after the password.
  await fill('2.5');
  await type(page);
  await told(page, '期权值须为正整数');
  shop.mall.next('phone/userMerchantOption/interconv', { lose: true, always: true });
  await fill('6');
  await type(page);
  await page.click('#dialog:has-text("期权可能已经转出") >> text=查看记录');
  shop.mall.next('phone/userMerchantOption/interconv');
  await page.waitForSelector(`.movement:has-text("${payee.user_account}") >> text=-6`);
  await page.click('.tab >> text="划转"');
  // The same transfer again, after he has been to the records and back. It is still taken for a
  // repetition, so 6 options have left him and not 12.
  await fill('6');
  await type(page);
  await page.click('#dialog:has-text("只执行了一次") >> text=知道了');
  await until('the options', () => means()[2] === held - 6);
  assert.equal(means(10)[2], 6);

  const theirs = await shop.visit('browser', 'stock.html');
  await submitLogin(theirs, { account: payee.user_account });
  await theirs.waitForSelector('.stock-figures >> text="100"');
  await theirs.click('text=转赠记录');
  await theirs.waitForSelector(`.movement:has-text("${own.user_account}") >> text=+100`);
  await theirs.click('text=激励期权');
  await theirs.click('text=点击查看');
  await theirs.click('.held-detail >> text=期权明细');
  await theirs.waitForSelector(`.movement:has-text("${own.user_account}") >> text=+6`);
});

test('who has to sign in again finds the account that he typed in the form where he typed it', async () => {
  const page = await shop.visit('browser', 'stock.html', 'member');
  await page.fill('[placeholder="请输入转出账号"]', '13600010002');
  // Lets the page finish its own requests first. One that was still under way could meet the
  // cleared sessions and lead to the login page before the tap does.
  await page.waitForLoadState('networkidle');
  shop.mall.mall.sessions.clear();
  await page.click('text=检测账号');
  await submitLogin(await arriveAt(page, 'login.html?redirect=stock.html'));
  const again = await arriveAt(page, 'stock.html');
  assert.equal(await again.inputValue('[placeholder="请输入转出账号"]'), '13600010002');
  await again.click('text=激励期权');
  await again.click('text=点击查看');
  await again.click('text=期权转换');
  // What was kept belongs to the field of the first form; the similar field for a merchant's
  // options must stay empty.
  assert.equal(await again.inputValue('[placeholder="请输入转入账户"]'), '');
});

test('who goes back while the payee is looked up is asked for no password, whichever options he opens next', async () => {
  const page = await shop.visit('browser', 'stock.html', 'member');
  await page.click('text=激励期权');
  const open = async (place: number) => {
    await page.click(`.merchant-options li >> nth=${place} >> text=点击查看`);
    await page.click('text=期权转换');
  };
  // What lies behind the front cover is inert, so this finds the back button that a finger could
  // reach. `nth=-1` takes the last if there are several.
  const back = () => page.click('.option-cover:not([inert]) [aria-label=返回] >> nth=-1');
  const send = async () => {
    await page.fill('[placeholder="请输入转出期权值数量"]', '3');
    await page.fill('[placeholder="请输入转入账户"]', shop.member(10).user_account);
    await page.click('.option-cover [type=submit]');
  };
  let find = () => {};
  const after = new Promise<void>((found) => {
    find = found;
  });
  // The search for the payee hangs until `find` is called. Meanwhile he steps back twice, out of
  // the form and out of the details, and opens the second merchant's options.
  shop.mall.next('phone/password/find_user_byuserphone', { after });
  await open(0);
  await send();
  await back();
  await back();
  await open(1);
  find();
  // The enabled button shows that the form can be used again. A password sheet at this point would
  // belong to the transfer that he has walked away from.
  await page.waitForSelector('.option-cover fieldset:not([disabled]) [type=submit]');
  assert.equal(await page.isVisible('.password-sheet'), false);
  await send();
  await page.waitForSelector(`.password-sheet:has-text("3 股，转给${shop.member(10).user_name}")`);
});

test('a long name leaves room for the buttons on a small phone', async () => {
  const merchant = market(shop.mall.mall).merchants.find(({ id }) => id === 33);
  assert(merchant);
  merchant.merchantName = '临平区塘栖古镇百年手工糕点与茶食研究所有限责任公司总店';
  // Type 2 is an order to sell, which is what the page of his own offers lists. Without one there
  // would be no row whose button could be measured.
  placeOrder(shop.mall.mall, shop.member(), { merchantId: 33, type: 2, unitPrice: 5, totalOptionNumber: 1 });
  const page = await shop.visit('browser', 'pubIndex.html?p=transHangSale', 'member');
  await page.setViewportSize({ width: 360, height: 640 });
  const endOf = async (selector: string) => {
    await page.waitForSelector(selector);
    // The right edge in CSS pixels from the left of the window; beyond 360 the button would stick
    // out of the screen.
    return page.$eval(selector, (button) => button.getBoundingClientRect().right);
  };
  assert((await endOf('.own-order:has-text("临平区") .button')) <= 360);
  await page.goto(page.url().replace('transHangSale', 'transaction'));
  await page.click('text=行情');
  await page.click('.quote .name');
  await page.click('.choose-one >> text=临平区');
  assert((await endOf('.quote:has-text("临平区") ~ .order-panel .sell [type=submit]')) <= 360);
});
