import { allianceAdminDomain, ask, phoneUser, pop_init } from 'shell';
import { oneAtATime } from '../../ui/one-at-a-time';
import type { AllianceOrder } from '../alliance';

/** The page of the alliance's back office where a merchant finds what a member has still to use at his. */
const office = `${allianceAdminDomain}pubIndex.html?p=selfMade`;

/** Shows the code that the merchant scans when the member uses what he has bought. */
export const orderEwm = oneAtATime(async ({ userAccount, alliancesId }: AllianceOrder) => {
  const orders = new URLSearchParams({
    userAccount,
    alliancesId: String(alliancesId),
    page: '1',
    perpage: '10',
    orderState: '2',
  });
  const code = await ask<string>('phone/alliancesOrder/alliancesOrderEwm', {
    url: `${office}&${orders}`,
    user_head: phoneUser.value?.user_head ?? '',
  });
  pop_init('pick-up', true, undefined, '核销二维码').show(
    <div class="pick-up-code">
      <h2>核销二维码</h2>
      <img src={code} alt="核销二维码" />
    </div>,
  );
});
