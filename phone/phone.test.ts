/*
 * Drives the phone in a browser against a local server and checks how its web views, dialogs, push
 * messages, network switch, package updates and other browsers behave. `before` writes a small
 * package into a temporary folder and starts one server, which offers each request to the phone
 * first and otherwise plays the mall or another site itself. The tests share that server, the
 * browser and the lists `told` and `errors`, while each opens pages of its own, which `afterEach`
 * closes. Since pages change in their own time, a state that is still on its way is asked for
 * through `until`.
 */
import assert from 'node:assert/strict';
import { createHash, generateKeyPairSync } from 'node:crypto';
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { after, afterEach, before, test } from 'node:test';
import { setTimeout as pause } from 'node:timers/promises';
import type { Browser, Frame, Page } from 'playwright-core';
import { archiveOf } from '../build/archive';
import { publicKey } from '../build/signing';
import { chromium, unlessLeft } from '../test/browser';
import type {} from './control';
import { servePhone } from './serve';

/**
 * The script in the package's pages sets both. They are declared here so that functions handed to
 * `evaluate` can use them with types.
 */
declare global {
  interface Window {
    /** What the test's pages have been called with. */
    heard: unknown[];
    /** Whether the bridge was there when the page began. */
    hadRuntime: boolean;
  }
}

/** The package that the phone has, and the key that signs what may take its place. */
const packageOf = 'rivashop-1';
const { privateKey: signer } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
/**
 * The key in it belongs to `signer` even when a test signs the archive with another key, so that
 * only the signature is wrong then.
 */
const manifestOf = (name: string, code: number, id = packageOf) =>
  JSON.stringify({ id, key: publicKey(signer), version: { name, code } });

let browser: Browser;
let folder: string;
let port: number;
/**
 * It gets its handler in `before`, because `servePhone` needs the folder that is made there.
 */
const server = createServer();
/** Archives that the test's server offers, by path. */
const packages = new Map<string, Buffer>();
/** What the phone has told the mall. */
const told: string[] = [];
/** Errors in the frame and in its pages. */
const errors: string[] = [];

before(async () => {
  folder = await mkdtemp(join(tmpdir(), 'phone-'));
  // High enough to be scrolled to 700, and with a frame for other sites. `heard` begins empty with
  // each load, so an entry that is still there proves that the page was not loaded anew. The
  // script runs while the page is being read, so `hadRuntime` stays false for a bridge that comes
  // later.
  const document = `<!doctype html><html><head><title>A page</title></head><body style="height: 3000px">
    <script>heard = []; hadRuntime = Boolean(window.runtime);
      document.addEventListener('runtimeready', () => heard.push('ready'))</script><iframe name="inner"></iframe>`;
  // The pages have the same content and differ by address only, which is why the tests recognise
  // them by their names.
  for (const name of ['index', 'a', 'b', 'c', 'd']) await writeFile(join(folder, `${name}.html`), document);
  await writeFile(join(folder, 'manifest.json'), manifestOf('3.8.0', 30800));
  const phone = servePhone({ package: folder });
  server.on('request', async (request, response) => {
    // The phone tells whether it has answered. Only what it leaves goes on to the answers below,
    // and a second answer to the same request would fail.
    if (await phone(request, response)) return;
    if (request.url === '/dist/manifest.json') {
      return response.end(await readFile(join(folder, 'manifest.json')));
    }
    // Kept as address and body in one string, such as '/brevashop/notify/wxpay.shtml prepayid=7'.
    if (request.method === 'POST') told.push(`${request.url} ${await text(request)}`);
    // The query is part of the key, so '/update.zip?3.9.0' and '/update.zip?3.9.1' are two
    // archives. A page asks for them from another origin, hence the header that allows it.
    const archive = packages.get(request.url ?? '');
    if (archive) return response.writeHead(200, { 'Access-Control-Allow-Origin': '*' }).end(archive);
    const isScript = request.url?.endsWith('.js');
    response.writeHead(200, {
      'Content-Type': isScript ? 'text/javascript' : 'text/html',
      'Access-Control-Allow-Origin': '*',
    });
    // An empty script is enough for its load event. The type matters, since the same body as HTML
    // would not do for a script.
    if (isScript) return response.end();
    // An address without a query counts as step 0 and links to '?1', that page links to '?2', and
    // so on. The number in the address thus tells how far a frame has gone.
    const step = Number(request.url?.split('?')[1] ?? 0);
    response.end(`<a href="?${step + 1}">On</a>`);
  });
  // Port 0 lets the system choose a free one, which can be read only once the server listens.
  await new Promise<void>((listening) => server.listen(0, listening));
  port = (server.address() as AddressInfo).port;
  browser = await chromium();
});

after(async () => {
  // If `before` failed early, there is no browser to close, and the server should still be ended.
  await browser?.close();
  // Connections that are still open would keep the server, and with it the process, alive after
  // `close`.
  server.closeAllConnections();
  server.close();
  await rm(folder, { recursive: true });
});

