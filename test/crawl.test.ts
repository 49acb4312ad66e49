import assert from 'node:assert/strict';
import { availableParallelism } from 'node:os';
import { before, describe, test } from 'node:test';
import { setTimeout as pause } from 'node:timers/promises';
import type { Page, Request } from 'playwright-core';
import { findLogics, listPages } from '../build/logics';
import rivashop from '../src/tenants/rivashop';
import { findBarriers } from './accessible';
import {
  addressIn,
  frontFrame,
  openShop,
  type Setting,
  type Shop,
  settings,
  signIn,
  type Visitor,
} from './browser';

/** Stands for the mall's port in an address. */
const anyPort = 'PORT';
/** The pages that take a session over have no screen and lead on at once. */
const pages = listPages(await findLogics()).filter(({ address }) => !address.endsWith('transfer.html'));
const unbuilt = pages.filter(({ isBuilt }) => !isBuilt).map(({ address }) => address);
/** By page, its address: with parameters, as soon as another page has been found to lead there with some. */
const built = new Map(pages.filter(({ isBuilt }) => isBuilt).map(({ address }) => [address, address]));

describe('every page that is built', () => {
  before(findParameters);

  test('opens without a fault for guests and members, in a browser, in the app and in WeChat', async (t) => {
    const shop = await openShop();
    t.after(shop.close);
    const addresses = [...built.values()];
    const open = addresses.filter((address) => rivashop.notLoginPage.some((key) => address.includes(key)));
    const faults = await crawl(shop, hasItsScreen, [
      ...settings.flatMap((setting) => stops(setting, 'guest', open)),
      ...settings.flatMap((setting) => stops(setting, 'member', addresses)),
      ...stops('browser', 'member', unbuilt),
    ]);
    if (unbuilt.length) console.log(`${unbuilt.length} of ${pages.length} pages are not built yet.`);
    assert.deepEqual([...faults, ...shop.mall.unanswered], []);
  });

  test('shows whatever the mall says as text, and runs none of it', async (t) => {
    const shop = await openShop({ hostile: true });
    t.after(shop.close);
    const faults = await crawl(shop, isWhole, stops('app', 'member', [...built.values()]));
    assert.deepEqual(
      faults.filter((fault) => fault.includes(outbreak)),
      [],
    );
  });
});

/** What is wrong with the page that is open, or nothing. */
type Look = (page: Page, address: string) => Promise<string | undefined>;

const hasItsScreen: Look = async (page) => {
  const frame = await frontFrame(page);
  const shown = await frame.evaluate(() => {
    if (document.querySelector('#page.loading')) return 'its placeholder';
    return document.querySelector('.coming-soon') ? 'that it is to come' : 'its screen';
  });
  const isBuilt = !unbuilt.includes(pageOf(frame.url()));
  if (shown !== (isBuilt ? 'its screen' : 'that it is to come')) return `shows ${shown}`;
  // In the app and in WeChat it is the same one.
  if (isBuilt && frame === page.mainFrame()) return (await findBarriers(frame)).join('\n');
};

const outbreak = 'a text of the mall has run as code';

const isWhole: Look = async (page) => {
  const states = await Promise.all(page.frames().map((frame) => frame.evaluate(() => 'broken' in window)));
  return states.includes(true) ? outbreak : undefined;
};

/** Taps whatever can be tapped, to learn with which parameters the pages lead to each other. */
async function findParameters(): Promise<void> {
  const shop = await openShop();
  const leads = new Map<string, string[]>();
  const tap: Look = async (page, address) => {
    const found = await page.evaluate(tapEverything);
    // Some name a file of this mall, which is at another port the next time.
    leads.set(
      address,
      found.map((lead) => lead.replaceAll(String(shop.mall.port), anyPort)),
    );
    // One of the taps may have signed the member out.
    const records = await signIn(shop.mall);
    await page.evaluate((records) => {
      for (const { name, value } of records) localStorage.setItem(name, value);
    }, records);
    return undefined;
  };
  // With its parameters, a page may lead further.
  for (let next = [...built.values()]; next.length; ) {
    await crawl(shop, tap, stops('browser', 'member', next));
    // Whichever page came first: every run finds the same.
    const found = new Map<string, string>();
    for (const lead of next.flatMap((address) => leads.get(address) ?? [])) {
      const page = pageOf(lead);
      if (lead !== page && built.get(page) === page && !found.has(page)) found.set(page, lead);
    }
    for (const [page, lead] of found) built.set(page, lead);
    next = [...found.values()];
  }
  await shop.close();
}

