import type { Answers } from '../../answer';
import { offeredCoupons } from '../../data/coupons';
import { counted } from '../../lists';

export const answers: Answers = {
  /** What the mall offers of one type: for products, for shops, or for all of it. */
  'common/find_coupon'({ mall, params }) {
    const type = Number(params.coupon_type);
    return counted(
      offeredCoupons(mall).filter(({ coupon_type }) => coupon_type === type),
      params,
    );
  },
};
