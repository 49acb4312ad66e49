import assert from 'node:assert/strict';
import { after, afterEach } from 'node:test';
import { setTimeout as pause } from 'node:timers/promises';
import {
  type Browser,
  type BrowserContext,
  type Frame,
  type Locator,
  type Page,
  chromium as playwright,
} from 'playwright-core';
import { agentAccounts } from '../mall/data/agents';
import { draws } from '../mall/data/prizes';
import type { Member } from '../mall/mall';
import { type Running, startMall } from '../mall/server';
import { visit } from '../mall/visit';
import { servePhone } from '../phone/serve';
import type * as ShellModule from '../src/shell';
import { phoneUserOf } from '../src/shell/member/phone-user';
import type { UserRecord } from '../src/shell/server/records';
import { get_datetime } from '../src/shell/values/dates';
import { findChromium } from './chromium';
import { testPackage } from './package';

declare global {
  interface Window {
    Shell?: typeof ShellModule;
  }
}

/** Starts a browser of its own for the caller, who closes it. */
export function chromium(...switches: string[]): Promise<Browser> {
  return playwright.launch({
    executablePath: findChromium(),
    // A test that takes too long is ended by this signal, and its browser ends with it.
    handleSIGTERM: false,
    args: [
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-gpu',
      '--disable-quic',
      '--disable-sync',
      '--no-first-run',
      ...switches,
    ],
  });
}

/** Where a visitor opens the shop's pages: a phone's browser, the mall's app, or the WeChat browser. */
export const settings = ['browser', 'app', 'wechat'] as const;
/**
 * `agents` is the agents' own site, in a phone's browser. `safari` doesn't tell pages of the phone's back button. `drawn`
 * is the browser of the phone that is drawn on the screen, as a developer sees it first.
 */
export type Setting = (typeof settings)[number] | 'agents' | 'safari' | 'drawn';
/** A guest, the member with balances, an address and unread messages, or one of the agents. */
export type Visitor = 'guest' | 'member' | keyof typeof agentAccounts;

const password = 'lumvia2027';
const member = { account: '13857126021', password };

export interface Shop {
  mall: Running;
  browser: Browser;
  /** A new visitor, with a browser or phone of his own, who has opened nothing yet. */
  newVisitor(setting: Setting, as?: Visitor, browser?: Browser): Promise<Page>;
  /** Opens a page, such as `goodDetails.html?id=5`, for a new visitor. */
  visit(setting: Setting, address: string, as?: Visitor): Promise<Page>;
  /** One of the mall's members: without a number the one as whom visitors come. */
  member(id?: number): Member;
  /** What the mall was asked under this path, the earliest first. */
  asked(path: string): Running['asked'][number][];
  close(): Promise<void>;
}

/**
 * How slow the mall's network is, in ms. `SLOW=800 npm test test/home.test.ts` finds the steps of a journey that don't
 * wait for what comes before them, which else fail one day on a busy machine.
 */
const delay = Number(process.env.SLOW ?? 0);

/** How many times slower than this machine the visitors' phones are: `BUSY=6 npm test test/home.test.ts`. */
const busy = Number(process.env.BUSY ?? 1);

/** How long a visitor waits for what has to come, in ms. A very busy machine needs a good part of it. */
const patience = Number(process.env.TEST_PATIENCE ?? 60_000);

