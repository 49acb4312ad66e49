import './coupon-card.css';
import { get_datetime, goTo } from 'shell';
import { Thumbnail } from '../pictures/thumbnail';
import { type Coupon, leftText, takenShare, targetOf, thresholdText } from './coupon';
import { claiming, held } from './held';

const scopes: Record<number, string | undefined> = { 1: '仅限此产品使用', 3: '全平台可使用' };

const day = (time: number) => get_datetime(time, '.').date1;

/**
 * A coupon in a list (`<ul class="coupon-cards">`). It says what it is for, how long it lasts and how much of it is
 * left. Its button calls `onUse`, also for one that the member holds already.
 */
export function CouponCard({
  coupon,
  onUse,
  decimals,
  isUrgent,
}: {
  coupon: Coupon;
  onUse: () => void;
  /** Of the share that is left; otherwise as many as it has. */
  decimals?: number;
  /** Its picture comes at once, also where one sees it later. */
  isUrgent?: boolean;
}) {
  const { coupon_money, coupon_max_money, coupon_type_name } = coupon;
  const id = Number(coupon.id);
  const isHeld = held.value.has(id);
  const taken = takenShare(coupon.coupon_num, coupon.coupon_use_num);
  const isGone = taken === 100 && !isHeld;
  const target = targetOf(coupon);
  const about = (
    <>
      <Thumbnail src={coupon.coupon_image} size={64} isUrgent={isUrgent} />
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
          {leftText(taken, decimals)}
        </span>
      </span>
    </>
  );
  return (
    <li class={`coupon-card${isHeld ? ' held' : ''}`}>
      {target ? (
        <button type="button" class="about" onClick={() => goTo(target)}>
          {about}
        </button>
      ) : (
        <div class="about">{about}</div>
      )}
      <div class="worth">
        <strong class={String(coupon_money).length > 4 ? 'long' : ''}>
          <small>￥</small>
          {coupon_money}
        </strong>
        <small>{thresholdText(coupon_max_money, '元可使用')}</small>
        <button type="button" class="button soft" disabled={isGone || claiming.value.has(id)} onClick={onUse}>
          {isHeld ? '立即使用' : isGone ? '已领完' : '立即领取'}
        </button>
      </div>
    </li>
  );
}