/** Runs in the page. Resolves with the addresses that it would have gone to. */
function tapEverything(): Promise<string[]> {
  const leads: string[] = [];
  window.navigation.addEventListener('navigate', (event) => {
    if (event.destination.sameDocument) return;
    leads.push(event.destination.url.replace(/.*\/dist\//, ''));
    event.preventDefault();
  });
  const targets = document.querySelectorAll<HTMLElement>('a, button, li, [role=button]');
  for (const target of [...targets].slice(0, 80)) target.click();
  return new Promise((done) => setTimeout(() => done(leads), 300));
}

/** The page by which `listPages` knows an address. */
function pageOf(address: string): string {
  return /(?:.*\/dist\/)?(pubIndex\.html\?p=\w+|[^?]+)/.exec(address)?.[1] ?? '';
}

/** A page for a visitor to open. */
interface Stop {
  setting: Setting;
  as: Visitor;
  address: string;
}

const stops = (setting: Setting, as: Visitor, addresses: string[]): Stop[] =>
  addresses.map((address) => ({ setting, as, address }));

/** Opens the pages, some at the same time, and resolves with all that went wrong. */
async function crawl(shop: Shop, look: Look, queue: Stop[]): Promise<string[]> {
  const faults = new Set<string>();
  const lanes = Array.from({ length: availableParallelism() }, async () => {
    // A visitor goes on from page to page: a browser or phone for each would cost more than the page.
    let visit:
      | { kind: string; see: (address: string) => Promise<void>; end: () => Promise<void> }
      | undefined;
    for (let stop = queue.shift(); stop; stop = queue.shift()) {
      const kind = `${stop.setting}, ${stop.as}`;
      if (visit?.kind !== kind) {
        await visit?.end();
        visit = { kind, ...(await enter(stop)) };
      }
      await visit.see(stop.address);
    }
    await visit?.end();
  });
  await Promise.all(lanes);
  return [...faults];

  async function enter({ setting, as }: Stop) {
    const page = await shop.newVisitor(setting, as);
    const rest = followRequests(page);
    let note = (_fault: string) => {};
    page.on('pageerror', (error) => note(error.stack ?? String(error)));
    page.on('console', (message) => {
      if (message.type() === 'error') note(`${message.text()} ${message.location().url}`);
    });
    let isOpen = false;
    const see = async (address: string) => {
      note = (fault) => faults.add(`${address} (${setting}, ${as}): ${fault}`);
      const path = address.replaceAll(anyPort, String(shop.mall.port));
      const { whole } = addressIn(setting, path, shop.mall.port);
      if (isOpen) await (await frontFrame(page)).goto(new URL(`/dist/${path}`, whole).href);
      else await page.goto(whole);
      isOpen = true;
      await rest();
      const fault = await look(page, address);
      if (fault) note(fault);
    };
    return { see, end: () => page.context().close() };
  }
}

/** Returns a function that waits until the page in front has its screen and comes to rest. */
function followRequests(page: Page): () => Promise<void> {
  const open = new Set<Request>();
  let lastChange = 0;
  const end = (request: Request) => {
    open.delete(request);
    lastChange = Date.now();
  };
  // The phone itself waits for text messages all the time.
  page.on('request', (request) => request.url().includes('//texts.') || open.add(request));
  page.on('requestfinished', end);
  page.on('requestfailed', end);
  return async () => {
    const frame = await frontFrame(page);
    // On a busy machine it may come late. Whoever looks at the page tells when it hasn't come at all.
    await frame
      .waitForSelector('#page:not(.loading), #page.failed', { state: 'attached' })
      .catch(() => undefined);
    // Some pages never come to rest, since they play something or ask for news.
    const deadline = Date.now() + 5000;
    while ((open.size || Date.now() - lastChange < 150) && Date.now() < deadline) await pause(20);
    open.clear();
  };
}
