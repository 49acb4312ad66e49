/*
 * Answers what the frame around the pages asks for: the member's record, settings of the mall,
 * upload tokens and messages. Much is read straight from the mall, but signing out, registering a
 * device, asking for an upload token and updating notices change its state or the member's.
 */
import { randomUUID } from 'node:crypto';
import { type Answers, refuse } from '../../answer';
import { earnedToday } from '../../data/ledger';
import { page } from '../../lists';
import { userRecord } from '../../session';

export const answers: Answers = {
  'phone/user/login_out'({ mall, token, member }) {
    member();
    mall.sessions.delete(token);
  },

  'phone/password/find_user_byid'({ mall, params, member }) {
    const own = member();
    // The id is optional, but one that is sent must be the member's own.
    if (params.id && Number(params.id) !== own.id) refuse('验证错误!,请返回登录!');
    const { month_start_time: start, month_end_time: end, is_zr_money } = params;
    // To add up today's earnings takes the mall a while.
    const record = { ...userRecord(mall, own), zr_money: is_zr_money === '1' ? earnedToday(own) : 0 };
    // Without both ends of the month the record goes out without `month_sign_integral`.
    if (!start || !end) return record;
    // The start belongs to the month and the end does not, so a sign-in at the very midnight
    // between two months is counted in just one of them.
    const ofMonth = own.signs.filter(({ time }) => time >= Number(start) && time < Number(end));
    return {
      ...record,
      month_sign_integral: ofMonth.reduce((sum, { integral }) => sum + integral, 0),
    };
  },

  'phone/password/check_paypassword': ({ member }) => (member().paypassword ? 0 : 1),

  'phone/user/update_user_equipment'({ params, member }) {
    if (!params.clientid) refuse('设备信息不完整');
    member().clientid = params.clientid;
  },

  'mall/find_mall_detail': ({ mall, params }) =>
    mall.details.get(Number(params.pay_source_mall ?? 1)) ?? refuse('商城不存在'),

  'wechat/get_wechat_setting': ({ mall }) => ({
    app_id: mall.paymentWays.find(({ dict_code }) => dict_code === 2)?.app_id,
    share_logo: `${mall.files}/logo.svg`,
    share_title: mall.details.get(1)?.title,
    share_describe: '好东西，不贵。新会员首单再减 10 元',
  }),

  'common/find_pay_list': ({ mall }) => mall.paymentWays,

  'qiniu/simple_uptoken'({ mall, member }) {
    const token = `${member().id}:${randomUUID()}`;
    // The token has to be remembered here, as nothing in its random part could be checked later by
    // calculation.
    mall.uploadTokens.add(token);
    return token;
  },

  'phone/dictionary/find_dictionary': ({ mall, params }) =>
    page(mall.dictionary.get(Number(params.type)) ?? refuse('字典不存在'), params),

  /** Unread messages in the order in which the pages read them: activity, notices, parcels. */
  'phone/dynamic/find_unread_dynamic'({ member }) {
    // Dynamics of types other than 1 and 3 are left out of all three counts.
    const { notices, dynamics } = member();
    const unread = (list: { is_read: number }[]) => list.filter(({ is_read }) => !is_read).length;
    return [
      {
        dynamic: unread(dynamics.filter(({ type }) => type === 1)),
        notice: unread(notices),
        logistics: unread(dynamics.filter(({ type }) => type === 3)),
      },
    ];
  },

  'phone/dynamic/update_notice'({ params, member }) {
    const own = member();
    // Ids come as a list with commas, such as "3,8". Ids that the member does not have are passed
    // over, and only when none is left is the request refused.
    const ids = (params.notice_id ?? '').split(',').map(Number);
    const chosen = own.notices.filter(({ id }) => ids.includes(id));
    if (!chosen.length) refuse('消息不存在');
    // The two parameters are independent: status 2 removes the chosen notices, `is_read` 1 marks
    // them. Deleting puts a new array on the member, so code that holds the old one does not see
    // the change.
    if (params.status === '2') own.notices = own.notices.filter((notice) => !chosen.includes(notice));
    if (params.is_read === '1') for (const notice of chosen) notice.is_read = 1;
  },

  'app_version/version_type': ({ mall }) => mall.version,
};
