/*
 * Reads the mall's articles as guest and as member and checks what each may see, earn and write.
 * The tests act in the page and then compare it with the mall's own records and request log, which
 * live in the same process. They share one member, whose level and red packets carry over from
 * test to test, so amounts are measured against an earlier reading. Refused or lost answers are
 * ordered with `shop.mall.next` before the step that sends the request.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { signedIn, visit } from '../mall/visit';
import {
  arriveAt,
  frontFrame,
  openSharedShop,
  pressBack,
  sees,
  submitLogin,
  toLast,
  told,
  until,
} from './browser';

const shop = await openSharedShop();
/**
 * The mall's live record of the member: setting `star` here changes what the mall lets him read,
 * and `user_integral` shows what it has credited.
 */
const own = shop.member();

test('each level reads its own columns, and who comes back from an article finds his row', async (t) => {
  const { star } = own;
  // Puts the level back even if an assertion fails midway; the later tests use the same member.
  t.after(() => {
    own.star = star;
  });
  // Returns the names of the columns and those of the locked parts, each joined by commas. It
  // waits for an article first, as the tabs could otherwise be read before the page has filled
  // them.
  const seen = async (page: Page) => {
    await page.waitForSelector('.article-card');
    const names = async (selector: string) => (await page.locator(selector).allInnerTexts()).join();
    return [await names('.news-tabs .tab'), await names('.news-parts [aria-disabled=true]')];
  };
  const guest = await shop.visit('browser', 'mallInformation.html');
  assert.deepEqual(await seen(guest), ['好物志,生活课,商城动态,市场公告', '钻石品鉴']);
  own.star = 5;
  // Signing in on the way brings him another column, and he comes back to his own.
  await guest.click('.news-tabs >> text=市场公告');
  await guest.click('section[aria-hidden=false] .article-card');
  await guest.click('article .praise');
  await submitLogin(guest);
  await guest.waitForSelector('article .praise[aria-pressed=true]');
  await guest.goBack();
  await guest.waitForSelector('.news-tabs >> text=达人内参');
  // The new column goes in before the one he was reading, which moves from position 3 to 4,
  // counted from 0. A page that remembered the position alone would now show the wrong column.
  await guest.waitForSelector('.news-tabs [aria-current]:text-is("市场公告")');
  const page = await shop.visit('browser', 'mallInformation.html?id=1&sid=13', 'member');
  assert.deepEqual(await seen(page), ['好物志,生活课,商城动态,达人内参,市场公告', '']);
  await page.waitForSelector('text=五款红酒盲品记录');
  assert.equal(await page.locator('.article-card').count(), 1);

  await page.click('.news-parts >> text=全部');
  const last = page.locator('.article-card', { hasText: '雨伞的骨头' });
  // Scrolls to the last card on each try, because reaching the end is what loads further articles,
  // and the wanted one is not among the first.
  await until('the second ten', async () => {
    await toLast(page.locator('.article-card'));
    return last.isVisible();
  });
  await last.click();
  await page.waitForSelector('h1 >> text=雨伞的骨头');
  await page.goBack();
  await last.waitFor();
  // The whole row has to lie within the window. This is polled, since the list may be scrolled to
  // its place after the row is there.
  await until('the row that was left', () =>
    last.evaluate((row) => {
      const { top, bottom } = row.getBoundingClientRect();
      return top >= 0 && bottom <= window.innerHeight;
    }),
  );

  // What is closed is closed by its number, too.
  const { id } = shop.mall.mall.articles.find(({ title }) => title.startsWith('五款红酒')) ?? {};
  assert(id);
  own.star = 4;
  const ask = await signedIn(shop.mall);
  const comments = await ask('productshow/find_comment', { obj_type: 2, product_id: id });
  // At level 4 the article and its comments are both refused, with the same words as for an
  // article that doesn't exist, so the answer doesn't give away that there is one.
  for (const asked of [await ask('article/find_article_detail', { id }), comments])
    assert.equal(asked.errMsg, '文章不存在或已删除');
  const all = await visit(shop.mall)<{ id: number }[]>('article/find_article', {
    consult_column_id: 1,
    y: 50,
  });
  // The length is checked as well because `every` is true for an empty list; more than ten also
  // shows that one request can bring more than the page's usual ten.
  assert(all.data.length > 10 && all.data.every((article) => article.id !== id));
});

