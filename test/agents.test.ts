/*
 * Plays the agents' trade from both ends: agents order, pay and confirm for one another, and a
 * store hands goods to buyers. Helpers put orders straight into the mall, the pages or signed-in
 * requests act on them, and the same order objects then show the new state. One shop serves the
 * whole file, so orders of earlier tests stay in the lists, and cards are found by order number.
 * Answers are held back, lost or refused through shop.mall.next, which has to be called before the
 * click that sends the request.
 */
import assert from 'node:assert/strict';
import { readFile } from 'node:fs/promises';
import { test } from 'node:test';
import { unzipSync } from 'fflate';
import type { Frame, Page } from 'playwright-core';
import { shelvesOf } from '../mall/data/agent-stock';
import { agentAccounts, agentsOf } from '../mall/data/agents';
import {
  agentsEdition,
  cents,
  lineOf,
  markPaid,
  ordersOf,
  type PlacedOrder,
  placeOrder,
  ship,
} from '../mall/data/orders';
import type { Member } from '../mall/mall';
import { signedIn } from '../mall/visit';
import { answer, arriveAt, openSharedShop, type Setting, sees, toLast, told } from './browser';

/** The app shows the agents' site, too. */
const shop = await openSharedShop({ edition: agentsEdition });
/**
 * The tests and the pages work on this same mall, so an order changed here is changed for a page
 * at its next request.
 */
const { mall } = shop.mall;

const password = 'lumvia2027';

/**
 * Returns the mall's own member object, so balances read from it are current. An account that is
 * missing fails the test at once.
 */
function agent(kind: keyof typeof agentAccounts): Member {
  const found = agentsOf(mall).find(({ member }) => member.user_account === agentAccounts[kind]);
  assert(found);
  return found.member;
}

/** The orders that an agent has placed as one, the latest first. */
const bought = (member: Member) =>
  ordersOf(mall, member).filter(({ pay_source_mall }) => pay_source_mall === agentsEdition);

/** An unpaid order like the agent's last one. */
function orderAgain(member: Member): PlacedOrder {
  // The agent must have bought something before, since the new order is modelled on it.
  const [last] = bought(member);
  assert(last);
  const { merchant_id, merchant_name, product_list, total_amount } = last;
  // The lines are copied one by one, so that a change to one order's goods doesn't reach the order
  // it was modelled on.
  const draft = {
    merchant_id,
    merchant_name,
    product_list: product_list.map((line) => ({ ...line })),
    total_amount,
  };
  return placeOrder(mall, member, {
    ...draft,
    total_integral: 0,
    advance_pay: 0,
    pay_source_mall: agentsEdition,
  });
}

/**
 * An order may stand in several tabs at once. Leaving out inert sections finds the card in the tab
 * that can be used.
 */
const card = (frame: Page | Frame, { order_number }: PlacedOrder) =>
  frame.locator('section:not([inert]) .order-card', { hasText: order_number });

async function typePassword(frame: Page | Frame): Promise<void> {
  // The quotes ask for the exact text of a key. No key is pressed after the last digit.
  for (const digit of '202718') await frame.click(`.password-sheet .keypad >> text="${digit}"`);
}

