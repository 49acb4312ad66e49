/*
 * Drives the cloud store's pages in a real browser against a mall that runs beside the tests, and
 * checks both what the pages show and what the mall's own records say. One shop is opened for the
 * whole run, so goods, balances, red packets and addresses carry over from test to test, and the
 * tests set or measure their starting values anew. Typically a test arranges for the next answer
 * on a path to be refused, lost or held back, clicks through a purchase, and then compares stock
 * and money. Nearly all sums rest on one product, bought five at a time for 184.50 with red
 * packets or 199.50 without.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import {
  cloudOrdersOf,
  payCloudOrder,
  placeCloudOrder,
  saveCloudOrder,
  stockOf,
} from '../mall/data/cloud-store';
import { ledgerOf } from '../mall/data/ledger';
import { allOrders } from '../mall/data/orders';
import { setPassword } from '../mall/visit';
import type { OpenOrder } from '../src/ui/payment/open-orders';
import { openSharedShop, submitLogin, told, until } from './browser';

/**
 * Shared by all the tests below, which therefore depend on running one after the other.
 */
const shop = await openSharedShop();
const { mall } = shop.mall;
/**
 * This is the mall's live record of the member: assigning to its fields changes what the mall
 * answers next, and reading them shows what a payment did.
 */
const own = shop.member();
/**
 * The type goes into the address unescaped, so callers can append further parameters, as in
 * 'retail&userId=4'.
 */
const store = (type: string) => `pubIndex.html?p=cloudstore&type=${type}&f=1`;
/** 39.90 each, of which 3 are red packets. */
const bread = 10204;

/**
 * Looks the stock up afresh at each call. A store that has no entry for the product counts as 0,
 * so differences can be taken before the first purchase.
 */
const held = (id = 1) =>
  stockOf(mall, shop.member(id)).find(({ product }) => product.id === bread)?.productNumber ?? 0;

/**
 * Taps the digits one by one on the sheet's own keypad. The quoted text matches a key exactly. The
 * default is the password that the mall accepts; the tests pass '111111' to be refused.
 */
async function type(page: Page, digits = '202718'): Promise<void> {
  for (const digit of digits) await page.click(`.password-sheet .keypad >> text="${digit}"`);
}

const breadRow = '.cloud-goods li:has-text("欧包")';

/**
 * Counts taps, not pieces: one tap adds 5 when buying into the store, but 1 when shipping out of
 * it.
 */
async function choose(page: Page, steps: number): Promise<void> {
  for (let step = 0; step < steps; step += 1) await page.click(`${breadRow} >> [aria-label="增加"]`);
}

