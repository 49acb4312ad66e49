import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { ledgerOf, moveBalance, payGoods, refundGoods } from '../mall/data/ledger';
import { signedIn } from '../mall/visit';
import type { Commission } from '../src/wallet/commissions';
import {
  addressIn,
  answer,
  arriveAt,
  frontFrame,
  openSharedShop,
  pressBack,
  type Setting,
  sees,
  submitLogin,
  told,
  until,
} from './browser';

const shop = await openSharedShop();
const payPassword = '202718';

async function fillTransfer(page: Page, { number = '', account = '' }): Promise<void> {
  await page.fill('.amount input', number);
  if (account) await page.fill('[placeholder="请输入转出账号"]', account);
  await page.click('text=检测账号');
  await page.fill('[aria-label="二级密码"]', payPassword);
}

test('cash goes once, to the member who was seen, and every page shows what is left', async () => {
  const own = shop.member();
  const payee = shop.member(10);
  const before = [own.user_balance, payee.user_balance];
  const page = await shop.visit('browser', 'cash.html', 'member');

  // Another account is typed while the mall still looks for the first.
  let find = () => {};
  shop.mall.next('phone/password/find_user_byuserphone', {
    after: new Promise<void>((resolve) => {
      find = resolve;
    }),
  });
  await fillTransfer(page, { number: '100', account: '13710010001' });
  await page.fill('[placeholder="请输入转出账号"]', payee.user_account);
  find();
  await page.click('text=确定');
  await told(page, '请先检测转出账号是否存在!');
  assert.equal(await page.locator('.payee').count(), 0);
  await page.click('text=检测账号');
  await page.waitForSelector(`.payee >> text=${payee.user_name}`);
  await page.waitForSelector('.follows >> text=￥105.00');

  await page.click('text=确定');
  await page.dblclick('#dialog:has-text("￥105.00") .answers >> text=确定');
  await page.waitForSelector(`.movement:has-text("${payee.user_account}") >> text=-100.00`);
  await page.waitForSelector('.balance-left >> text=221.50');
  assert.deepEqual(
    [own.user_balance, payee.user_balance],
    [(before[0] as number) - 105, (before[1] as number) + 100],
  );
  assert.deepEqual(
    [own, payee].map((member) => ledgerOf(member, 'user_balance')[0]?.number),
    [-105, 100],
  );
  const copies = await page.evaluate(() => [
    localStorage.user_balance,
    JSON.parse(localStorage.phoneUser).user_balance,
  ]);
  assert.deepEqual(copies, ['221.5', 221.5]);
});

/** A member who has 1000 yuan, on the page from which he gives cash to another one. */
async function giver() {
  const own = shop.member();
  own.user_balance = 1000;
  const payee = shop.member(10);
  const page = await shop.visit('browser', `cash.html?phone=${payee.user_account}`, 'member');
  const send = async (sum = '200', password = payPassword, window = page) => {
    await window.click('text=余额转出 >> nth=0');
    await window.waitForSelector(`.payee >> text=${payee.user_name}`);
    await window.fill('.amount input', sum);
    await window.fill('[aria-label="二级密码"]', password);
    await window.click('button[type=submit]');
    await window.click('#dialog .answers >> text=确定');
  };
  return { own, payee, page, send };
}

test('a transfer of which only a refusal is heard is not taken twice', async () => {
  const { own, page, send } = await giver();
  // The browser has sent the form again by itself, and the mall was too busy for that one.
  shop.mall.next('phone/huzhuan/add_hu_zhuan_je', { lose: true, refuse: '系统繁忙' });
  await send();
  await told(page, '系统繁忙');
  assert.equal(own.user_balance, 790);
  await send();
  await page.click('#dialog:has-text("只执行了一次") >> text=查看记录');
  await page.waitForSelector('.balance-left >> text=790.00');
  // What was rightly refused is sent again without a question.
  await send('100', '111111');
  await told(page, '支付密码不正确');
  await send('100');
  await told(page, '余额转出成功!');
  await page.waitForSelector('.balance-left >> text=685.00');
  assert.equal(own.user_balance, 685);
});

