/*
 * Plays the shop's films on simulated phones and checks swiping, playback, likes, comments,
 * sharing and the way back to the list. The helpers work on the strip of films, in which the one
 * in front is the section that is not inert: a finger is drawn, the strip comes to rest, and then
 * that film alone must play. The tests share one shop and one member, and compare the pages with
 * the mall's live objects. Answers of the mall are delayed, dropped or refused, and the last two
 * tests imitate how iPhones restrain playback.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Frame, Page, Route } from 'playwright-core';
import type * as ShellModule from '../src/shell';
import {
  addressIn,
  arriveAt,
  chromium,
  frontFrame,
  openSharedShop,
  pressBack,
  sees,
  submitLogin,
  tapBeside,
  toLast,
  told,
  until,
} from './browser';

/**
 * Shell exists in the page and not in Node.js; the declaration gives its type to code that
 * evaluate sends there.
 */
declare const Shell: typeof ShellModule;

const shop = await openSharedShop();
/**
 * This is the mall's own object for the member, so later reads of it show what the pages have
 * changed.
 */
const own = shop.member();
const video = (title: string) => {
  const found = shop.mall.mall.articles.find(
    (article) => article.type === 2 && article.title.includes(title),
  );
  assert(found);
  return found;
};

/**
 * Neighbouring films are in the document too, with the same buttons and headings. Selectors start
 * from here so that they do not hit one of those.
 */
const front = '.videos section:not([inert])';

/** Waits for a film to be the one in front, and to play alone. */
async function plays(page: Page | Frame, title: string): Promise<void> {
  await page.waitForSelector(`${front} h1 >> text=${title}`);
  // Exactly one video may be running, and it must be the one in front; a neighbour that plays on
  // fails this as well. The selector is passed as an argument because a function evaluated in the
  // page cannot see the test's variables.
  await until(`${title} plays alone`, () =>
    page.evaluate((front) => {
      const playing = [...document.querySelectorAll('video')].filter(({ paused }) => !paused);
      return playing.length === 1 && playing[0] === document.querySelector(`${front} video`);
    }, front),
  );
}

/** Draws a finger over the middle of the screen. */
async function drag(page: Page, right: number, down: number): Promise<void> {
  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', share = 0) => {
    // The share runs from 0 to 1 and the path is centred on the middle. With right = -280 the
    // finger starts at 187 + 140 = 327 and ends at 187 - 140 = 47, moving 35 pixels at each of the
    // eight steps. The protocol wants an empty list of points when the touch ends.
    const point = { x: 187 + right * (share - 0.5), y: 400 + down * (share - 0.5) };
    return finger.send('Input.dispatchTouchEvent', { type, touchPoints: type === 'touchEnd' ? [] : [point] });
  };
  await touch('touchStart');
  for (let step = 1; step <= 8; step += 1) await touch('touchMove', step / 8);
  await touch('touchEnd');
  await finger.detach();
}

/** Swipes to the next film, or with -1 to the one before, and waits until it rests. */
async function swipe(page: Page, by: 1 | -1): Promise<void> {
  // Counts in widths of the strip, so a film at rest gives a whole number and a moving one a
  // fraction.
  const place = () => page.$eval('.strip', (strip) => strip.scrollLeft / strip.clientWidth);
  const from = await place();
  // The finger goes against the direction of travel: to reach the next film it moves left. The
  // exact comparison below then holds back the next step until the strip has settled.
  await drag(page, -280 * by, 0);
  await until('the next film rests', async () => (await place()) === from + by);
}
const next = (page: Page) => swipe(page, 1);
const previous = (page: Page) => swipe(page, -1);

