import './wx.css';
import {
  $_GET,
  askRecord,
  back,
  drawLayer,
  fetchMallDetails,
  fieldsOfProfile,
  find_userbyid,
  isWxBrowser,
  keepSession,
  openPage,
  pageAddress,
  patchPhoneUser,
  phoneUser,
  ready,
  replaceable,
  returnAddress,
  type SignedIn,
  send,
  set_header,
  show,
  stored,
  takeReturn,
  weChatAuthorisation,
  weChatPayAppId,
} from 'shell';
import { testAccount } from './test-account';

/** Written in by the build: whether the pages run against the mall server on this machine. */
declare const LOCAL: boolean;

/** What WeChat has told of the developer, where this browser has asked it. */
let returned: Record<string, string> | undefined;

ready(() => {
  returned = takeReturn('wxtest')?.profile;
  set_header('wx', '微信登录', true, '', back);
  show(<div class="still-screen" />);
});

// The same questions as everywhere, but nothing follows: the page stays as it is when somebody signs in on it.
const { find_user_address, check_paypassword } = replaceable;
replaceable.find_user_address = () => find_user_address();
replaceable.check_paypassword = (user_id) => check_paypassword(user_id);

let popUps = 0;

/** Draws the pop-up, which has no use yet. Each call adds one. */
replaceable.set_userLogin = async () => {
  popUps += 1;
  drawLayer(`bind-draft-${popUps}`, <BindDraft />);
};

const BindDraft = () => (
  <div class="bind-draft">
    <h2>绑定已有账号</h2>
    <input type="tel" placeholder="输入手机号码" aria-label="手机号码" />
    <input type="password" placeholder="输入登录密码" aria-label="登录密码" />
    <p hidden>
      <input inputMode="numeric" placeholder="输入验证码" aria-label="验证码" />
      <button type="button">获取验证码</button>
    </p>
    <button type="button" class="button wide">
      提交并绑定
    </button>
  </div>
);

/** Signs in through WeChat, or ties it to the member. A developer calls it, and again once WeChat has led back. */
async function getPhoneUser(): Promise<void> {
  if (phoneUser.value) {
    const { unionid, is_wechat } = await find_userbyid(phoneUser.value.user_id);
    patchPhoneUser({ unionid, is_wechat });
  }
  await get_wechatCode();
}

async function get_wechatCode(): Promise<void> {
  if (!isWxBrowser()) return;
  const user = phoneUser.value;
  if (!user)
    return returned?.unionid ? signIn(returned) : askWeChat({ type: 2, user_account: await referee() });
  if (Number(user.is_wechat) !== 0) return;
  if (returned?.unionid) await tie(returned);
  else if (user.unionid) await bindTestAccount(user.unionid);
  else await askWeChat({ type: 1, user_account: user.user_account });
}

const referee = async () => $_GET.user_referee || (await fetchMallDetails()).default_referee;

async function askWeChat(fields: Record<string, string | number>): Promise<void> {
  const appid = (await weChatPayAppId()) ?? '';
  const redirect_uri = returnAddress('wxtest', fields, pageAddress());
  const question = new URLSearchParams({ redirect_uri, appid, response_type: 'code', scope: 'snsapi_base' });
  openPage(`${weChatAuthorisation}?${question}`);
}

const known = (text?: string) => (text === 'undefined' ? undefined : text || undefined);

async function tie(profile: Record<string, string>): Promise<void> {
  const form = {
    ...fieldsOfProfile(profile),
    user_referee: known($_GET.user_referee),
    phone: known(profile.phone),
    user_id: phoneUser.value?.user_id,
  };
  const { unionid } = await askRecord<SignedIn>('phone/user/bind_already_user', form);
  patchPhoneUser({ is_wechat: 1, unionid });
}

/** Gives an account that WeChat has made the number of the test account. */
async function bindTestAccount(unionid: string): Promise<void> {
  if (LOCAL) {
    const own = { user_id: phoneUser.value?.user_id, unionid, new_user_referee: await referee() };
    // The two accounts are one from now on, with a session of its own.
    keepSession(await send<SignedIn>('bind_wechat_user', { ...testAccount, ...own }));
  }
}

async function signIn(profile: Record<string, string>): Promise<void> {
  const { user_referee } = $_GET;
  const form = { ...fieldsOfProfile(profile), user_referee, phone: profile.phone };
  const record = await send<SignedIn>('find_wechat_user_new', form);
  stored.set('show_adv', '0');
  keepSession(record);
  await Promise.all([replaceable.find_user_address(), replaceable.check_paypassword(record.id)]);
}

declare global {
  interface Window {
    getPhoneUser: typeof getPhoneUser;
    set_userLogin: typeof replaceable.set_userLogin;
  }
}

// No page calls them: they are for a developer's console.
Object.assign(window, { getPhoneUser, set_userLogin: replaceable.set_userLogin });
