/*
 * Plays what members and guests do with accounts: joining, recovering a password, setting a
 * payment password and changing the login password. Most steps go through a real page, while the
 * checks also read the records of the mall, which runs in this same process. One shop serves all
 * the tests, and what one of them changes stays for the next, so those that join or use up codes
 * have phone numbers of their own. Failures of the network are arranged with mall.next just before
 * the tap that they concern.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import { fits } from '../mall/data/members';
import { texts } from '../mall/sms';
import { codeAfter as codeIn, signedIn, visit } from '../mall/visit';
import type * as ShellModule from '../src/shell';
import { arriveAt, frontFrame, openSharedShop, pressBack, told, unlessLeft } from './browser';

/**
 * Only a type here: the value exists in the page, so it can be used just within functions handed
 * to evaluate, which run there.
 */
declare const Shell: typeof ShellModule;

const shop = await openSharedShop();

/**
 * Reads the stored record itself, so a check doesn't depend on what a page claims.
 */
const memberWith = (account: string) =>
  [...shop.mall.mall.members.values()].find(({ user_account }) => user_account === account);

const codeAfter = (ask: () => Promise<unknown>) => codeIn(shop.mall, ask);

/**
 * Taps a button, also a grey one, and waits for the message to have come and gone, since it takes every tap until then.
 */
async function expectToast(page: Page | Frame, button: string, message: string): Promise<void> {
  // Without force, Playwright would wait for a disabled button to become enabled until it gives
  // up.
  await page.click(`button:text-is("${button}")`, { force: true });
  assert.equal(await told(page, message), message);
}

async function expectNoAnswer(page: Page, button: string, path: string): Promise<void> {
  // The browser itself asks once more on a new connection.
  shop.mall.next(path, { drop: true, always: true });
  // With "always" the drop also meets the browser's second try, which would otherwise succeed and
  // show no message.
  await expectToast(page, button, '网络异常，请稍后再试');
  // Named without options, the path answers again, so the next step can get through.
  shop.mall.next(path);
}

// Each round mends one field only, so the message that follows shows which check comes next.
test("a guest joins through a member's link, after whatever went wrong at first", async () => {
  const page = await shop.visit('browser', 'order.html?key=1&user_referee=13600010005');
  await page.click('text=快速注册');
  await page.waitForURL(/register\.html/);
  const referee = page.getByPlaceholder('请输入服务顾问邀请码');
  // The number from the link has come along from the order page to the form.
  assert.equal(await referee.inputValue(), '13600010005');

  const fill = (placeholder: string, text: string) => page.getByPlaceholder(placeholder).fill(text);
  await expectToast(page, '立即注册', '请输入注册昵称');
  await fill('请输入注册昵称', '小雪');
  // Belongs to a member already, which only shows once the other fields and the consent are in
  // order.
  await fill('请输入手机号码', '13600010002');
  // The blanks around it don't count: "winte" is refused as different, "winter" is accepted, and
  // "winter" is what the record must fit at the end.
  await fill('请输入登录密码', ' winter ');
  await fill('再次输入登录密码', 'winte');
  await expectToast(page, '立即注册', '两次登录密码输入不一致');
  await fill('再次输入登录密码', 'winter');
  await expectToast(page, '立即注册', '请同意注册条款');

  await page.click('text=《用户隐私协议》');
  assert.equal(await page.locator('#agreement-pop h2').count(), 19);
  await page.click('[aria-label="关闭"]');
  await page.waitForSelector('#agreement-pop .pop-up', { state: 'detached' });
  await page.check('text=我已阅读并同意');
  await expectToast(page, '立即注册', '您的手机号已经注册过,请直接登录');

  // Country code and blanks are dropped: the account is then 13900010099.
  await fill('请输入手机号码', '+86 139 0001 0099');
  // The keyboard opens, and closes again.
  await page.setViewportSize({ width: 375, height: 480 });
  // Waiting for the bar to go makes sure that the page has noticed the lower window before it
  // grows again.
  await page.waitForSelector('.tab-bar', { state: 'hidden' });
  await page.setViewportSize({ width: 375, height: 812 });
  await expectNoAnswer(page, '立即注册', 'common/find_is_user');
  await referee.fill('13600019999');
  await expectToast(page, '立即注册', '服务顾问不存在，请核对邀请码');
  await referee.fill('13600010005');
  // Stands for what an earlier member left in this browser. Joining has to clear it, so it is
  // undefined below.
  await page.evaluate(() => localStorage.setItem('left', 'by another member'));
  await page.click('text=立即注册');
  // The end of the pattern matters: the referee is no longer in the address.
  await page.waitForURL(/order\.html\?key=1$/);

  const stored = await page.evaluate(() => ({ ...localStorage }));
  assert.equal(JSON.parse(stored.phoneUser).user_account, '13900010099');
  assert.deepEqual([stored.secondPswExist, stored.left], ['false', undefined]);
  const member = memberWith('13900010099');
  assert.equal(member?.user_referee, '13600010005');
  assert(fits('winter', member?.password ?? ''));
});

