/*
 * Plays what a member does around his team and his money: looking at fans, saving accounts for
 * payouts, buying level cards and reading the team's report. The tests share one mall and one
 * member, and the hook clears only the list of requests, so his level and accounts last from test
 * to test. Tests that need a level therefore set it themselves. Many steps spoil an answer with
 * shop.mall.next and then check that the page and the mall still agree, and that nothing was saved
 * or ordered twice.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import { payouts } from '../mall/answers/wallet/payout';
import type { Member } from '../mall/mall';
import { arriveAt, openSharedShop, pressBack, told, until } from './browser';

const shop = await openSharedShop();
const own = shop.member();
beforeEach(() => {
  shop.mall.asked.length = 0;
});

/**
 * Looked up at each call, as the list changes while a page saves. A member who has no accounts yet
 * gives an empty list.
 */
const accounts = () => payouts(shop.mall.mall).accounts.get(own.id) ?? [];

test('a member sees the numbers of those whom he has brought himself, and of nobody else', async () => {
  // The mall holds the name with its angle brackets escaped, and the page has to show them as
  // typed, so 曹&lt;雨水&gt; must appear as 曹<雨水>.
  const fan = [...shop.mall.mall.members.values()].find(({ user_name }) => user_name === '曹雨水') as Member;
  // As the mall keeps what he has typed.
  fan.user_name = '曹&lt;雨水&gt;';
  const page = await shop.visit('browser', 'fans.html?typeid=0', 'member');
  const numbers = () => page.locator('.fan dd:nth-of-type(1)').allInnerTexts();
  await page.waitForSelector('text=沈清和');
  await page.waitForSelector('text=曹<雨水>');
  // Those he has brought himself show all eleven digits. Everyone further down shows as
  // 137****0003 does, with the middle four hidden.
  assert.ok((await numbers()).every((text) => /^1\d{10}/.test(text)));
  // The eleventh and twelfth come by themselves.
  await page.waitForSelector('text=邓冬至');
  await page.waitForSelector('text=已经显示全部粉丝了');

  // Down to the last.
  for (const [fan, below] of [
    ['沈清和', '蒋处暑'],
    ['蒋处暑', '方立夏'],
    ['方立夏', '石小满'],
  ] as const) {
    await page.click(`.fan:has-text("${fan}") >> text=查看下级粉丝`);
    await page.waitForSelector(`.fan:has-text("${below}")`);
    assert.ok((await numbers()).every((text) => /^137\*{4}\d{4}/.test(text)));
  }
  await page.click('text=查看下级粉丝');
  await page.waitForSelector('text=暂时没有粉丝记录哦~');

  const second = await shop.visit('browser', 'fans.html?typeid=1', 'member');
  await second.waitForSelector('text=137****0003');
  const stranger = await shop.visit('browser', 'fans.html?typeid=0&user_account=13600010004', 'member');
  await stranger.waitForSelector('text=该会员不在您的团队中');
});

test('a bank card is saved once, as it was typed, whatever becomes of the answers', async () => {
  const page = await shop.visit('browser', 'bindInfo.html', 'member');
  await page.click('text=银行卡');
  await page.click('text=请选择银行');
  await page.click('.choose-one >> text=招商银行');
  await page.fill('[aria-label=开户行]', '杭州<文三>支行');
  // The space in front must not be saved, while the one inside 林 小满 further down must stay.
  await page.fill('[aria-label=卡号]', ' 6225880212345678');
  await page.fill('[aria-label=姓名]', '林小满');
  await page.click('text=/^确定$/');
  await told(page, '请填写身份证号码');
  await page.fill('[aria-label=身份证号]', '330106199001011234');
  // The mall saves it, and nobody hears of it.
  shop.mall.next('phone/payment/add_payment', { lose: true, always: true });
  await page.click('text=/^确定$/');
  await told(page, '网络异常，请稍后再试');
  shop.mall.next('phone/payment/add_payment');
  await page.fill('[aria-label=姓名]', '林 小满');
  // The account exists by now, though the page was never told. A double click must lead to one
  // update and no second account, and the name changed in between must be the one that is kept.
  await page.locator('text=/^确定$/').dblclick();
  await told(page, '修改成功');
  assert.equal(shop.asked('phone/payment/update_payment').length, 1);
  const card = {
    id: 1,
    pay_type: 1,
    pay_account: '6225880212345678',
    fullname: '林 小满',
    bank: '招商银行',
    bank_code: '6',
    deposit_bank: '杭州&lt;文三&gt;支行',
    idcard: '330106199001011234',
  };
  assert.deepEqual(accounts(), [card]);
  await page.reload();
  // The mall keeps the branch escaped, and after a reload the field has to hold it with its plain
  // brackets again.
  await page.waitForFunction(
    () => document.querySelector<HTMLInputElement>('[aria-label=开户行]')?.value === '杭州<文三>支行',
  );
});

