/** Goods that a store notes as gone out. */
export interface OutputEntry {
  agent_product_id: string;
  product_attribute_ids: '';
  /** Empty where the product has no specifications. */
  product_attribute_names: string;
  product_attribute_stock: number;
  /** When the day begins, in ms. */
  day_time: number;
  product_id: number;
}
