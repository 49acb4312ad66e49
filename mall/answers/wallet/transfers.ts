/*
 * Answers requests to pass balances between members, to convert contribution and to read the terms
 * for both. A transfer goes through agreed, which settles kind, payee and cost; then the pay
 * password is checked and moveBalance runs once for each side. What add_hu_zhuan_je moves is also
 * noted in a list kept per mall, from which find_hu_zhuan reads. Conversions skip agreed and go by
 * the first entry of ratios, which all malls share.
 */
import {
  cash,
  contribution,
  costOf,
  options,
  redPackets,
  type TransferKind,
  type TransferRule,
  transferRuleCheck,
} from '../../../src/ui/transfer/kinds';
import { type ContributionRatios, conversionOf, convertedBy } from '../../../src/wallet/conversions';
import { type Answers, Reply, refuse } from '../../answer';
import { moveBalance } from '../../data/ledger';
import { checkPayPassword } from '../../data/pay-passwords';
import { counted, numberedPage } from '../../lists';
import { type Mall, type Member, partOf } from '../../mall';

const rules: [TransferKind, TransferRule][] = [
  [cash, rule(100, 5000, 5, '单笔转出 100 至 5000 元，须为 100 的整数倍')],
  [redPackets, rule(10, 1000, 5, '单笔转出 10 至 1000 个红包，须为 10 的整数倍')],
  [options, rule(10, 10_000, 5, '单笔转出 10 至 10000 股期权，须为 10 的整数倍')],
  [contribution, rule(100, 10_000, 2, '')],
];

/**
 * The smallest sum is also the step, so one argument fills both hz_multiple and zd_number: the
 * rule for cash has a minimum of 100, steps of 100 and a maximum of 5000.
 */
function rule(hz_multiple: number, zg_number: number, hz_money: number, remark: string): TransferRule {
  return { hz_multiple, zd_number: hz_multiple, zg_number, wkh_number: '-1', hz_money, remark };
}

const kindOf = (je_jf_type?: string) =>
  rules.find(([kind]) => String(kind.je_jf_type) === je_jf_type) ?? refuse('转账类型不存在');

interface Transfer {
  from: Member;
  to: Member;
  je_jf_type: string;
  number: number;
  create_time: number;
}

/** What members have given each other, the latest first. */
const transfers = partOf((): Transfer[] => []);

/** A sum that the rule allows, and who is to get it. */
function agreed(mall: Mall, own: Member, je_jf_type: string, payee: string | undefined, sum?: string) {
  const [kind, rule] = kindOf(je_jf_type);
  const number = Number(sum);
  const to = mall.members.get(Number(payee)) ?? refuse('转出账号不存在');
  if (to === own) refuse('不能转给自己!');
  // Written as a negation so that a missing or unreadable sum, which Number turns into NaN, is
  // refused along with zero and negative ones.
  if (!(number > 0)) refuse('转出数量不正确');
  const fault = transferRuleCheck(rule, number, kind.word);
  if (fault) refuse(fault);
  return { kind, number, to, ...costOf(kind, number, rule) };
}

/**
 * Counts back from nine o'clock local time on the day this module was loaded, so setAt(12, …) is
 * dated twelve days before that day. The dates do not move on while the program runs.
 */
const setAt = (daysAgo: number, contributeBalance: number, contributeOption: number) => ({
  showTime: new Date().setHours(9, 0, 0, 0) - daysAgo * 86_400_000,
  contributeBalance,
  contributeOption,
});

/** What contribution was worth, the latest first. The first is what holds now. */
const ratios: [ContributionRatios, ...ContributionRatios[]] = [
  setAt(12, 0.05, 0.5),
  setAt(75, 0.06, 0.5),
  setAt(160, 0.06, 0.4),
  setAt(320, 0.08, 0.4),
];

const contributionRules = [
  '1. 消费、评论和阅读都能获得贡献度。',
  '2. 贡献度可以按当前比例兑换成余额或期权，兑换后不能撤回。',
  '3. 转赠给其他会员时扣除手续费，对方收到扣除后的数量。',
].join('\n');

