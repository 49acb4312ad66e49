/** Where requests go, and what they may carry there. */
export interface Destinations {
  paySourceMall: number;
  /** The mall's own servers, by address. Only they learn who the member is. */
  ownServers: (string | undefined)[];
  /** The hosts of the object store and of the map service. */
  vendorHosts: string[];
  /** The mall learns who asks only where it answers to members, under `phone/`. */
  isAnonymous?: boolean;
}

export type Fields = Record<string, string | number | boolean | null | undefined>;

export function encoded(fields: Fields): URLSearchParams {
  const given = Object.entries(fields).filter(([, value]) => value !== undefined && value !== null);
  return new URLSearchParams(given.map(([name, value]) => [name, String(value)]));
}

export interface Credentials {
  token: string;
  account: string;
}

/** Adds the edition to a request's address, and the session to its headers, as far as the address may have them. */
export function stamp(address: string, destinations: Destinations, credentials: Credentials | null) {
  const url = new URL(address);
  const headers: Record<string, string> = {};
  if (destinations.vendorHosts.some((host) => url.host === host || url.host.endsWith(`.${host}`))) {
    return { address, headers };
  }
  const isOwn = destinations.ownServers.some((server) => server && new URL(server).host === url.host);
  const isForAll = destinations.isAnonymous && !url.pathname.includes('/phone/');
  if (isOwn && credentials && !isForAll && !url.pathname.includes('text2audio')) {
    headers.useraccount = credentials.account;
    headers.token = credentials.token;
  }
  if (url.searchParams.has('pay_source_mall')) return { address, headers };
  const joint = address.includes('?') ? '&' : '?';
  return { address: `${address}${joint}pay_source_mall=${destinations.paySourceMall}`, headers };
}
