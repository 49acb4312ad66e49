/*
 * Plays both sides of a conversation between a shopper and a shop's clerk, over connections that
 * break, answers that get lost and sessions that end. A message has two ways to go: over the
 * socket to the other side, and by a request to websocket/add_messages into the mall's history.
 * The tests hold up or cut one of them and then check that what was written appears once and in
 * its order. askShop opens the shopper's side in a frame on the product page, openList leads the
 * clerk to his; say, sees and all work on either. Most tests share one shop, so they also depend
 * on who has written there before.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import { tell } from '../mall/sockets';
import { signedIn } from '../mall/visit';
import type * as ShellModule from '../src/shell';
import {
  addressIn,
  arriveAt,
  frontFrame,
  openSharedShop,
  openShop,
  pressBack,
  submitLogin,
  told,
  until,
} from './browser';

/**
 * Exists for the type checker only. The name is looked up inside the page, in functions given to
 * evaluate; used directly in the test it would be undefined.
 */
declare const Shell: typeof ShellModule;

const honey = 'goodDetails.html?id=10205';
const list = 'websocketList.html?serviceAccount=kf0002';
/**
 * The clerk signs in with this account, but speaks in conversations as kf0002.
 */
const clerk = { account: '13600010004' };
/** What the shop says to whoever asks about a product. */
const inStock = '您好，这款有现货，今天下单明天发出';

const shop = await openSharedShop();

/** Opens the conversation on a product's page, and gives the frame that shows it. */
async function askShop(page: Page): Promise<Frame> {
  const product = await arriveAt(page, honey);
  await product.click('.buy-bar >> text=客服');
  return chatIn(product);
}

async function chatIn(product: Page | Frame): Promise<Frame> {
  // The conversation is a document of its own within the product page. Waiting for the input line
  // lets callers write at once.
  const frame = await (await product.waitForSelector('.chat-panel iframe')).contentFrame();
  assert(frame);
  await frame.waitForSelector('.say');
  return frame;
}

async function signIn(page: Page, member: { account: string }): Promise<void> {
  // The frame in front can change on the way to the login page, so it is looked up anew for each
  // question and once more before the form is filled in.
  await until('he is asked who he is', async () => (await frontFrame(page)).url().includes('login.html'));
  await submitLogin(await frontFrame(page), member);
}

/** Signs the clerk in, who is led to the list of his shop. */
async function openList(page: Page): Promise<Frame> {
  await signIn(page, clerk);
  const shown = await arriveAt(page, list);
  await shown.waitForSelector('.shoppers li');
  return shown;
}

async function say(chat: Page | Frame, text: string): Promise<void> {
  await chat.fill('.say input', text);
  // It may lead to the login page, which somebody holds back.
  await chat.press('.say input', 'Enter', { noWaitAfter: true });
}

const sees = (chat: Page | Frame, text: string) => chat.waitForSelector(`.said >> text="${text}"`);
const all = (chat: Page | Frame) => chat.locator('.said').allInnerTexts();