test('goods are bought into the store and shipped to a new customer, who finds the order among his own', async () => {
  // Copies the numbers now, since the record itself changes with the payments below.
  const before = { held: held(), balance: own.user_balance, packets: own.user_integral };
  const page = await shop.visit('browser', store('purchase'), 'member');
  await page.fill('[aria-label="请输入商品名称"]', '欧包');
  await page.press('[aria-label="请输入商品名称"]', 'Enter');
  // The search must have narrowed the list to the one product before the button is tapped.
  await page.waitForFunction(() => document.querySelectorAll('.cloud-goods li').length === 1);
  await page.click('text=立即进货');
  await told(page, '请先设置进货数量');
  await choose(page, 1);
  // More than half of what there is.
  const supplied = mall.products.get(bread);
  assert(supplied);
  supplied.product_stock = 8;
  // Only the second of two requests fails: the order has been added by then, but not saved.
  shop.mall.next('phone/yuncangOrder/save', { refuse: '系统繁忙' });
  await page.click('text=立即进货');
  await told(page, '系统繁忙');
  // The order is there already: the next tap goes on with it, also after a reload.
  await page.reload();
  await page.waitForSelector(`${breadRow} >> output:text-is("5")`);
  await page.click('text=立即进货');
  await page.waitForSelector('.password-sheet .price:has-text("184.50")');
  await page.reload();
  // The unpaid order has already taken its 5 out of the 8, which leaves 3. The page must still let
  // him pay for his 5, although that is more than the stock it shows.
  await page.waitForSelector(`${breadRow}:has(output:text-is("5")):has-text("库存：3件")`);
  await page.click('text=立即进货');
  await page.waitForSelector('.password-sheet .price:has-text("184.50")');
  await type(page, '111111');
  await told(page, '支付密码不正确');
  await type(page);
  await page.waitForURL(/type=mine/);
  await page.waitForSelector(`${breadRow}:has-text("云仓库存：${before.held + 5}件")`);
  // One order has served through the refusal, two reloads and a mistyped password.
  assert.equal(shop.asked('phone/order/add_order').length, 1);
  supplied.product_stock = 100;
  // Five cost 199.50, of which 5 × 3 = 15 are red packets, so 184.50 leaves the balance. Rounding
  // to two places keeps floating-point remainders out of the comparison.
  assert.deepEqual(
    [own.user_balance, own.user_integral].map((now) => now.toFixed(2)),
    [(before.balance - 184.5).toFixed(2), (before.packets - 15).toFixed(2)],
  );

  const phone = '13912345678';
  await page.goto(page.url().replace('type=mine', 'type=retail&userId=1'));
  await choose(page, 2);
  // The count in brackets is of products, not pieces: two pieces of one product read as 1, and
  // cost 2 × 36.90 = 73.80.
  await page.waitForSelector('.ship-bar:has-text("已选(1)"):has-text("73.80")');
  await page.click('text=去出仓');
  // The addresses of one buyer are no answer for the next.
  await page.fill('#buyer', own.user_account);
  // The first buyer's answer is held back long enough for the field to be changed while it is
  // still due.
  shop.mall.next('phone/user/find_user_address', { delay: 1500 });
  await page.click('.ship-sheet >> text=确认');
  await page.fill('#buyer', phone);
  // isVisible does not wait, so the check that follows means something only once the form has
  // stopped being busy.
  await page.waitForSelector('.ship-sheet [type=submit][aria-busy=false]');
  assert.equal(await page.isVisible('text=选择收货地址'), false);
  await page.click('text=新用户注册');
  await page.click('text=注册并出仓');
  await told(page, '请输入会员账号');
  // The account is deliberately one that exists, to get the refusal below before the new number is
  // filled in.
  const fields = { 会员账号: own.user_account, 邀请人: own.user_account, 收货人姓名: '沈 清和' };
  for (const [label, text] of Object.entries(fields)) await page.fill(`[aria-label="${label}"]`, text);
  await page.fill('[aria-label="收货人手机号"]', phone);
  await page.click('text=请选择省市区');
  for (const name of ['广东省', '广州市', '其他区']) await page.click(`.entries >> text=${name}`);
  await page.fill('[aria-label="详细地址"]', '天河路 1 号');
  await page.click('text=注册并出仓');
  await told(page, '该账号已存在');
  await page.fill('[aria-label="会员账号"]', phone);
  // The account is there when its answer gets lost, and no other one is opened when the address is refused.
  shop.mall.next('common/add_user', { lose: true });
  shop.mall.next('phone/user/add_user_address', { refuse: '系统繁忙' });
  await page.click('text=注册并出仓');
  await told(page, '系统繁忙');
  await page.reload({ waitUntil: 'networkidle' });
  // Nor when the seller has to sign in again before he goes on.
  mall.sessions.clear();
  await page.click('text=注册并出仓');
  await submitLogin(page, { account: own.user_account });
  // Exactly what two pieces take, 2 × 3, so that the order uses up his red packets.
  own.user_integral = 6;
  await page.click('text=注册并出仓');
  await page.waitForURL(/type=confirm&s=2/);
  await page.waitForSelector('.shipment:has-text("沈 清和"):has-text("广东省广州市其他区天河路 1 号")');
  const customer = [...mall.members.values()].find(({ user_account }) => user_account === phone);
  assert(customer);
  // Exactly one address, and the default one: the repeated attempts have not added a second.
  assert.deepEqual(
    customer.addresses.map(({ isdefault, consignee_name }) => [isdefault, consignee_name]),
    [[1, '沈 清和']],
  );

  await page.click('.foot-bar:has-text("73.80") >> text=立即付款');
  await page.waitForSelector('.password-sheet .price:has-text("73.80")');
  // His last red packets are in the order now, which costs no more for that.
  await page.reload();
  // Waits until the page's stored copy of the member has caught up. Before that, the price could
  // look right merely because the old red packets were still counted.
  await page.waitForFunction(() => JSON.parse(localStorage.phoneUser).user_integral === 0);
  await page.waitForSelector('.foot-bar:has-text("73.80")');
  await page.click('text=立即付款');
  await type(page);
  await page.waitForURL(/type=order&tab=2/);
  await page.waitForSelector('.cloud-orders li:has-text("欧包"):has-text("x2"):has-text("73.80")');
  // Five came in and two went out.
  assert.equal(held(), before.held + 3);
  // He pays himself here: what he has paid is what his store has earned.
  assert.equal(own.user_balance.toFixed(2), (before.balance - 184.5).toFixed(2));
  assert.equal(ledgerOf(own, 'user_balance')[0]?.type, 161);

  // Whoever goes back to the store chooses anew.
  await page.goBack();
  await page.waitForSelector('.ship-bar:has-text("已选(0)")');

  // Nobody knows the password of his account until he has set his own.
  await setPassword(shop.mall, phone, 'winter');
  const buyer = await shop.visit('browser', 'order.html?key=2');
  await submitLogin(buyer, { account: phone, password: 'winter' });
  await buyer.waitForSelector('.order-card:has-text("欧包")');
});

