import { asMember, goTo, homePage } from 'shell';
import { type Coupon, targetOf } from '../ui/coupons/coupon';
import { CouponCard } from '../ui/coupons/coupon-card';
import { claim, held, resumeClaim } from '../ui/coupons/held';

export interface CouponForm {
  /** Where coupons are claimed. */
  couponEndpoint: string;
  /** Of the share that is left of a coupon. */
  couponDecimals?: number;
  /** The pictures of shops and coupons come at once, also of those that one sees later. */
  isAtOnce?: true;
}

function addCouponUser(coupon: Coupon, tab: number, endpoint: string): void {
  const id = Number(coupon.id);
  if (held.value.has(id)) openTarget(coupon);
  else asMember({ name: 'addCouponUser', argument: `${id},${tab}` }, () => claim(id, endpoint));
}

/** Goes on where a guest was when he had to sign in. Returns the tab on which the coupon stands. */
export function resumeCoupon({ couponEndpoint }: CouponForm, argument = ''): number {
  const [id = 0, tab = 0] = argument.split(',').map(Number);
  resumeClaim(id, couponEndpoint);
  return tab;
}

/** What the whole mall takes can be spent from the tab that the home page starts with. */
function openTarget(coupon: Coupon): void {
  goTo(targetOf(coupon) ?? (Number(coupon.coupon_type) === 3 ? `index?p=${homePage + 1}` : ''));
}

/** A coupon of the feed on the tab `tab`. */
export const CouponRow = ({ coupon, tab, form }: { coupon: Coupon; tab: number; form: CouponForm }) => (
  <CouponCard
    coupon={coupon}
    decimals={form.couponDecimals}
    isUrgent={form.isAtOnce}
    onUse={() => addCouponUser(coupon, tab, form.couponEndpoint)}
  />
);
