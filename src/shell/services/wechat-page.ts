import { introducePage, loadWeChat, type PageSignature, type WeChatPage } from '../../platform/wechat';
import { ownRow } from '../addresses/page-address';
import { isIos, isWxBrowser } from '../environment';
import { noAnswer, Refusal } from '../server/refusal';
import { send } from '../server/requests';
import { weChatScript } from '../settings';

/** Pages may give themselves another address later. */
const loadedAs = location.href;

/** The address that WeChat holds a signature against: on iPhones the one that the page was loaded with. */
const signedAddress = () => (isIos() ? loadedAs : location.href).replace(/#.*/, '');

/** One signature serves as long as the address stays. */
let known: { address: string; page: Promise<WeChatPage> } | undefined;

/**
 * Lets this page use WeChat's share menus and scanner, and begin a film by itself on an iPhone. WeChat's script may come
 * late, or never. Rejects with a `Refusal` in other browsers, and where the mall or WeChat says no.
 */
export function weChat(): Promise<WeChatPage> {
  // It learns the whole address of the page, and with it a session that stands there.
  if (!isWxBrowser() || ownRow.takesSession) return Promise.reject(new Refusal('', ''));
  const address = signedAddress();
  if (known?.address === address) return known.page;
  const asked = { address, page: introduce(address) };
  asked.page.catch(() => {
    if (known === asked) known = undefined;
  });
  known = asked;
  return asked.page;
}

async function introduce(address: string): Promise<WeChatPage> {
  const coming = whenLoaded().then(() => loadWeChat(weChatScript));
  const [wx, signature] = await Promise.all([
    coming.catch(() => Promise.reject(noAnswer())),
    // The mall takes this address escaped.
    send<PageSignature>('wxpay/share', { shareUrl: encodeURIComponent(address) }),
  ]);
  if (address !== signedAddress()) return weChat();
  return introducePage(wx, signature).catch(({ message }) => {
    throw new Refusal('', `出错了：${message}`);
  });
}

/**
 * As long as a script is on its way, the browser shows the page as loading. So it comes after all else, but doesn't wait
 * for slow pictures: whoever shares early would share the page without its texts.
 */
const whenLoaded = () =>
  new Promise<void>((act) => {
    if (document.readyState === 'complete') return act();
    window.addEventListener('load', () => act());
    setTimeout(act, 3000);
  });