afterEach(async () => {
  // `browser.newPage` makes a context for each page, so closing the contexts also throws away the
  // storage that a test has filled.
  for (const context of browser.contexts()) await context.close();
  // `splice(0)` empties the list as it is compared, so an error fails the test in which it came
  // and not the next one too.
  assert.deepEqual(errors.splice(0), []);
});

/**
 * The host chooses what runs on the phone: 'app', 'wechat' or 'browser'. The query goes to the
 * phone's own page, as in 'page=a.html&system=ios'. It resolves only when the view in front has
 * loaded a page.
 */
async function openPhone(query = '', host = 'app'): Promise<Page> {
  const page = await browser.newPage();
  page.on('pageerror', (error) => errors.push(error.stack ?? error.message));
  await page.goto(`http://${host}.localhost:${port}/?${query}`);
  await pageIn(page, 'iframe.front');
  return page;
}

/** The page that a web view shows now. */
const view = (page: Page, key: string) => pageIn(page, `iframe[data-key="${key}"]`);

/** It has been loaded by then: a page that goes on before that leaves no step in the history. */
async function pageIn(page: Page, frame: string): Promise<Frame> {
  const content = await (await page.locator(frame).elementHandle())?.contentFrame();
  assert.ok(content, `no page in ${frame}`);
  // A new frame stands at about:blank at first, which the pattern refuses. `waitForURL` also waits
  // for the load event, even if the address fits already.
  await content.waitForURL(/^http/);
  return content;
}

/** Asks again until the answer is the expected one, since phones take their time. */
async function until<T>(expected: T, ask: () => Promise<T> | T): Promise<void> {
  const deadline = Date.now() + 30_000;
  for (;;) {
    // A rejection becomes an answer that does not fit, so a question whose page was just being
    // replaced is asked again instead of ending the test.
    const answer = await Promise.resolve(ask()).catch((error) => error);
    try {
      return assert.deepEqual(answer, expected);
    } catch (difference) {
      // The last difference is thrown rather than a mere timeout, so the failure shows what was
      // expected and what was there instead.
      if (Date.now() > deadline) throw difference;
      await pause(20);
    }
  }
}

/**
 * Each web view, from the back to the front, as "key page", with "<" when it can go back, "()" when hidden, and "…" as
 * long as its page is on the way.
 */
const arrangement = (page: Page) =>
  page.evaluate(() =>
    window.phone.views().map(({ key, address, isShown, isLoading, canGoBack }) => {
      const frame = document.querySelector<HTMLIFrameElement>(`iframe[data-key="${key}"]`);
      // A page of another site hides its document, and `contentDocument` is null. It then counts
      // as complete here, and `isLoading` alone decides.
      const { readyState = 'complete' } = frame?.contentDocument ?? {};
      const isThere = !isLoading && readyState === 'complete';
      // An address that ends in '/dist/a.html?tab=2' becomes 'a?tab=2'.
      const name = address.replace(/.*\/dist\/|\.html/g, '');
      const text = `${key} ${name}${canGoBack ? ' <' : ''}${isThere ? '' : ' …'}`;
      return isShown ? text : `(${text})`;
    }),
  );

/**
 * The page is named after the key, so 'b' shows b.html. Without `how` the view is made but not
 * shown, and the arrangement has it as '(b b)'.
 */
const create = (frame: Frame, key: string, how?: 'fade' | 'slide') =>
  frame.evaluate(
    async ([key, how]) => {
      const made = await window.runtime?.views.create(`${location.origin}/dist/${key}.html`, key ?? '');
      if (how) made?.show(how as 'fade');
    },
    [key, how],
  );

test('every web view goes back in its own history and moves no other', async () => {
  const page = await openPhone();
  // A step that navigates can take away the page in which `evaluate` is still waiting, so the
  // rejection is left to `unlessLeft`.
  const go = async (key: string, step: string) => (await view(page, key)).evaluate(step).catch(unlessLeft);
  await create(await view(page, 'launch'), 'b', 'slide');
  // Frames of one tab normally share one history, so a step back in one could move the other. Each
  // result therefore lists both views. The steps build on one another: b goes to c, `replace` puts
  // d in the place of c, and so a single step back from d gives b. The `history.back()` after that
  // finds b at its beginning and must not move launch instead.
  const steps: [key: string, step: string, result: string[]][] = [
    ['launch', 'location.href = "a.html"', ['launch a <', 'b b']],
    ['b', 'location.assign("c.html")', ['launch a <', 'b c <']],
    ['b', 'location.replace("d.html")', ['launch a <', 'b d <']],
    ['launch', 'history.pushState({ tab: 2 }, "", "a.html?tab=2")', ['launch a?tab=2 <', 'b d <']],
    ['launch', 'scrollTo(0, 700); location.href = "c.html"', ['launch c <', 'b d <']],
    ['b', 'runtime.views.own.goBack()', ['launch c <', 'b b']],
    ['b', 'history.back()', ['launch c <', 'b b']],
    ['launch', 'history.back()', ['launch a?tab=2 <', 'b b']],
    ['launch', 'location.reload()', ['launch a?tab=2 <', 'b b']],
    ['launch', 'history.go(-2)', ['launch index', 'b b']],
    ['launch', 'history.forward()', ['launch a <', 'b b']],
    ['launch', 'runtime.views.own.load(location.origin + "/dist/d.html")', ['launch d <', 'b b']],
    ['launch', 'runtime.views.own.goBack()', ['launch a <', 'b b']],
    ['launch', 'runtime.views.own.load(location.href + "#top")', ['launch a#top <', 'b b']],
    ['launch', 'runtime.views.own.goBack()', ['launch a <', 'b b']],
  ];
  for (const [key, step, result] of steps) {
    await go(key, step);
    await until(result, () => arrangement(page));
    // This is the step from c back to a. The state of `pushState` and the scroll position set just
    // before leaving must both have come back with the page.
    if (step === 'history.back()' && key === 'launch') {
      const left = async () => (await view(page, key)).evaluate(() => [history.state?.tab, scrollY]);
      await until([2, 700], left);
    }
  }
});

