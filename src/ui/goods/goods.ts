import type { RegionRestricted } from '../../shell/values/region';

/** A product as the mall's lists send it. */
export interface Product extends RegionRestricted {
  id: number;
  product_name: string;
  product_remarks: string;
  product_cover_image: string;
  /** The mall price, and the struck one. */
  product_shop_money: number;
  product_market_money: number;
  /** The red packets that a purchase may consume; `is_designat` 1: the price shown is the one less these. */
  product_integral: number;
  is_designat: number;
  discount_type: string | number;
  /** 1 for goods that the mall sells itself. Some lists don't say it. */
  is_self?: number;
  /** How many people bought it. */
  product_saless: number;
  activity_image?: string;
  /** Stands below the pictures on the product's page. */
  attributes_image?: string;
  /** 2 for a flash sale. */
  type?: number;
}

/** When a flash sale lasts, in milliseconds, and the pieces left. Where no start is sent it has begun. */
export interface Sale {
  qg_start_time?: number;
  qg_end_time: number;
  product_stock: number;
}

/** A product as the flash sales send it, with the pieces sold. */
export interface FlashSaleProduct extends Product, Sale {
  product_sales: number;
}
