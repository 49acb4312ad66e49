import '../ui/lists/menu-rows.css';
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
  set_userLogin,
  show,
  to_bindUser,
  toast,
  unlessSilent,
} from 'shell';
import { oneAtATime } from '../ui/one-at-a-time';
import { refreshMemberCentre } from './member-centre';
import { logOut } from './personal/log-out';

ready(() => {
  set_header('setting', '设置');
  show(<Settings />);
  if (!phoneUser.value) return;
  getUserInfo().catch(unlessSilent);
  fetchMallDetails().catch(unlessSilent);
});

const isTied = () => Number(phoneUser.value?.is_wechat) !== 0;

/** Whether this phone can tie the member to his WeChat, or untie him. */
function hasWeChat(): boolean {
  if (isApp()) return isTied() || auths.value.some(({ id }) => id === 'weixin');
  return isWxBrowser();
}

const bind = oneAtATime(async () => {
  // Whom WeChat has brought is tied to it already, and lacks a phone number.
  if (phoneUser.value?.unionid) await set_userLogin(2);
  else if (!isApp()) await to_bindUser();
  else if (await bindWeChat(openAppId)) leave('绑定微信成功');
});

const untie = oneAtATime(async () => {
  await send('phone/user/untie_wechat');
  patchPhoneUser({ is_wechat: 0, unionid: '' });
  leave('解绑微信成功');
});

function leave(message: string): void {
  toast(message, 1000);
  setTimeout(() => {
    refreshMemberCentre();
    back();
  }, 500);
}

function Settings() {
  const hotline = mallDetail.value?.kfrx;
  return (
    <ul class="menu-rows">
      <li>
        <button type="button" class="go" onClick={() => goTo('amendUserInfo')}>
          账户与安全
        </button>
      </li>
      <li>
        <button type="button" class="go" onClick={() => goTo('aboutUs')}>
          关于我们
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
            {isTied() ? '解绑微信' : phoneUser.value?.unionid ? '绑定账号' : '绑定微信'}
          </button>
        </li>
      )}
      <li>
        <p>
          联系方式
          {hotline && <a href={`tel://${hotline}`}>{hotline}</a>}
        </p>
      </li>
      <li>
        <button type="button" onClick={() => logOut()}>
          退出当前账户
        </button>
      </li>
    </ul>
  );
}
