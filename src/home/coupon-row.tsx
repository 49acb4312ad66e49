import './coupon-row.css';
import { signal } from '@preact/signals';
import {
  askList,
  asMember,
  get_datetime,
  goTo,
  homePage,
  ignoreRefusal,
  paySourceMall,
  phoneUser,
  send,
  toast,
} from 'shell';
import type { Coupon } from '../catalogue/records';
import { Picture } from '../ui/picture';
import { leftText, takenShare } from './nearby';

/** The coupons that the member holds and has not used, and those that he is claiming, by their id. */
const held = signal<ReadonlySet<number>>(new Set());
const claiming = signal<ReadonlySet<number>>(new Set());

export async function getCouponUser(): Promise<void> {
  if (!phoneUser.value) return;
  const before = held.value;
  const question = { x: 0, y: 9999, is_use: 1, pay_source_mall: paySourceMall };
  const coupons = await askList<{ coupon_id: number }>('phone/coupon/find_coupon_user', question);
  // The answer may be older than a claim.
  const claimed = [...held.value].filter((id) => !before.has(id));
  held.value = new Set([...coupons.map(({ coupon_id }) => Number(coupon_id)), ...claimed]);
}

export function addCouponUser(coupon: Coupon, tab: number): void {
  const id = Number(coupon.id);
  if (held.value.has(id)) openTarget(coupon);
  else asMember({ name: 'addCouponUser', argument: `${id},${tab}` }, () => claim(id));
}

async function claim(id: number): Promise<void> {
  if (claiming.value.has(id)) return;
  claiming.value = new Set([...claiming.value, id]);
  try {
    await send('phone/coupon/addCouponUser', { coupon_id: id });
    held.value = new Set([...held.value, id]);
    toast('恭喜您，领取优惠券成功！', 1000);
  } finally {
    claiming.value = new Set([...claiming.value].filter((other) => other !== id));
  }
}

/**
 * Claims what a guest wanted, now that he is a member, unless he has had it all the time. Returns the tab on which the
 * coupon stands.
 */
export function resumeClaim(argument = ''): number {
  const [id = 0, tab = 0] = argument.split(',').map(Number);
  getCouponUser()
    .catch(ignoreRefusal)
    .then(() => (held.value.has(id) ? undefined : claim(id)));
  return tab;
}

function targetOf({ coupon_type, coupon_type_id }: Coupon): string | undefined {
  if (Number(coupon_type) === 1) return `goodDetails?id=${coupon_type_id}`;
  if (Number(coupon_type) === 2) return `store?id=${coupon_type_id}`;
}

/** What the whole mall takes can be spent from the tab that the home page starts with. */
function openTarget(coupon: Coupon): void {
  goTo(targetOf(coupon) ?? (Number(coupon.coupon_type) === 3 ? `index?p=${homePage + 1}` : ''));
}

const scopes: Record<number, string | undefined> = { 1: '仅限此产品使用', 3: '全平台可使用' };

const day = (time: number | string) => get_datetime(Number(time), '.').date1;

/** A coupon of the feed on the tab `tab`. It says what it is for, how long it lasts and how much of it is left. */
export function CouponRow({ coupon, tab }: { coupon: Coupon; tab: number }) {
  const { coupon_money, coupon_max_money, coupon_type_name } = coupon;
  const id = Number(coupon.id);
  const isHeld = held.value.has(id);
  const taken = takenShare(coupon.coupon_num, coupon.coupon_use_num);
  const isGone = taken === 100 && !isHeld;
  const target = targetOf(coupon);
  const about = (
    <>
      <Picture src={coupon.coupon_image} width={64} height={64} />
      <span>
        <b class="name">{coupon_type_name}</b>
        <small>( {scopes[coupon.coupon_type] ?? '仅限此店铺使用'} )</small>
        <small>
          使用期限：
          <br />
          {day(coupon.coupon_start_time)}-{day(coupon.coupon_end_time)}
        </small>
        <span class="left">
          <i>
            <i style={{ width: `${taken}%` }} />
          </i>
          {leftText(taken)}
        </span>
      </span>
    </>
  );
  return (
    <li class={`home-coupon${isHeld ? ' held' : ''}`}>
      {target ? (
        <button type="button" class="about" onClick={() => goTo(target)}>
          {about}
        </button>
      ) : (
        <div class="about">{about}</div>
      )}
      <div class="worth">
        <strong>
          <small>￥</small>
          {coupon_money}
        </strong>
        <small>{coupon_max_money > 0 ? `满${coupon_max_money}元可使用` : '无门槛'}</small>
        <button
          type="button"
          class="button"
          disabled={isGone || claiming.value.has(id)}
          onClick={() => addCouponUser(coupon, tab)}
        >
          {isHeld ? '立即使用' : isGone ? '已领完' : '立即领取'}
        </button>
      </div>
    </li>
  );
}
