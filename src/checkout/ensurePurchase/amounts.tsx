/*
 * Shows how the total comes about, lets the shopper pick a coupon and switch red packets on or
 * off, and ends in the bar that orders. The figures are read from `payable`, while choices are
 * written back through chooseCoupon and switchBoolean. The components keep no amounts of their
 * own, so the rows and the bar show the same bill.
 */
import './amounts.css';
import '../../ui/forms/switch.css';
import { signal } from '@preact/signals';
import { dcmAdd, dcmSub, get_datetime, inYuan, isForAgents } from 'shell';
import { scopeText, thresholdText } from '../../ui/coupons/coupon';
import { Price } from '../../ui/goods/price';
import { Sheet } from '../../ui/over/sheet';
import { askForMissing } from '../../ui/waiting/needed';
import type { FittingCoupon } from '../pricing';
import { chooseCoupon, isPending, listedTotal, memberCoupons, payable, switchBoolean } from './bill';
import { toPayMent } from './place-orders';

/**
 * Shared by the button in Amounts, which sets it, and the sheet, which it opens. It outlives the
 * components: if the bill goes away while the sheet is open, the sheet comes back open with the
 * next bill.
 */
const isChoosingCoupon = signal(false);

/** What the total is made of. */
export function Amounts() {
  // The empty object is needed because taking fields out of a missing value would throw.
  const { bill, way } = payable.value ?? {};
  // Without a bill an empty block holds the place while one is pending; otherwise nothing is
  // shown.
  if (!bill) return isPending.value ? <section class="block waiting" /> : null;
  // Adds the freight entries with dcmAdd, as plain 0.1 + 0.2 would give 0.30000000000000004. An
  // empty list gives 0, which hides the row.
  const freight = bill.freight.reduce(dcmAdd, 0);
  // Can be negative. Listed 100 and goods 90 give 10, shown as 优惠 with −￥10.00; goods 105 give -5,
  // shown as 加价 with +￥5.00. At 0 the row is left out.
  const saved = dcmSub(listedTotal.value, bill.goods);
  return (
    <section class="block amounts">
      <p class="row">
        商品金额
        <span>￥{inYuan(listedTotal.value)}</span>
      </p>
      {saved !== 0 && (
        <p class="row">
          {isForAgents ? '代理价' : way?.title}
          {saved > 0 ? '优惠' : '加价'}
          <Change by={-saved} />
        </p>
      )}
      {freight > 0 && (
        <p class="row">
          运费
          <Change by={freight} />
        </p>
      )}
      {!memberCoupons.answer.value && memberCoupons.isMissing.value && (
        <button type="button" class="row" onClick={askForMissing}>
          优惠券
          <span class="one-line">
            {memberCoupons.refusal.value || '加载失败'} <span class="change">点击重试</span>
          </span>
        </button>
      )}
      {Boolean(memberCoupons.answer.value?.length) && (
        <button
          type="button"
          class="row go"
          onClick={() => {
            isChoosingCoupon.value = true;
          }}
        >
          优惠券
          {bill.coupon ? (
            <span class="one-line">
              {bill.coupon.coupon_name} <Change by={-Number(bill.coupon.coupon_money)} />
            </span>
          ) : (
            <span>暂无可用的优惠券</span>
          )}
        </button>
      )}
      <label class="row">
        红包抵扣
        <span class="packets">
          {bill.packets > 0 && <Change by={-bill.packets} />}
          <input
            type="checkbox"
            role="switch"
            class="switch"
            aria-checked={switchBoolean.value}
            checked={switchBoolean.value}
            onChange={({ currentTarget }) => {
              // Written straight to the bill's signal, which the switch also reads back, so the
              // two can't drift apart.
              switchBoolean.value = currentTarget.checked;
            }}
          />
        </span>
      </label>
      <CouponChooser coupons={bill.coupons} chosen={bill.coupon} />
    </section>
  );
}

/**
 * The sign shows what the amount does to the total. It is printed apart from the number, so
 * Math.abs keeps a second minus out; 0 would get a plus.
 */
const Change = ({ by }: { by: number }) => (
  <span class="change">
    {by < 0 ? '−' : '+'}￥{inYuan(Math.abs(by))}
  </span>
);

/**
 * `chosen` has to be the very object from `coupons`: they are compared by identity, so a copy with
 * the same id would not be marked as in use.
 */
function CouponChooser({ coupons, chosen }: { coupons: FittingCoupon[]; chosen?: FittingCoupon }) {
  const close = () => {
    isChoosingCoupon.value = false;
  };
  // Closes the sheet at once; the row in Amounts follows when the bill names the new coupon.
  const use = ({ id }: FittingCoupon) => {
    chooseCoupon(Number(id));
    close();
  };
  const time = (instant: number) => get_datetime(Number(instant), '.').date6;
  return (
    <Sheet isOpen={isChoosingCoupon} title="使用优惠券" class="coupon-chooser">
      <ul>
        {coupons.map((coupon) => (
          <li key={coupon.id} class={coupon === chosen ? 'chosen' : coupon.isUsable ? '' : 'unusable'}>
            <strong>
              <small>￥</small>
              {coupon.coupon_money}
            </strong>
            <div>
              <b>{thresholdText(coupon.coupon_max_money)}</b>
              <span>
                {scopeText(coupon)}({coupon.coupon_name})
              </span>
              <small>
                有效期: {time(coupon.coupon_start_time)}-{time(coupon.coupon_end_time)}
              </small>
            </div>
            <button
              type="button"
              class="button soft"
              aria-pressed={coupon === chosen}
              disabled={!coupon.isUsable}
              onClick={() => use(coupon)}
            >
              {coupon === chosen ? '使用中' : coupon.isUsable ? '立即使用' : '不可使用'}
            </button>
          </li>
        ))}
      </ul>
      {!coupons.length && <p class="none">暂无可用的优惠券</p>}
      <footer>
        <button type="button" class="button wide" onClick={close}>
          完成
        </button>
      </footer>
    </Sheet>
  );
}

/** The total, and the button that orders. */
export function PayBar() {
  // Undefined while there is no bill, and the total then shows a placeholder. The button is
  // disabled only while toPayMent is busy, so toPayMent can be called without a bill.
  const bill = payable.value?.bill;
  return (
    <footer class="foot-bar pay-bar" aria-busy={isPending.value}>
      <div>
        合计:
        {bill ? <Price amount={bill.total} /> : <i class="unknown" role="status" aria-label="正在计算" />}
        {bill && bill.packetLimit > 0 && (
          <small>
            <span>合计消耗红包: {bill.packetLimit}</span> <span>实际消耗红包: {bill.packets}</span>
          </small>
        )}
      </div>
      <button type="button" class="button" disabled={toPayMent.isBusy.value} onClick={toPayMent}>
        立即付款
      </button>
    </footer>
  );
}