test('a shopper asks a shop, whose clerk answers; what a broken connection holds up arrives once', async () => {
  const page = await shop.visit('browser', honey, 'member');
  const chat = await askShop(page);
  await sees(chat, '我想咨询产品 "秦岭土蜂蜜 500g 当季新蜜 无添加 农家直发"');
  // As long as no clerk is there, the shop answers by itself, and has read what it answers.
  await sees(chat, inStock);
  const phone = await shop.visit('app', list);
  const shoppers = await openList(phone);
  const badge = shoppers.locator('li', { hasText: '林小满' }).locator('.badge-count');

  // The mall has heard the first, though its answer is lost; the others are written meanwhile.
  shop.mall.next('chat', { lose: true });
  await say(chat, '一');
  await say(chat, '二');
  await say(chat, '三');
  await sees(chat, '三');
  // Three and not four: the first message, whose answer was lost, must not count twice if it is
  // sent again.
  await until('the clerk is told of each', async () => (await badge.innerText()) === '3');

  await shoppers.click('text=林小满');
  const answering = await arriveAt(phone, 'websocket.html?a=kf0002&b=13857126021&service=1');
  await sees(answering, '三');
  await phone.evaluate(() => window.phone.setOnline(false));
  await answering.waitForSelector('.broken');
  await say(answering, '四');
  await answering.waitForSelector('.waiting >> text=四');
  await say(chat, '五');
  await sees(chat, '五');
  // More than the history gives at a time.
  const missed = Array.from({ length: 20 }, (_, place) => `补充${place}`);
  const ask = await signedIn(shop.mall);
  const sides = { from_user_account: '13857126021', to_user_account: 'kf0002' };
  for (const post_messages of missed) await ask('websocket/add_messages', { ...sides, post_messages });
  await phone.evaluate(() => window.phone.setOnline(true));
  await answering.waitForSelector('.waiting', { state: 'detached' });
  for (const side of [chat, answering]) await Promise.all([sees(side, '四'), sees(side, '五')]);
  const order = (texts: string[]) => texts.filter((text) => /^[一二三四五]$/.test(text)).join('');
  // 四 was written without a connection while 五 went out, so the two may stand in either order,
  // even differently on the two sides. The first three were seen by both before and have to keep
  // their place.
  for (const side of [chat, answering]) assert.match(order(await all(side)), /^一二三(四五|五四)$/);
  await sees(answering, '补充0');
  // The comparison covers number and order, so a gap between two portions of the history shows up
  // as well as an overlap.
  assert.deepEqual(
    (await all(answering)).filter((text) => text.startsWith('补充')),
    missed,
  );

  await page.reload();
  await page.click('text=客服');
  const again = await chatIn(page);
  await sees(again, '四');
  // The history begins with its latest portion. 四 was kept only when the clerk was back, behind
  // the twenty others; 一, 二, 三 and 五 lie before those and are not fetched yet.
  assert.equal(order(await all(again)), '四');

  // The mall stores a message only when the clerk has read it.
  let store = () => {};
  // Holds back the storing, so that the clerk reads the message and reports it before the mall has
  // it. Once stored, it counts as unread in the list behind his conversation. It is enough that
  // the badge is attached there, since the list is covered; going back must make it disappear.
  shop.mall.next('websocket/add_messages', { after: new Promise<void>((done) => (store = done)) });
  const reads = () =>
    shop
      .asked('websocket/update_messages_read')
      .filter(({ params }) => params.from_user_account === 'kf0002');
  const { length } = reads();
  await say(again, '六');
  await sees(answering, '六');
  await until('it is reported as read', () => reads().length > length);
  store();
  await badge.waitFor({ state: 'attached' });
  await pressBack(phone);
  const back = await arriveAt(phone, list);
  await back.locator('li', { hasText: '林小满' }).locator('.badge-count').waitFor({ state: 'detached' });
});

test('who comes back just as the other side does hears what was passed on before, and was not kept yet', async () => {
  const page = await shop.visit('browser', honey, 'member');
  const chat = await askShop(page);
  const phone = await shop.visit('app', list);
  await (await openList(phone)).click('text=林小满');
  const answering = await arriveAt(phone, 'websocket.html?a=kf0002&b=13857126021&service=1');
  await phone.evaluate(() => window.phone.setOnline(false));
  await answering.waitForSelector('.broken');
  await say(answering, '七');
  await answering.waitForSelector('.waiting >> text=七');

  let keep = () => {};
  // 七 is passed on while the shopper is away, and the mall is kept from storing it. When he comes
  // back and asks for the history, it isn't in there yet. Only then is it let go, and he must hear
  // of it all the same.
  shop.mall.next('websocket/add_messages', { after: new Promise<void>((done) => (keep = done)) });
  await page.context().setOffline(true);
  await chat.waitForSelector('.broken');
  await phone.evaluate(() => window.phone.setOnline(true));
  await answering.waitForSelector('.broken', { state: 'detached' });
  await sees(answering, '七');
  const questions = () => shop.asked('websocket/find_messages').length;
  const before = questions();
  await page.context().setOffline(false);
  await until('he asks what was said meanwhile', () => questions() > before);
  await chat.waitForSelector('.broken', { state: 'detached' });
  keep();
  await sees(chat, '七');
});