test('going back takes back the steps of other sites too, in a frame and in the web view itself', async () => {
  const page = await openPhone('page=a.html');
  const elsewhere = `http://other.localhost:${port}/`;
  const launch = await view(page, 'launch');
  await create(launch, 'b', 'slide');
  const b = await view(page, 'b');
  const link = page.frameLocator('iframe.front').frameLocator('iframe').getByText('On');
  // The inner frame belongs to another site, so b could not read its address itself. Playwright
  // can, from outside.
  const step = async () => Number(b.childFrames()[0]?.url().split('?')[1] ?? 0);

  // The hash gives b a step of its own beneath those of the inner frame, to show that the frame's
  // steps are taken back first.
  await b.evaluate((site) => {
    location.hash = 'here';
    document.querySelector('iframe')?.setAttribute('src', site);
  }, elsewhere);
  // A number is the step to which the link leads, and 'back' goes to one less than before: 1, 2,
  // 3, then 2, 1, again 2, 3, and at last 2, 1, 0.
  for (const expected of [1, 2, 3, 'back', 'back', 2, 3, 'back', 'back', 'back']) {
    const before = await step();
    if (expected === 'back') await page.evaluate(() => window.phone.pressBack());
    else await link.click();
    await until(expected === 'back' ? before - 1 : expected, step);
    // Two entries are b's own, b and b#here, and the frame adds one for each step. At step 3 the
    // length is 5, and after one press 4: the steps taken back no longer count.
    await until(2 + (await step()), () => b.evaluate(() => history.length));
  }
  await until(['launch a', 'b b#here <'], () => arrangement(page));
  await page.evaluate(() => window.phone.pressBack());
  await until(['launch a', 'b b'], () => arrangement(page));

  await b.evaluate((site) => {
    location.href = site;
  }, elsewhere);
  // Here the view itself has gone to the other site, so the link is directly in the front frame.
  // Waiting for it makes sure that there is a step to take back.
  await page.frameLocator('iframe.front').getByText('On').waitFor();
  await page.evaluate(() => window.phone.pressBack());
  await until(['launch a', 'b b'], () => arrangement(page));
});

test('web views come, go and are kept as they were asked to', async () => {
  const page = await openPhone();
  const launch = await view(page, 'launch');
  // Runs in the launch page, so the other view is reached through `find`. With an empty `what` the
  // answer is the view that was found, or undefined.
  const ask = (key: string, what: string) =>
    launch.evaluate(`runtime.views.find('${key}').then((view) => view${what})`);
  await create(launch, 'a');
  await create(launch, 'b', 'slide');
  await until(['(a a)', 'launch index', 'b b'], () => arrangement(page));
  // A frame that is moved within the document is loaded anew, which would empty `heard`. The entry
  // has to outlive the changes of order that follow.
  await (await view(page, 'b')).evaluate(() => window.heard.push('kept'));

  await ask('a', ".show('fade')");
  await until(['launch index', 'b b', 'a a'], () => arrangement(page));
  await ask('b', ".show('slide')");
  await until(['launch index', 'a a', 'b b'], () => arrangement(page));
  assert.deepEqual(await (await view(page, 'b')).evaluate(() => window.heard), ['kept']);

  await ask('b', '.close()');
  await until(['launch index', 'a a'], () => arrangement(page));
  // Out of the arrangement is not enough: the frame itself has to leave the document too.
  await until(0, () => page.locator('iframe[data-key="b"]').count());
  assert.equal(await ask('b', ''), undefined);

  await ask('a', '.close()');
  // Launch is the last view by now. Closing it ends the app, and the icon then starts it with a
  // fresh launch view.
  await launch.evaluate(() => window.runtime?.views.own.close());
  await until(true, () => page.evaluate(() => window.phone.hasQuit));
  await page.getByRole('button', { name: '商城' }).click();
  await until(['launch index'], () => arrangement(page));
});