test('an agent orders, the one above him confirms his payment, and he receives the goods', async () => {
  const [buyer, above] = [agent('region'), agent('city')];
  const before = bought(buyer).length;
  const page = await shop.visit('agents', 'goodDetails.html?id=10206', 'region');
  // The checkout needs an address for the delivery, and this stores the buyer's first one as his
  // default.
  await page.evaluate((id) => localStorage.setItem('goodAddressId', id), String(buyer.addresses[0]?.id));
  await page.click('text=立即购买');
  await arriveAt(page, 'ensurePurchase.html');
  // The selector matches once the bar is no longer busy, so the click waits until the checkout can
  // be paid.
  await page.click('.pay-bar[aria-busy=false] >> text=立即付款');
  await page.click('#modal .answers >> text=确认');
  await arriveAt(page, 'agentOrder.html?key=1');
  const [order] = bought(buyer);
  assert(order);
  assert.equal(bought(buyer).length, before + 1);
  await card(page, order).getByText('取消订单').waitFor();

  // A second unpaid order, to be confirmed while the answer for the first is held back.
  const other = orderAgain(buyer);
  const upper = await shop.visit('agents', 'agentOrder.html?key=1&next=1', 'city');
  // The promise sets reply as soon as it is made, so calling reply later releases the answer that
  // waits for isDue.
  let reply = () => {};
  const isDue = new Promise<void>((resolve) => {
    reply = resolve;
  });
  shop.mall.next('phone/agent/order/affirm_agent_order', { after: isDue, lose: true });
  await card(upper, order).getByText('确认付款').click();
  // Makes sure that the first request is on its way. Otherwise the delay could fall on the second
  // order's request.
  await card(upper, order).locator('[aria-busy=true]').waitFor();
  // The next one doesn't have to wait for that answer.
  await card(upper, other).getByText('确认付款').click();
  await card(upper, other).waitFor({ state: 'detached' });
  // The other order is already gone from the list while this one is still unpaid, so neither waits
  // for the other.
  assert.equal(order.order_transaction_state, 1);
  reply();
  // The answer was lost after the delay, and still the page has to find out that the payment is
  // confirmed.
  await told(upper, '确认付款成功！');
  await card(upper, order).waitFor({ state: 'detached' });
  assert.equal(order.order_transaction_state, 2);

  ship(mall, order);
  // Copied before the receipt, because the agent above gets his share when the buyer confirms the
  // goods.
  const earned = above.agent_balance;
  await page.getByRole('button', { name: '待收货' }).click();
  await card(page, order).getByText('确认收货').click();
  await page.click('#dialog >> text=确定');
  await told(page, '确认收货成功');
  assert.equal(order.order_state, 4);
  assert(above.agent_balance > earned, 'those above him earn by it');
  // The shop's own list has nothing of it.
  const ask = await signedIn(shop.mall, buyer.user_account, password);
  // Asks as the same buyer but for the other source, so the order has to be missing although it is
  // his.
  const { data } = await ask<PlacedOrder[]>('phone/order/find_order', { x: 0, y: 100, pay_source_mall: 1 });
  assert(!data.some(({ order_number }) => order_number === order.order_number));
});

