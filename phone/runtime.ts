/*
 * Builds the object through which one page reaches the phone. Dialogs, the scanner and handlers
 * are bound to that page, while layout and live playing are bound to its own view. Downloaded
 * bytes lie in one map that the bridges share, so a file must be downloaded before it can be read,
 * saved or installed.
 */
import type { Runtime } from '../src/platform/runtime';
import { awaitNewPages, quit, restart, setFullScreen, setStatusBar } from './app';
import { Failure, hasWeChat, packageFolder, position, system } from './device';
import * as dialogs from './dialogs';
import { play, pusherFor } from './live';
import { clearNotifications } from './notifications';
import { takePush } from './push';
import { read } from './reader';
import { scannerFor } from './scanner';
import { loginServices, paymentChannel, shareServices } from './services';
import { AppView, type Page, views } from './views';

/**
 * Keyed by folder plus name, and kept in memory only: reloading the phone empties it.
 */
const files = new Map<string, ArrayBuffer>();
/** The names of the pictures that pages have put into the phone's gallery. */
export const gallery: string[] = [];

/** The bridge to the phone as one page has it. */
export function runtimeFor(page: Page, own: AppView): Runtime {
  // Looked up once, when the bridge is made; a page without a launch view beside it gets its own
  // view instead.
  const launch = views.value.find(({ key }) => key === 'launch') ?? own;
  return {
    views: {
      own,
      launch,
      find: async (key) => views.value.find((view) => view.key === key),
      all: async () => views.value.filter(({ below }) => !below),
      // A view already listed under the key is loaded with the new address, instead of a second
      // one being made.
      async create(address, key) {
        const view = views.value.find((other) => other.key === key) ?? new AppView(key);
        view.load(address);
        return view;
      },
      lay: async (address, key) => own.lay(address, key),
      below: own.below,
      onAction: (handler) => page.onAction(handler),
    },
    dialogs: {
      waiting: (text) => dialogs.startWaiting(page, text),
      endWaiting: () => dialogs.endWaiting(page),
      alert: (text) => dialogs.alert(page, text),
      confirm: (text, title, buttons) => dialogs.confirm(page, text, title, buttons),
      actionSheet: (title, cancel, choices) => dialogs.actionSheet(page, title, cancel, choices),
    },
    push: {
      clientId: async () => (system.value === 'ios' ? 'a41be07dd0c14f3b' : '5c2f9e6083d74a1e'),
      onMessage(handler) {
        // The handler has to be in place before `takePush`, which hands a message tapped earlier
        // to a page that has one.
        page.onPush = handler;
        takePush();
      },
      clear: () => clearNotifications('mall'),
    },
    scanner: scannerFor(page),
    pusher: pusherFor(own),
    playLive: (address) => play(own, address),
    setStatusBar,
    setFullScreen,
    onBackButton(handler) {
      page.onBackButton = handler;
    },
    onShow(handler) {
      page.onShow = handler;
    },
    // The page that asks still ends what it is doing.
    quit: () => void setTimeout(quit),
    restart: () => void setTimeout(restart),
    // WeChat is the one app that can be found, and the name is compared for the current system
    // alone: on iOS `weixin` counts and the Android name is ignored.
    isInstalled: async ({ android, ios }) =>
      hasWeChat.value && (system.value === 'ios' ? ios === 'weixin' : android === 'com.tencent.mm'),
    deviceNumber: async () =>
      system.value === 'ios' ? '7E1C52A4-90B3-4D7F-8C26-1F5A0E93B6D8' : '867530041296358',
    async position() {
      if (!position.value) throw new Failure(1, '用户拒绝了定位权限');
      // A copy, so that a page writing to its fields leaves the phone's position as it was.
      return { ...position.value };
    },
    paymentChannels: async () =>
      hasWeChat.value
        ? [paymentChannel(page, 'wxpay'), paymentChannel(page, 'alipay')]
        : [paymentChannel(page, 'alipay')],
    loginServices: async () => loginServices(page),
    shareServices: async () => shareServices(page),
    packageVersion,
    async download(address, folder) {
      // Only a request that gets no answer fails here. An answer such as 404 still has its body
      // stored, and the caller must look at `status`.
      const answer = await fetch(address).catch(() => {
        throw new Failure(-1, '下载失败');
      });
      // The query is dropped: `docs/a.pdf?x=1` gives `a.pdf`, and a path that ends in a slash
      // gives `file`.
      const name = new URL(address, packageFolder).pathname.split('/').at(-1) || 'file';
      // Joined without a separator, so `folder` must bring its own slash. The same name in the
      // same folder replaces the earlier bytes.
      const file = `${folder}${name}`;
      files.set(file, await answer.arrayBuffer());
      return { status: answer.status, file };
    },
    async read(file) {
      const bytes = files.get(file);
      if (!bytes) throw missing(file);
      // Cloning with the page's own window makes an `ArrayBuffer` of that window, so `instanceof`
      // holds there, and changes to it don't reach the stored bytes.
      return page.window.structuredClone(bytes);
    },
    openDocument: (address) => read(page, address),
    async saveToGallery(file) {
      if (!files.has(file)) throw missing(file);
      gallery.push(file);
    },
    async offerFile(name, bytes) {
      // The developer's own browser takes it, as the phone's files would.
      const link = document.createElement('a');
      link.download = name;
      link.href = URL.createObjectURL(new Blob([bytes]));
      link.click();
      await dialogs.alert(page, `已保存到手机文件：${name}`);
    },
    async install(file) {
      const bytes = files.get(file);
      if (!bytes) throw missing(file);
      const answer = await fetch('/install', { method: 'POST', body: bytes });
      // The server's refusal arrives as text and becomes the failure's message; new pages are
      // awaited only after a success.
      if (!answer.ok) throw new Failure(-10, await answer.text());
      awaitNewPages();
    },
  };
}

const missing = (file: string) => new Failure(-4, `文件不存在：${file}`);

async function packageVersion(): Promise<string> {
  const answer = await fetch(`${packageFolder}manifest.json`);
  const { version } = await answer.json();
  return version.name;
}