/** The built client with a mall of its own and a browser, for one test. The app shows the edition that is asked for. */
export async function openShop({ hostile = false, edition = 1, tenant = 'rivashop' } = {}): Promise<Shop> {
  const folder = await testPackage(edition, tenant);
  const sites = { shop: () => testPackage(1, tenant), agent: () => testPackage(11, tenant) };
  const [mall, browser] = await Promise.all([
    startMall({ package: folder, sites, pages: servePhone({ package: folder }), hostile, delay }),
    chromium(),
  ]);
  const newVisitor: Shop['newVisitor'] = async (setting, as = 'guest', ownBrowser = browser) => {
    const { origin } = addressIn(setting, '', mall.port);
    const records = [...popUpsSeen(), ...(as === 'guest' ? [] : await logIn(mall, accountOf(as)))];
    const context = await ownBrowser.newContext({
      ...(setting in drawnPhones ? { viewport: { width: 1000, height: 900 } } : phoneBrowser),
      // To compress every answer would take the mall longer than all the rest.
      extraHTTPHeaders: { 'Accept-Encoding': 'identity' },
    });
    context.setDefaultTimeout(patience);
    await makeVisitor(context);
    await context.addInitScript(rememberVisitor, { origin, records });
    if (setting === 'safari') await context.addInitScript('delete globalThis.CloseWatcher');
    if (busy > 1) context.on('page', slowDown);
    return context.newPage();
  };
  return {
    mall,
    browser,
    newVisitor,
    async visit(setting, address, as) {
      const page = await newVisitor(setting, as);
      await page.goto(addressIn(setting, address, mall.port).whole);
      return page;
    },
    member(id = 1) {
      const found = mall.mall.members.get(id);
      assert(found);
      return found;
    },
    asked: (path) => mall.asked.filter((question) => question.path === path),
    async close() {
      await browser.close();
      await mall.close();
    },
  };
}

/** Lets a browser's pages be tapped and read as the other functions here expect it. */
export async function makeVisitor(context: BrowserContext): Promise<void> {
  // The tests' own compiler names functions with this helper, also those that run in the page.
  await context.addInitScript('globalThis.__name = (named) => named');
  await context.addInitScript(tapAsPeopleDo);
  await noteMessages(context);
}

const accountOf = (visitor: Exclude<Visitor, 'guest'>) =>
  visitor === 'member' ? member : { account: agentAccounts[visitor], password };

async function slowDown(page: Page): Promise<void> {
  const tools = await page.context().newCDPSession(page);
  await tools.send('Emulation.setCPUThrottlingRate', { rate: busy });
}

/** A shop for all journeys of a test file. Its visitors leave after each of them. */
export async function openSharedShop(options?: Parameters<typeof openShop>[0]): Promise<Shop> {
  const shop = await openShop(options);
  // Else the prize draw comes up over whatever a journey does after a payment.
  draws(shop.mall.mall).activities = [];
  after(shop.close);
  afterEach(() => Promise.all(shop.browser.contexts().map((context) => context.close())));
  return shop;
}

/**
 * Runs before each page of a visitor, and on his first one writes what the site keeps of him. The browser's own way to
 * begin with such records opens a page for them, which costs as much as a journey's first page.
 */
function rememberVisitor(known: { origin: string; records: { name: string; value: string }[] }): void {
  if (location.origin !== known.origin || document.cookie.includes('visited')) return;
  // biome-ignore lint/suspicious/noDocumentCookie: The one thing that no page of the mall changes.
  document.cookie = 'visited=1; path=/';
  for (const { name, value } of known.records) localStorage.setItem(name, value);
}

/**
 * Runs in each page, which ignores the second half of a double tap where the first one has opened something. Whether a tap
 * is one must not depend on this machine: the second of a `dblclick` counts as quick, and each other tap as slow.
 */
function tapAsPeopleDo(): void {
  // Some journeys stop the page's clock later, and begin a new one.
  const { get } = Object.getOwnPropertyDescriptor(Event.prototype, 'timeStamp') ?? {};
  let last = 0;
  const date = (tap: MouseEvent) => {
    const time: number = get?.call(tap);
    Object.defineProperty(tap, 'timeStamp', { value: tap.detail === 2 ? last : time + 400 });
    last = time;
  };
  window.addEventListener('click', date, true);
}

/** The home page's daily pop-ups would lie over what a test wants to tap. The journeys about them empty these records. */
function popUpsSeen() {
  const today = get_datetime(0, '.').date1;
  return ['advTime', 'signInTime'].map((name) => ({ name, value: today }));
}

