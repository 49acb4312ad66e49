import type { Pending } from 'shell';
import { arrival } from '../../ui/waiting/needed';
import { resumePurchase } from '../choice/purchase';
import { resumeFollow } from '../merchant';
import type { ProductDetail } from '../records';
import { openChat, resumeCoupon, showShare } from '../services';
import { checkout } from '../shop-cart/cart';
import { showCart } from '../shop-cart/sheet';
import { collectionGood, findSeller, isCollectionSuccess, see, seller } from './product';

/**
 * Does what a guest wanted to do with the product when he had to sign in. It only adds: a mark that he had already as
 * a member stays.
 */
export async function resume({ name, argument }: Pending, product: ProductDetail): Promise<void> {
  switch (name) {
    case 'find_product_limit':
      return see ? undefined : resumePurchase(argument);
    case 'collectionGood':
      return isCollectionSuccess.value ? undefined : collectionGood();
    case 'collectionMerchant':
      await arrival(seller);
      return resumeFollow();
    case 'openChat':
      return openChat(product, findSeller);
    case 'showCart':
      return showCart();
    case 'checkout':
      return checkout();
    case 'showShare':
      return showShare(product);
    case 'add_coupon_user':
      return resumeCoupon(product.couponUserList, Number(argument));
  }
}
