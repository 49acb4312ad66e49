/*
 * Drives a member's own pages in a real browser: profile, picture cropper and feedback form. One
 * mall, opened once, serves the tests, and `shop.member()` gives the mall's live record, so a test
 * can change it behind the page's back and read what a save did to it. Failures are arranged
 * beforehand, with `shop.mall.next` for a refused answer and `page.route` for a held or cut
 * request. Pictures are drawn and measured inside the page, where a canvas is at hand.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import { problems } from '../mall/answers/account/questions';
import { addressIn, arriveAt, openSharedShop, submitLogin, told } from './browser';

const shop = await openSharedShop();

/** A photo twice as wide as high: red, then green, blue and white from the left to the right. */
async function photo(page: Page): Promise<{ name: string; mimeType: string; buffer: Buffer }> {
  // This function runs in the browser and can hand back only what can be serialised, so the
  // picture leaves it as a data URL. Base64 holds no comma, so the greedy pattern below cuts away
  // exactly the prefix.
  const address = await page.evaluate(() => {
    const canvas = document.createElement('canvas');
    canvas.width = 800;
    canvas.height = 400;
    const context = canvas.getContext('2d');
    // Four strips of 200 fill the width of 800: place 1, green, covers 200 to 400, and place 2,
    // blue, covers 400 to 600.
    for (const [place, colour] of ['#f00', '#0f0', '#00f', '#fff'].entries()) {
      if (context) context.fillStyle = colour;
      context?.fillRect(place * 200, 0, 200, 400);
    }
    return canvas.toDataURL('image/png');
  });
  return {
    name: 'holiday.png',
    mimeType: 'image/png',
    buffer: Buffer.from(address.replace(/.*,/, ''), 'base64'),
  };
}

/** The object store can't be reached until the returned function is called. */
async function cutUploads(page: Page): Promise<() => Promise<void>> {
  await page.route('**/upload.localhost:*/**', (route) => route.abort());
  // Called without a handler, `unroute` drops whatever was set for this pattern, so the pattern
  // has to be the same as above.
  return () => page.unroute('**/upload.localhost:*/**');
}

/** The size of a picture, and its colours at the middles of its upper and its lower half. */
const looksOf = (frame: Frame, address: string) =>
  frame.evaluate(async (address) => {
    const picture = new Image();
    // The files have another origin than the page. Without this the canvas would be tainted and
    // `getImageData` would throw.
    picture.crossOrigin = 'anonymous';
    picture.src = address;
    await picture.decode();
    const canvas = document.createElement('canvas');
    canvas.width = picture.width;
    canvas.height = picture.height;
    const context = canvas.getContext('2d');
    context?.drawImage(picture, 0, 0);
    const colours = [0.25, 0.75].map((part) => {
      const [red = 0, green = 0, blue = 0] =
        context?.getImageData(picture.width / 2, picture.height * part, 1, 1).data ?? [];
      // The strongest channel names the colour, and `indexOf` takes the first of equals: 0, 255, 0
      // gives green, while white would come out as red.
      return ['red', 'green', 'blue'][[red, green, blue].indexOf(Math.max(red, green, blue))];
    });
    return [picture.width, picture.height, ...colours];
  }, address);

