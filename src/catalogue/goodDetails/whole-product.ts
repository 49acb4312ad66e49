import { whole } from '../../shell/server/whole';
import type { RegionRestricted } from '../../shell/values/region';
import type { ProductDetail } from '../records';

/** These stay as they are sent: a list of types, and the freight, without which goods travel free. */
type AsSent = keyof RegionRestricted | 'discount_type' | 'freight_id';

/** What a field is when the mall has nothing for it. The entry of a list says what its entries look like. */
const blank: Omit<Required<ProductDetail>, AsSent> = {
  id: 0,
  product_name: '',
  product_remarks: '',
  product_cover_image: '',
  product_shop_money: Number.NaN,
  product_market_money: 0,
  product_integral: 0,
  is_designat: 0,
  is_self: 0,
  product_saless: 0,
  activity_image: '',
  is_participate: 0,
  participate_position: 0,
  participateCount: 0,
  participateList: [{ userHead: '', userName: '' }],
  is_purchase_record: 0,
  purchase_record_position: 0,
  purchaseRecordCount: 0,
  purchaseRecordList: [{ userName: '', createTime: 0 }],
  is_invitation_leaderboard: 0,
  invitation_leaderboard_position: 0,
  invitationLeaderboardList: [{ user_head: '', user_name: '', product_number: 0 }],
  product_details: '',
  pro_det_image: [{ image_url: '' }],
  attributes_image: '',
  hyperlink_url: '',
  hyperlink_image: '',
  merchant_id: 0,
  merchant_name: '',
  is_weixin_rz: 0,
  product_money: 0,
  product_supply_money: 0,
  give_own_jf: 0,
  share_get_money: 0,
  product_multiple: 0,
  product_stock: 0,
  // On the shelf, unless the mall says otherwise.
  product_isgrounding: 1,
  type: 0,
  qg_start_time: 0,
  qg_end_time: 0,
  buy_user: 0,
  product_limit: 0,
  is_autarky: 0,
  is_collection: 0,
  product_attribute: [{ id: 0, key: '', value: '', type: 0, image: '', jia_money: 0 }],
  productAttributeStock: [{ product_attribute_names: '', product_attribute_stock: 0 }],
  member_attribute: [{ name: '' }],
  productInformat: {},
  couponUserList: [
    {
      id: 0,
      coupon_type: 0,
      coupon_type_id: 0,
      coupon_type_name: '',
      coupon_image: '',
      coupon_money: 0,
      coupon_max_money: 0,
      coupon_start_time: 0,
      coupon_end_time: 0,
      coupon_num: 0,
      coupon_use_num: 0,
      coupon_count: 0,
    },
  ],
  qr_code_mould: 0,
  is_store_location: 0,
  userOperatGrade: {},
};

/** A product with every field that the page reads. */
export const wholeProduct = (sent: ProductDetail): ProductDetail => whole(blank, sent);
