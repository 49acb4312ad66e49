import assert from 'node:assert/strict';
import { readFile } from 'node:fs/promises';
import { availableParallelism } from 'node:os';
import { join } from 'node:path';
import { after, type TestContext, test } from 'node:test';
import { setTimeout as pause } from 'node:timers/promises';
import type { Browser, Page, Request } from 'playwright-core';
import { findLogics, listPages } from '../build/logics';
import { documentRows, shellRows } from '../src/pages';
import { logicFile } from '../src/shell/loader/loader';
import rivashop from '../src/tenants/rivashop';
import { findBarriers } from './accessible';
import { addressIn, chromium, frontFrame, openShop, type Setting, type Shop, type Visitor } from './browser';
import { findLostLayout } from './old-layout';
import { testPackage } from './package';

/** The pages that take a session over have no screen and lead on at once. */
const pages = listPages().filter((page) => !page.endsWith('transfer.html'));
/** By page, its address: with parameters, as soon as another page has been found to lead there with some. */
const addresses = new Map(pages.map((page) => [page, page]));

/** In the second one, every text of the mall tries to break out of the page. */
const [shop, hostileShop] = await Promise.all([openShop(), openShop({ hostile: true })]);
const spares: Browser[] = [];
after(async () => {
  await Promise.all([shop.close(), hostileShop.close(), ...spares.map((browser) => browser.close())]);
});

/** A page for a visitor to open. */
interface Stop {
  shop: Shop;
  setting: Setting;
  as: Visitor;
  address: string;
}

/** What is wrong with the page that is open, or nothing. */
type Look = (page: Page) => Promise<string | undefined>;

/** Each page is a test of its own. Several are open at the same time. */
const together = { concurrency: Math.max(availableParallelism(), 4) };

const open = (t: TestContext, stop: Stop, look: Look) =>
  t.test(`${stop.address} (${stop.setting}, ${stop.as})`, async () => {
    assert.deepEqual(await faultsOf(stop, look), []);
  });

/** Opens a page, taps everything there, and resolves with the addresses to which that would have led. */
async function explore(t: TestContext, stop: Stop): Promise<string[]> {
  const leads: string[] = [];
  await open(t, stop, async (page) => {
    const fault = await hasItsScreen(page);
    leads.push(...(await page.evaluate(tapEverything)));
    return fault;
  });
  return leads;
}

test('every page opens in a browser, and what can be tapped there leads to pages', together, async (t) => {
  const seen = (address: string) => explore(t, { shop, setting: 'browser', as: 'member', address });
  // From home on, for others lead to most pages with parameters. Those to which nobody leads come last.
  const opened = new Set<string>();
  for (let next = ['index.html']; next.length; ) {
    const leads = (await Promise.all(next.map(seen))).flat();
    for (const address of next) opened.add(address);
    // Whichever page came first: every run finds the same.
    for (const lead of leads)
      if (addresses.get(pageOf(lead)) === pageOf(lead)) addresses.set(pageOf(lead), lead);
    const left = [...addresses].filter(([, address]) => !opened.has(address));
    const found = left.filter(([page]) => leads.some((lead) => pageOf(lead) === page));
    next = (found.length ? found : left).map(([, address]) => address);
  }
});

test('agents find their own pages from their centre on, on their own site', together, async (t) => {
  const theirs = (await findLogics()).filter(({ file }) => /\/src\/(agents\/|orders\/agent)/.test(file));
  const isTheirs = (address: string) =>
    theirs.some(({ folder, logic }) => logicOf(pageOf(address)) === logicFile({ folder, logic }));
  /** Some pages show something else for each kind of list that they are asked for. */
  const kindOf = (address: string) => [pageOf(address), /[?&](type|next)=\w+/.exec(address)?.[0]].join();
  await Promise.all(
    (['province', 'region', 'store'] as const).map(async (as) => {
      const opened = new Set<string>();
      for (let next = ['personal.html']; next.length; ) {
        const stops = next.map((address): Stop => ({ shop, setting: 'agents', as, address }));
        const leads = (await Promise.all(stops.map((stop) => explore(t, stop)))).flat();
        const found = new Map(leads.filter(isTheirs).map((lead) => [kindOf(lead), lead]));
        next = [...found].filter(([kind]) => !opened.has(kind)).map(([, lead]) => lead);
        for (const lead of next) opened.add(kindOf(lead));
      }
    }),
  );
  assert.deepEqual(shop.mall.unanswered, []);
});

