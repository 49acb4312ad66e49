import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, CDPSession, Page } from 'playwright-core';
import { build } from '../build/build';
import { startMall } from '../mall/server';
import { get_datetime } from '../src/shell/values/dates';
import { addressIn, chromium, logIn, phoneBrowser } from './browser';
import { provideChromium } from './chromium';

/** The pages that most visits begin with, or lead through. */
const pages = {
  'index.html': 'Home',
  'sort.html': 'Categories',
  'sortProductListShow.html?id=1020&fid=102&index=0': 'A category',
  'search.html': 'Search results',
  'goodDetails.html?id=10101': 'A product',
  'store.html?id=1': 'A shop',
  'cart.html': 'Cart',
  'personal.html': 'Member centre',
  'login.html': 'Login',
};

/** A usual phone, on a mobile network that is neither the best nor the worst. */
const processor = { rate: 4 };
const network = {
  offline: false,
  latency: 150,
  downloadThroughput: 1_600_000 / 8,
  uploadThroughput: 750_000 / 8,
};
const runs = 5;

interface Figures {
  bytes: number;
  /** In ms from the beginning of the navigation; NaN when it never came. */
  content: number;
  product: number;
  longestTask: number;
}

declare global {
  interface Window {
    figures: Omit<Figures, 'bytes'>;
  }
}

provideChromium();
const folder = await mkdtemp(join(tmpdir(), 'mall-bench-'));
await build({
  tenant: 'rivashop',
  edition: 1,
  local: true,
  keepsFiles: true,
  minify: true,
  out: folder,
});
const mall = await startMall({ package: folder });
const browser = await chromium();

console.log(
  'A first visit with a processor 4 times slower, 1.6 Mbit/s and 150 ms to the mall. Median of 5.\n',
);
console.log('                     sent  first content  first picture  longest task');
for (const [address, name] of Object.entries(pages)) {
  const results: Figures[] = [];
  for (let run = 0; run < runs; run += 1) results.push(await measure(browser, address));
  const median = (figure: keyof Figures) => medianOf(results.map((result) => result[figure]));
  const time = (figure: keyof Figures) =>
    Number.isNaN(median(figure)) ? '–' : `${Math.round(median(figure))} ms`;
  console.log(
    name.padEnd(15) +
      `${(median('bytes') / 1000).toFixed(1)} KB`.padStart(10) +
      time('content').padStart(15) +
      time('product').padStart(15) +
      time('longestTask').padStart(14),
  );
}

console.log('\nA member taps through the shop, from the tap to the first content:');
for (const [name, time] of await tapThrough(browser)) console.log(`${name.padEnd(15)}${time} ms`);

const long = await scrollFar(browser, 500);
console.log(`
On the home page, ${long.goods} goods scrolled past without a pause: longest task ${Math.round(long.longestTask)} ms.
Ten tabs turned after that: ${long.before} MB of memory before, ${long.after} MB after.`);
await browser.close();
await mall.close();
await rm(folder, { recursive: true });

/** The way that most purchases take. Its first page has come to rest before he taps on. */
async function tapThrough(browser: Browser): Promise<[name: string, median: number][]> {
  const steps: [name: string, target: string, address: string][] = [
    ['Categories', '.tab-bar >> text=分类', 'sort.html'],
    ['A category', '.parts img', 'sortProductListShow.html'],
    ['A product', '.goods-card', 'goodDetails.html'],
    ['Cart', '.buy-bar >> text=购物车', 'cart.html'],
  ];
  const times: number[][] = steps.map(() => []);
  for (let run = 0; run < runs; run += 1) {
    const { origin, whole } = addressIn('browser', 'index.html', mall.port);
    const localStorage = [...(await logIn(mall)), ...seenToday()];
    const storageState = { cookies: [], origins: [{ origin, localStorage }] };
    const context = await browser.newContext({ ...phoneBrowser, storageState });
    const page = await context.newPage();
    await slowDown(page);
    await page.addInitScript(watchPage);
    await page.goto(whole);
    await page.waitForLoadState('networkidle');
    await page.waitForTimeout(4000);
    for (const [place, [, target, address]] of steps.entries()) {
      await page.locator(target).first().click();
      await page.waitForURL(new RegExp(address));
      await page.waitForFunction(() => window.figures?.content > 0);
      const time = await page.evaluate(
        () => performance.timeOrigin + window.figures.content - Number(sessionStorage.getItem('tapped')),
      );
      times[place]?.push(Math.round(time));
      await page.waitForLoadState('networkidle');
    }
    await context.close();
  }
  return steps.map(([name], place) => [name, medianOf(times[place] ?? [])]);
}

