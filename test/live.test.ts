/*
 * Plays live broadcasts through in several browser pages at once: the anchor's studio, the rooms
 * of viewers and the replays, as seen in a browser, in WeChat and in the app. Pages are driven
 * through the frame in front, while the tests change the mall directly, by writing to its
 * broadcasts or by `shop.mall.next`, which spoils or delays answers to a path. All tests share one
 * mall, so they depend on their order: several first give the broadcast new times, and compare
 * requests and balances with what they were before.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import { broadcasts, setLive } from '../mall/answers/media/live';
import { signedIn } from '../mall/visit';
import type * as ShellModule from '../src/shell';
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

declare const Shell: typeof ShellModule;

const shop = await openSharedShop();

const query = 'id=2&liveId=2&userId=4';
const room = `livePlayer.html?${query}`;
/** A broadcast that is to begin tomorrow. */
const waiting = 'livePlayer.html?id=3&liveId=1&userId=5';
const anchor = { account: '13600010004' };

/**
 * Broadcast 2 stands at index 1. It is the one that `query` names, for room, studio and replay
 * alike.
 */
const book = () => broadcasts(shop.mall.mall)[1] ?? assert.fail();

/** Comes to the room. In the app its buttons lie over the phone's picture. */
async function enter(setting: Setting, as: 'member' | 'guest' = 'member', address = room): Promise<Page> {
  const page = await shop.visit(setting, address, as);
  if (as === 'member') await inRoom(page);
  return page;
}

/**
 * Looks up the front frame anew at each try, as signing in or moving on replaces it. A frame that
 * vanishes meanwhile counts as not yet. Either the tools or the notice before the start will do,
 * so the room need not be on air.
 */
async function inRoom(page: Page): Promise<Frame> {
  return until('the room', async () => {
    const frame = await frontFrame(page).catch(() => undefined);
    return (await frame
      ?.locator('.room .tools, .room .before')
      .count()
      .catch(() => 0))
      ? frame
      : undefined;
  });
}

const studioIn = (setting: Setting) => addressIn(setting, `livePusher.html?${query}`, shop.mall.port).whole;

/** Opens the page on which the anchor broadcasts, and signs him in. */
async function openStudio(setting: Setting = 'app'): Promise<Page> {
  const page = await shop.newVisitor(setting);
  // The page knows whose broadcast it is before it is left for the login page. In the app it asks for members only.
  const isKnown = setting !== 'app' && page.waitForResponse('**/liveBook/getById*');
  // Holds back the login page until the answer about the broadcast has come. In the app `isKnown`
  // is false, and awaiting that goes on at once. Both the route and the wait are set up before the
  // first navigation, so neither can miss it.
  await page.route('**/login.html*', async (route) => {
    await isKnown;
    await route.continue();
  });
  await comeToStudio(page, setting);
  return page;
}

/**
 * Expects to be asked for a login, so the visitor must not be signed in when this is called.
 */
async function comeToStudio(page: Page, setting: Setting = 'app'): Promise<void> {
  await page.goto(studioIn(setting));
  await until('he is asked who he is', async () => (await frontFrame(page)).url().includes('login.html'));
  await submitLogin(await frontFrame(page), anchor);
  await inRoom(page);
}

/** Waits until the anchor's picture moves, on the page or on the phone that plays it. */
async function seesAnchor(page: Page): Promise<void> {
  // Width is 0 until the film's data has come, and the time must have passed 0.2 seconds, so a
  // still first picture is not enough.
  const isMoving = () => {
    const film = document.querySelector('video');
    return Boolean(film?.videoWidth && film.currentTime > 0.2);
  };
  await until('a moving picture', async () => {
    // In the app the video lies in the outer page, not in the room's frame, so both places are
    // asked.
    const places = [page, await frontFrame(page).catch(() => page)];
    const moving = await Promise.all(places.map((place) => place.evaluate(isMoving).catch(() => false)));
    return moving.includes(true);
  });
}

/**
 * Returns as soon as Enter is pressed. Callers have to wait for the text to appear themselves.
 */
async function say(page: Page, text: string): Promise<void> {
  const frame = await inRoom(page);
  await frame.click('text=说点什么...');
  await frame.fill('.room-say input', text);
  await frame.press('.room-say input', 'Enter');
}

