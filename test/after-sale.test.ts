/*
 * Follows goods on their way back: return, exchange, refusal, refund before sending, and vouchers
 * used at a merchant. The member acts through pages or direct requests, the merchant through the
 * back-office, and the results are read from the mall's own objects. Those objects change in
 * place, so a balance is copied before the step that alters it. Back-office steps name no case,
 * which makes the order of requests and answers matter. The tests share one shop and one member,
 * and each takes an order in a different state.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { casesOf } from '../mall/data/after-sale';
import { allOrders, type PlacedOrder } from '../mall/data/orders';
import { vouchersOf } from '../mall/data/vouchers';
import { signedIn } from '../mall/visit';
import { addressIn, arriveAt, logIn, openSharedShop, told } from './browser';

const shop = await openSharedShop();
/**
 * This is the mall's own object, not a snapshot: user_balance read later shows what has happened
 * since.
 */
const own = shop.member();

/** A paid order of the member: 1 not sent yet, 2 sent, 4 completed. */
const orderIn = (state: number) =>
  allOrders(shop.mall.mall).find(
    ({ user_id, order_state, order_transaction_state }) =>
      user_id === own.id && order_state === state && order_transaction_state === 2,
  ) as PlacedOrder;

/**
 * Undefined as long as the member has no case.
 */
const newestCase = () => casesOf(shop.mall.mall, own)[0];

const picture = { name: 'broken.png', mimeType: 'image/png', buffer: Buffer.from('a picture') };

/** A merchant takes a step, from the menu beside the phone. */
const merchant = (phone: Page, step: string) =>
  Promise.all([phone.waitForResponse('**/back-office/**'), phone.click(`aside button:text-is("${step}")`)]);

test('goods that have arrived go back, and what was paid for them comes back', async () => {
  const order = orderIn(2);
  // Shares its object with the order, so the amounts set below are what the mall refunds, and the
  // line's state can be read after the request.
  const [line] = order.product_list;
  assert(line);
  Object.assign(line, { product_actual_money: 120.5, product_integral: 8 });
  // Plain numbers, copied before the refund changes the member.
  const [balance, packets] = [own.user_balance, own.user_integral];

  const phone = await shop.visit('app', `order_detail.html?order_number=${order.order_number}`, 'member');
  const detail = await arriveAt(phone, `order_detail.html?order_number=${order.order_number}`);
  await detail.click('text=退款');
  await (await arriveAt(phone, 'refundChoose.html')).click('text=退货退款');
  const form = await arriveAt(phone, 'refund.html?order_back_type=1');
  await form.click('text=提交');
  await told(form, '请选择退货原因');
  await form.click('text=选择退款原因');
  await form.click('text=质量问题');

  // One of the pictures doesn't arrive: it stays, and is sent again.
  await phone.context().route('http://upload.localhost*/**', (route) => route.abort(), { times: 1 });
  // Two uploads start and the route aborts a single request, so one picture arrives and the other
  // offers the retry.
  await form.setInputFiles('input[type=file]', [picture, picture]);
  await form.click('text=点击重试');
  await form.waitForSelector('text=点击重试', { state: 'detached' });
  // The refusal holds for one request. The form has to survive it, since the second click sends
  // the same entries.
  shop.mall.next('phone/order/add_order_service', { refuse: '系统繁忙' });
  await form.click('.send');
  await told(form, '系统繁忙');
  await form.click('.send');
  await arriveAt(phone, 'order.html?key=0');

  const found = newestCase();
  assert(found);
  // The names of the pictures are joined by commas; two parts mean that the retried one was
  // included once.
  assert.equal(found.reason_image.split(',').length, 2);
  assert.deepEqual([found.order_back_state, line.order_back_state], [1, 1]);

  // The merchant has to agree before the page offers to enter the parcel.
  await merchant(phone, 'Agree to case');
  // The detail page takes the number of the case in place of the order's when mode=return is set.
  const address = `order_detail.html?order_number=${found.service_number}&mode=return`;
  await phone.goto(addressIn('app', address, shop.mall.port).whole);
  await (await arriveAt(phone, address)).click('text=我已寄出，点击填写物流单号');
  const parcel = await arriveAt(phone, `refundLogistic.html?service_num=${found.service_number}`);
  // Part of a name isn't enough. Choosing from the list completes it, and further down a full name
  // typed by hand is accepted too.
  await parcel.fill('[aria-label=物流公司]', '中通');
  await parcel.click('text=提交');
  await told(parcel, '请填写正确的物流公司名称');
  await parcel.click('.couriers >> text=中通快递');
  await parcel.fill('[aria-label=物流单号]', '7300112233');
  // A message that its page takes along nobody has read.
  await parcel.evaluate(() => {
    // The observer notes text that is removed while the page still lives, and localStorage carries
    // it to the next page. If the page went away with the message still showing, nothing would be
    // noted and the check below would fail.
    const note = (changes: MutationRecord[]) => {
      for (const { removedNodes } of changes)
        for (const { textContent } of removedNodes) localStorage.faded = textContent;
    };
    new MutationObserver(note).observe(document.body, { childList: true });
  });
  await parcel.click('text=提交');
  const cases = await arriveAt(phone, 'order.html?key=5');
  assert.equal(await cases.evaluate(() => localStorage.faded), '您的退货信息填写成功!');
  await cases.click('text=查看详情');
  const waiting = await arriveAt(phone, address);
  await waiting.waitForSelector('text=中通快递 ： 7300112233');
  // The number stays, but another courier has the parcel.
  await waiting.click('text=修改退货物流');
  const corrected = await arriveAt(phone, `refundLogistic.html?service_num=${found.service_number}`);
  await corrected.fill('[aria-label=物流公司]', '圆通速递');
  shop.mall.next('phone/order/update_order_service', { refuse: '系统繁忙' });
  await corrected.click('text=提交');
  await told(corrected, '系统繁忙');
  await corrected.click('text=提交');
  await arriveAt(phone, 'order.html?key=5');
  assert.equal(found.logistics_name, '圆通速递');

  await merchant(phone, 'Parcel is back');
  assert.equal(found.order_back_state, 4);
  // Rounding to cents removes binary remainders: 0.1 + 0.2 gives 0.30000000000000004, times 100
  // and rounded 30, so 0.3.
  assert.equal(own.user_balance, Math.round((balance + 120.5) * 100) / 100);
  assert.equal(own.user_integral, packets + 8);
  assert.equal(order.order_state, 3, 'nothing of the order is left');
});

