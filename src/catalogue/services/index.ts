/** What stands around the purchase on the product page. */
export { openChat, unseenAnswers } from './chat';
export { CouponRow, resumeCoupon } from './coupons';
export { setProductShare, showShare } from './share';
export { NavigateButton, StoreMap } from './store';