/** Ends a member's session, and lets the login page come only when he has written on. */
async function signInLate(
  page: Page,
  member: { account: string },
  [notice, writeOn]: [() => Promise<unknown>, () => Promise<unknown>],
): Promise<void> {
  // What is on its way would notice the end before it is meant to.
  await (await frontFrame(page)).waitForLoadState('networkidle');
  // The order matters. The route holds the login page and the wait for its request stands before
  // the sessions end, so that the request can't be missed. notice makes the page find out. Once
  // the request is under way the old page is still there and takes input, which is when writeOn
  // runs; arrive then lets the login page in. The sessions of everybody in this shop end with it.
  let arrive = () => {};
  const isDue = new Promise<void>((done) => (arrive = done));
  await page.route(/\/login\.html/, (route) => isDue.then(() => route.continue()));
  const isOnItsWay = page.waitForRequest(/\/login\.html/);
  shop.mall.mall.sessions.clear();
  await notice();
  await isOnItsWay;
  await writeOn();
  arrive();
  await signIn(page, member);
  await page.unroute(/\/login\.html/);
}

// These shoppers have asked nothing yet, so that no answer of the shop is still to come.
for (const [who, setting, account, other] of [
  ['a shopper', 'browser', '13600010007', 'kf0002'],
  ['a shopper', 'app', '13600010008', 'kf0002'],
  ['a clerk', 'browser', 'kf0002', '13600010006'],
] as const) {
  test(`${who} who has to sign in again finds all that he has written until then, once (${setting})`, async () => {
    const isClerk = who === 'a clerk';
    const member = isClerk ? clerk : { account };
    const page = await shop.visit(setting, isClerk ? list : honey);
    if (isClerk) await (await openList(page)).click('text=吴惊蛰');
    else {
      await (await arriveAt(page, honey)).click('.buy-bar >> text=客服');
      await signIn(page, member);
    }
    // The shopper's panel is not opened by a click here: after signing in, the product page has to
    // show the conversation again by itself.
    const reopen = async () => {
      if (!isClerk) return chatIn(await arriveAt(page, honey));
      const chat = await arriveAt(page, `websocket.html?a=${account}&b=${other}&service=1`);
      await chat.waitForSelector('.say');
      return chat;
    };

    let chat = await reopen();
    // The keys go to whatever has the focus, which say has left in the input line. The first text
    // is sent with Enter; the second stays unsent and has to come back as a draft.
    const writeOn = async () => {
      await page.keyboard.type('今天能发吗');
      await page.keyboard.press('Enter');
      await page.keyboard.type('多少钱');
    };
    await signInLate(page, member, [() => say(chat, '还有货吗'), writeOn]);
    chat = await reopen();
    for (const text of ['还有货吗', '今天能发吗']) await sees(chat, text);
    assert.equal(await chat.inputValue('.say input'), '多少钱');

    // What he sends in the meantime is no draft any more.
    await chat.focus('.say input');
    // Here the page sends nothing itself before it is led away. Enter then sends the restored
    // draft while the login page is held back, so afterwards it must be a message and the input
    // line empty.
    await signInLate(page, member, [() => signedIn(shop.mall), () => page.keyboard.press('Enter')]);
    chat = await reopen();
    await sees(chat, '多少钱');
    assert.equal(await chat.inputValue('.say input'), '');

    const said = ['还有货吗', '今天能发吗', '多少钱'];
    const own = (texts: string[]) => texts.filter((text) => said.includes(text));
    assert.deepEqual(own(await all(chat)), said);
    const ask = await signedIn(shop.mall, member.account);
    // The mall gives the newest message first; turned round, the texts compare with the order of
    // writing.
    const kept = async () => {
      const question = { from_user_account: account, to_user_account: other, x: 0, y: 50 };
      const { data } = await ask<{ t: { post_messages: string }[] }>('websocket/find_messages', question);
      return own(data.t.map(({ post_messages }) => post_messages)).reverse();
    };
    // Waits for at least as many and compares exactly afterwards, so that a message kept twice
    // fails the comparison instead of the waiting.
    await until('the mall keeps all of it', async () => (await kept()).length >= said.length);
    assert.deepEqual(await kept(), said);
  });
}