test('one buys out of the store of another member, and pays later when the money is there', async () => {
  const seller = shop.member(4);
  // Both members now share the same list, so a change inside it would show for both.
  seller.addresses = own.addresses;
  const items = [{ user_address_id: 1, order_merchant: [{ product_id: bread, product_number: 5 }] }];
  // Stocks the seller's store without a browser. The three calls go in this order, since saving
  // and paying need the number that placing returns.
  const { orderNumber } = placeCloudOrder(mall, seller, {
    order_product: JSON.stringify(items),
    total_amount: '199.5',
    total_integral: '15',
    yuncangUserAccount: seller.user_account,
  });
  saveCloudOrder(mall, seller, { orderNumber, type: '1' });
  payCloudOrder(mall, seller, { orderNumber, payPassword: '202718' });
  assert.equal(held(4), 5);

  const [mine, earned] = [held(), seller.user_balance];
  // Without red packets the five cost him the full 199.50, and 10 is too little for that.
  Object.assign(own, { user_integral: 0, user_balance: 10 });
  const page = await shop.visit('browser', store('retail&userId=4'), 'member');
  await choose(page, 5);
  await page.click('text=去出仓');
  assert.equal(await page.inputValue('#buyer'), own.user_account);
  assert.equal(await page.isVisible('text=新用户注册'), false);
  // This way is not offered yet.
  await page.dispatchEvent('text=出仓至会员云仓', 'click');
  // The click on the other way must have had no effect: the order still goes on as s=1.
  await page.click('text=确认');
  await page.waitForURL(/type=confirm&s=1/);
  await page.waitForSelector(`text=${seller.user_name}的云仓`);
  // All five that the seller holds are chosen already, so a sixth is refused.
  await page.click('[aria-label="增加"]');
  await told(page, '最大数量不能超过5');
  await page.click('text=立即付款');
  await type(page);
  await told(page, '金额不足');
  await page.waitForURL(/type=order&tab=1/);

  // What was not paid is nobody's yet, and no other payment takes money for it.
  assert.deepEqual([held(), held(4)], [mine, 0]);
  const [order] = cloudOrdersOf(mall, own);
  assert.ok(!allOrders(mall).some(({ order_number }) => order_number === order?.orderNumber));
  own.user_balance = 200;
  await page.click('text="待付款" >> nth=1');
  await page.waitForSelector('.password-sheet .price:has-text("199.50")');
  // The mall books the payment, but its answer never arrives, so the page has to find out by
  // itself that the order is done.
  shop.mall.next('phone/yuncang/buyToYuncang', { lose: true });
  await type(page);
  await page.waitForSelector('[aria-current]:has-text("已完成")');
  // Paid once, despite the lost answer: 200 − 199.50 = 0.50.
  assert.deepEqual([held(), own.user_balance], [mine + 5, 0.5]);
  assert.equal(seller.user_balance.toFixed(2), (earned + 199.5).toFixed(2));
});

test('whose level is too low reads so, and a cancelled order gives its goods and red packets back', async () => {
  const page = await shop.visit('browser', store('mine'));
  await submitLogin(page, { account: shop.member(3).user_account });
  await page.waitForSelector('text=你的等级不够，无法使用云仓');

  // The test before has left him without red packets and with next to no money.
  Object.assign(own, { user_integral: 100, user_balance: 500 });
  const member = await shop.visit('browser', store('purchase'), 'member');
  // The text as shown before the order, to be compared with at the end, when the cancelled goods
  // must be back in stock.
  const left = await member.innerText(`${breadRow} .held`);
  await choose(member, 1);
  await member.click(`${breadRow} >> text=立即进货`);
  // Closing the sheet leaves the order unpaid, with its 15 red packets already taken.
  await member.click('.password-sheet [aria-label="关闭"]');
  await member.waitForURL(/type=order&tab=1/);
  assert.equal(own.user_integral, 85);
  await member.click('text=取消订单');
  await member.click('#dialog >> text="确定"');
  await told(member, '取消订单成功');
  await member.waitForSelector('text=暂无订单信息');
  assert.equal(own.user_integral, 100);
  await member.goBack();
  await member.waitForSelector(`${breadRow}:has(output:text-is("0")) .held:text-is("${left}")`);
});

