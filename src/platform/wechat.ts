import type { RuntimeFailure } from './runtime';

/** What a page may do in the WeChat browser, once WeChat knows it. */
export interface WeChatPage {
  /** Sets what the share menus send. `shared` learns of each completed share. */
  offerShare(message: WeChatShare, shared: (to: ShareMenu) => void): void;
  /** Opens the scanner and resolves with the text of the code. Rejects with a `RuntimeFailure`: -2 when it is cancelled. */
  scan(): Promise<string>;
}

/** To a friend, to everybody who follows the member, to QQ. */
export type ShareMenu = 'friend' | 'timeline' | 'qq';

export interface WeChatShare {
  title: string;
  desc: string;
  link: string;
  imgUrl: string;
}

export interface PageSignature {
  appId: string;
  timestamp: string;
  nonceStr: string;
  signature: string;
}

/**
 * What pages need of the object `wx`, as WeChat documents it. A script of WeChat's own puts it on the pages that load it;
 * it works in the WeChat browser only.
 */
export interface WeChatScript {
  config(how: PageSignature & { debug: boolean; jsApiList: string[] }): void;
  /** Acts once WeChat has looked at the signature: also after a refusal, behind `error`. */
  ready(act: () => void): void;
  error(act: (refusal: WeChatAnswer) => void): void;
  onMenuShareAppMessage(message: OfferedShare): void;
  onMenuShareTimeline(message: OfferedShare): void;
  onMenuShareQQ(message: OfferedShare): void;
  scanQRCode(how: {
    /** 1: the page gets the text. Else WeChat opens it. */
    needResult: 0 | 1;
    scanType: ('qrCode' | 'barCode')[];
    success(answer: { resultStr: string }): void;
    cancel(): void;
    fail(answer: WeChatAnswer): void;
  }): void;
}

export type OfferedShare = WeChatShare & { success(): void };

export interface WeChatAnswer {
  errMsg: string;
}

declare global {
  interface Window {
    wx?: WeChatScript;
  }
}

const shareMenus = [
  ['friend', 'onMenuShareAppMessage'],
  ['timeline', 'onMenuShareTimeline'],
  ['qq', 'onMenuShareQQ'],
] as const;

let coming: Promise<void> | undefined;

/** Resolves with what the script at this address puts on the page, however late. Rejects when it can't come. */
export async function loadWeChat(address: string): Promise<WeChatScript> {
  if (!window.wx) {
    coming ??= insertScript(address).finally(() => {
      coming = undefined;
    });
    await coming;
  }
  if (!window.wx) throw new Error(`no wx in ${address}`);
  return window.wx;
}

function insertScript(address: string): Promise<void> {
  return new Promise((come, fail) => {
    const script = document.createElement('script');
    script.src = address;
    script.onload = () => come();
    script.onerror = () => fail(new Error(address));
    document.head.appendChild(script);
  });
}

/** Proves with the mall's signature that this page may share and scan. Rejects with WeChat's words when it disagrees. */
export function introducePage(wx: WeChatScript, signature: PageSignature): Promise<WeChatPage> {
  return new Promise((resolve, reject) => {
    const jsApiList = [...shareMenus.map(([, menu]) => menu), 'scanQRCode'];
    wx.config({ ...signature, debug: false, jsApiList });
    wx.error(({ errMsg }) => reject(new Error(errMsg)));
    wx.ready(() => resolve(pageOf(wx)));
  });
}

const pageOf = (wx: WeChatScript): WeChatPage => ({
  offerShare(message, shared) {
    for (const [to, menu] of shareMenus) wx[menu]({ ...message, success: () => shared(to) });
  },
  scan: () =>
    new Promise((resolve, reject) => {
      const fail = (code: number) => reject({ code, message: '' } satisfies RuntimeFailure);
      wx.scanQRCode({
        needResult: 1,
        scanType: ['qrCode'],
        success: ({ resultStr }) => resolve(resultStr),
        cancel: () => fail(-2),
        fail: () => fail(-1),
      });
    }),
});