/**
 * Lists starts as well as ends, in the order asked: '1' for a start, '2' for an end. Refused
 * requests count too.
 */
const ends = () => shop.asked('phone/liveBroadcastRecord/save').map(({ params }) => params.type);

test('an anchor broadcasts from the app: viewers watch, talk, buy and give gifts, and see it again', async () => {
  // One hour ahead is less than a full hour once the page shows it, hence 00 days and 00 hours in
  // the countdown.
  book().startTime = Date.now() + 3_600_000;
  const viewer = await enter('browser');
  await sees(viewer, '直播即将开始');
  await sees(viewer, '倒计时 00 天 00 时');
  const others = [await enter('wechat'), await enter('app')];

  const studio = await openStudio();
  const controls = await frontFrame(studio);
  // Spoils one answer only: the first tap is refused, the second begins the broadcast.
  shop.mall.next('phone/liveBroadcastRecord/save', { refuse: '请稍后开始' });
  await controls.click('text=开始直播');
  await told(controls, '请稍后开始');
  await controls.click('text=开始直播');
  for (const page of [viewer, ...others]) await seesAnchor(page);

  await say(viewer, '锅多重');
  await say(studio, '两斤半');
  for (const page of [viewer, studio, ...others]) {
    await sees(page, '锅多重');
    await sees(page, '陈立秋(主播)：');
  }
  await viewer.click('button:text-is("关注")');
  await viewer.waitForSelector('button:text-is("已关注")');

  await viewer.click('[aria-label=商品]');
  await viewer.click('.room-goods li button');
  await arriveAt(viewer, 'goodDetails.html?id=10705');
  // Coming back from the product must bring the moving picture back, not just the room.
  await pressBack(viewer);
  await seesAnchor(viewer);

  const member = shop.member();
  // Without coins a gift leads to buying some. The wrong password must cost nothing: after the
  // right one there are 0 + 10 coins, and the balance is lower by exactly 1.
  member.live_currency = 0;
  const before = member.user_balance;
  await viewer.click('[aria-label=送礼物]');
  await viewer.click('[aria-label=玫瑰]');
  await viewer.click('[aria-label=玫瑰]');
  await viewer.click('text=1.00元');
  await typePassword(viewer, '111111');
  await told(viewer, '支付密码不正确');
  await typePassword(viewer);
  await viewer.waitForSelector('.gifts >> text=10币/');
  assert.deepEqual([member.live_currency, member.user_balance], [10, before - 1]);
  await viewer.click('[aria-label=玫瑰]');
  await viewer.click('[aria-label=玫瑰]');
  for (const page of [viewer, studio, ...others]) await sees(page, '送出了玫瑰');
  // Both taps together have cost 5 coins, so 10 have become 5.
  assert.equal(member.live_currency, 5);

  // The refused start and the one that succeeded.
  assert.deepEqual(ends(), ['1', '1']);
  shop.mall.next('phone/liveBroadcastRecord/save', { drop: true, always: true });
  await controls.click('[aria-label=返回]');
  await answer(studio, '确定');
  await sees(studio, '直播可能还没有结束');
  // Without options it lifts the lasting fault set above, so sending again gets through.
  shop.mall.next('phone/liveBroadcastRecord/save');
  await answer(studio, '重新发送');
  for (const page of [viewer, ...others]) await sees(page, '直播已结束');

  // Who opens the room's address after the end is led to the replay of the same broadcast.
  const late = await shop.visit('app', room, 'member');
  const replay = await arriveAt(late, `livePlayback.html?${query}`);
  await replay.waitForSelector('.film.portrait');
  await seesAnchor(late);
});

