/*
 * Shows the seller with buttons to follow him and to enter his shop. It joins two signals that are
 * filled one after the other, the product first and then its merchant, and draws the box only when
 * both are there.
 */
import { goTo } from 'shell';
import { Picture } from '../../ui/pictures/picture';
import { Missing } from '../../ui/waiting/needed';
import { goodDetails } from '../choice/product';
import { collectionMerchant, isFollowed, merchant } from '../merchant';
import { seller } from './product';

/** Who sells the product, and the way to his shop. */
export function MerchantBox() {
  const product = goodDetails.value;
  const shop = merchant.value;
  // Until both are there nothing is drawn, unless the question for the seller is marked as
  // missing.
  if (!product || !shop) return seller.isMissing.value ? <Missing of={seller} /> : null;
  // Shop 7 with user 3 gives 'offlineStore?mid=7&uid=3' if is_autarky is 1, and otherwise
  // 'store?id=7'.
  const address =
    product.is_autarky === 1
      ? `offlineStore?mid=${shop.id}&uid=${shop.userOperatGrade?.userId ?? ''}`
      : `store?id=${shop.id}`;
  return (
    <section class="block merchant-box">
      <Picture src={shop.merchant_logo} width={50} height={50} />
      <h2>
        {shop.merchant_name}
        {product.is_weixin_rz === 1 && <small>微信认证</small>}
      </h2>
      <button type="button" class="button soft grey" aria-pressed={isFollowed()} onClick={collectionMerchant}>
        {isFollowed() ? '已关注' : '关注店铺'}
      </button>
      <button type="button" class="button soft" onClick={() => goTo(address)}>
        进入店铺
      </button>
    </section>
  );
}