test('an agent pays two orders at once, in every way', async () => {
  // The code is what advance_pay must hold afterwards. 微信支付 stands here twice, with 2 on the
  // agents' site and 4 in the app.
  const cases: [Setting, way: string, code: number][] = [
    ['agents', '余额支付', 1],
    ['agents', '微信支付', 2],
    ['agents', '支付宝支付', 6],
    ['app', '微信支付', 4],
    ['agents', '好友代付', 5],
  ];
  const member = agent('province');
  for (const [setting, way, code] of cases) {
    const orders = [orderAgain(member), orderAgain(member)];
    // Ticked and unticked again below, this one shows that the sum and the payment follow the
    // ticks: it must stay at [1, 0].
    const other = orderAgain(member);
    const total = orders.reduce((sum, { total_amount }) => sum + total_amount, 0).toFixed(2);
    const page = await shop.visit(setting, 'agentOrder.html?key=1', 'province');
    const list = await arriveAt(page, 'agentOrder.html?key=1');
    for (const order of [...orders, other]) await card(list, order).getByRole('checkbox').click();
    await card(list, other).getByRole('checkbox').click();
    await list.click('text=合并付款');
    await list.click(`.way-list >> text=${way}`);
    assert.equal(await list.textContent('.pay-order .amount'), `￥${total}`);
    const balance = member.user_balance;
    await list.click('.pay-order >> text=立即付款');
    // Paying through a friend ends at a page with the sum to pass on. Nothing is paid yet, so the
    // checks below don't apply.
    if (code === 5) {
      const friend = await arriveAt(page, 'generationPay.html');
      assert.equal(await friend.textContent('.sum .price'), `￥${total}`);
      continue;
    }
    // The balance asks for the password, the other ways for an answer in a payment dialog.
    if (code === 1) await typePassword(list);
    else await answer(page, '确认支付');
    await sees(page, '恭喜您，支付成功！');
    const states = [...orders, other].map((order) => [order.order_transaction_state, order.advance_pay]);
    assert.deepEqual(
      states,
      [
        [2, code],
        [2, code],
        [1, 0],
      ],
      `${setting}: ${way}`,
    );
    if (code !== 1) continue;
    assert.equal((balance - member.user_balance).toFixed(2), total);
    // The numbers go out as one text joined by commas, in the order of ticking. The last request
    // is the one just made.
    const { out_trade_no } = shop.asked('phone/order/order_pay').pop()?.params ?? {};
    assert.equal(out_trade_no, orders.map(({ order_number }) => order_number).join(), 'as they were ticked');
  }
  assert.deepEqual(shop.mall.unanswered, []);

  // One of them is paid on another phone while he chooses how to pay.
  const [left, gone] = [orderAgain(member), orderAgain(member)];
  const page = await shop.visit('agents', 'agentOrder.html?key=1', 'province');
  for (const order of [left, gone]) await card(page, order).getByRole('checkbox').click();
  await page.click('text=合并付款');
  await page.click('.way-list >> text=余额支付');
  // Changes the mall behind the page's back, so the page still sends both orders.
  markPaid(gone, 1, member);
  await page.click('.pay-order >> text=立即付款');
  await typePassword(page);
  await told(page, '该订单已被支付！');
  await page.click('.password-sheet [aria-label=关闭]');
  // The refusal pays neither order. Once the password sheet is closed, the sum has shrunk to the
  // order that is left, and paying again works.
  await page.waitForSelector(`.pay-order .amount:has-text("${left.total_amount.toFixed(2)}")`);
  await page.click('.pay-order >> text=立即付款');
  await typePassword(page);
  await sees(page, '恭喜您，支付成功！');
});

test('ticks are for what can be paid, and go with another tab and with the list', async () => {
  const member = agent('city');
  const [order, other] = [orderAgain(member), orderAgain(member)];
  const page = await shop.visit('agents', 'agentOrder.html?key=0', 'city');
  const tick = (one: PlacedOrder) => card(page, one).getByRole('checkbox').click();
  // Waits for the number in the bar, as it may change a moment after the click.
  const chosen = (count: number) => page.locator('.merge-bar').getByText(`已选${count}笔`).waitFor();
  await tick(order);
  await tick(other);
  await chosen(2);
  // Both conditions are needed: a cancelled order can be unpaid, too, but has left state 1. Orders
  // from earlier tests are counted as well.
  const payable = bought(member).filter((one) => one.order_transaction_state === 1 && one.order_state === 1);
  assert.equal(await page.getByRole('checkbox').count(), payable.length);

  await page.getByRole('button', { name: '待付款' }).click();
  await card(page, other).waitFor();
  await chosen(0);
  await tick(other);
  await chosen(1);
  await page.getByRole('button', { name: '全部' }).click();
  await chosen(0);

  // Ticks an order other than the one about to be cancelled. The count still has to fall to 0,
  // because the list comes anew.
  await tick(other);
  await card(page, order).getByText('取消订单').click();
  await page.click('.cancel-order >> text=确定');
  await told(page, '取消订单成功');
  await card(page, order).getByText('交易关闭').waitFor();
  assert.equal(await card(page, order).getByRole('checkbox').count(), 0);
  await chosen(0);
  assert.equal(order.order_state, 5);
});

