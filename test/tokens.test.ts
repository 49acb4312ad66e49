/*
 * Drives the wallet's pages in a browser and compares what they show with the token accounts in
 * the mall's own data. The tests share one shop, so a transfer, a release or a pledge is judged by
 * its difference from figures read beforehand. A payment goes from the form through the keypad
 * sheet to the mall, whose answers can be held back, lost or refused on demand. What needs a
 * decision or a day is then moved on by back-office requests.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import { ledgerOf } from '../mall/data/ledger';
import { frozenIn, openTokenAccount, tokenAccountOf } from '../mall/data/tokens';
import { signedIn } from '../mall/visit';
import { calcNumber } from '../src/wallet/purse/rules';
import { arriveAt, frontFrame, openSharedShop, sees, submitLogin, toLast, told, until } from './browser';

const shop = await openSharedShop();

/**
 * Taps the payment password digit by digit. No confirming tap follows, here or in the tests, so
 * the sheet has to go on by itself after the last digit.
 */
async function type(page: Page | Frame, digits = '202718'): Promise<void> {
  for (const digit of digits) await page.click(`.password-sheet .keypad >> text="${digit}"`);
}

/**
 * Looks the account up without opening one, as the first test shows for member 2. For a member who
 * has none it fails at once, so a wallet page or openTokenAccount must come first.
 */
function accountOf(id: number) {
  const account = tokenAccountOf(shop.mall.mall, shop.member(id));
  assert(account);
  return account;
}

/**
 * Reads the mall's data anew at each call, so the same expression gives the balance before and
 * after a payment.
 */
const available = (id: number) => calcNumber(accountOf(id).available);

test('whoever opens the wallet has an address, and gets what is sent to the one that he scans', async () => {
  const payee = shop.member(2);
  // This must be checked before the visit below: opening the wallet is what gives the payee an
  // account. Once the code is drawn, accountOf(2) can be relied on.
  assert.equal(tokenAccountOf(shop.mall.mall, payee), undefined);
  const first = await shop.visit('browser', 'pubIndex.html?p=purse&done=rollIn');
  await submitLogin(first, { account: payee.user_account });
  await first.waitForSelector('.code svg');
  await first.waitForSelector(`text=${accountOf(2).monoAccount}`);

  const before = available(1);
  const phone = await shop.visit('app', 'pubIndex.html?p=purse&done=rollOut', 'member');
  await sees(phone, '转出矿工费');
  const page = await frontFrame(phone);
  // The scanner is closed once without a result, to show that it can be opened again afterwards.
  await page.click('[aria-label="扫一扫"]');
  await phone.click('.scanner [aria-label="取消"]');
  await page.click('[aria-label="扫一扫"]');
  await phone.fill('.scanner [name="code"]', accountOf(2).monoAccount);
  await phone.click('text=识别');
  await page.waitForSelector(`.token-address >> text=${accountOf(2).monoAccount}`);
  await page.fill('.amount input', '300');
  await page.waitForSelector('text=实际到账：295 Token');
  await page.click('text=提交');
  // A wrong password must leave the form filled in: the next tap on 提交 sends the same 300 without
  // anything being typed again.
  await type(page, '111111');
  await told(page, '支付密码不正确');
  // A Promise runs its executor at once, so answer is already the real resolver when the form is
  // sent. Until it is called, the button has to read 正在提交...
  let answer = () => {};
  shop.mall.next('phone/monoUser/applyTransfer', {
    after: new Promise<void>((resolve) => {
      answer = resolve;
    }),
  });
  await page.click('text=提交');
  await type(page);
  await page.waitForSelector('button[type=submit] >> text=正在提交...');
  answer();
  await told(page, '转出Token成功');
  // The sender pays the whole 300 at once. The payee's 295, which is 300 less a fee of 5, is
  // checked further down, after the back office has confirmed.
  assert.equal(available(1), before - 300);
  await page.waitForSelector(`text=可转出：${before - 300} Token`);
  // The scanned address is gone, and one can type again.
  await page.fill('[aria-label="转出地址"]', accountOf(2).monoAccount);

  // Nobody hears of the next one, which goes once all the same.
  shop.mall.next('phone/monoUser/applyTransfer', { lose: true, always: true });
  await page.fill('.amount input', '100');
  await page.click('text=提交');
  await type(page);
  await page.waitForSelector('#dialog >> text=Token可能已经转出');
  assert.equal(await page.inputValue('.amount input'), '');
  // Called without options, it ends the standing loss set above, so that the repeated transfer
  // gets its answer.
  shop.mall.next('phone/monoUser/applyTransfer');
  await page.click('#dialog >> text=知道了');
  await page.fill('.amount input', '100');
  await page.click('text=提交');
  await type(page);
  await page.click('#dialog:has-text("只执行了一次") >> text=知道了');
  // The 100 was entered twice but may be taken once: 300 + 100 makes 400, where a second execution
  // would make 500.
  assert.equal(available(1), before - 400);

  const ask = await signedIn(shop.mall);
  await ask('back-office/answer-transfer', { step: 'confirm' });
  await ask('back-office/answer-transfer', { step: 'fail' });
  // The confirmation settles the transfer of 300 and the failure gives back the 100, so the sender
  // goes from before - 400 to before - 300. The payee has 295, and nothing from the failed one.
  assert.deepEqual([available(1), available(2)], [before - 300, 295]);
  const records = await shop.visit('browser', 'pubIndex.html?p=purse&done=record', 'member');
  await records.click('text=筛选');
  await records.click('.choose-one >> text="转出"');
  await records.waitForSelector('.movement:has-text("失败") >> text=-100');
  await records.waitForSelector('.movement >> text=-300');
});

