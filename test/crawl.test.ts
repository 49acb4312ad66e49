import assert from 'node:assert/strict';
import { after, before, describe, test } from 'node:test';
import { setTimeout as pause } from 'node:timers/promises';
import type { Page, Request } from 'playwright-core';
import { findLogics, listPages } from '../build/logics';
import rivashop from '../src/shell/tenants/rivashop';
import { frontFrame, openShop, type Setting, type Shop, settings, signIn } from './browser';

const pages = listPages(await findLogics());
const addressesOf = (isBuilt: boolean) =>
  pages.filter((page) => page.isBuilt === isBuilt).map(({ address }) => address);
const unbuilt = addressesOf(false);
/** With parameters, as far as another page leads there with some. */
let built = addressesOf(true);

describe('every page', { concurrency: true }, () => {
  before(async () => {
    built = await findExamples(built);
  });
  after(() => {
    if (unbuilt.length) console.log(`${unbuilt.length} of ${pages.length} pages are not built yet.`);
  });

  for (const setting of settings) {
    test(`opens without a fault: ${setting}`, async (t) => {
      const shop = await openShop();
      t.after(shop.close);
      const open = built.filter((address) => rivashop.notLoginPage.some((key) => address.includes(key)));
      const faults = await Promise.all([
        crawl(shop, setting, 'guest', open, hasItsScreen),
        crawl(shop, setting, 'member', built, hasItsScreen),
        crawl(shop, setting, 'member', setting === 'browser' ? unbuilt : [], hasItsScreen),
      ]);
      assert.deepEqual([...new Set([...faults.flat(), ...shop.mall.unanswered])], []);
    });
  }

  test('keeps every text of the mall a text', async (t) => {
    const shop = await openShop({ hostile: true });
    t.after(shop.close);
    const crawls = settings.map((setting) => crawl(shop, setting, 'member', built, isWhole));
    const faults = (await Promise.all(crawls)).flat().filter((fault) => fault.includes(outbreak));
    assert.deepEqual(faults, []);
  });
});

/** What is wrong with the page that is open, or nothing. */
type Look = (page: Page) => Promise<string | undefined>;

const outbreak = 'a text of the mall has run as code';

const isWhole: Look = async (page) => {
  const states = await Promise.all(page.frames().map((frame) => frame.evaluate(() => 'broken' in window)));
  return states.includes(true) ? outbreak : undefined;
};

const hasItsScreen: Look = async (page) => {
  const frame = await frontFrame(page);
  const waits = await frame.evaluate(() => document.getElementById('page')?.classList.contains('loading'));
  const isBuilt = !unbuilt.includes(pageOf(frame.url()));
  if (waits === isBuilt) return isBuilt ? 'shows nothing but its placeholder' : 'has no placeholder';
};

/** Opens the pages, some at the same time, and resolves with all that went wrong. */
async function crawl(shop: Shop, setting: Setting, as: 'guest' | 'member', addresses: string[], look: Look) {
  const faults: string[] = [];
  await inLanes([...addresses], async (next) => {
    let address = next();
    if (!address) return;
    const page = await shop.visit(setting, address, as);
    const settled = followRequests(page);
    const note = (fault: string) => faults.push(`${address} (${setting}, ${as}): ${fault}`);
    page.on('pageerror', (error) => note(error.stack ?? String(error)));
    page.on('console', (message) => {
      if (message.type() === 'error') note(`${message.text()} ${message.location().url}`);
    });
    for (; address; address = next()) {
      const frame = await frontFrame(page);
      await frame.goto(new URL(`/dist/${address}`, page.url()).href);
      await settled();
      const fault = await look(page);
      if (fault) note(fault);
    }
    await page.context().close();
  });
  return faults;
}

/** Taps what can be tapped on every page to learn with which parameters pages lead to each other. */
async function findExamples(addresses: string[]): Promise<string[]> {
  const examples = new Map(addresses.map((address) => [pageOf(address), address]));
  const shop = await openShop();
  const queue = [...addresses];
  await inLanes(queue, async (next) => {
    const page = await shop.visit('browser', 'rule.html', 'member');
    const settled = followRequests(page);
    await page.addInitScript(keepOnPage);
    for (let address = next(); address; address = next()) {
      // A tap may have signed the member out.
      await page.evaluate(
        (records) => {
          localStorage.clear();
          for (const { name, value } of records) localStorage.setItem(name, value);
        },
        await signIn(shop.mall),
      );
      await page.goto(`${shop.mall.url}/dist/${address}`);
      await settled();
      await page.evaluate(tapEverything);
      await settled();
      for (const lead of await page.evaluate(() => window.leads)) {
        const found = lead.split('/dist/')[1] ?? '';
        const key = pageOf(lead);
        if (examples.get(key) !== key || !found.startsWith(key) || found === key) continue;
        examples.set(key, found);
        queue.push(found);
      }
    }
  });
  await shop.close();
  return [...examples.values()];
}

declare global {
  interface Window {
    /** Where the page would have led. */
    leads: string[];
  }
}

function keepOnPage(): void {
  window.leads = [];
  window.navigation.addEventListener('navigate', (event) => {
    if (event.destination.sameDocument) return;
    window.leads.push(event.destination.url);
    event.preventDefault();
  });
}

function tapEverything(): void {
  const targets = document.querySelectorAll<HTMLElement>('a, button, li, [role=button]');
  for (const target of [...targets].slice(0, 80)) target.click();
}

/** The page by which `listPages` knows an address. */
function pageOf(address: string): string {
  return /(?:.*\/dist\/)?(pubIndex\.html\?p=\w+|[^?]+)/.exec(address)?.[1] ?? '';
}

/** Lets several take from the same queue, to which they may add. */
async function inLanes(
  queue: string[],
  run: (next: () => string | undefined) => Promise<void>,
): Promise<void> {
  const lanes = Math.min(5, queue.length);
  await Promise.all(Array.from({ length: lanes }, () => run(() => queue.shift())));
}

/** Returns a function that waits until the page has had nothing to wait for during a short while. */
function followRequests(page: Page): () => Promise<void> {
  const open = new Set<Request>();
  let lastChange = 0;
  const end = (request: Request) => {
    open.delete(request);
    lastChange = Date.now();
  };
  page.on('request', (request) => open.add(request));
  page.on('requestfinished', end);
  page.on('requestfailed', end);
  return async () => {
    const deadline = Date.now() + 5000;
    while ((open.size || Date.now() - lastChange < 150) && Date.now() < deadline) await pause(20);
    open.clear();
  };
}
