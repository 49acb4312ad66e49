import type { LoginService, RuntimeFailure } from '../../platform/runtime';
import { openPage, pageAddress, pageKey } from '../addresses/page-address';
import { parseQuery } from '../addresses/query';
import { $_GET, auths, isWxBrowser } from '../environment';
import { reload } from '../navigation/entries';
import { tell } from '../screen/tell';
import { toast } from '../screen/toast';
import { noStorage, Refusal } from '../server/refusal';
import { askRecord, send } from '../server/requests';
import { encoded, type Fields } from '../server/session-headers';
import { baseUrl, paySourceMall, weChatAuthorisation } from '../settings';
import { passing, stored } from '../storage';
import { endDetour, isForm, stepsFromNext, wantedPage } from './detour';
import { patchPhoneUser, phoneUser } from './session';
import { followUp, isFollowedUp, keepSession, type SignedIn } from './sign-in';

/** What WeChat knows of the member, as the mall takes it. */
const profileFields = [
  'openid',
  'nickname',
  'city',
  'country',
  'headimgurl',
  'language',
  'privilege',
  'province',
  'sex',
  'unionid',
] as const;

type Profile = Record<string, string>;

export const fieldsOfProfile = (profile: Profile): Fields =>
  Object.fromEntries(profileFields.map((name) => [name, profile[name]]));

const known = (text: string | null | undefined) => (text === 'undefined' ? '' : (text ?? ''));

/** Whether a guest is being signed in through WeChat now. */
let wxlogining = false;
/** That came to nothing. A page that needs a member would only start it again and again. */
const noteFailure = () => passing.set('weChatFailed', '1');

/**
 * Signs a guest in with WeChat. In the app it resolves with whether he is signed in now; in the WeChat browser it
 * leaves for WeChat, which comes back to the page that the guest wanted. With `replace` this page was never his to see.
 */
export async function app_wxlogin(how?: 'replace'): Promise<boolean> {
  if (wxlogining) return false;
  wxlogining = true;
  try {
    if (isWxBrowser()) {
      await leaveForWeChat('wxlogin', { type: 2, user_referee: referee() }, membersPage(), how);
      return false;
    }
    const service = weChatLogin();
    if (!service) return false;
    const profile = await askWeChat(service, '微信登录中');
    await create_wechat_user(profile, referee()).finally(() => window.runtime?.dialogs.endWaiting());
    return true;
  } finally {
    wxlogining = false;
  }
}

/** Whether a guest goes to WeChat at once instead of to the login page: who was sent here by a member does. */
export function signsInByWeChat(): boolean {
  const fromAlliance = $_GET.alliance !== undefined && !passing.text('allianceIndexUrl');
  return isWxBrowser() && !passing.text('weChatFailed') && ($_GET.user_referee !== undefined || fromAlliance);
}

/**
 * On the page that WeChat has sent a guest back to: signs him in and loads the page again as a member's. Resolves
 * when the page is to begin for a guest after all. Undefined on every other page.
 */
export function finishWeChatSignIn(): Promise<void> | undefined {
  const isExpected = Boolean(stored.record('wxlogin'));
  const back = takeReturn('wxlogin');
  if (back && !phoneUser.value) return signInReturned(back);
  // He has come back from WeChat by himself.
  if (isExpected) noteFailure();
}

async function signInReturned({ profile, user_referee, steps }: Return): Promise<void> {
  try {
    if (!profile.unionid) throw new Refusal('', '未登录授权');
    await create_wechat_user(profile, user_referee);
  } catch (reason) {
    if (!(reason instanceof Refusal)) throw reason;
    noteFailure();
    return tell(reason);
  }
  if (!isFollowedUp()) return;
  endDetour(reload, steps);
  // The page that begins now would be a guest's.
  return new Promise(() => undefined);
}

/** Whoever WeChat knows becomes a member with his first sign-in. */
async function create_wechat_user(profile: Profile, user_referee: string): Promise<void> {
  const record = await send<SignedIn>('find_wechat_user_new', {
    ...fieldsOfProfile(profile),
    user_referee,
    appid: stored.text('appid') ?? '',
    phone: known(profile.phone) || undefined,
  });
  keepSession(record);
  await followUp(record.id);
}

/** Who brought the guest: the sharer of this address, or of an earlier one, or else the mall itself. */
function referee(): string {
  const mall = stored.record('mallDetail');
  return known($_GET.user_referee) || stored.text('userReferee') || mall?.default_referee || '';
}

/** Where WeChat leads the new member: a guest on one of the forms wants to see another page. */
function membersPage(): string {
  if (!isForm) return pageAddress();
  return wantedPage() || `personal.html${$_GET.alliance ? '?alliance=1' : ''}`;
}

/** Ties WeChat to the signed-in member, in the WeChat browser: leaves for WeChat, which comes back to this page. */
export async function to_bindUser(): Promise<void> {
  const user = phoneUser.value;
  if (!isWxBrowser() || !user || Number(user.is_wechat) !== 0 || user.unionid) return;
  await leaveForWeChat('bindwx', { type: 1, user_account: user.user_account }, pageAddress());
}