test('goods of a completed order are exchanged, or the merchant refuses', async () => {
  const order = orderIn(4);
  const [line] = order.product_list;
  assert(line);
  const page = await shop.visit('browser', 'index.html', 'member');
  const open = (address: string) => page.goto(addressIn('browser', address, shop.mall.port).whole);
  const ask = await signedIn(shop.mall);
  // Opens a case for an exchange through the pages and returns its number. It can run again for
  // the same line once the earlier case is finished.
  const request = async () => {
    await open(`order_detail.html?order_number=${order.order_number}`);
    await page.click('.order-goods li:first-child .after-sale');
    await page.click('text=申请换货');
    await page.waitForSelector('textarea');
    // In another tab, other goods are chosen.
    const others = JSON.stringify({ ...line, product_name: '另一件商品' });
    // The name is handed over as an argument, because a function that runs in the page can't see
    // the variables of the test.
    await page.evaluate((others) => localStorage.setItem('refundOrderInfo', others), others);
    await page.reload();
    // After the reload the form still shows its own goods and not those of the other tab.
    await page.waitForSelector(`h2:text-is("${line.product_name}")`);
    await page.click('text=提交');
    await told(page, '请输入换货原因');
    await page.fill('textarea', '颜色和图片不一样');
    await page.click('text=提交');
    await page.waitForURL('**/order.html?key=0');
    // There is nothing left to choose on the way back.
    await page.goBack();
    await page.waitForURL('**/order_detail.html?*');
    return newestCase()?.service_number;
  };
  const see = async (number?: string) => {
    await open(`order_detail.html?order_number=${number}&mode=return`);
    await page.waitForSelector('text=退款编号');
    return page.innerText('#page');
  };

  const number = await request();
  // The steps build on each other: agree, the member's parcel, receive, then exchange.
  await ask('back-office/answer-case', { step: 'agree' });
  const back = {
    service_number: number ?? '',
    logistics_name: '顺丰速运',
    logistics_number: 'SF1',
    logistics_code: 'SF',
  };
  assert.equal((await ask('phone/order/update_order_service', back)).status, '0');
  await ask('back-office/answer-case', { step: 'receive' });
  const balance = own.user_balance;
  await ask('back-office/answer-case', { step: 'exchange' });
  // The s flag lets the dots run across line breaks, as the two passages stand far apart on the
  // page.
  assert.match(await see(number), /您的商品换货成功.*商家发货物流\s+顺丰速运 ： SF\d+/s);
  assert.equal(own.user_balance, balance, 'other goods come back, no money');

  const second = await request();
  assert.notEqual(second, number);
  await ask('back-office/answer-case', { step: 'refuse' });
  const text = await see(second);
  assert.match(text, /商家拒绝您的换货申请\s+商家退款说明：商品已拆封/);
  // After a refusal there is nothing to send, so neither an address nor a way to enter a parcel
  // may appear.
  assert.doesNotMatch(text, /收货人|我已寄出|请填写真实的退货物流信息/);
});

