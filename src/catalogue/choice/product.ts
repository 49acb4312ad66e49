import { computed, signal } from '@preact/signals';
import { ask, paySourceMall } from 'shell';
import { productQuestion } from '../goodDetails/question';
import { wholeProduct } from '../goodDetails/whole-product';
import type { ProductDetail } from '../records';
import { saleHindrance } from '../sale';

/** The product that is chosen from: the one that the page is about, or in a shop the one whose card was tapped. */
export const goodDetails = signal<ProductDetail | null>(null);

/** The clock of a flash sale. It stands still on other goods. */
export const now = signal(Date.now());
export const hindrance = computed(() => goodDetails.value && saleHindrance(goodDetails.value, now.value));

/** The mall has none for a product that is gone, nor for one that it does not sell to the shopper's place. */
export async function find_product_detail(
  id: string,
  shopper?: Parameters<typeof productQuestion>[2],
): Promise<ProductDetail | null> {
  const product = await ask<ProductDetail | null>(...productQuestion(id, paySourceMall, shopper));
  return product && wholeProduct(product);
}
