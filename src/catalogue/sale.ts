import type { ProductDetail } from './records';

type SaleTimes = Pick<ProductDetail, 'qg_start_time' | 'qg_end_time'>;
type OnSale = SaleTimes & Pick<ProductDetail, 'product_isgrounding' | 'type' | 'product_stock'>;

/** Why a product cannot be bought at this instant, as the shopper reads it; empty when it can. */
export function saleHindrance(product: OnSale, now: number): string {
  const { product_isgrounding, qg_start_time, qg_end_time, product_stock } = product;
  const isFlashSale = Number(product.type) === 2;
  if (Number(product_isgrounding) === 0) return '产品已下架';
  if (Number(product_isgrounding) === 2 || (isFlashSale && now < qg_start_time)) return '即将上线';
  if (isFlashSale && now >= qg_end_time) return '活动已结束';
  return Number(product_stock) > 0 ? '' : '产品已售空';
}

/** When a flash sale changes next: its start, its end, or never again. */
export const nextChange = ({ qg_start_time, qg_end_time }: SaleTimes, now: number) =>
  [qg_start_time, qg_end_time].map(Number).find((instant) => now < instant);

/** What the clock of a flash sale shows. Hours go on counting after the first day. */
export function saleClock(sale: SaleTimes, now: number): { label: string; left: string } {
  const isRunning = sale.qg_start_time <= now && now < sale.qg_end_time;
  const seconds = Math.floor(((nextChange(sale, now) ?? now) - now) / 1000);
  const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60];
  return {
    label: isRunning ? '活动倒计时：' : '活动开始倒计时：',
    left: parts.map((part) => String(part).padStart(2, '0')).join(':'),
  };
}
