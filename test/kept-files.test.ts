/*
 * Checks in a browser that each page a visitor opens belongs wholly to one release while the site
 * switches releases, loses files or withdraws them. Releases are built once into a temporary
 * folder, and `answer` serves them, asking `site` which one to use for every file. Tests steer by
 * reassigning `site`, `framers` and `spoilt` and look into `asked`; beforeEach resets all four, so
 * the tests must run one after the other. What a visitor got is read in the page itself by `open`,
 * which reports the release number or 'failed'.
 */
import assert from 'node:assert/strict';
import { existsSync } from 'node:fs';
import { cp, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { after, afterEach, beforeEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import { build } from '../build/build';
import { sendPackageFile } from '../mall/package-files';
import { send } from '../mall/send';
import { type Running, startMall } from '../mall/server';
import type * as ShellModule from '../src/shell';
import { addressIn, chromium, phoneBrowser, until } from './browser';

/**
 * Exists in the page alone: functions given to page.evaluate run there, so a type is all that is
 * needed here.
 */
declare const Shell: typeof ShellModule;
declare global {
  interface Window {
    release?: number;
  }
}

const folder = await mkdtemp(join(tmpdir(), 'kept-'));

/** Its parts can't be mixed with those of another release: a script that meets another document throws. */
const makeRelease = (release: number, keepsFiles = true) =>
  build({
    tenant: 'rivashop',
    edition: 1,
    local: true,
    minify: true,
    keepsFiles,
    out: join(folder, String(release)),
    script: `window.release = ${release}`,
    banner: {
      js: `if (window.release !== ${release}) throw new Error('mixed');`,
      css: `.release-${release} { color: red }`,
    },
  });
// The number is also the folder's name, so a number returned by `site` leads straight to the
// files.
await makeRelease(1);
await makeRelease(2);
const browser = await chromium();
after(async () => {
  await browser.close();
  await rm(folder, { recursive: true });
});

/** From which release the site gives out a file; or it has none, breaks off, or sends only its first half. */
type Answer = number | 'missing' | 'lost' | 'half';
/**
 * `time` counts the requests for this file since `asked` was last emptied, the current one
 * included: the first is 1.
 */
let site: (file: string, time: number) => Answer;
/** Who may show the site's pages within his own. */
let framers: string;
/** What the worker's script begins with. */
let spoilt: string;
/** What the site was asked for below the package's folder. */
let asked: string[];
let mall: Running;
beforeEach(async () => {
  site = () => 1;
  framers = "'self'";
  spoilt = '';
  asked = [];
  mall = await startMall({ pages: answer });
});
afterEach(async () => {
  await Promise.all(browser.contexts().map((context) => context.close()));
  await mall.close();
});

/**
 * Needs a slash before the name, so only files in a subfolder can match; 'js/shell.js' does not.
 */
const byDigest = /\/[\w-]{43}\.\w+$/;

/**
 * Returns false to leave a request to the mall, true once it has dealt with it. It reads `site`,
 * `framers` and `spoilt` at each request, so a test can change them while the mall runs.
 */
async function answer(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
  const [, path] = /^\/dist\/([^?]*)/.exec(request.url ?? '') ?? [];
  if (path === undefined || request.headers.host?.startsWith('files')) return false;
  const file = path || 'index.html';
  // Has to come before `site` is asked, as the count below includes this request.
  asked.push(file);
  response.setHeader('Content-Security-Policy', `frame-ancestors ${framers}`);
  const how = site(file, asked.filter((one) => one === file).length);
  // Closes the connection without any response, which the browser sees as a network error, not as
  // a status.
  if (how === 'lost') response.destroy();
  else if (how === 'missing') await send(request, response, 404);
  else {
    const half = (_: string, bytes: Buffer) => bytes.subarray(0, bytes.length / 2);
    const begun = (_: string, bytes: Buffer) => Buffer.concat([Buffer.from(spoilt), bytes]);
    const release = how === 'half' ? 2 : how;
    // Half a file is always one of release 2. The worker's script is lengthened only when `spoilt`
    // has text; everything else goes out unchanged.
    const change = how === 'half' ? half : file === 'worker.js' && spoilt ? begun : undefined;
    await sendPackageFile(join(folder, String(release)), file, request, response, change);
  }
  return true;
}

/** As operators are asked to: what a release has under digests stays there. */
const withDigests =
  (named: typeof site): typeof site =>
  (file, time) =>
    byDigest.test(file) ? (existsSync(join(folder, '1', file)) ? 1 : 2) : named(file, time);

/**
 * Each visitor has a context of his own, and with it his own storage and worker.
 */
async function newVisitor(): Promise<Page> {
  const context = await browser.newContext(phoneBrowser);
  await context.addInitScript(() => localStorage.setItem('advTime', new Date().toDateString()));
  const page = await context.newPage();
  // The banner of a script throws 'mixed' in a document of another release, so mixing fails the
  // test even if the page looks complete afterwards.
  page.on('pageerror', ({ message }) => assert.notEqual(message, 'mixed'));
  return page;
}

/** Opens a page, and tells of which release it is, when all of it is; or that it says that it has failed. */
async function open(page: Page, address: string): Promise<number | 'failed'> {
  // It may load anew by itself.
  await page.goto(addressIn('browser', address, mall.port).whole).catch(() => undefined);
  // Evaluating fails while the page is being replaced; that counts as not yet and is tried again.
  return until(`${address} has begun`, () => page.evaluate(stateOf).catch(() => undefined));
}

/**
 * Runs in the page, so it can use nothing else of this module. Undefined means that the page is
 * still on its way, or that its styles don't agree with its script.
 */
function stateOf(): number | 'failed' | undefined {
  if (document.querySelector('#page.failed')) return 'failed';
  if (document.readyState !== 'complete' || document.querySelector('#page.loading')) return;
  const styles = [...document.styleSheets].filter(({ href }) => href);
  // The space after the number matters: without it release 1 would also accept the style of a
  // release 10.
  const ofRelease = styles.filter(({ cssRules }) =>
    cssRules[0]?.cssText.startsWith(`.release-${window.release} `),
  );
  // The page's own style comes again after the shared one.
  return styles.length >= 2 && ofRelease.length === styles.length ? window.release : undefined;
}

/** A shopper who has been here: the worker has these pages, and what most visitors open next. */
async function arrive(): Promise<Page> {
  const page = await newVisitor();
  await open(page, 'index.html');
  // Nobody has opened cart.html, so finding it in storage shows that the worker has fetched ahead.
  // Without this wait a test could change the site before that is done.
  await until('the worker has what comes next', () => keeps(page, 'cart.html'));
  for (const address of ['rule.html', screen]) await open(page, address);
  return page;
}
const screen = 'pubIndex.html?p=vipList';

/**
 * Looks through all caches of the origin. The name is resolved against the open page, so that page
 * has to lie in the package's folder.
 */
const keeps = (page: Page, file: string) =>
  page.evaluate(async (file) => Boolean(await caches.match(new URL(file, location.href).href)), file);

/** Opens the page until it is of this release. */
const comes = (page: Page, address: string, release: number) =>
  until(`release ${release} of ${address}`, async () => (await open(page, address)) === release);

const isDocument = (file: string) => !file || file.endsWith('.html');
/**
 * The worker's script is left out, so a mishap that strikes the parts of a page does not strike
 * the worker.
 */
const isPart = (file: string) => /\.(js|css)$/.test(file) && file !== 'worker.js';

/**
 * Each takes effect after release 1 has been kept. When files take turns, the first request gets 1
 * + 1 = 2, the second 1 + 0 = 1, and so on.
 */
const mishaps: [name: string, site: typeof site][] = [
  ['all of it is there at once', () => 2],
  ['a request for each part is lost', (file, time) => (isPart(file) && time === 1 ? 'lost' : 2)],
  ['the shell is missing', (file) => (file === 'js/shell.js' ? 'missing' : 2)],
  ['scripts and styles come by half', (file) => (isPart(file) && !byDigest.test(file) ? 'half' : 2)],
  ['documents come first', withDigests((file) => (isDocument(file) ? 2 : 1))],
  ['documents come last', withDigests((file) => (isDocument(file) ? 1 : 2))],
  ['old and new files take turns', withDigests((_, time) => 1 + (time % 2))],
];
for (const [name, mishap] of mishaps) {
  test(`every page is all of one release while the next one goes online: ${name}`, async () => {
    const page = await arrive();
    const newcomer = await newVisitor();
    site = mishap;
    // Starts the counts again, so that `time` is 1 for the first request after the switch, also
    // for files fetched before.
    asked = [];
    // `arrive` has not opened this page; that it is of release 1 even where the site has only
    // release 2 shows that it comes from storage.
    assert.equal(await open(page, 'sort.html'), 1);
    // Either release will do here. Mixing is caught by the listener in `newVisitor` and by
    // `stateOf`, which reports no release for it.
    for (const address of ['login.html', 'rule.html', screen, 'sort.html'])
      assert.notEqual(await open(page, address), 'failed');
    for (const address of ['index.html', 'rule.html', screen])
      assert.notEqual(await open(newcomer, address), 'failed');
    site = () => 2;
    for (const address of ['sort.html', 'login.html', 'rule.html', screen, '']) await comes(page, address, 2);
  });
}

test('a page whose parts are not there yet says so, and comes when they are; what is kept stays', async () => {
  const page = await arrive();
  // Documents are of release 2 already, but the parts they name by digest are missing. Only
  // login.html, which was not kept, depends on them and fails; the others still open as release 1.
  site = (file) => (isDocument(file) ? 2 : byDigest.test(file) ? 'missing' : 1);
  for (const address of ['login.html', 'sort.html', 'rule.html', screen, 'sort.html'])
    assert.equal(await open(page, address), address === 'login.html' ? 'failed' : 1, address);
  site = () => 2;
  for (const address of ['login.html', 'sort.html', screen]) await comes(page, address, 2);
});

test('whoever walks through the shop fetches each script, style and picture once', async () => {
  const page = await arrive();
  for (const address of [
    'sort.html',
    'goodDetails.html?id=10101',
    'index.html',
    'rule.html',
    'login.html',
    'rule.html',
  ])
    await open(page, address);
  const files = asked.filter((file) => !isDocument(file) && file !== 'worker.js');
  // Leaves every occurrence after the first: for a, b, a it gives one a.
  const twice = files.filter((file, place) => files.indexOf(file) !== place);
  assert.deepEqual(twice, []);
  // The cart was never opened, so this shows that what the worker fetches ahead is counted too.
  assert(files.includes('js/page_cart.js'));
});

test('an open page goes on with its own release, also with what it fetches later', async () => {
  const page = await arrive();
  // A second tab in the same context shares storage and worker with the first, which stays open on
  // release 1 while this one moves on to 2.
  const other = await page.context().newPage();
  site = withDigests(() => 2);
  await comes(other, 'rule.html', 2);
  const provinces = await page.evaluate(async () => {
    const { regions } = await Shell.library<{ regions: Record<string, object> }>('regions');
    return Object.keys(regions[86] ?? {}).length;
  });
  assert.equal(provinces, 34);
});

test('a release can be taken back, also to one from before there were digests', async () => {
  const early = join(folder, '0');
  // Release 0 is release 1 without its files under digests. Its documents then have to name parts
  // by plain address and without integrity.
  await cp(join(folder, '1'), early, { recursive: true, filter: (path) => !byDigest.test(path) });
  for (const file of (await readdir(early)).filter(isDocument)) {
    const text = await readFile(join(early, file), 'utf8');
    const named = text.replace(/\?d=[\w-]{43}/g, '?v=1').replace(/ integrity="[^"]+"/g, '');
    await writeFile(join(early, file), named);
  }
  site = () => 2;
  const page = await arrive();
  site = (file) => (file === 'worker.js' ? 'missing' : 0);
  // The scripts of folder 0 are copies that still set window.release to 1, so 1 is what shows
  // here. Release 2 was kept before, so seeing 1 proves the return.
  for (const address of ['sort.html', 'rule.html', 'login.html', screen]) await comes(page, address, 1);
  await until('nothing old is kept', async () => !(await keeps(page, 'cart.html')));
  site = () => 2;
  for (const address of ['sort.html', 'rule.html']) await comes(page, address, 2);
});

test('with storage that is full, broken or silent, pages come from the site', async () => {
  // Has to arrive before the quota shrinks, so that storage already holds release 1 when nothing
  // more fits.
  const full = await arrive();
  const tools = await full.context().newCDPSession(full);
  const { origin } = addressIn('browser', '', mall.port);
  await tools.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1 });
  site = () => 2;
  for (const address of ['sort.html', 'login.html']) await comes(full, address, 2);

  // The first kind of storage fails at once, the second never answers, so waiting for it without a
  // limit would hang the page.
  for (const answer of ["Promise.reject(new Error('broken'))", 'new Promise(() => undefined)']) {
    // Changes `caches` in the worker only, and has to be set before the visitor comes, who then
    // installs this script.
    spoilt = `for (const name of ['open', 'match', 'delete']) caches[name] = () => ${answer};`;
    const page = await newVisitor();
    await open(page, 'index.html');
    await until('there is a worker', () => page.evaluate(() => Boolean(navigator.serviceWorker.controller)));
    for (const address of ['index.html', 'rule.html']) assert.equal(await open(page, address), 2);
  }
});