for (const setting of ['browser', 'wechat', 'app'] as const) {
  test(`what somebody has written without a connection reaches the shop once he is back, once and in its order (${setting})`, async () => {
    const page = await shop.visit(setting, honey, 'member');
    const chat = await askShop(page);
    // The three settings write as the same member to the same shop, so each puts its name before
    // its texts and later picks out its own.
    const written = ['甲', '乙', '丙'].map((text) => `${setting} ${text}`);
    if (setting === 'browser') await page.context().setOffline(true);
    else await page.evaluate(() => window.phone.setOnline(false));
    for (const text of written) {
      await say(chat, text);
      await chat.waitForSelector(`.waiting >> text="${text}"`);
    }
    // A page of the same context shares its localStorage, so what the closed page has left there
    // is within reach. As storing fails while the first page closes, the messages can reach the
    // mall only through the second one.
    const later = await page.context().newPage();
    // A page that has closed is offline no more.
    shop.mall.next('websocket/add_messages', { drop: true, always: true });
    await page.close();
    await later.context().setOffline(false);
    await later.goto(addressIn(setting, honey, shop.mall.port).whole);
    const again = await askShop(later);
    shop.mall.next('websocket/add_messages');
    for (const text of written) await sees(again, text);

    const ask = await signedIn(shop.mall);
    const question = { from_user_account: '13857126021', to_user_account: 'kf0002', x: 0, y: 50 };
    const kept = async () => {
      const { data } = await ask<{ t: { post_messages: string }[] }>('websocket/find_messages', question);
      const texts = data.t.map(({ post_messages }) => post_messages).reverse();
      return texts.filter((text) => text.startsWith(setting));
    };
    await until('the mall keeps all of it', async () => (await kept()).length >= written.length);
    await later.reload();
    await sees(await askShop(later), written[2] ?? '');
    assert.deepEqual(await kept(), written);
  });
}

/** What the phone keeps of messages that the mall has not got yet. */
const unstored = (page: Page) =>
  page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('unstored')));

test('what is written in two windows without a connection arrives once, in both', async () => {
  // Both pages belong to one context: they share the session and the storage, and go offline
  // together.
  const one = await shop.visit('browser', honey, 'member');
  const two = await one.context().newPage();
  await two.goto(one.url());
  const chats = [await askShop(one), await askShop(two)];
  await one.context().setOffline(true);
  const written = ['左一', '右一', '左二', '右二'];
  for (const [place, text] of written.entries()) {
    const chat = chats[place % 2] ?? assert.fail();
    await say(chat, text);
    await chat.waitForSelector(`.waiting >> text=${text}`);
  }
  await one.context().setOffline(false);
  for (const chat of chats) {
    for (const text of written) await sees(chat, text);
    await chat.waitForSelector('.waiting', { state: 'detached' });
    const own = (await all(chat)).filter((text) => written.includes(text));
    // Each window may show its own messages before those of the other, so only the set is compared
    // here. The order of writing is required after the reload, when the list comes from the mall.
    // sort works in place, hence the copy.
    assert.deepEqual(own.sort(), [...written].sort());
  }
  await until('the phone keeps none', async () => !(await unstored(two)).length);
  await two.reload();
  const again = await askShop(two);
  await sees(again, '右二');
  assert.deepEqual(
    (await all(again)).filter((text) => written.includes(text)),
    written,
  );
});