async function slowDown(page: Page): Promise<CDPSession> {
  const tools = await page.context().newCDPSession(page);
  await tools.send('Network.enable');
  await tools.send('Network.emulateNetworkConditions', network);
  await tools.send('Emulation.setCPUThrottlingRate', processor);
  return tools;
}

async function measure(browser: Browser, address: string): Promise<Figures> {
  const context = await browser.newContext(phoneBrowser);
  const page = await context.newPage();
  const tools = await slowDown(page);
  let bytes = 0;
  tools.on('Network.loadingFinished', ({ encodedDataLength }) => {
    bytes += encodedDataLength;
  });
  await page.addInitScript(watchPage);
  // The search page repeats the last search.
  await page.addInitScript(() => localStorage.setItem('searchkey', '手机'));
  await page.goto(addressIn('browser', address, mall.port).whole);
  await page.waitForLoadState('networkidle');
  const figures = await page.evaluate(() => window.figures);
  await context.close();
  return { ...figures, bytes };
}

function medianOf(figures: number[]): number {
  return figures.sort((a, b) => a - b)[Math.floor(figures.length / 2)] ?? Number.NaN;
}

/** What greets a shopper once a day would lie over the page. */
function seenToday() {
  const today = get_datetime(0, '.').date1;
  return ['advTime', 'signInTime', 'loadbox_date'].map((name) => ({ name, value: today }));
}

/** Scrolls through a feed without an end, then turns tabs, on a phone that has been here today. */
async function scrollFar(browser: Browser, count: number) {
  const hot = [...mall.mall.products.values()].filter(
    (one) => one.is_hot && !one.is_address && !one.is_autarky,
  );
  for (let place = 0; place < count; place += 1) {
    const product = hot[place % hot.length];
    if (product) mall.mall.products.set(900_000 + place, { ...product, id: 900_000 + place });
  }
  const { origin, whole } = addressIn('browser', 'index.html?p=2', mall.port);
  const storageState = { cookies: [], origins: [{ origin, localStorage: seenToday() }] };
  const context = await browser.newContext({ ...phoneBrowser, storageState });
  const page = await context.newPage();
  const tools = await context.newCDPSession(page);
  // The compiler names functions with this helper, also those that run in the page.
  await page.addInitScript('globalThis.__name = (named) => named');
  await page.goto(whole);
  await page.waitForSelector('.goods-card');
  await tools.send('Emulation.setCPUThrottlingRate', processor);
  const scrolled = await page.evaluate(async (count) => {
    let longestTask = 0;
    const start = performance.now();
    new PerformanceObserver((list) => {
      // Tasks from before are told late.
      for (const { startTime, duration } of list.getEntries())
        if (startTime > start) longestTask = Math.max(longestTask, duration);
    }).observe({ type: 'longtask' });
    const box = document.querySelector('[aria-hidden=false] > .pull-down');
    const shown = () => document.querySelectorAll('.goods-card').length;
    for (let step = 0; step < 8000 && shown() < count; step += 1) {
      box?.scrollBy(0, 60);
      await new Promise(requestAnimationFrame);
    }
    return { goods: shown(), longestTask };
  }, count);
  const memory = async () => {
    await tools.send('HeapProfiler.collectGarbage');
    return Math.round((await tools.send('Runtime.getHeapUsage')).usedSize / 1e5) / 10;
  };
  const before = await memory();
  for (let turn = 0; turn < 10; turn += 1) {
    await page.click(`.home-tabs button:nth-child(${3 + (turn % 5)})`);
    await page.waitForTimeout(600);
  }
  const after = await memory();
  await context.close();
  return { ...scrolled, before, after };
}

/** Runs in the page from its beginning. */
function watchPage(): void {
  const figures = { content: Number.NaN, product: Number.NaN, longestTask: 0 };
  window.figures = figures;
  document.addEventListener('click', () => sessionStorage.setItem('tapped', String(Date.now())), true);
  new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries())
      figures.longestTask = Math.max(figures.longestTask, duration);
  }).observe({ type: 'longtask', buffered: true });
  setInterval(() => {
    const now = performance.now();
    // What one has come for, not its outlines: a module, a price, goods, a department, a form.
    const content = '.module, .headline, .goods-card button, .parts img, .cart-line, .nothing h2, form';
    if (Number.isNaN(figures.content) && document.querySelector(`#page :is(${content})`))
      figures.content = now;
    const picture = document.querySelector<HTMLImageElement>('.goods-card img, .module li img');
    if (Number.isNaN(figures.product) && picture?.complete && picture.naturalWidth) figures.product = now;
  }, 10);
}