test('half a minute of reading brings red packets, once, also when the answer is lost', async () => {
  const packets = own.user_integral;
  const claims = () => shop.asked('phone/viewRewardRecord/getViewReward').length;
  const guest = await shop.visit('browser', 'mallInforDetail.html?id=302');
  await guest.waitForSelector('.comment');
  assert.equal(await guest.locator('.reward-badge').count(), 0);

  const page = await shop.newVisitor('browser', 'member');
  // The clock and the refusal must both be set before the page loads: its timers then run on the
  // test's time, and its first question about the reward fails, which brings the button to load it
  // again.
  await page.clock.install();
  shop.mall.next('viewReward/select', { refuse: '系统繁忙' });
  await page.goto(`${shop.mall.url}/dist/mallInforDetail.html?id=302&user_referee=13600010004`);
  await page.click('[aria-label=重新加载阅读奖励]');
  await page.waitForSelector('.reward-badge.reading');
  await toLast(page.locator('.comment'));
  await page.waitForFunction(
    () => document.querySelector<SVGElement>('.ring')?.style.strokeDashoffset === '5',
  );
  // Refuses the claim that falls due after 31 seconds. The badge must become usable again and
  // nothing may be credited.
  shop.mall.next('phone/viewRewardRecord/getViewReward', { refuse: '系统繁忙' });
  await page.clock.runFor(31_000);
  await page.waitForSelector('.reward-badge.due:enabled');
  assert.equal(own.user_integral, packets);

  // Now the answer gets lost, so the page can't know whether the claim was granted and must ask
  // again. The balance may still rise by 2 just once, not by 4.
  shop.mall.next('phone/viewRewardRecord/getViewReward', { lose: true });
  await page.clock.runFor(3000);
  await page.click('.reward-badge.due');
  await page.waitForSelector('.reward-badge.received');
  assert.equal(own.user_integral, packets + 2);
  const before = claims();
  assert.equal(shop.asked('phone/viewRewardRecord/getViewReward')[0]?.params.user_referee, '13600010004');

  const next = await shop.visit('browser', 'mallInforDetail.html?id=302', 'member');
  await next.click('.reward-badge.received');
  await next.waitForSelector('#r_ready >> text=2红包');
  // On a later visit the badge shows the 2 packets at once, and the log must hold no further
  // claim.
  assert.equal(claims(), before);

  // Who signs out in another window stays with what he reads.
  const reader = await shop.newVisitor('browser', 'member');
  await reader.clock.install();
  await reader.goto(`${shop.mall.url}/dist/mallInforDetail.html?id=301`);
  await reader.waitForSelector('.reward-badge.reading');
  await toLast(reader.locator('.comment'));
  // A page of the same context shares `localStorage` with the reader, so clearing it here signs
  // him out there. The 35 seconds that follow would have been enough for a claim.
  const window = await reader.context().newPage();
  await window.goto(`${shop.mall.url}/dist/rule.html`);
  await window.evaluate(() => localStorage.clear());
  await reader.waitForSelector('.reward-badge', { state: 'detached' });
  await reader.clock.runFor(35_000);
  assert.equal(claims(), before);
});

