/*
 * Serves the page of a product and of a shop, keeps the cart, and records what a member likes,
 * follows and has looked at. Pages open to anyone use visitor, which may give nobody, while the
 * cart and the marks ask for member. Ids and counts from the phone pass through productOf and
 * countOf, which refuse what is unknown or not a positive whole number, before the purchase rules
 * or the cart see them. Views, followed shops and favourite goods are all added by withMark.
 */
import { isSoldIn } from '../../../src/shell/values/region';
import { type Answers, Reply, refuse } from '../../answer';
import {
  addToCart,
  type CartLine,
  cartLines,
  checkLimit,
  checkPurchase,
  removeFromCart,
  setCartNumber,
} from '../../data/carts';
import { couponsFor } from '../../data/coupons';
import type { Mark } from '../../data/members';
import { badgeOf, type Product } from '../../data/products';
import { recordsOf } from '../../fields';
import type { Mall } from '../../mall';

export const answers: Answers = {
  /** Nothing for a product that is gone, or not sold where the shopper is. */
  'common/find_product_detail'({ mall, params, visitor }) {
    const product = mall.products.get(Number(params.id));
    const { provinceCode, cityCode } = params;
    // The region is tested only when both codes are present; without them the product is shown
    // wherever the shopper is.
    if (!product || (provinceCode && cityCode && !isSoldIn(product, { provinceCode, cityCode }))) return null;
    const member = visitor();
    // Looking at a product is what writes the trail, so this read changes the member. It comes
    // after the early return, and goods that were not shown leave no view.
    if (member) member.trail = withMark(member.trail, product.id);
    return {
      ...product,
      activity_image: badgeOf(product),
      is_collection: member?.favorites.some(({ obj_id }) => obj_id === product.id) ? 1 : 0,
      couponUserList: couponsFor(mall, product, member),
    };
  },

  'common/find_merchant'({ mall, params, visitor }) {
    const merchant = mall.merchants.get(Number(params.id)) ?? refuse('店铺不存在');
    const follow = visitor()?.follows.find(({ obj_id }) => obj_id === merchant.id);
    const { store, ...own } = merchant;
    // gz_id is the id of the mark, not of the shop, because delete_follow looks for the mark; 0
    // means not followed. The store leaves the merchant's own fields and goes out as
    // userOperatGrade, empty where there is none.
    return { ...own, is_gz: follow ? 1 : 0, gz_id: follow?.id ?? 0, userOperatGrade: store ?? {} };
  },

  'phone/product/find_product_limit'({ mall, params, visitor }) {
    checkLimit(mall, visitor(), productOf(mall, params.product_id), countOf(params.shop_num));
  },

  'phone/user/find_isxg'({ mall, params, member }) {
    const own = member();
    for (const { product_list } of recordsOf<{ product_list: WantedLine[] }>(params.inventoryArr)) {
      for (const { product_id, product_name, product_number, product_attribute_names = '' } of product_list) {
        // The name the phone sent serves the refusal alone, so that the shopper learns which line
        // of his order is gone.
        const product = productOf(mall, product_id, product_name);
        checkPurchase(own, product, product_attribute_names, countOf(product_number));
      }
    }
  },

  'phone/user/add_shop_car'({ mall, params, member }) {
    const own = member();
    const product = productOf(mall, params.product_id);
    const count = countOf(params.product_number);
    // Must precede addToCart: a refusal here leaves the cart as it was.
    checkPurchase(own, product, params.product_attribute_names ?? '', count);
    addToCart(mall, own, product, params.attribute_ids ?? '', count);
  },

  'phone/user/find_shop_car'({ mall, params, member }) {
    // A missing shop means 0, so a request without one sees only the rows whose mall_merchant_id
    // is 0.
    const shop = Number(params.mall_merchant_id ?? 0);
    const rows = cartLines(mall, member()).filter(({ mall_merchant_id }) => mall_merchant_id === shop);
    // The total counts cart rows, not the merchants they are grouped under.
    return new Reply(byMerchant(rows), { total: rows.length });
  },

  'phone/user/update_shop_car'({ mall, params, member }) {
    const own = member();
    for (const { id, product_number } of recordsOf<{ id: number; product_number: number }>(
      params.id_number,
    )) {
      // countOf refuses 0, so a row cannot be removed by setting its number; that is what
      // delete_shop_car is for.
      setCartNumber(mall, own, Number(id), countOf(product_number));
    }
  },

  'phone/user/delete_shop_car'({ mall, params, member }) {
    removeFromCart(mall, member(), (params.id ?? '').split(',').map(Number));
  },

  'phone/user/add_favorite'({ mall, params, member }) {
    const own = member();
    // Type 3 is a video, whose set of members is kept on the article; adding twice changes
    // nothing. Goods become marks on the member, and liking one again moves it to the front.
    if (params.obj_type === '3') keepersOf(mall, params.obj_id).add(own.id);
    else own.favorites = withMark(own.favorites, productOf(mall, params.obj_id).id);
  },

  'phone/user/delete_favorite'({ mall, params, member }) {
    const own = member();
    if (params.obj_type === '3') keepersOf(mall, params.obj_id).delete(own.id);
    else own.favorites = own.favorites.filter(({ obj_id }) => obj_id !== Number(params.obj_id));
  },

  'phone/user/add_follow'({ mall, params, member }) {
    const own = member();
    const merchant = mall.merchants.get(Number(params.merchant_id)) ?? refuse('店铺不存在');
    own.follows = withMark(own.follows, merchant.id);
    // Relies on withMark putting the new mark first; the phone gets its id, which delete_follow
    // needs.
    return own.follows[0];
  },

  'phone/user/delete_follow'({ params, member }) {
    const own = member();
    const rest = own.follows.filter(({ id }) => id !== Number(params.id));
    if (rest.length === own.follows.length) refuse('您还没有关注此店铺');
    own.follows = rest;
  },
};

