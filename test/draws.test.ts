/*
 * Plays the prize draws, the dice game and three wheels, in browser windows against one shared
 * mall. A test puts the numbers of the coming prizes into state.coming, gives the member chances
 * through prizes_number, lets the page draw, and compares the words shown with the requests and
 * records on the mall's side. Failures are arranged with shop.mall.next, to show that a lost
 * answer costs neither a prize nor a chance. The hook before each test resets activities, queue,
 * records, requests and chances; other changes to members stay.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import { lineOf, type PlacedOrder, placeOrder } from '../mall/data/orders';
import { book } from '../mall/data/payments';
import { draws } from '../mall/data/prizes';
import { arriveAt, openSharedShop, sees, submitLogin, told, unlessLeft, until } from './browser';

const shop = await openSharedShop();
const state = draws(shop.mall.mall);
const day = 86_400_000;
/**
 * Gives one activity with bounds in days from now: by default it began yesterday and ends
 * tomorrow, running(1, 2) has yet to begin, and running(-2, -1) ended yesterday.
 */
const running = (from = -1, to = 1) => [
  { id: 12, startTime: Date.now() + from * day, endTime: Date.now() + to * day },
];

// Empties the arrays in place, so that whoever else holds them sees them empty too.
beforeEach(() => {
  shop.mall.asked.length = 0;
  state.activities = running();
  state.coming.length = 0;
  state.records.length = 0;
  shop.member().prizes_number = 0;
});

/**
 * Counts requests to draw, not prizes. The list starts empty in each test, so 0 means that the
 * page has kept the tap to itself.
 */
const drawn = () => shop.asked('phone/prize/prize_draw').length;

/** Draws a prize, and gives what the panel says of it. */
async function draw(page: Page | Frame, prize_sort: number): Promise<string> {
  // Has to be queued before the click, as the mall takes the next prize from here when the request
  // arrives.
  state.coming.push(prize_sort);
  await page.click('text=开始博饼');
  const panel = page.locator('.dice-result .panel');
  await panel.waitFor();
  const text = await panel.innerText();
  await page.click('.dice-result [aria-label=关闭]');
  // Waits until the panel is gone; otherwise the next draw could read the words of this one.
  await panel.waitFor({ state: 'detached' });
  return text.replace(/\s+/g, ' ').trim();
}

/**
 * Places an order for the member and books it as paid. The total is set freely and not worked out
 * from the product's price, so a test can choose either side of the 200 that bring a draw.
 */
function paidOrder(total_amount: number): PlacedOrder {
  const chestnuts = shop.mall.mall.products.get(10206);
  assert(chestnuts);
  const { merchant_id, merchant_name } = chestnuts;
  const product_list = [lineOf(chestnuts, '无属性库存')];
  const order = placeOrder(shop.mall.mall, shop.member(), {
    ...{ merchant_id, merchant_name, product_list, total_amount, total_integral: 0, advance_pay: 2 },
  });
  book(shop.mall.mall, [order], 2);
  return order;
}

async function openResult(page: Page, { order_number }: PlacedOrder): Promise<Frame> {
  // Storage belongs to an address, so some page of the shop has to be open before the order can be
  // noted in it. The page of the result is opened afterwards and finds the note there.
  await page.goto(`${shop.mall.url}/dist/aboutUs.html`);
  await page.evaluate(
    (number) => localStorage.setItem('payingOrders', JSON.stringify([number])),
    order_number,
  );
  await page.goto(`${shop.mall.url}/dist/paymentSuccess.html`);
  await sees(page, '恭喜您，支付成功！');
  return page.mainFrame();
}

test('who has paid enough draws until no chance is left, and finds his prizes', async () => {
  const page = await shop.newVisitor('browser', 'member');
  await openResult(page, paidOrder(199));
  // That something was not asked for can be told only once the page knows the member's chances.
  await until('his chances are known', () => shop.asked('phone/password/find_user_byid').length);
  assert.equal(shop.asked('prize/find_prizes_set').length, 0, 'without a chance nobody asks for the draw');

  shop.member().prizes_number = 1;
  const result = await openResult(page, paidOrder(200));
  // One chance was given by hand and the order for 200 brought another, so two are left; the order
  // for 199 above brought none.
  await result.waitForSelector('text=剩余抽奖次数：2');
  assert.equal(await draw(result, 5), '博中 "状元" 获得【100期权】');
  await result.waitForSelector('text=剩余抽奖次数：1');
  assert.equal(await draw(result, 7), '博中 "加油哦" 获得【谢谢参与】');
  await result.click('text=开始博饼');
  await told(result, '您没有抽奖次数了!');
  // The third tap was answered by the page itself and did not reach the mall.
  assert.equal(drawn(), 2);
  await result.click('.draw-pop-up >> text=我的奖品');
  const all = await arriveAt(page, 'rotaryDraw.html');
  await all.waitForSelector('.won-prizes >> text=/^100期权$/');
});

