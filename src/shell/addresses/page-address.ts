import { isAlliancePage } from '../environment';
import { fromFirstEntry } from '../navigation/entries';
import { depart } from '../navigation/shown';
import { readPage, writePage } from './addresses';
import { isPage, rowOf } from './page-table';
import { decoded } from './query';

/** The folder that this client's pages lie in; the alliance's pages lie in one below it. */
export const packageFolder = new URL(isAlliancePage ? '../' : './', location.href).href;

/** The pictures that belong to the code, which may be newer than the package. */
export const assetFolder = `${window.codeSource?.folder ?? packageFolder}assets/`;

/** This page's own address within the package: its file and its query. */
export const pageAddress = () => location.href.slice(packageFolder.length).replace(/#.*$/, '');

/** The key of this page; empty on the bare address of the site. */
export const pageKey = pageAddress().replace(/(\.html)?(\?.*)?$/, '');

/** What is special about this page. The bare address of the site shows the home page. */
export const ownRow = rowOf({ key: pageKey || 'index', query: location.search.slice(1) });

/** Loads a page into this window or web view itself. Without `replace` back leads here again. */
export function openPage(address: string, how?: 'replace'): void {
  const whole = new URL(address, packageFolder).href;
  depart();
  fromFirstEntry(() => {
    if (how === 'replace') location.replace(whole);
    else if (performance.timing.loadEventEnd) location.assign(whole);
    else followLink(whole);
  });
}

/**
 * As long as a page loads, browsers put what a script opens in its place in the history, unless it was tapped just now.
 * What a link leads to always comes behind it.
 */
function followLink(address: string): void {
  const link = document.createElement('a');
  link.href = address;
  link.dispatchEvent(new MouseEvent('click'));
}

/**
 * The page of this client that an encoded parameter such as `redirect` names; empty when it names anything else, since
 * whoever writes the link could lead the member to a copy of the mall.
 */
export function pageNamedBy(parameter = '', folder = packageFolder): string {
  try {
    const { href } = new URL(decoded(parameter), folder);
    const page = href.startsWith(packageFolder) && readPage(href.slice(packageFolder.length));
    return page && isPage(page.key) ? writePage(page) : '';
  } catch {
    return '';
  }
}