test('a page of which storage has only a part comes from the site', async () => {
  const damaged = 'new ReadableStream({ pull: (stream) => stream.error(new Error()) })';
  // An empty body, one that breaks off at the first read, and one that never delivers anything.
  for (const contents of ["''", damaged, 'new ReadableStream()']) {
    // The real method is bound first, since the replacement calls it. Status and headers stay
    // those of the kept page, so only the body gives the damage away.
    spoilt = `const match = caches.match.bind(caches);
      caches.match = async (key, how) => {
        const kept = await match(key, how);
        return kept && key.endsWith('.html') ? new Response(${contents}, kept) : kept;
      };`;
    const page = await newVisitor();
    await open(page, 'index.html');
    await until('the page is kept', () => keeps(page, 'index.html'));
    assert.equal(await open(page, 'index.html'), 1, contents);
  }
});

test('whom the site forbids to show its pages within his own learns it from kept pages, too', async () => {
  // The pages are kept with the header that allows framing, so the first answers may still carry
  // it.
  const page = await arrive();
  framers = "'none'";
  for (const address of ['rule.html', 'sort.html'])
    await until(`${address} forbids it`, async () => {
      const answer = await page.goto(addressIn('browser', address, mall.port).whole);
      return answer?.headers()['content-security-policy'] === "frame-ancestors 'none'";
    });
});

test('an operator who wants none of this takes it away', async () => {
  await makeRelease(3, false);
  const page = await arrive();
  site = () => 3;
  await open(page, 'sort.html');
  // Adds up caches and registered workers; flat() joins both lists into one, so 0 means that
  // neither is left.
  const left = () =>
    page.evaluate(
      async () => [await caches.keys(), await navigator.serviceWorker.getRegistrations()].flat().length,
    );
  await until('nothing is left', async () => (await left()) === 0);
  assert.equal(await open(page, 'sort.html'), 3);
});
