import { askRecord, noAnswer, noRecord, passing, stored } from 'shell';
import { userInfo } from '../../ui/balances/figures';
import type { FoundApplication, ShopApplication } from './records';

/**
 * Whether he has applied for a shop and may still change what he has sent: it is not approved. The member centre notes
 * it; a phone on which he has not been there yet asks.
 */
export async function isChangeable(): Promise<boolean> {
  if (stored.text('is_uog') === null) await userInfo.ask();
  const hasApplied = stored.text('is_uog');
  if (hasApplied === null) throw noAnswer();
  return hasApplied === '1' && stored.text('uog_state') !== '1';
}

/** His application. The forms find it under `phoneMerchant`, as long as they share a tab with this page. */
export async function findApplication(): Promise<ShopApplication> {
  const { merchant, ...beside } = await askRecord<FoundApplication>('phone/user/find_agent_merchant');
  if (!merchant) throw noRecord();
  const { paySourceMall, angleOther, anglex, angley } = beside;
  const application = { ...merchant, paySourceMall, angleOther, anglex, angley };
  passing.set('phoneMerchant', application);
  return application;
}