for (const setting of ['browser', 'app'] as const) {
  test(`joining leads a guest back to what he was doing, with no form behind him (${setting})`, async () => {
    const page = await shop.visit(setting, 'index.html');
    const home = await arriveAt(page, 'index.html');
    // The evaluation may be cut short because its own call leaves the page, hence the catch.
    await home.evaluate(() => Shell.goTo('rule?id=2')).catch(unlessLeft);
    const action = { name: 'isxg', argument: 'immediatelyBuy' };
    const buy = async () => {
      const rule = await arriveAt(page, 'rule.html?id=2');
      // With void, evaluate doesn't wait for what asMember returns. A guest is sent to the login
      // instead, and the action has to outlast that journey.
      await rule.evaluate((action) => void Shell.asMember(action, () => undefined), action);
      return arriveAt(page, 'login.html?redirect=rule.html%3Fid%3D2');
    };

    // Going back twice, from the form to the login and from there to the rule, must leave the
    // history as it was, since the next buy() starts by expecting the rule page.
    for (const [link, form] of [
      ['忘记密码', 'forgetPsw'],
      ['快速注册', 'register'],
    ]) {
      const login = await buy();
      await login.click(`text=${link}`);
      await arriveAt(page, `${form}.html?redirect=rule.html%3Fid%3D2`);
      await pressBack(page);
      await arriveAt(page, 'login.html?redirect=rule.html%3Fid%3D2');
      await pressBack(page);
    }

    await (await buy()).click('text=快速注册');
    const form = await arriveAt(page, 'register.html?redirect=rule.html%3Fid%3D2');
    // Both settings join in the same shop, so each needs its own number: the second would be
    // refused as registered already.
    const fields = {
      注册昵称: '小雪',
      手机号码: setting === 'app' ? '13900010098' : '13900010097',
      登录密码: 'winter',
      服务顾问: '13600010005',
    };
    // Placeholders match by part, so "请输入服务顾问" finds the field for the referee's code. The
    // repeated password begins with "再次输入" and isn't matched by "请输入登录密码".
    for (const [name, text] of Object.entries(fields))
      await form.getByPlaceholder(`请输入${name}`).fill(text);
    await form.getByPlaceholder('再次输入登录密码').fill('winter');
    await form.check('text=我已阅读并同意');
    await form.click('text=立即注册');
    const rule = await arriveAt(page, 'rule.html?id=2');
    // The very action given to asMember before joining is waiting on the page that he came from.
    assert.deepEqual(await rule.evaluate(() => Shell.takePending()), action);
    // One step back leads to the home page, so neither login nor form has stayed in the history.
    await pressBack(page);
    await arriveAt(page, 'index.html');
  });
}

