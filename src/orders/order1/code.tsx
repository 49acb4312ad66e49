import { allianceAdminDomain, ask, phoneUser } from 'shell';
import { showCode } from '../../ui/over/code-pop-up';
import type { AllianceOrder } from '../alliance';

/** The page of the alliance's back office where a merchant finds what a member has still to use at his. */
const office = `${allianceAdminDomain}pubIndex.html?p=selfMade`;

/**
 * Shows the code that the merchant scans when the member uses what he has bought. `update` shows how the orders stand
 * afterwards.
 */
export function orderEwm({ userAccount, alliancesId }: AllianceOrder, update: () => void): Promise<void> {
  const orders = new URLSearchParams({
    userAccount,
    alliancesId: String(alliancesId),
    page: '1',
    perpage: '10',
    orderState: '2',
  });
  const find = () =>
    ask<string>('phone/alliancesOrder/alliancesOrderEwm', {
      url: `${office}&${orders}`,
      user_head: phoneUser.value?.user_head ?? '',
    });
  return showCode('核销二维码', find, WriteOffCode, update);
}

const WriteOffCode = (code?: string) => (
  <div class="code-card">
    <h2>核销二维码</h2>
    {code ? <img src={code} alt="核销二维码" /> : <i class="waiting" />}
  </div>
);
