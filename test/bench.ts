import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import type { Browser } from 'playwright-core';
import { build } from '../build/build';
import { startMall } from '../mall/server';
import { get_datetime } from '../src/shell/values/dates';
import { barePhone } from './bare-phone';
import { addressIn, chromium, logIn, phoneBrowser, until } from './browser';
import { provideChromium } from './chromium';
import { slowLine } from './slow-line';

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
const network = { latency: 150, rate: 1_600_000 / 8 };
const runs = 5;

interface Figures {
  /** In ms from the beginning of the navigation; NaN when it never came. */
  content: number;
  /** What the product of the page is called; 0 on other pages. */
  name: number;
  product: number;
  longestTask: number;
}

declare global {
  interface Window {
    figures: Figures;
  }
}

await provideChromium();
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
const line = await slowLine(mall.port, network);
const browser = await chromium();

console.log(
  'A first visit with a processor 4 times slower, 1.6 Mbit/s and 150 ms to the mall. Median of 5.\n',
);
console.log('                     sent  first content  first picture  longest task');
for (const [address, name] of Object.entries(pages)) {
  const results: Figures[] = [];
  for (let run = 0; run < runs; run += 1) results.push(await measure(address));
  const median = (figure: keyof Figures) => medianOf(results.map((result) => result[figure]));
  const time = (figure: keyof Figures) =>
    Number.isNaN(median(figure)) ? '–' : `${Math.round(median(figure))} ms`;
  console.log(
    name.padEnd(15) +
      `${((await weigh(browser, address)) / 1000).toFixed(1)} KB`.padStart(10) +
      time('content').padStart(15) +
      time('product').padStart(15) +
      time('longestTask').padStart(14),
  );
}

console.log('\nA member taps through the shop, from the tap to the first content:');
for (const [name, time] of await tapThrough()) console.log(`${name.padEnd(15)}${time} ms`);

const [name, content] = await tapAtOnce();
console.log(`
On a first visit, from a product in the first list to its name: ${name} ms, to its page: ${content} ms.`);

const long = await scrollFar(browser, 500);
console.log(`
On the home page, ${long.goods} goods scrolled past without a pause: longest task ${Math.round(long.longestTask)} ms.
Ten tabs turned after that: ${long.before} MB of memory before, ${long.after} MB after.`);
await browser.close();
line.close();
await mall.close();
await rm(folder, { recursive: true });

/** The way that most purchases take. Its first page has come to rest before he taps on. */
async function tapThrough(): Promise<[name: string, median: number][]> {
  const steps: [name: string, target: string, text: string, address: string][] = [
    ['Categories', '.tab-bar button', '分类', 'sort.html'],
    ['A category', '.parts button', '', 'sortProductListShow.html'],
    // On the page of a sale more than the pictures stands above the name.
    ['A product', '.goods-card:not(:has(.activity-badge)) button', '', 'goodDetails.html'],
    ['Cart', '.buy-bar button', '购物车', 'cart.html'],
  ];
  const times: number[][] = steps.map(() => []);
  const names: number[] = [];
  for (let run = 0; run < runs; run += 1) {
    const phone = await phoneThatWatches([...(await logIn(mall)), ...seenToday()]);
    await phone.open(addressIn('browser', 'index.html', line.port).whole);
    await phone.rest('index.html');
    // The browser then keeps what most visitors need next.
    await pause(5000);
    for (const [place, [, target, text, address]] of steps.entries()) {
      await phone.read(
        `[...document.querySelectorAll('${target}')].find((one) => one.textContent.includes('${text}')).click()`,
      );
      const { content, name } = await phone.restTapped(address);
      times[place]?.push(content);
      if (name) names.push(name);
    }
    await phone.close();
  }
  const contents = steps.map(([name], place): [string, number] => [name, medianOf(times[place] ?? [])]);
  return [...contents, ['Its name alone', medianOf(names)]];
}

