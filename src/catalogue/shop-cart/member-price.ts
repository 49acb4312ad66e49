import { inYuan, memberDiscount } from 'shell';
import { goodsTotal, type PricedLine } from '../../checkout/pricing';

/**
 * Nearby shops write the mall's own prices. This says beside them what checkout will take from the member, so that no
 * other amount surprises him there. Empty where it is the same.
 */
export function memberPrice(goods: readonly PricedLine[]): string {
  const [own, listed] = [memberDiscount.value, 100].map((discount) => goodsTotal(goods, discount));
  return own !== undefined && listed !== undefined && own < listed ? `会员价 ￥${inYuan(own)}` : '';
}
