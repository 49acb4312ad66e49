import { signal } from '@preact/signals';
import {
  type LoginService,
  type PaymentChannel,
  runtimeMarker,
  type ShareService,
} from '../platform/runtime';
import { parseQuery } from './addresses/query';
import { measureScreen } from './values/pictures';

/** The parameters of this page's address, not decoded. */
export const $_GET = parseQuery(location.href);

const says = (pattern: RegExp) => pattern.test(navigator.userAgent);

export const isWxBrowser = () => says(/micromessenger/i);
export const isApp = () => says(new RegExp(runtimeMarker, 'i'));
export const isIos = () => says(/\(i[^;]+;( U;)? CPU.*Mac OS X/);
export const isAndroid = () => says(/Android|Adr/);
export const IsPC = () => !says(/(?!^)(Android|iPhone|SymbianOS|Windows Phone|iPad|iPod)/);

/** Makes one rem 100 pixels on a screen 375 wide. */
export function followWidth(): void {
  const measure = () => {
    measureScreen();
    const width = Math.min(document.documentElement.clientWidth, 1366);
    document.documentElement.style.fontSize = `${(width / 7.5) * 2}px`;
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