test('every page opens in the app, and for guests and in WeChat where it differs', together, async (t) => {
  const stops = await Promise.all([...addresses].map(([page, address]) => otherStops(page, address)));
  await Promise.all(stops.flat().map((stop) => open(t, stop, hasItsScreen)));
  assert.deepEqual(shop.mall.unanswered, []);
});

test('every page shows whatever the mall says as text, and runs none of it', together, async (t) => {
  const stops = [...addresses.values()].map(
    (address): Stop => ({ shop: hostileShop, setting: 'app', as: 'member', address }),
  );
  await Promise.all(stops.map((stop) => open(t, stop, isWhole)));
});

/**
 * Who else opens a page than a member in a browser. The shell behaves for all pages alike: where a page's own script
 * doesn't ask whether it is in the app, or in WeChat, one visit is as good as the other.
 */
async function otherStops(page: string, address: string): Promise<Stop[]> {
  const key = keyOf(page);
  const script = await readFile(join(await testPackage(), logicOf(page)), 'utf8');
  const isForGuests = shellRows(rivashop)[key]?.notLoginPage;
  const visits: [setting: Setting, as: Visitor, differs: boolean][] = [
    ['app', 'member', true],
    ['app', 'guest', /isApp|runtime/i.test(script)],
    ['wechat', 'member', /wx|wechat/i.test(script)],
    ['wechat', 'guest', /wx|wechat/i.test(script)],
    ['browser', 'guest', true],
  ];
  return visits
    .filter(([, as, differs]) => differs && (isForGuests || as === 'member'))
    .map(([setting, as]) => ({ shop, setting, as, address }));
}

const keyOf = (page: string) => page.replace(/\.html$|^pubIndex.html\?p=/g, '');

/** The file of a page's own script. */
const logicOf = (page: string) =>
  logicFile(documentRows()[keyOf(page)] ?? { folder: '', logic: keyOf(page) });

const hasItsScreen: Look = async (page) => {
  const frame = await frontFrame(page);
  if (await frame.$('#page.loading')) return 'shows its placeholder';
  // In the app and in WeChat it is the same one.
  if (frame === page.mainFrame())
    return [...(await findBarriers(frame)), ...(await findLostLayout(frame))].join('\n');
};

const isWhole: Look = async (page) => {
  const states = await Promise.all(page.frames().map((frame) => frame.evaluate(() => 'broken' in window)));
  return states.includes(true) ? 'a text of the mall has run as code' : undefined;
};

/**
 * Runs in the page: taps whatever can be tapped. Resolves with the addresses that it would have gone to. It sends no
 * form and leaves the visitor as he was, since he goes on to other pages.
 */