/** Asks until there is an answer, and gives it. */
export async function until<T>(what: string, ask: () => Promise<T> | T): Promise<NonNullable<T>> {
  const end = Date.now() + patience;
  for (;;) {
    const answer = await ask();
    if (answer) return answer;
    assert(Date.now() < end, what);
    await pause(20);
  }
}

const showsPhone = (page: Page) => /^(app|wechat|browser)\./.test(new URL(page.url()).hostname);

/** What the visitor has before him: the page itself, or the one in front on the phone that the page draws. */
export async function frontFrame(page: Page): Promise<Frame> {
  if (!showsPhone(page)) return page.mainFrame();
  const frame = await page.$('iframe.front');
  return (await frame?.contentFrame()) ?? page.mainFrame();
}

/** The page in front, also while another is on its way. */
const inFront = (page: Page): Promise<Frame> => frontFrame(page).catch(() => page.mainFrame());

/** Taps a button of whatever has come up: the phone's payment sheet, or the page that a browser was led to. */
export async function answer(page: Page, label: string): Promise<void> {
  const isThere = async (place: Page | Frame) =>
    (await place.getByRole('button', { name: label, exact: true }).count()) > 0;
  const place = await until(`somebody asks for "${label}"`, async () => {
    for (const place of [page, await inFront(page)])
      if (await isThere(place).catch(() => false)) return place;
  });
  await place.getByRole('button', { name: label, exact: true }).click();
}

/** Waits for a text on the page in front, whichever that will be. */
export async function sees(page: Page, text: string): Promise<void> {
  const isThere = async () => (await inFront(page)).isVisible(`text=${text}`).catch(() => false);
  await until(`"${text}" on the page in front`, isThere);
}

/** Waits until the page in front has this address and has begun, and gives it. */
export async function arriveAt(page: Page, address: string): Promise<Frame> {
  const end = Date.now() + patience;
  let seen = '';
  while (Date.now() < end) {
    const frame = await frontFrame(page).catch(() => undefined);
    seen = frame?.url() ?? '';
    if (frame && seen.endsWith(`/dist/${address}`) && (await frame.evaluate(hasBegun).catch(() => false)))
      return frame;
    await page.waitForTimeout(20);
  }
  throw new Error(`at ${seen} instead of ${address}`);
}

/** Goes back with the button of the phone, or of the browser, once what is there has been seen. */
export async function pressBack(page: Page): Promise<void> {
  await pause(100);
  if (showsPhone(page)) await page.evaluate(() => window.phone.pressBack());
  else await page.goBack();
}

/** A finger that goes from one point to another, as the browser itself sees it. */
export async function drag(page: Page, from: [number, number], to: [number, number]): Promise<void> {
  const tools = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x = 0, y = 0) =>
    tools.send('Input.dispatchTouchEvent', { type, touchPoints: type === 'touchEnd' ? [] : [{ x, y }] });
  await touch('touchStart', ...from);
  for (let step = 1; step <= 12; step += 1) {
    const at = (axis: 0 | 1) => from[axis] + ((to[axis] - from[axis]) * step) / 12;
    await touch('touchMove', at(0), at(1));
    await page.waitForTimeout(16);
  }
  await touch('touchEnd');
}

/** Closes what lies over the page by a tap beside it. */
export async function tapBeside(backdrop: Locator): Promise<void> {
  await backdrop.click({ position: { x: 5, y: 5 } });
  await backdrop.waitFor({ state: 'detached' });
}

/** Scrolls to the last row of a list, in one step: the list may draw others while it moves. */
export async function toLast(rows: Locator): Promise<void> {
  await rows.first().waitFor({ state: 'attached' });
  await rows.evaluateAll((all) => all[all.length - 1]?.scrollIntoView({ block: 'center' }));
}

/** Fills in the login page and sends it. */
export async function submitLogin(login: Page | Frame, own: Partial<typeof member> = {}): Promise<void> {
  const { account, password } = { ...member, ...own };
  await login.fill('[aria-label="手机号"]', account);
  await login.fill('[aria-label="登录密码"]', password);
  await login.click('text=确认');
}