test('whoever forgot his password proves his phone and sets another', async () => {
  const page = await shop.visit('browser', 'login.html?redirect=order.html%3Fkey%3D2');
  await page.click('text=忘记密码');
  await page.waitForURL(/forgetPsw\.html/);
  // Puts the page's timers under the test's control, so the wait for another code can be skipped.
  await page.clock.install();
  await expectToast(page, '获取验证码', '请输入手机号码!');
  await page.fill('[aria-label="手机号码"]', '12600010003');
  await expectToast(page, '获取验证码', '请输入正确手机号码!');
  await page.fill('[aria-label="手机号码"]', ' 136 0001 0003 ');
  await expectToast(page, '下一步', '请先获取短信验证码!');

  const getCode = () => page.click('text=获取验证码');
  await codeAfter(getCode);
  await told(page, '短信已发到13600010003请注意查收!');
  // The page stands still while the message is read in another app.
  await page.clock.fastForward(40_000);
  // Accepts 0 to 29 seconds. fastForward fires a due timer at most once, so a countdown that
  // merely counted its ticks would still show nearly the full minute after these 40 seconds.
  await page.waitForSelector('text=/剩余[12]?\\d秒/');
  await page.clock.fastForward(20_000);
  await page.waitForSelector('text=获取验证码');

  const code = await codeAfter(getCode);
  await told(page, '短信已发到13600010003请注意查收!');
  await page.waitForSelector('text=/剩余.+秒/');
  const codeField = page.getByPlaceholder('请输入收到的验证码');
  // Always a wrong code of the right length, even if the real one happens to be 000000.
  await codeField.fill(code === '000000' ? '000001' : '000000');
  await expectToast(page, '下一步', '验证码错误');
  // No time is skipped here: after a wrong code he may ask for another without sitting out the
  // countdown.
  await page.waitForSelector('text=获取验证码');

  // One wrong guess hasn't spent the code, so the right one still leads on.
  await codeField.fill(code);
  await page.click('text=下一步');
  await page.getByPlaceholder('请输入新的登录密码').fill('autumn');
  await page.getByPlaceholder('请再次确认登录密码').fill('autum');
  await expectToast(page, '确定', '两次密码不一致，请重新输入!');
  // The blank at the end doesn't count, so this passes the comparison that "autum" failed, and the
  // request goes out.
  await page.getByPlaceholder('请再次确认登录密码').fill('autumn ');
  await expectNoAnswer(page, '确定', 'common/update_user_password');
  // The code serves no longer, so he needs another; and of that one he only gets the message.
  const elsewhere = { user_phone: '13600010003', user_password: 'spring', code };
  // Another visitor uses up the code with a change of his own, so the open page now holds a spent
  // one.
  await visit(shop.mall)('common/update_user_password', elsewhere);
  await expectToast(page, '确定', '验证码已失效，请重新获取');
  const messages: string[] = [];
  texts(shop.mall.mall).on('message', (_, text) => messages.push(text));
  // Here the text message goes out and only the answer is lost, so the page can't know whether it
  // was sent.
  shop.mall.next('admin/sms/send_sms', { lose: true, always: true });
  await expectToast(page, '获取验证码', '网络异常。如已收到短信，请直接输入验证码');
  shop.mall.next('admin/sms/send_sms');
  // The browser may have asked twice, so the last message counts.
  await codeField.fill(/\d{6}/.exec(messages[messages.length - 1] ?? '')?.[0] ?? '');
  await page.click('text=下一步');
  await page.getByPlaceholder('请输入新的登录密码').fill('autumn');
  await page.getByPlaceholder('请再次确认登录密码').fill('autumn');
  await page.click('text=确定');
  await page.waitForURL(/login\.html\?redirect=order\.html%3Fkey%3D2$/);
  // Replaces "spring", which the other visitor had set in between.
  assert(fits('autumn', memberWith('13600010003')?.password ?? ''));
});