test('who leaves while his payment is on its way buys once and hears of it; spent red packets keep no order', async () => {
  Object.assign(own, { user_integral: 100, user_balance: 1000 });
  const before = held();
  const page = await shop.visit('browser', store('purchase'), 'member');
  // Stops at the password sheet; paying is left to the caller.
  const buy = async () => {
    await choose(page, 1);
    await page.click(`${breadRow} >> text=立即进货`);
  };
  /** Lets the next answer wait until the function that this gives is called. */
  const delay = (path: string) => {
    // The promise runs its function at once, so the real one has replaced this empty one before it
    // is returned.
    let arrive = () => {};
    const after = new Promise<void>((arrived) => {
      arrive = arrived;
    });
    shop.mall.next(path, { after });
    return arrive;
  };
  /** As if his orders were older. */
  const age = (times: Pick<OpenOrder, 'payingSince'> | Pick<OpenOrder, 'since'>) =>
    page.evaluate((times) => {
      // This runs inside the page and can't see the test's variables, which is why the times are
      // handed over as an argument. They are spread last to replace the stored ones.
      const orders: OpenOrder[] = JSON.parse(localStorage.openOrders);
      localStorage.openOrders = JSON.stringify(orders.map((order) => ({ ...order, ...times })));
    }, times);
  const leaveWhilePaying = async () => {
    const arrive = delay('phone/yuncang/buyToYuncang');
    const payments = shop.asked('phone/yuncang/buyToYuncang').length;
    await buy();
    await type(page);
    // Leaving earlier could cancel the request before the mall has it, and then there would be no
    // payment on its way.
    await until('the payment', () => shop.asked('phone/yuncang/buyToYuncang').length > payments);
    // A page of the same origin, so the stored orders can be changed while no store page is at
    // work on them.
    await page.goto(`${shop.mall.url}/dist/rule.html`);
    // He has tried it a while ago, too, and never heard of that.
    await age({ payingSince: Date.now() - 60_000 });
    const questions = shop.asked('phone/yuncangOrder/page').length;
    await page.goto(`${shop.mall.url}/dist/${store('purchase')}`);
    await until('the state', () => shop.asked('phone/yuncangOrder/page').length > questions);
    // The payment is still held back here. The caller chooses when it arrives by calling what it
    // gets.
    return arrive;
  };
  (await leaveWhilePaying())();
  const notice = '#dialog:has-text("您刚才的付款已成功"):has-text("x5")';
  await page.waitForSelector(`${notice} .answers`);
  // He has not answered yet, and comes back hours later.
  await age({ since: Date.now() - 5 * 60 * 60_000 });
  await page.reload();
  await page.click(`${notice} >> text=查看订单`);
  await page.waitForURL(/type=order&tab=2/);
  // Five pieces for one payment: 1000 − 184.50 = 815.50, and 100 − 15 = 85.
  assert.deepEqual([held() - before, own.user_balance, own.user_integral], [5, 815.5, 85]);

  // The first is still on its way when he pays again.
  await page.goto(`${shop.mall.url}/dist/${store('purchase')}`);
  const arrive = await leaveWhilePaying();
  await buy();
  await type(page, '111111');
  await told(page, '支付密码不正确');
  await type(page);
  await page.waitForURL(/type=mine/);
  // The first payment gets through only after the second has paid for the same order, and must not
  // take the money again.
  arrive();
  await page.reload();
  await page.waitForSelector(`${breadRow}:has-text("云仓库存：${before + 10}件")`);
  // Only one more purchase, though it was paid for twice: 815.50 − 184.50 = 631.
  assert.deepEqual([held() - before, own.user_balance, own.user_integral], [10, 631, 70]);

  // The next one arrives after he has mistyped his password and given up.
  await page.goto(`${shop.mall.url}/dist/${store('purchase')}`);
  const arriveLate = await leaveWhilePaying();
  await buy();
  await type(page, '111111');
  await told(page, '支付密码不正确');
  await page.reload();
  // Meanwhile he is told why he can't buy anything else, and reads that first.
  const { addresses } = own;
  own.addresses = [];
  await choose(page, 1);
  await page.click(`${breadRow} >> text=立即进货`);
  const hindrance = '#dialog:has-text("您还没有收货地址")';
  await page.waitForSelector(`${hindrance} .answers`);
  arriveLate();
  const looks = shop.asked('phone/yuncangOrder/page').length;
  // The page must have asked about the payment while the other dialog is still open, or the order
  // of the two dialogs would not be tested.
  await until('the next look', () => shop.asked('phone/yuncangOrder/page').length > looks);
  await page.click(`${hindrance} >> text=知道了`);
  await page.click(`${notice} >> text=知道了`);
  own.addresses = addresses;
  // One step down leaves the 5 that are bought next; the sums below count on that.
  await page.click(`${breadRow} >> [aria-label="减少"]`);

  // He turns back before his store has shown him what he has paid.
  const showStore = delay('yuncang/page');
  await page.click(`${breadRow} >> text=立即进货`);
  await type(page);
  await page.waitForURL(/type=mine/);
  await page.goBack();
  showStore();
  await page.click(`${notice} >> text=知道了`);
  // Two purchases since the last sums, the late one and this one: 631 − 2 × 184.50 = 262, and 70 −
  // 30 = 40.
  assert.deepEqual([held() - before, own.user_balance, own.user_integral], [20, 262, 40]);

  await page.goto(`${shop.mall.url}/dist/${store('purchase')}`);
  shop.mall.next('phone/yuncangOrder/save', { refuse: '系统繁忙' });
  await buy();
  await told(page, '系统繁忙');
  // Nothing is set aside for it. Hours later its price may be an old one.
  await age({ since: Date.now() - 5 * 60 * 60_000 });
  const placed = shop.asked('phone/order/add_order').length;
  shop.mall.next('phone/yuncangOrder/save', { refuse: '系统繁忙' });
  await page.click(`${breadRow} >> text=立即进货`);
  await told(page, '系统繁忙');
  // The old order that was never saved is not taken up again, unlike the fresh one in the first
  // test: a second one is placed at today's price.
  assert.equal(shop.asked('phone/order/add_order').length, placed + 1);
  // The order just placed counts on 15 red packets that he no longer has. After the refusal, the
  // next tap has to make do without them, at 199.50.
  own.user_integral = 0;
  await page.click(`${breadRow} >> text=立即进货`);
  await told(page, '红包不足');
  await page.click(`${breadRow} >> text=立即进货`);
  await page.waitForSelector('.password-sheet .price:has-text("199.50")');

  // The mall has dropped the order meanwhile.
  own.user_integral = 100;
  await page.evaluate(() => {
    // Puts in a number that the mall does not know.
    localStorage.openOrders = localStorage.openOrders.replace(/"orderNumber":"\w+"/g, '"orderNumber":"YC1"');
  });
  await page.goto(`${shop.mall.url}/dist/${store('purchase')}`);
  await buy();
  await told(page, '订单不存在');
  await page.click(`${breadRow} >> text=立即进货`);
  // The unknown order has been given up, and a new one uses red packets again.
  await page.waitForSelector('.password-sheet .price:has-text("184.50")');
});

