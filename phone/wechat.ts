import type {
  OfferedShare,
  PageSignature,
  ShareMenu,
  WeChatAnswer,
  WeChatScript,
} from '../src/platform/wechat';
import { type PageWindow, system } from './device';
import { scannerFor } from './scanner';

/**
 * What WeChat's own script puts on a page, here with the phone behind it. `loadedAs` is the address with which the page
 * has come, and `offer` takes what the share menus are to send.
 */
export function scriptFor(
  page: PageWindow,
  loadedAs: string,
  offer: (to: ShareMenu, message: OfferedShare) => void,
): WeChatScript {
  /** Of the last signature. */
  let allowed = Promise.resolve<string[]>([]);
  let hasAnswered = false;
  let refuse = (_: WeChatAnswer) => {};
  const waiting: (() => void)[] = [];
  const offerAs = (to: ShareMenu, name: keyof WeChatScript) => async (message: OfferedShare) => {
    if ((await allowed).includes(name)) offer(to, { ...message });
  };
  return {
    async config({ jsApiList, ...signature }) {
      // An iPhone doesn't notice when a page gives itself another address.
      const address = system.value === 'ios' ? loadedAs : page.document.URL;
      allowed = isSigned(address, signature).then((isKnown) => (isKnown ? [...jsApiList] : []));
      const isRefused = !(await allowed).length;
      page.setTimeout(() => {
        hasAnswered = true;
        if (isRefused) refuse({ errMsg: 'config:invalid signature' });
        for (const act of waiting.splice(0)) act();
      });
    },
    ready(act) {
      if (hasAnswered) act();
      else waiting.push(act);
    },
    error(act) {
      refuse = act;
    },
    onMenuShareAppMessage: offerAs('friend', 'onMenuShareAppMessage'),
    onMenuShareTimeline: offerAs('timeline', 'onMenuShareTimeline'),
    onMenuShareQQ: offerAs('qq', 'onMenuShareQQ'),
    async scanQRCode({ success, cancel, fail }) {
      if (!(await allowed).includes('scanQRCode')) return fail({ errMsg: 'scanQRCode:permission denied' });
      scannerFor(page)
        .scan()
        .then((resultStr) => success({ resultStr }), cancel);
    },
  };
}

/** Whether the mall has signed the address, as `wxpay/share` does it. */
async function isSigned(address: string, { appId, nonceStr, timestamp, signature }: PageSignature) {
  const text = `noncestr=${nonceStr}&timestamp=${timestamp}&url=${address.replace(/#.*/, '')}`;
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-1', new TextEncoder().encode(text)));
  const proof = Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('');
  return Boolean(appId) && signature === proof;
}
