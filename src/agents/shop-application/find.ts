import { askRecord, noRecord, passing, stored } from 'shell';
import type { FoundApplication, ShopApplication } from './records';

/** He has applied for a shop and may still change what he has sent: it is not approved. */
export const isChangeable = () => stored.text('is_uog') === '1' && stored.text('uog_state') !== '1';

/** His application. The forms find it under `phoneMerchant`, as long as they share a tab with this page. */
export async function findApplication(): Promise<ShopApplication> {
  const { merchant, ...beside } = await askRecord<FoundApplication>('phone/user/find_agent_merchant');
  if (!merchant) throw noRecord();
  const { paySourceMall, angleOther, anglex, angley } = beside;
  const application = { ...merchant, paySourceMall, angleOther, anglex, angley };
  passing.set('phoneMerchant', application);
  return application;
}
