/*
 * Plays a member's dealings with his orders in the pages and checks both what he reads and what
 * the mall holds afterwards. Orders are put straight into the mall by buy and buyAndPay, then a
 * page is opened on them and worked like a shopper would. The tests share one mall and one member,
 * so each begins by hiding earlier orders, and what else a test changes stays unless it puts it
 * back. Mishaps are set through shop.mall.next for a request path before the action that sends the
 * request.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import { allianceOrdersOf } from '../mall/data/alliance-orders';
import { heldCoupons } from '../mall/data/coupons';
import {
  allOrders,
  friendsFirst,
  lineOf,
  markPaid,
  ordersOf,
  type PlacedOrder,
  placeOrder,
  receive,
  ship,
} from '../mall/data/orders';
import { actionLabels, actionsOf, stateLabel } from '../src/orders/states';
import type * as ShellModule from '../src/shell';
import {
  arriveAt,
  frontFrame,
  openSharedShop,
  pressBack,
  restsAtItsPlace,
  toLast,
  told,
  unlessLeft,
} from './browser';

/**
 * This exists only in the pages, as a global there. The declaration gives types to the callbacks
 * that evaluate runs in a page; calling it from the test itself would fail.
 */
declare const Shell: typeof ShellModule;

const shop = await openSharedShop();
const member = shop.member();
/** The member begins with no orders of his own. */
beforeEach(() => {
  // The orders are marked rather than removed, and the marking covers the orders of the whole
  // mall, not just the member's.
  for (const order of allOrders(shop.mall.mall)) order.isDeleted = true;
});

/** The member buys, at the price that 100 yuan of WeChat stand for. */
function buy(fields: Partial<PlacedOrder> = {}, { count = 1, product = 10402 } = {}): PlacedOrder {
  const { mall } = shop.mall;
  const found = mall.products.get(product);
  assert(found);
  // The line takes the first stock entry's attributes, or an empty text for a product without such
  // entries.
  const line = lineOf(found, found.productAttributeStock[0]?.product_attribute_names ?? '', count);
  // The given fields are spread last and so replace the defaults: buy({ advance_pay: 7 }) keeps
  // the total of 100 but changes the way of payment.
  return placeOrder(mall, member, {
    merchant_id: found.merchant_id,
    merchant_name: found.merchant_name,
    product_list: [line],
    total_amount: 100,
    total_integral: 0,
    advance_pay: 2,
    ...fields,
  });
}

function buyAndPay(fields: Partial<PlacedOrder> = {}): PlacedOrder {
  const order = buy(fields);
  // The way of payment is read from the finished order, so one that a caller passes in fields,
  // such as 7, is also the one it is paid with.
  markPaid(order, order.advance_pay, member);
  return order;
}

/** What the member sees of the tab in front. */
const shown = '.tab-pager > [aria-hidden="false"]';
const turnTo = (page: Page | Frame, tab: string) => page.click(`.tab-strip >> text=${tab}`);
/**
 * Waits until no toast is left, so that an old message neither covers a button nor passes for a
 * new one.
 */
const read = (page: Page | Frame) => page.waitForSelector('.toast', { state: 'detached' });
const answer = (page: Page | Frame, text = '确定') => page.click(`.answers >> text=${text}`);

