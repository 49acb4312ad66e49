/*
 * Opens the listed pages twice in a row as a member and records the requests they send. A
 * question, meaning a request with .shtml in it, must not repeat within a visit, and the first one
 * must go out before shell.js is asked for. The request listeners fill the list and the set of
 * open requests, and the loop reads the list only after half a second of quiet.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Request } from 'playwright-core';
import { addressIn, openSharedShop, until } from './browser';

const shop = await openSharedShop();

/** The pages whose head sends the first question, and what they then show. */
const pages: [address: string, shown: string][] = [
  ['index.html', '.goods-card'],
  ['sort.html', '.parts button'],
  ['sortProductListShow.html?id=1020&fid=102&index=0', '.goods-card'],
  ['goodDetails.html?id=10101', '.buy-bar'],
  ['cart.html', '.cart-groups'],
  ['personal.html', '.tab-bar'],
];

test('a page asks the mall before its scripts are there, and asks nothing twice', async () => {
  for (const [address, shown] of pages) {
    const page = await shop.newVisitor('browser', 'member');
    const asked: string[] = [];
    const open = new Set<Request>();
    let changed = Date.now();
    page.on('request', (request) => {
      // The time is cut out, or two equal questions would look different. The body belongs to the
      // entry, so one address asked with two bodies is no repetition.
      asked.push(`${request.url().replace(/time=\d+/, '')} ${request.postData() ?? ''}`);
      open.add(request);
    });
    const close = (request: Request) => {
      open.delete(request);
      changed = Date.now();
    };
    // A failed request has to leave the set too, or the wait for rest would never end.
    page.on('requestfinished', close).on('requestfailed', close);
    // Twice, since the second time a page may have kept something.
    for (const visit of [1, 2]) {
      asked.length = 0;
      await page.goto(addressIn('browser', address, shop.mall.port).whole);
      await page.waitForSelector(shown);
      // The browser itself may never say so of a page that is opened a second time.
      await until('the page is at rest', () => !open.size && Date.now() - changed > 500);
      const questions = asked.filter((url) => url.includes('.shtml'));
      // In [a, b, a] the last a stands at 2 but is first found at 0, so twice becomes [a].
      const twice = questions.filter((question, place) => questions.indexOf(question) !== place);
      assert.deepEqual(twice, [], `${address}, visit ${visit}`);
      // On its second visit sort.html is the one page expected to send no question ahead of
      // shell.js.
      const hasKept = address === 'sort.html' && visit === 2;
      const first = asked.findIndex((url) => url.includes('.shtml'));
      const isFirst = first >= 0 && first < asked.findIndex((url) => url.includes('shell.js'));
      assert.equal(isFirst, !hasKept, `${address}, visit ${visit}`);
    }
    await page.context().close();
  }
});
