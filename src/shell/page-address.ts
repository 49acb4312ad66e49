/** The folder that this client's pages lie in; the alliance's pages lie in one below it. */
export const packageFolder = new URL(
  /\/alliance\/[^/]*$/.test(location.pathname) ? '../' : './',
  location.href,
).href;

/** This page's own address within the package: its file and its query. */
export const pageAddress = () => location.href.slice(packageFolder.length).replace(/#.*$/, '');

/** The key of this page; empty on the bare address of the site. */
export const pageKey = pageAddress().replace(/(\.html)?(\?.*)?$/, '');

/** Loads a page into this window or web view itself. */
export function openPage(address: string, how?: 'replace'): void {
  const whole = new URL(address, packageFolder).href;
  if (how === 'replace') location.replace(whole);
  else location.assign(whole);
}
