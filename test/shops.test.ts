/*
 * Drives the shop pages in a real browser against a mall that runs beside the tests, and checks
 * both what the page shows and what the mall holds. One shop and one signed-in member serve all
 * the tests, so the hook before each test empties the cart, the follows and the list of requests.
 * A test steers single answers with shop.mall.next, which delays, refuses or loses them, and then
 * compares the stepper on a card with the rows of the cart. An answer marked always stays in force
 * until next is called with the path alone, so a test that sets one also has to take it back.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import { cartLines, cartOf } from '../mall/data/carts';
import { arriveAt, openSharedShop, submitLogin, told, until } from './browser';

/** A nearby shop with its owner: popcorn that comes in one size, coffee in several. */
const nearbyShop = 'offlineStore.html?mid=21&uid=4&key=1';

const shop = await openSharedShop();
const member = shop.member();
// The tests share one mall, so whatever a test counts or compares has to start from nothing. The
// list of requests is emptied in place, and the browser pages of earlier tests are not touched
// here.
beforeEach(() => {
  shop.mall.asked.length = 0;
  emptyCart();
  member.follows = [];
});

/**
 * Read afresh at each call, as the rows change while a page is at work.
 */
const cart = () => cartLines(shop.mall.mall, member);
/**
 * splice empties the very array that cartOf returns, so the mall sees the change without hearing a
 * request. Tests use it to play an order placed elsewhere.
 */
const emptyCart = () => cartOf(shop.mall.mall, member).splice(0);
/**
 * Makes one string of each row, such as '焦糖爆米花 桶装 [] 3', so that a whole cart compares as a short
 * list, in the order of the mall's rows.
 */
const inCart = () =>
  cart().map(({ product_name, attribute, product_number }) =>
    [product_name, attribute, product_number].join(' '),
  );

/**
 * Works only where the page goes to the login by itself with a way back in its address. The caller
 * then checks that the interrupted action was carried out.
 */
async function logIn(page: Page): Promise<void> {
  await page.waitForURL(/login\.html\?redirect=/);
  await submitLogin(page);
}

/** The card of a product on the panel in front, with its stepper. */
function card(page: Page, name: string) {
  // Panels that are not in front are inert. Without that condition the same product on another tab
  // could match too, and a Playwright locator refuses to click when it finds several elements.
  const own = page.locator('.tab-pager > section:not([inert]) .goods-card', { hasText: name });
  return {
    own,
    plus: own.locator('[aria-label=增加]'),
    minus: own.locator('[aria-label=减少]'),
    // The quotes ask for the exact text: a wait for 1 is not met by 12.
    shows: (number: number) => own.locator(`output >> text="${number}"`).waitFor(),
  };
}

/**
 * The cart is clicked twice. The sheet is expected only after the second click, which has to wait
 * until the bar is no longer narrow.
 */
async function openCart(page: Page): Promise<void> {
  await page.click('.cart-bar .cart');
  await page.waitForSelector('.cart-bar:not(.narrow)');
  await page.click('.cart-bar .cart');
  await page.waitForSelector('.shop-cart');
}