test('an agent sees, pays and confirms his own orders and those directly below him only', async () => {
  // The region agent is directly below the city agent, the store further down, so one order is
  // within reach and the other is not.
  const [order, far] = [orderAgain(agent('region')), orderAgain(agent('store'))];
  const ask = await signedIn(shop.mall, agentAccounts.city, password);
  const detail = ({ order_number }: PlacedOrder) =>
    ask<PlacedOrder>('phone/order/find_order_detail', { order_number });
  assert.equal((await detail(order)).data.order_number, order.order_number);
  assert.equal((await detail(far)).status, '1');
  const confirms = ({ id }: PlacedOrder) => ask('phone/agent/order/affirm_agent_order', { id });
  // This test places no order for the city agent himself; an unpaid one from before serves.
  const [own] = bought(agent('city')).filter((one) => one.order_transaction_state === 1);
  assert(own);
  // Promise.all keeps the order of its input, so the answers belong to far, own and order. His own
  // payment is refused as well, since that is for the agent above him.
  const answers = await Promise.all([far, own, order].map(confirms));
  assert.deepEqual(
    answers.map(({ status }) => status),
    ['1', '1', '0'],
  );
});

/**
 * A paid order that a member has from the first store, which brings it or lets him collect it. With its own goods the
 * store gives it out by itself.
 */
function collected(buyer: Member, isOwn = false, distributionMode = 2): PlacedOrder {
  const store = agentsOf(mall).find(({ member }) => member === agent('store'))?.store;
  assert(store);
  // Own goods are autarky ones with the store's merchant number. Otherwise it takes goods marked
  // is_self that aren't autarky.
  const goods = [...mall.products.values()].find(({ is_autarky, merchant_id, is_self }) =>
    isOwn ? is_autarky && merchant_id === Number(store.merchantIds) : is_self && !is_autarky,
  );
  assert(goods);
  const { merchant_id, merchant_name } = goods;
  // Takes the first variant of the goods, or an empty name when there is none.
  const line = lineOf(goods, goods.productAttributeStock[0]?.product_attribute_names ?? '');
  const order = placeOrder(mall, buyer, {
    ...{
      merchant_id,
      merchant_name,
      product_list: [line],
      total_amount: 36,
      total_integral: 0,
      advance_pay: 1,
    },
    ...{ is_yourself: 1, distributionMode, agent_id: store.id, agent_name: store.agentName },
  });
  // Placing the order doesn't pay it, and the store can hand over paid orders only after this
  // step.
  markPaid(order, 1, buyer);
  return order;
}

/** As the first and the last day of a range of orders. */
async function chooseToday(list: Page | Frame): Promise<void> {
  for (const name of ['开始时间', '结束时间']) {
    await list.getByRole('button', { name }).click();
    await list.click('.day-picker footer button');
  }
}

test('a buyer shows his code, and the store hands over what he takes with him', async () => {
  const buyer = shop.member();
  // Hides what the buyer already has and takes it from the store, so the three orders below are
  // the ones the code can lead to.
  for (const order of ordersOf(mall, buyer)) Object.assign(order, { isDeleted: true, agent_id: 0 });
  const orders = [collected(buyer), collected(buyer), collected(buyer, true)];
  const [first, second, third] = orders as [PlacedOrder, PlacedOrder, PlacedOrder];
  const page = await shop.visit('browser', 'order.html?key=2', 'member');
  await card(page, first).getByRole('button', { name: '到店自取', exact: true }).click();
  const code = await page.getAttribute('.code-card img', 'src');
  // The code's address holds the link in base64url between codes/ and .svg, which gives the store
  // the page a scan would open.
  const link = Buffer.from(/codes\/(.+)\.svg/.exec(code ?? '')?.[1] ?? '', 'base64url').toString();

  const store = await shop.newVisitor('agents', 'store');
  await store.goto(link);
  // Nothing is ticked yet, so this has to be refused without a change to any order.
  await store.click('text=确认发件');
  await told(store, '请选择你要发件的订单！');
  for (const { order_number } of [first, second]) await store.click(`text=${order_number}`);
  // The answer for two orders at once is lost, and the store must still learn that they were
  // handed over.
  shop.mall.next('phone/order/self_state_order', { lose: true });
  await store.click('text=确认发件');
  await told(store, '恭喜您，发件成功！');
  await arriveAt(store, 'personal.html');
  // The third order holds the store's own goods. It stays in state 1 here and is completed from
  // the store's own list below.
  assert.deepEqual(
    orders.map(({ order_state }) => order_state),
    [4, 4, 1],
  );

  await store.getByRole('button', { name: '自取订单' }).click();
  await arriveAt(store, 'agant_self_order.html');
  const waiting = store.locator('section:not([inert]) .self-order', { hasText: third.order_number });
  await waiting.getByText('确认完成').click();
  await told(store, '确认发货成功');
  await waiting.waitFor({ state: 'detached' });
  await store.getByRole('button', { name: '已完成' }).click();
  await waiting.getByText('完成时间').waitFor();
  // Ends on the buyer's side, where the orders from both ways have to stand among the completed
  // ones.
  await page.goto(`${shop.mall.url}/dist/order.html?key=4`);
  for (const order of orders) await card(page, order).waitFor();
});

