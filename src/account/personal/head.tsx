/*
 * Draws the top of the centre: the member's picture, name and level, a button for tying his
 * account to WeChat, and the offers of the day. Who he is comes from `phoneUser`, what is on offer
 * from the signals in `./offers`; both are read while drawing, so a change in either redraws the
 * head.
 */
import './head.css';
import {
  auths,
  bindWeChat,
  goTo,
  isApp,
  isWxBrowser,
  openAppId,
  phoneUser,
  set_userLogin,
  to_bindUser,
  toast,
} from 'shell';
import { userInfo } from '../../ui/balances/figures';
import { streakOf } from '../../ui/daily-sign-in';
import { oneAtATime } from '../../ui/one-at-a-time';
import { HeadPicture } from '../../ui/pictures/head-picture';
import { shownText } from '../../ui/texts/kept-text';
import { areOffersAwaited, cashbalance_init, hasDividend, hasPackets, hasSignIn, setSign } from './offers';
import { inAlliance } from './state';

/** Whom WeChat has brought is tied to it already, and lacks a phone number. */
const bindWx = oneAtATime(async () => {
  // The unionid is looked at first, so a member who has one takes this way in the app and outside
  // it alike. Of the others, only those in the app get the toast, and only if `bindWeChat` answers
  // with something truthy.
  if (phoneUser.value?.unionid) await set_userLogin(2);
  else if (!isApp()) await to_bindUser();
  else if (await bindWeChat(openAppId)) toast('绑定微信成功', 1000);
});

/** A plain browser has no way to WeChat. */
function canBind(): boolean {
  if (!isApp()) return isWxBrowser();
  // In the app either is enough: a unionid, or weixin among `auths`.
  return Boolean(phoneUser.value?.unionid) || auths.value.some(({ id }) => id === 'weixin');
}

/** Who the member is, and what the mall has for him today. */
export function Head() {
  // Without the default, an undefined picture would reach the address of the next page as the word
  // undefined.
  const { user_name, user_account, user_head = '', user_star_name, is_wechat } = phoneUser.value ?? {};
  // A missing `is_wechat` becomes NaN, which is not 1, so it counts as not tied.
  const isUnbound = Number(is_wechat) !== 1 && canBind();
  return (
    <header class="centre-head">
      <div class="who">
        <button
          type="button"
          class="own-picture"
          aria-label="修改头像"
          onClick={() => goTo(`modifyPicture?url=${encodeURIComponent(user_head)}`)}
        >
          <HeadPicture src={user_head} size={58} sex={userInfo.answer.value?.user_sex} />
        </button>
        <div class="names">
          <h1 class="name">
            <button type="button" class="own-name" onClick={() => goTo('amendUserInfo')}>
              {shownText(user_name) || user_account}
            </button>
            {isUnbound && (
              <button type="button" class="unbound" disabled={bindWx.isBusy.value} onClick={() => bindWx()}>
                未绑定
              </button>
            )}
          </h1>
          {user_star_name && <span class="star">{user_star_name}</span>}
        </div>
        <button
          type="button"
          class="to-settings"
          onClick={() => goTo(inAlliance ? 'setting?alliance=1' : 'setting')}
        >
          设置
        </button>
      </div>
      <Offers />
    </header>
  );
}

/**
 * The handlers wrap `setSign` on purpose: passed directly, it would receive the click event as its
 * `mode`, and any truthy mode claims the dividend.
 */
function Offers() {
  const hasSome = hasSignIn.value || hasDividend.value || hasPackets.value;
  // While the offers are awaited the row stands empty; once they have come or failed and none
  // applies, it goes.
  if (!hasSome && !areOffersAwaited.value) return null;
  return (
    <div class="offers">
      {hasSignIn.value && (
        <button
          type="button"
          class={streakOf(phoneUser.value ?? {}).isDone ? '' : 'due'}
          onClick={() => setSign()}
        >
          每日签到
        </button>
      )}
      {hasDividend.value && (
        <button type="button" onClick={() => setSign('option')}>
          领取分红
        </button>
      )}
      {hasPackets.value && (
        <button type="button" class="due" onClick={() => cashbalance_init()}>
          领取红包
        </button>
      )}
    </div>
  );
}
