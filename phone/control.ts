import type { Position } from '../src/platform/runtime';
import type { ShareMenu, WeChatShare } from '../src/platform/wechat';
import * as app from './app';
import * as browser from './browser';
import { beforeCamera, isCameraOn } from './camera';
import { hasWeChat, isApp, isOnline, position, type Size, type System, size, system } from './device';
import { type Notification, notifications, notify } from './notifications';
import { type PushMessage, receivePush } from './push';
import { gallery } from './runtime';
import { type AppView, front, views } from './views';

export interface ViewState {
  key: string;
  address: string;
  /** Whether it is shown, though others may lie over it. */
  isShown: boolean;
  /** Whether the page at this address is still on its way, and another one there. */
  isLoading: boolean;
  canGoBack: boolean;
}

/**
 * The phone in a test's hands: `window.phone` of the frame. The page in front is in `iframe.front`; dialogs and
 * sheets lie beside it in the frame's own document, as buttons with names. The window has to be 900 px high, so that
 * the whole phone is in sight.
 */
export interface Phone {
  /** Whether the app, or the browser, has ended. */
  readonly hasQuit: boolean;
  /** The app's web views from the back to the front, hidden ones included. */
  views(): ViewState[];
  front(): ViewState | undefined;
  statusBar(): { background: string; text: 'dark' | 'light'; isShown: boolean };
  notifications(): Notification[];
  /** Addresses that pages have handed to other apps, such as `tel:` links. */
  handedOver(): string[];
  /** Pictures that pages have saved on the phone. */
  gallery(): string[];

  /** Android only, since an iPhone has none. */
  pressBack(): void;
  /** Leaves the app running behind the home screen. */
  pressHome(): void;
  /** Taps the app's icon on the home screen. */
  open(): void;
  restart(): void;

  sendPush(message: Partial<PushMessage>): void;
  /** A text message arrives. */
  message(text: string): void;
  /** None makes the phone refuse to tell where it is. */
  setPosition(position?: Position): void;
  /** Holds a code with this text before the camera; an empty text takes it away. None makes the phone refuse pages. */
  setCamera(text?: string): void;
  /** Whether a page looks through the camera. */
  isCameraOn(): boolean;
  setOnline(online: boolean): void;
  setWeChatInstalled(installed: boolean): void;
  /** Starts the app again on the other system. */
  setSystem(system: System): void;
  setSize(size: Size): void;
  /** Empties what the pages have stored, and starts the app again. */
  clearStorage(): void;

  /** What the WeChat browser's share menu would send. */
  shareMessage(): WeChatShare;
  /** Completes a share from the WeChat browser's menu. */
  share(to: ShareMenu): void;
}

const describe = (view: AppView): ViewState => ({
  key: view.key,
  address: view.location,
  isShown: view.isShown,
  isLoading: view.isLoading,
  canGoBack: view.hasPast,
});

export const phone: Phone = {
  get hasQuit() {
    return isApp ? app.state.value === 'ended' : !browser.isOpen.value;
  },
  views: () => views.value.map(describe),
  front: () => front.value && describe(front.value),
  statusBar: () => ({ ...app.statusBar.value }),
  notifications: () => [...notifications.value],
  handedOver: () => [...app.handedOver.value],
  gallery: () => [...gallery],

  pressBack: isApp ? app.pressBack : browser.goBack,
  pressHome: app.goHome,
  open: isApp ? app.open : browser.reopen,
  restart: isApp ? app.restart : browser.reopen,

  sendPush: (message) =>
    receivePush({ title: '商城', content: '', type: '2', ...message }, app.state.value === 'open'),
  message: (text) => notify({ from: 'sms', title: '信息', text }),
  setPosition(place) {
    position.value = place;
  },
  setCamera(text) {
    beforeCamera.value = text;
  },
  isCameraOn,
  setOnline(online) {
    isOnline.value = online;
  },
  setWeChatInstalled(installed) {
    hasWeChat.value = installed;
  },
  setSystem(chosen) {
    system.value = chosen;
    if (isApp) app.relaunch();
    else browser.reopen();
  },
  setSize(chosen) {
    size.value = chosen;
  },
  clearStorage() {
    // The pages go first, since they may store something as they go.
    if (isApp) app.quit();
    else browser.closeBrowser();
    localStorage.clear();
    phone.open();
  },
  shareMessage: browser.shareMessage,
  share: browser.share,
};

declare global {
  interface Window {
    phone: Phone;
  }
}