for (const where of ['browser', 'app'] as const) {
  test(`a member crops his picture and changes what the mall knows of him (${where})`, async () => {
    const member = shop.member();
    const page = await shop.newVisitor(where, 'member');
    await page.goto(addressIn(where, 'setting.html', shop.mall.port).whole);
    await (await arriveAt(page, 'setting.html')).click('text=账户与安全');
    let profile = await arriveAt(page, 'amendUserInfo.html');
    await profile.fill('[aria-label="姓名"]', 'A&B <小满>');
    await profile.click('text=点击修改头像');

    const address = `modifyPicture.html?url=${encodeURIComponent(member.user_head)}`;
    const cropper = await arriveAt(page, address);
    await cropper.setInputFiles('input[type=file]', await photo(page));
    await cropper.click('text=旋转');
    // The refusal meets the next request for an upload token. The cropper has to survive it, so
    // that a second click saves the same crop.
    shop.mall.next('qiniu/simple_uptoken', { refuse: '请稍后再上传' });
    await cropper.click('text=/^保存$/');
    await told(cropper, '请稍后再上传');
    await cropper.click('text=/^保存$/');

    profile = await arriveAt(page, 'amendUserInfo.html');
    const imgUrl = await profile.evaluate(() => localStorage.imgUrl);
    // The middle square of the photo spans 200 to 600, half green and half blue. A quarter turn
    // clockwise brings its left side to the top, hence green above blue.
    assert.deepEqual(await looksOf(profile, imgUrl), [260, 260, 'green', 'blue']);
    await profile.waitForSelector(`img[src^="${imgUrl}"]`);
    // Until the profile itself is saved, the new address lives only in `localStorage`; the mall's
    // record still has the old one.
    assert.notEqual(member.user_head, imgUrl);
    await profile.click('[aria-label^="性别"]');
    await profile.click('.choose-one >> text=男');
    await profile.click('[aria-label^="生日"]');
    await profile.click('.day-picker >> text=1990年');
    await profile.click('.day-picker >> text=2月');
    await profile.click('.day-picker .button');
    await profile.waitForSelector('text=1990-02-');
    await profile.click('text=保 存');

    const setting = await arriveAt(page, 'setting.html');
    const born = new Date(member.user_birthday);
    // The mall keeps the name escaped. Months count from 0, so February is 1, and the day is left
    // open because the test picks none.
    assert.deepEqual(
      [member.user_name, member.user_sex, member.user_head, member.star, born.getFullYear(), born.getMonth()],
      ['A&amp;B &lt;小满&gt;', 1, imgUrl, 4, 1990, 1],
    );
    const kept = await setting.evaluate(() => [
      JSON.parse(localStorage.phoneUser).user_head,
      localStorage.imgUrl,
    ]);
    assert.deepEqual(kept, [imgUrl, undefined]);

    // A save has to leave alone what the member did not touch, here a sex of 3 and no picture. The
    // name goes through the form a second time and must not be escaped twice.
    Object.assign(member, { user_sex: 3, user_head: '' });
    await setting.click('text=账户与安全');
    profile = await arriveAt(page, 'amendUserInfo.html');
    await profile.waitForFunction(() => document.querySelector('input')?.value === 'A&B <小满>');
    await profile.click('text=保 存');
    await arriveAt(page, 'setting.html');
    assert.deepEqual([member.user_name, member.user_sex, member.user_head], ['A&amp;B &lt;小满&gt;', 3, '']);
  });
}

test('a profile that is saved keeps what its member has changed on another page since', async () => {
  const page = await shop.visit('browser', 'amendUserInfo.html', 'member');
  await page.fill('[aria-label="姓名"]', '林小满');
  // The form was loaded before this change. A save that sent back each field as loaded would
  // restore the old birthday.
  shop.member().user_birthday = new Date(1991, 4, 6).getTime();
  await page.click('text=保 存');
  await told(page, '修改成功');
  const { user_name, user_birthday } = shop.member();
  assert.deepEqual([user_name, user_birthday], ['林小满', new Date(1991, 4, 6).getTime()]);
});

test('the picture that a member has chosen stays when his present one comes late', async () => {
  const page = await shop.newVisitor('browser', 'member');
  const present = `http://files.localhost:${shop.mall.port}/avatars/fox.svg`;
  // The promise runs its function at once, so `send` is its `resolve` before the route can be
  // asked. The present picture hangs until `send` is called.
  let send = () => {};
  const isDue = new Promise<void>((resolve) => {
    send = resolve;
  });
  await page.route('**/avatars/fox.svg*', (route) => isDue.then(() => route.continue()));
  const address = `modifyPicture.html?url=${encodeURIComponent(present)}`;
  // The usual wait for the load event could last as long as the held picture, so this one ends as
  // soon as the page begins to arrive.
  await page.goto(addressIn('browser', address, shop.mall.port).whole, { waitUntil: 'commit' });
  await page.setInputFiles('input[type=file]', await photo(page));
  await page.waitForSelector('.stage img[src^="blob:"]');
  // Listening starts before `send`, or the response could pass unnoticed.
  const arrival = page.waitForResponse(/fox\.svg/);
  send();
  await (await arrival).finished();
  // Nothing signals that the page has left the chosen picture alone, so it gets a moment to do
  // wrong before the second look.
  await page.waitForTimeout(100);
  await page.waitForSelector('.stage img[src^="blob:"]');
});