// One cart goes through every way of filling it. Popcorn gets one from its card, one from the
// product page and one in the sheet, which makes 3; the latte gets 2 in the panel of choices.
test('from the shop round the corner to its checkout, by card, panel, product page and sheet', async () => {
  const page = await shop.visit('browser', 'nearshops.html', 'member');
  await page.waitForSelector('text=没有找到您的位置');
  // Leave is granted only after the page has failed to find a position, so that the click on 重新定位
  // has something to mend.
  await page.context().grantPermissions(['geolocation']);
  await page.context().setGeolocation({ longitude: 120.13, latitude: 30.277 });
  await page.click('text=重新定位');
  await page.click('.shop-rows li >> nth=0');
  await page.waitForURL(/offlineStore\.html\?mid=21&uid=4/);
  await page.click('.tab >> text=日用百货');

  const popcorn = card(page, '焦糖爆米花');
  await popcorn.plus.click();
  await popcorn.shows(1);

  await card(page, '现磨拿铁').plus.click();
  await page.click('.choice >> text=大杯');
  await page.click('.choice [aria-label=增加]');
  await page.waitForSelector('.choice .price >> text=37');
  await page.click('.choice .purposes button');
  await card(page, '现磨拿铁').shows(2);

  // A toast from adding the latte could otherwise still be there and be taken for the 加入购物车成功 that
  // is awaited further down.
  await page.waitForSelector('.toast', { state: 'detached' });
  await popcorn.own.locator('.goods-name').click();
  await page.waitForURL(/goodDetails\.html\?id=\d+&mid=21/);
  await page.click('.purposes >> text=加入购物车');
  await told(page, '加入购物车成功');
  await page.click('.buy-bar >> text="购物车"');
  const line = page.locator('.shop-cart li', { hasText: '爆米花' });
  // One from the card and one from the product page. Waiting for the 2 before the next tap shows
  // that the two ways share a row instead of making two.
  await line.locator('output >> text="2"').waitFor();
  await line.locator('[aria-label=增加]').click();

  // As the mall's prices have it, and as the member will pay.
  await page.locator('.shop-cart .total', { hasText: '￥76.50会员价 ￥65.41' }).waitFor();
  await page.click('.shop-cart >> text=去结算');
  await page.waitForURL(/ensurePurchase\.html\?mid=21&cart=1/);
  // The step to the parent element ties the amount to its label, so the same sum elsewhere on the
  // page would not do.
  await page.waitForSelector('text=商品金额 >> xpath=.. >> text=￥65.41');
  // The order is handed to the checkout through localStorage, as a list of groups with a merchant
  // each. Everything here comes from shop 21, so there must be no second group.
  const [group, another] = await page.evaluate(() => JSON.parse(localStorage.temporaryOrder));
  assert(!another);
  assert.equal(group.merchant_id, 21);
  // Takes the field wanted off the row, because the strict deepEqual below would fail on a field
  // that the mall's row lacks. Index 1 is the popcorn on both sides: the latte stands first,
  // though it was added later.
  const { wanted, ...row } = { wanted: undefined, ...group.product_list[1] };
  assert.deepEqual(row, { ...cart()[1] });
  assert.deepEqual(inCart(), ['现磨拿铁 ["杯型:大杯","温度:热"] 2', '焦糖爆米花 桶装 [] 3']);
});

test('quick taps count at once, and the mall hears of one number after another', async () => {
  const page = await shop.visit('browser', nearbyShop, 'member');
  const popcorn = card(page, '焦糖爆米花');
  // The first tap waits 300 ms for the product's details, so the other two are meant to fall into
  // that gap. All three must count.
  shop.mall.next('common/find_product_detail', { delay: 300 });
  for (const _ of [1, 2, 3]) await popcorn.plus.click();
  await popcorn.shows(3);
  // The badge counts rows and not pieces: three of one product make 1.
  await page.waitForFunction(() => document.querySelector('.cart-bar .badge-count')?.textContent === '1');
  await assertInCart(['焦糖爆米花 桶装 [] 3']);

  // Requests made so far are subtracted below, so only those caused by the next taps count.
  const earlier = shop.asked('phone/user/update_shop_car').length;
  // From 3, four up and two down make 5. The number has to show while the answer to the first
  // change is still held back, and by then no second change may have been sent.
  const tapOn = async () => {
    for (const _ of [1, 2, 3, 4]) await popcorn.plus.click();
    for (const _ of [1, 2]) await popcorn.minus.click();
    await popcorn.shows(5);
    const sent = shop.asked('phone/user/update_shop_car').length - earlier;
    assert(sent <= 1, 'the second waits for the answer to the first');
  };
  // The taps must have begun before next is called, since their promise is what the answer waits
  // for. tapOn runs only to its first await, so the rule is set in the same turn, before a tap can
  // lead to a request.
  const taps = tapOn();
  shop.mall.next('phone/user/update_shop_car', { after: taps });
  await taps;
  await assertInCart(['焦糖爆米花 桶装 [] 5']);

  // The card runs ahead to 7 while the mall has not answered. After the refusal it has to fall
  // back to 5, the last number that the mall accepted.
  const addTwo = async () => {
    for (const _ of [1, 2]) await popcorn.plus.click();
    await popcorn.shows(7);
  };
  const more = addTwo();
  shop.mall.next('phone/user/find_isxg', { after: more, refuse: '只剩5件了', always: true });
  await more;
  await told(page, '只剩5件了');
  await popcorn.shows(5);
  shop.mall.next('phone/user/find_isxg');

  // Five taps bring the number from 5 to 0, which deletes the row. The next tap comes while that
  // deletion is still under way and must end as a row with 1, not be swallowed by the late answer.
  shop.mall.next('phone/user/delete_shop_car', { delay: 800 });
  for (const _ of [1, 2, 3, 4, 5]) await popcorn.minus.click();
  await until('the mall is asked to delete it', () => shop.asked('phone/user/delete_shop_car').length);
  await popcorn.plus.click();
  await popcorn.shows(1);
  await assertInCart(['焦糖爆米花 桶装 [] 1']);
});

