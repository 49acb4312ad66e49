/*
 * Drives the checkout page in a real browser against a mall that runs in the same process, so a
 * test can compare what the page shows with the orders, cart and balances that the mall holds.
 * Goods go into the member's cart, come out as groups per merchant, and reach the page through
 * localStorage before it is opened. Tests then click, wait for the total to settle, confirm, and
 * read the new orders back. One shop and one member serve all tests: numbers are reset before
 * each, and whatever else a test changes it must undo itself.
 */
import assert from 'node:assert/strict';
import { once } from 'node:events';
import { beforeEach, type TestContext, test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import { addToCart, cartLines, cartOf } from '../mall/data/carts';
import { heldCoupons } from '../mall/data/coupons';
import type { Address } from '../mall/data/members';
import { allOrders, ordersOf, type PlacedOrder } from '../mall/data/orders';
import type { Product } from '../mall/data/products';
import { texts } from '../mall/sms';
import { signedIn } from '../mall/visit';
import type { CheckoutLine, MerchantGroup } from '../src/checkout/temporary-order';
import type * as ShellModule from '../src/shell';
import { arriveAt, openSharedShop, pressBack, submitLogin, told, unlessLeft, until } from './browser';

/**
 * This declaration creates nothing at run time. Shell is named only in callbacks that Playwright
 * runs inside the page, where it has to exist as a global; here it just gives those callbacks
 * their types.
 */
declare const Shell: typeof ShellModule;

/** Honey in two sizes at 89 and 169, with 10 red packets each. */
const honey = 10205;

/**
 * The number of orders in the mall when the current test began. Orders are not removed between
 * tests, so a test's own orders are told from earlier ones by this count.
 */
let known: number;
const shop = await openSharedShop();
const member = shop.member();
// Stock, addresses and product facts are not reset here, which is why the helpers below register
// their own clean-up with the test.
beforeEach(() => {
  // Emptying the array in place keeps it the same array for everyone who holds it; assigning a new
  // one would not.
  shop.mall.asked.length = 0;
  // This has to be read before the test orders anything. With 12 orders known and 14 now, the list
  // of placed orders is the member's first two, which is right as long as nobody else orders
  // during the test.
  known = allOrders(shop.mall.mall).length;
  // The sums expected below rest on these two numbers: paying 119.15 from 326.5 leaves 207.35, and
  // using 10 of 88 red packets leaves 78.
  Object.assign(member, { user_integral: 88, user_balance: 326.5 });
  // A coupon that an earlier test has spent can be applied again, so that the expected totals
  // don't depend on the order of the tests. Coupons without a coupon_id stay as they are.
  for (const coupon of heldCoupons(shop.mall.mall, member)) if (coupon.coupon_id) coupon.is_use = 1;
});

/** The orders that the test has placed, the latest first. */
const placed = (): PlacedOrder[] =>
  ordersOf(shop.mall.mall, member).slice(0, allOrders(shop.mall.mall).length - known);

/**
 * Returns the mall's own object, not a copy, so that a change made to it is what the mall sells
 * from then on.
 */
function product(id: number): Product {
  const found = shop.mall.mall.products.get(id);
  assert(found);
  return found;
}
/** Changes a product for the length of a test. */
function change(t: TestContext, one: Product, facts: Partial<Product>): void {
  // The copy is shallow. A nested value such as productAttributeStock must therefore be replaced
  // by a new one, as the callers do; altering the old one in place would outlast the test.
  const before = { ...one };
  Object.assign(one, facts);
  t.after(() => Object.assign(one, before));
}
/** An address of the member's for the length of a test. */
function addAddress(t: TestContext, facts: Partial<Address>): void {
  const [home] = member.addresses;
  assert(home);
  // The copy keeps the id of the first address unless the facts bring another, so callers that
  // look the address up later pass an id. The value 2 keeps it from competing with the default
  // address.
  member.addresses.push({ ...home, isdefault: 2, ...facts });
  // Takes off whatever is last by then, so a test must not leave anything else at the end of the
  // list.
  t.after(() => member.addresses.pop());
}
/**
 * Finds the first product in the mall's order that fits the test and has exactly one entry of
 * stock. With one entry there is no size to choose, which is what lets callers leave out the ids.
 */
const productLike = (isWanted: (product: Product) => boolean): Product => {
  const found = [...shop.mall.mall.products.values()].find(
    (one) => isWanted(one) && one.type !== 2 && one.productAttributeStock.length === 1 && !one.is_address,
  );
  // If the mall's data no longer holds such a product, the test stops here and not at some later,
  // puzzling click.
  assert(found);
  return found;
};

/** Puts goods into the member's cart and takes them out as the cart page hands them over. */
function fromCart(...goods: [product: Product, count: number, ids?: string][]): MerchantGroup[] {
  const { mall } = shop.mall;
  // Each call starts from an empty cart, so a second call in the same test throws away the rows of
  // the first.
  cartOf(mall, member).length = 0;
  for (const [one, count, ids = ''] of goods) addToCart(mall, member, one, ids, count);
  // The rows are read back from the mall and not built here, so they carry its ids and prices.
  // They also stay in the cart, which the tests with ?cart=1 need: some check that ordering
  // removes them, others that missing rows are noticed.
  const rows = cartLines(mall, member);
  // A Set keeps the order of first appearance, so the merchants come in the order of their first
  // row. Rows of merchants 1, 4, 1 give two groups, the first with two lines.
  return [...new Set(rows.map(({ merchant_id }) => merchant_id))].map((merchant_id) => {
    const product_list: CheckoutLine[] = rows.filter((row) => row.merchant_id === merchant_id);
    return { merchant_id, merchant_name: `商家 ${merchant_id}`, product_list };
  });
}

/** The same for what is bought at once: a line without a row in the cart. */
function atOnce(one: Product, count = 1, ids = ''): MerchantGroup[] {
  // Goes through the cart to get complete lines and then empties it, so whatever the cart held
  // before is gone as well.
  const groups = fromCart([one, count, ids]);
  cartOf(shop.mall.mall, member).length = 0;
  return groups.map((group) => ({
    ...group,
    product_list: group.product_list.map(({ id, ...line }) => line),
  }));
}

/**
 * This size comes to ￥66.10 for one piece and ￥122.19 for two, with red packets used and before a
 * way of paying is chosen.
 */
const buyHoney = (count = 1) => atOnce(product(honey), count, '1020503');

/** Opens checkout for a member who comes with these goods. */
async function checkout(goods: MerchantGroup[], { query = '', address = '1' } = {}): Promise<Page> {
  // localStorage belongs to an origin, so some page of the mall must be open before anything can
  // be written. The rule page serves as that stepping stone.
  const page = await shop.visit('browser', 'rule.html', 'member');
  const records = {
    temporaryOrder: JSON.stringify(goods),
    checkoutId: String(Math.random()),
    secondPswExist: 'true',
    goodAddressId: address,
  };
  await page.evaluate((records) => Object.assign(localStorage, records), records);
  await page.goto(`${shop.mall.url}/dist/ensurePurchase.html${query}`);
  return page;
}

/** The total once nothing is on its way any more. */
async function total(page: Page | Frame): Promise<string> {
  // Many tests call this just for the wait and drop the result: confirming while answers are still
  // on their way would test another state than the one on the screen.
  await page.waitForSelector('.pay-bar[aria-busy=false] .price');
  return (await page.textContent('.pay-bar .price')) ?? '';
}

/**
 * Needs a page that has settled and a choice that is allowed, since it waits for the question to
 * appear after the first click. Where the page refuses at once, tests click the button themselves.
 */
async function confirm(page: Page | Frame): Promise<void> {
  await page.click('.pay-bar >> text=立即付款');
  await page.click('#modal .answers >> text=确认');
}

/** Waits until the mall has more orders of this test than so many. */
async function placedAfter(count: number): Promise<PlacedOrder[]> {
  // Polls the mall and not the page, because an order may exist before the page shows anything of
  // it. After placedAfter(1) the first element is the second order, as the latest comes first.
  await until('another order', () => placed().length > count);
  return placed();
}

test('who buys at once orders what he sees, and pays it from his balance', async () => {
  const page = await checkout(buyHoney(2));
  assert.equal(await total(page), '￥122.19');
  await page.fill('input[placeholder^=选填]', '请放门口');
  await page.click('.way-list >> text=余额支付');
  const shown = await total(page);
  // Paying from the balance costs less than the ￥122.19 shown before, so this also proves that the
  // total follows the way of paying.
  assert.equal(shown, '￥119.15');
  await confirm(page);
  await page.waitForSelector('.password-sheet');
  // The order exists as soon as the password is asked for, and is paid afterwards.
  const [order, ...others] = placed();
  assert(order && !others.length);
  const { total_amount, total_integral, advance_pay, user_back, address_map, product_list } = order;
  assert.deepEqual(
    [
      `￥${total_amount}`,
      total_integral,
      advance_pay,
      user_back,
      address_map.phone,
      product_list[0]?.product_number,
    ],
    [shown, 20, 1, '请放门口', '13857126021', 2],
  );
  // The quotes inside the selector ask for an exact match, so a digit can't match a longer text on
  // the keypad.
  for (const digit of '202718') await page.click(`.keypad >> text="${digit}"`);
  await page.waitForURL(/paymentSuccess/);
  // The object was fetched before the payment, so this relies on the mall updating its orders in
  // place.
  assert.equal(order.order_transaction_state, 2);
  assert.equal(member.user_balance, 207.35);
});

test('a part of an order that is sent back brings what was paid for it, less its red packets and its part of the coupon', async () => {
  const lamb = product(10114);
  const goods = fromCart([product(honey), 1, '1020503'], [lamb, 1]);
  const page = await checkout(goods, { query: '?cart=1' });
  await page.click('.way-list >> text=余额支付');
  assert.equal(await total(page), '￥154.28');
  await confirm(page);
  for (const digit of '202718') await page.click(`.keypad >> text="${digit}"`);
  await page.waitForURL(/paymentSuccess/);
  // 326.5 − 154.28 = 172.22, and the honey has taken 10 of the 88 red packets.
  assert.deepEqual([member.user_balance, member.user_integral], [172.22, 78]);

  const ask = await signedIn(shop.mall);
  const sendBack = async (name: string) => {
    // Both goods are in one order, so the same order number serves for both returns.
    await page.goto(`${shop.mall.url}/dist/order_detail.html?order_number=${placed()[0]?.order_number}`);
    await page.locator('.order-goods li', { hasText: name }).getByText('退款').click();
    await page.click('text=仅退款');
    const most = await page.textContent('.most');
    await page.click('text=选择退款原因');
    await page.click('text=质量问题');
    await page.click('text=提交');
    // The case must have been filed before the back office can agree to it, and leaving for the
    // order list is the sign of that.
    await page.waitForURL('**/order.html?key=0');
    await ask('back-office/answer-case', { step: 'agree' });
    return most;
  };
  // The two refunds have to add up to the payment: 60.64 + 93.64 = 154.28. The 10 red packets come
  // back with the honey, which had used them, and none with the lamb.
  assert.equal(await sendBack('秦岭土蜂蜜'), '最多退回 ￥60.64+10红包');
  assert.deepEqual([member.user_balance, member.user_integral], [232.86, 88]);
  assert.equal(await sendBack(lamb.product_name), '最多退回 ￥93.64+0红包');
  assert.deepEqual([member.user_balance, placed()[0]?.order_state], [326.5, 3], 'all of it is back');
});

test('the total makes room for the keyboard, and is there again as soon as that has gone', async () => {
  const page = await checkout(buyHoney());
  const note = page.locator('input[placeholder^=选填]');
  const bar = page.locator('.pay-bar');
  // A shorter viewport stands for the open keyboard: 480 of 812 pixels are left.
  const openKeyboard = () => page.setViewportSize({ width: 375, height: 480 });
  const closeKeyboard = () => page.setViewportSize({ width: 375, height: 812 });
  await note.click();
  await openKeyboard();
  await bar.waitFor({ state: 'hidden' });
  // The phone's back button closes it, and leaves the field where it was.
  await closeKeyboard();
  // The field still has the focus here, so focus alone must not hide the bar.
  await bar.waitFor();
  await openKeyboard();
  await bar.waitFor({ state: 'hidden' });
  // This time the viewport stays short and the field loses the focus instead. The bar must return
  // for either reason, without waiting for the other.
  await note.press('Enter');
  await bar.waitFor();
  assert.equal(await note.evaluate((field) => field === document.activeElement), false);
});

test('two merchants, one total: their orders add up to it, and the goods leave the cart', async () => {
  // Rice with red packets of its own makes the discount spread over both merchants, which is where
  // the sums of the orders could drift from the total.
  const rice = productLike(({ merchant_id, product_integral }) => merchant_id === 4 && product_integral > 0);
  const goods = fromCart([product(honey), 1, '1020503'], [product(honey), 1, '1020504'], [rice, 3]);
  const page = await checkout(goods, { query: '?cart=1' });
  const shown = await total(page);
  // Numbers of goods from the cart can't be changed at checkout, unlike those of goods bought at
  // once.
  assert.equal(await page.locator('.stepper').count(), 0);
  await confirm(page);
  // The lookahead matches any address without ensurePurchase in it, wherever the page goes next.
  await page.waitForURL(/^(?!.*ensurePurchase)/);
  const orders = placed();
  assert.equal(orders.length, 2);
  const sum = orders.reduce((all, { total_amount }) => all + total_amount, 0);
  // Adding decimal fractions in floating point can leave a tiny remainder, so the sum is rounded
  // to two places before it is compared.
  assert.equal(`￥${sum.toFixed(2)}`, shown);
  assert.equal(cartOf(shop.mall.mall, member).length, 0);
});

/** The shopper comes back with another address. */
const choose = (page: Page, address: number) =>
  page.evaluate((address) => {
    localStorage.chooseGoodAddressId = String(address);
    dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
  }, address);

test('whatever is changed, and however late its answers are, the order is the one that is shown', async (t) => {
  const far = {
    province: '新疆维吾尔自治区',
    province_code: '650000',
    city: '乌鲁木齐市',
    city_code: '650100',
  };
  addAddress(t, { ...far, id: 31, detailed_address: '光明路 1 号' });
  // Delays the answer to a coming request for this path, so it must be called before the click
  // that sends the request.
  const slow = (path: string, delay = 250) => shop.mall.next(path, { delay });
  // The rows below name these steps by index. [0, 1, 3, 5, 7] picks address 31 with its answer 500
  // ms late, returns to address 1 after 30 ms, presses plus twice, takes the balance and flips the
  // switch for red packets. The late answer for 31 must not win.
  const changes: ((page: Page) => Promise<unknown>)[] = [
    async (page) => {
      slow('phone/user/find_user_address_detail', 500);
      await choose(page, 31);
      await page.waitForTimeout(30);
    },
    (page) => choose(page, 1),
    (page) => choose(page, 31),
    async (page) => {
      slow('phone/user/find_isxg');
      await page.click('[aria-label=增加]');
      await page.click('[aria-label=增加]');
    },
    (page) => page.click('[aria-label=减少]'),
    (page) => page.click('.way-list >> text=余额支付'),
    (page) => page.click('.way-list >> text=支付宝支付'),
    (page) => page.click('[role=switch]'),
  ];
  const orders = [
    [0, 1, 3, 5, 7],
    [3, 5, 2, 4, 6],
    [7, 0, 3, 4, 5, 1, 2],
    [6, 3, 0, 7, 1, 7],
  ];
  for (const order of orders) {
    // Orders of earlier rounds have used red packets. Without the refill a later round could run
    // short, and its switch would say nothing.
    Object.assign(member, { user_integral: 88 });
    const before = placed().length;
    // The more steps a round has, the later the coupons arrive: 750 ms for five steps, 1050 ms for
    // seven. The changes thus overlap with the loading.
    slow('phone/coupon/find_coupon_user', 150 * order.length);
    slow('productFreight/getById', 300);
    const page = await checkout(buyHoney(2));
    // Waits for the buttons but not for the total, so that the changes begin while answers are
    // still outstanding.
    await page.waitForSelector('.way-list button');
    for (const change of order) await changes[change]?.(page);

    const shown = {
      total: await total(page),
      number: await page.textContent('.stepper output'),
      address: await page.textContent('.place strong'),
      way: (await page.textContent('.way-list [aria-pressed=true]'))?.slice(0, 4),
      packets: await page.isChecked('[role=switch]'),
    };
    await confirm(page);
    const [sent] = await placedAfter(before);
    assert(sent);
    // The order holds a code and the page a title, so the code is translated by the mall's own
    // list. Four characters are compared because the button may say more than the title's
    // beginning.
    const way = shop.mall.mall.paymentWays.find(({ dict_code }) => dict_code === sent.advance_pay);
    assert.deepEqual(shown, {
      total: `￥${sent.total_amount.toFixed(2)}`,
      number: String(sent.product_list[0]?.product_number),
      address: sent.address_map.detailed_address,
      way: way?.title.slice(0, 4),
      packets: sent.total_integral > 0,
    });
    await page.context().close();
  }
  // Guards the test itself: if two rounds came to the same total, a page that ignored a change
  // could go unnoticed.
  const totals = new Set(placed().map(({ total_amount }) => total_amount));
  assert.equal(totals.size, orders.length, 'the choices differ');
});

test('goods of a nearby shop are collected there, or brought as far as it delivers', async (t) => {
  const snack = productLike(({ is_autarky, merchant_id }) => is_autarky === 1 && merchant_id === 21);
  const page = await checkout(atOnce(snack, 2), { query: '?mid=21' });
  await page.waitForSelector('.store >> text=近邻优选 · 文三路店');
  assert.deepEqual(await page.locator('.delivery-modes button').allTextContents(), ['到店自取', '送货上门']);
  await total(page);
  await confirm(page);
  // In the orders, distributionMode 2 is collection at the shop and 3, further down, is delivery
  // by it.
  const [collected] = await placedAfter(0);
  assert.deepEqual(
    [collected?.distributionMode, collected?.agent_name, collected?.agent_address],
    [2, '近邻优选 · 文三路店', '浙江省杭州市西湖区文三路 398 号'],
  );

  addAddress(t, { id: 32, region: '余杭区', region_code: '330110' });
  const other = await checkout(atOnce(snack, 2), { query: '?mid=21', address: '32' });
  await total(other);
  await other.click('text=送货上门');
  await other.click('.pay-bar >> text=立即付款');
  await told(other, '您选择的地址超出配送距离，请重新选择地址或选择到店自取!');
  // The refusal has to come before the question whether to pay, so no answers may be on offer.
  assert.equal(await other.locator('#modal .answers').count(), 0);
  await choose(other, 1);
  await other.waitForSelector('.place >> text=西湖区');
  await confirm(other);
  const [brought] = await placedAfter(1);
  assert.deepEqual([brought?.distributionMode, brought?.agent_id], [3, 1]);
});

test('goods of the mall come by courier, or by a store that has them all', async (t) => {
  const own = productLike(({ is_self, is_autarky }) => is_self === 1 && !is_autarky);
  const pieces = { product_attribute_names: '无属性库存', product_attribute_stock: 2 };
  // The mall now holds this very object, so lowering its stock further down changes what the
  // stores have, without another call to change.
  change(t, own, { productAttributeStock: [pieces] });
  const page = await checkout(atOnce(own, 2), { query: '?mid=23' });
  await page.click('.delivery-modes >> text=到店自取');
  await page.waitForSelector('.store >> text=近邻优选 · 滨江店');
  await page.click('text=更换门店');
  await page.click('.store-chooser li:has-text("湖滨店") [aria-pressed]');
  await page.waitForSelector('.store .name >> text=湖滨店');

  // Goods that he collects don't go out by courier because an answer got lost.
  const path = 'productshow/find_agent_list';
  // With always set, every answer on this path is lost until next is called again for the path
  // without options. The reload and any repeats by the page itself thus fail as well.
  shop.mall.next(path, { drop: true, always: true });
  await page.reload();
  const retry = page.locator('text=门店加载失败，点击重试');
  await retry.waitFor();
  shop.mall.next(path);
  await retry.click();
  await page.waitForSelector('.store .name >> text=湖滨店');

  // The stores lose a piece to somebody else.
  pieces.product_attribute_stock = 1;
  // Coming back with another address makes the page look at the stores again. They have one piece
  // and he wants two, so collection disappears and the courier is left.
  await choose(page, 2);
  await page.waitForSelector('.delivery-modes', { state: 'detached' });
  assert.match((await page.textContent('.merchant-goods')) ?? '', /配送方式快递 免邮/);
  await page.click('[aria-label=减少]');
  // One piece can be collected again, and the store picked earlier is still the chosen one.
  await page.waitForSelector('.store .name >> text=湖滨店');
  await total(page);
  await confirm(page);
  assert.equal((await placedAfter(0))[0]?.agent_id, 2);
});

for (const setting of ['browser', 'wechat', 'app'] as const)
  test(`what was chosen at checkout outlasts a look at the addresses, a reload and signing in again (${setting})`, async (t) => {
    const own = productLike(({ is_self, is_autarky }) => is_self === 1 && !is_autarky);
    const pieces = { product_attribute_names: '无属性库存', product_attribute_stock: 9 };
    change(t, own, { productAttributeStock: [pieces], product_shop_money: 120, product_integral: 10 });
    const held = heldCoupons(shop.mall.mall, member);
    const [best] = held;
    assert(best);
    // The array is the mall's own list, so the added coupon is one that the member really holds.
    // The price of 120 above lets it be used.
    held.push({ ...best, id: 90, coupon_money: 3, coupon_name: '满 99 减 3' });
    t.after(() => held.pop());

    const page = await shop.visit(setting, 'rule.html', 'member');
    const rule = await arriveAt(page, 'rule.html');
    const open = async (from: Frame, address: string) => {
      const goods = { temporaryOrder: JSON.stringify(atOnce(own)), checkoutId: String(Math.random()) };
      await from.evaluate((goods) => Object.assign(localStorage, { goodAddressId: '1' }, goods), goods);
      // Going elsewhere can destroy the page's context before evaluate has answered. That
      // rejection is expected here, and unlessLeft deals with it.
      await from.evaluate((address) => Shell.goTo(address), address).catch(unlessLeft);
      return arriveAt(page, address);
    };
    const chosen = async (checkout: Frame) => ({
      total: await total(checkout),
      store: await checkout.locator('.store .name').textContent(),
      way: (await checkout.locator('.way-list [aria-pressed=true]').textContent())?.slice(0, 4),
      packets: await checkout.isChecked('[role=switch]'),
      coupon: await checkout.locator('.amounts .go span').first().textContent(),
    });

    let checkout = await open(rule, 'ensurePurchase.html');
    await checkout.click('.delivery-modes >> text=到店自取');
    const first = await chosen(checkout);
    await checkout.click('text=更换门店');
    await checkout.click('.store-chooser [aria-pressed=false]');
    await checkout.click('.way-list >> text=好友代付');
    await checkout.click('[role=switch]');
    await checkout.click('.amounts >> text=优惠券');
    await checkout.click('.coupon-chooser li:has-text("满 99 减 3") >> text=立即使用');
    await checkout.waitForSelector('.coupon-chooser', { state: 'detached' });
    const then = await chosen(checkout);
    // Each choice must differ from the first state. Otherwise the later comparisons would pass
    // even if the page had forgotten everything and shown its defaults.
    for (const [name, value] of Object.entries(then)) assert.notEqual(value, first[name as 'total'], name);

    // He leaves in courier mode, so the check after his return also shows that the store is
    // remembered while it isn't in use.
    await checkout.click('.delivery-modes >> text=快递配送');
    await checkout.click('.place:not(.waiting)');
    const addresses = await arriveAt(page, 'shoppingAddress.html?flag=1');
    await addresses.getByRole('button', { name: '返回' }).click();
    checkout = await arriveAt(page, 'ensurePurchase.html');
    await checkout.click('.delivery-modes >> text=到店自取');
    assert.deepEqual(await chosen(checkout), then);

    await checkout
      .evaluate(() => {
        // Marks the old document. The title 确认订单 can then come only from the new one, and the wait
        // below can't be satisfied too early.
        document.title = '旧';
        Shell.reload();
      })
      .catch(unlessLeft);
    await checkout.waitForFunction(() => document.title === '确认订单');
    assert.deepEqual(await chosen(checkout), then);

    // The mall forgets who is signed in while the page still believes it knows, so the order
    // attempt leads to the login page.
    shop.mall.mall.sessions.clear();
    await checkout.click('.pay-bar >> text=立即付款');
    await checkout.click('#modal .answers >> text=确认');
    await submitLogin(await arriveAt(page, 'login.html?redirect=ensurePurchase.html'));
    checkout = await arriveAt(page, 'ensurePurchase.html');
    assert.deepEqual(await chosen(checkout), then);

    // The same goods with a new checkout id start from the defaults. Going back afterwards must
    // find the earlier choices untouched, so they are kept per checkout.
    const other = await open(checkout, 'ensurePurchase.html?cart=1');
    await other.click('.delivery-modes >> text=到店自取');
    assert.deepEqual(await chosen(other), first, 'other goods');
    await pressBack(page);
    checkout = await arriveAt(page, 'ensurePurchase.html');
    await checkout.click('.delivery-modes >> text=到店自取');
    assert.deepEqual(await chosen(checkout), then);
    await confirm(checkout);
    assert.equal(`￥${(await placedAfter(0))[0]?.total_amount.toFixed(2)}`, then.total);
  });

test('one checkout places its orders once, also after a reload and on the way back', async () => {
  const page = await checkout(buyHoney());
  await total(page);
  await page.click('.way-list >> text=余额支付');
  // The delay keeps the placing state on screen long enough for the second click of the double
  // click to fall into it.
  shop.mall.next('phone/order/add_order', { delay: 400 });
  await page.click('.pay-bar >> text=立即付款');
  await page.locator('#modal .answers >> text=确认').dblclick();
  await page.waitForSelector('.placing');
  await page.waitForSelector('.password-sheet');
  await page.reload();
  await page.waitForSelector('.placed >> text=订单已提交');
  await page.click('.placed >> text=立即付款');
  await page.waitForSelector('.password-sheet');
  await page.goto(new URL('rule.html', page.url()).href);
  await page.goBack();
  await page.waitForSelector('.placed >> text=订单已提交');
  const [form, ...others] = shop.asked('phone/order/add_order');
  assert.equal(others.length, 0);
  // A browser may send a form again when the connection breaks.
  await (await signedIn(shop.mall))('phone/order/add_order', form?.params);
  assert.equal(placed().length, 1);

  const [order] = placed();
  assert(order);
  // Changes the mall's own order, as if it had been paid elsewhere; the page learns of it with the
  // reload.
  order.order_transaction_state = 2;
  // He comes back here after he has paid.
  await page.reload();
  await page.click('.placed:has-text("订单已支付") >> text="查看订单"');
  await page.waitForURL(/order\.html\?key=2/);
});

test('a second tab doesn’t order the same again, and what is paid already is not paid with the rest', async () => {
  const rice = productLike(({ merchant_id }) => merchant_id === 4);
  const page = await checkout(fromCart([product(honey), 1, '1020503'], [rice, 1]), { query: '?cart=1' });
  // A page from the same context shares localStorage, so both tabs have the same goods and the
  // same checkout id.
  const other = await page.context().newPage();
  await other.goto(page.url());
  // Both tabs are brought to the open question before either answers it, so the second tab can't
  // have noticed the first one's orders beforehand.
  for (const tab of [page, other]) {
    await total(tab);
    await tab.click('.way-list >> text=余额支付');
    await tab.click('.pay-bar >> text=立即付款');
  }
  await page.click('#modal .answers >> text=确认');
  await page.waitForSelector('.password-sheet');
  await other.click('#modal .answers >> text=确认');
  await other.waitForSelector('#modal .answers', { state: 'detached' });
  // Two merchants make two orders; four would mean that the second tab had ordered as well.
  assert.equal(placed().length, 2);

  const [order] = placed();
  assert(order);
  // One of the two is now paid. Paying both together from the second tab would charge it again.
  order.order_transaction_state = 2;
  await other.click('.placed >> text=立即付款');
  await told(other, '部分订单已支付或取消');
  await other.waitForURL(/order\.html\?key=1/);
});

test('goods of the cart that were ordered on another phone are not ordered again', async () => {
  const snack = productLike(({ is_autarky, merchant_id }) => is_autarky === 1 && merchant_id === 21);
  const openTwice = async (goods: MerchantGroup[], query: string) => {
    // Each visit has its own checkout id, so the id can't reveal the repetition here. What gives
    // it away is the cart, whose rows have gone with the first order.
    const pages = [await checkout(goods, { query }), await checkout(goods, { query })] as const;
    for (const page of pages) await total(page);
    return pages;
  };
  const warning = '#dialog:has-text("可能已经下过单")';

  const [left, other] = await openTwice(fromCart([product(honey), 1, '1020503']), '?cart=1');
  await confirm(other);
  await placedAfter(0);
  await confirm(left);
  await left.click(`${warning} >> text=返回购物车`);
  await left.waitForURL(/^(?!.*ensurePurchase)/);

  // A nearby shop has a cart of its own. And when the page can't look into it, the mall has the last word.
  const [late, early] = await openTwice(fromCart([snack, 2]), '?mid=21&cart=1');
  await confirm(early);
  await placedAfter(1);
  // The page's look into the cart fails this once, so the warning has to come from the mall's
  // refusal of the order.
  shop.mall.next('phone/user/find_shop_car', { drop: true });
  await confirm(late);
  await late.click(`${warning} >> text=查看订单`);
  await late.waitForURL(/order\.html\?key=0/);

  const page = await checkout(fromCart([product(honey), 1, '1020503']), { query: '?cart=1' });
  await total(page);
  const [row] = cartOf(shop.mall.mall, member);
  assert(row);
  // The row is still there but with 3 pieces instead of the 1 on the page, and that difference
  // alone must stop the order.
  row.product_number = 3;
  await confirm(page);
  await page.waitForSelector(`${warning} >> text=返回购物车`);
  assert.equal(placed().length, 2);
});

test('whoever comes back to checkout finds his goods, whatever he buys in another tab', async () => {
  const page = await checkout(buyHoney(2));
  const seen = await total(page);
  await page.click('.place');
  await page.waitForURL(/shoppingAddress/);
  const rice = JSON.stringify(atOnce(productLike(({ merchant_id }) => merchant_id === 4)));
  // Overwrites the handed-over goods and the id while the checkout is left for the addresses. On
  // return the page may not rely on what these two records say now.
  await page.evaluate(
    (goods) => Object.assign(localStorage, { temporaryOrder: goods, checkoutId: '2' }),
    rice,
  );
  await page.click('.receiver');
  await page.waitForSelector('.merchant-goods >> text=秦岭土蜂蜜');
  assert.equal(await total(page), seen);
});

test('no answer to an order is no reason to place another', async () => {
  const page = await checkout(fromCart([product(honey), 1, '1020503']), { query: '?cart=1' });
  await total(page);
  // The order is carried out but its answer never arrives, also when it is sent again.
  shop.mall.next('phone/order/add_order', { lose: true, always: true });
  await confirm(page);
  await page.waitForSelector('.placed >> text=订单可能已经提交');
  shop.mall.next('phone/order/add_order');
  assert.equal(cartOf(shop.mall.mall, member).length, 0, 'nobody orders from the cart what is ordered');
  await page.reload();
  await page.click('.placed >> text=查看订单');
  await page.waitForURL(/order\.html\?key=1/);
  // Neither the repeats nor the reload has added a second order.
  assert.equal(placed().length, 1);
});

test('a busy mall is no sign that the goods have changed, and what it has ordered all the same is not ordered again', async () => {
  const refuse = '系统繁忙，请稍后再试';
  const page = await checkout(buyHoney());
  await page.click('.way-list >> text=余额支付');
  // The second time the browser has sent it again by itself.
  for (const mishap of [{ refuse }, { refuse, lose: true } as const]) {
    shop.mall.next('phone/order/add_order', mishap);
    await total(page);
    await confirm(page);
    await told(page, refuse);
  }
  await total(page);
  await confirm(page);
  await page.waitForSelector('.password-sheet');
  assert.equal(placed().length, 1);

  // The order has taken his last red packets, so that the page shows another sum.
  member.user_integral = 10;
  const next = await checkout(buyHoney());
  await total(next);
  shop.mall.next('phone/order/add_order', { refuse, lose: true });
  await confirm(next);
  await told(next, refuse);
  await total(next);
  await confirm(next);
  await next.click('#dialog:has-text("只执行了一次") >> text=知道了');
  await next.waitForSelector('.placed >> text=订单已提交');
  await next.click('.placed >> text=查看订单');
  await next.waitForURL(/order\.html\?key=1/);
  assert.equal(placed().length, 2);

  // He changes the order between two refusals, and back again: what was placed isn't what the page shows.
  const last = await checkout(buyHoney());
  const remark = last.locator('input[placeholder^=选填]');
  // The plain order is refused for good, and the one with the remark is placed in spite of its
  // refusal. When the remark is emptied again, the order looks like the first attempt but differs
  // from the one that exists.
  for (const [text, mishap] of [
    ['', { refuse }],
    ['请放门口', { refuse, lose: true }],
  ] as const) {
    shop.mall.next('phone/order/add_order', mishap);
    await remark.fill(text);
    await total(last);
    await confirm(last);
    await told(last, refuse);
  }
  await remark.fill('');
  await total(last);
  await confirm(last);
  await last.click('#dialog:has-text("只执行了一次") >> text=再来一次');
  // Two orders from above and the hidden one with the remark make three, so ordering once more
  // must bring a fourth.
  await placedAfter(3);
});

test('the password is asked for while the cart is still being cleared', async () => {
  const page = await checkout(fromCart([product(honey), 1, '1020503']), { query: '?cart=1' });
  await page.click('.way-list >> text=余额支付');
  await total(page);
  // The placeholder satisfies the compiler. The function given to a Promise runs at once, so clear
  // is the real resolve before anything below uses it.
  let clear = () => {};
  const after = new Promise<void>((resolve) => {
    clear = resolve;
  });
  shop.mall.next('phone/user/delete_shop_car', { after });
  await confirm(page);
  // The answer to the clearing is still held back here, so a page that waited for it would never
  // show the sheet and this would time out.
  await page.waitForSelector('.password-sheet');
  clear();
});

test('when prices, red packets or coupon have changed, the new total is shown before anything is ordered', async (t) => {
  const page = await checkout(buyHoney(2));
  const before = await total(page);
  // The page still counts on 20 red packets. With 5 left, the total rises by 15, from 122.19 to
  // 137.19.
  member.user_integral = 5;
  await confirm(page);
  await told(page, '可用的红包有变化');
  assert.equal(await total(page), '￥137.19');
  change(t, product(honey), { product_shop_money: 90 });
  await confirm(page);
  await told(page, '价格有变化');
  const shown = await total(page);
  assert.notEqual(shown, before);
  // Two confirmations have been refused so far, and neither may have left an order.
  assert.equal(placed().length, 0);

  const { star } = member;
  await page.click('.way-list >> text=好友代付');
  // The lower level takes away both a price and a way of paying. The missing way is reported
  // first, and the new total follows on its own.
  member.star = 1;
  t.after(() => Object.assign(member, { star }));
  await confirm(page);
  await told(page, '请选择其他付款方式');
  await page.waitForSelector('.way-list >> text=好友代付', { state: 'detached' });
  await until('the total of a lower level', async () => (await total(page)) !== shown);
  member.star = star;
  await confirm(page);
  await told(page, '价格有变化');
  await page.waitForSelector('.way-list >> text=好友代付');

  // He looks elsewhere until the answer comes, and it is no.
  addAddress(t, { id: 34, detailed_address: '临时路 7 号' });
  await choose(page, 34);
  await page.waitForSelector('.place >> text=临时路');
  await total(page);
  // The last address is the one just added. Its new id makes 34 unknown to the mall while the page
  // still shows it, as if it had been deleted elsewhere.
  Object.assign(member.addresses.at(-1) ?? {}, { id: 35 });
  shop.mall.next('phone/order/add_order', { delay: 300 });
  await confirm(page);
  await page.waitForSelector('.placing');
  // He picks the vanished address again while the order is under way, so the refusal must put the
  // default address in place even though the page was just told to use 34.
  await choose(page, 34);
  await told(page, '请选择收货地址');
  await page.waitForSelector('.place >> text=文三路');
  assert.equal(await total(page), shown);
  await confirm(page);
  assert.equal(`￥${(await placedAfter(0))[0]?.total_amount.toFixed(2)}`, shown);
});

test('an address that was deleted elsewhere gives way to the default one; one where goods are not sold, to the others', async (t) => {
  const crabs = [...shop.mall.mall.products.values()].find(({ province_code }) => province_code);
  assert(crabs);
  const far = { province: '西藏自治区', province_code: '540000', city: '拉萨市', city_code: '540100' };
  addAddress(t, { ...far, id: 36, detailed_address: '八廓街 1 号' });
  // No address has the id 99, so the page must fall back to the default one.
  const page = await checkout(atOnce(crabs), { address: '99' });
  await page.waitForSelector('.place >> text=文三路');
  await choose(page, 36);
  await page.waitForSelector('.place >> text=八廓街');
  await total(page);
  await confirm(page);
  await page.click('#dialog:has-text("暂不销往西藏自治区拉萨市") >> text=更换收货地址');
  await page.waitForURL(/shoppingAddress\.html\?flag=1/);
});

test('the address that a member has chosen is not the next one’s on the same phone', async (t) => {
  addAddress(t, { id: 34, consignee_name: '卓玛' });
  const page = await checkout(buyHoney());
  await page.click('.place:not(.waiting)');
  await page.click('text=卓玛');
  await page.waitForSelector('.place >> text=卓玛');

  const [home] = member.addresses;
  const next = shop.member(2);
  assert(home);
  next.addresses.push({ ...home, id: 35, consignee_name: next.user_name });
  t.after(() => next.addresses.pop());
  shop.mall.mall.sessions.clear();
  await page.reload();
  await page.waitForURL('**/login.html?*');
  // Requests of the first member are dropped from the record, so the list at the end holds what
  // the page asks for after the new login.
  shop.mall.asked.length = 0;
  await submitLogin(page, { account: next.user_account });
  await page.waitForSelector(`.place >> text=${next.user_name}`);
  const asked = shop.asked('phone/user/find_user_address_detail').map(({ params }) => params.id);
  // Asking for 34 first and then correcting it would show up here as a second entry.
  assert.deepEqual(asked, ['35']);
});

test('what red packets cover is paid from the balance, until there is something to pay', async (t) => {
  change(t, product(honey), { product_integral: 75 });
  const page = await checkout(buyHoney());
  assert.equal(await total(page), '￥0.00');
  // With nothing left to pay, the balance is the one way on offer.
  assert.equal(await page.locator('.way-list button').count(), 1);
  await page.click('[role=switch]');
  assert.equal(await total(page), '￥74.57');
  assert.match((await page.textContent('.way-list [aria-pressed=true]')) ?? '', /余额/);
  await page.click('.way-list >> text=微信支付');
  assert.equal(await total(page), '￥76.10');
  // Another way is no choice any more.
  await page.click('[role=switch]');
  // The 75 red packets cover the 74.57 that the balance would cost but not the 76.10 of the other
  // way. A total of 0.00 thus shows that the earlier choice no longer counts.
  assert.equal(await total(page), '￥0.00');
});

test('a stepper goes as far as the mall lets it', async (t) => {
  change(t, product(honey), { product_limit: 3 });
  const page = await checkout(buyHoney(2));
  const number = page.locator('.stepper output');
  // The refusal comes 100 ms after the click, and the number must stay at 2 and not be raised in
  // advance.
  shop.mall.next('phone/user/find_isxg', { refuse: '库存不足', delay: 100 });
  await page.click('[aria-label=增加]');
  await told(page, '库存不足');
  assert.equal(await number.textContent(), '2');
  await page.click('[aria-label=增加]');
  // The first of these two clicks brings the number to the limit of 3, and the second one meets
  // it.
  await page.click('[aria-label=增加]');
  await page.click('#dialog:has-text("此产品最多限购3件!") >> text=确定');
  await total(page);
  await page.reload();
  await page.waitForSelector('.stepper >> text=3');
});

test('a hand-over that is missing, broken or mixed leads back, and what did not arrive is asked for again', async () => {
  const [group] = buyHoney();
  const [line] = group?.product_list ?? [];
  assert(group && line);
  const mixed = [{ ...group, product_list: [line, { ...line, is_autarky: 1 }] }];
  // JSON leaves out properties that are undefined, so the page receives a line with no price at
  // all.
  const broken = [{ ...group, product_list: [{ ...line, single_money: undefined }] }];
  const page = await checkout([group]);
  // The list runs from nothing at all and text cut off in the middle to goods that parse but can't
  // be ordered.
  for (const goods of ['', '[{"product_list":', [null], [], broken, mixed]) {
    const record = typeof goods === 'string' ? goods : JSON.stringify(goods);
    await page.evaluate((record) => localStorage.setItem('temporaryOrder', record), record);
    await page.goto(page.url());
    const text = goods === mixed ? '订单出现错误，请联系管理员' : '没有要结算的商品';
    await page.waitForSelector(`.nothing >> text=${text}`);
  }

  await page.evaluate((record) => localStorage.setItem('temporaryOrder', record), JSON.stringify([group]));
  for (const paths of [
    ['phone/password/find_user_byphone', 'phone/user/find_user_address_detail'],
    ['common/find_star_user_permission', 'productFreight/getById'],
  ]) {
    // Each path is refused once, so a single retry is enough. The paths come in pairs to have two
    // things fail on the same load.
    for (const path of paths) shop.mall.next(path, { refuse: '系统繁忙' });
    await page.goto(page.url());
    await page.waitForSelector('text=系统繁忙');
    await page.click('text=/重新加载|^加载失败，点击重试/');
    // The address has a retry of its own, which the first click may not have covered.
    if (await page.locator('.place >> text=加载失败').count()) await page.click('.place >> text=加载失败');
    await total(page);
  }

  const coupons = 'phone/coupon/find_coupon_user';
  shop.mall.next(coupons, { refuse: '系统繁忙', always: true });
  await page.reload();
  await page.waitForSelector('.amounts >> text=系统繁忙');
  shop.mall.next(coupons);
  await page.click('.amounts >> text=点击重试');
  await page.waitForSelector('.amounts >> text=暂无可用的优惠券');
});

test('whom WeChat has brought gives his phone number first, and then goes on', async (t) => {
  const { user_account, user_phone, user_referee } = member;
  t.after(() => Object.assign(member, { user_account, user_phone, user_referee, unionid: '', is_wechat: 0 }));
  Object.assign(member, { unionid: 'wx-1', is_wechat: 0 });
  const page = await checkout(buyHoney(2));
  const shown = await total(page);
  await page.click('.pay-bar >> text=立即付款');
  await page.fill('[aria-label="手机号"]', '13700010077');
  await page.fill('[aria-label="服务顾问邀请码"]', '13600010005');
  // The listener must be in place before the code is requested, as an event that nobody waits for
  // is lost.
  const message = once(texts(shop.mall.mall), 'message');
  await page.click('text=获取验证码');
  const [, text] = await message;
  await page.fill('[aria-label="短信验证码"]', /\d{6}/.exec(text)?.[0] ?? '');
  await page.click('text=提交并绑定');
  // The question appears without another press on the pay button, so the interrupted order goes on
  // by itself.
  await page.waitForSelector('#modal .answers');
  assert.equal(await page.locator('.merchant-goods li').count(), 1);
  assert.equal(await total(page), shown);
});

test('in the app the shopper changes the address on the way, and pays what he saw', async (t) => {
  const far = { province: '西藏自治区', province_code: '540000', city: '拉萨市', city_code: '540100' };
  addAddress(t, { ...far, id: 33, consignee_name: '卓玛' });
  const phone = await shop.visit('app', `goodDetails.html?id=${honey}`, 'member');
  const details = await arriveAt(phone, `goodDetails.html?id=${honey}`);
  await details.evaluate(() => localStorage.setItem('goodAddressId', '1'));
  await details.click('.buy-bar >> text=立即购买');
  await details.click('fieldset >> text=500g');
  await details.click('.choice .purposes >> text=确定');
  let page = await arriveAt(phone, 'ensurePurchase.html');
  assert.equal(await total(page), '￥66.10');
  await page.fill('input[placeholder^=选填]', '周末送');
  await page.click('.place');
  const list = await arriveAt(phone, 'shoppingAddress.html?flag=1');
  const path = 'phone/user/find_user_address_detail';
  // Every answer about the new address is lost until the path is released below, so the page has
  // nothing to fall back on but the earlier address.
  shop.mall.next(path, { drop: true, always: true });
  await list.click('text=卓玛');
  page = await arriveAt(phone, 'ensurePurchase.html');
  // The earlier address is none to send the goods to.
  const retry = page.locator('text=收货地址加载失败，点击重试');
  await retry.waitFor();
  shop.mall.next(path);
  await retry.click();
  await page.waitForSelector('.place >> text=卓玛');
  // The far address adds 15 of freight to the 66.10 seen before.
  assert.equal(await total(page), '￥81.10', 'with freight');
  // He would leave an order behind that he doesn't know of.
  const press = page.waitForSelector('.placing').then(() => pressBack(phone));
  shop.mall.next('phone/order/add_order', { after: press });
  await confirm(page);
  await press;
  await phone.click('text=确认支付');
  await phone.frameLocator('iframe.front').locator('text=支付成功').waitFor();
  const [order] = placed();
  assert.deepEqual(
    [
      order?.total_amount,
      order?.address_map.consignee_name,
      order?.user_back,
      order?.order_transaction_state,
    ],
    [81.1, '卓玛', '周末送', 2],
  );
});