test('what a member has not finished waits for him, and for nobody else', async () => {
  const enter = async (page: Page, account: string) => {
    await submitLogin(page, { account });
  };
  const page = await shop.visit('browser', 'feedback.html', 'member');
  await page.getByLabel('您的建议').fill('包裹压坏了');
  shop.mall.next('phone/user/add_problem', { refuse: '请重新登录', status: '-999' });
  await page.click('text=提交');
  await arriveAt(page, 'login.html?redirect=feedback.html');
  await enter(page, '13857126021');
  await arriveAt(page, 'feedback.html');
  assert.equal(await page.getByLabel('您的建议').inputValue(), '包裹压坏了');

  await page.goto(page.url().replace('feedback', 'amendUserInfo'));
  await page.fill('[aria-label="姓名"]', '小满的新名');
  await page.click('text=点击修改头像');
  await page.waitForURL(/modifyPicture/);
  // A second page of the same context shares its storage, so the change of account there also
  // concerns the first page, which still has an unfinished name.
  const other = await page.context().newPage();
  await other.goto(page.url().replace(/modifyPicture.*/, 'setting.html'));
  await other.click('text=退出当前账户');
  await other.click('#dialog .answers >> text=确定');
  await arriveAt(other, 'login.html');
  await enter(other, '13600010002');
  await arriveAt(other, 'index.html');
  await page.goBack();
  await page.waitForFunction(
    () => document.querySelector<HTMLInputElement>('[aria-label="姓名"]')?.value === '赵谷雨',
  );
});

test('a report waits for its pictures, also for one that had to be sent again', async () => {
  const page = await shop.visit('browser', 'feedback.html', 'member');
  const text = page.getByLabel('您的建议');
  await text.fill('a<b');
  await text.press('End');
  // With 3 characters present, 498 more make 501, one above the limit. The whole insertion is
  // turned away, not cut to the 497 that would fit.
  await page.evaluate(() => document.execCommand('insertText', false, '长'.repeat(498)));
  assert.equal(await text.inputValue(), 'a<b');
  await page.waitForSelector('text=3/500');

  const picture = await photo(page);
  const choose = (...names: string[]) =>
    page.setInputFiles(
      'input[type=file]',
      names.map((name) => ({ ...picture, name })),
    );
  await choose('1.png', '2.png', '3.png', '4.png', '5.png');
  await told(page, '图片不能超过四张');
  // None of the five before was kept, or the count would not be 2/4. The comma in the first name
  // matters because the report joins its addresses with commas.
  await choose('one.edit,1.png', 'taken back.png');
  await page.waitForSelector('text=2/4');
  const mend = await cutUploads(page);
  await choose('later.png');
  // The second picture goes, and the one whose upload failed moves up into its place.
  await page.click('[aria-label="删除图片 2"]');
  await page.waitForSelector('text=点击重试');
  await page.click('text=提交');
  await told(page, '有图片没有上传成功，请重试或删除');
  assert.equal(problems(shop.mall.mall).filter(({ type }) => type === 2).length, 0);
  await mend();
  await page.click('text=提交');
  await told(page, '提交成功');

  const [report] = problems(shop.mall.mall).filter(({ type }) => type === 2);
  assert.equal(report?.content, 'a&lt;b');
  // A comma left in a file name would split one address into two and leave something in `more`.
  const [first = '', second = '', ...more] = report?.source_product_name.split(',') ?? [];
  assert.match(first, /^http:\/\/files\.localhost:\d+\/feedback\/\w{12}\.edit1\.png$/);
  assert.match(second, /\/feedback\/\w{12}\.png$/);
  assert.deepEqual(more, []);
  assert.deepEqual((await looksOf(page.mainFrame(), second)).slice(0, 2), [800, 400]);
});
