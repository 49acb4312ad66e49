/**
 * A script or a style of a page. Its address names the contents that it has to have, as in `js/shell.js?d=<digest>`, and
 * the browser refuses all others: while a release goes online, a name may lead to the one before or to the next.
 */
export interface Part {
  address: string;
  isStyle: boolean;
}

/** SHA-256 in base64url. */
export const digestIn = (address: string): string | undefined =>
  /[?&]d=([\w-]{43})(?![\w-])/.exec(address)?.[1];

export const integrityOf = (digest: string) => `sha256-${digest.replace(/-/g, '+').replace(/_/g, '/')}=`;

/** The same contents lie beside the part under their digest, a name that no other release writes. */
export const secondAddress = (address: string) => address.replace(/[^/]+(\.\w+)\?d=([\w-]{43}).*/, '$2$1');

/**
 * Puts a part into the page, and resolves with whether it has come. Scripts run in the order in which they are put. By
 * its second address it comes unchecked, so that whoever rewrites scripts on their way doesn't close the shop.
 */
export function insertPart({ address, isStyle }: Part): Promise<boolean> {
  return new Promise((resolve) => {
    const element = document.createElement(isStyle ? 'link' : 'script');
    const digest = digestIn(address);
    if (digest) element.integrity = integrityOf(digest);
    element.onload = () => resolve(true);
    element.onerror = () => resolve(false);
    if (element instanceof HTMLLinkElement) {
      element.rel = 'stylesheet';
      element.href = address;
    } else {
      element.async = false;
      element.src = address;
    }
    document.head.appendChild(element);
  });
}

/** Where a browser keeps what the package in this folder needs: documents by their address, parts by their digest. */
export const storeOf = (folder: string) => `package ${folder}`;