test('a store reads why an order far down is not handed over, also while its list comes anew', async () => {
  // Fifteen orders make the list long enough for its end to matter. The first one made becomes
  // last, and the latest one made is first.
  const [last, ...others] = Array.from({ length: 15 }, () => collected(shop.member(), true));
  const first = others[others.length - 1];
  assert(first && last);
  // 86,400,000 milliseconds are one day. The earlier time moves the order to the end of the list
  // and, later on, out of today's range.
  last.order_time -= 86_400_000;
  const store = await shop.visit('agents', 'agant_self_order.html', 'store');
  const handOver = (order: PlacedOrder) =>
    store.locator('section:not([inert]) .self-order', { hasText: order.order_number }).getByText('确认完成');
  // Goes down to the end of the list, so that the old order has a card to click.
  await toLast(store.locator('section:not([inert]) .self-order'));
  await handOver(last).waitFor();
  let answer = () => {};
  const after = new Promise<void>((done) => {
    answer = done;
  });
  shop.mall.next('phone/agent/order/find_agent_yourself_order', { after });
  await handOver(first).click();
  await told(store, '确认发货成功');
  // The list is still waiting for its new contents when this refusal comes, and the message has to
  // be shown all the same.
  shop.mall.next('phone/order/self_state_order', { refuse: '订单正在退款' });
  await handOver(last).click();
  await told(store, '订单正在退款');
  answer();
  // Once the held answer arrives, the order handed over at the start disappears from the list.
  await handOver(first).waitFor({ state: 'detached' });

  // The same while the list is being narrowed to today, when the order is no longer in it.
  shop.mall.next('phone/agent/order/find_agent_yourself_order', { after: new Promise(() => {}) });
  // The search never gets its answer, because the promise given above never settles. The old cards
  // therefore stay, and the order from yesterday can still be clicked.
  await store.click('[aria-label="搜索订单"]');
  await chooseToday(store);
  await store.click('.order-range footer button');
  shop.mall.next('phone/order/self_state_order', { refuse: '订单已经关闭' });
  await handOver(last).click();
  await told(store, '订单已经关闭');
});