test('WeChat becomes an account only when the member has gone there himself', async () => {
  // An address that already names an account and a nickname, as anyone could write it. The page
  // must offer to bind as if they were not there.
  const link = 'binding.html?type=2&openID=somebody&nickname=%E5%88%AB%E4%BA%BA';
  const page = await shop.visit('wechat', link, 'member');
  let form = await arriveAt(page, 'binding.html?type=2');
  await form.waitForSelector('text=绑定微信');
  // isVisible answers at once, so the button is awaited first to be sure that the form is drawn.
  assert.equal(await form.isVisible('text=别人'), false);

  await page.goto(`http://wechat.localhost:${shop.mall.port}/?page=bindInfo.html`);
  const menu = await arriveAt(page, 'bindInfo.html');
  await menu.click('text=微信');
  form = await arriveAt(page, 'binding.html?type=2');
  // Typed before the way through WeChat and not again afterwards: saving succeeds only if the form
  // has kept it.
  await form.fill('[aria-label=身份证号]', '330106199001011234');
  await form.click('text=绑定微信');
  await page.getByRole('button', { name: '同意' }).click();
  form = await arriveAt(page, 'binding.html?type=2');
  await form.waitForSelector('text=青禾');
  await form.click('text=/^确定$/');
  await told(form, '提交成功');
  await form.waitForSelector('text=更换微信');
  // Binding from WeChat's browser saves pay_type 2, and binding in the app further down saves
  // pay_type 4, so each is looked for by its own number.
  const saved = accounts().find(({ pay_type }) => pay_type === 2);
  assert.deepEqual([saved?.pay_account, saved?.fullname], ['oZ5kTt6vQm1yHc0LxWn8PbRd2JeA', '青禾']);
  await form.click('[aria-label=返回]');
  await arriveAt(page, 'bindInfo.html');

  const phone = await shop.visit('app', 'binding.html?type=2', 'member');
  const inApp = await arriveAt(phone, 'binding.html?type=2');
  await inApp.click('text=绑定微信');
  await phone.getByRole('button', { name: '同意' }).click();
  await told(inApp, '绑定微信成功，不要忘记保存信息哦');
  // Consent alone saves nothing in the app. The account appears only after the form is confirmed,
  // and then once.
  assert.equal(accounts().filter(({ pay_type }) => pay_type === 4).length, 0);
  await inApp.fill('[aria-label=身份证号]', '330106199001011234');
  await inApp.click('text=/^确定$/');
  await told(inApp, '提交成功');
  assert.equal(accounts().filter(({ pay_type }) => pay_type === 4).length, 1);
});

/** Opens the shop for cards and chooses one. */
async function chooseCard(page: Page, name: string, id: number) {
  // The list has to be in front already or be on its way there, since nothing here opens it.
  await (await arriveAt(page, 'pubIndex.html?p=vipList')).click(`li:has-text("${name}") button`);
  return arriveAt(page, `pubIndex.html?p=vipGood&id=${id}`);
}

