/*
 * Signs a visitor in by phone number and password, or by WeChat where that is offered, and then
 * hands over to `goOn`, which picks the page to continue with. What the page offers depends on
 * where it runs: agents' mall or members' mall, app, WeChat or another browser. `otherWays`
 * settles this for WeChat and the download, `hasAgentLink` for the link between the two login
 * pages.
 */
import './form.css';
import { signal } from '@preact/signals';
import {
  $_GET,
  app_wxlogin,
  downurl,
  find_mallDetail,
  followUp,
  isAndroid,
  isApp,
  isAppAround,
  isDetourOver,
  isForAgents,
  isInstallWx,
  isIos,
  isOauthReady,
  isWxBrowser,
  keepSession,
  loginUrl,
  mallDetail,
  otherLoginsFrom,
  passing,
  ready,
  type SignedIn,
  send,
  set_footer,
  show,
  stored,
  toast,
  unlessSilent,
} from 'shell';
import { Form } from '../ui/forms/form';
import { PasswordField } from '../ui/forms/password-field';
import { phoneNumber } from '../ui/forms/phone-number';
import { TextField } from '../ui/forms/text-field';
import { oneAtATime } from '../ui/one-at-a-time';
import { goOn, toForm } from './detour';
import { passwordFault } from './rules';

const account = signal('');
const password = signal('');
/**
 * The title kept from an earlier visit shows at once and spares the request for it.
 */
const agentTitle = signal(stored.text('mer_title') ?? '');

/**
 * Either sign will do: an `alliance` parameter, or a `redirect` that contains the word, such as
 * `alliance/index`.
 */
const inAlliance = Boolean($_GET.alliance || $_GET.redirect?.includes('alliance'));
/** The agents' mall has a login page of its own, and members of another kind. */
const hasAgentLink = loginUrl.length > 1 && !inAlliance && !isAppAround();
/**
 * Where `goOn` leads if there is neither a page to return to nor a wanted one.
 */
const home = inAlliance ? 'alliance/index' : 'index';

ready(() => {
  // He has signed in on another page meanwhile.
  if (isDetourOver()) return goOn(home);
  set_footer('login');
  show(<Login />);
  // Not awaited, as the form works without the title: until it arrives, `Title` shows a general
  // name for the agents' login.
  if (hasAgentLink && !agentTitle.value) findAgentTitle().catch(unlessSilent);
});

async function findAgentTitle(): Promise<void> {
  const { title } = await find_mallDetail(11);
  stored.set('mer_title', title);
  agentTitle.value = title;
}

const logIn = oneAtATime(async () => {
  const [user_account, user_password] = [phoneNumber(account.value), password.value.trim()];
  if (!user_account || !user_password) return toast('请输入账号密码！', 1000);
  // This form has no field to repeat the password in, so the same text is passed twice.
  const fault = passwordFault(user_password, user_password);
  // Any fault but `short` is reported as too long. A new kind of fault in the rules would need its
  // own text here.
  if (fault) return toast(fault === 'short' ? '密码长度不足6位' : '密码长度不能多于25位', 1000);
  const record = await send<SignedIn>('user_login', { user_account, user_password });
  // The session is kept before the follow-up and before leaving, so both already find the member
  // signed in.
  keepSession(record);
  await followUp(record.id);
  goOn(home);
});

const logInByWeChat = oneAtATime(async () => {
  // Without success the visitor simply stays on the form.
  if (await app_wxlogin()) toast('登录成功', 1000, '', () => goOn(home));
});