test('a member proves his phone with the code that it shows, and sets a payment password', async () => {
  const phone = await shop.visit('app', 'modifyPsw.html?type=secpwd', 'member');
  // In the app the page runs in a frame of the phone. Taps go to the frame, notifications are read
  // from the phone around it.
  const page = await frontFrame(phone);
  await expectToast(page, '获取验证码', '短信已发到138****6021请注意查收');
  // Polls until there is a notification with a text. The result is a handle, so the text itself
  // comes from jsonValue().
  const text = await phone.waitForFunction(() => window.phone.notifications()[0]?.text);
  await page.fill('input', /\d{6}/.exec(String(await text.jsonValue()))?.[0] ?? '');
  await page.click('text=下一步');

  const type = async (keys: string) => {
    for (const key of keys) {
      await page.click(key === '<' ? '.keypad [aria-label="删除"]' : `.keypad >> text="${key}"`);
    }
  };
  // Deleting from nothing does nothing. Then 012345 fills the first field, 601234 the second, and
  // the last 5 finds no room, so the two differ.
  await type('<0123456012345');
  await page.waitForSelector('[aria-label="再次确认二级密码，已输入6位"]');
  await expectToast(page, '确定', '两次密码不一致，请重新输入');
  // Leaves five digits in the second field, so the length is now what is wrong.
  await type('<');
  await expectToast(page, '确定', '支付密码长度6位');
  // Eleven deletions clear the five digits left in the second field and then the six in the first.
  // Of the 14 digits that follow, 012345 goes in twice and the two sevens are ignored.
  await type(`${'<'.repeat(11)}01234501234577`);
  await page.click('text=确定');
  await page.waitForSelector('text=设置二级密码成功');
  assert(fits('012345', memberWith('13857126021')?.paypassword ?? ''));
  assert.equal(await page.evaluate(() => localStorage.getItem('secondPswExist')), 'true');
});

test('a new login password ends the sessions on other phones', async () => {
  // A second session, opened before the change, since it is the one that has to end.
  const elsewhere = await signedIn(shop.mall);
  const page = await shop.visit('browser', 'modifyPsw_list.html', 'member');
  await page.click('text=修改登录密码');
  const code = await codeAfter(() => page.click('button:text("获取验证码")'));
  await told(page, '短信已发到');
  await page.fill('input', code);
  await page.click('text=下一步');
  await page.getByPlaceholder('请输入新的登录密码').fill('lumvia2028');
  await page.getByPlaceholder('请再次确认登录密码').fill('lumvia2028');
  // The answer gets lost, not the change: he must still arrive at the login, and the new password
  // must hold.
  shop.mall.next('common/update_user_password', { lose: true });
  await page.click('text=确定');
  await page.waitForURL(/login\.html/);
  assert.equal((await elsewhere('phone/password/find_user_byid')).status, '-999');
  assert(fits('lumvia2028', memberWith('13857126021')?.password ?? ''));
});

// Talks to the mall directly, without a page, since these limits must hold whatever a page does.
test('a code serves for one change, and neither codes nor guesses are without end', async () => {
  const guest = visit(shop.mall);
  const user_phone = '13600010007';
  const sendCode = () => guest('admin/sms/send_sms', { dest_mobiles: user_phone, model_id: 1 });
  const change = (code: string) =>
    guest('common/update_user_password', { user_phone, user_password: 'summer', code });

  const first = await codeAfter(sendCode);
  // Checking a code doesn't use it up. The first change does, so the same request fails the second
  // time.
  assert.equal((await guest('common/sms_phone_valid', { user_phone, code: first })).status, '0');
  assert.equal((await change(first)).status, '0');
  assert.equal((await change(first)).status, '1');

  const second = await codeAfter(sendCode);
  const wrong = second === '000000' ? '000001' : '000000';
  // Five wrong guesses spend the code: after them even the right one is refused.
  for (let tries = 0; tries < 5; tries += 1) assert.equal((await change(wrong)).errMsg, '验证码错误');
  assert.equal((await change(second)).errMsg, '验证码已失效，请重新获取');

  // Counting starts at 2 for the two codes sent above. Three more make five, and the sixth is
  // refused, so an extra request for this number anywhere in this shop would upset the count.
  for (let sent = 2; sent < 5; sent += 1) assert.equal((await sendCode()).status, '0');
  assert.match((await sendCode()).errMsg, /过于频繁/);
});