test('a transfer without an answer leads to the records, and is not sent twice', async () => {
  const { own, payee, page, send } = await giver();
  shop.mall.next('phone/huzhuan/add_hu_zhuan_je', { lose: true, always: true });
  await send();
  await page.waitForSelector('#dialog >> text=余额可能已经转出');
  assert.equal(await page.inputValue('.amount input'), '');
  await page.click('#dialog >> text=查看记录');
  await page.waitForSelector('.movement >> text=-200.00');
  shop.mall.next('phone/huzhuan/add_hu_zhuan_je');
  await send();
  await page.click('#dialog:has-text("只执行了一次") >> text=查看记录');
  await until('the balance', () => own.user_balance === 790);
  // He has read of it, and wants another one.
  await page.goto(`${shop.mall.url}/dist/cash.html?phone=${payee.user_account}`);
  await send();
  await page.click('#dialog:has-text("只执行了一次") >> text=再来一次');
  await told(page, '余额转出成功!');
  assert.equal(own.user_balance, 580);

  // He leaves before the answer, and mistypes his password while the first try is still on its way.
  const path = 'phone/huzhuan/add_hu_zhuan_je';
  const cases: [sum: string, isLate: boolean, left: number, turnsAway?: true][] = [
    ['300', false, 685],
    ['400', true, 580],
    ['500', true, 475, true],
  ];
  for (const [sum, isLate, left, turnsAway] of cases) {
    own.user_balance = 1000;
    let arrive = () => {};
    const after = new Promise<void>((resolve) => {
      arrive = resolve;
    });
    await page.goto(`${shop.mall.url}/dist/cash.html?phone=${payee.user_account}`);
    shop.mall.next(path, { after });
    const before = shop.asked(path).length;
    await send(sum);
    await until('the first try', () => shop.asked(path).length > before);
    await page.reload();
    await send(sum, '111111');
    await told(page, '支付密码不正确');
    if (!isLate) arrive();
    await send(sum);
    const notice = '#dialog:has-text("只执行了一次")';
    if (turnsAway) {
      // Nor has he read of it when he loads the page again.
      await page.waitForSelector(`${notice} .answers >> text=确定`);
      await page.reload();
      await send(sum);
    }
    const isNews = isLate && !turnsAway;
    await page.click(`${notice} >> text=${isNews ? '确定' : '知道了'}`);
    if (isNews) await told(page, '余额转出成功!');
    arrive();
    await page.goto(`${shop.mall.url}/dist/cash.html?key=1`);
    await page.waitForSelector(`.balance-left >> text=${left}.00`);
    assert.equal(own.user_balance, left);
  }
});

test('what is in doubt in one window stays so, whatever is read in another', async () => {
  const { own, page, send } = await giver();
  const path = 'phone/huzhuan/add_hu_zhuan_je';
  const isInDoubt = async (window: Page) => {
    await window.waitForSelector('#dialog >> text=余额可能已经转出');
    await window.click('#dialog >> text=知道了');
    shop.mall.next(path);
  };
  shop.mall.next(path, { drop: true, always: true });
  await send();
  await isInDoubt(page);
  await send();
  const notice = '#dialog:has-text("只执行了一次")';
  await page.waitForSelector(`${notice} .answers >> text=确定`);

  // Before he has read so, he wants another one elsewhere.
  const other = await page.context().newPage();
  await other.goto(page.url());
  await send('200', payPassword, other);
  await other.waitForSelector(`${notice} >> text=再来一次`);
  shop.mall.next(path, { lose: true, always: true });
  await other.click(`${notice} >> text=再来一次`);
  await isInDoubt(other);
  await page.click(`${notice} .answers >> text=确定`);
  await told(page, '余额转出成功!');
  await send('200', payPassword, other);
  await other.waitForSelector(`${notice} >> text=再来一次`);
  assert.equal(own.user_balance, 580);
});