/** From a link to a list, and on before the browser has kept anything but that. */
async function tapAtOnce(): Promise<[name: number, content: number]> {
  const names: number[] = [];
  const contents: number[] = [];
  for (let run = 0; run < runs; run += 1) {
    const phone = await phoneThatWatches(seenToday());
    await phone.open(
      addressIn('browser', 'sortProductListShow.html?id=1020&fid=102&index=0', line.port).whole,
    );
    await until('the goods', () => phone.read<boolean>('window.figures?.product > 0'));
    await phone.read("document.querySelector('.goods-card button').click()");
    const { content, name } = await phone.restTapped('goodDetails.html');
    names.push(name);
    contents.push(content);
    await phone.close();
  }
  return [medianOf(names), medianOf(contents)];
}

/** A slow phone that has these records of the shop, and notes what a page takes. */
async function phoneThatWatches(records: { name: string; value: string }[]) {
  const phone = await barePhone(processor.rate);
  await phone.open(addressIn('browser', 'assets/home.svg', line.port).whole);
  await until('the site', () => phone.read<boolean>("location.protocol === 'http:'"));
  const entries = JSON.stringify(records.map(({ name, value }) => [name, value]));
  await phone.read(`${entries}.forEach(([name, value]) => localStorage.setItem(name, value))`);
  // The compiler names functions with this helper, also those that run in the page.
  await phone.begin(`globalThis.__name = (named) => named; (${watchPage})()`);
  const watching = {
    ...phone,
    /** Waits for a page until it has what one has come for, and until nothing more comes. */
    async rest(address: string): Promise<Figures> {
      const isThere = `location.href.includes('${address}') && window.figures?.content > 0`;
      // To be asked takes the phone time as well.
      await until(address, () => pause(500).then(() => phone.read<boolean>(isThere).catch(() => false)));
      let files = -1;
      await until(`${address} is at rest`, async () => {
        const before = files;
        await pause(1000);
        files = await phone.read<number>("performance.getEntriesByType('resource').length");
        return files === before;
      });
      return JSON.parse(await phone.read<string>('JSON.stringify(window.figures)'));
    },
    /** The same from the tap that has led there, in whole ms. */
    async restTapped(address: string): Promise<Pick<Figures, 'content' | 'name'>> {
      const { content, name } = await watching.rest(address);
      const tapped = await phone.read<number>("performance.timeOrigin - sessionStorage.getItem('tapped')");
      return { content: Math.round(tapped + content), name: name && Math.round(tapped + name) };
    },
  };
  return watching;
}

/** What a first visitor sees. The search page repeats the last search. */
async function measure(address: string): Promise<Figures> {
  const phone = await phoneThatWatches([{ name: 'searchkey', value: '手机' }]);
  await phone.open(addressIn('browser', address, line.port).whole);
  const figures = await phone.rest(address);
  await phone.close();
  return figures;
}

/** The bytes that come for a first visit. */
async function weigh(browser: Browser, address: string): Promise<number> {
  const context = await browser.newContext(phoneBrowser);
  const page = await context.newPage();
  const tools = await context.newCDPSession(page);
  await tools.send('Network.enable');
  let bytes = 0;
  tools.on('Network.loadingFinished', ({ encodedDataLength }) => {
    bytes += encodedDataLength;
  });
  await page.goto(addressIn('browser', address, mall.port).whole);
  await page.waitForLoadState('networkidle');
  await context.close();
  return bytes;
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
  const figures = { content: Number.NaN, name: 0, product: Number.NaN, longestTask: 0 };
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
    if (!figures.name && document.querySelector('#page h1 .two-lines, .tapped h1')) figures.name = now;
    const picture = document.querySelector<HTMLImageElement>('.goods-card img, .module li img');
    if (Number.isNaN(figures.product) && picture?.complete && picture.naturalWidth) figures.product = now;
  }, 10);
}
