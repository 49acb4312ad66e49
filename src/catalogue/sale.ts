import { nextChange, saleState } from '../ui/goods/flash-sale';
import { timeTo } from '../ui/texts/time-to';
import type { ProductDetail } from './records';

type FlashSale = Pick<ProductDetail, 'qg_start_time' | 'qg_end_time' | 'product_stock'>;
type OnSale = FlashSale & Pick<ProductDetail, 'product_isgrounding' | 'type'>;

export const isFlashSale = ({ type }: Pick<ProductDetail, 'type'>) => type === 2;

/** Why a product cannot be bought at this instant, as the shopper reads it; empty when it can. */
export function saleHindrance(product: OnSale, now: number): string {
  if (product.product_isgrounding === 0) return '产品已下架';
  if (product.product_isgrounding === 2) return '即将上线';
  if (!isFlashSale(product)) return product.product_stock > 0 ? '' : '产品已售空';
  return { coming: '即将开始', open: '', soldOut: '已抢光', over: '活动已结束' }[saleState(product, now)];
}

/** What the band of a flash sale says, with the time left as long as something is still to come. */
export function saleClock(sale: FlashSale, now: number): { label: string; left?: string } {
  const state = saleState(sale, now);
  if (state === 'soldOut') return { label: '已抢光' };
  if (state === 'over') return { label: '已结束' };
  return {
    label: state === 'open' ? '活动倒计时：' : '即将开始',
    left: timeTo(nextChange(sale, now) ?? now, now),
  };
}
