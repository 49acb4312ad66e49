import assert from 'node:assert/strict';
import { mkdtemp, readdir, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test } from 'node:test';
import type * as ShellModule from '../src/shell';
import { arriveAt, frontFrame, openShop } from '../test/browser';
import { build, explain } from './build';
import { sign, signingKey } from './signing';

declare const Shell: typeof ShellModule;

test('inside the app, code from the content origin runs only when the mall has signed it', async (t) => {
  const shop = await openShop();
  t.after(shop.close);
  const key = await signingKey();
  const withOlderList = (bytes: Buffer, signed: boolean) => {
    const [signature, list = ''] = String(bytes).split('\n');
    const older = list.replace(/"built":\d+/, '"built":1');
    return Buffer.from(`${signed ? sign(older, key) : signature}\n${older}`);
  };
  const cases: [name: string, file: string, tamper: (bytes: Buffer) => Buffer, isTaken: boolean][] = [
    ['as it was built', '', (bytes) => bytes, true],
    ['another shell', 'js/shell.js', (bytes) => Buffer.concat([bytes, Buffer.from(';spoilt = 1')]), false],
    ['a list that is not signed', 'digests.txt', (bytes) => withOlderList(bytes, false), false],
    ['an older list', 'digests.txt', (bytes) => withOlderList(bytes, true), false],
  ];
  for (const [name, tampered, tamper, isTaken] of cases) {
    shop.mall.tamper = (file, bytes) => (file === tampered ? tamper(bytes) : bytes);
    const page = await shop.visit('app', 'index.html');
    const front = page.frameLocator('iframe.front');
    await front.getByRole('button', { name: '首页' }).waitFor();
    const fromContent = await front.locator('script[src^="blob:"]').count();
    const isSpoilt = await front.locator('body').evaluate(() => 'spoilt' in window);
    assert.deepEqual({ isTaken: fromContent > 0, isSpoilt }, { isTaken, isSpoilt: false }, name);
    await page.context().close();
  }
});

test('code from the content origin brings its libraries from there, and an origin that is silent is left alone', async (t) => {
  const shop = await openShop();
  t.after(shop.close);
  const page = await shop.visit('app', 'cart.html', 'member');
  const cart = await arriveAt(page, 'cart.html');
  const library = await cart.evaluate(async () => {
    const { regions } = await Shell.library<{ regions: Record<string, object> }>('regions');
    const scripts = [...document.scripts].map(({ src }) => src.replace(/:.*/, ''));
    return { provinces: Object.keys(regions[86] ?? {}).length, from: scripts[scripts.length - 1] };
  });
  assert.deepEqual(library, { provinces: 34, from: 'blob' });

  const silent = await shop.visit('app', 'rule.html');
  let asked = 0;
  await silent.context().route('**/digests.txt*', (route) => {
    asked += 1;
    return route.abort();
  });
  for (const address of ['sort.html', 'index.html']) {
    const front = await frontFrame(silent);
    await front.goto(new URL(`/dist/${address}`, silent.url()).href);
    await arriveAt(silent, address);
  }
  assert.equal(asked, 1);
});

test('a build that cannot be made says why and leaves the folder as it was', async (t) => {
  const out = await mkdtemp(join(tmpdir(), 'mall-build-'));
  t.after(() => rm(out, { recursive: true }));
  await writeFile(join(out, 'letters.txt'), 'mine');
  const cases: [tenant: string, edition: number, answer: RegExp][] = [
    ['pellin', 1, /moltashop, quenta, rivashop/],
    ['quenta', 2, /1, 11/],
    ['rivashop', 1, /Choose another folder/],
  ];
  for (const [tenant, edition, answer] of cases) {
    const failure = await build({ tenant, edition, local: false, minify: true, out }).catch(explain);
    assert.match(String(failure), answer);
  }
  assert.deepEqual(await readdir(out), ['letters.txt']);
});

test('a page that cannot fetch one of its scripts offers to try again', async (t) => {
  const shop = await openShop();
  t.after(shop.close);
  const page = await shop.visit('browser', 'fans.html');
  const cases = [
    ['index.html', 'shell', '请输入关键字'],
    ['index.html', 'page_index', '请输入关键字'],
    ['rule.html', 'page_rule', '隐私政策'],
  ];
  for (const [address, script, text = ''] of cases) {
    await page.route(`**/js/${script}.js?*`, (route) => route.abort(), { times: 1 });
    await page.goto(`${shop.mall.url}/dist/${address}`);
    await page.getByRole('button', { name: '重新加载' }).click();
    await page.getByText(text).first().waitFor();
  }
});
