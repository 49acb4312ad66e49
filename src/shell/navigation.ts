import { type Runtime, withRuntime } from '../platform/runtime';
import { type Actions, act } from './actions';
import { destinationOf, type PageAddress, type Surroundings, viewKey, writePage } from './addresses';
import { set_userLogin } from './bind-phone';
import { $_GET, isApp } from './environment';
import { openPage, packageFolder, pageKey } from './page-address';
import { replaceable } from './replaceable';
import { phoneUser, readCredentials } from './session';
import { agentDomain, allianceAdminDomain, keyUrls, localKey, packDomain, paySourceMall } from './settings';
import { readRecord, writeRecord } from './storage';
import { toast } from './toast';

/** The pages of the tab bar. Their web views stay alive, and are asked to refresh when they are shown again. */
const refreshActions: Record<string, keyof Actions | undefined> = {
  index: 'signIn.init',
  sort: undefined,
  cart: 'cart_init',
  message: undefined,
  videoList: undefined,
  personal: 'personal.init',
};
const isTab = (key: string) => key in refreshActions;

const white = { background: '#FFFFFF', text: 'dark' } as const;
const statusBars: Record<string, { background: string; text: 'dark' | 'light' } | undefined> = {
  act817: { background: '#af002b', text: 'light' },
  noviceBaike: { background: '#ec3e3e', text: 'light' },
};

/**
 * Opens a page: by its address, or by the one that the tapped element carries in `data-url`. With `replace` the
 * page takes this one's place in a browser's history. With `type` the address is returned instead of opened.
 */
export function toPage(
  el?: Element | '' | null,
  replace?: 1 | '',
  _url?: string,
  type?: 1,
): string | undefined {
  const destination = destinationOf(_url || (el || null)?.getAttribute('data-url') || '', surroundings());
  if (!destination) return;
  if ('address' in destination) {
    if (type) return destination.address;
    return openPage(destination.address, replace ? 'replace' : undefined) as undefined;
  }
  const { page } = destination;
  if (type) return writePage(page);
  if (needsPhone(page)) return void set_userLogin();
  if (isApp()) withRuntime((runtime) => openInApp(runtime, page));
  else openInBrowser(page, Boolean(replace));
}

/** A member whom WeChat has brought gives his phone number before he chooses where his first order goes. */
function needsPhone({ key, query }: PageAddress): boolean {
  const { unionid, is_wechat } = phoneUser.value ?? {};
  const isForOrder = key === 'shoppingAddress' && /^flag=1(&user_referee=|$)/.test(query);
  return isForOrder && Boolean(unionid) && Number(is_wechat) === 0;
}

/** Opens an advert, unless it leads to a mini-programme, which only WeChat itself can open. */
export function toAdPage(el: Element): void {
  if (el.getAttribute('data-tominipro') === '1') toast('请用小程序打开', 1000);
  else toPage(el);
}

function surroundings(): Surroundings {
  const hostOf = (address: string) => new URL(address, location.href).host;
  const sites = Object.entries(keyUrls).map(([edition, site]) => ({
    edition: Number(edition),
    host: hostOf(site),
  }));
  const isOwn = (site: { edition: number }) => site.edition === paySourceMall;
  return {
    folders: [packageFolder, packDomain],
    ownHosts: [...sites.filter(isOwn).map((site) => site.host), localKey],
    sisterHosts: [...sites.map((site) => site.host), ...(agentDomain ? [hostOf(agentDomain)] : [])],
    officeHost: hostOf(allianceAdminDomain),
    query: $_GET,
    session: localStorage.getItem('phoneUser') ? readCredentials() : null,
  };
}

/** The number of the column tab that `index?p=<n>` asks for. */
function homeTab({ key, query }: PageAddress): number | null {
  const match = key === 'index' && /(?:^|&)p=(\d+)/.exec(query);
  return match ? Number(match[1]) : null;
}

function openInBrowser(page: PageAddress, replace: boolean): void {
  const tab = homeTab(page);
  if (!replace && tab !== null && pageKey === 'index') act('tabClick', tab);
  else openPage(writePage(page), replace ? 'replace' : undefined);
}

async function openInApp(runtime: Runtime, page: PageAddress): Promise<void> {
  const key = viewKey(page);
  const address = new URL(writePage(page), packageFolder).href;
  const isBareTab = isTab(key) && !page.query;
  const shown = readRecord<string[]>('mainPage') ?? [];
  const tab = homeTab(page);

  let view = await runtime.views.find(key);
  const isKept = isBareTab && shown.includes(key) && view && fileOf(await view.address()) === writePage(page);
  if (view && !isKept && tab === null) view.load(address);
  if (!view && key === 'index' && fileOf(await runtime.views.launch.address()).startsWith('index.html')) {
    view = runtime.views.launch;
  }
  view ??= await runtime.views.create(address, key);

  const look = statusBars[key] ?? white;
  runtime.setStatusBar(look.background, look.text);
  if (look !== white) localStorage.setItem('setStyle', 'true');

  if (tab !== null) {
    if (view.key !== runtime.views.own.key) view.show('fade');
    return view.run('tabClick', tab);
  }
  view.show(isBareTab ? 'fade' : 'slide');
  if (isBareTab && !isKept) writeRecord('mainPage', [...new Set([...shown, key])]);
  const refresh = refreshActions[key];
  if (isKept && refresh) view.run(refresh);
}

const fileOf = (address: string) => address.slice(address.replace(/\?.*$/, '').lastIndexOf('/') + 1);

/** Leaves the page, back to where the member came from. */
export const back = () => replaceable.back();

replaceable.back = () => {
  if (pageKey === 'sortProductListShow') localStorage.removeItem('sortList_index');
  if (isApp()) return withRuntime(leaveInApp);
  const fallback = pageKey === 'mallInforDetail' ? 'mallInformation.html' : 'index.html';
  if ($_GET.refer !== undefined) openPage('index.html');
  else if (!document.referrer) openPage(fallback);
  else history.back();
};

async function leaveInApp(runtime: Runtime): Promise<void> {
  const { own } = runtime.views;
  runtime.setStatusBar(white.background, white.text);
  if (await own.canGoBack()) own.goBack();
  else if (location.search) own.close();
  else own.hide();
}

/** The transparent web views that lie over a live picture; their pages close what is below them too. */
const overlays = ['c_player', 'c_pusher'];

/** A press on the phone's back button, on any page that is not a tab. */
export async function viewCanBack(runtime: Runtime): Promise<void> {
  const { own, launch } = runtime.views;
  runtime.setStatusBar(white.background, white.text);
  if (await own.canGoBack()) own.goBack();
  else if (own.key === launch.key) quitApp(runtime);
  else if (overlays.includes(own.key)) back();
  else own.close();
}

/** When the back button was first pressed, as long as a second press still leaves the app. */
let first: number | null = null;

export function quitApp(runtime: Runtime): void {
  if (first !== null) return runtime.quit();
  first = Date.now();
  toast('再按一次退出应用', 1500);
  setTimeout(() => {
    first = null;
  }, 2000);
}

export function takeBackButton(runtime: Runtime): void {
  const leavesApp = isTab(pageKey) && pageKey !== 'index';
  runtime.onBackButton(() => (leavesApp ? quitApp(runtime) : viewCanBack(runtime)));
}
