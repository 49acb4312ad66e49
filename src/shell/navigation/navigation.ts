import { withRuntime } from '../../platform/runtime';
import {
  type Destination,
  destinationOf,
  type PageAddress,
  type Surroundings,
  withSession,
  writePage,
} from '../addresses/addresses';
import { openPage, packageFolder, pageKey } from '../addresses/page-address';
import { isPage, rowOf } from '../addresses/page-table';
import { $_GET, isApp } from '../environment';
import { set_userLogin } from '../member/bind-phone';
import { isForm } from '../member/detour';
import { isClosed } from '../member/login-gate';
import { phoneUser } from '../member/session';
import { toast } from '../screen/toast';
import { readCredentials } from '../server/requests';
import {
  agentDomain,
  allianceAdminDomain,
  keyUrls,
  localKey,
  ownSite,
  packDomain,
  paySourceMall,
} from '../settings';
import { act } from './actions';
import { homeColumn, openInApp } from './in-app';

/** Opens a page of the mall, or whatever else an address leads to. With `replace` it takes this page's place. */
export function goTo(address: string, how?: 'replace'): void {
  const destination = whereTo(address);
  if (!destination) return;
  if ('address' in destination) return openPage(destination.address, how);
  const { page } = destination;
  const column = homeColumn(page);
  // A guest is only sent on to sign in, and finds this page again when he turns back.
  const way = isClosed(rowOf(page)) && !isClosed() && !isForm ? undefined : how;
  if (needsPhone(page)) set_userLogin();
  else if (!way && column !== null && pageKey === 'index') act('tabClick', column);
  else if (isApp()) withRuntime((runtime) => openInApp(runtime, page, way));
  else openPage(writePage(page), way);
}

/**
 * The app has no document for a page that is newer than its package, or that the operator has added to his site. The
 * generic page says so, and leads back.
 */
function whereTo(address: string): Destination {
  const destination = destinationOf(address, surroundings());
  if (!isApp() || !destination || !('page' in destination) || isPage(destination.page.key))
    return destination;
  const { key, query } = destination.page;
  return { page: { key: 'pubIndex', query: `p=${key}${query && `&${query}`}` } };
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
  const destination = whereTo(address);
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
  const folders = [packageFolder, packDomain, ownSite];
  const own = [...folders, keyUrls[paySourceMall] ?? ownSite].map(hostOf);
  const sites = [...Object.values(keyUrls), agentDomain || ownSite].map(hostOf);
  return {
    folders,
    // What only the site has, the app shows with a way back, like other sites.
    ownHosts: isApp() ? [location.host] : [...own, localKey.toLowerCase()],
    sisterHosts: sites.filter((host) => !own.includes(host)),
    officeHost: hostOf(allianceAdminDomain),
    query: $_GET,
  };
}

/** An address as it is opened for a member: with his session where it leads to the operator's own sites. */
export function handOver(address: string): string {
  const id = phoneUser.value?.user_id;
  const session = id && readCredentials();
  return session ? withSession(address, { ...session, id }, surroundings().sisterHosts) : address;
}