test('an action reaches the page that it was meant for, as soon as that listens', async () => {
  const page = await openPhone();
  const launch = await view(page, 'launch');
  const listen = `runtime.views.onAction((name, argument) => heard.push([name, argument]))`;
  const heard = async () => (await view(page, 'a')).evaluate(() => window.heard);
  // The calls are made in one go, with no wait between them, as `run('load(…)', 'run(…)')` becomes
  // `a.load(…);a.run(…);`.
  const run = (...calls: string[]) =>
    launch.evaluate(`runtime.views.find('a').then((a) => { ${calls.map((call) => `a.${call};`).join('')} })`);

  // Both actions are sent before the page can have a listener, so they have to be kept for it, in
  // their order.
  await launch.evaluate(`runtime.views.create(location.origin + '/dist/a.html', 'a')
    .then((a) => { a.run('first', { n: 1 }); a.run('second'); })`);
  // Asks until the page is there and has heard nothing, so that the listener is added to a page
  // that has begun.
  await until([], heard);
  await (await view(page, 'a')).evaluate(listen);
  await until(
    [
      ['first', { n: 1 }],
      ['second', undefined],
    ],
    heard,
  );
  await run("run('third', [3])");
  await until(3, async () => (await heard()).length);

  const next = "load(location.origin + '/dist/b.html')";
  // The page b never listens. What was meant for it has to go when the view loads c, and the
  // action sent after that `load` belongs to c although c is not there yet.
  await run(next, "run('for b')");
  // 'b.html' has six characters, so `at(-6)` gives the letter of the page.
  await until('b', async () => (await view(page, 'a')).url().at(-6));
  await run("run('for b as well')", "load(location.origin + '/dist/c.html')", "run('for c')");
  await until('c', async () => (await view(page, 'a')).url().at(-6));
  await (await view(page, 'a')).evaluate(listen);
  await until([['for c', undefined]], heard);
});

test('the back button belongs to the dialog, then to the page in front, then to the phone', async () => {
  const page = await openPhone();
  const launch = await view(page, 'launch');
  await create(launch, 'a', 'slide');
  const a = await view(page, 'a');
  const press = () => page.evaluate(() => window.phone.pressBack());
  // Both pages listen, so that a press which reached the wrong one would show in its `heard`.
  for (const frame of [launch, a]) await frame.evaluate('runtime.onBackButton(() => heard.push("back"))');

  // `void` lets `evaluate` return at once. The sheet is answered only by the press below, and
  // waiting for it here would never end.
  await a.evaluate(
    `void runtime.dialogs.actionSheet('分享', '取消', ['好友', '朋友圈']).then((n) => heard.push(n))`,
  );
  await press();
  // The sheet takes the press and answers 0, as its cancel button does. No 'back' may stand beside
  // it, although the page listens.
  await until([0], () => a.evaluate(() => window.heard));
  await press();
  await until([0, 'back'], () => a.evaluate(() => window.heard));
  await a.evaluate(() => window.runtime?.views.launch.show('fade'));
  await press();
  await until(['back'], () => launch.evaluate(() => window.heard));

  // The new page has no listener, so the phone acts by itself: the first press goes back in the
  // view's history, and the second, which finds nothing left there, closes the view.
  await launch.evaluate(() => window.location.assign('b.html')).catch(unlessLeft);
  await until(['a a', 'launch b <'], () => arrangement(page));
  await press();
  await until(['a a', 'launch index'], () => arrangement(page));
  await press();
  await until(['a a'], () => arrangement(page));
  // This page still listens and would take a press for itself, so it closes its own view instead.
  await a.evaluate(() => window.runtime?.views.own.close());
  await until(true, () => page.evaluate(() => window.phone.hasQuit));
});

test('a page learns each time that it comes to the front, but not while it is beginning or leaving', async () => {
  const page = await openPhone();
  const launch = await view(page, 'launch');
  // Local storage outlives a change of page and is common to the views, so one string collects the
  // calls in their order. An address that ends in '/dist/a.html' adds ' a '.
  const listen = `runtime.onShow(() => { localStorage.told += document.URL.replace(/.*dist.|.html/g, ' ') })`;
  const told = () => launch.evaluate(() => localStorage.told);
  // Without a first value the text would begin with 'undefined'.
  await launch.evaluate(() => {
    localStorage.told = '';
  });
  // Launch is in front already, and listening now must not count as coming there: the first entry
  // below is that of a.
  await launch.evaluate(listen);
  await create(launch, 'a');
  await (await view(page, 'a')).evaluate(listen);
  await launch.evaluate(`runtime.views.find('a').then((a) => a.show('fade'))`);
  await until(' a ', told);

  await page.evaluate(() => window.phone.pressHome());
  await page.evaluate(() => window.phone.open());
  await until(' a  a ', told);
  await launch.evaluate(() => window.runtime?.views.own.show('fade'));
  await until(' a  a  index ', told);

  // The view comes to the front while it changes from a to b. Neither page may hear of it, nor may
  // b when it listens afterwards, so the next entry is that of index, once b has closed.
  await launch.evaluate(
    `runtime.views.find('a').then((a) => { a.load(location.href.replace('index', 'b')); a.show('slide'); })`,
  );
  await until(['launch index', 'a b <'], () => arrangement(page));
  await (await view(page, 'a')).evaluate(listen);
  await (await view(page, 'a')).evaluate(() => window.runtime?.views.own.close());
  await until(' a  a  index  index ', told);
});

