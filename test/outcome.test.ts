import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import { problems } from '../mall/answers/account/questions';
import { casesOf } from '../mall/data/after-sale';
import { allianceOrdersOf } from '../mall/data/alliance-orders';
import { lineOf, markPaid, type PlacedOrder, placeOrder, ship } from '../mall/data/orders';
import { vouchersOf } from '../mall/data/vouchers';
import { openSharedShop } from './browser';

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
  markPaid(order, 2, shop.member());
  return order;
}

const confirm = (page: Page | Frame) => page.click('#dialog >> text="确定"');

interface Journey {
  what: string;
  address: () => string;
  /** What the member asks for, under this path. No answer to it arrives, or only the first one gets lost. */
  path: string;
  isLostOnce?: true;
  act(page: Page): Promise<unknown>;
  /** What he reads then. */
  seen: string;
  /** What the mall has then. */
  holds(): unknown;
}

let order: PlacedOrder;
const [unpaid] = allianceOrdersOf(mall, shop.member()).filter(({ orderState }) => orderState === 1);
const [voucher] = vouchersOf(mall, shop.member()).filter(({ state }) => state === 0);
const card = () => `.tab-pager > [aria-hidden="false"] .order-card:has-text("${order.order_number}")`;

const journeys: Journey[] = [
  {
    what: 'an order is cancelled',
    address() {
      order = buy();
      return 'order.html?key=1';
    },
    path: 'phone/order/delete_order',
    async act(page) {
      await page.click(`${card()} >> text=取消订单`);
      await page.click('.sheet >> text="确定"');
      await page.waitForSelector('.sheet', { state: 'detached' });
    },
    seen: '取消订单成功',
    holds: () => order.order_state === 5,
  },
  {
    what: 'it is deleted',
    address: () => 'order.html?key=0',
    path: 'phone/order/delete_order_complete',
    async act(page) {
      await page.click(`${card()} >> text=删除订单`);
      await confirm(page);
    },
    seen: '删除订单成功',
    holds: () => order.isDeleted,
  },
  {
    what: 'another is received',
    address() {
      order = buyAndPay();
      ship(mall, order);
      return 'order.html?key=3';
    },
    path: 'phone/order/update_state_order',
    async act(page) {
      await page.click(`${card()} >> text=确认收货`);
      await confirm(page);
    },
    seen: '确认收货成功',
    holds: () => order.order_state === 4,
  },
  {
    what: "an order at the alliance's is cancelled",
    address: () => 'order1.html?key=1&alliance=1',
    path: 'phone/alliancesOrder/cancelAlliancesOrder',
    async act(page) {
      await page.click(`.order-card:has-text("${unpaid?.orderNumber}") >> text=取消订单`);
      await confirm(page);
    },
    seen: '取消订单成功！',
    holds: () => unpaid?.orderState === 5,
  },
  {
    what: 'money is asked back',
    address() {
      order = buyAndPay();
      return `order_detail.html?order_number=${order.order_number}`;
    },
    path: 'phone/order/add_order_service',
    async act(page) {
      await page.click('text=退款');
      await page.click('text=仅退款');
      await page.click('text=选择退款原因');
      await page.click('.choose-one >> text=质量问题');
      await page.click('text=提交');
    },
    seen: '您的退款申请提交成功',
    holds: () => casesOf(mall, shop.member()).filter((one) => one.order === order).length === 1,
  },
  {
    what: 'a voucher is used',
    address: () => `verify_detail.html?id=${voucher?.id}`,
    path: 'phone/productWriteUser/confirmWrite',
    isLostOnce: true,
    async act(page) {
      await page.click('text=确认核销');
      await confirm(page);
    },
    seen: '核销成功',
    holds: () => vouchersOf(mall, shop.member()).find(({ id }) => id === voucher?.id)?.state === 1,
  },
  {
    what: 'an address goes',
    address: () => 'shoppingAddress.html',
    path: 'phone/user/delete_user_address',
    async act(page) {
      await page.click('.addresses li:last-child >> text=删除');
      await confirm(page);
    },
    seen: '删除成功',
    holds: () => shop.member().addresses.length === 1,
  },
  {
    what: 'all notices go',
    address: () => 'message.html',
    path: 'phone/dynamic/update_notice',
    async act(page) {
      await page.click('text=编辑');
      await page.click('text=全选');
      await page.click('.actions >> text=删除');
      await confirm(page);
    },
    seen: '删除成功',
    holds: () => shop.member().notices.length === 0,
  },
  {
    what: 'customer service is asked',
    address: () => 'service.html',
    path: 'phone/user/add_problem',
    async act(page) {
      await page.fill('.ask input', '什么时候发货？');
      await page.click('text=发送');
      await page.waitForFunction(() => document.querySelector<HTMLInputElement>('.ask input')?.value === '');
    },
    seen: '什么时候发货？',
    holds: () => problems(mall).filter(({ content }) => content === '什么时候发货？').length === 1,
  },
];

test('what the mall has done is done, also when nobody hears of it', async () => {
  for (const { what, address, path, isLostOnce, act, seen, holds } of journeys) {
    const page = await shop.visit('browser', address(), 'member');
    shop.mall.next(path, { lose: true, ...(!isLostOnce && { always: true }) });
    await Promise.all([page.waitForSelector(`text="${seen}"`), act(page)]);
    assert(holds(), what);
    shop.mall.next(path);
    await page.context().close();
  }
});
