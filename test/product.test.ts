/*
 * Takes shoppers through the product page in a browser and checks the outcome in the mall behind
 * it, whose records the tests can reach directly. A test sets up stock, limits or a sale, taps
 * through the page, then reads the cart or the list of requests that the mall was asked. That list
 * and the cart are emptied before each test, while changed products stay changed, so tests put
 * them back with `t.after`. Where a reply has to meet a certain moment, the mall is told ahead of
 * time to hold, refuse or lose it.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import { cartLines, cartOf } from '../mall/data/carts';
import type { Product } from '../mall/data/products';
import { frontFrame, openSharedShop, settings, submitLogin, told, until } from './browser';

/** Honey in two sizes, and chestnuts that come in one. */
const [honey, chestnuts] = [10205, 10206];

const shop = await openSharedShop();
const member = shop.member();
// Both lists are emptied in place, so the mall goes on with the same arrays. Favourites and
// followed shops are not reset here.
beforeEach(() => {
  shop.mall.asked.length = 0;
  cartOf(shop.mall.mall, member).length = 0;
});

const cart = () => cartLines(shop.mall.mall, member);

/**
 * Returns the mall's own record and changes it in place. A test has to take out the old values
 * before it calls this with a change, or `t.after` would put the new ones back.
 */
function product(id: number, change: Partial<Product> = {}): Product {
  const found = shop.mall.mall.products.get(id);
  assert(found);
  return Object.assign(found, change);
}

/**
 * Waits until the page has gone to the login by itself, with `redirect` in the address, and signs
 * in there. It does not wait for what comes next; callers do.
 */
async function logIn(page: Page): Promise<void> {
  await page.waitForURL(/login\.html\?redirect=/);
  await submitLogin(page);
}

/** A purchase button of the bar below the page, or of the panel with the specifications. */
const tap = (page: Page, label: string) => page.click(`.purposes >> text=${label}`);

test('a shopper chooses a specification and an amount, and finds them in the cart', async () => {
  const page = await shop.visit('browser', `goodDetails.html?id=${honey}`, 'member');
  await tap(page, '加入购物车');
  // No size is chosen yet, so the tap brings a reminder and the panel stays open for the choice.
  await tap(page, '确定');
  await told(page, '请选择 净含量');
  await page.click('.choice >> text=1kg');
  await page.click('[aria-label=增加]');
  await page.waitForSelector('output >> text=2');

  const tapTwice = async () => {
    const button = page.locator('.choice .purposes button');
    await button.click();
    await button.click();
  };
  // The taps begin first, because the mall needs their promise, but the answer is set up before a
  // tap can reach the browser. The first request then stays open until both taps are done, so the
  // second tap falls into it and must not send another.
  const taps = tapTwice();
  shop.mall.next('phone/user/add_shop_car', { after: taps });
  await taps;
  await told(page, '加入购物车成功');
  assert.equal(shop.asked('phone/user/add_shop_car').length, 1);
  assert.deepEqual(
    cart().map(({ product_id, product_number, single_money, attribute }) => [
      product_id,
      product_number,
      single_money,
      attribute,
    ]),
    [[honey, 2, '169.00', '["净含量:1kg"]']],
  );
});

test('what is bought at once goes to checkout, right to the cent', async () => {
  const page = await shop.visit('browser', `goodDetails.html?id=${honey}`, 'member');
  await page.click('text=选择 净含量');
  await page.click('.choice >> text=1kg');
  await page.click('.choice >> text=立即购买');
  await page.waitForURL('**/ensurePurchase.html');
  const { product_money, product_supply_money, product_cover_image } = product(honey);
  // The whole record is compared, so a missing or an extra field fails. `single_money` is the
  // price of the chosen size as text, 169.00, while `product_shop_money` stays at the 89 of the
  // product itself; the size adds 80.
  assert.deepEqual(await page.evaluate(() => JSON.parse(localStorage.getItem('temporaryOrder') ?? '')), [
    {
      merchant_id: 2,
      merchant_name: '秦岭山货铺',
      product_list: [
        {
          product_id: honey,
          product_name: '秦岭土蜂蜜 500g 当季新蜜 无添加 农家直发',
          product_integral: 10,
          product_cover_image,
          product_number: 1,
          attribute_ids: '1020504',
          attribute: '["净含量:1kg"]',
          single_money: '169.00',
          product_shop_money: 89,
          product_supply_money,
          product_money,
          discount_type: 1,
          is_autarky: 0,
          product_limit: 0,
          product_attribute_names: '净含量:1kg',
          freight_id: 1,
          is_designat: 0,
        },
      ],
    },
  ]);
});

