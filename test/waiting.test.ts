/*
 * Checks how pages behave while answers are late, missing, refused or broken. Requests are caught
 * in the browser, or the mall is told how to answer next; then the faults are lifted and one tap,
 * a return or being online again must bring the content back. Visitors are mostly opened afresh,
 * with the records that other pages would have handed over already in localStorage. Several tests
 * also count requests, so that recovering does not ask twice or begin again from the start.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Route } from 'playwright-core';
import { addToCart, cartLines } from '../mall/data/carts';
import type * as ShellModule from '../src/shell';
import { arriveAt, drag, openSharedShop, pressBack, submitLogin, told } from './browser';

declare const Shell: typeof ShellModule;

declare global {
  interface Window {
    /** How far the page's parts have moved by themselves, as browsers reckon it. */
    moved: number;
  }
}

/** What a shopper opens most. */
const addresses = [
  'index.html',
  'sort.html',
  'sortProductListShow.html?id=1020&fid=102&index=0',
  'goodDetails.html?id=10101',
  'store.html?id=1',
  'cart.html',
  'ensurePurchase.html',
  'order.html',
  'order_detail.html?order_number=',
  'personal.html',
  'coupon.html',
];

const shop = await openSharedShop();
/**
 * The function below is hoisted and can be called here, but the shop has to be open first, because
 * the goods come from its cart.
 */
const temporaryOrder = goodsForCheckout();

/** What the cart hands over. */
function goodsForCheckout(): string {
  const { mall } = shop.mall;
  const product = mall.products.get(10205);
  assert(product);
  addToCart(mall, shop.member(), product, '1020503', 1);
  // The rows are taken from the cart so that they have the shape the checkout expects; the cart
  // keeps its line too. The result is text because localStorage holds nothing else.
  const rows = cartLines(mall, shop.member()).filter(({ product_id }) => product_id === product.id);
  return JSON.stringify([{ merchant_id: 1, merchant_name: '商家', product_list: rows }]);
}

test('pages keep room for what comes late, so that nothing moves away from under a thumb', async () => {
  const visits = addresses.map(async (address) => {
    const page = await shop.newVisitor('browser', 'member');
    // Runs before the page's scripts, so the checkout finds its goods and shifts are counted from
    // the beginning. With buffered, those that happened before the observer started are reported
    // as well.
    await page.addInitScript((goods) => {
      localStorage.setItem('temporaryOrder', goods);
      window.moved = 0;
      const note = (list: PerformanceObserverEntryList) => {
        for (const shift of list.getEntries() as (PerformanceEntry & { value: number })[])
          window.moved += shift.value;
      };
      new PerformanceObserver(note).observe({ type: 'layout-shift', buffered: true });
    }, temporaryOrder);
    // One answer after another, and always in the same order.
    await page.route('**/*.shtml*', async (route) => {
      const letters = [...new URL(route.request().url()).pathname];
      // The delay follows from the path alone: the sum of its character codes modulo 11 gives 0 to
      // 10, and so 50 to 850 ms. A remainder of 3, for example, waits 50 + 3 * 80 = 290 ms at
      // every run, which keeps a failure repeatable.
      const place = letters.reduce((sum, letter) => sum + letter.charCodeAt(0), 0) % 11;
      await new Promise((later) => setTimeout(later, 50 + place * 80));
      // The page may have given the request up during the delay. Continuing it would then reject,
      // and that says nothing about the layout.
      await route.continue().catch(() => undefined);
    });
    // A request that is still held counts as traffic, so the sum is read after the late answers
    // have arrived and been laid out.
    await page.goto(`${shop.mall.url}/dist/${address}`, { waitUntil: 'networkidle' });
    return [address, await page.evaluate(() => window.moved)] as const;
  });
  // From there on browsers no longer call a page good.
  const restless = (await Promise.all(visits)).filter(([, moved]) => moved >= 0.1);
  // Comparing with an empty list, rather than asserting a count, makes a failure name the
  // addresses and how far they moved.
  assert.deepEqual(restless, []);
});

/** By address, what a page shows last: it follows from an answer, or was asked for beside the rest. */
const lastToCome = {
  'pubIndex.html?p=purse&done=pledge': '.terms button',
  'pubIndex.html?p=cloudstore&type=confirm&s=2': '.shipment .goods h2',
  'pubIndex.html?p=signIn': '.sign-card button:disabled >> text=已签',
  'pubIndex.html?p=transStoreDetail&merchantId=0': '.order-form b >> text=/^\\d+$/',
  'mallInforDetail.html?id=302': '.recommended li',
  'alliance/index.html': '.merchant-rows li',
  'store.html?id=21': '.nearby-shop .goods-rows li',
  'goodDetails.html?id=10101': '#reviews',
  'ensurePurchase.html': '.destination strong >> text=文三路',
  'cart.html': '#footer img',
  'message.html': '.tab-strip .badge-count',
};

