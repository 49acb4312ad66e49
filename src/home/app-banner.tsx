import './app-banner.css';
import { signal } from '@preact/signals';
import {
  $_GET,
  ask,
  baseUrl,
  downurl,
  followCheckHost,
  followUrl,
  IsPC,
  isApp,
  isIos,
  isWxBrowser,
  openPage,
  packDomain,
  paySourceMall,
  phoneUser,
  stored,
  unlessSilent,
  weChatAuthorisation,
} from 'shell';
import { isToday, markToday } from '../ui/today';

/** What the banner at the top of the page invites a visitor to; none while it is folded away. */
const invitation = signal<'download' | 'follow' | null>(null);

/** Invites to the app, or to the operator's WeChat account whoever is known not to follow it. */
export function loadbox(): void {
  if (isApp() || isToday('loadbox_date')) return;
  setTimeout(() => hideLoad(true), 30_000);
  if (!isWxBrowser() || IsPC()) {
    invitation.value = 'download';
    return;
  }
  const { iback, subscribe } = $_GET;
  if (iback === undefined && !stored.text('subscribe') && phoneUser.value) {
    checkFollowing().catch(unlessSilent);
    return;
  }
  if (subscribe) stored.set('subscribe', subscribe === '1' ? '1' : '0');
  invitation.value = stored.text('subscribe') === '0' ? 'follow' : 'download';
}

/** Asks WeChat whether the member follows the operator's account. The answer comes with the address of the way back. */
async function checkFollowing(): Promise<void> {
  const { app_id } = await ask<{ app_id: string }>('wechat/get_wechat_setting');
  stored.set('appid', app_id);
  if (location.host !== followCheckHost) return;
  const back = new URLSearchParams({
    toUrl: `${packDomain}index.html?iback=1`,
    pay_source_mall: String(paySourceMall),
  });
  const question = new URLSearchParams({
    appid: app_id,
    redirect_uri: `${baseUrl}wxpay/wxbind1.shtml?${back}`,
    response_type: 'code',
    scope: 'snsapi_userinfo',
    state: '1',
  });
  openPage(`${weChatAuthorisation}?${question}#wechat_redirect`, 'replace');
}

/** Folds the banner away: for the rest of the day when the visitor did it, else until the page is opened again. */
function hideLoad(state?: boolean): void {
  if (!state) markToday('loadbox_date');
  invitation.value = null;
}

function isubscribe(): void {
  stored.remove('loadbox_date');
  stored.set('subscribe', '1');
}

export function AppBanner() {
  if (!invitation.value) return null;
  const [android, ios] = downurl ?? [];
  return (
    <aside class="app-banner">
      <i aria-hidden="true" />
      {invitation.value === 'follow' ? (
        <>
          <p>关注Lumvia商城公众号，发现好产品，了解更多产品资讯。</p>
          <a class="button" href={followUrl} onClick={isubscribe}>
            关注公众号
          </a>
        </>
      ) : (
        <>
          <p>下载Lumvia商城APP，一款可以赚钱的商城APP！</p>
          <a class="button" href={isIos() ? ios : android} onClick={() => hideLoad()}>
            下载APP
          </a>
        </>
      )}
      <button type="button" class="close" aria-label="关闭" onClick={() => hideLoad()}>
        ×
      </button>
    </aside>
  );
}