test('a guest who buys signs in and goes on where he was', async () => {
  const page = await shop.visit('browser', `goodDetails.html?id=${honey}`);
  await tap(page, '立即购买');
  await page.click('fieldset >> text=500g');
  await tap(page, '确定');
  await logIn(page);
  await page.waitForURL('**/ensurePurchase.html');
  // The choice has to outlast the way through the login page, so the record must name the size
  // picked before it.
  const record = await page.evaluate(() => JSON.parse(localStorage.getItem('temporaryOrder') ?? ''));
  assert.equal(record[0].product_list[0].attribute, '["净含量:500g"]');
});

test('a purchase that a guest gave up is not made when he signs in for something else', async () => {
  const page = await shop.visit('browser', `goodDetails.html?id=${chestnuts}`);
  // Chestnuts come in one kind, so this tap leads to the login with no panel in between.
  await tap(page, '加入购物车');
  await page.waitForURL(/login\.html/);
  await page.goBack();
  await page.click('.buy-bar >> text="收藏"');
  await logIn(page);
  // Once the favourite is marked, the sign-in has done its work. A purchase remembered by mistake
  // would show in the cart.
  await page.waitForSelector('.buy-bar >> text=已收藏');
  assert.equal(cart().length, 0);
  // Favourites outlast a test, and a later one taps 收藏 on the same chestnuts and expects them
  // unmarked.
  member.favorites = member.favorites.filter(({ obj_id }) => obj_id !== chestnuts);
});

test('taps on "+" count at once, and a purchase waits until the mall has allowed the last', async (t) => {
  const { product_stock, productAttributeStock } = product(chestnuts);
  t.after(() => product(chestnuts, { product_stock, productAttributeStock }));
  // The stock stands in two places of the record, and both are set to six.
  const pieces = { product_attribute_names: '无属性库存', product_attribute_stock: 6 };
  product(chestnuts, { product_stock: 6, productAttributeStock: [pieces] });
  const page = await shop.visit('browser', `goodDetails.html?id=${chestnuts}`, 'member');
  const plus = page.locator('[aria-label=增加]');
  const amount = () => page.textContent('output');
  await page.click('text=已选：1 件');

  // Three taps bring the amount from 1 to 4 while the mall's answer is still held back. The
  // purchase is tapped on top of that open question.
  const tapOn = async () => {
    for (const _ of [1, 2, 3]) await plus.click();
    assert.equal(await amount(), '4');
    await page.click('.choice >> text=加入购物车');
  };
  const taps = tapOn();
  // The answer waits for the taps and then refuses. The amount has to fall back to 1, and the
  // purchase that waited for it must not be made.
  shop.mall.next('phone/product/find_product_limit', { after: taps, refuse: '您买得太多了' });
  await taps;
  await told(page, '您买得太多了');
  assert.equal(await amount(), '1');
  assert.equal(cart().length, 0);

  // Five taps from 1 reach the stock of 6, where the button has to be disabled.
  for (const _ of [1, 2, 3, 4, 5]) await plus.click();
  assert(await plus.isDisabled(), 'there are no more');
  await page.click('.choice >> text=加入购物车');
  await told(page, '加入购物车成功');
  assert.equal(cart()[0]?.product_number, 6);
});