export const answers: Answers = {
  'phone/huzhuan/yzhzcs': ({ params, member }) => member() && kindOf(params.je_jf_type)[1],

  'phone/password/find_user_byuserphone'({ mall, params, member }) {
    member();
    // Either the account or the phone number may match. Testing the parameter first keeps a blank
    // search from matching a member whose own field is blank.
    const found = [...mall.members.values()].find(
      ({ user_account, user_phone }) =>
        params.user_phone && [user_account, user_phone].includes(params.user_phone),
    );
    const { id, user_account, user_phone, user_name, user_head, star } = found ?? refuse('账号不存在');
    return { id, user_account, user_phone, user_name, user_head, star };
  },

  'phone/huzhuan/add_hu_zhuan_je'({ mall, params, member }) {
    const own = member();
    const { je_jf_type = '', source_user_id, source_user_account, number: sum } = params;
    if (je_jf_type === String(contribution.je_jf_type)) refuse('转账类型不存在');
    const { kind, number, to, total } = agreed(mall, own, je_jf_type, source_user_id, sum);
    if (to.user_account !== source_user_account) refuse('转出账号不存在');
    checkPayPassword(mall, own, params.user_paypassword);
    const occasion = { je_jf_type: Number(je_jf_type) };
    // The payer loses total while the payee gets the full number. The payer's move comes first, so
    // that if it throws, the payee's balance and the history stay untouched.
    moveBalance(own, kind.figure, -total, 60, { ...occasion, source: to });
    moveBalance(to, kind.figure, number, 60, { ...occasion, source: own });
    transfers(mall).unshift({ from: own, to, je_jf_type, number, create_time: Date.now() });
  },

  'phone/huzhuan/find_hu_zhuan'({ mall, params, member }) {
    // In the rows below, zf_type is seen from the reader's side, 1 for received and 2 for given,
    // so it can be filtered only after the mapping. A request without it gets both.
    const own = member();
    const rows = transfers(mall)
      .filter(({ from, to, je_jf_type }) => je_jf_type === params.je_jf_type && [from, to].includes(own))
      .map(({ from, to, number, create_time }) => ({
        zf_type: to === own ? 1 : 2,
        other_account: (to === own ? from : to).user_account,
        number,
        create_time,
      }))
      .filter(({ zf_type }) => !params.zf_type || String(zf_type) === params.zf_type);
    return counted(rows, params);
  },

  'phone/configure/find_configure_contribute': () => ({ ...ratios[0], rule: contributionRules }),

  'phone/configure/find_configure_contribute_list': ({ params }) =>
    new Reply(numberedPage(ratios, params), { total: ratios.length }),

  /** Turns contribution into cash or options, or either into contribution; or gives it to another member. */
  'phone/huzhuan/add_contribute'({ mall, params, member }) {
    const own = member();
    const type = Number(params.type);
    if (type === 31) {
      // Here the fee comes out of the gift: with a number of 100 and a fee of 2, the payer loses
      // 100 and the payee gets 98.
      const { number, to, fee } = agreed(mall, own, '4', params.toUserId, params.number);
      checkPayPassword(mall, own, params.userPaypassword);
      moveBalance(own, 'user_contribute', -number, 31, { source: to });
      return moveBalance(to, 'user_contribute', number - fee, 31, { source: own });
    }
    const conversion = conversionOf(type) ?? refuse('兑换类型不存在');
    const number = Number(params.number);
    if (!Number.isInteger(number) || number <= 0) refuse('兑换数量须为正整数');
    const brings = convertedBy(conversion, number, ratios[0]);
    const other = conversion.worth === 'contributeBalance' ? 'user_balance' : 'option_stock';
    // The other ledger has codes of its own for the four.
    const code = { 11: 61, 12: 62, 21: 63, 22: 64 }[type] ?? 0;
    const contribute = ratios[0][conversion.worth];
    const { isGiven } = conversion;
    // This goes with the contribution entry alone. When cash or options are given up, that entry's
    // own amount is what came in, so givenNumber keeps what was paid for it.
    const occasion = { contribute, givenNumber: isGiven ? undefined : number };
    const give = () => moveBalance(own, 'user_contribute', isGiven ? -number : brings, type, occasion);
    const take = () => moveBalance(own, other, isGiven ? brings : -number, code);
    // What is given up goes first, since there may be too little of it.
    for (const move of isGiven ? [give, take] : [take, give]) move();
  },
};
