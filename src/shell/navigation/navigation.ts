import { type Runtime, withRuntime } from '../../platform/runtime';
import {
  destinationOf,
  type PageAddress,
  type Surroundings,
  viewKey,
  withSession,
  writePage,
} from '../addresses/addresses';
import { openPage, ownRow, packageFolder, pageKey } from '../addresses/page-address';
import { rowOf } from '../addresses/page-table';
import { $_GET, isApp } from '../environment';
import { set_userLogin } from '../member/bind-phone';
import { isForm } from '../member/detour';
import { isClosed } from '../member/login-gate';
import { phoneUser } from '../member/session';
import { toast } from '../screen/toast';
import { readCredentials } from '../server/requests';
import { agentDomain, allianceAdminDomain, keyUrls, localKey, packDomain, paySourceMall } from '../settings';
import { stored } from '../storage';
import { act } from './actions';
import { depart } from './shown';

/** Opens a page of the mall, or whatever else an address leads to. With `replace` it takes this page's place. */
export function goTo(address: string, how?: 'replace'): void {
  const destination = destinationOf(address, surroundings());
  if (!destination) return;
  if ('address' in destination) return openPage(destination.address, how);
  const { page } = destination;
  if (needsPhone(page)) set_userLogin();
  else if (isApp()) withRuntime((runtime) => openInApp(runtime, page, how));
  else openInBrowser(page, how);
}

/**
 * The same for the address that a tapped element carries in `data-url`. With `replace` the page takes this one's place
 * in a browser's history. With `type` the address is returned instead of opened.
 */
export function toPage(
  el?: Element | '' | null,
  replace?: 1 | '',
  _url?: string,
  type?: 1,
): string | undefined {
  const address = _url || (el || null)?.getAttribute('data-url') || '';
  if (!type) return void goTo(address, replace ? 'replace' : undefined);
  const destination = destinationOf(address, surroundings());
  if (destination) return 'page' in destination ? writePage(destination.page) : destination.address;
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
  };
}

/** An address as it is opened for a member: with his session where it leads to the operator's own sites. */
export function handOver(address: string): string {
  const session = phoneUser.value && readCredentials();
  return session ? withSession(address, session, surroundings().sisterHosts) : address;
}

/** The number of the column tab that `index?p=<n>` asks for. */
function homeTab({ key, query }: PageAddress): number | null {
  const match = key === 'index' && /(?:^|&)p=(\d+)/.exec(query);
  return match ? Number(match[1]) : null;
}

function openInBrowser(page: PageAddress, how?: 'replace'): void {
  const tab = homeTab(page);
  if (!how && tab !== null && pageKey === 'index') act('tabClick', tab);
  // A guest is only sent on to sign in, and finds this page again when he turns back.
  else openPage(writePage(page), isClosed(rowOf(page)) && !isClosed() && !isForm ? undefined : how);
}

async function openInApp(runtime: Runtime, page: PageAddress, how?: 'replace'): Promise<void> {
  const key = viewKey(page);
  const row = rowOf(page);
  const address = new URL(writePage(page), packageFolder).href;
  const isBareTab = row.tab && !page.query;
  const shown = stored.list('mainPage') ?? [];
  const tab = homeTab(page);
  if (tab === null || pageKey !== 'index') depart();

  const { own, launch } = runtime.views;
  let view = await runtime.views.find(key);
  // The home page lies in the web view that the app began with.
  const isOwn = own.key === (key === 'index' ? launch.key : key);
  if (how && isOwn) return openPage(address, how);
  // What a member has left there is nothing to a guest, and would lie behind the login page that he comes to.
  if (view && view.key !== own.key && isClosed(row)) {
    view.close();
    view = undefined;
  }
  const isKept = isBareTab && shown.includes(key) && view && fileOf(await view.address()) === writePage(page);
  if (view && !isKept && tab === null) view.load(address);
  if (!view && key === 'index' && fileOf(await launch.address()).startsWith('index.html')) {
    view = launch;
  }
  view ??= await runtime.views.create(address, key);

  runtime.setStatusBar(row.statusBar ?? '#FFFFFF', row.statusBar ? 'light' : 'dark');
  if (row.statusBar) stored.set('setStyle', 'true');

  if (tab !== null) {
    if (view.key !== own.key) view.show('fade');
    return view.run('tabClick', tab);
  }
  view.show(isBareTab ? 'fade' : 'slide');
  if (isBareTab && !isKept) stored.set('mainPage', [...new Set([...shown, key])]);
  if (isKept && row.tab && row.tab !== true) view.run(row.tab);
  if (how && !ownRow.tab) setTimeout(() => giveWay(runtime), motion);
}

/** How long a web view takes to come to the front, in ms. */
const motion = 300;

/** Takes this page away from below the one that has replaced it. */
async function giveWay({ views: { own, launch } }: Runtime): Promise<void> {
  if (await own.canGoBack()) own.goBack();
  else if (own.key !== launch.key) own.close();
}

const fileOf = (address: string) => address.slice(address.replace(/\?.*$/, '').lastIndexOf('/') + 1);
