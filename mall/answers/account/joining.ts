/*
 * Takes in members by phone number and handles what a code from a text message must confirm later:
 * a new password, a payment password, or the number of a member whom WeChat brought. Handlers
 * refuse first and change the mall last. A number that joins is noted as unproven, and when
 * useCode reports its first proof, the password change and the WeChat binding cut the account
 * loose from what was tied to it before.
 */
import { once } from 'node:events';
import { passwordFault } from '../../../src/account/rules';
import { isMobileNumber } from '../../../src/ui/forms/phone-number';
import { type Answers, refuse } from '../../answer';
import { hashed, newMember, tellMember } from '../../data/members';
import { setPayPassword } from '../../data/pay-passwords';
import type { Mall, Member } from '../../mall';
import { endSessions, logIn } from '../../session';
import { checkCode, sendCode, texts, unprovenNumbers, useCode } from '../../sms';
import { payouts } from '../wallet/payout';
import { tie, wrongTries } from './signing-in';

export const answers: Answers = {
  'admin/sms/send_sms'({ mall, params }) {
    const { dest_mobiles = '', model_id } = params;
    if (!isMobileNumber(dest_mobiles)) refuse('手机号码格式不正确');
    if (model_id === '1' && !memberWith(mall, dest_mobiles)) refuse('该手机号码尚未注册');
    sendCode(mall, dest_mobiles, model_id);
  },

  /** For the phone in a browser tab, which waits here for the next text message. */
  async 'admin/sms/next_message'({ mall }) {
    // once resolves with the arguments of the next event as an array, and the text is the second
    // of them. Only messages sent after this call count.
    const [, text] = await once(texts(mall), 'message');
    return text;
  },

  'common/sms_phone_valid': ({ mall, params }) => checkCode(mall, params.user_phone, params.code),

  'common/find_is_user'({ mall, params }) {
    if (memberWith(mall, params.user_phone)) refuse('该手机号码已注册');
  },

  'common/add_user'({ mall, params }) {
    // The account falls back to the phone number, and a different one is refused below, so the two
    // are equal for whoever joins here.
    const { user_phone = '', user_account = user_phone, user_password = '', user_referee = '' } = params;
    const user_name = params.user_name?.trim();
    if (!user_name) refuse('请输入昵称');
    if (!isMobileNumber(user_phone) || user_account !== user_phone) refuse('手机号码格式不正确');
    if (memberWith(mall, user_phone)) refuse('该手机号码已注册');
    if (!memberWith(mall, user_referee)) refuse('服务顾问不存在，请核对邀请码');
    const password = acceptable(user_password);
    // One above the highest number: with members 1, 2 and 7 the next is 8. There must be a member
    // already, since Math.max of nothing is -Infinity.
    const id = Math.max(...mall.members.keys()) + 1;
    const own = { id, user_account, user_name, user_referee, password, create_time: Date.now() };
    mall.members.set(id, newMember(mall.files, own));
    unprovenNumbers(mall).add(user_phone);
    return { id };
  },

  /** After it only the page that changed the password is still signed in: another may be the reason for the change. */
  'common/update_user_password'({ mall, params, token }) {
    const member = memberWith(mall, params.user_phone) ?? refuse('该手机号码尚未注册');
    // Checked before useCode, so a password that is refused leaves the code unused.
    const password = acceptable(params.user_password);
    const isFirstProof = useCode(mall, params.user_phone, params.code);
    // Whoever is signed in as this very member keeps his ties, even at the first proof.
    if (isFirstProof && mall.sessions.get(token) !== member.id) endTies(mall, member);
    member.password = password;
    wrongTries(mall, member.user_account).forget();
    endSessions(mall, member, token);
  },

  /** A member whom WeChat brought gets a phone number. Where it is a member's already, the two become one. */
  bind_wechat_user(question) {
    const { mall, params, member } = question;
    const own = member();
    const { user_account = '', unionid, new_user_referee, sms_code } = params;
    if (Number(params.user_id) !== own.id || !own.unionid || own.unionid !== unionid) refuse('账号信息不符');
    if (own.is_wechat) refuse('该账号已绑定手机号');
    const referee = memberWith(mall, new_user_referee);
    if (!referee || referee === own) refuse('服务顾问不存在，请核对邀请码');
    const holder = memberWith(mall, user_account);
    // A holder with another WeChat stands in the way only once his number is proven. Until then
    // the code decides, and endPassword clears the old tie.
    if (holder?.unionid && !unprovenNumbers(mall).has(user_account)) refuse('该手机号已绑定其他微信');
    const isFirstProof = useCode(mall, user_account, sms_code);
    if (!holder) {
      Object.assign(own, { user_account, user_phone: user_account, is_wechat: 1 });
      own.user_referee = referee.user_account;
      return logIn(mall, own);
    }
    // Has to come before tie and logIn: endTies empties the unionid that tie sets, and endSessions
    // would otherwise meet the session just opened.
    if (isFirstProof) endPassword(mall, holder);
    // The result needs no look: tie returns false only where the other account has is_wechat set,
    // and that was refused above for this one.
    tie(question, holder, own.unionid);
    return { ...logIn(mall, holder), isPasswordEnded: isFirstProof };
  },

  'phone/password/update_password'({ mall, params, member }) {
    const own = member();
    const { user_paypassword = '', code } = params;
    if (!/^\d{6}$/.test(user_paypassword)) refuse('支付密码为6位数字');
    useCode(mall, own.user_phone, code);
    setPayPassword(mall, own, user_paypassword);
  },
};

/** Anybody can have joined with this number, and tied himself to it so that he still gets in, is paid, or gets parcels. */
function endTies(mall: Mall, member: Member): void {
  // delete also tells whether there was an account, which decides on the message below.
  const hadPayouts = payouts(mall).accounts.delete(member.id);
  // Asked before the unionid is emptied, so that only a member who loses something is told.
  if (hadPayouts || member.unionid)
    tellMember(member, '请重新绑定', '为了您的账号安全，首次验证手机号后，之前绑定的微信和提现账户已失效');
  Object.assign(member, { unionid: '', is_wechat: 0, clientid: '' });
  for (const address of member.addresses) address.isdefault = 2;
}

/** The same where its owner sets no other password yet. */
function endPassword(mall: Mall, member: Member): void {
  endTies(mall, member);
  endSessions(mall, member);
  member.password = '';
  const text = '为了您的账号安全，首次验证手机号后，原来的登录密码已失效。请在登录页点“忘记密码”设置新密码';
  tellMember(member, '请设置新的登录密码', text);
}

/**
 * Without an account nobody is found, so add_user refuses a missing user_referee just like an
 * unknown one.
 */
function memberWith(mall: Mall, account?: string): Member | undefined {
  if (!account) return undefined;
  return [...mall.members.values()].find(({ user_account }) => user_account === account);
}

function acceptable(password = ''): string {
  if (passwordFault(password, password)) refuse('密码长度为6至25位');
  return hashed(password);
}
