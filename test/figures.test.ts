/*
 * Checks the figures that agents and members see against the ledgers, orders and stock of the mall
 * behind them. Most tests read a page, change something in the mall or through the page, and
 * compare the difference, because the mall already holds data and all tests share it. Province,
 * city, region and store each sign in with an account of their own, found through accountOf. Later
 * tests turn the page's clock past midnight and lose or refuse answers while stock is added, so
 * that nothing counts twice or stays on the old day.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Locator, Page } from 'playwright-core';
import { shelvesOf } from '../mall/data/agent-stock';
import { agentAccounts, agentsOf } from '../mall/data/agents';
import { earningsIn } from '../mall/data/earnings';
import { ledgerOf } from '../mall/data/ledger';
import { fansOf } from '../mall/data/members';
import { allOrders, lineOf, markPaid, type PlacedOrder, placeOrder, receive } from '../mall/data/orders';
import type { Member } from '../mall/mall';
import { signedIn } from '../mall/visit';
import { arriveAt, openSharedShop, toLast, told, until } from './browser';

const shop = await openSharedShop({ edition: 11 });
const { mall } = shop.mall;

type Kind = keyof typeof agentAccounts;
/**
 * Runs from the top down: each kind stands above the next one.
 */
const kinds: Kind[] = ['province', 'city', 'region', 'store'];

/**
 * Gives the member object of the mall itself and not what a page shows, so its balance and ledger
 * serve as the measure.
 */
function accountOf(kind: Kind): Member {
  const found = [...mall.members.values()].find(({ user_account }) => user_account === agentAccounts[kind]);
  assert(found);
  return found;
}

/** An order for 100 that a member collects at the first store; today it brings something to everybody above. */
function collected(): PlacedOrder {
  const store = agentsOf(mall).find(({ id, grade }) => grade === 'store' && id === 1)?.store;
  // Takes goods that can be collected and are not is_autarky; if the mall had none, the assertion
  // below would stop the test.
  const goods = [...mall.products.values()].find(({ is_self, is_autarky }) => is_self && !is_autarky);
  assert(store && goods);
  const line = lineOf(goods, goods.productAttributeStock[0]?.product_attribute_names ?? '');
  const { merchant_id, merchant_name } = goods;
  const order = placeOrder(mall, shop.member(), {
    ...{ merchant_id, merchant_name, product_list: [line], total_amount: 100, total_integral: 0 },
    ...{ advance_pay: 1, is_yourself: 1, distributionMode: 2, agent_id: store.id },
  });
  // Only pays. The figures grow once the caller passes the order to receive as well, which leaves
  // room to read them before.
  markPaid(order, 1, shop.member());
  return order;
}

/** The six figures of a box, once they are there. */
const figures = (page: Page, box = '.totals') =>
  until('figures', async () => {
    const texts = await page.locator(`${box} .statist b`).allInnerTexts();
    // A "--" means that a figure is still on its way, and null makes until look again. Number also
    // reads the plus sign that earnings carry: "+8.00" becomes 8.
    return texts.length === 6 && !texts.includes('--') ? texts.map(Number) : null;
  });