test('the mall opens a case only for what it offers, once, and reckons the sums itself', async () => {
  const order = orderIn(1);
  const [line] = order.product_list;
  assert(line);
  const [member, stranger] = [await signedIn(shop.mall), await signedIn(shop.mall, '13600010003')];
  // A valid request except for its sums, which are far too high and must not be what is paid out.
  const usual = {
    order_number: order.order_number,
    order_back_type: 2,
    user_reason: '不想要了',
    back_money: 99999,
    back_integral: 99999,
    product_number: line.product_number,
    product_id: line.product_id,
    product_attribute: line.product_attribute,
  };
  // The order counts: the fifth entry is accepted, with an empty message, and the same request
  // after it fails because the case now exists. The four before it must leave no case behind.
  const cases: [fields: object, refusal: string, as?: typeof member][] = [
    [{}, '订单不存在', stranger],
    [{ order_back_type: 3 }, '该商品不支持此售后服务'],
    [{ user_reason: ' ' }, '请填写申请原因'],
    [{ product_number: 50 }, '商品数量不正确'],
    [{}, ''],
    [{}, '该商品已申请过售后'],
  ];
  // Each entry overrides single fields of the usual request, and without a third element the
  // member himself asks.
  for (const [fields, refusal, as = member] of cases)
    assert.equal((await as('phone/order/add_order_service', { ...usual, ...fields })).errMsg, refusal);

  const { user_balance } = own;
  await member('back-office/answer-case', { step: 'agree' });
  // What comes back is the amount of the line, not the 99999 that was asked for.
  assert.equal(own.user_balance, Math.round((user_balance + line.product_actual_money) * 100) / 100);
  assert.equal(
    (await member('back-office/answer-case', { step: 'agree' })).status,
    '1',
    'it comes back once',
  );
});

test('a voucher is used at its merchant once, by whoever comes first', async () => {
  const [first, many] = vouchersOf(shop.mall.mall, own);
  assert(first?.userOperatGrade && many);
  // Looks the voucher up by its id at each call, so the answer is the present state.
  const stateOf = (id: number) => vouchersOf(shop.mall.mall, own).find((voucher) => voucher.id === id)?.state;
  const owner = shop.mall.mall.members.get(first.userOperatGrade.userId);
  assert(owner);

  // The merchant opens what the code says, in a browser of his own.
  const page = await shop.visit('browser', `verify.html`, 'member');
  await page.click(`text=${first.title}`);
  const code = await page.getAttribute('.code img', 'src');
  // The picture's address carries the link itself in base64url after codes/, so the test can
  // follow it without reading the picture.
  const link = new URL(Buffer.from(code?.match(/codes\/([\w-]+)/)?.[1] ?? '', 'base64url').toString());
  assert.equal(link.searchParams.get('id'), String(first.id));
  // Each scan has a visitor of its own, already logged in: the init script fills localStorage
  // before the scripts of the page run.
  const scan = async (account: string) => {
    const visitor = await shop.newVisitor('browser');
    const records = await logIn(shop.mall, { account, password: 'lumvia2027' });
    await visitor.addInitScript((records) => {
      for (const { name, value } of records) localStorage.setItem(name, value);
    }, records);
    await visitor.goto(link.href);
    return visitor;
  };
  // Another member's scan must be turned away and leave the voucher unused for the right merchant.
  await (await scan('13600010003')).waitForSelector('text=提示：二维码非此商家，请点击返回键重新扫码');
  const merchant = await scan(owner.user_account);
  await merchant.click('text=确认核销');
  await merchant.waitForURL('**/index.html');
  assert.equal(stateOf(first.id), 1);

  // The member's page doesn't know yet.
  await page.click('text=确认核销');
  await page.click('text=确定');
  await told(page, '该券已核销');
  assert.equal(await page.innerText('button:disabled'), '已核销');
  await page.click('[aria-label=返回]');
  await page.waitForSelector(`text=${many.title}`);
  // The used voucher has left the list, while the other one is still there.
  assert.equal(await page.isVisible(`text=${first.title}`), false);
});