test('nobody takes more than he may, his cart included', async (t) => {
  product(chestnuts, { product_limit: 2 });
  t.after(() => product(chestnuts, { product_limit: 0 }));
  const page = await shop.visit('browser', `goodDetails.html?id=${chestnuts}`, 'member');
  await page.click('text=已选：');
  await page.click('[aria-label=增加]');
  await page.waitForSelector('output >> text=2');
  await page.click('[aria-label=增加]');
  await page.click('#dialog:has-text("此产品最多限购2件!") >> text=确定');
  assert.equal(await page.textContent('output'), '2');

  await page.click('.choice >> text=加入购物车');
  await told(page, '加入购物车成功');
  // Two pieces lie in the cart already, so even one more would go past the limit of 2.
  await tap(page, '立即购买');
  await told(page, '此产品最多限购2件,请到购物车或待付款中购买!');
  assert.equal(cart()[0]?.product_number, 2);
});

test('goods for new members only are not sold to others', async (t) => {
  product(chestnuts, { buy_user: 2 });
  t.after(() => product(chestnuts, { buy_user: 1 }));
  const page = await shop.visit('browser', `goodDetails.html?id=${chestnuts}`, 'member');
  await tap(page, '立即购买');
  await page.waitForSelector('#dialog >> text=只有新用户才可以购买此商品！');
  // The page has turned him away without this request.
  assert.equal(shop.asked('phone/user/find_isxg').length, 0);
});

test('a flash sale opens and closes while one looks, with one look at the mall each time', async (t) => {
  const { type, qg_start_time, qg_end_time } = product(chestnuts);
  t.after(() => product(chestnuts, { type, qg_start_time, qg_end_time }));
  const minute = 60_000;
  const start = Date.now() + 10 * minute;
  product(chestnuts, { type: 2, qg_start_time: start, qg_end_time: start + 10 * minute });
  const page = await shop.visit('browser', `goodDetails.html?id=${chestnuts}`);
  // The page is loaded again under the clock that the test moves, since timers of the first load
  // run on the real one.
  await page.clock.install();
  await page.reload();
  await page.waitForSelector('.buy-bar >> text=即将开始');
  shop.mall.asked.length = 0;
  // Everybody asks when it begins, and the mall is busy.
  shop.mall.next('common/find_product_detail', { refuse: '系统繁忙' });
  // The wait is set up before the clock moves, or a quick answer could slip by.
  const refusal = page.waitForResponse(/find_product_detail/);
  await page.clock.fastForward(10 * minute);
  await (await refusal).finished();
  // The sale opens by the page's own clock although the mall has just refused. Within three more
  // seconds the page asks again, and the shopper hears nothing of the refusal.
  await page.waitForSelector('.buy-bar >> text=立即购买');
  const answer = page.waitForResponse(/find_product_detail/);
  await page.clock.fastForward(3000);
  await (await answer).finished();
  // A real pause, in which a message would have time to appear.
  await page.waitForTimeout(200);
  assert.equal(await page.locator('.toast').count(), 0);

  await page.clock.fastForward(10 * minute);
  await page.waitForSelector('.buy-bar >> text=活动已结束');
  // One more minute would expose a page that goes on asking. `until` waits for the third look, and
  // the equality then rules out a fourth: one refused, one repeated, one at the end of the sale.
  await page.clock.fastForward(minute);
  await until('the third look', () => shop.asked('common/find_product_detail').length >= 3);
  assert.equal(shop.asked('common/find_product_detail').length, 3);
});

test('a sheet takes the keyboard, and Escape closes it alone', async () => {
  for (const setting of ['browser', 'app'] as const) {
    const page = await shop.visit(setting, `goodDetails.html?id=${honey}`);
    const frame = await frontFrame(page);
    await frame.click('.buy-bar >> text=立即购买');
    // Keys go to the element with the focus, so the sheet must have it before Escape is pressed.
    await frame.waitForFunction(() => document.activeElement?.getAttribute('role') === 'dialog');
    await page.keyboard.press('Escape');
    await frame.waitForSelector('.sheet', { state: 'detached' });
    assert.match((await frontFrame(page)).url(), /goodDetails/);
  }
});

