import './coupon-row.css';
import { signal } from '@preact/signals';
import { ask, get_datetime, goTo, paySourceMall, phoneUser, send, toast } from 'shell';
import type { Coupon } from '../catalogue/records';
import { Picture } from '../ui/picture';
import { leftText, takenShare } from './nearby';

/** The coupons that the member holds and has not used, by their id. */
const held = signal<ReadonlySet<number>>(new Set());
/** The coupon that is being claimed. */
const claiming = signal(0);

export async function getCouponUser(): Promise<void> {
  if (!phoneUser.value) return;
  const question = { x: 0, y: 9999, is_use: 1, pay_source_mall: paySourceMall };
  const coupons = await ask<{ coupon_id: number }[]>('phone/coupon/find_coupon_user', question);
  held.value = new Set(coupons.map(({ coupon_id }) => Number(coupon_id)));
}

export async function addCouponUser(coupon: Coupon): Promise<void> {
  if (held.value.has(coupon.id)) return openTarget(coupon);
  if (claiming.value) return;
  claiming.value = coupon.id;
  try {
    await send('phone/coupon/addCouponUser', { coupon_id: coupon.id });
    held.value = new Set([...held.value, coupon.id]);
    toast('恭喜您，领取优惠券成功！', 1000);
  } finally {
    claiming.value = 0;
  }
}

function targetOf({ coupon_type, coupon_type_id }: Coupon): string | undefined {
  if (coupon_type === 1) return `goodDetails?id=${coupon_type_id}`;
  if (coupon_type === 2) return `store?id=${coupon_type_id}`;
}

function openTarget(coupon: Coupon): void {
  goTo(targetOf(coupon) ?? (coupon.coupon_type === 3 ? 'index' : ''));
}

const scopes: Record<number, string | undefined> = { 1: '仅限此产品使用', 3: '全平台可使用' };

const day = (time: number) => get_datetime(time, '.').date1;

/** A coupon of the feed. It says what it is for, how long it lasts and how much of it is left. */
export function CouponRow({ coupon }: { coupon: Coupon }) {
  const { coupon_money, coupon_max_money, coupon_type_name } = coupon;
  const isHeld = held.value.has(coupon.id);
  const taken = takenShare(coupon.coupon_num, coupon.coupon_use_num);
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
          disabled={claiming.value === coupon.id}
          onClick={() => addCouponUser(coupon)}
        >
          {isHeld ? '立即使用' : '立即领取'}
        </button>
      </div>
    </li>
  );
}