test('a level card is bought in the app, once, and the member has its level at once', async () => {
  own.star = 2;
  const browser = await shop.visit('browser', 'pubIndex.html?p=vipList', 'member');
  const offer = await chooseCard(browser, '银牌达人', 3);
  await offer.waitForSelector('text=会员卡只能在手机 APP 内支付');
  assert.equal(await offer.isVisible('text=立即购买'), false);

  const phone = await shop.visit('app', 'pubIndex.html?p=vipList', 'member');
  const card = await chooseCard(phone, '银牌达人', 3);
  // Two clicks in a row may create only one order. Breaking off the payment then leaves the level
  // at 2.
  await card.locator('text=立即购买').dblclick();
  await phone.getByRole('button', { name: '取消' }).first().click();
  await told(card, '用户中途取消');
  assert.equal(shop.asked('phone/vemkStarOrder/save').length, 1);
  assert.equal(own.star, 2);

  await card.click('text=支付宝支付');
  await card.click('text=立即购买');
  // He has paid, and the phone doesn't know.
  await phone.getByRole('button', { name: '已付款，但应用没有得知' }).click();
  await told(card, '支付成功');
  const list = await arriveAt(phone, 'pubIndex.html?p=vipList');
  await list.waitForSelector('li:has-text("银牌达人") >> text=当前等级');
  assert.equal(own.star, 3);
  const { user_star, discount } = await list.evaluate(() => JSON.parse(localStorage.phoneUser));
  assert.deepEqual([user_star, discount], [3, '97,95']);

  const next = await chooseCard(phone, '金牌达人', 4);
  await next.click('text=立即购买');
  // He is told at once, whatever else the page would like to know.
  shop.mall.next('phone/password/find_user_byid', { delay: 25_000, always: true });
  await phone.getByRole('button', { name: '确认支付' }).click();
  await told(next, '支付成功');
  shop.mall.next('phone/password/find_user_byid');
  assert.equal(own.star, 4);

  // He renews it. His level stays, and for a while nobody can tell whether he has paid.
  const renewal = await chooseCard(phone, '金牌达人', 4);
  const orders = () => shop.asked('phone/vemkStarOrder/save').length;
  // The level is 4 before and after a renewal and proves nothing, so the orders are counted from
  // here.
  const before = orders();
  await renewal.click('text=立即购买');
  const pays = phone.getByRole('button', { name: '已付款，但应用没有得知' });
  await pays.waitFor();
  // Set only when the pay button is there, so that the steps leading up to it still get their
  // answers.
  shop.mall.next('app/tenpay/genericPrepay', { drop: true, always: true });
  await pays.click();
  await told(renewal, '未知错误');
  shop.mall.next('app/tenpay/genericPrepay');
  // The earlier payment did go through, so this click must bring the news of it and no new order:
  // the count stays at before + 1. Only the click after that orders again.
  await renewal.click('text=立即购买');
  await renewal.click('#dialog:has-text("您刚才购买的会员卡已支付成功") >> text=知道了');
  assert.equal(orders(), before + 1);
  await renewal.click('text=立即购买');
  await pays.click();
  await told(renewal, '支付成功');
  assert.equal(orders(), before + 2);

  // He turns back before the page has told him, and buys again.
  const last = await chooseCard(phone, '金牌达人', 4);
  await last.click('text=立即购买');
  await pays.waitFor();
  const prepare = 'app/tenpay/genericPrepay';
  const questions = shop.asked(prepare).length;
  // The promise is never fulfilled, so the question stays open for as long as he is on the page.
  // The test turns back only once the question has been asked.
  shop.mall.next(prepare, { after: new Promise(() => undefined), always: true });
  await pays.click();
  await until('the question whether he has paid', () => shop.asked(prepare).length > questions);
  await pressBack(phone);
  shop.mall.next(prepare);
  const anew = await chooseCard(phone, '金牌达人', 4);
  await anew.click('text=立即购买');
  await anew.waitForSelector('#dialog:has-text("您刚才购买的会员卡已支付成功") .answers');
  // The third order is the one he left behind. Coming back and tapping again must find it paid and
  // not add a fourth.
  assert.equal(orders(), before + 3);
});

test('the report counts for everybody in the team, and asks again for those who are missing', async () => {
  own.star = 4;
  // Only one request is refused, so one of the two members is missing and the table has a single
  // row. The retry has to add the other.
  shop.mall.next('phone/teamProductConfig/findTeamProduct', { refuse: '系统繁忙' });
  const page = await shop.visit('browser', 'teamProduct.html', 'member');
  await told(page, '系统繁忙');
  assert.equal(await page.locator('tbody tr').count(), 1);
  await page.click('text=1位会员没有查到，点击重试');
  await page.waitForFunction(() => document.querySelectorAll('tbody tr').length === 2);
  const numbers = (await page.locator('td:last-child').allInnerTexts()).map(Number);
  assert.deepEqual(numbers, [2, 1]);

  // What is chosen shows when it is asked for, and a team that cannot be fetched is none.
  await page.click('[aria-label^=等级]');
  await page.click('.choose-one >> text=银牌达人');
  // Choosing a level must not touch the rows yet; they change when 查询 is pressed. When that
  // request fails, the old rows have to go, so that they are not taken for the answer.
  assert.equal(await page.locator('tbody tr').count(), 2);
  shop.mall.next('phone/teamProductConfig/findTeamUser', { drop: true, always: true });
  await page.click('text=查 询');
  await told(page, '网络异常，请稍后再试');
  assert.equal(await page.locator('tbody tr').count(), 0);
  shop.mall.next('phone/teamProductConfig/findTeamUser');
  await page.click('text=加载失败，点击重试');
  await page.waitForSelector('td:has-text("沈清和")');
});
