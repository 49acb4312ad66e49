import { computed, signal } from '@preact/signals';
import {
  $_GET,
  ask,
  askRecord,
  asMember,
  paySourceMall,
  phoneUser,
  send,
  stored,
  toast,
  unlessSilent,
} from 'shell';
import { refreshMemberCentre } from '../../account/member-centre';
import { confirm } from '../../ui/dialog';
import { nextChange } from '../../ui/flash-sale';
import { oneAtATime } from '../../ui/one-at-a-time';
import type { Merchant, ProductDetail } from '../records';
import { isFlashSale, saleHindrance } from '../sale';
import { chosenPlace, productQuestion } from './question';
import { sideQuestion } from './side-question';
import { wholeProduct } from './whole-product';

/** The raw text of the address: a product that does not exist is the mall's to answer for. */
export const goodId = $_GET.id ?? '';
/** With `see` the product can be looked at only. */
export const see = Boolean(Number.parseInt($_GET.see ?? '', 10));

export const goodDetails = signal<ProductDetail | null>(null);
/** Why there is no product on the screen, once that is known. */
export const problem = signal<'' | 'gone' | 'soldElsewhere' | 'unanswered'>('');
export const isCollectionSuccess = signal(false);

/** The clock of a flash sale. It stands still on other goods. */
export const now = signal(Date.now());
export const hindrance = computed(() => goodDetails.value && saleHindrance(goodDetails.value, now.value));

/** Fetches the product and shows it. Resolves with nothing when there is none to show. */
export async function getGoodDetails(): Promise<ProductDetail | null> {
  problem.value = '';
  try {
    const place = chosenPlace(stored);
    const product = await find_product_detail({ member: phoneUser.value, place });
    if (product) showProduct(product);
    else problem.value = place && (await find_product_detail()) ? 'soldElsewhere' : 'gone';
    return product;
  } catch (reason) {
    if (!goodDetails.value) problem.value = 'unanswered';
    throw reason;
  }
}

/** The mall has none for a product that is gone, nor for one that it does not sell to the shopper's place. */
async function find_product_detail(
  shopper?: Parameters<typeof productQuestion>[2],
): Promise<ProductDetail | null> {
  const product = await ask<ProductDetail | null>(...productQuestion(goodId, paySourceMall, shopper));
  return product && wholeProduct(product);
}

function showProduct(product: ProductDetail): void {
  // The service chat opens with the product that the member saw last.
  stored.set('source_product', { product_name: product.product_name, product_id: product.id });
  isCollectionSuccess.value = Boolean(product.is_collection);
  now.value = Date.now();
  goodDetails.value = product;
  if (isFlashSale(product)) set_saleTime(product);
}

let ticking = 0;

/** Lets the clock of a flash sale run, and fetches the product anew at the instant when the sale starts or ends. */
function set_saleTime(sale: ProductDetail): void {
  clearTimeout(ticking);
  const change = nextChange(sale, now.value);
  if (!change) return;
  const tick = () => {
    now.value = Date.now();
    if (now.value >= change) getGoodDetails().catch(unlessSilent);
    else ticking = window.setTimeout(tick, (change - now.value) % 1000 || 1000);
  };
  tick();
}

/** Who sells the product. */
export const {
  answer: merchant,
  get: getMerchant,
  Missing: NoMerchant,
} = sideQuestion(() =>
  askRecord<Merchant>('common/find_merchant', {
    id: goodDetails.value?.merchant_id,
    user_id: phoneUser.value?.user_id,
    pay_source_mall: paySourceMall,
  }),
);

/** Marks are set and taken back one at a time. */
const marking = oneAtATime((step: () => Promise<void>) => step());

export function collectionGood(): Promise<void> {
  return asMember({ name: 'collectionGood' }, () =>
    marking(async () => {
      const isKept = isCollectionSuccess.value;
      const favorite = { obj_id: Number.parseInt(goodId, 10), obj_type: 1 };
      await send(`phone/user/${isKept ? 'delete' : 'add'}_favorite`, favorite);
      isCollectionSuccess.value = !isKept;
      toast(isKept ? '取消收藏商品成功' : '收藏商品成功', 1000);
      refreshMemberCentre();
    }),
  );
}

export function collectionMerchant(): Promise<void> {
  return asMember({ name: 'collectionMerchant' }, () =>
    marking(async () => {
      const shop = merchant.value;
      if (!shop) return;
      const merchant_id = shop.id;
      if (!Number(shop.is_gz)) {
        const follow = await send<{ id: number }>('phone/user/add_follow', { merchant_id });
        merchant.value = { ...shop, is_gz: 1, gz_id: follow.id };
        toast('关注成功', 1000);
        refreshMemberCentre();
      } else if (await confirm('确定要取消关注吗?')) {
        await send('phone/user/delete_follow', { id: shop.gz_id, merchant_id });
        merchant.value = { ...shop, is_gz: 0, gz_id: 0 };
        toast('取消关注成功', 1000);
      }
    }),
  );
}
