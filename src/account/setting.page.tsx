/*
 * Shows the settings: the way to the account, facts about the mall, the tie to WeChat and logging
 * out. The rows are drawn from `phoneUser` and `mallDetail`, first as the phone knows them and
 * again once both have been fetched. `bind` and `untie` share one button, whose action and label
 * follow the member's present tie.
 */
import '../ui/lists/menu-rows.css';
import './setting.css';
import {
  auths,
  back,
  bindWeChat,
  fetchMallDetails,
  getUserInfo,
  goTo,
  isApp,
  isWxBrowser,
  mallDetail,
  openAppId,
  patchPhoneUser,
  phoneUser,
  ready,
  send,
  set_header,
  set_phone,
  set_userLogin,
  show,
  to_bindUser,
  toast,
  unlessSilent,
} from 'shell';
import { oneAtATime } from '../ui/one-at-a-time';
import { outcome } from '../ui/outcome';
import { HeadPicture } from '../ui/pictures/head-picture';
import { LineIcon } from '../ui/pictures/line-icon';
import { shownText } from '../ui/texts/kept-text';
import { refreshMemberCentre } from './member-centre';
import { logOut } from './personal/log-out';

ready(() => {
  set_header('setting', '设置');
  show(<Settings />);
  // Without a member there is nothing to refresh, and the page stays as drawn. The two requests
  // run side by side, and one that fails doesn't hold up the other.
  if (!phoneUser.value) return;
  getUserInfo().catch(unlessSilent);
  fetchMallDetails().catch(unlessSilent);
});

/**
 * Only a value that `Number` turns into 0 means untied, such as 0, '0' or null. An absent field
 * gives NaN and counts as tied.
 */
const isTied = () => Number(phoneUser.value?.is_wechat) !== 0;

/** Whether this phone can tie the member to his WeChat, or untie him. */
function hasWeChat(): boolean {
  // In the app a tied member gets the row even if the phone lists no 'weixin' service, so that he
  // can still untie.
  if (isApp()) return isTied() || auths.value.some(({ id }) => id === 'weixin');
  return isWxBrowser();
}

/**
 * The order of the cases matters: a `unionid` is looked at before the app is. Only binding in the
 * app ends with `leave` here, and only if `bindWeChat` reports success.
 */
const bind = oneAtATime(async () => {
  // Whom WeChat has brought is tied to it already, and lacks a phone number.
  if (phoneUser.value?.unionid) await set_userLogin(2);
  else if (!isApp()) await to_bindUser();
  else if (await bindWeChat(openAppId)) leave('绑定微信成功');
});

/**
 * `find` fetches the member's record again: `is_wechat` at 0 there shows that the tie is gone,
 * whatever became of the reply.
 */
const untie = oneAtATime(async () => {
  const isUntied = async () => Number((await getUserInfo()).is_wechat) === 0;
  await outcome(send('phone/user/untie_wechat'), { find: isUntied });
  // Both fields have to change: `isTied` reads the one, while `bind` and the row's label read the
  // other. With the old `unionid` left, the next binding would take the way for members who lack a
  // phone number.
  patchPhoneUser({ is_wechat: 0, unionid: '' });
  leave('解绑微信成功');
});

/**
 * The page is left after 500 ms, though the message is given 1000, so that he sees it before the
 * page goes. The member centre is told to refresh before he gets back to it.
 */
function leave(message: string): void {
  toast(message, 1000);
  setTimeout(() => {
    refreshMemberCentre();
    back();
  }, 500);
}

const icons = {
  shop: 'M4 10h16v10H4zM4 10l2-6h12l2 6M10 20v-5h4v5',
  link: 'M10 14a4 4 0 0 0 6 0l3-3a4 4 0 0 0-6-6l-1 1M14 10a4 4 0 0 0-6 0l-3 3a4 4 0 0 0 6 6l1-1',
  phone: 'M5 4h4l2 5-2.5 1.500a11 11 0 0 0 5 5L15 13l5 2v4a2 2 0 0 1-2 2A16 16 0 0 1 3 6a2 2 0 0 1 2-2z',
};

/**
 * `logOut` is wrapped so that it doesn't receive the click event as an argument.
 */
const Settings = () => (
  <>
    <Member />
    <Others />
    <button type="button" class="last-row" onClick={() => logOut()}>
      退出当前账户
    </button>
  </>
);

/**
 * The empty object stands in when nobody is signed in, so that taking the fields apart doesn't
 * throw.
 */
function Member() {
  const { user_head, user_name, user_phone } = phoneUser.value ?? {};
  return (
    <ul class="menu-rows">
      <li>
        <button type="button" class="member go" onClick={() => goTo('amendUserInfo')}>
          <HeadPicture src={user_head} size={52} />
          <span class="name">
            <b>账户与安全</b>
            <small class="one-line">
              {shownText(user_name)} {user_phone && set_phone(user_phone)}
            </small>
          </span>
        </button>
      </li>
    </ul>
  );
}

/**
 * The WeChat row has three labels: untie for whoever is tied, bind an account for whoever has a
 * `unionid` only, and bind WeChat for the rest. It is disabled while either action runs, since the
 * tie may change under the button.
 */
function Others() {
  const hotline = mallDetail.value?.kfrx;
  return (
    <ul class="menu-rows">
      <li>
        <button type="button" class="go" onClick={() => goTo('aboutUs')}>
          <LineIcon path={icons.shop} />
          <span class="name">关于我们</span>
        </button>
      </li>
      {hasWeChat() && (
        <li>
          <button
            type="button"
            class="go"
            disabled={bind.isBusy.value || untie.isBusy.value}
            onClick={() => (isTied() ? untie() : bind())}
          >
            <LineIcon path={icons.link} />
            <span class="name">
              {isTied() ? '解绑微信' : phoneUser.value?.unionid ? '绑定账号' : '绑定微信'}
            </span>
          </button>
        </li>
      )}
      <li>
        <p>
          <LineIcon path={icons.phone} />
          <span class="name">联系方式</span>
          {hotline && <a href={`tel://${hotline}`}>{hotline}</a>}
        </p>
      </li>
    </ul>
  );
}