async function assertInCart(rows: string[]): Promise<void> {
  // A wait that runs out is ignored on purpose: the assertion after it then fails with the
  // difference between the rows, which says more than a timeout.
  await until(`${rows} in the cart`, () => String(inCart()) === String(rows)).catch(() => undefined);
  assert.deepEqual(inCart(), rows);
}

test('who opens a product right after his last taps finds them in the cart', async () => {
  const page = await shop.visit('browser', nearbyShop, 'member');
  const popcorn = card(page, '焦糖爆米花');
  await popcorn.plus.click();
  await assertInCart(['焦糖爆米花 桶装 [] 1']);
  // Lets the requests of the first tap finish, so that the delay set next falls on the three taps
  // that follow.
  await page.waitForLoadState('networkidle');
  // The check takes a second, so the member leaves for the product page before his taps are
  // settled. 1 and 3 still have to make 4 in the mall, and on the card when he comes back.
  shop.mall.next('phone/user/find_isxg', { delay: 1000 });
  for (const _ of [1, 2, 3]) await popcorn.plus.click();
  await popcorn.own.locator('.goods-name').click();
  await page.waitForURL(/goodDetails/);
  await assertInCart(['焦糖爆米花 桶装 [] 4']);
  await page.goBack();
  await popcorn.shows(4);
});

test('a change whose answer is lost shows what the mall has', async () => {
  const page = await shop.visit('browser', nearbyShop, 'member');
  const popcorn = card(page, '焦糖爆米花');
  // Has to hold for every attempt, or a repeated request would get its answer and no error would
  // be told.
  shop.mall.next('phone/user/add_shop_car', { lose: true, always: true });
  await popcorn.plus.click();
  await told(page, '网络异常');
  shop.mall.next('phone/user/add_shop_car');
  // The browser may have sent it a second time by itself.
  const held = cart()[0]?.product_number ?? 0;
  await popcorn.shows(held);
  // This time the change itself does not reach the cart, so the card has to go back from held + 1
  // to held.
  shop.mall.next('phone/user/update_shop_car', { drop: true, always: true });
  await popcorn.plus.click();
  await told(page, '网络异常');
  shop.mall.next('phone/user/update_shop_car');
  await popcorn.shows(held);
  await assertInCart([`焦糖爆米花 桶装 [] ${held}`]);
});

