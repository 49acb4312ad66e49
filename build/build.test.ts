/*
 * Loads built packages in a browser and calls the build directly, to check which code a page
 * accepts and what it does when a part cannot be fetched. Where a shop is opened, a `tamper`
 * function set on its mall rewrites files on their way to the page, so it has to be set before the
 * load that should meet it. `withList` alters the signed list and signs it anew, which leaves the
 * altered field as the only ground for refusal. The tests that call `build` themselves write to
 * temporary folders and remove them afterwards.
 */
import assert from 'node:assert/strict';
import { generateKeyPairSync, type KeyObject } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { mkdtemp, readdir, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test } from 'node:test';
import type { Running } from '../mall/server';
import { runtimeMarker } from '../src/platform/runtime';
import type * as ShellModule from '../src/shell';
import type { SignedList } from '../src/shell/loader/signed-list';
import { arriveAt, chromium, frontFrame, openShop, phoneBrowser, until } from '../test/browser';
import { testPackage } from '../test/package';
import { build, explain } from './build';
import { sign, signingKey } from './signing';

/**
 * Exists only in the page: callbacks given to `evaluate` run there, and see none of the test's own
 * variables.
 */
declare const Shell: typeof ShellModule;

/** Changes the list of digests, and signs it again. */
const withList =
  (key: KeyObject, change: (list: SignedList) => Partial<SignedList>) =>
  (file: string, bytes: Buffer): Buffer => {
    if (file !== 'digests.txt') return bytes;
    // The first line is the signature, the second the whole list, since `JSON.stringify` without
    // indentation writes no line breaks.
    const list = JSON.parse(String(bytes).split('\n')[1] ?? '');
    const changed = JSON.stringify({ ...list, ...change(list) });
    // The signature covers the exact text, so the string that was signed has to be the one that is
    // sent.
    return Buffer.from(`${sign(changed, key)}\n${changed}`);
  };

