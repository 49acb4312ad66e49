import assert from 'node:assert/strict';
import { cp, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { after, afterEach, beforeEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import { build } from '../build/build';
import { listOf } from '../build/worker';
import { type Running, startMall } from '../mall/server';
import { addressIn, arriveAt, chromium, phoneBrowser, until } from './browser';

const folder = await mkdtemp(join(tmpdir(), 'kept-'));
const options = { tenant: 'rivashop', edition: 1, local: true, minify: true };
const files = await build({ ...options, keepsFiles: true, out: join(folder, '1') });
const browser = await chromium();
/** The next release: each document and each script of it says so to the page. */
await cp(join(folder, '1'), join(folder, '2'), { recursive: true });
const mark = '(window.parts=window.parts||[]).push(2);';
const next = new Map(
  [...files].map(([path, bytes]) => {
    if (path.endsWith('.js')) return [path, Buffer.from(mark + Buffer.from(bytes))];
    if (!path.endsWith('.html')) return [path, bytes];
    return [
      path,
      Buffer.from(String(Buffer.from(bytes)).replace('<head>', `<head><script>${mark}</script>`)),
    ];
  }),
);
next.set('files.json', listOf(next, Date.now()));
await Promise.all([...next].map(([path, bytes]) => writeFile(join(folder, '2', path), bytes)));
after(async () => {
  await browser.close();
  await rm(folder, { recursive: true });
});

let mall: Running;
let site: string;
/** What the site was asked for below the package's folder. */
let asked: string[];
/** The files that it doesn't give out. */
let refuse: (file: string) => boolean;
beforeEach(async () => {
  site = join(folder, '1');
  asked = [];
  refuse = () => false;
  mall = await startMall({
    sites: { shop: () => site },
    async pages({ url = '' }, response) {
      const file = url.replace(/^\/dist\/|\?.*/g, '');
      asked.push(file);
      if (refuse(file)) response.destroy();
      return refuse(file);
    },
  });
});
afterEach(() => mall.close());

/** A shopper's first page, once the worker has what it wants to keep. */
async function arrive(): Promise<Page> {
  const context = await browser.newContext(phoneBrowser);
  await context.addInitScript(() => localStorage.setItem('advTime', new Date().toDateString()));
  const page = await context.newPage();
  await page.goto(addressIn('browser', 'index.html', mall.port).whole);
  await until('the worker has all files', () => keeps(page, 'js/page_cart.js'));
  return page;
}

const keeps = (page: Page, file: string) =>
  page.evaluate(async (file) => {
    const kept = await (await caches.open('package')).keys();
    return kept.some(({ url }) => url.includes(file));
  }, file);

async function open(page: Page, address: string): Promise<void> {
  await page.goto(addressIn('browser', address, mall.port).whole);
  await arriveAt(page, address);
}

/** The release that a page is of as a whole: its document, the shell and its own script. */
async function releaseOf(page: Page): Promise<number> {
  const parts = await page.evaluate(() => (window as { parts?: number[] }).parts?.length ?? 0);
  assert([0, 3].includes(parts), `${parts} of 3 parts are of the next release`);
  return parts ? 2 : 1;
}

/** Opens the page until it is of the next release. */
const comes = (page: Page, address: string) =>
  until('the next release', async () => {
    await open(page, address);
    return (await releaseOf(page)) === 2;
  });

test('whoever walks through the shop fetches each of its files once', async () => {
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
  const own = asked.filter((file) => !['files.json', 'worker.js', '/favicon.ico'].includes(file));
  const twice = own.filter((file, place) => own.indexOf(file) !== place);
  assert.deepEqual(twice, []);
  assert(own.includes('js/page_cart.js'));
});

test('a release shows one page later, and as a whole', async () => {
  const page = await arrive();
  site = join(folder, '2');
  await open(page, 'sort.html');
  assert.equal(await releaseOf(page), 1);
  await comes(page, 'sort.html');
  await open(page, 'index.html');
  assert.equal(await releaseOf(page), 2);
});

test('a page that nobody has opened before is whole, also when it meets the next release', async () => {
  const page = await arrive();
  await open(page, 'rule.html');
  site = join(folder, '2');
  const { whole } = addressIn('browser', 'login.html', mall.port);
  await page.goto(whole);
  await until('the next release', async () => (await releaseOf(page).catch(() => 1)) === 2);
});

test('a release that the network breaks off leaves the one before, and comes with a later page', async () => {
  const page = await arrive();
  site = join(folder, '2');
  let isBroken = true;
  refuse = (file) => isBroken && file === 'js/page_goodDetails.js';
  for (let visits = 0; visits < 3; visits += 1) {
    await open(page, 'sort.html');
    assert.equal(await releaseOf(page), 1);
  }
  isBroken = false;
  await comes(page, 'sort.html');
});

test('without room, or without the list, pages come from the site', async () => {
  const page = await arrive();
  const tools = await page.context().newCDPSession(page);
  const { origin } = addressIn('browser', '', mall.port);
  await tools.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1 });
  site = join(folder, '2');
  await comes(page, 'login.html');

  refuse = (file) => file === 'files.json';
  const newcomer = await browser.newContext(phoneBrowser);
  const other = await newcomer.newPage();
  await open(other, 'index.html');
  await until('it has asked for the list', () => asked.includes('files.json'));
  await open(other, 'sort.html');
});

test('an operator who wants none of this takes it away', async () => {
  const page = await arrive();
  site = join(folder, 'without');
  await build({ ...options, out: site });
  await open(page, 'sort.html');
  const left = () =>
    page.evaluate(
      async () => [await caches.keys(), await navigator.serviceWorker.getRegistrations()].flat().length,
    );
  await until('nothing is left', async () => (await left()) === 0);
  asked = [];
  await open(page, 'sort.html');
  assert(asked.includes('js/shell.js'));
});
