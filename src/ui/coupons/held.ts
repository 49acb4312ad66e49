import { signal } from '@preact/signals';
import { askList, ignoreRefusal, paySourceMall, phoneUser, send, toast } from 'shell';
import { outcome } from '../outcome';

/** The coupons that the member holds and has not used, and those that he is claiming, by their id. */
export const held = signal<ReadonlySet<number>>(new Set());
export const claiming = signal<ReadonlySet<number>>(new Set());

export async function getCouponUser(): Promise<void> {
  if (!phoneUser.value) return;
  const before = held.value;
  const question = { x: 0, y: 9999, is_use: 1, pay_source_mall: paySourceMall };
  const coupons = await askList<{ coupon_id: number }>('phone/coupon/find_coupon_user', question);
  // The answer may be older than a claim.
  const claimed = [...held.value].filter((id) => !before.has(id));
  held.value = new Set([...coupons.map(({ coupon_id }) => Number(coupon_id)), ...claimed]);
}

/** Takes a coupon for the member. The home page has an endpoint of its own for it. */
export async function claim(id: number, endpoint = 'phone/coupon/add_coupon_user'): Promise<void> {
  if (claiming.value.has(id)) return;
  claiming.value = new Set([...claiming.value, id]);
  try {
    const isHeld = async () => {
      await getCouponUser();
      return held.value.has(id);
    };
    await outcome(send(endpoint, { coupon_id: id }), { find: isHeld });
    held.value = new Set([...held.value, id]);
    toast('恭喜您，领取优惠券成功！', 1000);
  } finally {
    claiming.value = new Set([...claiming.value].filter((other) => other !== id));
  }
}

/** Claims what a guest wanted, now that he is a member, unless he has had it all the time. */
export async function resumeClaim(id: number, endpoint?: string): Promise<void> {
  await getCouponUser().catch(ignoreRefusal);
  if (!held.value.has(id)) await claim(id, endpoint);
}
