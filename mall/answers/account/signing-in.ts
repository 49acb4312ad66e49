import { readPage, writePage } from '../../../src/shell/addresses/addresses';
import { type Answers, type Question, refuse } from '../../answer';
import { moveBalance } from '../../data/ledger';
import { fits, newMember } from '../../data/members';
import type { Mall, Member } from '../../mall';
import { endSessions, logIn, userRecord, weChatAccount } from '../../session';
import { lately } from '../../too-often';

/** The member who is the only one with this value. */
function memberWith(mall: Mall, name: 'user_account' | 'unionid', value?: string): Member | undefined {
  return value ? [...mall.members.values()].find((member) => member[name] === value) : undefined;
}

export const wrongTries = (mall: Mall, account: string) => lately(mall, `wrong password ${account}`);

export const answers: Answers = {
  user_login({ mall, params }) {
    const { user_account = '', user_password = '' } = params;
    const tries = wrongTries(mall, user_account);
    if (tries.isTooOften) refuse('密码错误次数过多，请10分钟后再试');
    const member = memberWith(mall, 'user_account', user_account);
    if (!member || !fits(user_password, member.password)) {
      tries.add();
      refuse('账号或密码错误');
    }
    tries.forget();
    return logIn(mall, member);
  },

  /** Whoever WeChat vouches for is a member from then on; he has no phone number until he binds one. */
  find_wechat_user_new({ mall, params }) {
    const { unionid = '', nickname = '', headimgurl, phone } = params;
    if (!unionid) refuse('微信授权失败，请重试');
    const known = memberWith(mall, 'unionid', unionid);
    if (known) return logIn(mall, known);
    const id = Math.max(...mall.members.keys()) + 1;
    const referee = memberWith(mall, 'user_account', params.user_referee);
    const member = newMember(mall.files, {
      id,
      user_account: weChatAccount(id),
      user_phone: phone ?? '',
      user_name: nickname || '微信用户',
      ...(headimgurl && { user_head: headimgurl }),
      user_referee: referee?.user_account ?? mall.details.get(1)?.default_referee ?? '',
      create_time: Date.now(),
      password: '',
      unionid,
    });
    mall.members.set(id, member);
    return logIn(mall, member);
  },

  'phone/user/replace_weChat_bind'(question) {
    const { mall, params, member } = question;
    const own = member();
    if (!params.new_unionid) refuse('微信授权失败，请重试');
    if (!tie(question, own, params.new_unionid)) refuse('微信号已被其它账号绑定');
    return userRecord(mall, own);
  },

  'phone/user/bind_already_user'(question) {
    const { mall, params, member } = question;
    const own = member();
    if (Number(params.user_id) !== own.id || !params.unionid) refuse('账号信息不符');
    return tie(question, own, params.unionid) ? userRecord(mall, own) : null;
  },

  'phone/user/untie_wechat'({ member }) {
    const own = member();
    if (!own.is_wechat) refuse('尚未绑定微信');
    Object.assign(own, { is_wechat: 0, unionid: '' });
  },

  /** WeChat returns here with a code. The code of the WeChat of this film set holds the member's profile itself. */
  'wxpay/wxbind_account'({ params }) {
    const page = readPage(params.url ?? '') ?? refuse('返回地址无效');
    const profile = new URLSearchParams(profileIn(params.code));
    const query = [page.query, profile].filter(String).join('&');
    const Location = `/dist/${writePage({ key: page.key, query })}`;
    return new Response(null, { status: 302, headers: { Location } });
  },

  'productshow/find_user_byUserAccount': ({ mall, params }) =>
    introduced(memberWith(mall, 'user_account', params.userAccount)),

  'productshow/find_user_byid': ({ mall, params }) => introduced(mall.members.get(Number(params.id))),
};

/** What everybody may know of a member. */
function introduced(member: Member | undefined) {
  if (!member) refuse('用户不存在');
  const { id, user_account, user_name, user_head, star } = member;
  return { id, user_account, user_name, user_head, star };
}

/**
 * One WeChat, one member. An account that WeChat alone has made gives way to the one that the member chose, which gets
 * what was in it.
 */
export function tie({ mall, token }: Question, own: Member, unionid: string): boolean {
  const other = memberWith(mall, 'unionid', unionid);
  if (other && other !== own) {
    if (other.is_wechat) return false;
    other.unionid = '';
    for (const [purse, taken, given] of merged) {
      const number = other[purse];
      moveBalance(other, purse, -number, taken, { source: own });
      moveBalance(own, purse, number, given, { source: other });
    }
    endSessions(mall, other, token);
  }
  Object.assign(own, { unionid, is_wechat: 1 });
  return true;
}

/** With the codes by which the ledgers name it. What is set aside for goods stays so, and is no longer in the way. */
const merged = [
  ['goods_balance', 11, 1],
  ['user_balance', 60, 60],
  ['user_integral', 60, 60],
] as const;

export function profileIn(code = ''): Record<string, string> {
  try {
    return JSON.parse(Buffer.from(code, 'base64url').toString());
  } catch {
    return {};
  }
}
