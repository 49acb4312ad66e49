/*
 * Offers a product's coupons: a button names up to three of them and opens a sheet with all, where
 * a member claims them one by one. The button and `resumeCoupon` both go through `open`, which
 * draws the layer and sets the one flag that the sheet follows. Whether a card reads as claimed
 * comes from the coupon itself or from the shared `held` signal, so the cards change as soon as an
 * id is added there.
 */
import './coupons.css';
import { signal } from '@preact/signals';
import { asMember, drawLayer, get_datetime } from 'shell';
import { thresholdText } from '../../ui/coupons/coupon';
import { claim, claiming, held } from '../../ui/coupons/held';
import { Sheet } from '../../ui/over/sheet';
import type { ProductCoupon } from '../records';

const isOpen = signal(false);

/** The product's coupons in a line, which opens them all. Without coupons there is none. */
export function CouponRow({ coupons }: { coupons: ProductCoupon[] }) {
  if (!coupons.length) return null;
  return (
    <button type="button" class="coupon-row" onClick={() => open(coupons)}>
      <span>优惠</span>
      <span class="offers">
        {coupons.slice(0, 3).map(({ id, coupon_money: money, coupon_max_money: from }) => (
          <b key={id}>{from ? `满 ${from} 减 ${money}` : `立减 ${money}`}</b>
        ))}
      </span>
      <span>领券</span>
    </button>
  );
}

function open(coupons: ProductCoupon[]): void {
  drawLayer('coupon-sheet', <CouponSheet coupons={coupons} />);
  isOpen.value = true;
}

/**
 * Either sign is enough: a coupon that arrived with `coupon_count` 0 counts as held once its id is
 * in `held`. The count must be exactly 1.
 */
const isHeld = ({ id, coupon_count }: ProductCoupon) => coupon_count === 1 || held.value.has(id);

/** Shows a member the coupons, with the one that he wanted as a guest among his own. */
export async function resumeCoupon(coupons: ProductCoupon[], id: number): Promise<void> {
  const wanted = coupons.find((coupon) => coupon.id === id);
  // An id that isn't among these coupons opens no sheet and claims nothing.
  if (!wanted) return;
  open(coupons);
  // One that is held already is only shown, not claimed again.
  if (!isHeld(wanted)) await add_coupon_user(wanted);
}

/**
 * `asMember` gets the action as a name and the id as text beside the callback that does the
 * claiming.
 */
const add_coupon_user = ({ id }: ProductCoupon) =>
  asMember({ name: 'add_coupon_user', argument: String(id) }, () => claim(id));

function CouponSheet({ coupons }: { coupons: ProductCoupon[] }) {
  return (
    <Sheet isOpen={isOpen} title="领取优惠券" class="coupon-sheet">
      <ul>
        {coupons.map((coupon) => (
          <CouponCard key={coupon.id} {...coupon} />
        ))}
      </ul>
      <footer>
        <button
          type="button"
          class="button wide"
          onClick={() => {
            isOpen.value = false;
          }}
        >
          完成
        </button>
      </footer>
    </Sheet>
  );
}

/**
 * A type without an entry, such as 1, gets the product wording in the card.
 */
const scopes: Partial<Record<number, string>> = { 2: '店铺优惠券', 3: '全平台优惠券' };

function CouponCard(coupon: ProductCoupon) {
  const { id, coupon_money, coupon_max_money, coupon_type, coupon_type_name } = coupon;
  const isOwn = isHeld(coupon);
  const time = (instant: number) => get_datetime(instant, '.').date6;
  return (
    <li class={`coupon ${isOwn ? 'held' : ''}`}>
      <div class="worth">
        <strong>
          <small>￥</small>
          {coupon_money}
        </strong>
        {thresholdText(coupon_max_money)}
      </div>
      <div class="scope">
        <b>{scopes[coupon_type] ?? '产品优惠券'}</b>
        <span class="two-lines">{`(${coupon_type_name})`}</span>
      </div>
      <button
        type="button"
        class="button soft"
        disabled={isOwn || claiming.value.has(id)}
        onClick={() => add_coupon_user(coupon)}
      >
        {isOwn ? '已领取' : '立即领取'}
      </button>
      <p>{`有效期：${time(coupon.coupon_start_time)}-${time(coupon.coupon_end_time)}`}</p>
    </li>
  );
}
