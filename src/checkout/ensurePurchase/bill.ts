import { computed, effect, signal } from '@preact/signals';
import {
  askList,
  askRecord,
  getUserInfo,
  goTo,
  ignoreRefusal,
  isForAgents,
  memberDiscount,
  patchPhoneUser,
  phoneUser,
  toast,
  type UserRecord,
} from 'shell';
import { keepUnsent } from '../../ui/forms/unsent';
import { cardPrice } from '../../ui/goods/goods-price';
import { leastAmount } from '../../ui/payment/way-rules';
import { balanceCode, findWays, type Way } from '../../ui/payment/ways';
import { remembered } from '../../ui/remembered';
import { type Needed, needed } from '../../ui/waiting/needed';
import type { FreightTemplate } from '../freight';
import {
  type Bill,
  billOf,
  byProduct,
  goodsTotal,
  isCovered,
  type MemberCoupon,
  type ProductPrice,
  pricesIn,
  unitPriceOf,
} from '../pricing';
import type { CheckoutLine } from '../temporary-order';
import { isFindingAddress, userAddress } from './address';
import { chosenStore, isFindingStores, ownsStore, shopStore } from './delivery';
import { checkoutId, is_autarky, isChecking, lines, orderData, productIds } from './goods';

/** The shopper's account: his red packets and discounts as they are now. */
export const userInfo = needed(async () => {
  const { user_phone } = phoneUser.value ?? {};
  const record = await askRecord<Partial<UserRecord>>('phone/password/find_user_byphone', { user_phone });
  if (!record.id) {
    toast('账户异常,请联系客服', 1000, '', () => goTo('login'));
    return new Promise<never>(() => {});
  }
  const { discount, user_balance } = record;
  // Every price on the page follows it.
  if (discount) patchPhoneUser({ discount, user_balance });
  return record;
});

export const paymentWays = needed(() => findWays({ products: productIds, offline: is_autarky }));

export const productFreight = needed(async (): Promise<ReadonlyMap<string, FreightTemplate>> => {
  const ids = [...new Set(lines.value.flatMap(({ freight_id }) => (freight_id ? String(freight_id) : [])))];
  const templates = await Promise.all(
    ids.map((id) => askRecord<FreightTemplate>('productFreight/getById', { id })),
  );
  return new Map(ids.map((id, place) => [id, templates[place] as FreightTemplate]));
});

export const memberCoupons = needed(() =>
  askList<MemberCoupon>('phone/coupon/find_coupon_user', { x: 0, y: 1000, is_use: 1 }),
);

/** What agents of the shopper's grade pay. A product whose prices are refused keeps the one that it came with. */
export const gradePrices = needed(async (): Promise<ProductPrice[]> => {
  const { operat_grade_id } = await askRecord<{ operat_grade_id?: number }>(
    'phone/agent/order/find_operat_grade',
    { user_id: phoneUser.value?.user_id },
  );
  if (!operat_grade_id) {
    toast('您还不是代理商, 暂时没有下单权限！', 1000, '', () => goTo('index', 'replace'));
    return new Promise(() => {});
  }
  const rows = await Promise.all(
    [...new Set(productIds)].map((product_id) =>
      askList<ProductPrice & { grade_id: number }>('phone/agent/order/find_product_grade_pay', {
        product_id,
      }).catch(ignoreRefusal),
    ),
  );
  const ofGrade = ({ grade_id }: { grade_id: number }) => Number(grade_id) === Number(operat_grade_id);
  return rows.flatMap((prices) => prices ?? []).filter(ofGrade);
});

/** All that has to be known before there is an amount. */
const basis: Needed<unknown>[] = [
  userInfo,
  paymentWays,
  productFreight,
  ...(isForAgents ? [gradePrices] : []),
];
const asked: Needed<unknown>[] = [
  ...basis,
  ...(isForAgents ? [] : [memberCoupons]),
  ...(ownsStore ? [shopStore] : []),
];

const isAskingAnew = signal(false);

/** Asks for all that the amount depends on. */
export async function findPrices(): Promise<void> {
  isAskingAnew.value = true;
  const questions = asked.map(({ ask }) => ask());
  Promise.allSettled(questions).then(() => {
    isAskingAnew.value = false;
  });
  await Promise.all(questions);
}