test('dialogs answer the page that asked and go when it does', async () => {
  const page = await openPhone();
  const launch = await view(page, 'launch');
  const wxpay = "runtime.paymentChannels().then(([wx]) => wx.pay({ prepayid: '7' }))";
  // The last row below cuts off the closing bracket, so as to go on inside the callback, where
  // `wx` is known.
  const login = 'runtime.loginServices().then(([wx]) => wx.login())';
  // Each row has a question, the button to press, and how it ends. `confirm` counts its buttons
  // from 0, so 删除 gives 1, while an action sheet counts its choices from 1, so 相册 gives 2.
  // Cancelling a payment or a login fails with -2, but a refused login is an answer, `false`. An
  // empty button name stands for a question that fails with nothing pressed.
  const answers: [question: string, button: string, ...answer: unknown[]][] = [
    ["runtime.dialogs.alert('好了')", '确定', 'gave', undefined],
    ["runtime.dialogs.confirm('删除吗', '提示', ['取消', '删除'])", '删除', 'gave', 1],
    ["runtime.dialogs.actionSheet('', '取消', ['拍照', '相册'])", '相册', 'gave', 2],
    [wxpay, '取消', 'failed', -2],
    [wxpay, '支付失败', 'failed', -1],
    [wxpay, '确认支付', 'gave', undefined],
    ["runtime.paymentChannels().then(([, alipay]) => alipay.pay('{}'))", '', 'failed', -1],
    [login, '取消', 'failed', -2],
    [login, '拒绝', 'gave', false],
    [
      `${login.slice(0, -1)}.then(() => wx.userInfo()).then(({ nickname }) => nickname))`,
      '同意',
      'gave',
      '青禾',
    ],
  ];
  for (const [question, button, ...answer] of answers) {
    const note = "(n) => heard.push(['gave', n]), ({ code }) => heard.push(['failed', code])";
    // The question is not awaited, because its answer depends on the button that is pressed next.
    await launch.evaluate(`heard = []; void ${question}.then(${note})`);
    // Unless it is `exact`, a name also fits a button that merely contains it.
    if (button) await page.getByRole('button', { name: button, exact: true }).click();
    await until([answer], () => launch.evaluate(() => window.heard));
  }
  // Of the three payments only the confirmed one may reach the mall. The list is never emptied, so
  // a POST that an earlier test caused would appear here as well.
  assert.deepEqual(told, ['/brevashop/notify/wxpay.shtml prepayid=7']);
  await page.evaluate(() => window.phone.setWeChatInstalled(false));
  const channels = 'runtime.paymentChannels().then((all) => all.map(({ id }) => id))';
  assert.deepEqual(await launch.evaluate(channels), ['alipay']);

  // Two covers at once, one of which would wait for an answer for ever. Both have to go with the
  // page that asked for them.
  await launch.evaluate(`runtime.dialogs.waiting('加载中'); void runtime.dialogs.alert('旧的')`);
  await until(2, () => page.locator('.cover').count());
  await launch.evaluate('location.href = "a.html"').catch(unlessLeft);
  await until(0, () => page.locator('.cover').count());
});