test('who has to sign in again sends his cash then, and reads of no other transfer', async () => {
  const own = shop.member();
  own.user_balance = 1000;
  const payee = shop.member(10);
  const page = await shop.visit('browser', 'cash.html', 'member');
  const send = async () => {
    await fillTransfer(page, { number: '300', account: payee.user_account });
    await page.waitForSelector('.payee');
    await page.click('button[type=submit]');
    await page.click('#dialog .answers >> text=确定');
  };
  shop.mall.next('phone/huzhuan/add_hu_zhuan_je', { refuse: '请重新登录', status: '-999' });
  await send();
  await arriveAt(page, 'login.html?redirect=cash.html');
  await submitLogin(page);
  await arriveAt(page, 'cash.html');
  await send();
  await told(page, '余额转出成功!');
  assert.equal(own.user_balance, 685);

  // Somebody else's phone has spent the rest.
  own.user_balance = 20;
  await page.click('text=余额转出 >> nth=0');
  await send();
  await told(page, '余额不足');
  await page.click('text=互转记录');
  await page.waitForSelector('.balance-left >> text=20.00');
});

test('red packets go as far as they reach, and only as the rule allows', async () => {
  const own = shop.member();
  const payee = shop.member(10);
  const before = payee.user_integral;
  own.user_integral = 88;
  const page = await shop.visit('browser', 'integral.html', 'member');
  const tries: [number: string, refusal: string][] = [
    ['90', '转出红包不能大于你的红包余额(88)!'],
    ['15.5', '转出红包可以是10的倍数且必须在10~1000之间!'],
  ];
  for (const [number, refusal] of tries) {
    await fillTransfer(page, { number, account: payee.user_account });
    await page.waitForSelector('.payee');
    await page.click('button[type=submit]');
    await told(page, refusal);
  }
  await page.fill('.amount input', '30');
  await page.click('button[type=submit]');
  await page.click('#dialog:has-text("其中1.5红包为手续费") .answers >> text=确定');
  await page.waitForSelector('.balance-left >> text=57');
  assert.deepEqual([own.user_integral, payee.user_integral], [57, before + 30]);
});

test('a payout is held back, paid or returned, and goes to the account of now', async () => {
  const own = shop.member();
  own.user_balance = 500;
  const ask = await signedIn(shop.mall);
  const account = {
    user_id: own.id,
    pay_type: 3,
    pay_account: 'lin@example.com',
    fullname: '林小满',
    idcard: '330106',
  };
  const page = await shop.visit('browser', 'withdrawal.html', 'member');
  await page.click('text=选择提现账户');
  await page.waitForSelector('#dialog >> text=去绑定');
  await page.click('#dialog >> text=知道了');
  await ask('phone/payment/add_payment', account);

  const request = async (number: string) => {
    await page.fill('.amount input', number);
    await page.click('.payout-account');
    await page.click('.choose-one >> text=支付宝');
    await page.waitForSelector('text=账号：lin@example.com');
    await page.fill('[aria-label="二级密码"]', payPassword);
    await page.dblclick('button[type=submit]');
    await page.waitForSelector('.tab[aria-current] >> text=提现记录');
  };
  await request('120.5');
  await page.waitForSelector('.movement:has-text("待审核") >> text=-120.50');
  await page.click('text=用户提现');
  await request('100');
  assert.equal(own.user_balance, 279.5);
  await ask('back-office/review-payout', { step: 'approve' });
  await ask('back-office/review-payout', { step: 'refuse' });
  assert.equal(own.user_balance, 379.5);

  const ledger = await shop.visit('browser', 'wallet.html?type=amount&param=1', 'member');
  await ledger.waitForSelector('.movement:has-text("提现（成功）") >> text=-120.50');
  await ledger.waitForSelector('.movement:has-text("提现（失败）") >> text=+100.00');
});