test('an order is paid later, sent, followed and received', async (t) => {
  const order = buy({}, { count: 3 });
  // The member is shared with the other tests, so his balance and star are noted here and put back
  // even if this test fails.
  const { user_balance, star } = member;
  t.after(() => Object.assign(member, { user_balance, star }));
  const phone = await shop.visit('app', 'order.html?key=1', 'member');
  const list = await arriveAt(phone, 'order.html?key=1');
  // Since he has signed in here, he has risen to another level, and got some money.
  Object.assign(member, { star: star + 1, user_balance: 500 });
  await list.click('text=去付款');
  await list.waitForSelector('.amount >> text=￥100.00');
  // The 500 was set only after the page had been opened, so the sheet has to show the balance as
  // it stands when he pays.
  await list.waitForSelector('.way-list >> text=￥500.00');
  await list.click('.way-list >> text=余额支付');
  // Read after the balance has been chosen, because the total depends on the way of payment: 100
  // holds for WeChat, and the balance must cost less.
  const amount = Number((await list.textContent('.pay-order .amount'))?.replace('￥', ''));
  assert(amount < 100);
  await list.click('text=立即付款');
  for (const digit of '202718') await list.click(`.keypad >> text="${digit}"`);
  await phone.waitForFunction(() => window.phone.front()?.address.includes('paymentSuccess.html'));
  assert.equal(order.order_transaction_state, 2);
  // Both sides are sums of yuan with decimals, whose subtraction can leave a tiny remainder, so
  // the expected balance is rounded to whole cents.
  assert.equal(member.user_balance, Math.round((500 - amount) * 100) / 100);
  assert.equal(order.product_list[0]?.product_actual_money, amount, 'no more than that comes back');

  await phone.click('text=Ship order');
  await phone.waitForSelector(`text=${order.order_number} 已发货`);
  const success = await frontFrame(phone);
  // The page may be in front before its scripts have run, and the next call needs the global to be
  // there.
  await success.waitForFunction(() => 'Shell' in window);
  // Going elsewhere can destroy the page's context before evaluate has answered, and unlessLeft is
  // handed the error of that. The void keeps the call's result from being awaited or sent back.
  await success.evaluate(() => void Shell.goTo('order?key=3')).catch(unlessLeft);
  const sent = await arriveAt(phone, 'order.html?key=3');
  await sent.click('text=查看物流');
  const parcel = await arriveAt(phone, 'logisticsInfo.html');
  await parcel.waitForSelector(`text=快递单号：${order.logistics_number}`);
  await parcel.waitForSelector('.timeline li >> text=快件已揽收');

  await pressBack(phone);
  // The same frame is used as before the parcel was opened: the app keeps the list beneath, so
  // going back doesn't load another one.
  await sent.click('text=确认收货');
  await answer(sent);
  await told(sent, '确认收货成功');
  assert.equal(order.order_state, 4);
  await sent.waitForSelector(`${shown} >> text=您还没有相关订单`);
  await turnTo(sent, '待评价');
  // The inner quotes ask for the exact text. Without them 待评价 would match as well, as it contains
  // 评价.
  await sent.click(`${shown} >> text="评价"`);
  const review = await arriveAt(phone, 'goodComments.html');
  const kept = await review.evaluate(() => JSON.parse(localStorage.getItem('evaluateGood') ?? '{}'));
  assert.equal(kept.order_number, order.order_number);
});

test('a cancelled order gives back its coupon, its red packets and its goods', async () => {
  const { mall } = shop.mall;
  // Object.assign returns the member himself, not a copy, so later reads of own see what the mall
  // adds or takes.
  const own = Object.assign(member, { user_integral: 88 });
  const [coupon] = heldCoupons(mall, own);
  assert(coupon);
  const stock = () => mall.products.get(10402)?.product_stock;
  const before = stock();
  // The coupon is marked by hand as taken by the order; cancelling has to turn it back to 1.
  coupon.is_use = 2;
  const kept = buy();
  const order = buy({ coupon_user_id: coupon.id, total_integral: 20 }, { count: 2 });
  // The two orders take 1 and 2 pieces, hence 3 fewer in stock, and the second uses 20 of the 88
  // red packets, which leaves 68.
  assert.deepEqual([own.user_integral, stock()], [68, Number(before) - 3]);

  const page = await shop.visit('browser', 'order.html?key=1', 'member');
  const card = page.locator(`${shown} .order-card`, { hasText: order.order_number });
  await card.getByText('取消订单').click();
  // Only the next request is refused. The sheet must stay open after that, since the second press
  // below uses it again.
  shop.mall.next('phone/order/delete_order', { refuse: '系统繁忙' });
  await page.click('.sheet >> text="确定"');
  await told(page, '系统繁忙');
  assert.equal(order.order_state, 1);
  await page.click('.sheet >> text="确定"');
  await told(page, '取消订单成功');
  await card.waitFor({ state: 'detached' });

  // He chose no reason, so the first entry of the mall's list is expected.
  assert.equal(order.cancel_reason, mall.dictionary.get(2)?.[0]?.name);
  assert.deepEqual([order.order_state, kept.order_state, coupon.is_use], [5, 1, 1]);
  // Just the cancelled order gives back: 68 + 20 is 88 again, and 2 of the 3 pieces return, so the
  // piece of the kept order is still missing.
  assert.deepEqual([own.user_integral, stock()], [88, Number(before) - 1]);

  await turnTo(page, '全部');
  await page.click(`${shown} >> text=删除订单`);
  // Browsers turn back by themselves when goods arrive late.
  await page.locator('.tab-pager').evaluate((pager) => pager.scrollTo({ left: pager.clientWidth }));
  await answer(page, '取消');
  // He said no, so both orders must still be there before he is asked a second time.
  assert.equal(ordersOf(mall, own).length, 2);
  await page.click(`${shown} >> text=删除订单`);
  await answer(page);
  await told(page, '删除订单成功');
  assert.deepEqual(ordersOf(mall, own), [kept]);
});