test('when somebody else signs in elsewhere, nothing goes out under the first one any more', async () => {
  // While a clerk is there the shop doesn't answer by itself, from which the page would learn of it earlier.
  await openList(await shop.visit('browser', list));
  const page = await shop.visit('browser', honey, 'member');
  const sent: string[] = [];
  // The listener stands before the conversation opens, or its socket would be missed. What is
  // collected shows at the end that the text was never sent, not merely that it was refused.
  page.on('websocket', (socket) => socket.on('framesent', ({ payload }) => sent.push(String(payload))));
  const chat = await askShop(page);
  await say(chat, '我是小满');
  await sees(chat, '我是小满');
  await until('the mall keeps it', async () => !(await unstored(page)).length);

  const other = await page.context().newPage();
  await other.goto(`${shop.mall.url}/dist/login.html?redirect=personal.html`);
  await submitLogin(other, { account: '13600010005' });
  await arriveAt(other, 'personal.html');
  await say(chat, '我是谁');
  await told(chat, '登录账号已变更');
  // The button loads the same address again, so the address can't tell the new page from the old.
  // Without this wait askShop might click in the page that is about to go.
  const isAnew = page.waitForEvent('framenavigated', (frame) => frame === page.mainFrame());
  await chat.click('.nothing .button');
  await isAnew;
  const next = await askShop(page);
  await say(next, '我是新来的');
  await sees(next, '我是新来的');
  assert.deepEqual(
    (await all(next)).filter((text) => text.startsWith('我是')),
    ['我是新来的'],
  );
  assert.equal(sent.filter((frame) => frame.includes('我是谁')).length, 0);
});

test('what is said before the first connection is there, and what a lost answer held can be asked for', async () => {
  const ask = await signedIn(shop.mall);
  const sides = { from_user_account: '13857126021', to_user_account: 'kf0002' };
  const sayElsewhere = (post_messages: string) => ask('websocket/add_messages', { ...sides, post_messages });
  // The socket can't be set up at all, while ordinary requests get through. The text stored
  // meanwhile never comes over this page's socket, so the page has to fetch it once the connection
  // stands.
  shop.mall.next('chat', { drop: true, always: true });
  const page = await shop.visit('browser', honey, 'member');
  const chat = await askShop(page);
  await chat.waitForSelector('.broken');
  await sayElsewhere('另一部手机');
  shop.mall.next('chat');
  await sees(chat, '另一部手机');

  await page.context().setOffline(true);
  await chat.waitForSelector('.broken');
  await sayElsewhere('还有一句');
  shop.mall.next('websocket/find_messages', { drop: true, always: true });
  await page.context().setOffline(false);
  const again = await chat.waitForSelector('.missing button');
  // The failure is lifted before the click, or asking again would fail like the first time.
  shop.mall.next('websocket/find_messages');
  await again.click();
  await sees(chat, '还有一句');
});

test('who has signed out elsewhere while his conversation had no connection signs in, and waits for none', async () => {
  const page = await shop.visit('browser', honey, 'member');
  const chat = await askShop(page);
  await page.context().setOffline(true);
  await say(chat, '还在吗');
  await chat.waitForSelector('.waiting >> text=还在吗');
  // Ends the session from the product page while the conversation in its frame is cut off with a
  // message still waiting. Back online, it has to lead to the login page instead of trying to
  // connect for ever.
  await page.evaluate(() => Shell.leaveSession());
  await page.context().setOffline(false);
  await arriveAt(page, `login.html?redirect=${encodeURIComponent(honey)}`);
});

