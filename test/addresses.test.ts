/*
 * Drives the address pages in a browser and checks each result twice, in what the page shows and
 * in the member's address list inside the mall, which the tests read directly. One shop serves the
 * whole file, so addresses and the default carry over from test to test, and a count is compared
 * with an earlier one. Steps leave one page with Shell.goTo or a click and pick up the next with
 * arriveAt, whose frame must replace the old one. Answers are lost on purpose through
 * shop.mall.next.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Frame } from 'playwright-core';
import type * as ShellModule from '../src/shell';
import { addressIn, arriveAt, openSharedShop, told, unlessLeft } from './browser';

/**
 * Declared for its types alone: the functions given to evaluate run inside the page, where Shell
 * has to exist already.
 */
declare const Shell: typeof ShellModule;
declare global {
  interface Window {
    refreshed?: number;
  }
}

const shop = await openSharedShop();

/**
 * Reads the list anew at each call, so a count from before a step can be compared with one from
 * after it.
 */
const addresses = () => shop.mall.mall.members.get(1)?.addresses ?? [];
/**
 * The pair is the chosen address first, then the default. A key that isn't set gives undefined
 * here, where getItem would give null.
 */
const stored = (frame: Frame) =>
  frame.evaluate(() => [localStorage.chooseGoodAddressId, localStorage.goodAddressId]);

test('what became of a lost answer is found out, so that nothing is there twice or for ever', async () => {
  const page = await shop.visit('browser', 'setting.html', 'member');
  // Going to another page can cut off the very evaluate call that started it, hence the catch.
  await (await arriveAt(page, 'setting.html'))
    .evaluate(() => Shell.goTo('shoppingAddress'))
    .catch(unlessLeft);
  const before = addresses().length;
  await page.click('text=新增地址');
  const editor = await arriveAt(page, 'makeAddress.html?id=-2');
  await editor.click('text=请选择地区');
  for (const name of ['广东省', '广州市', '其他区']) await editor.click(`.entries >> text=${name}`);
  await editor.fill('[aria-label="详细地址"]', '一路 <1> 号');
  await editor.fill('[aria-label="收货人"]', '小寒');
  await editor.fill('[aria-label="手机号码"]', '13900010099');
  // With the search lost as well as the saving, the page can't find out what became of the address
  // and has to say so.
  const unheard = ['phone/user/add_user_address', 'phone/user/find_user_address'];
  for (const path of unheard) shop.mall.next(path, { lose: true, always: true });
  await editor.click('text=保存地址');
  await told(editor, '网络异常，请稍后再试');
  for (const path of unheard) shop.mall.next(path);
  // The name differs from the first attempt, so the row found below belongs to the second. The
  // list may grow by one, although saving was pressed twice.
  await editor.fill('[aria-label="收货人"]', '大寒');
  await editor.click('text=保存地址');

  const list = await arriveAt(page, 'shoppingAddress.html');
  const row = list.locator('li', { hasText: '大寒' });
  await row.waitFor();
  assert.equal(addresses().length, before + 1);
  // Here the row has to go although the deletion is never confirmed to the page.
  shop.mall.next('phone/user/delete_user_address', { lose: true, always: true });
  await row.getByText('删除').click();
  await list.click('#dialog .answers >> text=确定');
  await row.waitFor({ state: 'detached' });
  shop.mall.next('phone/user/delete_user_address');
  assert.equal(addresses().length, before);
});

test("a tap on a line's name leads to its answer, and one on a button in the line does not", async () => {
  const editor = await shop.visit('browser', 'makeAddress.html', 'member');
  const isEntered = () => editor.locator('textarea').evaluate((field) => field === document.activeElement);
  // The point 20 pixels from the corner lies on the name. A click without a position would hit the
  // middle of the row.
  const tapName = (name: string) =>
    editor.locator('.row', { hasText: name }).click({ position: { x: 20, y: 20 } });
  await editor.context().grantPermissions(['geolocation']);
  await editor.context().setGeolocation({ latitude: 31.23, longitude: 121.485 });
  // This one draws itself anew at once.
  await editor.click('[aria-label="使用当前位置的地区"]');
  await editor.waitForSelector('text=/^上海市 黄浦区$/');
  // The button stands in a line with a field of its own, which mustn't get the focus from this
  // click.
  assert.equal(await isEntered(), false);
  await tapName('详细地址');
  assert.equal(await isEntered(), true);
  await tapName('所在地区');
  await editor.waitForSelector('.region-picker .entries');
});