/** On the page that WeChat has sent that member back to. */
export async function finishWeChatBinding(): Promise<void> {
  const back = takeReturn('bindwx');
  if (!back?.profile.unionid || !phoneUser.value) return;
  const { unionid: new_unionid, ...known } = fieldsOfProfile(back.profile);
  const appid = stored.text('appid');
  const form = { ...known, new_unionid, appid };
  try {
    const tied = await send<{ unionid: string } | null>('phone/user/replace_weChat_bind', form);
    patchPhoneUser({ is_wechat: 1, unionid: tied?.unionid ?? back.profile.unionid });
  } catch (reason) {
    if (!(reason instanceof Refusal)) throw reason;
    return tell(reason, 3000);
  }
  if (pageKey === 'setting') toast('绑定成功！', 1000, '', () => openPage('personal.html', 'replace'));
}

/**
 * Ties WeChat to the signed-in member, in the app. Resolves with whether it is tied now; if not, once the member has
 * read why. `appid` is the number under which WeChat knows the asking side.
 */
export async function bindWeChat(appid = ''): Promise<boolean> {
  const service = weChatLogin();
  if (!service) return false;
  try {
    const form = { ...fieldsOfProfile(await askWeChat(service)), appid, user_id: phoneUser.value?.user_id };
    const path = 'phone/user/bind_already_user';
    const tied = await send<Tied | null>(path, { ...form, unixtime: Date.now() });
    if (tied?.is_wechat === undefined) await tell(taken, 3000);
    else if (tied.is_wechat) patchPhoneUser({ is_wechat: 1, unionid: tied.unionid });
    return Boolean(tied?.is_wechat);
  } catch (reason) {
    if (!(reason instanceof Refusal)) throw reason;
    await tell(reason);
    return false;
  }
}

/** What the mall answers is empty when the member's WeChat belongs to another account already. */
interface Tied {
  is_wechat?: number;
  unionid?: string;
}

const taken = new Refusal('', '绑定微信失败，微信号已被其它账号绑定');

/** The phone's way to WeChat; none in a browser, and in the app until that has told what it offers. */
const weChatLogin = () => auths.value.find(({ id }) => id === 'weixin');

/** Lets the member agree in WeChat's own app, and resolves with what WeChat knows of him. */
async function askWeChat(service: LoginService, waiting?: string): Promise<Profile> {
  const isAuthorised = await service.login().catch(() => {
    throw new Refusal('', '绑定微信失败');
  });
  if (!isAuthorised) throw new Refusal('', '未登录授权');
  const dialogs = window.runtime?.dialogs;
  if (waiting) dialogs?.waiting(waiting);
  return service.userInfo().catch(async ({ message, code }: RuntimeFailure) => {
    dialogs?.endWaiting();
    await dialogs?.alert(`获取用户信息失败：${message} - ${code}`);
    throw new Refusal('', '');
  });
}

/** What the browser is sent to WeChat for. Under this name a ticket is stored until it comes back. */
type Errand = 'wxlogin' | 'bindwx' | 'wxtest';

export interface Ticket {
  ticket: string;
  user_referee: string;
  /** How far back the page lies that the member has left. */
  steps?: number;
}

interface Return extends Omit<Ticket, 'ticket'> {
  profile: Profile;
}

/** The ticket's name in the address. What follows it there was added by the mall's server. */
const ticketName = 'wxback';
const wayBack = new RegExp(`[?&]${ticketName}=`);

/**
 * WeChat asks the member and returns through a page of the mall's server, which adds what WeChat knows of him to the
 * address `back`.
 */
async function leaveForWeChat(
  errand: Errand,
  fields: Record<string, string | number>,
  back: string,
  how?: 'replace',
): Promise<void> {
  const appid = stored.text('appid') || (await fetchAppId());
  const question = encoded({
    redirect_uri: returnAddress(errand, fields, back, how),
    appid,
    response_type: 'code',
    scope: 'snsapi_userinfo',
    state: 1,
  });
  openPage(`${weChatAuthorisation}?${question}#wechat_redirect`, how);
}

/** The page of the mall's server to which WeChat returns, and which knows by a ticket that this browser has asked. */
export function returnAddress(
  errand: Errand,
  fields: Record<string, string | number>,
  back: string,
  how?: 'replace',
): string {
  const ticket = Array.from(crypto.getRandomValues(new Uint32Array(4)), (n) => n.toString(36)).join('');
  // Without the ticket he would come back a guest, and be sent there again.
  if (!stored.set(errand, { ticket, user_referee: referee(), steps: stepsFromNext(how) })) throw noStorage();
  // A link that somebody has shared may still carry his own way back.
  const [page = ''] = back.split(wayBack);
  const url = `${page}${page.includes('?') ? '&' : '?'}${ticketName}=${ticket}`;
  return `${baseUrl}wxpay/wxbind_account.shtml?${encoded({ ...fields, url, pay_source_mall: paySourceMall })}`;
}

async function fetchAppId(): Promise<string> {
  const { app_id } = await askRecord<{ app_id: string }>('wechat/get_wechat_setting');
  stored.set('appid', app_id);
  return app_id;
}

/**
 * Takes what the mall's server has added to the address, and leaves the page with its own. It counts once, and only in
 * the browser that has asked for it: in a link that somebody shares, it must not make the reader him.
 */
export function takeReturn(errand: Errand): Return | null {
  const kept = stored.record(errand);
  stored.remove(errand);
  const [own = '', added = ''] = location.href.split(wayBack);
  const profile = Object.fromEntries(new URLSearchParams(`${ticketName}=${added.replace(/#.*/, '')}`));
  if (!kept?.ticket || profile[ticketName] !== kept.ticket) return null;
  history.replaceState(history.state, '', own);
  for (const name of Object.keys($_GET)) delete $_GET[name];
  Object.assign($_GET, parseQuery(own));
  return { ...kept, profile };
}
