/*
 * Lists a member's favourites, followed shops and viewed goods, and removes single views. A mark
 * holds only the id of its object, so each list looks up the current product or merchant and
 * silently leaves out what is gone. The totals therefore count what can still be shown, in the
 * order the marks are kept.
 */
import { type Answers, refuse } from '../../answer';
import { listed } from '../../data/products';
import { counted } from '../../lists';

/** What a member keeps: goods that he likes, shops that he follows, and goods that he looked at. */
export const answers: Answers = {
  'phone/user/find_favorite'({ mall, params, member }) {
    const products = member().favorites.map(({ obj_id }) => mall.products.get(obj_id));
    return counted(
      products.flatMap((product) => (product ? [listed(product)] : [])),
      params,
    );
  },

  'phone/user/find_follow'({ mall, params, member }) {
    const follows = member().follows.flatMap(({ id, obj_id, create_time }) => {
      const merchant = mall.merchants.get(obj_id);
      if (!merchant) return [];
      const { merchant_name, merchant_logo } = merchant;
      return [{ id, merchant_id: obj_id, merchant_name, merchant_logo, create_time }];
    });
    return counted(follows, params);
  },

  'phone/user/find_user_trail'({ mall, params, member }) {
    const trail = member().trail.flatMap(({ id, obj_id, create_time }) => {
      const product = mall.products.get(obj_id);
      // The mark's id is written after the spread and replaces the product's, because deleting a
      // view goes by mark; the product's own id travels as product_id.
      return product ? [{ ...listed(product), id, product_id: obj_id, create_time }] : [];
    });
    return counted(trail, params);
  },

  'phone/user/delete_user_trail'({ params, member }) {
    const own = member();
    const rest = own.trail.filter(({ id }) => id !== Number(params.id));
    // An unchanged length means that no mark had this id, so the request is refused and the trail
    // is not replaced.
    if (rest.length === own.trail.length) refuse('浏览记录不存在');
    own.trail = rest;
  },
};