/** What other pages have handed over to them. */
const handedOver = {
  temporaryOrder,
  goodAddressId: '1',
  doi: JSON.stringify({
    productId: 10205,
    yuncangUserId: 1,
    number: 1,
    maxNumber: 5,
    userAccount: '13857126021',
    receiver: { id: 1, consignee_name: '林小满', phone: '13857126021', place: '杭州市文三路' },
  }),
};

const haste = '您操作过快，请稍后在试!';
/**
 * The request itself succeeds; it is the status in the answer that refuses. Pages therefore take
 * another path here than after an aborted request.
 */
const isHaste = (route: Route) => route.fulfill({ json: { status: '1', errMsg: haste } });
/**
 * The number says how often the message for haste must be visible: never after a broken
 * connection, and once after refusals, however many requests were refused.
 */
const failures: [name: string, fail: (route: Route) => Promise<void>, told: number][] = [
  ['a failure', (route) => route.abort(), 0],
  ['being too quick, of which it tells once,', isHaste, 1],
];
// Inside the loop, told is that expected number and hides the imported helper of the same name.
for (const [name, fail, told] of failures)
  test(`one tap after ${name} brings back all that a page shows`, async () => {
    const visits = Object.entries(lastToCome).map(async ([address, last]) => {
      const page = await shop.newVisitor('browser', 'member');
      // Some of the pages look for what is near, so a fixed position is granted and their search
      // does not end in a missing permission.
      await page.context().grantPermissions(['geolocation']);
      await page.context().setGeolocation({ longitude: 120.1551, latitude: 30.2741 });
      await page.addInitScript((records) => Object.assign(localStorage, records), handedOver);
      await page.route('**/*.shtml*', fail);
      await page.goto(`${shop.mall.url}/dist/${address}`);
      const again = page.locator('button:visible', { hasText: /重新加载|点击重试/ });
      await again.first().waitFor();
      // Whoever is still looked for has not been missed yet.
      await page.locator('text=定位中').waitFor({ state: 'hidden' });
      // It would take the tap.
      assert.equal(await page.locator('.toast').count(), 0, `${address} has a message over its button`);
      // Several requests of a page fail together, yet they may leave one button between them.
      assert.equal(await again.count(), 1, `${address} has one button`);
      assert.equal(await page.locator(`text=${haste} >> visible=true`).count(), told, address);
      await page.unroute('**/*.shtml*');
      await again.click();
      // What is awaited here comes last on its page, sometimes from a request that could not even
      // be made before another had its answer. One tap therefore has to set the whole chain going
      // again.
      await page.locator(last).first().waitFor();
    });
    await Promise.all(visits);
  });

test('who signs in too quickly reads so, and so does a store’s owner, who is one all the same', async () => {
  const login = await shop.visit('browser', 'login.html');
  // Without always the refusal holds for one request, so the same login goes through at the second
  // try.
  shop.mall.next('user_login', { refuse: haste });
  await submitLogin(login);
  await told(login, haste);
  await submitLogin(login);
  await arriveAt(login, 'index.html');

  const owner = await shop.newVisitor('browser', 'store');
  // The question whether the visitor is a store's owner is the one refused. The page must offer
  // another try and not treat the missing answer as a no.
  shop.mall.next('phone/agent/order/find_operat_grade', { refuse: haste });
  await owner.goto(`${shop.mall.url}/dist/agant_self_order.html`);
  await owner.waitForSelector(`text=${haste}`);
  await owner.click('text=重新加载');
  await owner.waitForSelector('.self-order');
});

test('who pulls a list down too quickly reads so, and its rows stay', async () => {
  const page = await shop.visit('browser', 'order.html?key=1', 'member');
  const orders = page.locator('[aria-hidden=false] .order-card');
  await orders.first().waitFor();
  const path = 'phone/order/find_order';
  shop.mall.next(path, { refuse: haste });
  // Pulls 350 pixels down, from y = 250 to y = 600, to make the list refresh itself.
  await drag(page, [180, 250], [180, 600]);
  await page.waitForSelector(`text=${haste}`);
  // A count of zero fails the assertion, so the refused refresh may not have emptied the list.
  assert(await orders.count());
  await page.click('text=重新加载');
  await page.waitForSelector(`text=${haste}`, { state: 'detached' });
});