test('what was said while a viewer was away stands above what he hears, once', async () => {
  const page = await enter('browser', 'member', waiting);
  await sees(page, '进入直播间');
  const said = async () => {
    const rows = await page.locator('.room-chat li').allInnerTexts();
    // A row reads as name, full-width colon, text; the last piece is what was said. Rows with
    // other texts, such as the greeting, are dropped.
    return rows.map((row) => row.split('：').pop()).filter((text) => /^[一二三]$/.test(text ?? ''));
  };
  // The answer to the first message gets lost. If sending it again stored it twice, the list after
  // reloading would show it twice.
  shop.mall.next('live', { lose: true });
  await say(page, '一');
  await say(page, '二');
  // The two messages and two other rows, which `said` leaves out.
  await until('both are there', async () => (await page.locator('.room-chat li').count()) === 4);
  await page.reload();
  await sees(page, '二');
  assert.deepEqual(await said(), ['一', '二']);

  // The room tells of it while the mall's history, which has it too, is on its way.
  let arrive = () => {};
  shop.mall.next('liveBookMessage/iPage', {
    after: new Promise<void>((done) => {
      arrive = done;
    }),
  });
  await page.reload();
  await say(page, '三');
  await sees(page, '三');
  // The history is still held back, so only what the room itself has told is there.
  assert.deepEqual(await said(), ['三']);
  arrive();
  await sees(page, '二');
  // The history brings the third message again. It must not be doubled, and the older ones must go
  // above it.
  assert.deepEqual(await said(), ['一', '二', '三']);

  // The mall forgets every login. The message that meets this has to outlast the login page and
  // appear without being typed again.
  shop.mall.mall.sessions.clear();
  await say(page, '四');
  await until('he is asked who he is', () => page.url().includes('login.html'));
  await submitLogin(page);
  await sees(page, '四');
});

test('every tap is a like, and a replay plays its parts one after the other', async () => {
  const ended = broadcasts(shop.mall.mall)[3];
  assert(ended);
  const film = ended.playbackUrl.slice(1);
  // All parts are the same film, told apart by the last digit of the address, which `playing`
  // reads. The replay starts with ?1, goes on to ?2 when that ends, and stays there after the last
  // one.
  ended.playbackUrl = `${film}?0,${film}?1,${film}?2`;
  const { likes } = ended;
  const page = await shop.visit('browser', 'livePlayback.html?id=4&liveId=2&userId=4', 'member');
  const playing = async () => (await page.getAttribute('.film', 'src'))?.slice(-1);
  assert.equal(await playing(), '1');
  // Announces the end by hand, so the test need not wait for the film to run out.
  const end = () => page.dispatchEvent('.film', 'ended');
  await end();
  await until('the second part', async () => (await playing()) === '2');
  await end();
  assert.equal(await playing(), '2');

  for (let tap = 0; tap < 3; tap += 1) await page.click('.like');
  await page.waitForSelector(`.like >> text=${likes + 3}`);
  // Another member tries to start the broadcast of user 4. Status '1' is a refusal; a good answer
  // has '0'.
  const stranger = await signedIn(shop.mall);
  const start = { liveId: 2, liveBookId: 2, userId: 4, type: 1 };
  assert.equal((await stranger('phone/liveBroadcastRecord/save', start)).status, '1');
});

test('a tap begins a broadcast that the browser holds back, and turns on the sound of one that plays without', async () => {
  const onAir = 'livePlayer.html?id=1&liveId=1&userId=5';
  /** Most browsers play without a tap only what nobody hears, and WeChat on Android not even that. */
  const enterUntouched = async (setting: Setting, playsSilently: boolean) => {
    const page = await shop.newVisitor(setting, 'member');
    // Replaces play() before any script of the page runs. The flag is handed over as an argument,
    // since the function runs in the page and can't see the variables here.
    await page.addInitScript((playsSilently) => {
      // Whatever a test asks of a page counts as a tap to the browser itself.
      let tapped = Number.NEGATIVE_INFINITY;
      const note = () => {
        tapped = performance.now();
      };
      // Listens in the capture phase on the window, so a tap is noted before the page's own
      // handler for it calls play().
      window.addEventListener('click', note, true);
      const { play } = HTMLMediaElement.prototype;
      HTMLMediaElement.prototype.play = function () {
        // A tap counts for one second: after one at 5000 ms, play() at 5900 is allowed, while at
        // 6100 it is allowed only if muted and `playsSilently` is set. Before the first tap the
        // difference is infinite.
        const mayPlay = performance.now() - tapped < 1000 || (playsSilently && this.muted);
        return mayPlay ? play.call(this) : Promise.reject(new DOMException('', 'NotAllowedError'));
      };
    }, playsSilently);
    await page.goto(addressIn(setting, onAir, shop.mall.port).whole);
    return { page, room: await inRoom(page) };
  };

  const silent = await enterUntouched('browser', true);
  await seesAnchor(silent.page);
  await sees(silent.page, '点一下，打开声音');
  await silent.room.click('[aria-label=打开声音]');
  // Sound counts as on only after the notice has gone, so the muted state is read after that.
  await silent.room.waitForSelector('.silent', { state: 'detached' });
  const isMuted = (video: HTMLVideoElement) => video.muted;
  assert.equal(await silent.room.locator('.stream').evaluate(isMuted), false);

  const { page, room } = await enterUntouched('wechat', false);
  await room.waitForSelector('[aria-label=播放]');
  // The tap goes to the chat, not to the play button: touching the room elsewhere is enough.
  await room.click('.room-chat');
  await seesAnchor(page);
  assert.equal(await room.locator('.play, .room > .spinner').count(), 0);
});

