import { askList, askRecord } from 'shell';

/** What the mall allows to those who take their money out of it. */
interface PayoutSettings {
  /** Money is paid out without anybody looking at the account. Else every account needs an ID-card number. */
  is_automatic: number | string | boolean | null;
  /** The kinds of accounts that it allows: "1,2,3". */
  txzczh: string | null;
  /** What members should know of it. */
  tip_msg: string | null;
}

export async function find_cashSetting(): Promise<{ isAutomatic: boolean; kinds: string[]; tip: string }> {
  const { is_automatic, txzczh, tip_msg } = await askRecord<PayoutSettings>(
    'phone/withdraw/find_cash_setting_detail',
    { usertype: 1 },
  );
  return {
    isAutomatic: !['', '0', 'false'].includes(String(is_automatic ?? '')),
    kinds: (txzczh ?? '').split(','),
    tip: tip_msg ?? '',
  };
}

/** An account that receives the member's money, as the mall keeps it: with its texts escaped. */
export interface PayoutAccount {
  id: number;
  /** 1 bank card, 2 WeChat, 3 Alipay, 4 WeChat as the app knows it. */
  pay_type: number;
  /** The card's number, the Alipay account, or the name under which WeChat knows the member. */
  pay_account: string;
  fullname: string;
  bank?: string;
  deposit_bank?: string;
  idcard?: string;
}

export const payFun: Record<number, string | undefined> = { 1: '银行卡', 2: '微信', 3: '支付宝', 4: '微信' };

/** The accounts of now: a member may have changed one a moment ago. */
export const find_payment = () => askList<PayoutAccount>('phone/payment/find_payment', { stauts: 1 });
