/** What a store has of a product. */
export interface StockDetail {
  productId: number;
  productName: string;
  /** By size, colour and the like; the name is empty where the product has none. */
  productStocks: { productAttributeNames: string; productAttributeStock: number }[];
}

/** Goods that a store notes as gone out. */
export interface OutputEntry {
  agent_product_id: string;
  product_attribute_ids: '';
  product_attribute_names: string;
  product_attribute_stock: number;
  /** When the day begins, in ms. */
  day_time: number;
  product_id: number;
}

/** A row of the form: which of the goods, and how many as it was typed. */
export interface OutputRow {
  names: string;
  number: string;
}

/** What the rows say, of rows with a number; or why it cannot be noted, of the last goods that there are too few of. */
export function readOutput(
  rows: readonly OutputRow[],
  { id, day_time, detail }: { id: string; day_time: number; detail: StockDetail },
): OutputEntry[] | string {
  const entries = rows.flatMap(({ names, number }): OutputEntry[] => {
    const count = Number.parseInt(number, 10);
    if (!(count > 0)) return [];
    return [
      {
        agent_product_id: id,
        product_attribute_ids: '',
        product_attribute_names: names,
        product_attribute_stock: count,
        day_time,
        product_id: detail.productId,
      },
    ];
  });
  const totals = new Map<string, number>();
  for (const { product_attribute_names: names, product_attribute_stock: count } of entries)
    totals.set(names, (totals.get(names) ?? 0) + count);
  let hindrance = entries.length ? '' : '出货量不能为空';
  for (const [names, total] of totals) {
    const held = detail.productStocks.find(({ productAttributeNames }) => productAttributeNames === names);
    const stock = held?.productAttributeStock ?? total;
    if (total <= stock) continue;
    hindrance = `${names || '该产品'}${stock > 0 ? `出货量不能大于${stock}` : '没有出货量了'}`;
  }
  return hindrance || entries;
}