test('films follow one another past both ends of a column; who goes back finds the row that he left', async () => {
  const page = await shop.visit('browser', 'videoList.html');
  await page.click('.video-tabs >> text=产地');
  await page.click('section:not([inert]) .video-card >> text=跟阿周进山取蜜');
  await plays(page, '跟阿周进山取蜜');
  await previous(page);
  await plays(page, '海上的第一网');
  await next(page);
  await plays(page, '跟阿周进山取蜜');

  await next(page);
  await plays(page, '清早五点');

  // Faster than they come: each swipe counts, and the column has four of them.
  shop.mall.next('article/find_article_detail', { delay: 600, always: true });
  await page.reload();
  await plays(page, '清早五点');
  // The reload has thrown away what was fetched, and the answers take 600 ms. Four swipes in a
  // column of four come full circle, so a swipe lost or counted twice would end on another film.
  for (let count = 1; count <= 4; count += 1) await next(page);
  await plays(page, '清早五点');
  shop.mall.next('article/find_article_detail');

  // One step back has to reach the list, however many films were swiped through; they may not
  // leave entries of their own in the history.
  await page.goBack();
  await page.waitForSelector('.video-tabs [aria-current] >> text=产地');
  await page.click('.video-tabs >> text=精选');
  const last = page.locator('.video-card', { hasText: '下雨天' });
  // The list grows as its end comes into view, so scrolling is repeated until the wanted row is
  // there.
  await until('the second ten', async () => {
    await toLast(page.locator('section:not([inert]) .video-card'));
    return last.isVisible();
  });
  await last.click();
  await plays(page, '下雨天');
  await page.click('[aria-label=返回]');
  await last.waitFor();
  await until('the row that was left', () =>
    last.evaluate((card) => {
      // The row must lie wholly inside the window. Being in the document would not show that the
      // scroll position came back.
      const { top, bottom } = card.getBoundingClientRect();
      return top >= 0 && bottom <= window.innerHeight;
    }),
  );

  // Who has come by a link that was shared finds the list in its place.
  const guest = await shop.visit('browser', 'videoDetail.html?id=507');
  await guest.waitForSelector(`${front} h1`);
  const pages = await guest.evaluate(() => history.length);
  await guest.click('[aria-label=返回]');
  await guest.waitForSelector('.video-card');
  // With no list behind the film, the button opens one in place of the current entry. An unchanged
  // length shows that the browser's own back key would not return to the film.
  assert.equal(await guest.evaluate(() => history.length), pages);

  // The next one comes by itself, once the film before it has come at a second try.
  shop.mall.next('article/find_article_detail', { drop: true, always: true });
  const late = await shop.visit('browser', 'videoDetail.html?id=501&columnid=29');
  await late.waitForSelector(`${front} >> text=重新加载`);
  await next(late);
  shop.mall.next('article/find_article_detail');
  await late.click(`${front} >> text=重新加载`);
  await plays(late, '三分钟');
});

