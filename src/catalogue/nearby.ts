import type { Product } from './records';

/** A shop near the phone, as the mall finds it. */
export interface NearbyShop {
  merchantIds: string;
  userId: number;
  agentLog: string;
  agentName: string;
  agentDesc: string;
  /** Metres. */
  distance: number;
}

/** Goods of an activity nearby come under field names of their own. */
export interface NearbyProduct {
  id: number;
  coverImage: string;
  productCoverImage: string;
  productName: string;
  productRemarks: string;
  productShopMoney: number;
  discountType: string | number;
  productIntegral: number;
  isDesignat: number;
  productSaless: number;
  distance: number;
  activity_image?: string;
}

/** The same as every other product, but for the mark of the mall's own goods, of which nothing is sent. */
export const asProduct = (nearby: NearbyProduct): Product => ({
  id: nearby.id,
  product_name: nearby.productName,
  product_remarks: nearby.productRemarks,
  product_cover_image: nearby.coverImage || nearby.productCoverImage,
  product_shop_money: nearby.productShopMoney,
  product_market_money: 0,
  product_integral: nearby.productIntegral,
  is_designat: nearby.isDesignat,
  discount_type: nearby.discountType,
  product_saless: nearby.productSaless,
  activity_image: nearby.activity_image,
});

/** "1.5 千米" with so many decimals, or "850 米" up to a kilometre. */
export const distanceText = (metres: number, decimals: number) =>
  metres > 1000 ? `${(metres / 1000).toFixed(decimals)} 千米` : `${Math.floor(metres) || 0} 米`;