/** What the pages in a frame have told their visitor, as far as no test has read it. */
const messages = new WeakMap<Frame, string[]>();

/** Lets every page note its messages: each is there for a second only, which a busy machine may sleep through. */
async function noteMessages(context: BrowserContext): Promise<void> {
  await context.exposeBinding('noteMessage', ({ frame }, message: string) => {
    messages.set(frame, [...(messages.get(frame) ?? []), message]);
  });
  await context.addInitScript(() => {
    const { noteMessage } = globalThis as unknown as { noteMessage: (message: string) => void };
    const follow = new MutationObserver((changes) => {
      for (const { addedNodes } of changes)
        for (const node of addedNodes)
          if (node instanceof Element && node.matches('.toast')) noteMessage(node.textContent ?? '');
    });
    follow.observe(document, { childList: true, subtree: true });
  });
}

/**
 * Waits for a message to have come and gone, since it takes every tap until then, and resolves with all of it. Each is
 * read once, and what came before it counts as read.
 */
export async function told(page: Page | Frame, text: string): Promise<string> {
  const frame = 'mainFrame' in page ? page.mainFrame() : page;
  const message = await until(`the message "${text}"`, () => {
    const unread = messages.get(frame) ?? [];
    const place = unread.findIndex((message) => message.includes(text));
    messages.set(frame, unread.slice(place + 1));
    return unread[place];
  });
  await frame.waitForSelector('.toast', { state: 'detached' }).catch((reason) => {
    // The message may have led away from a page that has closed since.
    if (!frame.isDetached()) throw reason;
  });
  return message;
}

/** Waits until a page rests and has noted how far everything there is scrolled, to which it leads whoever comes back. */
export async function restsAtItsPlace(page: Page | Frame): Promise<void> {
  await page.waitForFunction(() => {
    const tops = [...document.querySelectorAll('.pull-down')].map(({ scrollTop }) => Math.round(scrollTop));
    const noted = Object.values(history.state ?? {}).map((place) => (place as { top?: number } | null)?.top);
    return tops.every((top) => !top || noted.includes(top));
  });
}

/** For what leads away from a page, `frame.evaluate(…).catch(unlessLeft)`: it may be gone before it can answer. */
export function unlessLeft(reason: Error): void {
  if (!/context was destroyed/.test(reason.message)) throw reason;
}

/**
 * Runs in the page. One that is about to make room for another, even of the same address, is none to arrive at; neither is
 * one that has not noticed yet that somebody is back.
 */
function hasBegun(): boolean {
  const isStaying = !window.top?.phone?.front()?.isLoading && !window.Shell?.isLeaving.value;
  return isStaying && document.readyState === 'complete' && !document.querySelector('#page.loading');
}

export const phoneBrowser = {
  viewport: { width: 375, height: 812 },
  isMobile: true,
  hasTouch: true,
  userAgent:
    'Mozilla/5.0 (Linux; Android 13) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/114.0.0.0 Mobile Safari/537.36',
};

const sites = { browser: 'shop', safari: 'shop', agents: 'agent' };
/** Where a phone is drawn around the shop's pages. */
const drawnPhones = { app: 'app', wechat: 'wechat', drawn: 'browser' };

export function addressIn(setting: Setting, address: string, port: number) {
  const origin = `http://${{ ...sites, ...drawnPhones }[setting]}.localhost:${port}`;
  const path = setting in sites ? `/dist/${address}` : `/?page=${encodeURIComponent(address)}`;
  return { origin, whole: origin + path };
}

/** What the client keeps of a member who has signed in. */
export async function logIn(mall: Running, { account, password } = member) {
  const fields = { user_account: account, user_password: password };
  const { status, errMsg, data } = await visit(mall)<UserRecord>('user_login', fields);
  if (status !== '0') throw new Error(`${account} cannot sign in: ${errMsg}`);
  const records = {
    phoneCredentials: { token: data.token, account: data.user_account },
    phoneUser: phoneUserOf(data),
  };
  return Object.entries(records).map(([name, record]) => ({ name, value: JSON.stringify(record) }));
}