test('members like films, keep them and talk about them; what fails leaves everything as it was', async () => {
  const film = video('三分钟');
  const page = await shop.visit('browser', `videoDetail.html?id=${film.id}&columnid=29`, 'member');
  await plays(page, '三分钟');
  const heart = page.locator(`${front} .like`);
  assert.equal(await heart.innerText(), '9999');
  // A refused like must fall back to not pressed.
  shop.mall.next('phone/praise/add_praise', { refuse: '系统繁忙' });
  await heart.click();
  await told(page, '系统繁忙');
  assert.equal(await heart.getAttribute('aria-pressed'), 'false');
  // Here the mall does count the like and its answer is lost, so the heart stays pressed. 9999 + 1
  // is 10000, which is shown as 1.0w.
  shop.mall.next('phone/praise/add_praise', { lose: true });
  await heart.click();
  await page.waitForSelector(`${front} .like[aria-pressed=true] >> text=1.0w`);

  const favourites = own.favorites.length;
  await page.click(`${front} .star`);
  await until('it is among the favourites', () => film.keptBy.has(own.id));
  // A film is kept in its own keptBy, so the member's list of favorites may not grow.
  assert.equal(own.favorites.length, favourites);

  await drag(page, 0, -120);
  const panel = page.locator('.video-talk');
  // Waiting for index 14 means that at least fifteen comments are loaded. With the one written
  // below, the count at the film becomes 16.
  await panel.locator('.comment').nth(14).waitFor();
  await panel.locator('.say').click();
  await page.fill('textarea', '太短了');
  await page.click('text=发表');
  await told(page, '评论内容不能少于6个字');
  await page.fill('textarea', '今晚就照着做一碗');
  // The comment is stored although its answer is lost. The page has to report success, and the
  // count at the end of the test shows that it was stored once.
  shop.mall.next('phone/product/add_comment', { lose: true });
  await page.click('text=发表');
  await told(page, '评论成功');
  await panel.locator('.comment').first().locator('text=今晚就照着做一碗').waitFor();

  // The new comment is on top, so index 1 is the one that led before. A locator is resolved at
  // each use, so it finds the same row again after the panel has been closed and reopened.
  const second = panel.locator('.comment').nth(1);
  await second.locator('text=回复').click();
  await page.fill('textarea', '我也看了三遍');
  await page.click('text=发表');
  await second.locator(`.answers-below >> text=${own.user_name}：我也看了三遍`).waitFor();
  // It counts where it was tapped, also when the answer comes after the next film.
  let answer = () => {};
  shop.mall.next('phone/praise/add_praise', { after: new Promise<void>((done) => (answer = done)) });
  await second.locator('.praise').click();
  const close = () => tapBeside(panel.locator('.backdrop'));
  await close();
  await page.waitForSelector(`${front} .count >> text=16`);
  await next(page);
  await page.click(`${front} .count`);
  await panel.locator('text=太阳一高').waitFor();
  // The answer is let go while the next film's panel is open, so a mark set on whatever is in
  // front would land on the wrong comment.
  answer();
  await close();
  await previous(page);
  await page.click(`${front} .count`);
  await second.locator('.praise[aria-pressed=true]').waitFor();

  const said = shop.mall.mall.reviews.filter(({ product_id }) => product_id === film.id);
  assert.equal(said.filter(({ comment_content }) => comment_content === '今晚就照着做一碗').length, 1);
  // Taking the answer off with pop also removes it from the mall's data.
  assert.deepEqual(said[1]?.childList.pop(), { comment_content: '我也看了三遍', user_name: own.user_name });
});

test('a guest who likes a film or says something signs in at once, and finds it done on the film that he saw', async () => {
  const film = video('给绿植换盆');
  // The visit begins one film earlier, so the address first opened is not the film that is liked.
  // Signing in has to lead back to the one reached by the swipe.
  const page = await shop.visit('browser', `videoDetail.html?id=${video('清早五点').id}&columnid=29`);
  await plays(page, '清早五点');
  await next(page);
  await plays(page, '给绿植换盆');
  await page.click(`${front} .like`);
  await submitLogin(page);
  await page.waitForSelector(`${front} .like[aria-pressed=true]`);
  await page.waitForSelector(`${front} h1 >> text=给绿植换盆`);
  assert(film.praisedBy.has(own.id));

  const other = await shop.visit('browser', `videoDetail.html?id=${film.id}`);
  await other.click(`${front} .say`);
  await other.fill('textarea', '原来要先歇两天');
  await other.click('text=发表');
  await submitLogin(other);
  await other.waitForSelector('.video-talk .comment >> text=原来要先歇两天');
});

