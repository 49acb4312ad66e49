import { parseQuery, type Query } from './query';

/** A page of this client: the key that names it, and its query without "?". */
export interface PageAddress {
  key: string;
  query: string;
}

/** Reads "goodDetails?id=5" and "goodDetails.html?id=5" alike; null for anything that is no page of ours. */
export function readPage(address: string): PageAddress | null {
  const match = /^((?:alliance\/)?[\w-]+)(?:\.html)?(?:\?(.*))?$/.exec(address.replace(/#.*$/, ''));
  return match ? { key: match[1] ?? '', query: match[2] ?? '' } : null;
}

export const writePage = ({ key, query }: PageAddress) => `${key}.html${query && `?${query}`}`;

/** One web view is kept for each of these keys. The generic page's screens have one each, by their own parameters. */
export function viewKey({ key, query }: PageAddress): string {
  if (key !== 'pubIndex') return key;
  const { p, done, day } = parseQuery(`?${query}`);
  return [p, done, day].filter(Boolean).join('-');
}

/** Where a tap leads: to a page of ours, to an address that the window itself loads, or nowhere. */
export type Destination = { page: PageAddress } | { address: string } | null;

/** What an address is judged by. */
export interface Surroundings {
  /** The folder that this client's pages lie in, and the public one. Both end in '/'. */
  folders: string[];
  /** Hosts whose other files the window itself loads. */
  ownHosts: string[];
  /** The operator's other sites, which take a member's session over. */
  sisterHosts: string[];
  /** The alliance's back office, which opens without ceremony. */
  officeHost: string;
  /** The parameters of the page that the tap was on. */
  query: Query;
}

/**
 * Turns any address that a server or a page gives into a destination. Sites are told apart by their host alone:
 * nothing else in a foreign address can make it ours, or earn it a member's session.
 */
export function destinationOf(written: string, around: Surroundings): Destination {
  // Operators paste them with blanks around.
  const address = written?.trim();
  if (!address || address.startsWith('#')) return null;
  const url = parseUrl(address, around.folders[0]);
  const page = readPage(address) ?? (url && ownPage(url, around));
  if (page) return { page: carryOn(page, around.query) };
  if (!url) return null;
  if (url.host === around.officeHost) return { address: url.href };
  if (around.ownHosts.includes(url.host)) return { address: url.href };
  // It signs the member in with what the link carries, and leads on.
  if (around.sisterHosts.includes(url.host) && handOverPage.test(url.pathname)) return { address: url.href };
  const query = `extraPageUrl=${encodeURIComponent(url.href)}`;
  return { page: carryOn({ key: 'thirdParty', query }, around.query) };
}

/** Links that the server writes with the whole address of the shop's site are pages of ours too; without a page, home. */
function ownPage(url: URL, { folders }: Surroundings): PageAddress | null {
  const place = placeOf(url);
  const folder = folders.map((folder) => placeOf(new URL(folder))).find((own) => `${place}/`.startsWith(own));
  if (!folder) return null;
  const file = place.slice(folder.length).replace(/(^|\/)$/, '$1index.html');
  return file.endsWith('.html') ? readPage(file + url.search) : null;
}

const placeOf = ({ host, pathname }: URL) => host + pathname;

function parseUrl(address: string, base: string | undefined): URL | null {
  try {
    // iPhones of 2020 refuse a base that is not there.
    const url = base ? new URL(address, base) : new URL(address);
    return /^https?:$/.test(url.protocol) ? url : null;
  } catch {
    return null;
  }
}

const handOverPage = /\/transfer\.html$/;

/**
 * Adds the member's session to an address of the operator's sites, which sign him in and open on their own home page.
 * Other sites, and connections that others can listen to, get the address as it is. Some know him by his number only.
 */
export function withSession(
  address: string,
  { account, token, id }: { account: string; token: string; id: number },
  sisterHosts: string[],
): string {
  const url = parseUrl(address, undefined);
  if (!url || !sisterHosts.includes(url.host)) return address;
  if (url.protocol !== 'https:' && !/(^|\.)localhost$/.test(url.hostname)) return address;
  const folder = url.pathname.replace(/[^/]*\.html$/, '').replace(/\/?$/, '/');
  const query = `userAccount=${encodeURIComponent(account)}&token=${encodeURIComponent(token)}&userid=${id}`;
  return `${url.origin}${folder}transfer.html?${query}`;
}

/** The parameters that go along from page to page: who referred the visitor, and where the code comes from. */
export function carryOn(page: PageAddress, { user_referee, com, f }: Query): PageAddress {
  const present = parseQuery(`?${page.query}`);
  const added: string[] = [];
  if (page.key === 'pubIndex') {
    if (com && present.com === undefined) added.push('com=1');
    if (f && present.f === undefined) added.push('f=1');
  }
  if (user_referee && user_referee !== 'undefined') added.push(`user_referee=${user_referee}`);
  return { key: page.key, query: [page.query, ...added].filter(Boolean).join('&') };
}
