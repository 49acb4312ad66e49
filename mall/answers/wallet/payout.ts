import { type Answers, refuse } from '../../answer';
import { type Mall, partOf } from '../../mall';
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

interface Payouts {
  /** By the id of the member. */
  accounts: Map<number, Account[]>;
  settings: { is_automatic: number; txzczh: string; tip_msg: string };
}

export const payouts = partOf(
  (): Payouts => ({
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