test('what the member has ordered on another page leaves the cart, and can be had again', async () => {
  const page = await shop.visit('browser', nearbyShop, 'member');
  const popcorn = card(page, '焦糖爆米花');
  await popcorn.plus.click();
  await assertInCart(['焦糖爆米花 桶装 [] 1']);
  await page.waitForLoadState('networkidle');
  // The page still believes in its row with 1. The next tap therefore asks to change a row that is
  // gone; after the message the badge must vanish, and a further tap starts again at 1.
  emptyCart();
  await popcorn.plus.click();
  await told(page, '购物车商品不存在');
  await page.waitForSelector('.cart-bar .badge-count', { state: 'detached' });
  await popcorn.plus.click();
  await assertInCart(['焦糖爆米花 桶装 [] 1']);
  // The last addition must be settled before the cart is emptied, and the old toast gone before
  // the next message is awaited.
  await page.waitForLoadState('networkidle');
  await page.waitForSelector('.toast', { state: 'detached' });
  emptyCart();
  await page.click('.cart-bar .cart');
  await page.click('.cart-bar >> text=去结算');
  await told(page, '您的购物车空空如也，请先添加商品！');
});

test('checkout waits for the last change, and stays when the mall refuses it', async () => {
  const page = await shop.visit('browser', nearbyShop, 'member');
  await card(page, '焦糖爆米花').plus.click();
  await card(page, '焦糖爆米花').shows(1);
  await assertInCart(['焦糖爆米花 桶装 [] 1']);
  await openCart(page);
  // Checkout is tapped while the check of the added piece is still unanswered, because the answer
  // waits for both taps. The page must hold the member back until then, and keep him once it is a
  // refusal.
  const addAndCheckOut = async () => {
    await page.click('.shop-cart [aria-label=增加]');
    await page.click('.shop-cart >> text=去结算');
  };
  const taps = addAndCheckOut();
  shop.mall.next('phone/user/find_isxg', { after: taps, refuse: '已售空' });
  await taps;
  await told(page, '已售空');
  assert.match(page.url(), /offlineStore/);

  // The refused piece was taken back, so the number is 1 again and a single tap down empties the
  // cart and closes the sheet.
  await page.click('.shop-cart [aria-label=减少]');
  await page.waitForSelector('text=购物车空空如也~');
  await page.waitForSelector('.shop-cart', { state: 'detached' });
  await page.click('.cart-bar >> text=去结算');
  await told(page, '您的购物车空空如也，请先添加商品！');
  await assertInCart([]);
});

test('limits and several specifications of a product are told on its card', async () => {
  const page = await shop.visit('browser', nearbyShop, 'member');
  const dumplings = card(page, '小馄饨');
  // Two is the limit. Each number is awaited, so the third tap is surely the one that goes beyond
  // it.
  for (const number of [1, 2]) {
    await dumplings.plus.click();
    await dumplings.shows(number);
  }
  await dumplings.plus.click();
  await page.click('#dialog:has-text("此产品最多限购2件!") >> text=确定');
  await dumplings.shows(2);

  const coffee = card(page, '现磨拿铁');
  // Hot is already chosen when the panel opens, so only the cold one needs a click. Each choice
  // becomes a row of its own, and the card shows their sum, 2. A tap on minus could mean either
  // row, so the card refuses it.
  for (const choice of ['热', '冰']) {
    await coffee.plus.click();
    if (choice === '冰') await page.click('.choice >> text=冰');
    await page.click('.choice .purposes button');
    await told(page, '加入购物车成功');
  }
  await coffee.shows(2);
  await coffee.minus.click();
  await told(page, '多种规格只能去购物车删除哦');
  await coffee.shows(2);
});

