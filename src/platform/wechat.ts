/**
 * The page SDK of the WeChat browser.
 *
 * There it is an object of this form at `window.wechat`; elsewhere there is none.
 */
export interface WeChatPage {
  /** Proves with the mall's signature that this page may use the abilities named. Rejects when WeChat disagrees. */
  configure(signature: PageSignature, abilities: WeChatAbility[]): Promise<void>;
  /** Sets what the share menus send. `shared` learns of each completed share. */
  offerShare(message: WeChatShare, shared: (to: 'friend' | 'timeline' | 'qq') => void): void;
  /** Opens the scanner and resolves with the text of the code. Rejects with a `RuntimeFailure`: -2 when it is cancelled. */
  scan(): Promise<string>;
  /** Opens WeChat's payment with the order that the mall signed. Rejects when it is cancelled or fails. */
  pay(order: Record<string, string>): Promise<void>;
}

export type WeChatAbility = 'share' | 'scan' | 'pay';

export interface PageSignature {
  appId: string;
  timestamp: string;
  nonceStr: string;
  signature: string;
}

export interface WeChatShare {
  title: string;
  desc: string;
  link: string;
  imgUrl: string;
}

declare global {
  interface Window {
    wechat?: WeChatPage;
  }
}
