/*
 * Lets the mall carry out what a member asks but loses its answer, and checks that he still learns
 * the truth and that nothing is done twice. Each journey describes one request: the page, the path
 * whose answer gets lost, the presses, the text he should read and the state the mall should have.
 * A single test works through these, several at a time, in one shared mall. A second test covers a
 * review, where the page can't find out the outcome and must keep a repeated try from counting
 * again.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { problems } from '../mall/answers/account/questions';
import { casesOf } from '../mall/data/after-sale';
import { allianceOrdersOf } from '../mall/data/alliance-orders';
import { lineOf, markPaid, type PlacedOrder, placeOrder, ship } from '../mall/data/orders';
import { vouchersOf } from '../mall/data/vouchers';
import { openSharedShop, until } from './browser';

const shop = await openSharedShop();
const { mall } = shop.mall;

/** An order of the member's for which nothing has happened yet. */
function buy(): PlacedOrder {
  const product = mall.products.get(10402);
  assert(product);
  const { merchant_id, merchant_name, productAttributeStock } = product;
  const product_list = [lineOf(product, productAttributeStock[0]?.product_attribute_names ?? '')];
  const sums = { total_amount: 100, total_integral: 0, advance_pay: 2 };
  return placeOrder(mall, shop.member(), { merchant_id, merchant_name, product_list, ...sums });
}

function buyAndPay(): PlacedOrder {
  const order = buy();
  // The 2 is the same way of payment that buy gives the order.
  markPaid(order, 2, shop.member());
  return order;
}

interface Journey {
  address: string;
  /** What the member asks for, under this path. No answer to it arrives, or only the first one gets lost. */
  path: string;
  /**
   * Without this, the answers on the path stay lost for the whole journey, and the page has to
   * find out in another way than by asking for the same thing again.
   */
  isLostOnce?: true;
  act(page: Page): Promise<unknown>;
  /** What he reads then. */
  seen: string;
  /** Whether the mall has done it, and once. */
  isDone(): unknown;
}

/**
 * Only cards of the tab in front are meant, as hidden tabs can hold the same order.
 */
const cardOf = (number = '') => `.tab-pager > [aria-hidden="false"] .order-card:has-text("${number}")`;

/** Presses a button and says yes. */
const press = async (page: Page, button: string) => {
  await page.click(button);
  await page.click('#dialog >> text="确定"');
};

/**
 * These are functions so that the orders are made when a journey begins, not when the file is
 * loaded. The path also keeps journeys apart: no two share one, so a mishap set for one can't hit
 * another that runs beside it.
 */
const journeys: Record<string, () => Journey> = {
  'an order is cancelled'() {
    const order = buy();
    return {
      address: 'order.html?key=1',
      path: 'phone/order/delete_order',
      async act(page) {
        await page.click(`${cardOf(order.order_number)} >> text=取消订单`);
        await page.click('.sheet >> text="确定"');
        // The sheet has to close although no answer to the request arrived.
        await page.waitForSelector('.sheet', { state: 'detached' });
      },
      seen: '取消订单成功',
      isDone: () => order.order_state === 5,
    };
  },
  'an order is deleted'() {
    const order = Object.assign(buy(), { order_state: 5 });
    return {
      address: 'order.html?key=0',
      path: 'phone/order/delete_order_complete',
      act: (page) => press(page, `${cardOf(order.order_number)} >> text=删除订单`),
      seen: '删除订单成功',
      isDone: () => order.isDeleted,
    };
  },
  'an order is received'() {
    const order = buyAndPay();
    ship(mall, order);
    return {
      address: 'order.html?key=3',
      path: 'phone/order/update_state_order',
      act: (page) => press(page, `${cardOf(order.order_number)} >> text=确认收货`),
      seen: '确认收货成功',
      isDone: () => order.order_state === 4,
    };
  },
  "an order at the alliance's is cancelled"() {
    const order = allianceOrdersOf(mall, shop.member()).find(({ orderState }) => orderState === 1);
    return {
      address: 'order1.html?key=1&alliance=1',
      path: 'phone/alliancesOrder/cancelAlliancesOrder',
      act: (page) => press(page, `${cardOf(order?.orderNumber)} >> text=取消订单`),
      seen: '取消订单成功！',
      isDone: () => order?.orderState === 5,
    };
  },
  'money is asked back'() {
    const order = buyAndPay();
    return {
      address: `order_detail.html?order_number=${order.order_number}`,
      path: 'phone/order/add_order_service',
      async act(page) {
        // The quotes ask for the exact text, since 退款 alone would also match 仅退款 and 选择退款原因.
        for (const button of ['退款', '仅退款', '选择退款原因', '质量问题', '提交'])
          await page.click(`text="${button}"`);
      },
      seen: '您的退款申请提交成功',
      // Counting the cases of this order, rather than looking for one, would reveal a request that
      // was carried out twice.
      isDone: () => casesOf(mall, shop.member()).filter((one) => one.order === order).length === 1,
    };
  },
  'a voucher is used'() {
    const held = () => vouchersOf(mall, shop.member());
    // The id is settled before the journey, while held asks anew later, when this voucher is no
    // longer in state 0.
    const id = held().find(({ state }) => state === 0)?.id;
    return {
      address: `verify_detail.html?id=${id}`,
      path: 'phone/productWriteUser/confirmWrite',
      isLostOnce: true,
      act: (page) => press(page, 'text=确认核销'),
      seen: '核销成功',
      isDone: () => held().find((voucher) => voucher.id === id)?.state === 1,
    };
  },
  'an address goes': () => ({
    address: 'shoppingAddress.html',
    path: 'phone/user/delete_user_address',
    act: (page) => press(page, '.addresses li:last-child >> text=删除'),
    seen: '删除成功',
    isDone: () => shop.member().addresses.length === 1,
  }),
  'all notices go': () => ({
    address: 'message.html',
    path: 'phone/dynamic/update_notice',
    async act(page) {
      for (const button of ['编辑', '全选']) await page.click(`text=${button}`);
      await press(page, '.actions >> text=删除');
    },
    seen: '删除成功',
    isDone: () => shop.member().notices.length === 0,
  }),
  'customer service is asked'() {
    const question = '什么时候发货？';
    return {
      address: 'service.html',
      path: 'phone/user/add_problem',
      async act(page) {
        const field = page.getByLabel('您的问题');
        await field.fill(question);
        await page.click('text=发送');
        // The field empties itself once the page takes the question as sent, so the journey isn't
        // over with the click.
        await until('an empty field', async () => !(await field.inputValue()));
      },
      seen: question,
      isDone: () => problems(mall).filter(({ content }) => content === question).length === 1,
    };
  },
};