/** What the page calls the product, and on which place of the screen each line of that ends. Runs in the page. */
function nameInPlace() {
  let text: Node | null | undefined = document.querySelector('h1');
  // Goes down to the last text in the heading, which is the name; the label 自营 can stand before
  // it.
  while (text?.lastChild) text = text.lastChild;
  const lines = document.createRange();
  if (text) lines.selectNode(text);
  // A range gives one rectangle for each line of the text. If a line breaks elsewhere or the name
  // moves, the numbers differ. Rounding forgives parts of a pixel.
  const ends = [...lines.getClientRects()].map(({ right, bottom }) => [right, bottom].map(Math.round));
  return { name: document.querySelector('h1')?.textContent, ends };
}

test('a tapped product is there before the mall has answered, and stays where it is', async (t) => {
  const { product_name, is_self } = product(chestnuts);
  t.after(() => product(chestnuts, { product_name, is_self }));
  // The tags have to show as plain text. Repeated three times, the name is long enough to wrap, so
  // a change in width would move the line ends.
  const name = `<b>板栗</b> ${product_name.repeat(3)}`;
  product(chestnuts, { product_name: name, is_self: 1 });
  for (const setting of settings) {
    const page = await shop.visit(setting, 'sortProductListShow.html?id=1020&fid=102&index=0');
    let answer = () => {};
    // The executor runs at once, so from here on calling `answer` releases the held reply.
    const after = new Promise<void>((resolve) => {
      answer = resolve;
    });
    shop.mall.next('common/find_product_detail', { after });
    await (await frontFrame(page)).click(`.goods-card >> text=${name}`);
    // `until` tries again as long as it gets nothing. The front frame is looked up each time,
    // because in the app the tap can bring another one to the front.
    const frame = await until('the product', async () => {
      const front = await frontFrame(page);
      if (/goodDetails/.test(front.url()) && (await front.$('.goods-bar'))) return front;
    });
    // Measured while the reply is held, so what is seen here can't come from it.
    const early = await frame.evaluate(nameInPlace);
    assert.equal(early.name, `自营${name}`, setting);
    const picture = () => frame.evaluate(() => document.documentElement.style.getPropertyValue('--tapped'));
    assert.match(await picture(), /chestnut.*imageView2/, setting);
    answer();
    await frame.waitForSelector('.buy-bar');
    // The same name with the same line ends: the full record has moved nothing when it arrived.
    assert.deepEqual(await frame.evaluate(nameInPlace), early, setting);
    await until('the first slide', async () => !(await picture()));
  }
});

