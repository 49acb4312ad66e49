import type { Coupon } from '../ui/coupons/coupon';
import type { Product } from '../ui/goods/goods';
import type { Authored } from '../ui/pictures/author';
import type { CommentMedia } from '../ui/pictures/comment-media';

export type { Coupon } from '../ui/coupons/coupon';
export type { FlashSaleProduct, Product } from '../ui/goods/goods';

/** An entry of a product's `product_attribute`. */
export interface Attribute {
  id: number;
  key: string;
  value: string;
  /** 1: a row of the parameter table; 2: a value of a specification, with its surcharge. */
  type: number;
  image: string;
  jia_money: number;
}

/** How many pieces are left of one combination, "颜色:红,尺码:L", or of a product without any ("无属性库存"). */
export interface Stock {
  product_attribute_names: string;
  product_attribute_stock: number;
}

/** Where a product can be had at once. */
export interface StorePlace {
  /** Longitude and latitude. */
  anglex: number;
  angley: number;
  province: string;
  city: string;
  region: string;
  agentDetailedAddress: string;
}

/** What a product's page tells about others: who takes part, who bought, and who invited most. */
export interface Activity {
  is_participate: number;
  participate_position: number;
  participateCount: number;
  participateList: { userHead: string; userName: string }[];
  is_purchase_record: number;
  purchase_record_position: number;
  purchaseRecordCount: number;
  purchaseRecordList: { userName: string; createTime: number }[];
  is_invitation_leaderboard: number;
  invitation_leaderboard_position: number;
  invitationLeaderboardList: { user_head: string; user_name: string; product_number: number }[];
}

/** A product in full, as its own page gets it. */
export interface ProductDetail extends Product, Activity {
  /** Markup of the merchant's. */
  product_details: string;
  pro_det_image: { image_url: string }[];
  attributes_image: string;
  hyperlink_url: string;
  hyperlink_image: string;
  merchant_id: number;
  merchant_name: string;
  is_weixin_rz: number;
  product_money: number;
  product_supply_money: number;
  /** 0: buying it brings no red packets. */
  give_own_jf: number;
  share_get_money?: number;
  product_multiple: number;
  product_stock: number;
  /** 0 off the shelf, 2 announced. */
  product_isgrounding: number;
  /** 2 for a flash sale, which lasts from `qg_start_time` to `qg_end_time` (milliseconds). */
  type: number;
  qg_start_time: number;
  qg_end_time: number;
  /** 2: only new members may buy it; 3: only the others. */
  buy_user: number;
  /** The most pieces for one member; 0 for no limit. */
  product_limit: number;
  freight_id: number;
  /** 1: sold by a nearby shop of the mall's own. */
  is_autarky: number;
  is_collection?: number;
  product_attribute: Attribute[];
  productAttributeStock: Stock[];
  member_attribute: { name: string }[];
  productInformat: { id?: number; informatLinkUrl?: string; informatLinkTitle?: string };
  couponUserList: ProductCoupon[];
  qr_code_mould: number;
  is_store_location: number;
  /** Without a shop it is an empty record. */
  userOperatGrade: StorePlace | { anglex?: undefined };
}

/** What a member says about a product that he bought, or about something else that can be commented on. */
export interface Review extends Authored, CommentMedia {
  id: number;
  user_id: number;
  create_time: number;
  /** The specification that he bought, as "name:value" pairs. */
  product_attribute: string;
  comment_content: string;
  /** Stars, 1 to 5. */
  comment_points: number;
  /** 1: the asking member has praised it. */
  is_praise: number;
  false_praise: number;
  /** The merchant's answers. */
  childList: { comment_content: string; user_name?: string }[];
}

/** A nearby shop of the mall's own, as its merchant's record describes it. */
export interface AgentStore extends StorePlace {
  /** The member who owns it. */
  userId: number;
  agentName: string;
  agentAdmin: string;
  agentPhone: string;
  /** The edition of the mall whose columns it uses. */
  paySourceMall: number;
}

/** The shop of a merchant, as others see it. */
export interface Merchant {
  id: number;
  merchant_name: string;
  merchant_logo: string;
  /** A wide picture for the head of its shop. */
  merchant_image: string;
  follow_count_all: number;
  /** Whether the asking member follows it, and by which record. */
  is_gz: number;
  gz_id: number;
  /** Its account in the service chat. */
  service_account: string;
  userOperatGrade: Partial<AgentStore> | null;
}

/** A coupon beside a product, with whether the member holds it already. */
export type ProductCoupon = Coupon & { coupon_count: number };