/** Runs in the page, which shows some of these texts for a second only. */
const isSeen = (text: string) =>
  [...document.querySelectorAll('#page *, .toast *')].some(
    (one) => one.textContent?.trim() === text && one.getClientRects().length > 0,
  );

test('what the mall has done is done, also when nobody hears of it', async () => {
  // One list serves three runners. Taking a journey with shift is done in one step without
  // waiting, so no two runners get the same one, and whoever finishes early takes the next.
  const all = Object.entries(journeys);
  const goOn = async () => {
    for (let next = all.shift(); next; next = all.shift()) {
      const [what, begin] = next;
      // What the journey needs is made here, before the page opens, because address may contain
      // the order's number.
      const { address, path, isLostOnce, act, seen, isDone } = begin();
      const page = await shop.visit('browser', address, 'member');
      // Set after the page has opened, right before the presses. For isLostOnce the spread of
      // false adds nothing, so just one answer is lost.
      shop.mall.next(path, { lose: true, ...(!isLostOnce && { always: true }) });
      // The wait starts before the presses, because a toast may have gone again by the time act
      // returns.
      await Promise.all([page.waitForFunction(isSeen, seen), act(page)]);
      assert(isDone(), what);
      // The context is closed only after the check, and takes the page's storage with it.
      await page.context().close();
    }
  };
  // Most of a journey is waiting.
  await Promise.all([goOn(), goOn(), goOn()]);
});

test('where nobody can tell, the member reads where to look, and his second try is no other', async () => {
  // Any page of the shop would do: it is opened so that local storage can be filled before the
  // review page reads it.
  const page = await shop.visit('browser', 'rule.html', 'member');
  const prepared = {
    comment_points: 5,
    image: [],
    video: [],
    is_anonymous: 0,
    order_number: '',
    product_id: mall.articles[0]?.id,
  };
  await page.evaluate((prepared) => {
    localStorage.evaluateGood = JSON.stringify([{ ...prepared, product_attribute: '' }]);
  }, prepared);
  const write = async () => {
    await page.goto(`${shop.mall.url}/dist/goodComments.html?type=2`);
    await page.fill('textarea', '写得真好，学到了');
  };
  await write();
  // The reviews are counted by their text at each call, so two of them would show a review written
  // twice.
  const comments = () => mall.reviews.filter(({ comment_content }) => comment_content === '写得真好，学到了');
  shop.mall.next('phone/product/add_comment', { lose: true, always: true });
  await page.click('text=发表');
  await page.click('text="知道了"');
  // Without a mishap as second argument, this lifts the one set above, so that answers arrive
  // again.
  shop.mall.next('phone/product/add_comment');
  assert.equal(comments().length, 1);
  // He has left the page meanwhile, and begins anew.
  await write();
  await page.click('text=发表');
  // The second try does reach the mall and is answered, but as a repetition of the first: the
  // dialog says that it was carried out only once.
  await page.click('#dialog:has-text("只执行了一次") >> text=知道了');
  assert.equal(comments().length, 1);
});