test('a page begins with nothing but the tap that has led to it', async (t) => {
  let answer = () => {};
  const after = new Promise<void>((resolve) => {
    answer = resolve;
  });
  // Releases the requests that are still held, even when the test fails. It must come after the
  // promise, which replaces the empty function.
  t.after(answer);
  const page = await shop.visit('browser', 'rule.html');
  // Stores a record as a tap would leave it, opens the product and tells whether the page began
  // with it. Both a product and an empty page end the wait, so a refused record can't hang the
  // test.
  const begins = async (record: unknown, id = honey) => {
    await page.evaluate((text) => localStorage.setItem('tappedProduct', text), JSON.stringify(record));
    await page.goto(new URL(`goodDetails.html?id=${id}`, page.url()).href);
    await page.waitForSelector('.goods-bar, .nothing');
    return (await page.locator('.tapped').count()) > 0;
  };
  const tapped = { id: honey, name: '蜂蜜', picture: '', isSelfRun: false, since: Date.now() + 1000 };
  shop.mall.next('common/find_product_detail', { after, always: true });
  const since = Date.now();
  assert(await begins({ ...tapped, since }));
  // The record has served the first load. No tap leads to a reload, so nothing of it may show
  // again.
  await page.reload();
  await page.waitForSelector('.goods-bar');
  assert.equal(await page.locator('.tapped').count(), 0, 'loaded again');
  // In turn: another product, a tap of ten seconds ago, one an hour ahead, a record that lacks
  // fields, a list and a bare text. The page must ignore them and still show its bar.
  const others = [
    { ...tapped, since, id: chestnuts },
    { ...tapped, since: since - 10_000 },
    { ...tapped, since: since + 3600_000 },
    { id: honey, name: '蜂蜜' },
    [tapped],
    'honey',
  ];
  for (const record of others) assert(!(await begins(record)), JSON.stringify(record));

  // Ends the standing hold, so that the mall can say that the next product doesn't exist.
  shop.mall.next('common/find_product_detail');
  const gone = 1;
  // The record is fresh and fits the address, so only the mall's answer can take the tapped
  // product away again.
  await begins({ ...tapped, since: Date.now(), id: gone }, gone);
  await page.waitForSelector('text=商品不存在或已下架');
  assert.equal(await page.locator('.tapped').count(), 0);
});

test('a product that is gone, and one that does not arrive, leave a way on', async () => {
  const page = await shop.visit('browser', 'goodDetails.html?id=1');
  await page.click('text=去首页逛逛');
  await page.waitForURL('**/index.html');

  shop.mall.next('common/find_product_detail', { drop: true, always: true });
  await page.goto(new URL(`goodDetails.html?id=${honey}`, page.url()).href);
  await page.waitForSelector('text=重新加载');
  let answer = () => {};
  const after = new Promise<void>((resolve) => {
    answer = resolve;
  });
  // Takes the place of the standing `drop` and holds the reply, so that the page can be looked at
  // while it waits.
  shop.mall.next('common/find_product_detail', { after });
  await page.click('text=重新加载');
  await page.waitForSelector('.outlines');
  assert.equal(await page.locator('[aria-label="返回"]').count(), 1, 'one way back while it waits again');
  answer();
  await page.waitForSelector('.merchant-box >> text=秦岭山货铺');
  // The failed load and the repeated one may ask for the shop only once between them.
  assert.equal(shop.asked('common/find_merchant').length, 1);
});

test('a product that is not sold in the chosen city says so', async () => {
  const melon = [...shop.mall.mall.products.values()].find(({ province_code }) => province_code);
  // Local storage belongs to a site, so some page of it has to be open before the city can be
  // stored.
  const page = await shop.visit('browser', 'rule.html');
  await page.evaluate(() =>
    Object.assign(localStorage, { provinceCode: '440000', cityCode: '440100', cityName: '广州市' }),
  );
  await page.goto(new URL(`goodDetails.html?id=${melon?.id}`, page.url()).href);
  await page.waitForSelector('text=此商品暂不在广州市销售');
});

test('a record with empty lists and with numbers as texts makes a whole page', async () => {
  const page = await shop.visit('browser', 'rule.html', 'member');
  // The route below looks this up at each reply, so a new function takes effect with the next
  // load. The first one turns lists into null.
  let change: (value: unknown) => unknown = (value) => (Array.isArray(value) ? null : value);
  await page.route('**/find_product_detail.shtml*', async (route) => {
    // This request is sent by the test and not by the browser. Outside a browser a name under
    // `localhost` need not resolve, hence the number.
    const response = await route.fetch({ url: route.request().url().replace('shop.localhost', '127.0.0.1') });
    const reply = await response.json();
    // The reviver sees each value, the inner ones first, so nested lists and numbers are changed
    // too.
    const data = JSON.parse(JSON.stringify(reply.data), (_, value) => change(value));
    await route.fulfill({ response, json: { ...reply, data } });
  });
  const address = new URL(`goodDetails.html?id=${honey}`, page.url()).href;
  await page.goto(address);
  await page.waitForSelector('text=已经显示全部产品了');
  assert.match((await page.getAttribute('#pictures img', 'src')) ?? '', /honey-pot/, 'the cover');

  // Now numbers arrive as texts. A page that adds them unconverted would join them: '89' + '80' is
  // '8980' and not 169.
  change = (value) => (typeof value === 'number' ? String(value) : value);
  await page.goto(address);
  await page.click('text=选择 净含量');
  await page.click('.choice >> text=1kg');
  await page.click('.choice >> text=加入购物车');
  await told(page, '加入购物车成功');
  assert.equal(cart()[0]?.attribute, '["净含量:1kg"]');
});