// Each sign-in must carry out the interrupted tap exactly once: the numbers 1 and then 2 would
// differ if it were lost or repeated.
test('a guest signs in for what he taps and finds it done once', async () => {
  const page = await shop.visit('browser', nearbyShop);
  await card(page, '焦糖爆米花').plus.click();
  await logIn(page);
  await card(page, '焦糖爆米花').shows(1);
  await assertInCart(['焦糖爆米花 桶装 [] 1']);

  // One whose session has ended is a guest, too.
  shop.mall.mall.sessions.clear();
  await card(page, '焦糖爆米花').plus.click();
  await logIn(page);
  await card(page, '焦糖爆米花').shows(2);
  await assertInCart(['焦糖爆米花 桶装 [] 2']);

  // So is one whose session ends while his taps wait for each other.
  emptyCart();
  const last = await shop.visit('browser', nearbyShop, 'member');
  // The page's own requests must be over, or one of them could use up the answer to find_shop_car
  // that is held back below.
  await last.waitForLoadState('networkidle');
  // The first tap reaches the mall, but the reading of the cart after it is held until the second
  // tap is made. The session ends in between, so the waiting tap is the one that meets the login.
  const tapOn = async () => {
    await card(last, '焦糖爆米花').plus.click();
    await assertInCart(['焦糖爆米花 桶装 [] 1']);
    shop.mall.mall.sessions.clear();
    await card(last, '焦糖爆米花').plus.click();
  };
  const taps = tapOn();
  shop.mall.next('phone/user/find_shop_car', { after: taps });
  await taps;
  await logIn(last);
  await card(last, '焦糖爆米花').shows(2);

  // The cart still holds the two from above, so the guest has something to check out once he is
  // known.
  const other = await shop.visit('browser', nearbyShop);
  await other.click('.cart-bar .cart');
  await other.click('.cart-bar >> text=去结算');
  await logIn(other);
  await other.waitForURL(/ensurePurchase\.html\?mid=21&cart=1/);
});

test('a shop shows its own goods, and what did not come can be asked for again', async () => {
  // Must last, or an attempt that the page repeats by itself would fill the panel and the button
  // to load again would not appear.
  shop.mall.next('productshow/find_product_show', { drop: true, always: true });
  const page = await shop.visit('browser', nearbyShop, 'member');
  await page.waitForSelector('.tab-pager > section:not([inert]) .nothing');
  shop.mall.next('productshow/find_product_show');
  await page.click('.tab-pager > section:not([inert]) >> text=重新加载');
  await card(page, '焦糖爆米花').own.waitFor();
  await page.click('.tab >> text=商城推荐');
  await page.click('.side-menu >> text=百货 • 区');
  // count does not wait, so the stepper of the popcorn is awaited first. Otherwise the zero below
  // could merely mean that nothing has loaded yet.
  await card(page, '焦糖爆米花').plus.waitFor();
  assert.equal(await card(page, '焦糖爆米花').own.count(), 1, "none of the owner's other shops");
  assert.equal(await card(page, '冰糖心苹果').plus.count(), 0);
});

test('a tap on the last category brings it to the top and marks it', async () => {
  const page = await shop.visit('browser', 'offlineStore.html?mid=21&uid=4', 'member');
  const last = page.locator('.tab-pager > section:not([inert]) .side-menu button').last();
  await last.click();
  // The function runs in the browser and sees nothing of this scope, so the name goes in as an
  // argument. One pixel of difference is allowed, as scrollTop may be a fraction while offsetTop
  // is a whole number.
  await page.waitForFunction(
    (name) => {
      const pane = document.querySelector('.sections');
      const section = [...(pane?.children ?? [])].find(({ firstChild }) => firstChild?.textContent === name);
      return pane && section && Math.abs(pane.scrollTop - (section as HTMLElement).offsetTop) <= 1;
    },
    await last.textContent(),
  );
  assert.equal(await last.getAttribute('aria-current'), 'true');
});