test('films are shared by their own name, and bring no reward; in the app they rest below other pages', async () => {
  const shared = async (phone: Page, title: string) => {
    // The message changes after the film does, so the link is read once the description begins
    // with the new title; read earlier, it could still be the previous film's.
    await phone.waitForFunction((title) => window.phone.shareMessage().desc.startsWith(title), title);
    return phone.evaluate(() => window.phone.shareMessage().link);
  };
  const guest = await shop.visit('wechat', 'videoDetail.html?id=501&columnid=29&user_referee=13600010004');
  // The shared link drops columnid and keeps the referee with whom the guest came. After the strip
  // has moved on it names film 502.
  assert.match(await shared(guest, '跟阿周进山取蜜'), /videoDetail\.html\?id=501&user_referee=13600010004$/);
  const page = await frontFrame(guest);
  await page.$eval('.strip', (strip) => strip.scrollBy(strip.clientWidth, 0));
  assert.match(await shared(guest, '三分钟'), /videoDetail\.html\?id=502&user_referee=13600010004$/);

  const phone = await shop.visit('app', 'videoList.html', 'member');
  await (await arriveAt(phone, 'videoList.html')).click('.video-card');
  const film = await arriveAt(phone, 'videoDetail.html?id=501&columnid=29');
  await plays(film, '跟阿周进山取蜜');
  await film.click('[aria-label=分享]');
  await phone.click('text=发送给微信好友');
  await phone.click('text=发送');
  await sees(phone, '分享成功!');
  assert.equal(shop.asked('common/find_sign').length, 0);
  await film.click(`${front} .buy`);
  await arriveAt(phone, 'goodDetails.html?id=10205');
  // The film's page stays alive below the product page. It has to pause there and go on by itself
  // when it is in front again.
  assert.equal(await film.$eval(`${front} video`, (video: HTMLVideoElement) => video.paused), true);
  await pressBack(phone);
  await plays(film, '跟阿周进山取蜜');
  await film.click('[aria-label=返回]');
  await arriveAt(phone, 'videoList.html');
});

test('on an iPhone WeChat lets a film begin as soon as it knows the page, unless its viewer has stopped it by then', async () => {
  const phone = await shop.newVisitor('wechat', 'member');
  const late: Route[] = [];
  // The routes are collected and left unanswered, so the script stays on its way until the test
  // continues them.
  await phone.route('**/wechat.js', (script) => void late.push(script));
  const { whole } = addressIn('wechat', 'videoDetail.html?id=501&columnid=29', shop.mall.port);
  await phone.goto(`${whole}&system=ios`);
  const page = await frontFrame(phone);
  await page.click(`${front} [aria-label=播放]`);
  await plays(page, '跟阿周进山取蜜');
  await page.click(`${front} [aria-label=暂停]`);
  const isPaused = () => page.$eval(`${front} video`, (film: HTMLVideoElement) => film.paused);
  await until('the film rests', isPaused);
  await until("WeChat's script", () => late.length);
  for (const script of late) await script.continue();
  // Waits in the page until WeChat is ready, the moment at which the film would begin by itself.
  // Checked any earlier, a resting film would prove nothing.
  await page.evaluate(() => Shell.weChat());
  assert.equal(await isPaused(), true);

  await phone.unroute('**/wechat.js');
  await phone.reload();
  // This is the counterpart: with the script coming through and nobody tapping, the film has to
  // start.
  await plays(await frontFrame(phone), '跟阿周进山取蜜');
});

test('a film that an iPhone stops when it hears it goes on silently, until the first tap', async (t) => {
  // Playback with sound must be allowed without a tap here, or Chromium itself would refuse it
  // before the imitation below could stop it. The separate browser is closed even if the test
  // fails.
  const browser = await chromium('--autoplay-policy=no-user-gesture-required');
  t.after(() => browser.close());
  const page = await shop.newVisitor('safari', 'guest', browser);
  // Imitates the iPhone before the page's own scripts run: play succeeds, but a film with sound is
  // paused 100 ms later unless a finger has touched the page. The native play is kept first,
  // because the replacement calls it.
  await page.context().addInitScript(() => {
    const { play } = HTMLMediaElement.prototype;
    let isTouched = false;
    addEventListener('pointerdown', () => {
      isTouched = true;
    });
    HTMLMediaElement.prototype.play = async function () {
      await play.call(this);
      if (!this.muted && !isTouched) setTimeout(() => this.pause(), 100);
    };
  });
  await page.goto(`${shop.mall.url}/dist/videoDetail.html?id=501&columnid=29`);
  const film = page.locator(`${front} video`);
  const state = () => film.evaluate(({ paused, muted }: HTMLVideoElement) => ({ paused, muted }));
  await page.waitForSelector('text=点一下，打开声音');
  assert.deepEqual(await state(), { paused: false, muted: true });
  // The tap has to bring the sound back and not stop the film, although it lands on the button
  // that otherwise plays and pauses.
  await page.click(`${front} .play`);
  assert.deepEqual(await state(), { paused: false, muted: false });
});
