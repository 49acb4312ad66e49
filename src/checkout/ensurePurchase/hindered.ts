import {
  $_GET,
  askRecord,
  asList,
  ignoreRefusal,
  isOldSession,
  isSoldIn,
  type Refusal,
  type RegionRestricted,
  send,
} from 'shell';
import { answerTo, inform } from '../../ui/over/dialog';
import { toOrders } from '../../ui/payment/orders';
import type { MerchantGroup } from '../temporary-order';
import { toAddresses, userAddress } from './address';
import { distributionMode, modes } from './delivery';
import { giveUp, lines, productIds } from './goods';

const backToGoods = { name: $_GET.cart ? '返回购物车' : '返回商品', follow: giveUp };

/**
 * Whether rows of the cart that are about to be ordered have gone, or have another number of pieces. Then they may have
 * been ordered on another page or phone.
 */
export async function hasCartChanged(): Promise<boolean> {
  const wanted = lines.value.filter(({ id }) => id);
  if (!wanted.length) return false;
  try {
    // A nearby shop has a cart of its own.
    const groups = await send('phone/user/find_shop_car', { mall_merchant_id: $_GET.mid });
    const rows = asList<MerchantGroup>(groups).flatMap(({ product_list }) => product_list);
    const numbers = new Map(rows.map(({ id, product_number }) => [id, Number(product_number)]));
    return wanted.some(({ id, product_number }) => numbers.get(id) !== product_number);
  } catch (reason) {
    if (isOldSession(reason)) throw reason;
    // The mall looks at them once more as it places the orders.
    ignoreRefusal(reason);
    return false;
  }
}

export async function tellCartChanged(): Promise<void> {
  const toCart = await answerTo('购物车里的商品已有变化，可能已经下过单', {
    yes: backToGoods.name,
    no: '知道了',
    other: { name: '查看订单', follow: () => toOrders('all') },
  });
  if (toCart) giveUp();
}

/** By such words the mall says that it has not looked at the order. */
const isBusy = (words: string) => /系统|繁忙|频繁|过快|稍[后候]/.test(words);

/**
 * What the shopper reads when the mall has refused to place the orders, though nothing on the page has changed: to try
 * again would not help. Nothing where it may.
 */
export async function explanationOf({ message }: Refusal): Promise<(() => Promise<void>) | undefined> {
  if (await hasCartChanged()) return tellCartChanged;
  if (isBusy(message)) return undefined;
  if (await areSoldElsewhere()) return () => inform(message, { name: '更换收货地址', follow: toAddresses });
  return () => inform(`${message}。商品可能已有变化，请返回查看`, backToGoods);
}

/** Whether some of the goods are not sold to the address. What a store hands out has no way to go. */
async function areSoldElsewhere(): Promise<boolean> {
  const { province_code, city_code } = userAddress.value ?? {};
  if (!province_code || !city_code || distributionMode.value === modes.pickUp) return false;
  const place = { provinceCode: String(province_code), cityCode: String(city_code) };
  const products = await Promise.all(
    [...new Set(productIds)].map((id) =>
      askRecord<RegionRestricted>('common/find_product_detail', { id }).catch(ignoreRefusal),
    ),
  );
  return products.some((product) => product && !isSoldIn(product, place));
}