test('what a merchant writes lies over no other part of the page, on old iPhones either', async (t) => {
  // Hides the helper `product` in this test, which is why the old description is put back with
  // `Object.assign`.
  const product = shop.mall.mall.products.get(10205);
  assert(product);
  const { product_details } = product;
  t.after(() => Object.assign(product, { product_details }));
  const everywhere = 'position: fixed; top: 0; left: 0; z-index: 9999; width: 100vw; height: 100vh';
  product.product_details = `<p>honey</p><div style="${everywhere}">everywhere</div>`;
  const page = await shop.visit('browser', 'goodDetails.html?id=10205');
  // `contain` can hold fixed elements within their box. Switching it off shows the page as a
  // browser that doesn't know it would.
  await page.addStyleTag({ content: '* { contain: none !important }' });
  await page.waitForSelector('.markup >> text=everywhere');
  // The point lies near the upper edge, where the merchant's block would be on top if it got out.
  // The result must be `null`: an element is there, but outside the description.
  const onTop = () => document.elementFromPoint(innerWidth / 2, 20)?.closest('.markup');
  assert.equal(await page.evaluate(onTop), null);
});

test('a description asks for the pictures that somebody comes near, and its strips join', async (t) => {
  const { product_details } = product(honey);
  t.after(() => product(honey, { product_details }));
  const strips = Array.from({ length: 90 }, (_, place) => `<img src="http://strips.localhost/${place}">`);
  product(honey, { product_details: `<p>${strips.join('')}</p>` });
  const page = await shop.newVisitor('browser');
  const asked = new Set<string>();
  // Set up before the product is opened, so that the first picture is counted as well.
  await page.route('http://strips.localhost/*', (route) => {
    asked.add(route.request().url());
    const body = '<svg xmlns="http://www.w3.org/2000/svg" width="750" height="600"/>';
    return route.fulfill({ contentType: 'image/svg+xml', body });
  });
  await page.goto(`${shop.mall.url}/dist/goodDetails.html?id=${honey}`);
  // Pictures without `data-awaited` are no longer held back. The locator is evaluated anew at each
  // use, so it takes in those that follow.
  const here = page.locator('.markup img:not([data-awaited])');
  await here.first().waitFor({ state: 'attached' });
  // Fewer than half of the ninety strips may be asked for before somebody scrolls.
  assert(asked.size < 45, `${asked.size} pictures`);
  await here.first().scrollIntoViewIfNeeded();
  await here.nth(2).waitFor();
  const [first, second] = await Promise.all([0, 1].map((place) => here.nth(place).boundingBox()));
  assert(first && second && Math.abs(first.y + first.height - second.y) < 1);
});

test("in the app a tab brings its part of the page below the bar's two rows", async () => {
  const phone = await shop.visit('app', `goodDetails.html?id=${honey}`);
  const page = phone.frameLocator('iframe.front');
  await page.locator('.goods-end').waitFor();
  await page.locator('body').evaluate(() => window.scrollTo(0, 300));
  await page.locator('.tab >> text=详情').click();
  // The upper edge of the heading has to meet the lower edge of the bar, within a pixel: neither
  // hidden below it nor far beneath it.
  const [bar, heading] = await Promise.all(
    ['.goods-bar', '#details'].map((part) => page.locator(part).boundingBox()),
  );
  assert(bar && heading);
  assert(Math.abs(bar.y + bar.height - heading.y) <= 1);
});

