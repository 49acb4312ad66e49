/*
 * Takes newer functions out of the browser and then walks a guest from the front page through
 * buying, login and payment from the balance. The removal runs ahead of the pages' own scripts, so
 * client code that relies on a missing name throws there. Uncaught errors are gathered along the
 * whole way and compared with an empty list at the very end.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { allOrders } from '../mall/data/orders';
import { arriveAt, openSharedShop, submitLogin } from './browser';

const shop = await openSharedShop();

/** Functions that Chromium 67 or Safari 13.1 lacks, by where a newer browser has them. */
const younger: Record<string, string[]> = {
  Object: ['fromEntries', 'groupBy', 'hasOwn'],
  Promise: ['allSettled', 'any', 'try', 'withResolvers'],
  'Array.prototype': [
    ...['at', 'findLast', 'findLastIndex', 'flat', 'flatMap'],
    ...['toReversed', 'toSorted', 'toSpliced', 'with'],
  ],
  'String.prototype': ['at', 'isWellFormed', 'matchAll', 'replaceAll', 'toWellFormed'],
  'Iterator.prototype': [
    'drop',
    'filter',
    'find',
    'flatMap',
    'forEach',
    'map',
    'reduce',
    'some',
    'take',
    'toArray',
  ],
  'Set.prototype': ['difference', 'intersection', 'isSubsetOf', 'isSupersetOf', 'union'],
  'Blob.prototype': ['arrayBuffer', 'stream', 'text'],
  'Element.prototype': ['checkVisibility', 'getAnimations', 'replaceChildren', 'toggleAttribute'],
  'HTMLFormElement.prototype': ['requestSubmit'],
  'Crypto.prototype': ['randomUUID'],
  'Navigator.prototype': ['userActivation'],
  AbortSignal: ['abort', 'any', 'timeout'],
  window: [
    ...['BigInt', 'CloseWatcher', 'FinalizationRegistry', 'WeakRef', 'navigation'],
    ...['queueMicrotask', 'reportError', 'requestIdleCallback', 'scheduler', 'structuredClone'],
  ],
};

/** Runs before every script of a page. */
function grewOld(younger: Record<string, string[]>): void {
  type Home = Record<string, unknown> | undefined;
  for (const [place, names] of Object.entries(younger)) {
    // The path is followed from window: 'Array.prototype' leads to window.Array and on to its
    // prototype, and 'window' leads to window.window, which is the window itself. A place that
    // this browser lacks gives undefined, and the delete below then does nothing.
    const home = place.split('.').reduce<Home>((at, name) => at?.[name] as Home, window as unknown as Home);
    for (const name of names) delete home?.[name];
  }
}

test('a guest with the oldest phone looks around, buys, signs in and pays', async () => {
  const page = await shop.newVisitor('browser');
  // Playwright sends the function as text and its argument as data, so grewOld can use nothing
  // else from this module. It must be added before the first goto, or that page would run with the
  // newer functions.
  await page.context().addInitScript(grewOld, younger);
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(error.stack ?? String(error)));

  await page.goto(`${shop.mall.url}/dist/index.html`);
  await page.click('.goods-card button >> nth=0');
  await page.waitForURL(/goodDetails/);
  await page.goto(`${shop.mall.url}/dist/goodDetails.html?id=10205`);
  await page.click('.purposes >> text=立即购买');
  await page.click('fieldset >> text=500g');
  await page.click('.purposes >> text=确定');
  await page.waitForURL(/login\.html\?redirect=/);
  await submitLogin(page);

  await page.waitForURL('**/ensurePurchase.html');
  await page.click('.way-list >> text=余额支付');
  await page.waitForSelector('.pay-bar[aria-busy=false] .price');
  await page.click('.pay-bar >> text=立即付款');
  await page.click('#modal .answers >> text=确认');
  await page.waitForSelector('.password-sheet');
  for (const digit of '202718') await page.click(`.keypad >> text="${digit}"`);
  await page.waitForURL(/paymentSuccess/);
  // The order just placed is expected at the front of the list, and 2 stands for paid.
  assert.equal(allOrders(shop.mall.mall)[0]?.order_transaction_state, 2);

  for (const address of ['cart.html', 'sort.html', 'personal.html', 'order.html']) {
    await page.goto(`${shop.mall.url}/dist/${address}`);
    await arriveAt(page, address);
  }
  // Compared last, because each page opened above can still add an error.
  assert.deepEqual(errors, []);
});