test('inside the app, code from the content origin runs only when the mall has signed it for this app', async (t) => {
  const shop = await openShop();
  t.after(shop.close);
  const agents = await testPackage(11);
  const key = await signingKey();
  const { privateKey: strangeKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
  // The digest in the list no longer fits these bytes. Were they run all the same, the assignment
  // would leave `spoilt` on `window`, where the loop below looks for it.
  const spoilt = (file: string, bytes: Buffer) =>
    file === 'js/shell.js' ? Buffer.concat([bytes, Buffer.from(';spoilt = 1')]) : bytes;
  // A strange signature comes with an unchanged list, so the key alone decides. `built: 1` is one
  // millisecond after the start of 1970, older than any package. The agents' files replace
  // whatever is asked for, so their scripts agree with their list and only the owner is wrong.
  const cases: [name: string, tamper: Running['tamper'], isTaken: boolean][] = [
    ['as it was built', undefined, true],
    ['another shell', spoilt, false],
    ['a list that somebody else has signed', withList(strangeKey, () => ({})), false],
    ['an older list', withList(key, () => ({ built: 1 })), false],
    ['another tenant', withList(key, () => ({ tenant: 'moltashop' })), false],
    ["the agents' package", (file) => readFileSync(join(agents, file)), false],
  ];
  for (const [name, tamper, isTaken] of cases) {
    shop.mall.tamper = tamper;
    const page = await shop.visit('app', 'index.html');
    const front = page.frameLocator('iframe.front');
    // The button has to appear in every case: a page that refuses the mall's code still has that
    // of its package.
    await front.getByRole('button', { name: '首页' }).waitFor();
    // Code taken from the content origin runs from blob addresses, the package's own does not.
    const fromContent = await front.locator('script[src^="blob:"]').count();
    const isSpoilt = await front.locator('body').evaluate(() => 'spoilt' in window);
    assert.deepEqual({ isTaken: fromContent > 0, isSpoilt }, { isTaken, isSpoilt: false }, name);
    await page.context().close();
  }
});

test('an app that has run newer code takes no older one, whoever signs in or out', async (t) => {
  const shop = await openShop();
  t.after(shop.close);
  const key = await signingKey();
  const page = await shop.visit('app', 'rule.html', 'member');
  const takes = async (newer: number) => {
    // Even `built + 1` is newer than the package itself, so a refusal can only come from what the
    // app has run before.
    shop.mall.tamper = withList(key, ({ built }) => ({ built: built + newer }));
    const front = await frontFrame(page);
    await front.goto(new URL('/dist/index.html', page.url()).href);
    const home = await arriveAt(page, 'index.html');
    return home.evaluate(() => Boolean(window.codeSource));
  };
  // The elements are awaited in order: the app runs `built + 2` first, and then finds `built + 1`
  // too old.
  assert.deepEqual([await takes(2), await takes(1)], [true, false]);
  await (await frontFrame(page)).evaluate(() => Shell.leaveSession());
  // Leaving the session doesn't lower the mark: `built + 1` is still refused, while `built + 2`,
  // equal to the mark, is taken.
  assert.deepEqual([await takes(1), await takes(2)], [false, true]);
});

test("code from the content origin brings its libraries from there, and an origin that is silent or not the mall's is left alone", async (t) => {
  const shop = await openShop();
  t.after(shop.close);
  const page = await shop.visit('app', 'cart.html', 'member');
  const cart = await arriveAt(page, 'cart.html');
  const library = await cart.evaluate(async () => {
    const { regions } = await Shell.library<{ regions: Record<string, object> }>('regions');
    // Keeps the scheme of each address. The last script is the one that the library has just
    // added.
    const scripts = [...document.scripts].map(({ src }) => src.replace(/:.*/, ''));
    return { provinces: Object.keys(regions[86] ?? {}).length, from: scripts[scripts.length - 1] };
  });
  assert.deepEqual(library, { provinces: 34, from: 'blob' });

  const key = await signingKey();
  // Properly signed, but for another edition, so the page refuses it even when the request goes
  // through.
  shop.mall.tamper = withList(key, () => ({ edition: 11 }));
  // Both are names of methods of Playwright's `Route`, called by name below.
  for (const answer of ['abort', 'continue'] as const) {
    const visitor = await shop.visit('app', 'rule.html');
    let asked = 0;
    await visitor.context().route('**/digests.txt*', (route) => {
      asked += 1;
      return route[answer]();
    });
    for (const address of ['sort.html', 'index.html']) {
      const front = await frontFrame(visitor);
      await front.goto(new URL(`/dist/${address}`, visitor.url()).href);
      await arriveAt(visitor, address);
    }
    // Two pages were opened, yet only the first asked: a failed attempt isn't repeated on the next
    // page.
    assert.equal(asked, 1, answer);
  }
});

test("an app asks for newer code only where its own package lies, and no other tenant's site", async (t) => {
  const out = await mkdtemp(join(tmpdir(), 'mall-sites-'));
  const browser = await chromium();
  t.after(() => Promise.all([browser.close(), rm(out, { recursive: true })]));
  for (const [tenant, edition, isAsked] of [
    ['rivashop', 1, true],
    ['rivashop', 5, false],
    ['rivashop', 11, false],
    ['moltashop', 1, false],
  ] as const) {
    const folder = join(out, `${tenant}-${edition}`);
    // With `local` set, every edition would get the content origin, and the rows could not differ.
    await build({ tenant, edition, local: false, minify: true, out: folder });
    const page = await browser.newPage({ userAgent: `${phoneBrowser.userAgent} ${runtimeMarker}` });
    const asked: string[] = [];
    await page.route('**/*', (route) => {
      const { host, pathname } = new URL(route.request().url());
      // Noted before the answer, so that requests which are then aborted count too.
      asked.push(host + pathname);
      return host === 'app' ? route.fulfill({ path: join(folder, pathname) }) : route.abort();
    });
    await page.goto('https://app/sort.html');
    // Without this wait, a question that is merely late would pass for one that is never asked.
    await until('the page has its own code', () => asked.includes('app/js/page_sort.js'));
    assert.equal(asked.includes('shop.rivashop.example/digests.txt'), isAsked, `${tenant} ${edition}`);
  }
});

test('a build that cannot be made says why and leaves the folder as it was', async (t) => {
  const out = await mkdtemp(join(tmpdir(), 'mall-build-'));
  t.after(() => rm(out, { recursive: true }));
  await writeFile(join(out, 'letters.txt'), 'mine');
  // The first two fail while the tenant is looked up. The third is built in full and refused only
  // when it is to be written, because the folder has files but no `digests.txt`.
  const cases: [tenant: string, edition: number, answer: RegExp][] = [
    ['pellin', 1, /moltashop, quenta, rivashop/],
    ['quenta', 2, /1, 11/],
    ['rivashop', 1, /Choose another folder/],
  ];
  for (const [tenant, edition, answer] of cases) {
    // Should a build succeed, its `Map` becomes "[object Map]", which matches none of the answers.
    const failure = await build({ tenant, edition, local: false, minify: true, out }).catch(explain);
    assert.match(String(failure), answer);
  }
  assert.deepEqual(await readdir(out), ['letters.txt']);
});

test('a page that cannot fetch one of its parts finds it under its digest, or offers to try again', async (t) => {
  const shop = await openShop();
  t.after(shop.close);
  const page = await shop.visit('browser', 'fans.html');
  const cases = [
    ['index.html', 'js/shell.js', '请输入关键字'],
    ['index.html', 'js/page_index.js', '请输入关键字'],
    ['index.html', 'css/page_index.css', '请输入关键字'],
    ['rule.html', 'js/page_rule.js', '隐私政策'],
    ['rule.html', 'css/shared.css', '隐私政策'],
  ];
  for (const [address, file = '', text = ''] of cases) {
    // Blocks only the address with a query. It is never lifted, so later cases also run without
    // the files of earlier ones.
    await page.route(`**/${file}?*`, (route) => route.abort());
    await page.goto(`${shop.mall.url}/dist/${address}`);
    await page.getByText(text).first().waitFor();
    assert.equal(await page.getByRole('button', { name: '重新加载' }).count(), 0);

    const [folder] = file.split('/');
    // A SHA-256 digest has 32 bytes, which make 43 characters in base64url without padding.
    const other = new RegExp(`/${folder}/[\\w-]{43}\\.`);
    await page.route(other, (route) => route.abort());
    await page.goto(`${shop.mall.url}/dist/${address}`).catch(() => undefined);
    const retry = page.getByRole('button', { name: '重新加载' });
    await retry.waitFor();
    // Frees only the addresses by digest; the first one stays blocked, so the retry has to succeed
    // through them.
    await page.unroute(other);
    await retry.click();
    await page.getByText(text).first().waitFor();
  }
});