interface WantedLine {
  product_id: number;
  product_name?: string;
  product_number: number;
  product_attribute_names?: string;
}

/** The mall has no name for what is gone; whoever asks may know it still. */
const productOf = (mall: Mall, id?: string | number, name = '商品'): Product =>
  mall.products.get(Number(id)) ?? refuse(`${name}不存在或已下架`);

/** The members who have a video among their favourites, which are no list of goods. */
const keepersOf = (mall: Mall, id?: string): Set<number> =>
  mall.articles.find((article) => article.type === 2 && article.id === Number(id))?.keptBy ??
  refuse('视频不存在或已删除');

/**
 * Missing text becomes NaN and is refused, as are 0, negative numbers and fractions such as 1.5.
 */
function countOf(text?: string | number): number {
  const count = Number(text);
  return Number.isInteger(count) && count > 0 ? count : refuse('商品数量不正确');
}

/** The rows by merchant, both in the order of the cart. */
function byMerchant(rows: CartLine[]) {
  // A map keeps the place of a key's first appearance, so a merchant stands where his first row
  // is, even if his rows are scattered through the cart.
  const merchants = new Map(rows.map(({ merchant_id, merchant_name }) => [merchant_id, merchant_name]));
  return [...merchants].map(([merchant_id, merchant_name]) => ({
    merchant_id,
    merchant_name,
    product_list: rows.filter((row) => row.merchant_id === merchant_id),
  }));
}

/** A member's marks with this one first. */
function withMark(marks: Mark[], obj_id: number): Mark[] {
  // One above the highest id in use, counted before the old mark for the same object is dropped:
  // marks 4 and 2 give 5, and an empty list gives 1 thanks to the 0. Marking something again thus
  // replaces its mark with one that has a new id and time, and no object appears twice.
  const id = Math.max(0, ...marks.map((mark) => mark.id)) + 1;
  return [{ id, obj_id, create_time: Date.now() }, ...marks.filter((mark) => mark.obj_id !== obj_id)];
}
