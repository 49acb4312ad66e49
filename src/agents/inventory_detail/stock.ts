/*
 * Loads what a store holds of one product and, in pages, the record of what has gone out of it,
 * both by the id in the page's address. Each answer is joined with a blank through whole before it
 * is handed on.
 */
import { $_GET, askRecord, whole } from 'shell';
import { byOffset, pagedRows } from '../../ui/lists/paged-list';
import { needed } from '../../ui/waiting/needed';
import type { StockDetail } from './output';

export const { id = '' } = $_GET;
/**
 * A 1 gives true. A 0, a missing parameter and text without a leading number give false, as
 * parseInt then yields 0 or NaN.
 */
export const isStore = Boolean(Number.parseInt($_GET.is_retail_store ?? '', 10));

const blank: StockDetail = {
  productId: 0,
  productName: '',
  productStocks: [{ productAttributeNames: '', productAttributeStock: 0 }],
};

export const get_product_detail = needed(async () =>
  whole(blank, await askRecord<StockDetail>('phone/agent/order/agent_product_detail', { id })),
);

export interface OutputRecord {
  /** When the goods went out, in ms. */
  dayTime: number;
  productAttributeNames: string;
  productAttributeStock: number;
}

const blankRecord: OutputRecord = { dayTime: 0, productAttributeNames: '', productAttributeStock: 0 };
const load = byOffset<OutputRecord>('phone/agent/order/store_output_record', () => ({
  agent_product_id: id,
}));

export const get_record = pagedRows(
  async (from, count) => (await load(from, count))?.map((sent) => whole(blankRecord, sent)) ?? [],
  { hasTwins: true },
);

/** Asks for what holds now, once something may have gone out. */
export async function renew(): Promise<void> {
  // Where isStore is false the second entry is plain false, which Promise.all takes as settled, so
  // no record is asked for.
  await Promise.all([get_product_detail.renew(), isStore && get_record.reload()]);
}
