/**
 * The phone app around the pages.
 *
 * The app shows every page in a web view of its own and offers the package's own pages, and nobody else, one object of
 * the form `Runtime`: neither frames nor another site to which a web view has gone, since whoever has the object can
 * pay, see through the camera and replace the app's pages.
 * It puts the object at `window.runtime`, before the page's scripts where it can; where it cannot, it dispatches
 * the event `runtimeready` on `document` once the object is there. The user agent of its web views contains
 * `runtimeMarker`. Whatever asks the phone for something answers with a promise, so that the object can stand on
 * any kind of bridge.
 */
export interface Runtime {
  readonly views: Views;
  readonly dialogs: Dialogs;
  readonly push: Push;
  readonly scanner: Scanner;
  readonly pusher: Pusher;

  /**
   * Plays a broadcast from its RTMP address, as soon as there is something to play. The picture fills the page, below the
   * web views that lie over it, and ends with the page.
   */
  playLive(address: string): void;
  /** Colours the status bar. `text` is the colour of its clock and signs. */
  setStatusBar(background: string, text: 'dark' | 'light'): void;
  /** Shows or hides the status bar altogether. */
  setFullScreen(full: boolean): void;
  /** The handler takes every press on the phone's back button while this page's web view is in front. */
  onBackButton(handler: () => void): void;
  /**
   * The handler is called whenever this page's web view comes to the front, also when the member comes back to the app;
   * not while the page is just beginning.
   */
  onShow(handler: () => void): void;
  /** Leaves the app. */
  quit(): void;
  restart(): void;

  isInstalled(app: { android: string; ios: string }): Promise<boolean>;
  /** The IMEI on Android, the vendor's identifier on iOS. */
  deviceNumber(): Promise<string>;
  /** Where the phone is, with the name of the city. Rejects when the member or the phone refuses. */
  position(): Promise<Position>;

  /** Rejects with a `RuntimeFailure`, as do the two below it. */
  paymentChannels(): Promise<PaymentChannel[]>;
  loginServices(): Promise<LoginService[]>;
  shareServices(): Promise<ShareService[]>;

  /** The version of the installed package of pages, such as "3.8.0". */
  packageVersion(): Promise<string>;
  /**
   * Fetches a file into `folder` of the app's own documents. Resolves with the status that the server gave; rejects
   * with a `RuntimeFailure` when it gave none.
   */
  download(address: string, folder: string): Promise<Download>;
  /** The file's bytes, to check it before it is used. */
  read(file: string): Promise<ArrayBuffer>;
  /** Shows a document, such as a PDF, in front of the page until the member closes it. */
  openDocument(address: string): void;
  /** Puts a downloaded picture among the member's own. Rejects when he or the phone refuses. */
  saveToGallery(file: string): Promise<void>;
  /**
   * Lets the member keep a file that a page has, such as a spreadsheet, or open it in another app. Resolves once he has
   * chosen, also to do neither; rejects with a `RuntimeFailure` when the phone can't.
   */
  offerFile(name: string, bytes: ArrayBuffer): Promise<void>;
  /**
   * Replaces the pages by those of a downloaded package, a zip archive with the package's `manifest.json` at its top.
   * Refuses with a `RuntimeFailure` one that is not newer, and one that is not signed for the installed package,
   * whatever the page has checked: the archive's comment has to be the `id` of the installed `manifest.json` and 88
   * letters more, the signature of all bytes before them by its `key` (ECDSA, P-256, SHA-256; r and s in base64).
   * The new pages are there after `restart`.
   */
  install(file: string): Promise<void>;
}

/** Why the phone could not do what it was asked for. */
export interface RuntimeFailure {
  code: number;
  message: string;
}

/** Web views are known by their key: one key, one web view. */
export interface Views {
  /** The web view of the page that asks. */
  readonly own: WebView;
  /** The web view that the app opened first. */
  readonly launch: WebView;
  find(key: string): Promise<WebView | undefined>;
  /** Hidden ones, too, the one in front last. Those that lie over a page are a part of it. */
  all(): Promise<WebView[]>;
  /**
   * Makes a web view that stays hidden until it is shown, and loads the address into it. Where the key is taken, its
   * web view loads the address and is shown or hidden as before.
   */
  create(address: string, key: string): Promise<WebView>;
  /**
   * Lays a transparent web view over this page, such as the buttons over a live picture. It comes, goes and ends with the
   * page. Its key is known only there: another page may lay one of the same key over itself.
   */
  lay(address: string, key: string): Promise<WebView>;
  /** The web view that the own one lies over. */
  readonly below?: WebView;
  /** The handler takes the actions that other pages run in this one. An action is named, never code. */
  onAction(handler: (name: string, argument: unknown) => void): void;
}