test('whatever has become of an order is seen, and a late answer closes no other sheet', async () => {
  const [paid, cancelled, kept] = [buy(), buy(), buy()];
  const page = await shop.visit('browser', 'order.html?key=1', 'member');
  // A locator is looked up anew at each use, so the same card can be clicked now and awaited as
  // gone later. It counts as gone once it has left the tab in front.
  const card = ({ order_number }: PlacedOrder) =>
    page.locator(`${shown} .order-card`, { hasText: order_number });

  // It has been paid on another phone.
  await card(paid).getByText('取消订单').click();
  // This must happen between opening the sheet and confirming it, so that the page still takes the
  // order for unpaid.
  markPaid(paid, 1, member);
  await page.click('.sheet >> text="确定"');
  await told(page, '订单已付款');
  await card(paid).waitFor({ state: 'detached' });
  await page.waitForSelector('.sheet', { state: 'detached' });

  await card(cancelled).getByText('取消订单').click();
  // The answer takes a second, which leaves time to close this sheet and open the one of another
  // order.
  shop.mall.next('phone/order/delete_order', { delay: 1000 });
  await page.click('.sheet >> text="确定"');
  await page.click('.sheet [aria-label="关闭"]');
  await card(kept).getByText('取消订单').click();
  // Now the late answer has arrived. The clicks that follow work only if it left the sheet of the
  // kept order open.
  await card(cancelled).waitFor({ state: 'detached' });
  await page.click('.sheet >> text="地址或电话填错了"');
  await page.click('.sheet >> text="确定"');
  await card(kept).waitFor({ state: 'detached' });
  // The kept order carries the reason picked in its own sheet, which shows that the two
  // cancellations didn't get mixed up.
  assert.deepEqual([cancelled.order_state, kept.cancel_reason], [5, '地址或电话填错了']);
});

test('in the app, where web views are kept, every parcel has its own way', async () => {
  const orders = [buyAndPay(), buyAndPay()];
  for (const order of orders) ship(shop.mall.mall, order);
  const phone = await shop.visit('app', 'order.html?key=3', 'member');
  // The second round is the one that matters: a parcel page kept from the first would still show
  // the first number.
  for (const { order_number, logistics_number } of orders) {
    const list = await arriveAt(phone, 'order.html?key=3');
    await list.click(`.order-card:has-text("${order_number}") >> text=查看物流`);
    const parcel = await arriveAt(phone, 'logisticsInfo.html');
    await parcel.waitForSelector(`text=快递单号：${logistics_number}`);
    // Going back brings the list to the front again, which the next round waits for.
    await parcel.click('[aria-label="返回"]');
  }
});

test('every tab has its orders, each with the state and the buttons that it should have', async () => {
  const { mall } = shop.mall;
  const sent = buyAndPay();
  const completed = buyAndPay();
  const reviewed = buyAndPay({ order_evaluate_state: 1 });
  // An order has to be sent before it can be received, so the two that are completed pass through
  // this loop first.
  for (const order of [sent, completed, reviewed]) ship(mall, order);
  for (const order of [completed, reviewed]) receive(mall, order);
  const returned = Object.assign(buyAndPay(), { order_state: 3 });
  const paid = buyAndPay();
  const atStore = buyAndPay({ is_yourself: 1, distributionMode: 2 });
  const toDoor = buyAndPay({ is_yourself: 1, distributionMode: 3, advance_pay: 7 });
  const unpaid = buy();
  const closed = Object.assign(buy(), { order_state: 5 });
  // The newest order comes first, so these lists run against the order of buying above. The
  // closed, returned and reviewed ones belong to no tab but 全部.
  const tabs: Record<string, PlacedOrder[]> = {
    全部: [closed, unpaid, toDoor, atStore, paid, returned, reviewed, completed, sent],
    待付款: [unpaid],
    待发货: [toDoor, atStore, paid],
    待收货: [sent],
    待评价: [completed],
  };
  const page = await shop.visit('browser', 'order.html?key=0', 'member');
  for (const [tab, orders] of Object.entries(tabs)) {
    await turnTo(page, tab);
    // This line ends a list. Reading the cards before it appears could miss some that are still
    // loading.
    await page.waitForSelector(`${shown} >> text=已经显示全部订单了`);
    const cards = await page.$$eval(`${shown} .order-card`, (cards) =>
      cards.map((card) => {
        // This runs in the page and can use nothing from the test. Each card becomes one text of
        // its number, its state or code and its buttons, in the same order as the expected text
        // below.
        const texts = (selector: string) => [...card.querySelectorAll(selector)].map((e) => e.textContent);
        return [...texts('.sum button'), ...texts('header > b, .code'), ...texts('footer button')].join(' ');
      }),
    );
    // State and buttons are worked out by the client's own functions, so this checks that the page
    // shows what they say for the mall's orders, not their wording.
    const expected = orders.map((order) =>
      [
        `订单号：${order.order_number}`,
        stateLabel(order),
        ...actionsOf(order).map((action) => actionLabels[action]),
      ].join(' '),
    );
    assert.deepEqual(cards, expected, tab);
  }
  assert.equal(await page.locator('text=线下支付订单').count(), 2);
});