test('every prize shows its hand', async () => {
  // The place in this list is the number of the prize, from 0 to 7.
  const hands = ['一秀', '二举', '四进', '三红', '对堂', '状元', '状元王中王', '加油哦'];
  shop.member().prizes_number = hands.length;
  const page = await shop.visit('browser', 'rotaryDraw.html', 'member');
  for (const [prize, hand] of hands.entries()) {
    // From the fifth prize on the window is small, so the later hands are also shown in little
    // room.
    if (prize === 4) await page.setViewportSize({ width: 360, height: 640 });
    // The closing quote matters: without it 状元 would also be found in 状元王中王.
    assert.match(await draw(page, prize), new RegExp(`博中 "${hand}" `));
  }
  await page.waitForSelector('.chances >> text=剩余博饼次数：0次');
  // Seven names for eight draws, in the order in which they were won: the last hand wins nothing
  // and is not listed.
  await page.waitForSelector(
    '.won-prizes >> text=手工月饼、10元红包、秦岭土蜂蜜、羊毛围巾、紫砂茶壶、100期权、智能手机',
  );
});

test('nobody draws outside the time of an activity, and a chance is never lost unheard', async () => {
  shop.member().prizes_number = 2;
  state.activities = [];
  const page = await shop.visit('browser', 'rotaryDraw.html', 'member');
  await page.waitForSelector('text=现在没有抽奖活动');
  for (const [activities, words] of [
    [running(1, 2), '抽奖活动还未开始!'],
    [running(-2, -1), '抽奖活动已经结束!'],
  ] as const) {
    state.activities = activities;
    // The page has to be loaded again to learn of the changed activity.
    await page.reload();
    await page.click('text=开始博饼');
    await told(page, words);
  }
  assert.equal(drawn(), 0);

  state.activities = running();
  // Fails each such request until next is called for the same path without options. Meanwhile the
  // page can't know the chances, and a tap gets the message about the network.
  shop.mall.next('phone/password/find_user_byid', { drop: true, always: true });
  await page.reload();
  await page.click('text=开始博饼');
  await told(page, '网络异常，请稍后再试');
  shop.mall.next('phone/password/find_user_byid');
  shop.mall.next('phone/prize/prize_draw', { refuse: '抽奖人数过多' });
  await page.click('text=开始博饼');
  await told(page, '抽奖人数过多');
  // A draw that the mall refused leaves both chances as they were.
  await page.waitForSelector('.chances >> text=2次');

  state.coming.push(1);
  // The mall draws, but its answers get lost. The page then offers a look at the prizes, where the
  // prize and the lower count turn up; the single record shows that he has paid one chance for one
  // prize.
  shop.mall.next('phone/prize/prize_draw', { lose: true, always: true });
  await page.click('text=开始博饼');
  await page.click('#dialog >> text=查看奖品');
  shop.mall.next('phone/prize/prize_draw');
  await page.waitForSelector('.chances >> text=1次');
  await page.waitForSelector('.won-prizes >> text=/^10元红包$/');
  assert.equal(state.records.length, 1);
  // Meanwhile he has paid for something in another window.
  shop.member().prizes_number = 5;
  assert.match(await draw(page, 0), /手工月饼/);
  // The count comes from the mall: 5 - 1 = 4, where counting down from the 1 shown before would
  // give 0.
  await page.waitForSelector('.chances >> text=4次');

  // Another activity takes the place of the one with which the page was opened.
  state.activities = running().map((activity) => ({ ...activity, id: 13 }));
  await page.click('text=开始博饼');
  await told(page, '抽奖活动不存在');
  // Parameters arrive as text, hence '13'. The refusal makes the page ask for the present
  // activity, under which the next draw then runs.
  await until('the page knows it', () => shop.asked('common/find_prizes').at(-1)?.params.activityId === '13');
  assert.match(await draw(page, 1), /10元红包/);
  assert.equal(state.records.at(-1)?.activityId, 13);
});

