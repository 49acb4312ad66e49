import { computed, signal } from '@preact/signals';
import { type Position, type RuntimeFailure, runtimeMarker } from '../src/platform/runtime';

export type PageWindow = Window & typeof globalThis;
export type System = 'android' | 'ios';
export type Size = '375×812' | '360×640';

/** The frame's address may choose the `page`, the `system`, the `size` and, with `late`, a bridge that comes late. */
const asked = new URLSearchParams(location.search);

/** The phone that is played, as the menu and the tests set it. */
export const system = signal<System>(asked.get('system') === 'ios' ? 'ios' : 'android');
export const size = signal<Size>(asked.get('size') === '360x640' ? '360×640' : '375×812');
export const isOnline = signal(true);
export const hasWeChat = signal(true);

export const cities = {
  Hangzhou: { lng: 120.1551, lat: 30.2741, city: '杭州市' },
  Shanghai: { lng: 121.4737, lat: 31.2304, city: '上海市' },
  Beijing: { lng: 116.4074, lat: 39.9042, city: '北京市' },
  Guangzhou: { lng: 113.2644, lat: 23.1291, city: '广州市' },
  Chengdu: { lng: 104.0668, lat: 30.5728, city: '成都市' },
  Xiantao: { lng: 113.4543, lat: 30.3627, city: '仙桃市' },
} satisfies Record<string, Position>;

/** Where the phone is, or none when it refuses to tell. */
export const position = signal<Position | undefined>(cities.Hangzhou);

/** Whether the mall's own app shows the pages. Else it is a browser, WeChat's or the phone's own. */
export const isApp = location.hostname.startsWith('app.');
export const isWeChat = location.hostname.startsWith('wechat.');
/** Whether the app's bridge comes after the page has begun. */
export const isLate = asked.has('late');
export const packageFolder = `${location.origin}/dist/`;
export const firstPage = pageAt(new URL(asked.get('page') ?? '', packageFolder).href) || 'index.html';

/** The page that is shown, below the package's folder. */
export const shownPage = signal(firstPage);

/** A page's address below the package's folder. There is none for other sites, nor for a script. */
function pageAt(address: string): string | undefined {
  return address.startsWith(packageFolder) ? address.slice(packageFolder.length) : undefined;
}

/** Keeps the page in the frame's address as well, so that a reload of the tab comes back to it. */
export function rememberPage(address = ''): void {
  const page = pageAt(address);
  if (page === undefined) return;
  shownPage.value = page;
  const here = new URL(location.href);
  here.searchParams.set('page', shownPage.value);
  history.replaceState(history.state, '', here);
}

const browsers: Record<System, string> = {
  android:
    'Mozilla/5.0 (Linux; Android 13; Phone Build/1; wv) AppleWebKit/537.36 (KHTML, like Gecko) Version/4.0 Chrome/114.0.5735.196 Mobile Safari/537.36',
  ios: 'Mozilla/5.0 (iPhone; CPU iPhone OS 16_5 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Mobile/15E148',
};
const app = isApp
  ? ` ${runtimeMarker}/1.0`
  : isWeChat
    ? ' MicroMessenger/8.0.38 NetType/WIFI Language/zh_CN'
    : '';
export const userAgent = computed(() => browsers[system.value] + app);

/** Why the phone did not do what a page asked for. */
export class Failure extends Error implements RuntimeFailure {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message);
  }
}
