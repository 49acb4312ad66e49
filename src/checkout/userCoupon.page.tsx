/*
 * Shows the coupons a member has taken under three tabs: unused, used and expired. One list per
 * tab is made at load from the entries of slide_key, and a tab's place in that array also picks
 * its list and decides how its tickets look. A single clock signal, moved by one timer while the
 * page is mounted, feeds the remaining time on the tickets.
 */
import { signal, useComputed } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import { $_GET, goTo, Nothing, pageTitle, ready, set_header, show, whenShown } from 'shell';
import { scopeText, targetOf, thresholdText } from '../ui/coupons/coupon';
import { ListBox } from '../ui/lists/list-box';
import { byOffset, pagedRows } from '../ui/lists/paged-list';
import { Tabs } from '../ui/lists/tabs';
import { remembered } from '../ui/remembered';
import type { MemberCoupon } from './pricing';
import { timeLeft } from './time-left';

/** A coupon that the member has taken, used or not. */
interface OwnCoupon extends MemberCoupon {
  coupon_type_name: string;
  /** 1 not used, 2 used. */
  is_use: number;
}

/**
 * The order counts: `unused` and `expired` are places in this array, and so is `tab` in the
 * address. Unused and expired coupons both have is_use 1, and only nowtime sets the two queries
 * apart. As `fields` is a function, the time is read at its call and not once at load.
 */
const slide_key = [
  { name: '未使用', fields: () => ({ is_use: 1 }) },
  { name: '已使用', fields: () => ({ is_use: 2 }) },
  { name: '已过期', fields: () => ({ is_use: 1, nowtime: Date.now() }) },
];
const unused = 0;
const expired = 2;

const wanted = Number.parseInt($_GET.tab ?? '', 10);
/**
 * Without a tab in the address `wanted` is NaN, which finds no entry, just as 7 finds none; both
 * fall back to the unused tab.
 */
const tab = remembered('tab', slide_key[wanted] ? wanted : unused);
const coupons = slide_key.map(({ fields }) =>
  pagedRows(byOffset<OwnCoupon>('phone/coupon/find_coupon_user', fields)),
);
const now = signal(Date.now());

ready(() => {
  pageTitle.value = '我的优惠券';
  // The host that has opened the page draws a bar of its own.
  if (!$_GET.wxapp) set_header('userCoupon', '我的优惠券');
  show(<OwnCoupons />);
  // He may have taken or used one meanwhile.
  whenShown(() => {
    // The lists of the hidden tabs reload too, since a coupon used meanwhile leaves one list and
    // belongs in another.
    for (const list of coupons) list.reload();
  });
});

const openCouponCentre = () => goTo(`coupon${$_GET.wxapp ? '?wxapp=1' : ''}`);

function gotoUse(coupon: OwnCoupon): void {
  const isForAll = Number(coupon.coupon_type) === 3;
  // A coupon of type 3 without a target of its own leads to the index. For other types `target` is
  // then false, and the press does nothing.
  const target = targetOf(coupon) ?? (isForAll && 'index');
  if (target) goTo(target);
}

function OwnCoupons() {
  useEffect(() => {
    const timer = setInterval(() => {
      now.value = Date.now();
    }, 1000);
    return () => clearInterval(timer);
  }, []);
  return (
    <div class="still-screen own-coupons">
      <Tabs names={slide_key.map(({ name }) => name)} current={tab} page={CouponsOfTab} />
    </div>
  );
}

function CouponsOfTab(place: number) {
  const list = coupons[place];
  if (!list) return;
  return (
    <ListBox
      of={list}
      class="own-coupon-list"
      empty={
        <Nothing picture="ticket" lead={['前往领券中心', openCouponCentre]}>
          暂无优惠券，请前往
        </Nothing>
      }
      end="已经显示全部产品了"
      row={(coupon) => <CouponTicket key={coupon.id} coupon={coupon} place={place} />}
    >
      {list.rows.value.length > 0 && (
        <button type="button" class="to-centre" onClick={openCouponCentre}>
          领券中心
        </button>
      )}
    </ListBox>
  );
}

/**
 * The look goes by the tab and not by the coupon alone: an expired ticket has is_use 1 like an
 * unused one, and only `place` tells them apart.
 */
function CouponTicket({ coupon, place }: { coupon: OwnCoupon; place: number }) {
  const { coupon_money, coupon_max_money, coupon_type_name, coupon_end_time } = coupon;
  return (
    <li class="own-coupon">
      <button type="button" disabled={place !== unused} onClick={() => gotoUse(coupon)}>
        <span class="worth">
          <strong class={String(coupon_money).length > 4 ? 'long' : ''}>
            <small>￥</small>
            {coupon_money}
          </strong>
          {thresholdText(coupon_max_money)}
        </span>
        <span class="scope">
          <b>{scopeText(coupon)}</b>
          <span class="two-lines">({coupon_type_name})</span>
          {place === unused && <TimeLeft until={Number(coupon_end_time)} />}
        </span>
        {place === expired ? (
          <i class="stamp">已过期</i>
        ) : (
          <span class="button soft">{Number(coupon.is_use) === 2 ? '已使用' : '去使用'}</span>
        )}
      </button>
    </li>
  );
}

/** Only its text changes from second to second. */
function TimeLeft({ until }: { until: number }) {
  // With 36 hours left the text is 还剩1天 at each tick, and an equal string changes nothing on the
  // page. On the last day it differs every second.
  const text = useComputed(() => timeLeft(until, now.value));
  return <small class="time-left">{text}</small>;
}