test('in the app a room ends with its picture: for its cart, and when somebody goes back', async () => {
  const page = await shop.visit('app', 'liveList.html', 'member');
  // Counts what lies directly beside the frames in the outer page, where the app's picture
  // belongs. One that stayed behind after leaving would still be found here.
  const pictures = () => page.locator('.views > video, .views > canvas').count();
  const list = await arriveAt(page, 'liveList.html');
  await list.click('text=秦岭山货，现摇现装');
  await sees(page, '人观看');
  assert.equal(await pictures(), 1);
  await pressBack(page);
  await arriveAt(page, 'liveList.html');
  await until('the picture has gone', async () => (await pictures()) === 0);

  await list.click('text=秦岭山货，现摇现装');
  await sees(page, '人观看');
  const room = await frontFrame(page);
  await room.click('[aria-label=商品]');
  await room.click('.room-goods .cart');
  await arriveAt(page, 'cart.html');
  await until('the picture has gone', async () => (await pictures()) === 0);

  // A member who is not the anchor gets from the studio's address to the viewers' room.
  const stranger = await shop.visit('app', `livePusher.html?${query}`, 'member');
  await until('he comes to the room', async () => (await frontFrame(stranger)).url().includes('livePlayer'));
  // A developer loads the phone again.
  await stranger.reload();
  await until('the room has a picture', () => stranger.locator('.views > video').count());
});

test('a guest who opens a live room in the app is asked once who he is, before its picture comes', async () => {
  const page = await shop.newVisitor('app');
  const opened: string[] = [];
  // Is attached before the first navigation and hears of every frame, so an address that was
  // opened only for a moment is found as well.
  page.on('framenavigated', (frame) => opened.push(frame.url()));
  await page.goto(addressIn('app', room, shop.mall.port).whole);
  await arriveAt(page, `login.html?redirect=${encodeURIComponent(room)}`);
  assert.deepEqual(
    opened.filter((address) => address.endsWith('&z=1')),
    [],
  );
});

test('an anchor who has to sign in comes to his studio, not among the viewers', async () => {
  // Earlier tests have ended this broadcast. An end that lies in the future makes it one that can
  // begin again.
  Object.assign(book(), { startTime: Date.now(), endTime: Date.now() + 3_600_000 });
  for (const setting of ['browser', 'wechat'] as const) await sees(await openStudio(setting), '开始直播');
});

test('an anchor whose phone refused the camera can still begin later', async () => {
  Object.assign(book(), { startTime: Date.now(), endTime: Date.now() + 3_600_000 });
  // The mall lives on between tests, so only requests after this point are compared.
  const before = ends().length;
  const studio = await openStudio();
  const controls = await frontFrame(studio);
  // Called without a picture, this leaves the phone with no camera to give.
  await studio.evaluate(() => window.phone.setCamera());
  await controls.click('text=开始直播');
  await told(controls, '请允许使用摄像头');
  await controls.click('[aria-label=返回]');
  await answer(studio, '确定');
  await arriveAt(studio, 'index.html');
  // The start was asked for, but leaving has sent no '2'. An end here would close the broadcast
  // for good, and he could not begin later.
  assert.deepEqual(ends().slice(before), ['1']);
});