test('everybody above a store earns by what it hands over, and sees so on all pages', async () => {
  // What each earns by an order for 100, so per cent and yuan are the same number here.
  const shares = { province: 1, city: 2, region: 3, store: 8 };
  // The page agentCount shows what the next one down earns: the province sees the city's 2, the
  // city the region's 3. Nobody stands below a store, so it sees 0.
  const below = { province: 2, city: 3, region: 8, store: 0 };
  const before = new Map<string, number[]>();
  const visitors = new Map<Kind, Page>();
  for (const kind of kinds) visitors.set(kind, await shop.newVisitor('agents', kind));
  const look = async (kind: Kind, address: string) => {
    const page = visitors.get(kind);
    assert(page);
    await page.goto(`http://agent.localhost:${shop.mall.port}/dist/${address}`);
    return figures(page);
  };
  const pages = (kind: Kind): [address: string, share: number][] => [
    [`agentCount.html?agentType=${kind === 'store' ? 'agent' : kind}`, below[kind]],
    ['agentCountDetail.html', shares[kind]],
  ];
  // All figures are read before the order exists; one that was read later would hide the growth.
  for (const kind of kinds)
    for (const [address] of pages(kind)) before.set(kind + address, await look(kind, address));
  const order = collected();
  receive(mall, order);
  for (const kind of kinds) {
    for (const [address, share] of pages(kind)) {
      const now = await look(kind, address);
      // Compares differences as text with two decimals, which removes the tiny errors of
      // subtracting fractions.
      const grown = now.map((figure, place) =>
        (figure - (before.get(kind + address)?.[place] ?? 0)).toFixed(2),
      );
      // Three pairs of orders and earnings grow alike, since today lies within all their periods.
      // For the store's own page this gives 1.00 and 8.00 three times; with a share of 0 nothing
      // moves, not even the number of orders.
      const [orders, earned] = [share ? '1.00' : '0.00', share.toFixed(2)];
      assert.deepEqual(grown, [orders, earned, orders, earned, orders, earned], `${kind}: ${address}`);
    }
    const page = visitors.get(kind);
    // The last page still shows today, with what went out.
    const goods = page?.locator('.stock-rows li', { hasText: order.product_list[0]?.product_name });
    if (kind !== 'store') await goods?.waitFor();
    // The ledger begins with the latest entry, so this is the one that the order has just brought.
    const [latest] = ledgerOf(accountOf(kind), 'agent_balance');
    await page?.goto(`http://agent.localhost:${shop.mall.port}/dist/regionOrder.html`);
    await page?.locator('.region-orders li', { hasText: `${latest?.order_number}` }).waitFor();
  }
  // Whoever looks at somebody below him sees no products: they would be his own.
  shop.mall.asked.length = 0;
  const address = `agentCountDetail.html?userid=${accountOf('region').id}`;
  // The city, looking at the region below it, must see the same figures as the region does itself.
  assert.deepEqual(await look('city', address), await look('region', 'agentCountDetail.html'));
  const lists = shop.asked('phone/agent/order/find_agent_order_detail_list');
  assert(lists.every(({ headers }) => headers.useraccount === agentAccounts.region));
  // Asks the mall directly, without a page: the region may not look at the city above it, and the
  // mall itself has to refuse.
  const ask = await signedIn(shop.mall, agentAccounts.region, 'lumvia2027');
  const question = { user_id: accountOf('city').id };
  const { errMsg } = await ask('phone/agent/order/find_agent_statist', question);
  assert.equal(errMsg, '只能查看下级代理');
  // Every order that has come to its end in the first store stands in its sum.
  const ended = allOrders(mall).filter(({ agent_id, order_end_time }) => agent_id === 1 && order_end_time);
  // Index 4 is the number of orders in the last of the three pairs, the one that covers all the
  // time.
  assert.equal((await look('store', 'agentCountDetail.html'))[4], ended.length);
});

test('the calendar turns its pages without leaving the chosen day, and a tap on another one asks for that', async () => {
  const page = await shop.visit('agents', 'agentCountDetail.html', 'region');
  const ofToday = await figures(page);
  const month = page.locator('.calendar h2');
  const present = await month.innerText();
  // The days marked .other belong to a neighbouring month, and a tap on one turns the page to it.
  await page.click('.calendar .other');
  await until('another month', async () => (await month.innerText()) !== present);
  // The chosen day is today, which is now out of sight: no day looks pressed, yet the figures are
  // still those of today.
  assert.equal(await page.locator('.calendar [aria-pressed=true]').count(), 0);
  assert.deepEqual(await figures(page), ofToday);

  // Day 0 of a month is the last day of the one before, so this finds the latest entry from an
  // earlier month, which lies on another page of the calendar.
  const [last] = ledgerOf(accountOf('region'), 'agent_balance').filter(
    ({ create_time }) => create_time < new Date().setDate(0),
  );
  assert(last);
  const day = new Date(last.create_time);
  const [year, number] = [day.getFullYear(), day.getMonth() + 1];
  // A day near the turn of a month can also appear on the neighbouring page; :not(.other) accepts
  // it only in its own month.
  const there = page.locator(`.calendar [aria-label="${year}年${number}月${day.getDate()}日"]:not(.other)`);
  // Stops after twelve turns, so that a day which isn't found fails at the click below and doesn't
  // keep the loop running.
  for (let turns = 0; turns < 12 && !(await there.count()); turns += 1)
    await page.click('[aria-label=上个月]');
  await there.click();
  // Midnight of that day in local time; 86,399,000 milliseconds later it is 23:59:59, the last
  // second that counts.
  const start = day.setHours(0, 0, 0, 0);
  const { count, sum } = earningsIn(accountOf('region'), start, start + 86_399_000);
  // Waiting for the sum of the chosen day comes first, or the count could still be read from
  // today's figures.
  await page.waitForSelector(`.totals .today.earned b:text-is("+${sum}")`);
  assert.equal((await figures(page))[0], count);
});

