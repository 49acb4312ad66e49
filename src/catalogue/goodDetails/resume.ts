import type { Pending } from 'shell';
import type { ProductDetail } from '../records';
import { openChat, resumeCoupon, showShare } from '../services';
import { collectionGood, collectionMerchant, isCollectionSuccess, merchant } from './product';
import { resumePurchase } from './purchase';

/**
 * Does what a guest wanted to do with the product when he had to sign in. It only adds: a mark that he had already as
 * a member stays. `merchantAsked` ends when the merchant is known, or will not be.
 */
export async function resume(
  { name, argument }: Pending,
  product: ProductDetail,
  merchantAsked: Promise<void>,
): Promise<void> {
  switch (name) {
    case 'find_product_limit':
      return resumePurchase(argument);
    case 'collectionGood':
      return isCollectionSuccess.value ? undefined : collectionGood();
    case 'collectionMerchant':
      await merchantAsked;
      return Number(merchant.value?.is_gz) ? undefined : collectionMerchant();
    case 'openChat':
      await merchantAsked;
      return openChat(product, merchant.value);
    case 'showShare':
      return showShare(product);
    case 'add_coupon_user':
      return resumeCoupon(product.couponUserList, Number(argument));
  }
}