test('a page finds itself on a phone', async () => {
  for (const [system, pattern] of [
    ['android', /Linux; Android.* MallRuntime\//],
    ['ios', /\(iPhone; CPU.* MallRuntime\//],
  ] as const) {
    // With `late=1` the bridge is not there when the page begins, and the page learns of it by the
    // event 'runtimeready'.
    const page = await openPhone(`page=${encodeURIComponent('a.html?id=5')}&system=${system}&late=1`);
    const launch = await view(page, 'launch');
    assert.match(await launch.evaluate(() => navigator.userAgent), pattern);
    assert.equal(await launch.evaluate(() => window.hadRuntime), false);
    await until(['ready'], () => launch.evaluate(() => window.heard));
    assert.equal(await launch.evaluate(() => window.runtime?.views.own.address()), launch.url());
    assert.match(launch.url(), /a\.html\?id=5$/);
  }
  const page = await browser.newPage();
  // The address of a page, opened directly in a tab, gives a phone around that page, query
  // included. `openPhone` always starts at the root, so the tab is made by hand here.
  await page.goto(`http://app.localhost:${port}/dist/a.html?id=5`);
  await until(['launch a?id=5'], () => arrangement(page));
});

test('web views share local storage, and each has a session storage of its own', async () => {
  const page = await openPhone();
  const launch = await view(page, 'launch');
  await create(launch, 'a');
  const a = await view(page, 'a');
  // Storage events go to the other documents that share a storage. Only 'all' may arrive, so a
  // session storage that leaked between the views would be heard as 'launch'.
  await a.evaluate(() => window.addEventListener('storage', ({ newValue }) => window.heard.push(newValue)));
  await launch.evaluate(() => {
    localStorage.setItem('who', 'all');
    sessionStorage.setItem('who', 'launch');
    sessionStorage.place = 1;
  });
  assert.deepEqual(await a.evaluate(() => [localStorage.who, sessionStorage.who]), ['all', undefined]);
  await until(['all'], () => a.evaluate(() => window.heard));
  await launch.evaluate(() => window.location.assign('b.html')).catch(unlessLeft);
  // The values have to last when the view goes to another page. The one set as a property comes
  // back through `getItem` as the string '1', and length and keys show these two entries and
  // nothing of how they are kept.
  await until(['launch', '1', 2, ['who', 'place']], () =>
    launch.evaluate(() => [
      sessionStorage.who,
      sessionStorage.getItem('place'),
      sessionStorage.length,
      Object.keys(sessionStorage),
    ]),
  );
});

test('a push message comes to the page in front, or waits to be tapped', async () => {
  const page = await openPhone();
  const listen = `runtime.push.onMessage((payload, how) => heard.push([JSON.parse(payload).type, how]))`;
  const heard = async () => (await view(page, 'launch')).evaluate(() => window.heard);
  await (await view(page, 'launch')).evaluate(listen);
  // The page is in front and hears the message at once, as 'receive', without a tap.
  await page.evaluate(() => window.phone.sendPush({ type: '3' }));
  await until([['3', 'receive']], heard);
  await (await view(page, 'launch')).evaluate(() => window.runtime?.push.clear());
  await until(0, () => page.evaluate(() => window.phone.notifications().length));

  await page.evaluate(() => window.phone.pressHome());
  await page.evaluate(() => window.phone.sendPush({ type: '4', title: '包裹' }));
  await page.getByRole('button', { name: '包裹' }).click();
  await until(
    [
      ['3', 'receive'],
      ['4', 'click'],
    ],
    heard,
  );

  // The timer lets `evaluate` return before the page that it runs in is taken away.
  await (await view(page, 'launch')).evaluate('void setTimeout(runtime.quit)');
  await until(true, () => page.evaluate(() => window.phone.hasQuit));
  await page.evaluate(() => window.phone.sendPush({ type: '1', title: '动态' }));
  await page.getByRole('button', { name: '动态' }).click();
  // The tap has started the app anew, so `heard` is empty again. The message has to wait until the
  // new page listens, and then still counts as a 'click'.
  await until([], heard);
  await (await view(page, 'launch')).evaluate(listen);
  await until([['1', 'click']], heard);
});

test('offline, the app reaches its own pages and nothing else', async () => {
  const page = await openPhone();
  const launch = await view(page, 'launch');
  const reach = () =>
    launch.evaluate(async (site) => {
      const loaded = (tag: 'script' | 'img', address: string) =>
        new Promise<string>((resolve) => {
          const element = document.createElement(tag);
          element.onload = () => resolve('loaded');
          element.onerror = () => resolve('failed');
          element.src = address;
          document.head.append(element);
        });
      const ask = new XMLHttpRequest();
      const asked = new Promise((resolve) => {
        // `loadend` comes after success and failure alike, and the status is 0 when there was no
        // response.
        ask.onloadend = () => resolve(ask.status);
      });
      ask.open('GET', site);
      ask.send();
      return [
        await fetch(site).then(
          ({ status }) => status,
          () => 0,
        ),
        await asked,
        await loaded('script', `${site}x.js`),
        await fetch('a.html').then(
          ({ status }) => status,
          () => 0,
        ),
        navigator.onLine,
      ];
    }, `http://other.localhost:${port}/`);
  await launch.evaluate('__name = (f) => f');
  await page.evaluate(() => window.phone.setOnline(false));
  // In order: `fetch` and XMLHttpRequest to another site, a script from there, a page of the
  // package, and what the browser says of the network. The second round asks in the same page, so
  // the change has to take effect without loading it again.
  assert.deepEqual(await reach(), [0, 0, 'failed', 200, false]);
  await page.evaluate(() => window.phone.setOnline(true));
  assert.deepEqual(await reach(), [200, 200, 'loaded', 200, true]);
});

test('offline, the WeChat browser opens no page until it is tried again with a network', async () => {
  const page = await openPhone('page=a.html', 'wechat');
  // The first frame is the phone's own page, the second the one that it shows. Only the file name
  // is left, so '/offline?to=…' becomes 'offline'; the address after `to` is encoded and has no
  // slash to confuse the pattern.
  const shown = () =>
    page
      .frames()[1]
      ?.url()
      .replace(/.*\/|\?.*/g, '');
  const again = page.frameLocator('iframe.front').getByRole('button', { name: '重试' });
  await page.evaluate(() => window.phone.setOnline(false));
  await page.frames()[1]?.evaluate('location.href = "b.html"').catch(unlessLeft);
  await again.click();
  await until('offline', shown);
  await page.evaluate(() => window.phone.setOnline(true));
  await again.click();
  await until('b.html', shown);
  // A single press leads to a.html, so neither the offline page nor the attempts may have left a
  // step of their own.
  await page.evaluate(() => window.phone.pressBack());
  await until('a.html', shown);
});

test('a downloaded package takes the place of the pages at the next start, when it is newer', async () => {
  const page = await openPhone();
  const { privateKey: strangeKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
  // Signs an archive, offers it on another site and lets the page download and install it. Gives
  // the status and whether the file had content, or else the message of the refusal.
  const install = async (name: string, code: number, { key = signer, id = packageOf } = {}) => {
    const address = `update.zip?${name}`;
    const files = { 'manifest.json': manifestOf(name, code, id), 'index.html': `<h1>${name}</h1>` };
    const entries = Object.entries(files).map(([path, text]) => [path, Buffer.from(text)] as const);
    packages.set(`/${address}`, Buffer.from(archiveOf(new Map(entries), key)));
    return (await view(page, 'launch')).evaluate(async (address) => {
      const { runtime } = window;
      const { file = '', status } = (await runtime?.download(address, 'update/')) ?? {};
      const size = (await runtime?.read(file))?.byteLength;
      return runtime?.install(file).then(
        () => [status, Boolean(size)],
        (failure) => failure.message,
      );
    }, `http://other.localhost:${port}/${address}`);
  };
  const version = async () => (await view(page, 'launch')).evaluate('runtime.packageVersion()');

  assert.equal(await version(), '3.8.0');
  // The signature is right here, so the refusal comes from the version alone: 30800 is not above
  // 30800.
  assert.match(String(await install('3.8.0', 30800)), /not newer/);
  assert.match(String(await install('3.9.1', 30901, { key: strangeKey })), /not signed/);
  // Signed with the right key, but for another package, which must not pass either.
  assert.match(String(await install('3.9.1', 30901, { id: 'moltashop-1' })), /not signed/);
  assert.deepEqual(await install('3.9.0', 30900), [200, true]);
  // Installed does not mean in use: the pages that are open keep their version until the restart.
  assert.equal(await version(), '3.8.0');
  await page.evaluate(() => window.phone.restart());
  await page.frameLocator('iframe.front').getByText('3.9.0').waitFor();
  assert.equal(await version(), '3.9.0');
  // 30801 is newer than the 30800 of the folder but older than the 30900 in use, so this shows
  // that the comparison is with the installed package.
  assert.match(String(await install('3.8.1', 30801)), /not newer/);
});

test('the WeChat browser goes through one history, and ends before its first page', async () => {
  const page = await openPhone('page=a.html', 'wechat');
  // The frame is looked up for each call, since the one from before may have been replaced.
  const inFront = async (act: string) => (await pageIn(page, 'iframe.front')).evaluate(act).catch(unlessLeft);
  const shown = () =>
    page
      .frames()[1]
      ?.url()
      .replace(/.*dist/, '');
  const back = () => page.getByRole('button', { name: '返回' }).click();
  assert.match(String(await inFront('navigator.userAgent')), /Android.* MicroMessenger/);
  assert.equal(await inFront('document.referrer'), '');

  // Builds the history a, b, b?tab=1, c. The phone's button and the page's own `history.back()`
  // then take their steps from that same list in turn.
  await inFront('location.href = "b.html"');
  await until('/b.html', shown);
  await inFront('history.pushState(null, "", "b.html?tab=1")');
  await inFront('location.href = "c.html"');
  await until('/c.html', shown);
  await back();
  await until('/b.html?tab=1', shown);
  await inFront('history.back()');
  await until('/b.html', shown);
  await back();
  await until('/a.html', shown);
  // Reached again from b.html, the first page must still look as if nothing had led to it.
  assert.equal(await inFront('document.referrer'), '');
  await back();
  await until(true, () => page.evaluate(() => window.phone.hasQuit));
  await page.getByRole('button', { name: '点开看看' }).click();
  await until('/a.html', shown);
});

test("the phone's own browser is neither WeChat's nor the app, and hears of no back button", async () => {
  const page = await openPhone('page=a.html', 'browser');
  const front = await pageIn(page, 'iframe.front');
  // A page could hear of the back button through CloseWatcher, so that has to be missing as well
  // as the bridge. `Boolean` turns both into values that can leave the page.
  const has = await front.evaluate(() => [window.runtime, window.CloseWatcher].map(Boolean));
  assert.deepEqual(has, [false, false]);
  // The pattern ends with Safari and its version, so no further name may follow that would mark
  // the app or WeChat.
  assert.match(await front.evaluate(() => navigator.userAgent), /Android.*Safari\/[\d.]+$/);
  await front.evaluate('location.href = "b.html"').catch(unlessLeft);
  await front.waitForURL(/b\.html$/);
  await page.evaluate(() => window.phone.pressBack());
  await front.waitForURL(/a\.html$/);
});

test('the WeChat browser shares what a page offers whose address the mall has signed, and tells it', async () => {
  const offer = { title: '土蜂蜜', desc: '当季', link: 'http://shop.localhost/', imgUrl: '' };
  for (const system of ['android', 'ios']) {
    const page = await openPhone(`system=${system}`, 'wechat');
    const [, front] = page.frames();
    assert.ok(front);
    // Taken before `replaceState` changes the address, so that there are two addresses to sign and
    // it matters which one the phone compares.
    const loadedAs = front.url();
    await front.addScriptTag({ url: '/wechat.js' });
    await front.evaluate('history.replaceState(null, "", "?tab=1"); __name = (f) => f');
    const introduce = (address: string) => {
      // The nonce and the time have to be those given to `config` below, or no address would fit.
      const signature = createHash('sha1').update(`noncestr=n&timestamp=1&url=${address}`).digest('hex');
      return front.evaluate(
        ([signature, offer]) => {
          const { wx, heard } = window;
          const jsApiList = ['onMenuShareAppMessage', 'onMenuShareTimeline'];
          wx?.config({ appId: 'wx', timestamp: '1', nonceStr: 'n', signature, jsApiList, debug: false });
          wx?.error(({ errMsg }) => heard.push(errMsg));
          wx?.ready(() => {
            heard.push('ready');
            wx.onMenuShareAppMessage({ ...offer, success: () => heard.push('friend') });
            wx.onMenuShareTimeline({ ...offer, success: () => heard.push('timeline') });
          });
        },
        [signature, offer] as const,
      );
    };
    // On iOS the signature has to be for the address with which the page was loaded, on Android
    // for the present one, '?tab=1' included. The other address of the two must be refused.
    const [known, other] = system === 'ios' ? [loadedAs, front.url()] : [front.url(), loadedAs];
    const heard = () => front.evaluate(() => window.heard);
    await introduce(other);
    await until(['config:invalid signature', 'ready'], heard);
    // `ready` is called even after a failed `config`, but the offer made there must not count: the
    // message still has the page's own title.
    assert.equal((await page.evaluate(() => window.phone.shareMessage())).title, 'A page');
    await introduce(known);
    await until('土蜂蜜', () => page.evaluate(() => window.phone.shareMessage().title));
    await page.getByRole('button', { name: '更多' }).click();
    await page.getByRole('button', { name: '分享到朋友圈' }).click();
    // The second 'ready' belongs to the second introduction. 'timeline' comes without 'friend',
    // since only the chosen way of sharing is reported.
    await until(['config:invalid signature', 'ready', 'ready', 'timeline'], heard);
  }
});

test('WeChat returns from its authorisation with a code, once the member agrees', async () => {
  const page = await openPhone('page=a.html', 'wechat');
  const question = 'state=1&scope=snsapi_userinfo#wechat_redirect';
  // The address to return to has a query of its own. It is encoded so that `type=2` stays part of
  // it and comes back beside the code and the state.
  const target = `encodeURIComponent(location.origin + '/dist/b.html?type=2')`;
  const ask = `location.href = '/authorise?redirect_uri=' + ${target} + '&${question}'`;
  await page.frames()[1]?.evaluate(ask).catch(unlessLeft);
  await page.getByRole('button', { name: '同意' }).click();
  // Being `async`, it turns the error of `new URL('')` into a rejection, which `until` takes as a
  // wrong answer and asks again.
  await until('2 1', async () => {
    const query = new URL(page.frames()[1]?.url() ?? '').searchParams;
    return `${query.get('type')} ${query.get('state')}`;
  });
  const code = new URL(page.frames()[1]?.url() ?? '').searchParams.get('code') ?? '';
  assert.equal(JSON.parse(Buffer.from(code, 'base64url').toString()).nickname, '青禾');
});

test('a link to the phone opens pages of the package only', async () => {
  // A script, another site and a path out of the package: each has to end at the index page
  // instead. The script would have left its mark on the phone's own window, which is looked at
  // last.
  for (const host of ['app', 'wechat'])
    for (const address of ['javascript:top.broken=1', 'http://files.localhost/a.html', '../a.html']) {
      const page = await openPhone(`page=${encodeURIComponent(address)}`, host);
      assert.match(page.frames()[1]?.url() ?? '', /^http:\/\/(app|wechat)[^/]+\/dist\/index\.html$/, address);
      assert.equal(await page.evaluate('window.broken'), undefined);
    }
});
