import { runtimeMarker } from '../platform/runtime';
import { measureScreen } from './pictures';
import { parseQuery } from './query';

/** The parameters of this page's address, not decoded. */
export const $_GET = parseQuery(location.href);

const says = (pattern: RegExp) => pattern.test(navigator.userAgent);

export const isWxBrowser = () => says(/micromessenger/i);
export const isApp = () => says(new RegExp(runtimeMarker, 'i'));
export const isIos = () => says(/\(i[^;]+;( U;)? CPU.*Mac OS X/);
export const isAndroid = () => says(/Android|Adr/);
export const IsPC = () => !says(/(?!^)(Android|iPhone|SymbianOS|Windows Phone|iPad|iPod)/);

/** The width that the layout has, and the pixels of one rem: 100 on a screen 375 wide. */
export let clientWidth = 0;
export let fontSize = 0;

export function followWidth(): void {
  const measure = () => {
    measureScreen();
    clientWidth = Math.min(document.documentElement.clientWidth, 1366);
    fontSize = (clientWidth / 7.5) * 2;
    document.documentElement.style.fontSize = `${fontSize}px`;
  };
  measure();
  window.addEventListener('resize', measure);
}