test('what has not come is asked for once, be it by a tap or by coming back', async () => {
  const unread = 'phone/dynamic/find_unread_dynamic';
  const page = await shop.newVisitor('browser', 'member');
  await page.route('**/*.shtml*', (route) => route.abort());
  await page.goto(`${shop.mall.url}/dist/message.html`);
  const again = page.locator('button:visible', { hasText: '重新加载' });
  await again.waitFor();
  await page.unroute('**/*.shtml*');
  // The requests aborted above never left the browser, so the shop has not counted them. From here
  // one tap may add exactly one.
  const before = shop.asked(unread).length;
  await again.click();
  await page.waitForSelector('.tab-strip .badge-count');
  assert.equal(shop.asked(unread).length, before + 1);

  const cart = 'phone/user/find_shop_car';
  shop.mall.next(cart, { drop: true, always: true });
  const phone = await shop.visit('app', 'cart.html', 'member');
  const left = await arriveAt(phone, 'cart.html');
  await left.waitForSelector('text=购物车加载失败');
  // Counted after the failure has been shown, so attempts made up to then do not matter.
  const asked = shop.asked(cart).length;
  // Leaving through the page's own Shell keeps the cart below the new page. The fault is lifted
  // while it lies there, so the return alone has to ask again, once.
  await left.evaluate(() => Shell.goTo('aboutUs'));
  await arriveAt(phone, 'aboutUs.html');
  shop.mall.next(cart);
  await pressBack(phone);
  await left.waitForSelector('.cart-line');
  assert.equal(shop.asked(cart).length, asked + 1);
});

test('where one answer alone is missing, the page still leads on', async () => {
  const page = await shop.newVisitor('browser', 'member');
  // A nearby shop has its goods on a page of its own, and the question whether it is one gets no answer.
  const first = /find_product_show\.shtml\?.*\by=1\b/;
  await page.route(first, (route) => route.abort());
  await page.goto(`${shop.mall.url}/dist/store.html?id=21`);
  await page.waitForSelector('text=商品加载失败');
  await page.unroute(first);
  await page.click('text=重新加载');
  await page.waitForSelector('.nearby-shop .goods-rows li');

  await page.route(/type=redeemList/, (route) => route.abort());
  await page.goto(`${shop.mall.url}/dist/pubIndex.html?p=purse&done=pledgeDividend&id=1&day=7`);
  // The rows come from another request and have to appear although the list of redemptions fails;
  // the button stands for the missing part alone.
  await page.waitForSelector('.movement');
  const retry = page.locator('button:visible', { hasText: '点击重试' });
  await retry.waitFor();
  await page.unroute(/type=redeemList/);
  await retry.click();
  await page.waitForSelector('.pledge-sums >> text=%');

  const menu = '**/find_column.shtml*';
  await page.route(menu, (route) => route.abort());
  await page.goto(`${shop.mall.url}/dist/goodDetails.html?id=10101`);
  await page.waitForSelector('#reviews');
  // From here the menu's entries can be fetched, and opening it has to lead on without a reload of
  // the page.
  await page.unroute(menu);
  await page.click('[aria-label=更多]');
  await page.click('.fast-entrance >> text=分类');
  await page.waitForURL('**/sort.html');

  // Without the stores there is still the parcel service, so that only the coupons have a button.
  const parts = /find_(agent_list|coupon_user)\.shtml/;
  const checkout = await shop.newVisitor('browser', 'member');
  await checkout.addInitScript((records) => Object.assign(localStorage, records), handedOver);
  await checkout.route(parts, (route) => route.abort());
  // The wait begins before the page is opened, because the failure may come while goto is still
  // running. The same holds for the response awaited below, which is set up before the tap.
  const isLost = checkout.waitForEvent('requestfailed', (request) => /find_agent_list/.test(request.url()));
  await checkout.goto(`${shop.mall.url}/dist/ensurePurchase.html`);
  await isLost;
  const again = checkout.locator('button:visible', { hasText: '点击重试' });
  await again.waitFor();
  await checkout.unroute(parts);
  const isAsked = checkout.waitForResponse('**/find_agent_list.shtml*');
  await again.click();
  // Although the stores show no button of their own, the one for the coupons has to ask for them
  // again too.
  await isAsked;
});

test("a team's months are searched on from the one that has failed", async () => {
  const page = await shop.newVisitor('browser', 'member');
  const asked: string[] = [];
  await page.route('**/find_team_product.shtml*', (route) => {
    asked.push(new URL(route.request().url()).searchParams.get('start_time') ?? '');
    // The length already includes the current request, so it is the twentieth that fails, at index
    // 19. The others answer with no purchases, which makes the page search on through the months.
    return asked.length === 20 ? route.abort() : route.fulfill({ json: { status: '0', data: [] } });
  });
  await page.goto(`${shop.mall.url}/dist/buycount.html`);
  await page.locator('button:visible', { hasText: /重新加载|点击重试/ }).click();
  await page.waitForSelector('text=没有购买记录');
  // Index 20 is the first request after the tap and must repeat the month at index 19. The set is
  // one smaller than the list, so that month alone was asked for twice and the search did not
  // start over.
  assert.equal(asked[20], asked[19]);
  assert.equal(new Set(asked).size, asked.length - 1);
});

