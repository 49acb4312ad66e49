import {
  $_GET,
  baseUrl,
  decoded,
  goBack,
  keepUnfinished,
  openPage,
  paySourceMall,
  Refusal,
  replaceable,
  stored,
  turnBack,
  weChatAuthorisation,
  weChatPayAppId,
} from 'shell';
import { remembered } from '../ui/remembered';

/** How long a member may take to agree in WeChat, in ms. */
const patience = 10 * 60_000;

/** How many entries the way to WeChat and back has left in the history; none before the member has been there. */
const added = remembered<number | null>('added', null);

/** In the WeChat browser: leaves for WeChat's own page, which comes back with the member's account there. */
export async function leaveForWeChat(): Promise<void> {
  const appid = await weChatPayAppId();
  if (!appid) throw new Refusal('', '暂时无法绑定微信，请稍后再试');
  stored.set('payoutErrand', { since: Date.now(), length: history.length });
  const question = new URLSearchParams({
    appid,
    redirect_uri: `${baseUrl}wxpay/wxbind.shtml?pay_source_mall=${paySourceMall}`,
    response_type: 'code',
    scope: 'snsapi_userinfo',
    state: 'STATE#wechat_redirect',
    connect_redirect: '1',
  });
  await keepUnfinished();
  openPage(`${weChatAuthorisation}?${question}#wechat_redirect`, 'replace');
}

/**
 * The account with which the member has just come back. It counts once, and only in the browser that has asked WeChat
 * for it: somebody else's link must not lead his money elsewhere.
 */
export function takeWeChatAccount(): { pay_account: string; fullname: string } | null {
  const errand = stored.record('payoutErrand');
  stored.remove('payoutErrand');
  const { openID, nickname } = $_GET;
  if (openID === undefined) return null;
  history.replaceState(history.state, '', 'binding.html?type=2');
  if (!openID || !errand || Date.now() - errand.since > patience) return null;
  added.value = Math.max(history.length - errand.length, 0);
  return { pay_account: openID, fullname: decoded(nickname) };
}

const stepBack = replaceable.back;

replaceable.back = () => {
  const steps = added.value;
  if (steps === null) stepBack();
  else turnBack(() => goBack(1 + steps));
};