test('credits of one moment that are alike are all listed', async () => {
  const { records } = accountOf(1);
  // The account's own array is changed in place, so a copy is kept to put its rows back at the
  // end; the tests below use the same shop.
  const before = [...records];
  const credit = { createTime: Date.now(), type: 6, token: 5_000_000_000_000, result: '' };
  // The 25 credits have the same time, type and amount and differ in their ids alone, 1000 to
  // 1024. A list that told rows apart by their content would show too few.
  records.unshift(...Array.from({ length: 25 }, (_, place) => ({ ...credit, id: 1000 + place })));
  const page = await shop.visit('browser', 'pubIndex.html?p=purse&done=record', 'member');
  const credits = page.locator('.movements li', { hasText: '释放' });
  await toLast(page.locator('.movements li'));
  await until('25 credits', async () => (await credits.count()) >= 25);
  records.splice(0, records.length, ...before);
});

test('a browser without a scanner says so, and WeChat scans once its page is signed', async () => {
  const page = await shop.visit('browser', 'pubIndex.html?p=purse&done=rollOut', 'member');
  await page.click('[aria-label="扫一扫"]');
  await told(page, '当前浏览器不支持扫码');

  const phone = await shop.newVisitor('wechat', 'member');
  // The refusal stands until the call without options below. The second tap then has to ask for a
  // signature again rather than stay with the first failure.
  shop.mall.next('wxpay/share', { refuse: '签名失败', always: true });
  await phone.goto(
    `http://wechat.localhost:${shop.mall.port}/?page=${encodeURIComponent('pubIndex.html?p=purse&done=rollOut')}`,
  );
  await sees(phone, '转出矿工费');
  const wallet = await frontFrame(phone);
  await wallet.click('[aria-label="扫一扫"]');
  await told(wallet, '签名失败');
  shop.mall.next('wxpay/share');
  await wallet.click('[aria-label="扫一扫"]');
  // Both & and # have a meaning in addresses, so a code handed on without escaping would arrive
  // cut short.
  await phone.fill('.scanner [name="code"]', 'mt1&2#3');
  await phone.click('text=识别');
  await wallet.waitForSelector('.token-address >> text=mt1&2#3');
});