/** Whether WeChat and the app are offered here beside the form. */
function otherWays(): { weChat: boolean; download: string | undefined } {
  if (isForAgents) return { weChat: false, download: undefined };
  if (isApp()) {
    // On iOS the app offers WeChat from the moment `otherLoginsFrom` on; on other systems that
    // date does not matter.
    const isOffered = !isIos() || Date.now() >= otherLoginsFrom;
    return { weChat: isOauthReady.value && isInstallWx.value && isOffered, download: undefined };
  }
  const isOnPhone = isIos() || isAndroid();
  // WeChat on a computer gets neither way, so the form stands alone there.
  if (isWxBrowser() && !isOnPhone) return { weChat: false, download: undefined };
  // In a browser, WeChat login needs WeChat's own browser. The download is the second address on
  // iOS and the first everywhere else, computers included.
  return {
    // Guests of the alliance's mini-programme are known to WeChat under another name.
    weChat: isWxBrowser() && !passing.record('pointMini'),
    download: isAppAround() ? undefined : downurl?.[isIos() ? 1 : 0],
  };
}

function Login() {
  // This merely marks the button through `aria-disabled`. It can still be pressed, and `logIn`
  // then says what is missing.
  const isFilled = Boolean(account.value.trim() && password.value.trim());
  const isBusy = logIn.isBusy.value;
  return (
    <div class="login">
      <div class="login-logo">{mallDetail.value?.logo && <img src={mallDetail.value.logo} alt="" />}</div>
      <Title />
      <p>登录后查看订单、红包和会员价</p>
      <Form class="account-form" submit={logIn}>
        <div class="field">
          <TextField
            type="tel"
            text={account}
            placeholder="请输入手机号"
            label="手机号"
            autocomplete="username"
          />
        </div>
        <div class="field">
          <PasswordField
            text={password}
            placeholder="请输入密码"
            label="登录密码"
            autocomplete="current-password"
          />
        </div>
        <div class="login-links">
          <button type="button" onClick={() => toForm('forgetPsw')}>
            忘记密码
          </button>
          {!isForAgents && (
            <button type="button" class="register" onClick={() => toForm('register')}>
              快速注册&gt;&gt;
            </button>
          )}
        </div>
        <button type="submit" class="button wide" aria-disabled={!isFilled || isBusy}>
          {isBusy ? '登录中...' : '确认'}
        </button>
      </Form>
      <OtherWays />
    </div>
  );
}

function Title() {
  if (!hasAgentLink) return <h1>用户登录</h1>;
  // The order has to match `loginUrl`: the members' page first, the agents' second. The current
  // one is marked by comparing `isForAgents` with the place.
  const names = ['用户登录', agentTitle.value || '代理商登录'];
  return (
    <h1>
      {names.map((name, place) => (
        <a
          key={name}
          href={loginUrl[place]}
          aria-current={isForAgents === (place === 1) ? 'page' : undefined}
        >
          {name}
        </a>
      ))}
    </h1>
  );
}

function OtherWays() {
  const { weChat, download } = otherWays();
  // Leaves out the whole section, so that no empty frame stays below the form.
  if (!weChat && !download) return null;
  return (
    <section class="other-ways">
      {weChat && <h2>其他账号快速登录</h2>}
      {weChat && (
        <button
          type="button"
          class="by-wechat"
          disabled={logInByWeChat.isBusy.value}
          onClick={() => logInByWeChat()}
        >
          <svg viewBox="0 0 24 24" aria-hidden="true">
            <path d="M9 4C4.6 4 2 6.9 2 10c0 1.9 1 3.5 2.6 4.600L4 17l2.7-1.400c.7.2 1.5.3 2.3.3h.5A5.5 5.5 0 0 1 9.3 14.500c0-3.2 3-5.7 6.5-5.700h.3C15.5 6 12.6 4 9 4zm6.8 6.200c-3.2 0-5.7 2-5.7 4.500s2.5 4.5 5.7 4.500c.6 0 1.3-.1 1.9-.3l2.1 1.1-.5-1.900c1.3-.8 2.1-2 2.1-3.4 0-2.5-2.5-4.5-5.6-4.500z" />
          </svg>
          微信登录
        </button>
      )}
      {download && (
        <a class="download" href={download} target="_blank" rel="noopener">
          <svg viewBox="0 0 24 24" aria-hidden="true">
            <path d="M12 4v11M7.5 11L12 15.5 16.5 11M5 19.500h14" />
          </svg>
          下载APP
        </a>
      )}
    </section>
  );
}
