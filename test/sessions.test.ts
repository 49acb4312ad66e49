import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { problems } from '../mall/answers/account/questions';
import { payouts } from '../mall/answers/wallet/payout';
import { allOrders } from '../mall/data/orders';
import { addressIn, arriveAt, openSharedShop, submitLogin, told } from './browser';

const shop = await openSharedShop();

const open = (page: Page, address: string) => page.goto(addressIn('browser', address, shop.mall.port).whole);

/** Another member signs in in a second window of the same browser. */
async function signInBeside(page: Page, account: string): Promise<Page> {
  const other = await page.context().newPage();
  await open(other, 'setting.html');
  await other.click('text=退出当前账户');
  await other.click('#dialog .answers >> text=确定');
  await submitLogin(await arriveAt(other, 'login.html'), { account });
  await arriveAt(other, 'index.html');
  return other;
}

test('what a member has typed never reaches the record of another who has signed in beside him', async () => {
  const page = await shop.visit('browser', 'binding.html?type=3', 'member');
  const fill = async () => {
    await page.fill('[aria-label="账号"]', 'xiaoman@example.com');
    await page.fill('[aria-label="姓名"]', '林小满');
    await page.fill('[aria-label="身份证号"]', '330106199002281234');
  };
  await fill();
  await signInBeside(page, '13600010002');
  const asked = shop.asked('phone/payment/find_payment').length;
  await Promise.all([
    page.waitForEvent('load'),
    page.click('text=确定').then(() => told(page, '登录账号已变更')),
  ]);
  assert.equal(await page.inputValue('[aria-label="账号"]'), '');
  // Only the new page has asked.
  assert.equal(shop.asked('phone/payment/find_payment').length, asked + 1);
  assert.deepEqual(payouts(shop.mall.mall).accounts, new Map());

  // The page is his now.
  await fill();
  await page.click('text=确定');
  await page.waitForSelector('text=提交成功');
  assert.deepEqual([...payouts(shop.mall.mall).accounts.keys()], [2]);
});

test('a record that arrives late is not stored for another member, nor for a guest', async () => {
  const page = await shop.newVisitor('browser', 'member');
  const stored = (tab: Page) =>
    tab.evaluate(() => JSON.parse(localStorage.getItem('phoneUser') ?? 'null')?.user_id);
  const openSlowly = async () => {
    let answer = () => {};
    const after = new Promise<void>((resolve) => {
      answer = resolve;
    });
    shop.mall.next('phone/password/find_user_byid', { after });
    const asked = page.waitForRequest(/find_user_byid/);
    await open(page, 'personal.html');
    await asked;
    return answer;
  };
  let answer = await openSlowly();
  const isRenewed = page.waitForEvent('load');
  const other = await signInBeside(page, '13600010002');
  answer();
  await told(page, '登录账号已变更');
  assert.equal(await stored(other), 2);

  await isRenewed;
  answer = await openSlowly();
  await open(other, 'setting.html');
  await other.click('text=退出当前账户');
  await other.click('#dialog .answers >> text=确定');
  await arriveAt(other, 'login.html');
  const arrived = page.waitForResponse(/find_user_byid/);
  answer();
  await (await arrived).finished();
  await page.waitForTimeout(100);
  assert.equal(await other.evaluate(() => localStorage.getItem('phoneUser')), null);
});

/** The mall has ended the session when the form is sent. */
async function sendTooLate(page: Page, button: string): Promise<void> {
  // What is on its way would notice it first.
  await page.waitForLoadState('networkidle');
  shop.mall.mall.sessions.clear();
  await page.click(button);
  await page.waitForURL(/login\.html\?redirect=/);
}

const textIn = (page: Page, label: string) => page.inputValue(`[aria-label="${label}"]`);

test('whoever has to sign in again while he saves an address finds all that he typed, once', async () => {
  const page = await shop.visit('browser', 'makeAddress.html?id=-2', 'member');
  const typed = { 详细地址: '文三路 398 号', 收货人: '小满', 手机号码: '13900010099' };
  for (const [label, text] of Object.entries(typed)) await page.fill(`[aria-label="${label}"]`, text);
  await page.click('text=请选择地区');
  for (const name of ['浙江省', '杭州市', '西湖区']) await page.click(`.entries >> text=${name}`);
  await sendTooLate(page, 'text=保存地址');
  await submitLogin(page);
  await page.waitForSelector('text=浙江省 杭州市 西湖区');
  for (const [label, text] of Object.entries(typed)) assert.equal(await textIn(page, label), text);

  await page.reload();
  await page.waitForSelector('text=请选择地区');
  assert.equal(await textIn(page, '收货人'), '');
});