export interface WebView {
  readonly key: string;
  /** The full address of the page that it shows, or of the one that is on its way into it. */
  address(): Promise<string>;
  load(address: string): void;
  /** Brings it to the front within 300 ms: faded in, or slid in from the right. */
  show(how: 'fade' | 'slide'): void;
  /** Slides it out to the right. */
  close(): void;
  /** Whether its own history has a page before this one. */
  canGoBack(): Promise<boolean>;
  goBack(): void;
  /** Hands a named action to the page that it shows. */
  run(name: string, argument?: unknown): void;
}

export interface Dialogs {
  /** Covers the app with a waiting sign until `endWaiting`. */
  waiting(text: string): void;
  endWaiting(): void;
  alert(text: string): Promise<void>;
  /** Resolves with the place of the button that was pressed. */
  confirm(text: string, title: string, buttons: string[]): Promise<number>;
  /** Resolves with 0 for the cancel button, 1 for the first choice, and so on. */
  actionSheet(title: string, cancel: string, choices: string[]): Promise<number>;
}

/** The phone's camera, as long as it looks for a code. */
export interface Scanner {
  /**
   * Looks for a QR code. Opens over the page, below its upper `top` CSS pixels: with none it covers the page, and has
   * buttons of its own to cancel and to light the code. Resolves with the text of the code. Rejects with a `RuntimeFailure`, whose code is -2
   * when the member, the page or the phone's back button has cancelled.
   */
  scan(top?: number): Promise<string>;
  /** The same, also for the bar codes on goods. */
  scanAny(top?: number): Promise<Code>;
  cancel(): void;
  /** Turns the camera's light on or off while it scans. */
  setLight(isOn: boolean): void;
}

/** The phone's camera as it broadcasts. A page that lies over another one speaks to the other one's. */
export interface Pusher {
  /**
   * Shows what the front camera sees, upright and 9 to 16, over the whole page. Nothing leaves the phone before `start`.
   * It ends with the page.
   */
  open(address: string, look: PusherLook): void;
  /** Sends picture and sound to the RTMP address. Rejects with a `RuntimeFailure` when it can't. */
  start(): Promise<void>;
  stop(): void;
  /** Turns from the front camera to the one on the back, or from there to the front. */
  switchCamera(): void;
  change(look: Partial<PusherLook>): void;
}

export interface PusherLook {
  /** Whether faces are made smoother. */
  beauty: 0 | 1;
  /** How much lighter the picture is made, from 0 to 5. */
  whiteness: number;
}

export interface Code {
  /** "qr", "ean13", "ean8", or the name of another kind. */
  type: string;
  text: string;
}

export interface Position {
  lng: number;
  lat: number;
  city: string;
}

export interface PaymentChannel {
  id: 'wxpay' | 'alipay';
  /**
   * Lets the member pay the order that the mall has made for this channel: a record for WeChat, a text for Alipay.
   * Resolves once he has paid. Rejects with a `RuntimeFailure`; from WeChat its code is -2 when he has cancelled, -3
   * when nothing could be sent, -4 when he is not authorised, -5 when his WeChat can't do it, and -1 for the rest.
   */
  pay(order: unknown): Promise<void>;
}

export interface LoginService {
  id: 'weixin' | 'apple';
  /** Lets the member agree. Resolves with whether the service authorised him; rejects with a `RuntimeFailure`. */
  login(): Promise<boolean>;
  /** What the service knows of the member, under the service's own field names. */
  userInfo(): Promise<Record<string, string>>;
}

export interface ShareService {
  id: 'weixin' | 'qq' | 'sinaweibo';
  /** Makes sure that the app may share there. Resolves at once when it may; rejects when the member refuses. */
  authorise(): Promise<void>;
  send(message: ShareMessage): Promise<void>;
}

export interface ShareMessage {
  /** To a friend, or to everybody who follows the member. */
  to: 'friend' | 'timeline';
  title: string;
  content: string;
  href: string;
  picture: string;
}

export interface Push {
  /** The phone's address for push messages. */
  clientId(): Promise<string>;
  /** Takes the payload of a message that the member tapped, or that arrived while the app was open. */
  onMessage(handler: (payload: unknown, how: 'click' | 'receive') => void): void;
  /** Takes the app's messages off the phone's notification area. */
  clear(): void;
}

export interface Download {
  status: number;
  file: string;
}

/** The word in the user agent of the app's web views, in any case. */
export const runtimeMarker = 'MallRuntime';
/** The word in the address of a page that the app's development tool serves. */
export const debuggerMarker = 'mall-runtime-debugger';

declare global {
  interface Window {
    runtime?: Runtime;
  }
}

/** Runs `start` with the app around this page: now, or when the app says that it is ready. Never in a browser. */
export function withRuntime(start: (runtime: Runtime) => void): void {
  if (window.runtime) return start(window.runtime);
  document.addEventListener('runtimeready', () => window.runtime && start(window.runtime), { once: true });
}
