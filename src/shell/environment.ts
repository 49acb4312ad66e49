import { signal } from '@preact/signals';
import {
  debuggerMarker,
  type LoginService,
  type PaymentChannel,
  runtimeMarker,
  type ShareService,
} from '../platform/runtime';
import { parseQuery } from './addresses/query';
import { localKey } from './settings';
import { measureScreen } from './values/pictures';

/** The parameters of this page's address, not decoded. */
export const $_GET = parseQuery(location.href);

/** The merchant alliance's pages lie in a folder of their own. */
export const isAlliancePage = /\/alliance\/[^/]*$/.test(location.pathname);

const says = (pattern: RegExp) => pattern.test(navigator.userAgent);

export const isWxBrowser = () => says(/micromessenger/i);
/**
 * Whether the app, or its development tool, serves this page, and so helps it. It shows the operator's other sites, too,
 * and leaves them alone.
 */
export const isApp = () =>
  location.host.toLowerCase() === localKey.toLowerCase() ||
  (isAppAround() && location.href.includes(debuggerMarker));
/** Whether the app is around this page, be it the app's own or another site's. */
export const isAppAround = () => says(new RegExp(runtimeMarker, 'i'));
export const isIos = () => says(/\(i[^;]+;( U;)? CPU.*Mac OS X/);
export const isAndroid = () => says(/Android|Adr/);
export const IsPC = () => !says(/(?!^)(Android|iPhone|SymbianOS|Windows Phone|iPad|iPod)/);

/** How wide the column is in which a desktop browser shows the alliance, in pixels. `chrome.css` draws it. */
const column = 500;

/** How much height the cards take that come up over a page, with their close button, in rem. */
const tallest = 5;

/**
 * Makes one rem 100 pixels on a screen 375 wide. `--fit` says how far a card has to shrink to be whole in a low window.
 */
export function followWidth(): void {
  const isColumn = isAlliancePage && IsPC();
  document.documentElement.classList.toggle('ispc', isColumn);
  const most = isAlliancePage ? 1024 : 1366;
  const measure = () => {
    measureScreen();
    const width = isColumn ? column : Math.min(document.documentElement.clientWidth, most);
    const rem = (width / 7.5) * 2;
    document.documentElement.style.fontSize = `${rem}px`;
    document.documentElement.style.setProperty(
      '--fit',
      `${Math.min(window.innerHeight / (tallest * rem), 1)}`,
    );
  };
  measure();
  window.addEventListener('resize', measure);
}

/** What the phone around the page can do. Empty until the app has answered, and in a browser. */
export const isInstallWx = signal(false);
export const payment_channels = signal<PaymentChannel[]>([]);
export const auths = signal<LoginService[]>([]);
/** Whether `auths` is the app's answer. */
export const isOauthReady = signal(false);
export const shares = signal<Partial<Record<ShareService['id'], ShareService>>>({});
/** The version of the installed package of pages. */
export const wgtVer = signal('');