test("a member's prizes have an address of their own, and only one", async () => {
  const own = () => shop.member().addresses.filter(({ type }) => type === 2);
  // A copy as text, so that changes made inside the same objects would show in the comparison at
  // the end.
  const orders = JSON.stringify(shop.member().addresses);
  const page = await shop.visit('browser', 'rotaryDraw.html', 'member');
  await page.click('text=请选择地区');
  for (const name of ['浙江省', '杭州市']) await page.click(`.entries >> text=${name}`);
  // Cancelled after province and city, so the region is still without a district and the form
  // counts as incomplete. The picker goes on from there below, where only the district is chosen.
  await page.click('.region-picker >> text=取消');
  await page.fill('[aria-label="详细地址"]', '一路 <1> 号');
  await page.fill('[aria-label="收件人姓名"]', '小寒');
  await page.fill('[aria-label="收件人手机"]', '12900010099');
  await page.click('.prize-address >> text=保存');
  await told(page, '信息未填写完整 !');
  await page.click('.prize-address .choice');
  await page.click('.entries >> text=西湖区');
  await page.click('.prize-address >> text=保存');
  // The form is complete by now, so the number is what gets refused: it begins with 129, and the
  // one with 139 is taken.
  await told(page, '请填写正确的手机号 !');
  await page.fill('[aria-label="收件人手机"]', '13900010099');

  const [find, add] = ['phone/user/find_user_address', 'phone/user/add_user_address'];
  shop.mall.next(find, { lose: true, always: true });
  await page.click('.prize-address >> text=保存');
  await told(page, '网络异常，请稍后再试');
  assert.equal(own().length, 0, 'nothing is saved while nobody knows whether he has an address');
  shop.mall.next(find);
  shop.mall.next(add, { lose: true, delay: 500, always: true });
  await page.click('.prize-address >> text=保存');
  // Saving first asks for the present address. Only when the request to add has gone out may the
  // search fail too, or nothing would be added.
  await until('it is saved', () => shop.asked(add).length);
  shop.mall.next(find, { lose: true, always: true });
  await told(page, '网络异常，请稍后再试');
  for (const path of [find, add]) shop.mall.next(path);
  // The mall has the address, though the page was not told so. Saving once more under another name
  // must change that address and not add a second.
  await page.fill('[aria-label="收件人姓名"]', '大寒');
  await page.click('.prize-address >> text=保存');
  await told(page, '修改成功');
  // A single row with the later name, its angle brackets stored as entities.
  assert.deepEqual(
    own().map(({ consignee_name, detailed_address, region_code, isdefault, postalcode }) => [
      ...[consignee_name, detailed_address, region_code, isdefault, postalcode],
    ]),
    [['大寒', '一路 &lt;1&gt; 号', '330106', 2, '000000']],
  );

  await page.reload();
  await page.waitForSelector('text=浙江省 杭州市 西湖区');
  await page.fill('[aria-label="收件人姓名"]', '小满');
  await page.click('.prize-address >> text=保存');
  await told(page, '修改成功');
  assert.deepEqual(
    own().map(({ consignee_name, postalcode }) => [consignee_name, postalcode]),
    [['小满', '000000']],
  );
  // Takes the prize address away again and shows that the addresses for orders came through
  // unchanged.
  shop.member().addresses = shop.member().addresses.filter(({ type }) => type === 1);
  assert.equal(JSON.stringify(shop.member().addresses), orders);
});

test('a guest who was sent the draw signs in first, draws, and shares it under his own account', async () => {
  const shared = 'rotaryDraw.html?share=1&user_referee=13600010004';
  const page = await shop.visit('wechat', shared);
  // The account goes along as an argument, because the callback runs in the page and can't see
  // variables of the test.
  const link = (account: string) =>
    page.waitForFunction(
      (account) =>
        window.phone.shareMessage().link.endsWith(`rotaryDraw.html?share=1&user_referee=${account}`),
      account,
    );
  // Until he signs in, the guest passes on the account that the link brought him.
  await link('13600010004');
  await (await arriveAt(page, shared)).click('text=开始博饼');
  await page.click('text=同意');
  await page.waitForFunction(() => localStorage.getItem('phoneUser'));
  const signedIn = await arriveAt(page, shared);
  // A Map keeps the order of insertion, so the last member is the one whom signing in has just
  // created.
  const member = [...shop.mall.mall.members.values()].pop();
  assert(member);
  member.prizes_number = 1;
  // The chance was given behind the page's back, so it has to load again to see it.
  await signedIn.evaluate(() => location.reload()).catch(unlessLeft);
  const frame = await arriveAt(page, shared);
  await frame.waitForSelector('.chances >> text=1次');
  // The tap from before the sign-in is not made up for afterwards.
  assert.equal(drawn(), 0);
  assert.match(await draw(frame, 2), /秦岭土蜂蜜/);
  await link(member.user_account);
});

