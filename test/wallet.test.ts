import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { ledgerOf } from '../mall/data/ledger';
import { openSharedShop, told, until } from './browser';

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

test('a transfer without an answer leads to the records, and is not sent twice', async () => {
  const own = shop.member();
  own.user_balance = 1000;
  const payee = shop.member(10);
  const page = await shop.visit('browser', `cash.html?phone=${payee.user_account}`, 'member');
  await page.waitForSelector(`.payee >> text=${payee.user_name}`);
  const send = async () => {
    await page.fill('.amount input', '200');
    await page.fill('[aria-label="二级密码"]', payPassword);
    await page.click('button[type=submit]');
    await page.click('#dialog .answers >> text=确定');
  };
  shop.mall.next('phone/huzhuan/add_hu_zhuan_je', { lose: true, always: true });
  await send();
  await page.waitForSelector('#dialog >> text=余额可能已经转出');
  assert.equal(await page.inputValue('.amount input'), '');
  await page.click('#dialog >> text=查看记录');
  await page.waitForSelector('.movement >> text=-200.00');
  shop.mall.next('phone/huzhuan/add_hu_zhuan_je');
  await page.click('text=余额转出 >> nth=0');
  await send();
  await told(page, '余额转出成功!');
  await until('the balance', () => own.user_balance === 790);
});