test('what a member has not sent is gone once another one has signed in', async () => {
  const page = await shop.visit('browser', honey, 'member');
  const chat = await askShop(page);
  shop.mall.next('websocket/add_messages', { drop: true, always: true });
  await say(chat, '还没有存下');
  await until('the phone keeps it', async () => (await unstored(page)).length);
  await page.goto(`${shop.mall.url}/dist/login.html?redirect=personal.html`);
  await submitLogin(page, { account: '13600010005' });
  await arriveAt(page, 'personal.html');
  assert.deepEqual(await unstored(page), []);
  // The shop is shared, so the standing failure has to be lifted for the tests that follow.
  shop.mall.next('websocket/add_messages');
});

test('a message that the mall refuses to keep says so, and stays legible', async () => {
  const kept = () => shop.asked('websocket/add_messages').length;
  const before = kept();
  const page = await shop.visit('browser', honey, 'member');
  const chat = await askShop(page);
  // Opening the conversation sends the question about the product by itself. It must be stored
  // before the refusal is arranged, which would otherwise hit that question instead of the text
  // below.
  await until('the mall has kept the first question', () => kept() > before);
  shop.mall.next('websocket/add_messages', { refuse: '消息含有违规内容' });
  await say(chat, '加我私下转账');
  const line = chat.locator('li', { hasText: '加我私下转账' });
  await line.locator('text=未发送：消息含有违规内容').waitFor();
  await say(chat, '那就算了');
  await sees(chat, '那就算了');
  // The refused message doesn't hold up the next one, and the refusal doesn't spread to it.
  assert.equal(await chat.locator('.refused').count(), 1);
});

test('older messages join those that are here, each once, and the reader stays at his line', async () => {
  const earlier = Array.from({ length: 40 }, (_, place) => `第${place}句`);
  const ask = await signedIn(shop.mall, '13600010002');
  for (const post_messages of earlier) {
    const sides = { from_user_account: '13600010002', to_user_account: 'kf0002' };
    await ask('websocket/add_messages', { ...sides, post_messages });
  }
  const page = await shop.visit('browser', honey);
  await page.click('text=客服');
  await submitLogin(page, { account: '13600010002' });
  const chat = await chatIn(page);
  for (const text of ['现在', '以后']) {
    await say(chat, text);
    await sees(chat, text);
  }
  // A message from another shop arrives on the channel of this conversation. The filter at the end
  // lets it through on purpose, so the comparison fails if it was shown.
  tell(shop.mall.mall, 'chat/13600010002/kf0002', { message: '别家的', isSelf: 'false', ly: 'kf0003' });

  // A browser asks a second time by itself.
  shop.mall.next('websocket/find_messages', { drop: true, always: true });
  const box = chat.locator('.conversation > div');
  const toTop = () => box.evaluate((element) => element.scrollTo(0, 0));
  await toTop();
  await chat.waitForSelector('.earlier .retry');
  shop.mall.next('websocket/find_messages');
  await chat.click('.earlier .retry');
  const line = chat.locator('.said', { hasText: '第25句' });
  await sees(chat, '第24句');
  // The older messages are put in above, which would push the line out of sight if the box didn't
  // make up for their height. A line that isn't drawn has no box, counts as -1 and fails the test.
  await until('he reads on where he was', async () => {
    const { y = -1 } = (await line.boundingBox()) ?? {};
    return y > 0 && y < 812;
  });
  await until('all are there', async () => {
    await toTop();
    return (await chat.locator('.earlier').count()) === 0;
  });
  const shown = (await all(chat)).filter((text) => /^(第|现在|以后|别家)/.test(text));
  assert.deepEqual(shown, [...earlier, '现在', '以后']);
});