test('a quota becomes tokens day by day, and faster for red packets', async () => {
  const own = shop.member(4);
  // The mall changes the member object itself, so the two numbers are copied out before anything
  // is spent.
  const { points_held, user_integral } = own;
  const ask = await signedIn(shop.mall, own.user_account);
  const page = await shop.visit('browser', 'pubIndex.html?p=purse&done=releaseRecord');
  await submitLogin(page, { account: own.user_account });
  await page.click('.token-choice');
  await page.click('.choose-one >> text="1000"');
  // The double click must start one release: the quota may fall by 1000, not by 2000.
  await page.dblclick('text=开始释放通证');
  await type(page);
  await told(page, '释放通证成功');
  assert.equal(own.points_held, points_held - 1000);
  await page.waitForSelector(`.token-figures >> text="${points_held - 1000}"`);

  await page.click('text=释放中');
  const newest = page.locator('.release').first();
  await newest.locator('text=1000 天').waitFor();
  await newest.locator('text=加速释放').click();
  await page.click('.quicken >> text=立即加速');
  await type(page);
  await told(page, '提交加速成功');
  // Quickening costs 1000 of user_integral, with a ledger row of -1000 at the top, and brings the
  // 1000 days down to 500.
  assert.deepEqual(
    [own.user_integral, ledgerOf(own, 'user_integral')[0]?.number],
    [user_integral - 1000, -1000],
  );
  await newest.locator('text=500 天').waitFor();

  // The day passes in the mall alone; the open page learns of it by the reload.
  await ask('back-office/pass-day');
  await page.reload();
  await newest.locator('text=已释放 1 天').click();
  await (
    await arriveAt(
      page,
      `pubIndex.html?p=purse&done=releaseDetail&ordernumber=${accountOf(4).releases[0]?.orderNumber}`,
    )
  ).waitForSelector('text=+1.0000');
});

test('tokens are pledged, and redeemed once their days are over', async () => {
  const own = shop.member(5);
  // The account has to be open before available(5), which would otherwise fail its assertion.
  const account = openTokenAccount(shop.mall.mall, own);
  const before = available(5);
  const ask = await signedIn(shop.mall, own.user_account);
  const page = await shop.visit('browser', 'pubIndex.html?p=purse&done=pledge&day=30');
  await submitLogin(page, { account: own.user_account });
  await page.click('text=7 天质押');
  await page.fill('.amount input', '150');
  await page.click('text=提交');
  await type(page);
  await told(page, '质押成功');
  assert.equal(available(5), before - 150);

  await page.goto(page.url().replace(/\?.*/, '?p=purse&done=redeem&id=1&day=7'));
  await page.waitForSelector('text=可赎回数量：200');
  // A pledge for 7 days counts once seven days have passed: the 200 that could be redeemed before
  // and the new 150 make 350. One more, 351, is refused.
  for (let days = 0; days < 7; days += 1) await ask('back-office/pass-day');
  await page.reload();
  await page.waitForSelector('text=可赎回数量：350');
  await page.fill('.amount input', '351');
  await page.click('text=提交');
  await told(page, '赎回数量不能大于可赎回数量');
  await page.fill('.amount input', '350');
  await page.click('text=提交');
  await type(page);
  await told(page, '赎回成功');
  await page.waitForSelector('text=可赎回数量：0');
  // Redeeming does not pay out at once. The balance is read before the next day passes, and at
  // least 350 more is expected, so other credits of that day would not disturb the check.
  const then = available(5);
  await ask('back-office/pass-day');
  await until('the tokens to be back', () => available(5) >= then + 350);
  assert.equal(account.redemptions[0]?.isToAccount, 1);
});

test('the second form of the wallet shows what the token chain says, and takes pledges back there', async () => {
  const own = shop.member(4);
  const { pledgeNumber } = frozenIn(accountOf(4));
  const page = await shop.visit('browser', 'pubIndex.html?p=purse2&done=redeem');
  await submitLogin(page, { account: own.user_account });
  await page.waitForSelector(`text=可赎回数量：${pledgeNumber}`);
  await page.fill('.amount input', '50');
  await page.click('text=提交');
  // 50 lies below the least amount of 100, so the form refuses it before a password is asked for.
  await told(page, '赎回数量不能小于100');

  shop.mall.next('monoPledgeRecord/applyStakeWithdrawn', { lose: true, always: true });
  await page.fill('.amount input', '150');
  await page.click('text=提交');
  await type(page);
  await page.click('#dialog:has-text("赎回可能已经提交") >> text=查看记录');
  await page.waitForSelector('.tab[aria-current] >> text=赎回记录');
  await page.waitForSelector('.movement >> text=+150');
  await page.waitForSelector('.pledge-sums div:has-text("赎回中的金额") >> text="150"');
  // The request was carried out although its answer was lost. Exactly 150 being redeemed shows
  // that it was booked once, whatever the page tried afterwards.
  assert.equal(frozenIn(accountOf(4)).redeemNumber, 150);
});