test('a guest follows a merchant by signing in', async () => {
  const page = await shop.visit('browser', 'store.html?id=4');
  await page.click('text=关 注');
  await logIn(page);
  await page.waitForSelector('.follow >> text=已关注');
  assert.deepEqual(
    member.follows.map(({ obj_id }) => obj_id),
    [4],
  );
  await told(page, '关注成功');
  await page.click('.follow');
  await page.click('#dialog >> text="确定"');
  await told(page, '取消关注成功');
  assert.equal(member.follows.length, 0);

  await page.click('.follow');
  await page.waitForSelector('.follow >> text=已关注');
  // He takes it back on another page.
  member.follows = [];
  await told(page, '关注成功');
  await page.click('.follow');
  await page.click('#dialog >> text="确定"');
  await told(page, '取消关注成功');
  await page.waitForSelector('text=关 注');
});

test('a nearby shop opens with its goods, wherever a way leads to it as to any other', async () => {
  for (const setting of ['browser', 'app'] as const) {
    const page = await shop.visit(setting, 'store.html?id=21', 'member');
    // The shop may be shown elsewhere than in the page first opened, so the goods are looked for
    // in what arriveAt returns.
    const shown = await arriveAt(page, 'offlineStore.html?mid=21&uid=4');
    await shown.waitForSelector('.goods-card');
  }
});

test("a merchant's tabs share one order, and a tab in an earlier one is loaded anew", async () => {
  const page = await shop.visit('browser', 'store.html?id=2');
  const begins = (name: string) =>
    page.waitForSelector(`.tab-pager > section:not([inert]) .goods-card:first-child >> text=${name}`);
  // Puts the tab, the order and the direction of each request into one string: '13desc' is is_new
  // 1, sort 3, descending, and '1' is sort 1 with neither of the others.
  const sortOf = () =>
    shop
      .asked('productshow/find_product_show')
      .map(({ params }) => `${params.is_new ?? ''}${params.sort}${params.desc ?? ''}`);
  await begins('奶油草莓');
  await page.click('.tab >> text=新品上架');
  await begins('奶油草莓');
  // The first tap on the price sorts upwards and the second downwards. The tab of all goods was
  // loaded in the earlier order, so returning to it adds the request '3desc'.
  await page.click('.order-bar >> text=价格');
  await page.click('.order-bar >> text=价格');
  await begins('秦岭土蜂蜜');
  await page.click('.tab >> text=全部商品');
  await begins('草饲羊排');
  // Quick taps may overtake each other on their way.
  assert.deepEqual(sortOf().sort(), ['1', '11', '13asc', '13desc', '3desc']);
});

test('who turns back at once stays on the tab that he has turned back to', async () => {
  const page = await shop.visit('browser', 'store.html?id=2');
  await page.waitForSelector('.goods-card');
  await page.evaluate(() => {
    // Both clicks happen in one go inside the browser, so the move to the second tab cannot finish
    // before the first is chosen again.
    for (const place of [1, 0]) document.querySelectorAll<HTMLElement>('.tab-strip .tab')[place]?.click();
  });
  // No event tells that nothing more will move, so the test gives a late scroll time to show
  // itself.
  await page.waitForTimeout(600);
  assert.equal(await page.locator('.tab-pager').evaluate(({ scrollLeft }) => scrollLeft), 0);
  assert.equal(await page.textContent('.tab[aria-current]'), '全部商品');
});

test('goods by department: the chips of its parts, also laid out', async () => {
  const page = await shop.visit('browser', 'sort1.html', 'member');
  await page.click('.side-menu >> text=箱包服饰');
  await page.click('[aria-label=全部分类]');
  await page.click('.laid-out >> text=鞋靴');
  await page.waitForSelector('.laid-out', { state: 'detached' });
  await page.waitForSelector('.chips [aria-pressed=true] >> text=鞋靴');
  await page.click('.goods-card:has-text("跑鞋") >> text=￥201.45');
  await page.waitForURL(/goodDetails/);
  // The product page must give the same price as the card that led to it. After turning back, the
  // chosen chip and its goods have to be there again.
  await page.waitForSelector('.headline >> text=￥201.45');
  await page.goBack();
  await page.waitForSelector('.chips [aria-pressed=true] >> text=鞋靴');
  await page.waitForSelector('.goods-card >> text=跑鞋');
});