for (const setting of ['browser', 'app'] as const) {
  test(`an address is added by position, chosen for an order, changed, made the default and deleted (${setting})`, async () => {
    // Address 1 starts as the default, marked 1, and the others get 2, so the default can be seen
    // moving to the new address later.
    for (const address of addresses()) address.isdefault = address.id === 1 ? 1 : 2;
    const page = await shop.newVisitor(setting, 'member');
    await page.context().grantPermissions(['geolocation']);
    await page.context().setGeolocation({ latitude: 31.23, longitude: 121.485 });
    await page.goto(addressIn(setting, 'setting.html', shop.mall.port).whole);
    if (setting === 'app') {
      await page.evaluate(() => window.phone.setPosition({ lng: 121.485, lat: 31.23, city: '上海市' }));
    }
    await (await arriveAt(page, 'setting.html'))
      .evaluate(() => Shell.goTo('ensurePurchase'))
      .catch(unlessLeft);
    // The offer has to be made before Shell.goTo, because afterwards the checkout is no longer the
    // page in front.
    const openList = async () => {
      const checkout = await arriveAt(page, 'ensurePurchase.html');
      await checkout.evaluate(() => {
        Shell.offer({
          getUserAddress() {
            // Counting on from the old value keeps the sum right when openList makes the same
            // offer again.
            window.refreshed = (window.refreshed ?? 0) + 1;
          },
        });
        Shell.goTo('shoppingAddress?flag=1');
      });
      return arriveAt(page, 'shoppingAddress.html?flag=1');
    };

    let list = await openList();
    await list.click('text=新增地址');
    let editor = await arriveAt(page, 'makeAddress.html?id=-2&flag=1');
    await editor.click('[aria-label="使用当前位置的地区"]');
    await editor.waitForSelector('text=/^上海市 黄浦区$/');
    // The line break, the angle brackets and the ampersand test what is stored: a space and
    // entities. The phone number below loses its prefix and spaces in the same way.
    await editor.fill('[aria-label="详细地址"]', '人民大道 <1> 号\nA&B 座');
    await editor.fill('[aria-label="收货人"]', '小雪');
    await editor.fill('[aria-label="手机号码"]', '+86 139 0001 0099');
    await editor.click('text=保存地址');

    let checkout = await arriveAt(page, 'ensurePurchase.html');
    const added = addresses().at(-1);
    assert(added);
    assert.deepEqual(
      [added.city, added.city_code, added.region_code, added.phone, added.detailed_address, added.postalcode],
      ['上海市', '310100', '310101', '13900010099', '人民大道 &lt;1&gt; 号 A&amp;B 座', ''],
    );
    // The new address is chosen for the order, while the default is still address 1.
    assert.deepEqual(await stored(checkout), [String(added.id), '1']);
    if (setting === 'app') await checkout.waitForFunction(() => window.refreshed === 1);

    // What an earlier visit may have left behind chooses nothing.
    await checkout.evaluate(() => localStorage.setItem('editAddressId', '2'));
    list = await openList();
    const row = list.locator('li', { hasText: '小雪' });
    await row.getByText('上海市 黄浦区 人民大道 <1> 号 A&B 座').waitFor();
    assert.equal(await row.getByLabel('已选择').count(), 1);
    await row.getByText('默认地址').click();
    await list.waitForFunction((id) => localStorage.goodAddressId === id, String(added.id));
    assert.deepEqual(
      addresses().map(({ isdefault }) => isdefault),
      [2, 2, 1],
    );

    await row.getByText('编辑').click();
    editor = await arriveAt(page, `makeAddress.html?id=${added.id}&flag=1`);
    await editor.click('text=上海市 黄浦区');
    // Province and city can both be called 上海市, so nth=0 takes the upper level.
    await editor.click('.levels >> text=上海市 >> nth=0');
    await editor.click('.entries >> text=广东省');
    await editor.click('.entries >> text=广州市');
    // Cancelling after province and city leaves the region without a district, and saving has to
    // refuse that.
    await editor.click('text=取消');
    await editor.click('text=保存地址');
    await told(editor, '信息未填写完整');
    await editor.click('text=广东省 广州市');
    await editor.click('.entries >> text=其他区');
    await editor.click('text=保存地址');
    checkout = await arriveAt(page, 'ensurePurchase.html');
    assert.deepEqual([added.region, added.region_code, added.postalcode], ['其他区', '44010099', '000000']);
    // The address went through the editor and back without being escaped again, which would have
    // made &amp;lt; of &lt;.
    assert.equal(added.detailed_address, '人民大道 &lt;1&gt; 号 A&amp;B 座');

    await checkout.evaluate((id) => {
      // With this key set, the way to the list ends in the editor of that address.
      localStorage.setItem('tempAddressID', id);
      Shell.goTo('shoppingAddress?flag=1');
    }, String(added.id));
    editor = await arriveAt(page, `makeAddress.html?id=${added.id}&flag=1`);
    await editor.fill('[aria-label="收货人"]', '大雪');
    await editor.click('text=保存地址');
    checkout = await arriveAt(page, 'ensurePurchase.html');
    assert.equal(added.consignee_name, '大雪');

    list = await openList();
    await list.locator('li', { hasText: '大雪' }).getByText('删除').click();
    await list.click('#dialog .answers >> text=确定');
    await told(list, '删除成功');
    await list.waitForSelector('text=大雪', { state: 'detached' });
    // Deleting the address that was both chosen and default clears both keys.
    assert.deepEqual(await stored(list), [undefined, undefined]);
    assert.equal(await list.locator('[aria-label="已选择"]').count(), 0);
    await list.click('[aria-label="返回"]');
    checkout = await arriveAt(page, 'ensurePurchase.html');
    // Four returns to the checkout: after adding, after each of two changes, and after the
    // deletion.
    if (setting === 'app') await checkout.waitForFunction(() => window.refreshed === 4);
  });
}