test('a guest who praises an article or comments on it signs in at once and finds it done', async () => {
  const article = shop.mall.mall.articles.find(({ id }) => id === 305);
  assert(article);
  const page = await shop.visit('browser', 'mallInforDetail.html?id=305');
  const praise = page.locator('article .praise');
  await praise.click();
  await submitLogin(page);
  await page.waitForSelector('article .praise[aria-pressed=true]');
  assert(article.praisedBy.has(own.id));
  // The number shown is the article's `false_praise` plus those who really praised it: with 10
  // there and one member it reads 11. The second click takes the praise back and leaves the set
  // empty.
  assert.equal(await praise.innerText(), String(article.false_praise + 1));
  await praise.click();
  await page.waitForSelector('article .praise[aria-pressed=false]');
  assert.equal(article.praisedBy.size, 0);

  const other = await shop.visit('browser', 'mallInforDetail.html?id=305');
  await other.click('text=写评论');
  await submitLogin(other);
  await other.fill('textarea', '照着炖了一锅，很香');
  await other.click('text=发表');
  await other.waitForSelector('.comment >> text=照着炖了一锅，很香');
  await other.waitForSelector('.comment >> text=刚刚');
});

test('in the app a new comment stands below the article to which its writer returns, and counts in the list', async () => {
  const phone = await shop.visit('app', 'mallInformation.html', 'member');
  const list = await arriveAt(phone, 'mallInformation.html');
  const card = list.locator('.article-list li').nth(1);
  // Reads the number before 评论 from the row. If it is missing the result is NaN, which equals
  // nothing, so the last check can't pass by mistake.
  const comments = async () => Number(/(\d+)评论/.exec(await card.innerText())?.[1]);
  const before = await comments();
  await card.click();
  const article = await until('an article', async () => {
    const frame = await frontFrame(phone);
    return frame.url().includes('mallInforDetail') ? frame : undefined;
  });
  await article.click('text=写评论');
  const form = await arriveAt(phone, 'goodComments.html?type=2');
  await form.fill('textarea', '新米果然要少放水');
  await form.click('text=发表');
  await sees(phone, '新米果然要少放水');
  await until('the article in front', async () =>
    (await frontFrame(phone)).url().includes('mallInforDetail'),
  );
  // The list was kept behind the article, so its old count would stand unless the row is brought
  // up to date on return.
  await pressBack(phone);
  await until('one comment more', async () => (await comments()) === before + 1);
});

test('WeChat shares the column and the article that are in front; outside the mall comments lead to the app', async () => {
  // Until the mall has signed the page, WeChat shares it by its own title and address.
  const shares = (phone: Page, title: string, link: string) =>
    until(`${title}: ${link}`, async () => {
      const shared = await phone.evaluate(() => window.phone.shareMessage());
      return shared.title.startsWith(title) && shared.link.endsWith(`/${link}`);
    });
  const phone = await shop.visit('wechat', 'mallInformation.html', 'member');
  await shares(phone, '好物志', 'mallInformation.html?tab=0&id=1&user_referee=13857126021');
  await (await frontFrame(phone)).click('text=生活课');
  await shares(phone, '生活课', 'mallInformation.html?tab=1&id=2&user_referee=13857126021');

  const reader = await shop.visit('wechat', 'mallInforDetail.html?id=307&iswx=1&user_referee=13600010004');
  // A visitor who hasn't signed in passes on the referee from the link he came by, while a
  // member's own number goes into the links above. `iswx=1` is dropped from the shared address.
  await shares(reader, '龟背竹黄叶了怎么办', 'mallInforDetail.html?id=307&user_referee=13600010004');
  const article = await frontFrame(reader);
  await article.click('text=写评论');
  await told(article, '请下载APP!');
  assert.equal(await article.locator('.title-bar').count(), 0);

  // Set before the visit, because the page asks for the signature while it opens; the refusal must
  // be told to the reader.
  shop.mall.next('wxpay/share', { refuse: '系统繁忙' });
  const refused = await shop.visit('wechat', 'mallInforDetail.html?id=307');
  await told(await arriveAt(refused, 'mallInforDetail.html?id=307'), '签名校验接口获取失败!');
});