test('money is paid out to each kind of account, to WeChat as it knows the member there', async () => {
  const own = shop.member();
  own.user_balance = 500;
  const ask = await signedIn(shop.mall);
  for (const pay_type of [1, 2, 4]) {
    const more = { bank: '中国工商银行', bank_code: 'ICBC', deposit_bank: '西湖支行', idcard: '330106' };
    await ask('phone/payment/add_payment', {
      user_id: own.id,
      pay_type,
      pay_account: `account-${pay_type}`,
      fullname: '林小满',
      ...more,
    });
  }
  const cases: [Setting, name: string, pay_type: string][] = [
    ['browser', '银行卡', '1'],
    ['browser', '微信', '2'],
    ['app', '微信', '4'],
  ];
  for (const [setting, name, pay_type] of cases) {
    const page = await shop.visit(setting, 'withdrawal.html', 'member');
    const form = await arriveAt(page, 'withdrawal.html');
    await form.fill('.amount input', '10');
    await form.click('.payout-account');
    await form.click(`.choose-one >> text=${name}`);
    await form.fill('[aria-label="二级密码"]', payPassword);
    await form.click('button[type=submit]');
    await told(form, '提现申请成功');
    const sent = shop.asked('phone/withdraw/add_withdraw').pop()?.params;
    assert.deepEqual([sent?.pay_type, sent?.source_user_account], [pay_type, `account-${pay_type}`]);
  }
  assert.equal(own.user_balance, 470);
});

test('contribution becomes cash at the ratio of now, or goes to another member', async () => {
  const own = shop.member(4);
  const { user_balance, user_contribute } = own;
  const payee = shop.member(10);
  const before = payee.user_contribute;
  const page = await shop.newVisitor('browser');
  // The page is open since before the ratio and the fee have changed.
  const ask = await signedIn(shop.mall, own.user_account);
  const beforeThat = {
    'phone/configure/find_configure_contribute': { contributeBalance: 0.06 },
    'phone/huzhuan/yzhzcs': { hz_money: 1 },
  };
  for (const [path, rule] of Object.entries(beforeThat)) {
    const { data, ...rest } = await ask<object>(path, { je_jf_type: 4 });
    const json = { ...rest, data: { ...data, ...rule } };
    await page.route(`**/${path}.shtml*`, (route) => route.fulfill({ json }));
  }
  await page.goto(addressIn('browser', 'exchange.html', shop.mall.port).whole);
  await submitLogin(page, { account: own.user_account });

  await page.fill('.amount input', '200');
  await page.waitForSelector('.follows >> text=12.00');
  await page.unrouteAll();
  await page.click('button[type=submit]');
  await told(page, '兑换比例已更新，请核对后再提交');
  await page.waitForSelector('.follows >> text=10.00');
  await page.click('button[type=submit]');
  await told(page, '兑换成功');
  assert.deepEqual([own.user_balance, own.user_contribute], [user_balance + 10, user_contribute - 200]);
  await page.waitForSelector(`.purse >> text=${own.user_contribute}`);

  await page.click('text=账户转赠');
  const gift = page.locator('.tab-pager > section:not([inert])');
  await gift.locator('[placeholder="请输入对方账户"]').fill(payee.user_account);
  await gift.locator('text=检测账号').click();
  await gift.locator('.payee').waitFor();
  await gift.locator('.amount input').fill('100');
  await gift.locator('[aria-label="二级密码"]').fill(payPassword);
  await gift.locator('button[type=submit]').click();
  await page.click('#dialog:has-text("￥2.00为手续费") .answers >> text=确定');
  await told(page, '转赠成功');
  assert.deepEqual([own.user_contribute, payee.user_contribute], [user_contribute - 300, before + 98]);
});

