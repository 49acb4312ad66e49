import { signal } from '@preact/signals';
import {
  $_GET,
  asMember,
  ignoreRefusal,
  phoneUser,
  send,
  stored,
  toast,
  unlessSilent,
  wordsInPlace,
} from 'shell';
import { refreshMemberCentre } from '../../account/member-centre';
import { nextChange } from '../../ui/goods/flash-sale';
import { oneAtATime } from '../../ui/one-at-a-time';
import { outcome } from '../../ui/outcome';
import { needed } from '../../ui/waiting/needed';
import { find_product_detail, goodDetails, now } from '../choice/product';
import { find_merchant, merchant } from '../merchant';
import type { Merchant, ProductDetail } from '../records';
import { isFlashSale } from '../sale';
import { chosenPlace } from './question';

/** The raw text of the address: a product that does not exist is the mall's to answer for. */
export const goodId = $_GET.id ?? '';
/** With `see` the product can be looked at only. */
export const see = Boolean(Number.parseInt($_GET.see ?? '', 10));

/** Why there is no product on the screen, once that is known. */
export const problem = signal<'' | 'gone' | 'soldElsewhere' | 'unanswered'>('');
/** The mall's own words, where it has refused to show the product. */
export const refusal = signal('');
export const isCollectionSuccess = signal(false);

/** Fetches the product and shows it. Resolves with nothing when there is none to show. */
export async function getGoodDetails(): Promise<ProductDetail | null> {
  problem.value = '';
  try {
    const place = chosenPlace(stored);
    const product = await find_product_detail(goodId, { member: phoneUser.value, place });
    if (product) showProduct(product);
    else {
      problem.value = place && (await find_product_detail(goodId)) ? 'soldElsewhere' : 'gone';
      goodDetails.value = null;
    }
    return product;
  } catch (reason) {
    if (goodDetails.value) throw reason;
    refusal.value = wordsInPlace(reason);
    problem.value = 'unanswered';
    // The page says it in place of the product.
    if (!refusal.value) unlessSilent(reason);
    return null;
  }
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
    if (now.value < change) {
      ticking = window.setTimeout(tick, (change - now.value) % 1000 || 1000);
      return;
    }
    getGoodDetails().catch((reason) => {
      ignoreRefusal(reason);
      // Everybody asks at this instant, so the mall may be busy.
      ticking = window.setTimeout(tick, 2000);
    });
  };
  tick();
}

/** Who sells the product. */
export const seller = needed(() => find_merchant(goodDetails.value?.merchant_id));

/** The same for a tap, also where the question is still on its way or has brought no answer. */
export async function findSeller(): Promise<Merchant | null> {
  if (!merchant.value) await seller.ask();
  return merchant.value;
}

const mark = oneAtATime(async () => {
  const isKept = isCollectionSuccess.value;
  const favorite = { obj_id: Number.parseInt(goodId, 10), obj_type: 1 };
  const hasChanged = async () => {
    await getGoodDetails();
    return isCollectionSuccess.value !== isKept;
  };
  await outcome(send(`phone/user/${isKept ? 'delete' : 'add'}_favorite`, favorite), { find: hasChanged });
  isCollectionSuccess.value = !isKept;
  toast(isKept ? '取消收藏商品成功' : '收藏商品成功', 1000);
  refreshMemberCentre();
});

export const collectionGood = () => asMember({ name: 'collectionGood' }, () => mark());