test('a store notes what it has brought, without the goods that were refunded', async () => {
  const buyer = shop.member();
  const order = collected(buyer, false, 3);
  const [kept] = order.product_list;
  assert(kept);
  // assert.fail never returns, so other can't be undefined from here on and the test stops if the
  // goods are missing.
  const other = [...mall.products.values()].find(({ id }) => id === 10205) ?? assert.fail();
  const honey = lineOf(other, other.productAttributeStock[0]?.product_attribute_names ?? '');
  Object.assign(kept, { product_actual_money: 36 });
  Object.assign(honey, { product_actual_money: 64 });
  // The refunded line comes first, so anything that simply takes the first line would show the
  // wrong goods.
  order.product_list.unshift(honey);
  // The lines are worth 36 and 64. Refunding the honey leaves 36 for the store to note.
  order.total_amount = 100;
  const ask = await signedIn(shop.mall);
  const request = { order_number: order.order_number, order_back_type: 2, user_reason: '不想要了' };
  const { product_id, product_number, product_attribute } = honey;
  await ask('phone/order/add_order_service', { ...request, product_id, product_number, product_attribute });
  // The refund has to be through before the store opens its list, as this is what removes the
  // honey from the order.
  assert.equal((await ask('back-office/answer-case', { step: 'agree' })).status, '0');

  // Counts the outputs noted for the honey and the kept goods, in that order, with 0 for goods
  // that aren't on the shelves. It is called again after the handover, because the numbers don't
  // update by themselves.
  const shelves = () => {
    const own = agentsOf(mall).find(({ member }) => member === agent('store')) ?? assert.fail();
    const of = shelvesOf(mall, own);
    return [honey, kept].map(
      (line) => of.find(({ product }) => product.id === line.product_id)?.outputs.length ?? 0,
    );
  };
  const [honeyBefore = 0, keptBefore = 0] = shelves();
  const { agent_balance } = agent('store');
  const store = await shop.visit('agents', 'agant_self_order.html', 'store');
  const card = store.locator('section:not([inert]) .self-order', { hasText: order.order_number });
  const text = await card.innerText();
  assert(text.includes('36.00元') && !text.includes('蜂蜜'));
  await card.getByText('确认完成').click();
  await sees(store, '确认发货成功');
  assert.equal(order.order_state, 4);
  // One output more for the goods that were brought and none for the honey, which was refunded.
  assert.deepEqual(shelves(), [honeyBefore, keptBefore + 1]);
  // The store's share is 8 percent of what is left: 36 * 0.08 = 2.88. Reckoned from the original
  // 100 it would be 8.
  assert.equal(agent('store').agent_balance, cents(agent_balance + 36 * 0.08));
});

test('a store takes its orders of some days with it as a file, which nobody else gets', async () => {
  const order = collected(shop.member());
  const stranger = collected(shop.member());
  // The same kind of order under another store's number, so its absence from the file is due to
  // agent_id alone.
  stranger.agent_id = 2;
  for (const setting of ['agents', 'app'] as const) {
    const page = await shop.visit(setting, 'agant_self_order.html', 'store');
    const list = await arriveAt(page, 'agant_self_order.html');
    await list.click('[aria-label=导出订单]');
    await list.click('.order-range >> text="否"');
    await chooseToday(list);
    // The wait starts together with the click, since a download that began earlier would be
    // missed.
    const [download] = await Promise.all([
      page.waitForEvent('download'),
      list.click('.order-range footer button'),
    ]);
    assert.match(download.suggestedFilename(), /^自取订单 \S+ 至 \S+\.xlsx$/);
    // An xlsx file is a zip archive of XML parts, so the first sheet can be searched as text once
    // it is unpacked.
    const sheet = unzipSync(await readFile(await download.path()))['xl/worksheets/sheet1.xml'];
    const text = new TextDecoder().decode(sheet);
    assert(text.includes(order.order_number) && text.includes('林小满'));
    assert(!text.includes(stranger.order_number), 'the order of another store');
  }
  const now = Date.now();
  // The last 24 hours, so a refusal below can't come from a range without orders.
  const range = { startTime: now - 86_400_000, endTime: now, isEnd: 0 };
  // The store asks for another store's orders, and an agent who is no store asks for those of
  // store 1. Each has a refusal of its own.
  const cases: [account: string, agentId: number, words: string][] = [
    [agentAccounts.store, 2, '只能查看本店的订单'],
    [agentAccounts.city, 1, '仅零售店可以使用'],
  ];
  for (const [account, agentId, words] of cases) {
    const ask = await signedIn(shop.mall, account, password);
    const { errMsg } = await ask('productshow/agent_yourself_order_excel', { agentId, ...range });
    assert.equal(errMsg, words);
  }
});
