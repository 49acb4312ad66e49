import { signal } from '@preact/signals';
import { askRecord, asMember, paySourceMall, phoneUser, send, toast } from 'shell';
import { refreshMemberCentre } from '../account/member-centre';
import { oneAtATime } from '../ui/one-at-a-time';
import { outcome } from '../ui/outcome';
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
  if (!isFollowed()) {
    const find = async () => {
      const { gz_id: id } = await find_merchant(merchant_id);
      return isFollowed() && { id };
    };
    const sending = send<{ id: number }>('phone/user/add_follow', { merchant_id });
    const { id } = await outcome(sending, { find });
    merchant.value = { ...shop, is_gz: 1, gz_id: id };
    toast('关注成功', 1000);
  } else if (await confirm('确定要取消关注吗?')) {
    const find = async () => {
      await find_merchant(merchant_id);
      return !isFollowed();
    };
    await outcome(send('phone/user/delete_follow', { id: shop.gz_id, merchant_id }), { find });
    merchant.value = { ...shop, is_gz: 0, gz_id: 0 };
    toast('取消关注成功', 1000);
  } else return;
  refreshMemberCentre();
});

/** Follows the merchant, or no longer, once the member has confirmed that. */
export const collectionMerchant = () => asMember({ name: 'collectionMerchant' }, () => post_follow());

/** For the guest who has signed in to follow the merchant. What he had followed already stays so. */
export async function resumeFollow(): Promise<void> {
  if (merchant.value && !isFollowed()) await collectionMerchant();
}