/** The prize that stands under the pointer of a wheel. */
const underPointer = (page: Page) =>
  page.evaluate(() => {
    // Reads the angle from rotate(...), taking 0 if there is none. A sector is under the pointer
    // when its own angle and that of the disc add up to whole turns, such as 60 + 1740 = 1800 = 5
    // × 360.
    const turn = (element: Element, name: string) =>
      Number(/rotate\((-?[\d.]+)/.exec(element.getAttribute(name) ?? '')?.[1] ?? 0);
    const disc = document.querySelector('.disc');
    const at = (sector: Element) => disc && (turn(disc, 'style') + turn(sector, 'transform')) % 360 === 0;
    return [...document.querySelectorAll('.disc g')].find(at)?.textContent;
  });

// The first two wheels get a date within their time; by the present clock they are over, which is
// tried first. The third runs by the present clock.
test('each wheel stops at the prize that the mall has drawn, and is over when its time is', async () => {
  const wheels = [
    {
      name: 'rotaryDraw1',
      time: '2019-12-05T12:00:00',
      prizes: ['手工月饼', '10元红包', '谢谢参与'],
      won: '手工月饼、10元红包、谢谢参与',
    },
    {
      name: 'rotaryDraw2',
      time: '2019-11-02T12:00:00',
      prizes: ['11111元礼包', '智能手机'],
      won: '11111元礼包、智能手机',
    },
    { name: 'rotaryDraw3', prizes: ['手工月饼', '10元红包', '谢谢参与'], won: '手工月饼、10元红包' },
  ];
  // Enough for all three: they take 3 + 2 + 3 = 8 draws.
  shop.member().prizes_number = 9;
  for (const { name, time, prizes, won } of wheels) {
    const address = `${shop.mall.url}/dist/pubIndex.html?p=${name}`;
    const page = await shop.newVisitor('browser', 'member');
    if (time) {
      await page.goto(address);
      await page.click('.pointer');
      await told(page, '抽奖活动已经结束!');
    }
    // Set before the page is opened again, so that it starts out with this time.
    await page.clock.install({ time: time ? new Date(time) : new Date() });
    await page.goto(address);
    for (const prize of prizes) {
      // The consolation is prize 7; the others have the number of their place in the list.
      state.coming.push(prize === '谢谢参与' ? 7 : prizes.indexOf(prize));
      const before = drawn();
      await page.click('.pointer');
      // The request travels in real time while the wheel turns by the page's clock, so the clock
      // is moved on only once the mall has been asked.
      await until('the mall draws', () => drawn() > before);
      const shown = { 谢谢参与: '.toast >> text=很遗憾，你没有中奖，谢谢参与！' }[prize] ?? '[role=dialog]';
      await until('the wheel stops', async () => {
        // Each look moves the page on by half a second, so nobody waits for the whole turn.
        await page.clock.runFor(500);
        return page.isVisible(shown);
      });
      assert.equal(await underPointer(page), prize);
      if (prize === '谢谢参与') {
        // Lets the message disappear, or the next round could take it for its own.
        await page.clock.runFor(2000);
      } else {
        assert.match(await page.innerText('[role=dialog]'), new RegExp(prize));
        await page.click('[role=dialog] [aria-label=关闭]');
        await page.clock.runFor(500);
      }
    }
    await page.reload();
    await page.waitForSelector(`.won-prizes >> text=/^${won}$/`);
    await page.context().close();
  }
});

test('a guest signs in from the wheel that he wants to turn, and comes back to it', async () => {
  const address = 'pubIndex.html?p=rotaryDraw3';
  const page = await shop.visit('browser', address);
  await page.click('.pointer');
  // The address has a query of its own, so it is encoded to pass as one parameter.
  await submitLogin(await arriveAt(page, `login.html?redirect=${encodeURIComponent(address)}`));
  await arriveAt(page, address);
  assert.equal(drawn(), 0);
});