test('a top-up raises cash and goods balance once the mall has the money, whatever the phone says', async () => {
  const own = shop.member();
  const topUp = async (setting: Setting, way: string, button: string) => {
    const page = await shop.visit(setting, 'pubIndex.html?p=moneybag&done=recharge', 'member');
    const form = await arriveAt(page, 'pubIndex.html?p=moneybag&done=recharge');
    await form.fill('.other-sum input', '750');
    await form.click('text=充值余额');
    await told(form, '充值金额必须是500的倍数');
    await form.click('text=1000元');
    await form.click(`text=${way}`);
    await form.click('text=充值余额');
    await answer(page, button);
    return page;
  };
  const balances = () => [own.user_balance, own.goods_balance];
  Object.assign(own, { user_balance: 600, goods_balance: 0 });
  await sees(await topUp('app', '微信充值', '取消'), '用户中途取消');
  await sees(await topUp('app', '支付宝充值', '支付失败'), '未知错误');
  await sees(await topUp('wechat', '微信充值', '取消'), '充值余额');
  assert.deepEqual(balances(), [600, 0]);
  await sees(await topUp('app', '支付宝充值', '确认支付'), '1000.00');
  const inWeChat = await topUp('wechat', '微信充值', '确认支付');
  await sees(inWeChat, '2000.00');
  assert.deepEqual(balances(), [2600, 2000]);
  // WeChat knows the page by its address, which has lost the number of the top-up since.
  await until('a signature for the present address', async () => {
    const present = (await frontFrame(inWeChat)).url();
    return shop
      .asked('wxpay/share')
      .some(({ params }) => decodeURIComponent(params.shareUrl ?? '') === present);
  });
  // The payment is over: the way back doesn't lead to it.
  await inWeChat.goBack();
  await sees(inWeChat, '充值方式');
  // He goes back before the page has shown him the money, and is about to send the same once more.
  const [member, ledger] = ['phone/password/find_user_byid', 'phone/userGoodsBalance/page'];
  const looks = shop.asked(ledger).length;
  shop.mall.next(member, { after: new Promise(() => undefined), always: true });
  const slow = await topUp('wechat', '微信充值', '确认支付');
  await until('the question what he has now', () => {
    const found = shop.asked(ledger)[looks]?.time ?? Number.POSITIVE_INFINITY;
    return shop.asked(member).some(({ time }) => time > found);
  });
  await pressBack(slow);
  shop.mall.next(member);
  await (await arriveAt(slow, 'pubIndex.html?p=moneybag&done=recharge')).click('text=1000元');
  await (await frontFrame(slow)).click('text=充值余额');
  await sees(slow, '您刚才充值的￥1000.00已经到账');

  // The phone has taken it for failed, and the mall hears of the money a moment later.
  const late = await topUp('app', '微信充值', '取消');
  await sees(late, '用户中途取消');
  const again = () => frontFrame(late).then((form) => form.click('text=充值余额'));
  await again();
  await answer(late, '取消');
  // By then the shop has asked the mall, which knew nothing.
  await sees(late, '用户中途取消');
  const prepared = shop.asked('app/tenpay/goodsBalancePrepay').slice(-2);
  const [order_number] = new Set(prepared.map(({ params }) => params.orderNumber));
  assert.equal(prepared[1]?.params.orderNumber, order_number);
  // He tries another sum meanwhile.
  await (await frontFrame(late)).click('text=500元');
  await again();
  await answer(late, '取消');
  await sees(late, '用户中途取消');
  moveBalance(own, 'goods_balance', 1000, 1, { order_number });
  const form = await frontFrame(late);
  await form.click('text=1000元');
  await again();
  await sees(late, '您刚才充值的￥1000.00已经到账');
  // He has not answered yet.
  await form.evaluate(() => location.reload());
  const anew = await arriveAt(late, 'pubIndex.html?p=moneybag&done=recharge');
  await anew.click('text=1000元');
  await again();
  await anew.click('#dialog:has-text("您刚才充值的￥1000.00已经到账") >> text=知道了');
  await again();
  await answer(late, '取消');
  assert.notEqual(shop.asked('app/tenpay/goodsBalancePrepay').pop()?.params.orderNumber, order_number);

  const plain = await shop.visit('browser', 'pubIndex.html?p=moneybag&done=recharge', 'member');
  await plain.waitForSelector('text=请在手机 APP 或微信中打开本页充值');
  assert.equal(await plain.locator('text=充值余额').count(), 0);
});