test('of an order only refusals are heard: it keeps its red packets, and its member learns that he has paid', async () => {
  // Just enough red packets for one order, so a second one could not have the same price.
  Object.assign(own, { user_balance: 1000, user_integral: 15 });
  const page = await shop.visit('browser', store('purchase'), 'member');
  await choose(page, 1);
  const placed = shop.asked('phone/order/add_order').length;
  /** The mall does it and refuses the browser's own repetition, and is too busy to look then. */
  const beBusy = (path: string) => {
    shop.mall.next(path, { lose: true, refuse: '系统繁忙' });
    shop.mall.next('phone/yuncangOrder/page', { refuse: '系统繁忙' });
  };
  beBusy('phone/yuncangOrder/save');
  await page.click(`${breadRow} >> text=立即进货`);
  await told(page, '系统繁忙');
  // The mall has saved the order and taken the red packets, although the page was told that it is
  // busy.
  assert.equal(own.user_integral, 0);
  await page.click(`${breadRow} >> text=立即进货`);
  // He has no red packets left, yet the price is still the reduced one, because the order keeps
  // those it took.
  await page.waitForSelector('.password-sheet .price:has-text("184.50")');
  assert.equal(shop.asked('phone/order/add_order').length, placed + 1);
  beBusy('phone/yuncang/buyToYuncang');
  await type(page);
  await told(page, '系统繁忙');
  await page.reload();
  await page.click(`#dialog:has-text("您刚才的付款已成功"):has-text("x5") >> text=知道了`);
  // Paid once: 1000 − 184.50. The notice came after the reload, when the mall could be asked
  // again.
  assert.equal(own.user_balance, 815.5);
});
