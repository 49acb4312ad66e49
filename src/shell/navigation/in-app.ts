import type { Runtime, WebView } from '../../platform/runtime';
import { type PageAddress, readPage, viewKey, writePage } from '../addresses/addresses';
import { openPage, ownRow, packageFolder, pageKey } from '../addresses/page-address';
import { rowOf, tabs } from '../addresses/page-table';
import { parseQuery } from '../addresses/query';
import { $_GET } from '../environment';
import { isClosed } from '../member/login-gate';
import { colourStatusBar } from '../screen/status-bar';
import { stored } from '../storage';
import { depart, isLeaving } from './shown';

/** How long a web view takes to come to the front, in ms. */
const motion = 300;
/** How many pages lie on one another in web views of their own. A phone does not bear any number of them. */
const most = 8;

/**
 * Opens a page on top of this one, so that back leads here again. A page of the tab bar is a beginning: its web view is
 * kept, and nothing lies before it. Who comes to one by a link from another page finds it on top, like any other; only
 * home is always the beginning.
 */
export async function openInApp(runtime: Runtime, page: PageAddress, how?: 'replace'): Promise<void> {
  // A second tap would open the page twice.
  if (isLeaving.value) return;
  depart();
  const { tab, statusBar } = rowOf(page);
  colourStatusBar(runtime, statusBar);
  if (statusBar) stored.set('setStyle', 'true');

  const isFromTab = isBeginning(runtime);
  const isToTab = tab && !page.query && (how || isFromTab);
  if (isToTab || page.key === 'index') await showTab(runtime, page);
  else if (how && !isFromTab) await takeOwnPlace(runtime, page);
  else await openOnTop(runtime, page);
}

/**
 * Whether this page is one of the tab bar's, in the web view that is kept for it. Home has the one of the app's start.
 * What the merchant alliance opens lies on the alliance.
 */
export const isBeginning = ({ views: { own, launch } }: Runtime) =>
  Boolean(ownRow.tab) && $_GET.alliance === undefined && [pageKey, launch.key].includes(own.key);

async function showTab(runtime: Runtime, page: PageAddress): Promise<void> {
  const { views } = runtime;
  const isHome = page.key === 'index';
  const key = isHome ? views.launch.key : page.key;
  if (views.own.key === key) return openPage(writePage(page), 'replace');

  // What lies on other pages is over now, and so is a login page that a guest has got in place of a tab's own.
  const isOver = ({ key }: WebView) =>
    isOnTop(runtime, key) || (key === views.own.key && key !== views.launch.key && !isBeginning(runtime));
  const over = (await views.all()).filter(isOver);
  const row = rowOf(page);
  let view = await views.find(key);
  // What a member has left there is nothing to a guest, and would lie behind the login page that he comes to.
  if (view && isClosed(row)) {
    view.close();
    view = undefined;
  }
  const shown = stored.list('mainPage') ?? [];
  const file = view && fileOf(await view.address());
  const isKept = isHome ? file?.startsWith('index.html') : file === `${key}.html` && shown.includes(key);
  if (!isKept) view = await views.create(addressOf(page), key);
  stored.set('mainPage', [...new Set([...shown, page.key])]);

  view?.show('fade');
  const column = homeColumn(page);
  if (column !== null) view?.run('tabClick', column);
  else if (isKept && typeof row.tab === 'string') view?.run(row.tab);
  setTimeout(() => {
    for (const view of over) view.close();
  }, motion);
}

/** The number of the column that `index?p=<n>` asks the home page for. */
export function homeColumn({ key, query }: PageAddress): number | null {
  const match = key === 'index' && /(?:^|&)p=(\d+)/.exec(query);
  return match ? Number(match[1]) : null;
}

/**
 * Who chose a card on a list, and comes to the list again once he has bought it, would find it a second time on his way
 * back. So the one below goes.
 */
async function takeOwnPlace(runtime: Runtime, page: PageAddress): Promise<void> {
  const { own } = runtime.views;
  const views = await runtime.views.all();
  const below = views[views.findIndex(({ key }) => key === own.key) - 1];
  if (below && isOnTop(runtime, below.key)) {
    const shown = readPage(fileOf(await below.address()));
    const isSame = shown && listOf(shown) === listOf(page);
    // A web view that has a past of its own leads to more than this one page.
    const isAlone = !(await own.canGoBack()) && !(await below.canGoBack());
    if (isSame && isAlone) below.close();
  }
  openPage(writePage(page), 'replace');
}

/** One page may show several lists, each by a `type` of its own. */
const listOf = (page: PageAddress) => `${viewKey(page)} ${parseQuery(`?${page.query}`).type}`;

async function openOnTop(runtime: Runtime, page: PageAddress): Promise<void> {
  const keys = (await runtime.views.all()).map(({ key }) => key);
  if (keys.filter((key) => isOnTop(runtime, key)).length >= most) return openPage(writePage(page));
  const kind = viewKey(page);
  let key = kind;
  for (let number = 2; keys.includes(key) || !isOnTop(runtime, key); number += 1) key = `${kind}-${number}`;
  const view = await runtime.views.create(addressOf(page), key);
  view.show('slide');
}

/** Whether a web view of this key shows a page that lies on another. */
const isOnTop = ({ views }: Runtime, key: string) =>
  key !== views.launch.key && !tabs.some(([tab]) => tab === key);

const addressOf = (page: PageAddress) => new URL(writePage(page), packageFolder).href;

const fileOf = (address: string) => address.slice(address.replace(/\?.*$/, '').lastIndexOf('/') + 1);
