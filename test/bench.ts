import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser } from 'playwright-core';
import { build } from '../build/build';
import { startMall } from '../mall/server';
import { addressIn, chromium, phoneBrowser } from './browser';
import { provideChromium } from './chromium';

/** The pages that most visits begin with, or lead through. */
const pages = {
  'index.html': 'Home',
  'sort.html': 'Categories',
  'sortProductListShow.html?id=229': 'A category',
  'search.html': 'Search',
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
const { pages: known } = await build({
  tenant: 'rivashop',
  edition: 1,
  local: true,
  minify: true,
  out: folder,
});
const mall = await startMall({ package: folder });
const browser = await chromium();
const rows = Object.entries(pages).filter(([address]) =>
  known.some((page) => page.isBuilt && page.address === address.split('?')[0]),
);

console.log(
  'A first visit with a processor 4 times slower, 1.6 Mbit/s and 150 ms to the mall. Median of 5.\n',
);
console.log('                     sent  first content  first product  longest task');
for (const [address, name] of rows) {
  const results: Figures[] = [];
  for (let run = 0; run < runs; run += 1) results.push(await measure(browser, address));
  const median = (figure: keyof Figures) => {
    const sorted = results.map((result) => result[figure]).sort((a, b) => a - b);
    return sorted[Math.floor(runs / 2)] ?? Number.NaN;
  };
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
await browser.close();
await mall.close();
await rm(folder, { recursive: true });

async function measure(browser: Browser, address: string): Promise<Figures> {
  const context = await browser.newContext(phoneBrowser);
  const page = await context.newPage();
  const tools = await context.newCDPSession(page);
  let bytes = 0;
  tools.on('Network.loadingFinished', ({ encodedDataLength }) => {
    bytes += encodedDataLength;
  });
  await tools.send('Network.enable');
  await tools.send('Network.emulateNetworkConditions', network);
  await tools.send('Emulation.setCPUThrottlingRate', processor);
  await page.addInitScript(watchPage);
  await page.goto(addressIn('browser', address, mall.port).whole);
  await page.waitForLoadState('networkidle');
  const figures = await page.evaluate(() => window.figures);
  await context.close();
  return { ...figures, bytes };
}

/** Runs in the page from its beginning. */
function watchPage(): void {
  const figures = { content: Number.NaN, product: Number.NaN, longestTask: 0 };
  window.figures = figures;
  new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries())
      figures.longestTask = Math.max(figures.longestTask, duration);
  }).observe({ type: 'longtask', buffered: true });
  setInterval(() => {
    const now = performance.now();
    if (Number.isNaN(figures.content) && document.querySelector('#page:not(.loading)')) figures.content = now;
    const picture = document.querySelector<HTMLImageElement>('[data-product] img, .goods-card img');
    if (Number.isNaN(figures.product) && picture?.complete && picture.naturalWidth) figures.product = now;
  }, 10);
}