/** The mall has other prices, coupons or red packets by now; or the member has another level, with other prices and ways. */
export async function findPricesAnew(): Promise<void> {
  isAskingAnew.value = true;
  await getUserInfo().catch(ignoreRefusal).finally(findPrices);
}

/** The way that the shopper has tapped, by its code. */
const tappedWay = remembered('way', 0);
/** His own choice of a coupon, which was for so many pieces at that address. */
const tappedCoupon = remembered('coupon', { id: 0, number: 0, address: 0 });
/** The switch "红包抵扣". */
export const switchBoolean = remembered('packets', true);
keepUnsent({ tappedWay, tappedCoupon, switchBoolean, chosenStore }, { of: checkoutId });

export function choosePaymentWay({ dict_code }: Way): void {
  tappedWay.value = dict_code;
  chooseCoupon(0);
}

export function chooseCoupon(id: number): void {
  tappedCoupon.value = { id, number: pieces(), address: userAddress.value?.id ?? 0 };
}

const pieces = () => lines.value[0]?.product_number ?? 0;

/** The coupon that he has chosen for what he buys now. An address that is still on its way may be the same. */
const couponId = computed(() => {
  const { id, number, address } = tappedCoupon.value;
  const isAwaited = !userAddress.value && isFindingAddress.value;
  const isSamePlace = isAwaited || (userAddress.value?.id ?? 0) === address;
  return isSamePlace && number === pieces() ? id : 0;
});

function billIn(way: Way | undefined): Bill {
  const prices = paymentWays.answer.value?.prices ?? [];
  return billOf({
    groups: orderData.value,
    prices: gradePrices.answer.value ?? pricesIn(way?.dict_code ?? 0, prices),
    discount: memberDiscount.value,
    packets: switchBoolean.value ? (userInfo.answer.value?.user_integral ?? 0) : 0,
    coupons: memberCoupons.answer.value ?? [],
    couponId: couponId.value,
    province: userAddress.value?.province_code,
    freight: productFreight.answer.value ?? new Map(),
    least: leastAmount(way?.title),
    now: Date.now(),
  });
}

export interface Payable {
  bill: Bill;
  /** None where the goods can't be paid in any way. */
  way?: Way;
  /** Nothing but freight is left to pay, so that it is the only one. */
  isForced: boolean;
}

/** What the choices on the screen come to. Everything that the page shows, sends and charges is read here. */
export const payable = computed<Payable | null>(() => {
  if (basis.some(({ answer }) => !answer.value)) return null;
  const { offered = [], first } = paymentWays.answer.value ?? {};
  const balance = isForAgents ? undefined : offered.find(({ dict_code }) => dict_code === balanceCode);
  if (balance) {
    const bill = billIn(balance);
    if (isCovered(bill)) return { bill, way: balance, isForced: true };
  }
  const way = offered.find(({ dict_code }) => dict_code === tappedWay.value) ?? first;
  return { bill: billIn(way), way, isForced: false };
});

// Once there was no other, it stays until the shopper taps one.
effect(() => {
  if (payable.value?.isForced) tappedWay.value = balanceCode;
});

/** What the goods cost by now in the way in which they are usually paid. The chosen way takes off from it, or adds. */
const usualPrices = computed(() => {
  const { first, prices = [] } = paymentWays.answer.value ?? {};
  return byProduct(pricesIn(first?.dict_code ?? 0, prices));
});
export const listedPrice = (line: CheckoutLine) => cardPrice(line, unitPriceOf(line, usualPrices.value));
export const listedTotal = computed(() => goodsTotal(lines.value, memberDiscount.value, usualPrices.value));

/** Something has been asked for and has not come. */
export const isIncomplete = () => asked.some(({ isMissing }) => isMissing.value);

const isOnItsWay = ({ answer, isMissing }: Needed<unknown>) => !answer.value && !isMissing.value;

/** An answer that may change the amount, or the way of the goods, is still on its way. */
export const isPending = computed(
  () =>
    isAskingAnew.value ||
    isFindingAddress.value ||
    isChecking.value ||
    isFindingStores.value ||
    asked.some(isOnItsWay),
);

/** Ends when everything is known that will be. */
export const settled = () =>
  new Promise<void>((resolve) => {
    const stop = effect(() => {
      if (isPending.value) return;
      resolve();
      // It may be known at once, before there is anything to stop.
      setTimeout(() => stop());
    });
  });