test('cash is set aside for goods with the right password, and goods are paid from there first', async () => {
  const own = shop.member();
  Object.assign(own, { user_balance: 600, goods_balance: 0 });
  const page = await shop.visit('browser', 'pubIndex.html?p=moneybag&done=recBond', 'member');
  await page.fill('.amount input', '500');
  await page.click('text=确认');
  const type = async (digits: string) => {
    for (const digit of digits) await page.click(`.password-sheet .keypad >> text="${digit}"`);
  };
  await type('111111');
  await told(page, '支付密码不正确');
  shop.mall.next('phone/userGoodsBalance/balancePayment', { lose: true });
  await type(payPassword);
  await page.waitForSelector('.purse >> text=500.00');
  assert.deepEqual([own.user_balance, own.goods_balance], [600, 500]);

  // He leaves before the answer, and tries again.
  own.user_balance = 1600;
  let settle = () => {};
  const after = new Promise<void>((resolve) => {
    settle = resolve;
  });
  const wantMore = async () => {
    await page.goto(addressIn('browser', 'pubIndex.html?p=moneybag&done=recBond', shop.mall.port).whole);
    await page.fill('.amount input', '500');
    await page.click('text=确认');
    await type(payPassword);
  };
  shop.mall.next('phone/userGoodsBalance/balancePayment', { after });
  const payments = shop.asked('phone/userGoodsBalance/balancePayment').length;
  await wantMore();
  await until(
    'the mall is asked',
    () => shop.asked('phone/userGoodsBalance/balancePayment').length > payments,
  );
  await page.goto(page.url().replace(/pubIndex.*/, 'rule.html'));
  settle();
  await wantMore();
  await page.click('#dialog:has-text("只执行了一次") >> text=知道了');
  await page.goto(page.url().replace('&done=recBond', ''));
  await page.waitForSelector('.purse >> text=1000.00');
  Object.assign(own, { user_balance: 600, goods_balance: 500 });

  const other = await signedIn(shop.mall);
  const transfer = { je_jf_type: 1, source_user_id: 10, source_user_account: '13710010002', number: 100 };
  const { errMsg } = await other('phone/huzhuan/add_hu_zhuan_je', {
    ...transfer,
    user_paypassword: payPassword,
  });
  assert.equal(errMsg, '余额不足');
  payGoods(own, 520, { order_number: 'A' });
  assert.deepEqual([own.user_balance, own.goods_balance], [80, 0]);
  refundGoods(own, 100, { order_number: 'A' });
  assert.deepEqual([own.user_balance, own.goods_balance], [180, 100]);
});

test('cash that is set aside for goods is nowhere offered for anything else', async () => {
  const own = shop.member();
  const { user_balance, goods_balance } = own;
  Object.assign(own, { user_balance: 612.5, goods_balance: 500 });
  const page = await shop.newVisitor('browser', 'member');
  const { id, user_account, addresses } = own;
  const receiver = { id: addresses[0]?.id, consignee_name: 'A', phone: '1', place: 'B' };
  const shipment = {
    yuncangUserId: id,
    productId: 10204,
    number: 1,
    maxNumber: 5,
    userAccount: user_account,
    receiver,
  };
  await page.addInitScript((doi) => localStorage.setItem('doi', doi), JSON.stringify(shipment));
  const places: [address: string, seen: string][] = [
    ['withdrawal.html', '可提现余额'],
    ['cash.html', '可转余额'],
    ['exchange.html?key=amount', '可兑换余额'],
    ['pubIndex.html?p=moneybag&done=recBond', '可转余额'],
    ['pubIndex.html?p=transStore&merchantId=2', '可用余额'],
    ['pubIndex.html?p=cloudstore&type=confirm&s=2', '可用￥'],
    ['alliance/offlinePay.html?id=1&type=2', '账户余额'],
  ];
  for (const [address, label] of places) {
    await page.goto(`${shop.mall.url}/dist/${address}`);
    await page.waitForSelector(
      `p:has-text("${label}"):has-text("112.50"), small:has-text("${label}"):has-text("112.50")`,
    );
  }
  Object.assign(own, { user_balance, goods_balance });
});

test('who has no payment password sets one before he fills in a form that asks for it', async () => {
  const own = shop.member();
  const { paypassword } = own;
  own.paypassword = '';
  for (const address of ['withdrawal.html', 'cash.html', 'integral.html', 'exchange.html']) {
    const page = await shop.visit('browser', address, 'member');
    const field = '[aria-label="二级密码"]';
    if (address === 'exchange.html') await page.click('text=账户转赠');
    await page.locator(field).first().focus();
    await page.click('#dialog:has-text("您还未设置支付密码") >> text="确定"');
    await page.waitForURL(/modifyPsw/);
    await page.context().close();
  }
  own.paypassword = paypassword;
});

