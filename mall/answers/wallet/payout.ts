import { type Answers, refuse } from '../../answer';
import { moveBalance } from '../../data/ledger';
import { checkPayPassword } from '../../data/pay-passwords';
import { counted } from '../../lists';
import { type Mall, type Member, partOf } from '../../mall';
import { profileIn } from '../account/signing-in';

/** Where a member receives the money that he takes out of the mall. */
interface Account {
  id: number;
  /** 1 bank card, 2 WeChat, 3 Alipay, 4 WeChat as the app knows it. */
  pay_type: number;
  pay_account: string;
  fullname: string;
  bank: string;
  bank_code: string;
  deposit_bank: string;
  idcard: string;
}

/** Money that a member wants to have paid out. Until that is decided, it is held back. */
interface Payout {
  own: Member;
  /** 1 paid out, 2 to be reviewed, 4 refused. */
  state: number;
  pay_type: number;
  create_time: number;
  number: number;
}

interface Payouts {
  /** The latest first. */
  list: Payout[];
  /** By the id of the member. */
  accounts: Map<number, Account[]>;
  settings: { is_automatic: number; txzczh: string; tip_msg: string };
}

export const payouts = partOf(
  (): Payouts => ({
    list: [],
    accounts: new Map(),
    settings: { is_automatic: 0, txzczh: '1,2,3', tip_msg: '提现将在 1 至 3 个工作日内到账' },
  }),
);

export const answers: Answers = {
  'phone/withdraw/find_cash_setting_detail': ({ mall }) => payouts(mall).settings,

  'phone/payment/find_payment'({ mall, params, member }) {
    const own = accountsOf(mall, member().id);
    return params.pay_type ? own.filter(({ pay_type }) => pay_type === Number(params.pay_type)) : own;
  },

  'phone/payment/add_payment'({ mall, params, member }) {
    const own = member();
    if (Number(params.user_id) !== own.id) refuse('账号信息不符');
    const account = written(mall, params);
    // A browser whose connection breaks may send the same again by itself.
    const isKnown = accountsOf(mall, own.id).some(
      ({ pay_type, pay_account }) => pay_type === account.pay_type && pay_account === account.pay_account,
    );
    if (isKnown) return;
    const id = 1 + Math.max(0, ...[...payouts(mall).accounts.values()].flat().map(({ id }) => id));
    payouts(mall).accounts.set(own.id, [...accountsOf(mall, own.id), { id, ...account }]);
  },

  'phone/payment/update_payment'({ mall, params, member }) {
    const account = accountsOf(mall, member().id).find(({ id }) => id === Number(params.id));
    Object.assign(account ?? refuse('提现账户不存在'), written(mall, params));
  },

  'phone/withdraw/add_withdraw'({ mall, params, member }) {
    const own = member();
    const number = Number(params.number);
    if (!(number > 0) || number !== Math.round(number * 100) / 100) refuse('提现金额不正确');
    const account = accountsOf(mall, own.id).find(
      ({ pay_type, pay_account }) =>
        String(pay_type) === params.pay_type && pay_account === params.source_user_account,
    );
    if (!account) return refuse('提现账户已变更，请重新选择');
    const { pay_type, idcard } = account;
    const { settings, list } = payouts(mall);
    if (!settings.txzczh.split(',').includes(String(pay_type === 4 ? 2 : pay_type)))
      refuse('暂不支持该提现方式');
    if (!settings.is_automatic && !idcard) refuse('提现信息不完整');
    checkPayPassword(mall, own, params.user_paypassword);
    moveBalance(own, 'user_balance', -number, 80);
    list.unshift({ own, state: 2, pay_type, create_time: Date.now(), number });
  },

  'phone/withdraw/find_withdraw'({ mall, params, member }) {
    const rows = payouts(mall).list.filter(({ own }) => own === member());
    return counted(
      rows.map(({ own: _, ...row }) => row),
      params,
    );
  },

  /** The back office decides on the payout of the member that has waited longest. */
  'back-office/review-payout'({ mall, params, member }) {
    const own = member();
    const payout = payouts(mall).list.findLast((one) => one.own === own && one.state === 2);
    if (!payout) return refuse('没有待审核的提现');
    const isPaid = params.step === 'approve';
    payout.state = isPaid ? 1 : 4;
    // The ledger tells by then what has become of it.
    const held = own.movements.find(({ type, number }) => type === 80 && number === -payout.number);
    if (held) held.type = isPaid ? 78 : 77;
    if (!isPaid) moveBalance(own, 'user_balance', payout.number, 77);
    return `提现 ${payout.number} 元${isPaid ? '已打款' : '已退回'}`;
  },

  /** WeChat returns here with a code, by which this server learns who the member is there. */
  'wxpay/wxbind'({ params }) {
    const { openid = '', nickname = '' } = profileIn(params.code);
    const Location = `/dist/binding.html?type=2&openID=${openid}&nickname=${encodeURIComponent(nickname)}`;
    return new Response(null, { status: 302, headers: { Location } });
  },
};

const accountsOf = (mall: Mall, member: number) => payouts(mall).accounts.get(member) ?? [];

/** An account as a form describes it. Its texts stay escaped, as the page sends them. */
function written(mall: Mall, params: Record<string, string>): Omit<Account, 'id'> {
  const {
    pay_account = '',
    fullname = '',
    bank = '',
    bank_code = '',
    deposit_bank = '',
    idcard = '',
  } = params;
  const pay_type = Number(params.pay_type);
  const isWhole = pay_account.trim() && fullname.trim() && (pay_type !== 1 || (bank && deposit_bank.trim()));
  if (!isWhole || (!payouts(mall).settings.is_automatic && !idcard)) refuse('提现信息不完整');
  return { pay_type, pay_account, fullname, bank, bank_code, deposit_bank, idcard };
}