test('an opener that names a tab gets it, and who comes back finds his tab and row', async () => {
  // Enough orders that the thirteenth card, nth(12), lies well down the list and the place in it
  // has to be restored.
  for (let place = 0; place < 25; place += 1) buy();
  for (const setting of ['browser', 'app'] as const) {
    const page = await shop.visit(setting, 'order.html?key=0', 'member');
    const list = await arriveAt(page, 'order.html?key=0');
    await turnTo(list, '待付款');
    const cards = list.locator(`${shown} .order-card`);
    await toLast(cards);
    await cards.nth(12).evaluate((card) => card.scrollIntoView({ block: 'center' }));
    await restsAtItsPlace(list);
    const number = await cards.nth(12).locator('.sum button').textContent();
    await cards.nth(12).locator('.body').click();
    // The button reads 订单号： and then the number. The label is four characters long, so slice(4)
    // leaves the number.
    const detail = await arriveAt(page, `order_detail.html?order_number=${number?.slice(4)}`);
    await detail.waitForSelector('text=订单未付款');
    await pressBack(page);
    const back = await arriveAt(page, 'order.html?key=0');
    // Holds once the button with that number is inside the window. While the list is still loading
    // there is no button, top is -1, and the wait goes on.
    await back.waitForFunction(
      ([shown, number]) => {
        const button = [...document.querySelectorAll(`${shown} .sum button`)].find(
          ({ textContent }) => textContent === number,
        );
        const top = button?.getBoundingClientRect().top ?? -1;
        return top > 0 && top < window.innerHeight;
      },
      [shown, number] as const,
    );
    // He left this list on 待付款, but the address names key 3, which must win over the remembered
    // tab.
    await back.evaluate(() => void Shell.goTo('order?key=3')).catch(unlessLeft);
    const other = await arriveAt(page, 'order.html?key=3');
    await other.waitForSelector('.tab[aria-current] >> text=待收货');
    // The app goes back to whatever lies below, a browser to the member centre.
    await other.click('[aria-label="返回"]');
    await arriveAt(page, setting === 'app' ? 'order.html?key=0' : 'personal.html');
  }
});

test('an order that is placed while one looks through the others shows none of them twice', async () => {
  const orders = Array.from({ length: 15 }, () => buy());
  const page = await shop.visit('browser', 'order.html?key=0', 'member');
  await page.waitForSelector(`${shown} li`);
  // Where a list is fetched in parts counted from the newest, one more order at the front moves
  // the rest down by a place, and the last card of one part would come again as the first of the
  // next.
  buy();
  await toLast(page.locator(`${shown} .order-card`));
  await page.waitForSelector(`${shown} >> text=已经显示全部订单了`);
  // Exactly the 15 that were there when he began: none twice, and the new one not among them.
  assert.equal(await page.locator(`${shown} .order-card`).count(), orders.length);
});