test('earnings by month and by day add up to what the agent has, and a sum says what it lacks', async () => {
  const member = accountOf('region');
  const yuan = (amount: number) => amount.toFixed(2);
  // One of the requests is refused. The page counts it as one item not found, and a tap on that
  // line asks for it again; only then can the total reach the balance.
  shop.mall.next('phone/rebate/find_rebate_agent', { refuse: '系统繁忙' });
  const page = await shop.visit('agents', 'agentProfit.html', 'region');
  await page.click('text=1项没有查到');
  const total = page.locator('.agent-profit h2 b');
  await until('all of it', async () => (await total.innerText()) === yuan(member.agent_balance));
  // The last row is the oldest month, and its first seven characters are year and month.
  assert.equal(
    await page
      .locator('.agent-profit li')
      .last()
      .innerText()
      .then((text) => text.slice(0, 7)),
    '2019.06',
  );

  const month = await page.locator('.agent-profit li b').first().innerText();
  assert.equal(await page.innerText('.purse b'), month);
  await page.locator('.agent-profit li button').first().click();
  await page.waitForURL(/agentProfit\.html\?date=/);
  // The locator looks anew on each use, so total now reads the page with the days, whose sum must
  // equal the month that was tapped.
  await until('the same by day', async () => (await total.innerText()) === month);
  const today = page.locator('.agent-profit li button').first();
  const amount = await today.locator('b').innerText();
  await today.click();
  await page.waitForURL(/wallet\.html/);
  // The wallet, opened from a single day, has to show the same amount as that day's row.
  await page.waitForSelector(`.purse b:text-is("${amount}")`);

  const [last] = ledgerOf(member, 'agent_balance');
  await page.goto(page.url().replace(/wallet.*/, 'regionOrder.html'));
  const row = page.locator('.region-orders li').first();
  // The newest entry of the ledger stands at the top of the orders, and a tap on it shows from
  // whom it came.
  assert((await row.innerText()).includes(`${last?.order_number}`));
  await row.click();
  await page.waitForSelector(`.line-details dd:text-is("${last?.source?.user_name}")`);
});

