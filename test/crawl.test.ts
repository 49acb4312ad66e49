import assert from 'node:assert/strict';
import { availableParallelism } from 'node:os';
import { before, describe, test } from 'node:test';
import { setTimeout as pause } from 'node:timers/promises';
import type { Browser, Page, Request } from 'playwright-core';
import { findLogics, listPages } from '../build/logics';
import { shellRows } from '../src/pages';
import rivashop from '../src/tenants/rivashop';
import { findBarriers } from './accessible';
import {
  addressIn,
  chromium,
  frontFrame,
  logIn,
  openShop,
  type Setting,
  type Shop,
  settings,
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
    const rows = shellRows(rivashop);
    const open = [...built].flatMap(([page, address]) =>
      rows[page.replace(/\.html$|^pubIndex.html\?p=/, '')]?.notLoginPage ? address : [],
    );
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
    return document.querySelector('.nothing h2')?.textContent === '即将上线'
      ? 'that it is to come'
      : 'its screen';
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
    const records = await logIn(shop.mall);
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

/** A visitor with a browser or phone of his own, who goes on from page to page: a new one costs more than a page. */
interface Visit {
  kind: string;
  /** Tells what it is about to do. */
  see(address: string): AsyncIterable<string>;
  end(): Promise<void>;
}

const kindOf = ({ setting, as }: Stop) => `${setting}, ${as}`;

/** How long a page may take, in ms, with all that is done on it. Even on a busy machine it takes a tenth of this. */
const patience = 90_000;

/** Opens the pages, some at the same time, and resolves with all that went wrong. */
async function crawl(shop: Shop, look: Look, queue: Stop[]): Promise<string[]> {
  const faults = new Set<string>();
  const lanes = Array.from({ length: Math.max(availableParallelism(), 4) }, async () => {
    const spares: Browser[] = [];
    let lane = openLane(shop.browser);
    for (let stop = queue.shift(); stop; stop = queue.shift()) {
      // Now and then a browser loses an answer. A page that hangs does so in the next one too.
      for (const isLastTry of [false, true]) {
        if (await isInTime(lane.see(stop))) break;
        const fault = `${stop.address} (${kindOf(stop)}): hangs while ${lane.doing}`;
        if (isLastTry) faults.add(fault);
        else console.log(fault);
        spares.push(await chromium());
        lane = openLane(spares.at(-1) as Browser);
      }
    }
    await isInTime(lane.end());
    await Promise.all(spares.map((browser) => browser.close()));
  });
  await Promise.all(lanes);
  return [...faults];

  function openLane(browser: Browser) {
    let visit: Visit | undefined;
    const lane = {
      doing: '',
      async see(stop: Stop) {
        if (visit?.kind !== kindOf(stop)) {
          lane.doing = 'the last visit ends';
          await visit?.end();
          lane.doing = 'a visit begins';
          visit = await enter(stop, browser);
        }
        for await (lane.doing of visit.see(stop.address));
      },
      end: async () => visit?.end(),
    };
    return lane;
  }

  async function enter(stop: Stop, browser: Browser): Promise<Visit> {
    const kind = kindOf(stop);
    const page = await shop.newVisitor(stop.setting, stop.as, browser);
    const comeToRest = followRequests(page);
    let note = (_fault: string) => {};
    page.on('pageerror', (error) => note(error.stack ?? String(error)));
    page.on('console', (message) => {
      const { url } = message.location();
      // The app gives up what the content origin sends late, and takes its own copy.
      if (message.type() === 'error' && !url.includes('//content.')) note(`${message.text()} ${url}`);
    });
    let isOpen = false;
    async function* see(address: string) {
      note = (fault) => faults.add(`${address} (${kind}): ${fault}`);
      const path = address.replaceAll(anyPort, String(shop.mall.port));
      yield 'it opens';
      const { whole } = addressIn(stop.setting, path, shop.mall.port);
      if (isOpen) await (await frontFrame(page)).goto(new URL(`/dist/${path}`, whole).href);
      else await page.goto(whole);
      isOpen = true;
      yield 'it comes to rest';
      await comeToRest();
      yield 'it is looked at';
      const fault = await look(page, address);
      if (fault) note(fault);
    }
    return { kind, see, end: () => page.context().close() };
  }
}

/** Returns a function that waits until the page in front has its screen and has had nothing to do for a while. */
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
  const isQuiet = () => !open.size && Date.now() - lastChange >= 150;

  return async () => {
    const frame = await frontFrame(page);
    // On a busy machine it may come late. Whoever looks at the page tells when it hasn't come at all.
    await until(30_000, () =>
      frame.evaluate(() => !document.querySelector('#page.loading:not(.failed)')).catch(() => false),
    );
    // Some pages never come to rest, since they play something or ask for news.
    await until(5000, async () => {
      if (!isQuiet()) return false;
      // What has arrived may still have to be drawn, and may lead to the next question.
      // A page out of sight may never be idle.
      const isIdle = () => new Promise((idle) => requestIdleCallback(idle, { timeout: 1000 }));
      await frame.evaluate(isIdle).catch(() => undefined);
      return isQuiet();
    });
    open.clear();
  };
}

/** Whether the work is done before the patience ends. What it does afterwards no longer counts. */
async function isInTime(work: Promise<void>): Promise<boolean> {
  const end = new AbortController();
  const tooLate = pause(patience, false, { signal: end.signal }).catch(() => false);
  work.catch(() => undefined);
  const inTime = await Promise.race([work.then(() => true), tooLate]);
  end.abort();
  return inTime;
}

/** Asks until the answer is yes, but no longer than so many ms. */
async function until(patience: number, ask: () => Promise<boolean>): Promise<void> {
  const end = Date.now() + patience;
  while (!(await ask()) && Date.now() < end) await pause(20);
}
