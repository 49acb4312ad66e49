/*
 * Lists the coupons on offer: platform-wide ones of type 3 on top, then one tab for type 1 and one
 * for type 2. Taps on the buttons and on the cards both end in add_coupon_user, which looks in the
 * shared `held` to choose between spending and claiming. What the member holds is fetched apart
 * from the lists, so a coupon's state can change without its list being loaded again.
 */
import {
  $_GET,
  askList,
  asMember,
  beside,
  goTo,
  Nothing,
  pageTitle,
  paySourceMall,
  ready,
  set_header,
  show,
  takePending,
  whenShown,
} from 'shell';
import { type Coupon, takenShare, targetOf } from '../ui/coupons/coupon';
import { CouponCard } from '../ui/coupons/coupon-card';
import { claim, claiming, getCouponUser, held, resumeClaim } from '../ui/coupons/held';
import { ListBox } from '../ui/lists/list-box';
import { byOffset, pagedRows } from '../ui/lists/paged-list';
import { Tabs } from '../ui/lists/tabs';
import { remembered } from '../ui/remembered';
import { Missing, needed } from '../ui/waiting/needed';

/**
 * Doubles as the index into `coupons`: 0 shows coupon_type 1, and 1 shows coupon_type 2.
 */
const tab = remembered('tab', 0);
/** Those for products, and those for shops. */
const coupons = [1, 2].map((coupon_type) =>
  pagedRows(byOffset<Coupon>('common/find_coupon', () => ({ coupon_type, pay_source_mall: paySourceMall }))),
);
const platform = needed(() =>
  askList<Coupon>('common/find_coupon', { x: 0, y: 1000, coupon_type: 3, pay_source_mall: paySourceMall }),
);

ready(() => {
  pageTitle.value = '领券中心';
  // The host that has opened the page draws a bar of its own.
  if (!$_GET.wxapp) set_header('coupon', '领券中心');
  show(<CouponCentre />);
  platform.ask();
  const pending = takePending();
  // The name and the argument are those that add_coupon_user hands to asMember. The id went as
  // text, so it becomes a number again.
  if (pending?.name === 'add_coupon_user') resumeClaim(Number(pending.argument));
  else findHeld();
  // One may have been used meanwhile, or taken elsewhere.
  whenShown(findHeld);
});

/**
 * The ready callback above uses this constant, so that callback must not run before the module has
 * been evaluated.
 */
const findHeld = beside(getCouponUser);

async function refresh(place: number): Promise<void> {
  findHeld();
  // Waits for the list of this tab and the platform coupons, but not for findHeld.
  await Promise.all([coupons[place]?.reload(), platform.ask()]);
}

/** Takes a coupon; one that the member holds leads to where he can spend it. */
function add_coupon_user(coupon: Coupon): void {
  // `held` is looked up by number: an id that came as '7' would not match 7.
  const id = Number(coupon.id);
  if (held.value.has(id)) goTo(targetOf(coupon) ?? 'index');
  else asMember({ name: 'add_coupon_user', argument: String(id) }, () => claim(id));
}

const CouponCentre = () => (
  <div class="still-screen coupon-centre">
    <PlatformCoupons />
    <Tabs names={['产品优惠券', '商家优惠券']} current={tab} page={CouponsOfTab} />
  </div>
);

function PlatformCoupons() {
  const offered = platform.answer.value;
  if (platform.isMissing.value) return <Missing of={platform} />;
  // An empty answer removes the section, while an unanswered request keeps it, marked busy.
  if (offered && !offered.length) return null;
  return (
    <section class="platform-coupons" aria-busy={!offered}>
      <h2>全平台通用券</h2>
      <ul>
        {offered?.map((coupon) => (
          <PlatformCoupon key={coupon.id} coupon={coupon} />
        ))}
      </ul>
    </section>
  );
}

function PlatformCoupon({ coupon }: { coupon: Coupon }) {
  const { coupon_money, coupon_max_money } = coupon;
  const id = Number(coupon.id);
  const isHeld = held.value.has(id);
  // A coupon that he holds does not count as gone, even when the last one is taken: its button
  // must stay enabled to lead him to where it can be spent.
  const isGone = !isHeld && takenShare(coupon.coupon_num, coupon.coupon_use_num) === 100;
  return (
    <li class={isHeld ? 'held' : ''}>
      <button
        type="button"
        disabled={isGone || claiming.value.has(id)}
        onClick={() => add_coupon_user(coupon)}
      >
        <span>
          ¥ <b>{coupon_money ?? '--'}</b> 优惠券
        </span>
        <small>{coupon_max_money > 0 ? `满 ${coupon_max_money} 元使用` : '无门槛'}</small>
        {(isHeld || isGone) && <em>{isHeld ? '已领取' : '已领完'}</em>}
      </button>
    </li>
  );
}

const CouponsOfTab = (place: number) => (
  <ListBox
    of={coupons[place]}
    refresh={() => refresh(place)}
    class="coupon-cards"
    empty={<Nothing picture="ticket">还没有相关优惠券信息</Nothing>}
    end="没有更多的了"
    row={(coupon) => (
      <CouponCard key={coupon.id} coupon={coupon} decimals={1} onUse={() => add_coupon_user(coupon)} />
    )}
  />
);