test('a page that is left open past midnight goes on with the new day', async () => {
  const tomorrow = new Date(Date.now() + 86_400_000);
  // Read once for the label in the calendar. The setHours further down changes tomorrow itself,
  // but only its time, so the day stays right and calling it repeatedly gives the same midnight.
  const [year, month, day] = [tomorrow.getFullYear(), tomorrow.getMonth() + 1, tomorrow.getDate()];
  const cases: [address: string, ready: string, path: string][] = [
    ['agentCount.html?agentType=province', '.next-agent', 'find_agent_statist'],
    ['agentCountDetail.html', '.totals', 'find_agent_statist'],
    ['inventory.html?is_retail_store=0', '.inventory li', 'find_agent_product_list'],
  ];
  for (const [address, ready, path] of cases) {
    const page = await shop.newVisitor('agents', 'province');
    // Installed before the page opens, so that its timers run on the clock that is turned below.
    await page.clock.install();
    await page.goto(`http://agent.localhost:${shop.mall.port}/dist/${address}`);
    await page.locator(ready).first().waitFor();
    // As long as a "--" is shown an answer is due; turning the clock then would mix requests of
    // the old day with those of the new one.
    await until(
      'all that was asked for',
      async () => !(await page.locator('main').allInnerTexts()).join().includes('--'),
    );
    // A whole day ahead crosses exactly one midnight, whatever the hour at which the test runs.
    await page.clock.fastForward(86_400_000);
    await until(`${address} asks for the new day`, () =>
      shop
        .asked(`phone/agent/order/${path}`)
        .some(({ params }) => Number(params.start_time) === tomorrow.setHours(0, 0, 0, 0)),
    );
    // The page had today chosen, so the choice must move along with the date.
    if (address.startsWith('agentCountDetail'))
      await page.waitForSelector(
        `[aria-current=date][aria-pressed=true][aria-label="${year}年${month}月${day}日"]`,
      );
    // Two of the cases ask the same path; without this the second would find the request of the
    // first and pass at once.
    shop.mall.asked.length = 0;
  }

  // What was earned until midnight belongs to the day that has ended.
  const now = new Date();
  const page = await shop.newVisitor('agents', 'province');
  await page.clock.install();
  // The page of the present month, with a row for each day, today among them.
  const address = `agentProfit.html?date=${now.getFullYear()}.${now.getMonth() + 1}`;
  await page.goto(`http://agent.localhost:${shop.mall.port}/dist/${address}`);
  await page.locator('.agent-profit li').first().waitFor();
  await until('all amounts', async () => !(await page.innerText('.agent-profit')).includes('--'));
  shop.mall.asked.length = 0;
  await page.clock.fastForward(86_400_000);
  // The request starts at the midnight with which today began, so the day that has just ended is
  // asked for once more as a whole.
  await until('the last day is asked for again', () =>
    shop
      .asked('phone/rebate/find_rebate_agent')
      .some(({ params }) => Number(params.startTime) === now.setHours(0, 0, 0, 0)),
  );
});

test('whoever is no agent reads so once on the page of a day', async () => {
  const page = await shop.newVisitor('agents', 'member');
  // Waits until the network is quiet, because several requests may be refused and a second message
  // would come only with a later answer.
  await page.goto(`http://agent.localhost:${shop.mall.port}/dist/agentCountDetail.html`, {
    waitUntil: 'networkidle',
  });
  await page.locator('.nothing >> text=您还不是代理商').waitFor();
  assert.equal(await page.getByText('您还不是代理商').count(), 1);
});

test('what a team has bought shows by month and by day, with the gift packs among it', async () => {
  const page = await shop.visit('browser', 'buycount.html', 'member');
  const month = page.locator('.team-months > li').first();
  // Gives total, gift packs and others, in this order. The gift packs arrive later than the rest,
  // so a "--" among them means wait.
  const counts = async (box: Locator) => {
    await until('the gift packs', async () => !(await box.locator('.counts').innerText()).includes('--'));
    return (await box.locator('.counts b').allInnerTexts()).map(Number);
  };
  const before = await counts(month);
  const gift = [...mall.products.values()].find(({ is_designat, type }) => is_designat && type === 1);
  // Somebody from the member's team buys, not the member himself.
  const [fan] = fansOf(mall.members.values(), shop.member());
  assert(gift && fan);
  const { merchant_id, merchant_name } = gift;
  const line = lineOf(gift, gift.productAttributeStock[0]?.product_attribute_names ?? '', 3);
  const draft = { merchant_id, merchant_name, product_list: [line], total_amount: 1, total_integral: 0 };
  markPaid(placeOrder(mall, fan, { ...draft, advance_pay: 1 }), 1, fan);
  await page.reload();
  const [total = 0, gifts = 0, others = 0] = await counts(month);
  // Three pieces in one order raise total and gift packs by 3 each, so pieces count and not
  // orders; the others stay as they were.
  assert.deepEqual([total - (before[0] ?? 0), gifts - (before[1] ?? 0), others], [3, 3, before[2]]);

  await month.locator('.go').click();
  await page.click('.calendar [aria-current=date]');
  const day = page.locator('.team-day');
  await day.locator('.team-products li', { hasText: gift.product_name }).waitFor();
  const ofDay = await counts(day);
  // Whatever else was bought that day, total must be gift packs plus others.
  assert.equal(ofDay[0], (ofDay[1] ?? 0) + (ofDay[2] ?? 0));
});