test('a record that is broken takes nothing else from its page', async () => {
  const page = await shop.newVisitor('browser', 'member');
  // Passes the shop's real answer through and changes its data alone, so that broken records
  // arrive among sound ones under the usual status.
  const spoil = async (path: string, change: (list: Record<string, unknown>[]) => unknown) => {
    await page.route(`**/${path}.shtml*`, async (route) => {
      // Node.js doesn't know the hosts below `localhost`, as browsers do.
      const url = route.request().url().replace('shop.localhost', '127.0.0.1');
      const response = await route.fetch({ url });
      const reply = await response.json();
      await route.fulfill({ response, json: { ...reply, data: change(reply.data) } });
    });
  };
  // The first order is replaced by an empty record and by a copy without products. The order lines
  // awaited below must therefore come from the other orders.
  await spoil('phone/order/find_order', ([first, ...others]) => [
    null,
    { ...first, order_product: null },
    ...others,
  ]);
  await spoil('esHotSearch/list', (words) => [null, { hotSearch: null }, ...words]);
  // The content is JSON in a string, with another string of JSON inside it. The ratio toString is
  // a name that every plain object inherits, so a careless lookup would find a function instead of
  // nothing. The second module has no content at all.
  await spoil('common/find_column_css', (modules) => [
    { id: 1, mould_id: 15, content: '[{"ratio":"toString","chooseProduct":"[{\\"id\\":10101}]"}]' },
    { id: 2, mould_id: 16, content: null },
    ...modules,
  ]);

  await page.goto(`${shop.mall.url}/dist/order.html?key=0`);
  await page.waitForSelector('.order-card .order-line');
  await page.goto(`${shop.mall.url}/dist/search.html`);
  await page.waitForSelector('.search-words li button');
  await page.goto(`${shop.mall.url}/dist/index.html`);
  await page.waitForSelector('.module .goods-card >> text=草莓');
  await page.waitForSelector('.module .slides');
});

test('a picture that has not come keeps its place, and comes once the phone is online again', async () => {
  const page = await shop.newVisitor('browser');
  await page.route(/\.svg/, (route) => route.abort());
  await page.goto(`${shop.mall.url}/dist/sort.html`);
  const first = page.locator('.parts img').first();
  // Reads the mark, the height and the CSS content together. A url there means that a substitute
  // is drawn in the place of the missing picture.
  const look = () =>
    first.evaluate((picture) => ({
      isLost: picture.matches('[data-lost]'),
      height: picture.clientHeight,
      isDrawn: getComputedStyle(picture).content.startsWith('url('),
    }));
  await page.waitForSelector('.parts img[data-lost]');
  // The height is 64 both here and after the picture has come, so nothing below it moves.
  assert.deepEqual(await look(), { isLost: true, height: 64, isDrawn: true });
  await page.unroute(/\.svg/);
  // Going offline and back makes the browser fire its online event. There is no reload or tap, so
  // that event has to fetch the picture; the route is lifted beforehand so that it can succeed.
  await page.context().setOffline(true);
  await page.context().setOffline(false);
  await page.waitForSelector('.parts img:not([data-lost])');
  assert.deepEqual(await look(), { isLost: false, height: 64, isDrawn: false });
});

test('a screen of the generic page is awaited in its own form, before and after its scripts are there', async () => {
  const page = await shop.newVisitor('browser', 'member');
  // Holds back the shell script until the test calls letCome. The executor runs at once, so the
  // real resolver is in place before the page is opened.
  let letCome = () => {};
  const scripts = new Promise<void>((done) => {
    letCome = done;
  });
  await page.route('**/js/shell.js*', async (route) => {
    await scripts;
    await route.continue();
  });
  // The handler neither answers nor aborts, so requests stay open and the page remains in its
  // waiting state.
  await page.route('**/*.shtml*', () => undefined);
  const form = (selector: string) =>
    page.locator(selector).evaluate((outlines) => getComputedStyle(outlines).backgroundImage);
  // Returns as soon as the document begins to arrive. Waiting for the load event would not end,
  // since the script is still held.
  await page.goto(`${shop.mall.url}/dist/pubIndex.html?p=purse`, { waitUntil: 'commit' });
  const before = await form('#page.loading');
  letCome();
  // The outlines drawn by the script must have the same background as those in the plain document,
  // or the picture would change as the script takes over.
  assert.equal(await form('.outlines[role=status]'), before);
  await page.goto(`${shop.mall.url}/dist/pubIndex.html?p=vipList`, { waitUntil: 'commit' });
  // Another screen must wait in another form. Without this, one outline used for every screen
  // would pass the comparison above.
  assert.notEqual(await form('#page.loading'), before);
});