async function tapEverything(): Promise<string[]> {
  const leads: string[] = [];
  window.navigation.addEventListener('navigate', (event) => {
    if (event.destination.sameDocument) return;
    leads.push(event.destination.url.replace(/.*\/dist\//, ''));
    event.preventDefault();
  });
  const { fetch } = window;
  window.fetch = (address, how) =>
    how?.method === 'POST' ? new Promise(() => undefined) : fetch(address, how);
  const stores = [localStorage, sessionStorage].map((store) => ({ store, records: Object.entries(store) }));
  const targets = document.querySelectorAll<HTMLElement>('a, button, li, [role=button]');
  for (const target of [...targets].slice(0, 80)) target.click();
  await new Promise((done) => setTimeout(done, 300));
  for (const { store, records } of stores) {
    store.clear();
    for (const [name, value] of records) store.setItem(name, value);
  }
  return leads;
}

/** The page by which `listPages` knows an address. */
function pageOf(address: string): string {
  return /(?:.*\/dist\/)?(pubIndex\.html\?p=\w+|[^?]+)/.exec(address)?.[1] ?? '';
}

/** Somebody with a browser or phone of his own, who goes on from page to page: a new one costs more than a page. */
interface Explorer {
  /** Opens a page and resolves with what is wrong with it. */
  see(address: string, look: Look): Promise<string[]>;
}

/** Those who have seen a page and can go on, by where and as whom they are. */
const waiting = new Map<string, Explorer[]>();

/** How long a page may take, in ms, with all that is done on it. Even on a busy machine it takes a tenth of this. */
const patience = 180_000;

/** What is wrong with a page. Now and then a browser loses an answer; a page that hangs does so in the next one, too. */
async function faultsOf(stop: Stop, look: Look): Promise<string[]> {
  const faults = await inTime(visit(stop, look));
  if (faults) return faults;
  const spare = await chromium();
  spares.push(spare);
  return (await inTime(visit(stop, look, spare))) ?? ['hangs'];
}

async function visit(stop: Stop, look: Look, spare?: Browser): Promise<string[]> {
  const kind = `${stop.shop.mall.port} ${stop.setting} ${stop.as}`;
  const others = waiting.get(kind) ?? [];
  waiting.set(kind, others);
  const explorer = (!spare && others.pop()) || (await enter(stop, spare));
  const faults = await explorer.see(stop.address, look);
  others.push(explorer);
  return faults;
}

async function enter({ shop, setting, as }: Stop, spare?: Browser): Promise<Explorer> {
  const page = await shop.newVisitor(setting, as, spare);
  await page.emulateMedia({ reducedMotion: 'reduce' });
  // The phone that the page draws tells where it is; a browser is asked.
  await page.context().grantPermissions(['geolocation']);
  await page.context().setGeolocation({ longitude: 120.1551, latitude: 30.2741 });
  // Whoever waits for him has a patience of his own.
  page.setDefaultTimeout(0);
  const comeToRest = followRequests(page);
  const errors = new Set<string>();
  page.on('pageerror', (error) => errors.add(error.stack ?? String(error)));
  page.on('console', (message) => {
    const { url } = message.location();
    // The app gives up what the content origin sends late, and takes its own copy. Others' articles are shown in a frame
    // that runs no scripts, those of this test neither.
    const isExpected = url.includes('//content.') || url === 'about:srcdoc';
    if (message.type() === 'error' && !isExpected) errors.add(`${message.text()} ${url}`);
  });
  const { origin } = addressIn(setting, '', shop.mall.port);
  let isOpen = false;
  return {
    async see(address, look) {
      errors.clear();
      if (isOpen) await (await frontFrame(page)).goto(`${origin}/dist/${address}`);
      else await page.goto(addressIn(setting, address, shop.mall.port).whole);
      isOpen = true;
      await comeToRest();
      const fault = await look(page);
      // Texts that try to break out are no dates and no numbers either.
      return [...(shop === hostileShop ? [] : errors), ...(fault ? [fault] : [])];
    },
  };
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

/** What the work gives, or nothing when the patience ends before. */
async function inTime<T>(work: Promise<T>): Promise<T | undefined> {
  const end = new AbortController();
  const tooLate = pause(patience, undefined, { signal: end.signal }).catch(() => undefined);
  return Promise.race([work, tooLate]).finally(() => end.abort());
}

/** Asks until the answer is yes, but no longer than so many ms. */
async function until(patience: number, ask: () => Promise<boolean>): Promise<void> {
  const end = Date.now() + patience;
  while (!(await ask()) && Date.now() < end) await pause(20);
}
