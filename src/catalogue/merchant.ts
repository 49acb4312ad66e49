import { signal } from '@preact/signals';
import {
  askRecord,
  asMember,
  ignoreRefusal,
  isOldSession,
  paySourceMall,
  phoneUser,
  Refusal,
  send,
  tell,
  toast,
} from 'shell';
import { refreshMemberCentre } from '../account/member-centre';
import { oneAtATime } from '../ui/one-at-a-time';
import { confirm } from '../ui/over/dialog';
import type { Merchant } from './records';

/** The merchant whose shop or goods the page shows. */
export const merchant = signal<Merchant | null>(null);

export async function find_merchant(id?: number | string): Promise<Merchant> {
  const user_id = phoneUser.value?.user_id;
  const found = await askRecord<Merchant>('common/find_merchant', {
    id,
    user_id,
    pay_source_mall: paySourceMall,
  });
  merchant.value = found;
  return found;
}

export const isFollowed = () => Boolean(Number(merchant.value?.is_gz));

const post_follow = oneAtATime(async () => {
  const shop = merchant.value;
  if (!shop) return;
  const merchant_id = shop.id;
  try {
    if (!isFollowed()) {
      const follow = await send<{ id: number }>('phone/user/add_follow', { merchant_id });
      merchant.value = { ...shop, is_gz: 1, gz_id: follow.id };
      toast('关注成功', 1000);
    } else if (await confirm('确定要取消关注吗?')) {
      await send('phone/user/delete_follow', { id: shop.gz_id, merchant_id });
      merchant.value = { ...shop, is_gz: 0, gz_id: 0 };
      toast('取消关注成功', 1000);
    } else return;
    refreshMemberCentre();
  } catch (reason) {
    if (!(reason instanceof Refusal) || isOldSession(reason)) throw reason;
    tell(reason);
    // It may have been done all the same, or before on another page.
    await find_merchant(merchant_id).catch(ignoreRefusal);
  }
});

/** Follows the merchant, or no longer, once the member has confirmed that. */
export const collectionMerchant = () => asMember({ name: 'collectionMerchant' }, () => post_follow());

/** For the guest who has signed in to follow the merchant. What he had followed already stays so. */
export async function resumeFollow(): Promise<void> {
  if (merchant.value && !isFollowed()) await collectionMerchant();
}
