import type { Sale } from './goods';

/** Whether a flash sale sells at this instant, and if not, why. */
export function saleState(
  { qg_start_time = 0, qg_end_time, product_stock }: Sale,
  now: number,
): 'coming' | 'open' | 'soldOut' | 'over' {
  if (now < qg_start_time) return 'coming';
  if (now >= qg_end_time) return 'over';
  return product_stock > 0 ? 'open' : 'soldOut';
}

/** When it changes next by itself: at its start, at its end, or never again. */
export const nextChange = (
  { qg_start_time = 0, qg_end_time }: Pick<Sale, 'qg_start_time' | 'qg_end_time'>,
  now: number,
) => [qg_start_time, qg_end_time].map(Number).find((instant) => now < instant);

/** The part of its goods that is left, in whole per cent. */
export function shareLeft({
  product_sales,
  product_stock,
}: {
  product_sales: number;
  product_stock: number;
}): number {
  const all = Number(product_sales) + Number(product_stock);
  return all > 0 ? Math.floor((product_stock / all) * 100) : 0;
}