test('what the other side writes is announced, also on the product when the conversation is closed', async () => {
  // The shop still answers what others have asked here.
  const own = { account: '13600010003' };
  const page = await shop.newVisitor('browser');
  // The script runs in each frame before the page's own code, so the product page and the
  // conversation have lists of their own; announced() below reads the one of the conversation. A
  // text is noted before the constructor throws, so the second is counted although its
  // notification fails.
  await page.addInitScript(() => {
    const announced: string[] = [];
    class Notification {
      static permission = 'granted';
      constructor(title: string, { body }: { body: string }) {
        announced.push(`${title}: ${body}`);
        // As browsers do on Android.
        if (announced.length > 1) throw new TypeError('Illegal constructor');
      }
      close() {}
    }
    Object.assign(window, { Notification, announced });
  });
  await page.goto(`${shop.mall.url}/dist/${honey}`);
  await page.click('.buy-bar >> text=客服');
  await signIn(page, own);
  const chat = await chatIn(await arriveAt(page, honey));
  const announced = () => chat.evaluate(() => (window as unknown as { announced: string[] }).announced);
  await until('the shop has answered', async () => (await announced()).length === 1);
  await say(chat, '好的，谢谢');
  await until('the shop has answered again', async () => (await announced()).length === 2);
  // The failed notification must not keep the message itself from being shown.
  await sees(chat, (await announced())[1]?.replace('通知消息: ', '') ?? '');
  assert.equal((await announced())[0], `通知消息: ${inStock}`);

  await say(chat, '那我再看看');
  // The panel is put away before the shop's answer is waited for, so that the answer has to show
  // as a number on the product page. Opening the conversation again clears it.
  await page.click('.chat-panel .back');
  await page.waitForSelector('.buy-bar .badge-count >> text=1');
  await page.click('text=客服');
  await page.waitForSelector('.buy-bar .badge-count', { state: 'detached' });
});

test('when sessions end, a clerk who waits signs in again, and a shopper who has put his conversation away is left alone', async () => {
  const page = await shop.visit('browser', honey, 'member');
  await askShop(page);
  await page.click('.chat-panel .back');
  const phone = await shop.visit('app', list);
  const shoppers = await openList(phone);
  await shoppers.click('text=林小满');
  const answering = await arriveAt(phone, 'websocket.html?a=kf0002&b=13857126021&service=1');
  await answering.waitForSelector('.said');
  shop.mall.mall.sessions.clear();
  await signedIn(shop.mall);
  // Both sides have lost their session, but only the clerk has his conversation open. The
  // shopper's hidden frame is just taken away, and his page is not led to the login.
  await page.waitForSelector('.chat-panel iframe', { state: 'detached' });
  const isAsked = async () => /login.*websocket\.html/.test((await frontFrame(phone)).url());
  await until('the clerk is asked who he is', isAsked);
  assert.match(page.url(), /goodDetails/);
});

test('a conversation that nobody has led to says so, and leads back', async () => {
  const page = await shop.visit('browser', honey, 'member');
  await page.waitForSelector('.buy-bar');
  // The address names only one side of the conversation and comes from no product or list, so
  // there is nothing to show but the way back.
  await page.evaluate(() => location.assign('websocket.html?b=kf0002'));
  await page.click('.nothing .button');
  await arriveAt(page, honey);
});

test('whatever anybody writes stays text', async (t) => {
  const hostile = await openShop({ hostile: true });
  t.after(hostile.close);
  const page = await hostile.visit('browser', honey, 'member');
  const chat = await askShop(page);
  // Taken as markup, this would load an image that doesn't exist, and its error would set broken
  // on the topmost window. As text it does nothing.
  const attack = '<img src=x onerror="top.broken=1">';
  await say(chat, attack);
  await chat.waitForSelector('.own .said >> text=<img');
  const answer = chat.locator('.turn:not(.own) .said', { hasText: '<script>' });
  await until('the shop has answered', async () => (await answer.count()) > 1);
  const staff = await hostile.visit('browser', list);
  await submitLogin(staff, clerk);
  await staff.click('text=林小满');
  await staff.waitForSelector('.said >> text=<img');
  // The product page, the conversation in it and the clerk's page are asked one by one, since each
  // frame has a window of its own.
  for (const frame of [page.mainFrame(), chat, staff.mainFrame()])
    assert.equal(await frame.evaluate(() => 'broken' in window), false);
});
