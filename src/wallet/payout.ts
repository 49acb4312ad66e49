import { askRecord } from 'shell';

/** What the mall allows to those who take their money out of it. */
interface PayoutSettings {
  /** Money is paid out without anybody looking at the account. Else every account needs an ID-card number. */
  is_automatic: number | string | boolean | null;
  /** The kinds of accounts that it allows: "1,2,3". */
  txzczh: string | null;
}

export async function find_cashSetting(): Promise<{ isAutomatic: boolean; kinds: string[] }> {
  const { is_automatic, txzczh } = await askRecord<PayoutSettings>('phone/withdraw/find_cash_setting_detail');
  return {
    isAutomatic: !['', '0', 'false'].includes(String(is_automatic ?? '')),
    kinds: (txzczh ?? '').split(','),
  };
}