test('goods are collected with a code, which can be saved', async () => {
  const { mall } = shop.mall;
  const agent_address = '浙江省杭州市西湖区文三路 20 号';
  const order = buyAndPay({ is_yourself: 1, distributionMode: 2, agent_name: '文三路店', agent_address });
  const page = await shop.visit('browser', `order_detail.html?order_number=${order.order_number}`, 'member');
  const detail = await page.innerText('.consignee');
  // The shop's address takes the place of the delivery address, whose label must not appear.
  assert.deepEqual([detail.includes(agent_address), detail.includes('收货地址')], [true, false]);
  await page.goto(`${shop.mall.url}/dist/order.html?key=2`);
  await page.click('[aria-label="到店自取说明"]');
  await page.click('[role="dialog"][aria-label="到店自取说明"] >> [aria-label="关闭"]');
  await page.click('text="到店自取"');
  const code = (await page.getAttribute('.code-card img', 'src')) ?? '';
  await page.waitForSelector(`.code-card >> text=${agent_address}`);
  // The file name of the picture is the link in base64url, so the test can read what the code says
  // without scanning it.
  const link = Buffer.from(/codes\/(.+)\.svg/.exec(code)?.[1] ?? '', 'base64url').toString();
  assert.match(link, /^http:\/\/agent\.localhost:\d+\/dist\/selfMade\.html\?user_id=1$/);
  // The wait for the download begins together with the click, because an event that comes before
  // somebody listens is missed.
  const [file] = await Promise.all([page.waitForEvent('download'), page.click('text=保存图片')]);
  assert.equal(file.suggestedFilename().replace('.png', ''), 'vexQrcode');

  // The list is asked for anew: it must have come before the order changes.
  const renewed = page.waitForResponse(/find_order\./);
  await page.click('[role="dialog"] >> [aria-label="关闭"]');
  // The response is announced with its headers; finished waits for its body too, so the mall has
  // answered with the old state before receive changes it.
  await (await renewed).finished();
  receive(mall, order);
  await page.click('text="到店自取"');
  await page.waitForSelector('text=您已经领取到商城订单产品');
  await page.click('[role="dialog"] >> [aria-label="关闭"]');
  await page.waitForSelector(`${shown} >> text=您还没有相关订单`);
});

test('what the mall does not tell can be asked for again, and what was there stays', async () => {
  buyAndPay();
  // Lets the requests to one path fail until the button for another try appears, then lifts the
  // failure and presses it. The mishap is set before act, which may already send the request, and
  // is lifted before the press, which would fail again otherwise.
  const failing = async (page: Page, path: string, act: () => Promise<unknown>) => {
    shop.mall.next(path, { drop: true, always: true });
    await act();
    const again = page.locator('text=/重新加载|点击重试/');
    await again.waitFor();
    shop.mall.next(path);
    await read(page);
    await again.click();
  };
  const page = await shop.newVisitor('browser', 'member');
  const open = (address: string) => page.goto(`${shop.mall.url}/dist/${address}`);
  await failing(page, 'phone/order/find_order', () => open('order.html?key=2'));
  await page.click('.order-card .body');
  await page.waitForSelector('text=订单配货中');

  const order = buyAndPay();
  ship(shop.mall.mall, order);
  await open(`order_detail.html?order_number=${order.order_number}`);
  await failing(page, 'phone/order/find_order_logistics', () => page.click('text=点击查看物流详情'));
  await page.waitForSelector('text=快件已揽收');
  await failing(page, 'phone/product/find_like_product', () => page.reload());
  await page.waitForSelector('.liked .goods-card');
  // The last request is the one that succeeded. It must carry the parcel's number and carrier, as
  // the mall needs both to find the way.
  const question = shop.asked('phone/order/find_order_logistics').at(-1);
  assert.deepEqual(
    [question?.params.text, question?.params.logistics_code],
    [order.logistics_number, order.logistics_code],
  );

  await open(`order_detail.html?order_number=${friendsFirst.order_number}`);
  await page.waitForSelector('.nothing >> text=订单不存在');
  await page.click('text=去首页逛逛');
  await page.waitForURL('**/index.html');
});

test("orders at the alliance's merchants are cancelled, used and refunded", async () => {
  const page = await shop.visit('browser', 'order1.html?key=1&alliance=1', 'member');
  // The orders are looked up at each call, so the states are those after the presses.
  const stateOf = (id: number) =>
    allianceOrdersOf(shop.mall.mall, member).find((order) => order.id === id)?.orderState;
  const press = async (name: string, done: string) => {
    await page.click(`${shown} >> text=${name}`);
    await answer(page);
    await told(page, done);
  };
  await press('取消订单', '取消订单成功！');
  await turnTo(page, '待使用');
  await page.click(`${shown} >> text=核销二维码`);
  const code = (await page.getAttribute('.code-card img', 'src')) ?? '';
  const link = Buffer.from(/codes\/(.+)\.svg/.exec(code)?.[1] ?? '', 'base64url').toString();
  assert.match(link, /p=selfMade&userAccount=13857126021&alliancesId=102&/);
  await page.click('[role="dialog"] >> [aria-label="关闭"]');
  await press('完成订单', '确认成功');
  await press('申请退款', '申请退款成功！');
  // One order for each press: the first is cancelled (5), the third completed (4) and the fourth
  // is being refunded (6).
  assert.deepEqual([1, 3, 4].map(stateOf), [5, 4, 6]);

  await page.goto(`${shop.mall.url}/dist/order1.html?key=6&alliance=1`);
  await page.click('.order-card .body');
  await page.waitForSelector('text=订单退款中');
});