test('who scans the code of a store is asked to pay that store', async () => {
  const phone = await shop.visit('app', 'receiptCode.html');
  await submitLogin(await arriveAt(phone, 'login.html?redirect=receiptCode.html'), {
    account: shop.member(4).user_account,
  });
  const keeper = await arriveAt(phone, 'receiptCode.html');
  const store = [...shop.mall.mall.merchants.values()].flatMap(({ store }) => store ?? [])[0];
  assert(store);
  const code = await keeper.getAttribute('.receipt-code img', 'src');
  const link = Buffer.from(/codes\/(.+)\.svg/.exec(code ?? '')?.[1] ?? '', 'base64url').toString();

  const customer = await shop.visit('browser', 'receiptCode.html', 'member');
  await customer.waitForSelector('text=您还没有可以收款的店铺');
  await customer.goto(link);
  await customer.waitForSelector(`text=${store.agentName}`);

  const thief = await signedIn(shop.mall);
  const url = link.replace(/\?.*/, '');
  const answers = await Promise.all([
    thief('phone/agent/order/agent_receiv_code', { id: store.id, url }),
    thief('ferxoltv', { ferxolTvUrl: 'http://127.0.0.1/managementDraw/findDraw.shtml.example/', type: 1 }),
  ]);
  assert.deepEqual(
    answers.map(({ errMsg }) => errMsg),
    ['您还没有可以收款的店铺', '不支持的查询'],
  );
});

test('the pool of a month opens its own ledger, also when its figure comes only at a second try', async () => {
  const page = await shop.newVisitor('browser', 'member');
  shop.mall.next('phone/rebate/find_rebate_pool', { drop: true, always: true });
  await page.goto(`${shop.mall.url}/dist/walletGroup.html?type=pool&param=7.50`);
  const month = page.locator('.pool-months li button').first();
  await month.locator('text=--').waitFor();
  shop.mall.next('phone/rebate/find_rebate_pool');
  await month.click();
  const name = `${new Date().getMonth() + 1}月份奖金池`;
  await page.waitForSelector(`.purse >> text=${name}`);
  await page.waitForSelector('.movement >> text=实际入池金额');
});

test("today's pool is that of the new day, also on a page that was open before midnight", async () => {
  const page = await shop.newVisitor('browser', 'member');
  await page.clock.install();
  await page.goto(addressIn('browser', 'wallet.html?type=allpool', shop.mall.port).whole);
  await page.waitForSelector('.movement');
  await page.clock.fastForward(86_400_000);
  shop.mall.asked.length = 0;
  await page.evaluate(() => window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })));
  const midnight = new Date(Date.now() + 86_400_000).setHours(0, 0, 0, 0);
  const list = await until('the records', () =>
    shop.asked('phone/rebate/find_rebate_pool').find(({ params }) => params.type === '4'),
  );
  assert.equal(Number(list.params.start_time), midnight);
});

test('commission is that of the chosen month, also when another month is answered late', async () => {
  const own = shop.member(4);
  let answerAll = () => {};
  shop.mall.next('ferxoltv', {
    after: new Promise<void>((resolve) => {
      answerAll = resolve;
    }),
    always: true,
  });
  const page = await shop.visit('browser', 'pubIndex.html?p=perBonus');
  await submitLogin(page, { account: own.user_account });
  const orders = page.locator('.bonus').first();
  await orders.locator('.month').click();
  await page.locator('.choose-one button').nth(1).click();
  answerAll();

  const ask = await signedIn(shop.mall, own.user_account);
  const now = new Date();
  const { data } = await ask<Commission[]>('ferxoltv', {
    ferxolTvUrl: 'http://admin.localhost/managementDraw/findDraw.shtml',
    type: 1,
    startTime: new Date(now.getFullYear(), now.getMonth() - 1).getTime(),
    endTime: new Date(now.getFullYear(), now.getMonth(), 0).getTime(),
  });
  const row = data.find(({ userId }) => userId === own.id);
  await orders.locator(`td >> text="${row?.productNum} 单"`).waitFor();
  // Those whom he has brought, and those whom they have.
  await orders.locator('td button').click();
  const below = data.filter(({ userRefereeId }) => userRefereeId === own.id);
  await until('those below', async () => (await page.locator('.subord td button').count()) === below.length);
});