test('an anchor who has left without a connection ends his broadcast when he comes back, also after signing out', async () => {
  Object.assign(book(), { startTime: Date.now(), endTime: Date.now() + 3_600_000 });
  const viewer = await enter('app');
  const studio = await openStudio();
  await (await frontFrame(studio)).click('text=开始直播');
  await seesAnchor(viewer);
  // Taken after the start, so from here on the list holds nothing but what leaving causes.
  const before = ends().length;

  await studio.evaluate(() => window.phone.setOnline(false));
  // Stops at the question whether to send again or leave, so each caller can answer it
  // differently.
  const leave = async () => {
    await (await frontFrame(studio)).click('.room [aria-label=返回]');
    await answer(studio, '确定');
    await sees(studio, '直播可能还没有结束');
  };
  await leave();
  // Who closes the question has not left.
  await pressBack(studio);
  // He is still in the studio after closing the question, and can try to leave again.
  await sees(studio, '开始直播');
  await leave();
  await answer(studio, '离开');
  await until('he has left', async () => !(await frontFrame(studio)).url().includes('livePusher'));
  // The end has not reached the mall, so the broadcast is still open there.
  assert.deepEqual(ends().slice(before), []);

  await studio.goto(addressIn('app', 'aboutUs.html', shop.mall.port).whole);
  // Signing out must not wipe out that an end is still owed: after the next login, leaving the
  // studio sends it, and only once.
  await (await arriveAt(studio, 'aboutUs.html')).evaluate(() => Shell.leaveSession());
  await comeToStudio(studio);
  await (await inRoom(studio)).click('[aria-label=返回]');
  await answer(studio, '确定');
  await sees(viewer, '直播已结束');
  assert.deepEqual(ends().slice(before), ['2']);
});

test('an anchor who goes from one of his goods on to home has not ended his broadcast, but one that has ended begins no more', async () => {
  Object.assign(book(), { startTime: Date.now(), endTime: Date.now() + 3_600_000 });
  const viewer = await enter('browser');
  const studio = await openStudio();
  const before = ends().length;
  await (await frontFrame(studio)).click('text=开始直播');
  await seesAnchor(viewer);
  await (await frontFrame(studio)).click('[aria-label=商品]');
  await (await frontFrame(studio)).click('.room-goods li button');
  const product = await arriveAt(studio, 'goodDetails.html?id=10705');
  // Goes home from the product without passing through the studio's own way out, so nobody has
  // confirmed an end.
  await product.evaluate(() => Shell.goTo('index'));
  await arriveAt(studio, 'index.html');
  await sees(viewer, '主播暂时不在');
  // Viewers hear that the anchor is away, but no '2' was sent, so he can go on.
  assert.deepEqual(ends().slice(before), ['1']);

  await (await frontFrame(studio)).evaluate((address) => Shell.goTo(address), `livePusher?${query}`);
  await (await inRoom(studio)).click('text=开始直播');
  await seesAnchor(viewer);
  await (await inRoom(studio)).click('[aria-label=返回]');
  await answer(studio, '确定');
  await arriveAt(studio, 'index.html');
  // Two starts and a single end: the first start, the one after coming back, and the end he
  // confirmed.
  assert.deepEqual(ends().slice(before), ['1', '1', '2']);
  // The broadcast is over now. Opening the studio again must offer no start, neither the first
  // time nor after going back and returning.
  await (await frontFrame(studio)).evaluate((address) => Shell.goTo(address), `livePusher?${query}`);
  await sees(studio, '直播已结束');
  assert.equal(await (await frontFrame(studio)).locator('text=开始直播').count(), 0);
  await (await frontFrame(studio)).click('[aria-label=返回]');
  await arriveAt(studio, 'index.html');
  await (await frontFrame(studio)).evaluate((address) => Shell.goTo(address), `livePusher?${query}`);
  await sees(studio, '直播已结束');
  await (await frontFrame(studio)).click('text=观看回放');
  await arriveAt(studio, `livePlayback.html?${query}`);
});

