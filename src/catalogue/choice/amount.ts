import { computed, signal } from '@preact/signals';
import { ask, asMember, isOldSession, type Pending, phoneUser, Refusal, toast } from 'shell';
import { inform } from '../../ui/over/dialog';
import type { ProductDetail } from '../records';
import { chosen, stock } from './chosen-values';
import { goodDetails } from './product';

/** How many the shopper would like, and the most that the mall has allowed him. */
const wanted = signal(1);
let allowed = 1;
/** How many he gets: never more than there are, nor than one member may have. */
export const showAmount = computed(() => {
  const limit = goodDetails.value?.product_limit || wanted.value;
  return Math.max(1, Math.min(wanted.value, limit, stock.value.count));
});
export const isAllThereIs = computed(() => showAmount.value >= stock.value.count);

/** Begins anew with an amount that the mall has not judged yet. */
export function setAmount(amount: number): void {
  wanted.value = amount;
  allowed = 1;
}

export function subAmount(): void {
  wanted.value = Math.max(1, showAmount.value - 1);
}

/** Ends when the mall has answered about the last amount. */
let checking: Promise<void> = Promise.resolve();

/** Each tap counts at once. The mall is asked behind it, and for the last amount only. */
export async function addAmount(): Promise<void> {
  const product = goodDetails.value;
  if (!product || isAllThereIs.value) return;
  const amount = showAmount.value + 1;
  const hindrance = whyNot(product, amount);
  if (hindrance) return inform(hindrance);
  wanted.value = amount;
  const check = checking.then(() => checkAmount(product));
  checking = check.catch(() => undefined);
  await check;
}

/** Puts the amount back to what was allowed before when the member may not have as many. He learns why. */
async function checkAmount(product: ProductDetail): Promise<void> {
  const amount = showAmount.value;
  if (amount <= allowed) return;
  const pending = purchase('');
  try {
    await find_product_limit(product, amount);
    allowed = amount;
  } catch (reason) {
    // He has thought better of it meanwhile.
    if (showAmount.value < amount) return checkAmount(product);
    wanted.value = allowed;
    if (isOldSession(reason)) return asMember(pending, () => undefined);
    tellLimit(product, reason);
  }
}

/** Whether the member may buy as many as he sees. If not he learns why. */
export async function mayBuy(product: ProductDetail): Promise<boolean> {
  const amount = showAmount.value;
  await checking;
  if (showAmount.value !== amount) return false;
  const hindrance = whyNot(product, amount);
  try {
    if (hindrance) await inform(hindrance);
    else await find_product_limit(product, amount);
  } catch (reason) {
    tellLimit(product, reason);
    return false;
  }
  return !hindrance;
}

/** What the shopper has chosen, and what for, if he has said so: he finds it again when he has to sign in. */
export const purchase = (type: string): Pending => ({
  name: 'find_product_limit',
  argument: [goodDetails.value?.id, type, showAmount.value, ...chosen.value].join(','),
});

/** Why this member may not buy so many of the product, as far as the page knows; empty when he may. */
export function whyNot({ buy_user, product_limit }: ProductDetail, amount: number): string {
  const member = phoneUser.value;
  const isNew = Number(member?.user_star) === 1;
  if (member && buy_user === 2 && !isNew) return '只有新用户才可以购买此商品！';
  if (member && buy_user === 3 && isNew) return '只有老用户才可以购买此商品！';
  return product_limit && amount > product_limit ? `此产品最多限购${product_limit}件!` : '';
}

/** Has the mall judge the amount by what the member has bought before. */
const find_product_limit = (product: ProductDetail, shop_num: number) =>
  ask('phone/product/find_product_limit', { product_id: product.id, shop_num });

/** Who may have no more at all has them in his cart already, or has still to pay for them. */
function tellLimit({ product_limit }: ProductDetail, reason: unknown): void {
  const isOverLimit = reason instanceof Refusal && reason.status === '101';
  if (!isOverLimit || !product_limit || showAmount.value > 1) throw reason;
  toast(`此产品最多限购${product_limit}件,请到购物车或待付款中购买!`, 3000);
}