test('a store adds stock in three rows, of which the second is refused at first, and notes what went out', async () => {
  const store = agentsOf(mall).find(({ id, grade }) => grade === 'store' && id === 1);
  assert(store);
  const shelves = (name: string) =>
    shelvesOf(mall, store).filter(({ product }) => product.product_name.includes(name));
  // Adds up the pieces over all shelves whose product has the name in it, and over all
  // specifications on them.
  const held = (name: string) =>
    shelves(name)
      .flatMap((shelf) => [...shelf.held.values()])
      .reduce((sum, count) => sum + count, 0);
  const names = ['龙井', '欧包', '跑鞋'];
  // In the order of names, so that a place in one list fits the same place in the other.
  const before = names.map(held);

  const list = await shop.visit('agents', 'inventory.html?is_retail_store=1', 'store');
  await list.click('text=添加');
  const page = await arriveAt(list, 'addStock.html');
  await page.click('text=继续添加');
  await page.click('text=继续添加');
  for (const [place, name] of names.entries()) {
    const row = page.locator('.add-stock > .form-rows').nth(place);
    await row.getByLabel('商品名').fill(name);
    await row.locator('.suggestions button').first().click();
    await row.getByLabel('添加数量').fill('2.7');
    // Pieces are whole: 2.7 is cut to 2 and not rounded to 3.
    assert.equal(await row.getByLabel('添加数量').inputValue(), '2');
  }
  const confirm = page.locator('.foot-bar >> text=确认');
  // nth counts from 0, so this waits for the second block of specifications. With none chosen yet,
  // confirming must be refused.
  await page.locator('.specifications').nth(1).waitFor();
  await confirm.click();
  await told(page, '请填写完整库存信息！');
  for (const specification of await page.locator('.specifications fieldset').all())
    await specification.locator('button').first().click();

  // What is on its way can't be changed. The answer to the first row gets lost: the mall adds it once all the same.
  const path = 'phone/agent/order/add_agent_product';
  // Holds the mall's answer back until answer() is called, which gives time to see all three rows
  // locked. A promise runs its function at once, so answer is already the real one when it is
  // needed.
  let answer = () => {};
  const isDue = new Promise<void>((resolve) => {
    answer = resolve;
  });
  shop.mall.next(path, { after: isDue, lose: true, always: true });
  await confirm.click();
  await page.locator('.form-rows:disabled').nth(2).waitFor();
  answer();
  await told(page, '网络异常，请稍后再试');
  shop.mall.next(path);
  // To hear that one is too quick is no news of that row.
  const tries = shop.asked(path).length;
  // Comes as a refusal, but says nothing of the earlier try whose answer was lost; the row has to
  // stay locked as still without a result.
  shop.mall.next(path, { refuse: '您操作过快，请稍后在试!' });
  await confirm.click();
  await until('it is sent again', () => shop.asked(path).length > tries);
  await page.waitForSelector('.foot-bar [aria-busy=false]');
  assert.match(await page.locator('.form-rows:disabled').innerText(), /没有收到结果/);
  const bread = [...mall.products.values()].find(({ product_name }) => product_name.includes('欧包'));
  assert(bread);
  // With this product gone the second row is refused while the first gets through, so the rows end
  // up in different states. It is put back under the same id before the next try.
  mall.products.delete(bread.id);
  await confirm.click();
  await told(page, '商品不存在');
  mall.products.set(bread.id, bread);
  await page.locator('.form-rows:disabled', { hasText: '已添加' }).waitFor();
  await confirm.click();
  await told(list, '成功添加库存信息');
  await arriveAt(list, 'inventory.html?is_retail_store=1');
  // Each row was sent with 2, and some more than once; the stock has still grown by 2 each.
  assert.deepEqual(
    names.map((name, place) => held(name) - (before[place] ?? 0)),
    [2, 2, 2],
  );

  // Nor does it add anything twice for who has left the page without an answer, and begins anew.
  const add = async (number: string) => {
    await list.fill('[aria-label=添加数量]', number);
    await list.click('.foot-bar >> text=确认');
  };
  // Opens the page anew and fills it in by hand, as somebody would who had left it. The quotes
  // around 37 ask for exactly that text.
  const addShoes = async (number = '3') => {
    await list.goto(`http://agent.localhost:${shop.mall.port}/dist/addStock.html`);
    await list.fill('[aria-label=商品名]', '跑鞋');
    await list.click('.suggestions button');
    await list.click('.specifications >> text="37"');
    await add(number);
  };
  shop.mall.next(path, { lose: true, always: true });
  await addShoes();
  await told(list, '网络异常，请稍后再试');
  shop.mall.next(path);
  await addShoes();
  // The same entry again is answered as already carried out, so the shoes stand at 2 + 3 = 5 more
  // and not at 8.
  await list.click('#dialog:has-text("只执行了一次") >> text=确定');
  await told(list, '成功添加库存信息');
  assert.equal(held('跑鞋'), (before[2] ?? 0) + 5);
  // What a refused row is changed to is added, also when the mall has added what it was.
  shop.mall.next(path, { lose: true, refuse: '系统繁忙' });
  await addShoes('6');
  await told(list, '系统繁忙');
  await add('4');
  await told(list, '成功添加库存信息');
  // 5 from before, 6 that the mall added though the page read a refusal, and the 4 it was changed
  // to: 15.
  assert.equal(held('跑鞋'), (before[2] ?? 0) + 15);

  const [tea] = shelves('龙井');
  assert(tea);
  const detail = await shop.visit('agents', `inventory_detail.html?id=${tea.id}&is_retail_store=1`, 'store');
  await detail.click('text=新增出货量');
  await detail.click('.output-form >> text=选择日期');
  await detail.click('.day-picker footer button');
  // More than the store has, so the form must refuse it.
  await detail.fill('[aria-label=出货量]', '999');
  await detail.click('.output-form >> text="确定"');
  await told(detail, '出货量不能大于');
  await detail.fill('[aria-label=出货量]', '1');
  shop.mall.next('phone/agent/order/retail_store_output', { lose: true, always: true });
  await detail.click('.output-form >> text="确定"');
  await detail.click('text=知道了');
  shop.mall.next('phone/agent/order/retail_store_output');
  await detail.click('.output-form >> text="确定"');
  await detail.click('#dialog:has-text("只执行了一次") >> text=查看记录');
  await detail.waitForSelector('.output-form', { state: 'detached' });
  // The 2 added above less the 1 that went out. It was sent twice, after a lost answer, and taken
  // off once.
  assert.equal(held('龙井'), (before[0] ?? 0) + 1);
  const today = new Date().toLocaleDateString('zh-CN', { year: 'numeric', month: '2-digit', day: '2-digit' });
  await detail.waitForSelector(`.output-records li:has-text("${today}")`);

  // Pieces that went out one by one look the same, and each of them counts.
  tea.outputs = Array.from({ length: 27 }, () => ({ time: Date.now(), names: '', count: 1 }));
  await detail.reload();
  const records = detail.locator('.output-records li');
  await until('all that went out is listed', async () => {
    // The records come in portions, so going to the last one is repeated until the page says that
    // there are no more.
    await toLast(records);
    return detail.isVisible('text=已经显示全部出货记录');
  });
  assert.equal(await records.count(), 27);

  // A store has a product off its list once it has said so. For the region above nothing is added, and nothing deleted.
  const own = await shop.visit('agents', 'inventory.html?is_retail_store=1', 'store');
  const rows = own.locator('.inventory li');
  await rows.first().getByLabel(/删除/).click();
  // Read before the deletion is confirmed, as the row is gone afterwards.
  const name = (await rows.first().locator('b').innerText()).trim();
  await own.click('#dialog >> text="确定"');
  await told(own, '删除成功!');
  await until('it is gone', async () => (await rows.filter({ hasText: name }).count()) === 0);

  const above = await shop.visit('agents', 'inventory.html?is_retail_store=0', 'region');
  await above.locator('.inventory li').first().waitFor();
  // Counts both kinds of control together. The first row was waited for, because a page that is
  // still empty would also give 0.
  assert.equal(await above.locator('text=添加').or(above.getByLabel(/删除/)).count(), 0);
});