test('the number of an ID waits in its own tab only, and for nobody else', async () => {
  const page = await shop.visit('browser', 'binding.html?type=3', 'member');
  const fill = async () => {
    await page.fill('[aria-label="账号"]', 'xiaoman@example.com');
    await page.fill('[aria-label="姓名"]', '林小满');
    await page.fill('[aria-label="身份证号"]', '330106199002281234');
  };
  const typed = async () => [
    await textIn(page, '账号'),
    await textIn(page, '姓名'),
    await textIn(page, '身份证号'),
  ];
  await fill();
  await sendTooLate(page, 'text=确定');
  const shared = await page.evaluate(() => JSON.stringify(localStorage));
  assert.match(shared, /林小满/);
  assert.doesNotMatch(shared, /330106|xiaoman@/);
  await submitLogin(page);
  await page.waitForURL(/binding/);
  assert.deepEqual(await typed(), ['xiaoman@example.com', '林小满', '330106199002281234']);

  await sendTooLate(page, 'text=确定');
  await submitLogin(page, { account: '13600010003' });
  await page.waitForURL(/binding/);
  assert.deepEqual(await typed(), ['', '', '']);
  assert.doesNotMatch(
    await page.evaluate(() => JSON.stringify([localStorage, sessionStorage])),
    /小满|330106/,
  );
});

test('a review waits with its pictures, and is sent with them', async () => {
  const { mall } = shop.mall;
  const order = allOrders(mall).find(
    ({ order_state, order_evaluate_state }) => order_state === 4 && !order_evaluate_state,
  );
  assert(order);
  const page = await shop.visit('browser', 'order.html?key=4', 'member');
  await page.click('.order-card >> text="评价"');
  const blocks = page.locator('fieldset');
  await blocks.first().waitFor();
  for (const text of await blocks.locator('textarea').all()) await text.fill('很好用，下次还来');
  await blocks.first().locator('[aria-label^="4 星"]').click();
  const picture = (name: string) => ({ name, mimeType: 'image/png', buffer: Buffer.from(name) });
  await blocks
    .first()
    .locator('[aria-label=添加图片]')
    .setInputFiles([picture('a.png'), picture('b.png')]);
  await sendTooLate(page, 'text=发布');
  await submitLogin(page);
  await page.waitForURL(/goodComments/);
  await page.waitForSelector('[aria-label="查看图片 2"]');
  await page.click('text=发布');
  await page.click('[aria-label=收下红包]');

  const [line] = order.product_list;
  const review = mall.reviews.find(
    ({ order_number, product_id }) => order_number === order.order_number && product_id === line?.product_id,
  );
  assert.deepEqual([review?.comment_points, review?.order_product.length], [4, 2]);
});

test('an exchange waits with its reason and a picture that the object store has already', async () => {
  const order = allOrders(shop.mall.mall).find(
    ({ user_id, order_state }) => user_id === 1 && order_state === 4,
  );
  const page = await shop.visit('browser', 'rule.html', 'member');
  await page.evaluate((line) => localStorage.setItem('refundOrderInfo', JSON.stringify(line)), {
    ...order?.product_list[0],
    order_number: order?.order_number,
  });
  const uploaded: string[] = [];
  page.on('request', (request) => {
    if (request.method() === 'POST' && request.url().includes('upload.localhost'))
      uploaded.push(request.url());
  });
  await open(page, 'refund.html?order_back_type=3');
  await page.fill('textarea', '尺寸不合适');
  const picture = { name: 'a.png', mimeType: 'image/png', buffer: Buffer.from('a') };
  await Promise.all([
    page.waitForResponse('http://upload.localhost*/**'),
    page.setInputFiles('input[type=file]', picture),
  ]);
  await page.waitForSelector('.picture-strip [role=progressbar]', { state: 'detached' });
  await sendTooLate(page, 'button:text("提交")');
  await submitLogin(page);
  await page.waitForSelector('[aria-label="查看图片 1"]');
  assert.equal(await page.inputValue('textarea'), '尺寸不合适');
  await page.click('button:text("提交")');
  await page.waitForSelector('text=您的换货申请提交成功');
  assert.match(shop.asked('phone/order/add_order_service').at(-1)?.params.reason_image ?? '', /^http/);
  assert.equal(uploaded.length, 1);
});

test('what the mall has done without an answer is not done again after signing in', async () => {
  const page = await shop.visit('browser', 'feedback.html', 'member');
  await page.getByLabel('您的建议').fill('包裹压坏了');
  shop.mall.next('phone/user/add_problem', { lose: true, always: true });
  await page.click('text=提交');
  await told(page, '网络异常，请稍后再试');
  shop.mall.next('phone/user/add_problem');
  await sendTooLate(page, 'text=提交');
  await submitLogin(page);
  await page.waitForSelector('text=5/500');
  await page.click('text=提交');
  await page.waitForSelector('text=提交成功');
  assert.equal(problems(shop.mall.mall).filter(({ content }) => content === '包裹压坏了').length, 1);
});

test('a photo that a member has chosen for his profile waits as well', async () => {
  const page = await shop.visit('browser', 'modifyPicture.html', 'member');
  const drawing = '<svg xmlns="http://www.w3.org/2000/svg" width="300" height="300"><circle r="99"/></svg>';
  const photo = { name: 'me.svg', mimeType: 'image/svg+xml', buffer: Buffer.from(drawing) };
  await page.setInputFiles('input[type=file]', photo);
  await page.waitForSelector('.stage img');
  await sendTooLate(page, 'text=/^保存$/');
  await submitLogin(page);
  await page.waitForSelector('.stage img[src^="blob:"]');
  await page.click('text=/^保存$/');
  await page.waitForURL(/amendUserInfo/);
});