test('a broadcast goes on when another window with its studio closes', async () => {
  Object.assign(book(), { startTime: Date.now(), endTime: Date.now() + 3_600_000 });
  const studio = await openStudio('browser');
  const before = ends().length;
  await studio.click('text=开始直播');
  await studio.waitForSelector('.room .tools');
  // Shares the login with the first window, so it reaches the studio without signing in.
  const other = await studio.context().newPage();
  await other.goto(studioIn('browser'));
  await sees(other, '开始直播');
  await other.goto(addressIn('browser', 'aboutUs.html', shop.mall.port).whole);
  await studio.click('[aria-label=返回]');
  await answer(studio, '确定');
  await until('he has left', () => !studio.url().includes('livePusher'));
  // Had the other window ended the broadcast when it left the studio, there would be a '2' too
  // many.
  assert.deepEqual(ends().slice(before), ['1', '2']);
});

test('who was offline learns what has become of the broadcast, and of the coins that he has bought', async () => {
  const planned = broadcasts(shop.mall.mall)[2] ?? assert.fail();
  setLive(shop.mall.mall, planned, true);
  const phone = await enter('app', 'member', waiting);
  await sees(phone, '人观看');
  await phone.evaluate(() => window.phone.setOnline(false));
  await say(phone, '还能听到吗');
  await sees(phone, '连接已断开，正在重新连接');
  // Happens while the phone is offline, so it can learn of the message and of the break only by
  // asking after it is connected again.
  planned.messages.push({ type: 1, userName: '苏晚', message: '马上回来' });
  setLive(shop.mall.mall, planned, false);
  await phone.evaluate(() => window.phone.setOnline(true));
  await sees(phone, '直播即将开始');
  await sees(phone, '马上回来');
  // The anchor ends what had broken off.
  const { endTime } = planned;
  // Off air with an end still to come means that it may go on; an end that has passed means that
  // it is over.
  planned.endTime = Date.now();
  setLive(shop.mall.mall, planned, false);
  await sees(phone, '直播已结束');
  // Later tests use the same broadcast and need it as one that has not ended.
  planned.endTime = endTime;

  const page = await enter('browser', 'member', waiting);
  const member = shop.member();
  const { live_currency, user_balance } = member;
  const path = 'phone/liveCurrencyRecord/recharge';
  // Every answer to the purchase gets lost until the fault is lifted, so the page can't know
  // whether it was paid.
  shop.mall.next(path, { lose: true, always: true });
  await page.click('[aria-label=送礼物]');
  await page.click('.gifts >> text=充值');
  await page.click('text=2.00元');
  await typePassword(page);
  await answer(page, '知道了');
  shop.mall.next(path);
  await page.waitForSelector(`.recharge .rest >> text=${live_currency + 20}`);
  await page.click('text=2.00元');
  await typePassword(page);
  await sees(page, '一共只执行了一次');
  // The purchase was confirmed twice but carried out once: 2.00 yuan for 20 coins.
  assert.deepEqual([member.live_currency, member.user_balance], [live_currency + 20, user_balance - 2]);

  const gift = 'phone/liveBookCurrency/rewardsAnchor';
  shop.mall.next(gift, { lose: true, always: true });
  await answer(page, '知道了');
  await page.click('.recharge [aria-label=关闭]');
  await page.click('[aria-label=玫瑰]');
  await page.click('[aria-label=玫瑰]');
  // 20 coins bought less 5 for the rose. The mall has taken them although its answer was lost.
  const left = `.gifts >> text=${live_currency + 15}币/`;
  await page.waitForSelector(left);
  await told(page, '网络异常，请稍后再试');
  shop.mall.next(gift);
  await page.click('[aria-label=玫瑰]');
  await sees(page, '送出了玫瑰');
  await page.waitForSelector(left);
  // The third tap repeats the gift whose answer was lost. Still 15 more than at first, so it was
  // not charged again.
  assert.equal(member.live_currency, live_currency + 15);
});

test('coins cost what the panel says, also when the mall has changed their price meanwhile', async () => {
  const page = await shop.newVisitor('browser', 'member');
  const path = '**/phone/liveConfigure/getOne.shtml*';
  // Tells the page 20 coins for a yuan while the mall itself reckons with 10: 5.00 yuan show as
  // 100 coins here and as 50 after the update.
  await page.route(path, (route) =>
    route.fulfill({ json: { status: '0', data: { liveCurrencyProport: 20 } } }),
  );
  await page.goto(`${shop.mall.url}/dist/livePlayer.html?id=3&liveId=1&userId=5`);
  await page.click('[aria-label=送礼物]');
  await page.click('.gifts >> text=充值');
  await page.waitForSelector('button:has-text("100币"):has-text("5.00元")');
  await page.unroute(path);
  await page.click('text=5.00元');
  await told(page, '充值比例已更新');
  // The purchase at the old rate does not go through by itself at the new one. He has to choose
  // the amount again, and the password sheet then names 50 coins.
  await page.click('button:has-text("50币"):has-text("5.00元")');
  await page.waitForSelector('.password-sheet:has-text("50币"):has-text("5.00")');
});