test('an add to the cart whose answer is lost says where to look', async () => {
  const page = await shop.visit('browser', `goodDetails.html?id=${chestnuts}`, 'member');
  // The piece reaches the cart but the reply does not reach the page, which can therefore only
  // point to the cart. `always` covers the repeats that the browser sends by itself.
  shop.mall.next('phone/user/add_shop_car', { lose: true, always: true });
  await tap(page, '加入购物车');
  await told(page, '请到购物车查看');
  shop.mall.next('phone/user/add_shop_car');
  // The browser has sent it several times.
  assert.deepEqual(
    cart().map(({ product_number }) => product_number),
    [1],
  );
});

test('favourites and followed shops are kept by the mall', async () => {
  const page = await shop.visit('browser', `goodDetails.html?id=${chestnuts}`, 'member');
  const { merchant_id } = product(chestnuts);
  // Both look through `member` at each call, because a list can be replaced by a new one, as
  // happens further down.
  const isKept = () => member.favorites.some(({ obj_id }) => obj_id === chestnuts);
  const isFollowed = () => member.follows.some(({ obj_id }) => obj_id === merchant_id);
  await page.click('.buy-bar >> text="收藏"');
  await page.waitForSelector('.buy-bar >> text=已收藏');
  assert(isKept());
  await page.waitForSelector('.toast', { state: 'detached' });
  // Works from either state. If he follows the shop already, the tap ends that and a dialog asks
  // first.
  const [before, after] = isFollowed() ? ['已关注', '关注店铺'] : ['关注店铺', '已关注'];
  const was = isFollowed();
  await page.click(`.merchant-box >> text=${before}`);
  if (was) await page.click('#dialog >> text=确定');
  await page.waitForSelector(`.merchant-box >> text=${after}`);
  assert.equal(isFollowed(), !was);
  // On the shop's own page he changes his mind, and comes back to this one, which the app has kept.
  member.follows = was ? [{ id: 1, obj_id: merchant_id, create_time: 0 }] : [];
  // Stands for a return from the browser's cache, where the page is shown again without being
  // loaded. It has to ask the mall anew, as its label is out of date.
  await page.evaluate(() => dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })));
  await page.waitForSelector(`.merchant-box >> text=${before}`);
});

test('who comes back to a product finds the part that he has left', async () => {
  const page = await shop.visit('browser', `goodDetails.html?id=${honey}`);
  const next = page.locator('#recommended ~ .goods-grid .goods-card').nth(2);
  await next.scrollIntoViewIfNeeded();
  const place = await page.evaluate(() => scrollY);
  // Far enough down that a page which starts again at the top can't pass.
  assert(place > 1000);
  await next.click();
  await page.waitForURL((address) => !address.search.endsWith(`${honey}`));
  await page.goBack();
  await page.waitForFunction((place) => Math.abs(scrollY - place) < 3, place);
});

test('a mouse wheel over a sheet, or beside it, leaves the page behind where it is', async () => {
  const page = await shop.visit('browser', `goodDetails.html?id=${honey}`);
  await page.click('.buy-bar >> text=立即购买');
  await page.waitForSelector('.sheet.choice .chosen');
  // A height of 100 is beside the sheet, 700 is on it.
  for (const y of [100, 700]) {
    await page.mouse.move(180, y);
    // Not awaited yet, because the listener has to be in place before the wheel turns.
    const turned = page.evaluate(
      () =>
        new Promise((drawn) => {
          // Two frames later whatever moves has moved.
          const follow = () => requestAnimationFrame(() => requestAnimationFrame(drawn));
          addEventListener('wheel', follow, { once: true });
        }),
    );
    await page.mouse.wheel(0, 300);
    await turned;
    assert.equal(await page.evaluate(() => scrollY), 0);
  }
});