test('whoever waits for a broadcast sees it begin, and asks for nothing when others like it', async () => {
  const planned = broadcasts(shop.mall.mall)[2] ?? assert.fail();
  // Two rooms for the same broadcast: one waits, the other gives the likes.
  const [page, other] = [
    await enter('browser', 'member', waiting),
    await enter('browser', 'member', waiting),
  ];
  await sees(page, '直播即将开始');
  await sees(other, '直播即将开始');
  const questions = () => shop.asked('phone/liveBook/getById').length;
  const before = questions();
  const likes = planned.likes + 3;
  for (let tap = 0; tap < 3; tap += 1) await other.click('.like');
  await page.waitForSelector(`.like >> text=${likes}`);
  // What they want to know they ask within three seconds.
  await page.waitForTimeout(3100);
  // The new count has arrived, yet no question was asked: likes come with the room's own news.
  assert.equal(questions(), before);

  // The answer to an earlier question comes after the start.
  let arrive = () => {};
  const hasBegun = new Promise<void>((done) => {
    arrive = done;
  });
  let isAnswered = false;
  await page.route('**/liveBook/getById*', async (route) => {
    // This request is sent by the test's process, not by the browser, which finds names below
    // localhost by itself.
    const url = route.request().url().replace('shop.localhost', '127.0.0.1');
    // Takes the answer from the mall now, while the broadcast is off air, and hands it to the page
    // only after the start.
    const response = await route.fetch({ url });
    isAnswered = true;
    await hasBegun;
    await route.fulfill({ response });
  });
  setLive(shop.mall.mall, planned, false);
  // Without this wait the start could come first, and the answer held back would not be outdated.
  await until('the mall has answered', () => isAnswered);
  setLive(shop.mall.mall, planned, true);
  await sees(page, '人观看');
  const late = page.waitForResponse('**/liveBook/getById*');
  arrive();
  await (await late).finished();
  // Gives the page time to act on the late answer; otherwise the check below could pass before it
  // has any effect.
  await page.waitForTimeout(100);
  await sees(page, '人观看');
  setLive(shop.mall.mall, planned, false);
});

test('a replay that is ready only after somebody has left it waits for him', async () => {
  const phone = await shop.visit('app', 'liveList.html', 'member');
  const list = await arriveAt(phone, 'liveList.html');
  let send = () => {};
  const isSent = new Promise<void>((done) => {
    send = done;
  });
  // Holds back the film itself, so the replay page opens but has nothing to play until `send` is
  // called.
  await phone.route(/films\/\w+\.mp4(\?\d)?$/, async (route) => {
    await isSent;
    await route.continue();
  });
  await list.click('text=春天的第一束花');
  const replay = await arriveAt(phone, 'livePlayback.html?id=4&liveId=2&userId=4');
  await replay.click('[aria-label=商品]');
  await replay.click('.room-goods li button');
  await arriveAt(phone, 'goodDetails.html?id=10703');
  send();
  const film = replay.locator('.film');
  // Above 2 means that there is enough data to go on playing. The replay's frame lives on behind
  // the product page, so it can still be asked.
  await until('it is ready', () => film.evaluate((video: HTMLVideoElement) => video.readyState > 2));
  // Being ready must not start it while he is elsewhere; it plays only after he has gone back.
  assert.equal(await film.evaluate((video: HTMLVideoElement) => video.paused), true);
  await pressBack(phone);
  await seesAnchor(phone);
});

/** Types the payment password on the page's own keys. */
async function typePassword(page: Page, digits = '202718'): Promise<void> {
  // The quotes make the text match exactly. No key confirms: the sheet goes on by itself after the
  // last digit.
  for (const digit of digits) await page.click(`.password-sheet .keypad >> text="${digit}"`);
}
