import { computed, signal } from '@preact/signals';
import {
  asList,
  cover,
  dcmAdd,
  dcmSub,
  ignoreRefusal,
  isForAgents,
  isRefused,
  phoneUser,
  Refusal,
  send,
  set_userLogin,
  stored,
  toast,
  unlessSilent,
} from 'shell';
import { oneAtATime } from '../../ui/one-at-a-time';
import { DoneBefore, type Look, sendOnce } from '../../ui/outcome';
import { statesOf, toOrders, type UnpaidOrder } from '../../ui/payment/orders';
import { paymentText, pay as payOrders } from '../../ui/payment/pay';
import { carrierOf } from '../../ui/payment/way-rules';
import { askForMissing } from '../../ui/waiting/needed';
import { orderItems } from '../order-items';
import { forgetPlaced, keepPlaced, type PlacedOrders, placedFor } from '../placed-orders';
import { storeAddress } from '../stores';
import { getUserAddress, isAddressMissing, toAddresses, userAddress } from './address';
import { findPrices, findPricesAnew, isIncomplete, isPending, type Payable, payable, settled } from './bill';
import { deliveryFault, distributionMode, servingStore } from './delivery';
import {
  checkoutId,
  forgetChoices,
  is_autarky,
  lines,
  orderData,
  shoppingCartRecordId,
  userMessage,
} from './goods';
import { explanationOf, hasCartChanged, tellCartChanged } from './hindered';

/** The orders of this checkout, once the mall has been asked for them. */
export const orderInfo = signal<PlacedOrders | null>(null);

/** The question whether all is right before the orders are placed. */
export const isConfirming = signal(false);

/** The mall is placing the orders. Nothing can be changed meanwhile. */
export const isPlacing = signal(false);

/** Another copy of this page may have placed them. */
export function findPlaced(): boolean {
  // What this page has noted about its own attempt says nothing before the mall has answered.
  if (isPlacing.value) return true;
  orderInfo.value ??= placedFor(checkoutId) ?? null;
  return Boolean(orderInfo.value);
}

/** The button "立即付款", as long as there are no orders yet. */
export const toPayMent = oneAtATime(async () => {
  const { unionid, is_wechat } = phoneUser.value ?? {};
  // Whom WeChat has brought can't be called about his order yet.
  if (unionid && Number(is_wechat) === 0) return set_userLogin(5, resume);
  await settled();
  const { text, next } = hindrance.value ?? {};
  if (text) toast(text, 1000, '', next);
  else isConfirming.value = true;
});

async function resume(): Promise<void> {
  await Promise.all([findPrices(), getUserAddress()]);
  await toPayMent();
}

/** What keeps the goods from being ordered, and what comes once the shopper has read it. */
const hindrance = computed((): { text: string; next?: () => void } | undefined => {
  if (isAddressMissing.value || !payable.value || Number.isNaN(payable.value.bill.total))
    return { text: '金额还没有算好，请稍后再试', next: askForMissing };
  if (!userAddress.value) {
    const text = is_autarky ? '为了方便联系您，请先选择默认地址！' : '您还没有选择默认地址!';
    return { text, next: toAddresses };
  }
  if (deliveryFault.value) return { text: deliveryFault.value, next: askForMissing };
  if (!payable.value.way) return { text: '没有可用的付款方式，请联系客服' };
});

/** "确认": orders what the page shows, once, and begins to pay it. */
export const modalconfirm = oneAtATime(async () => {
  isConfirming.value = false;
  if (isPending.value || hindrance.value || findPlaced()) return;
  const chosen = payable.value;
  if (!chosen?.way) return;
  const form = orderForm(chosen);
  const { title } = chosen.way;
  const subject = paymentText(lines.value[0]?.product_name ?? '', lines.value.length);
  const asked = { of: checkoutId, orders: [], amount: chosen.bill.total, way: { title }, subject };
  const hasChanged = await undisturbed(hasCartChanged);
  if (findPlaced()) return;
  if (hasChanged) return tellCartChanged();
  // From here on there may be orders, whatever becomes of this page.
  keepPlaced(asked);
  const placed = await undisturbed(() => place(form, asked));
  orderInfo.value = placed;
  if (!placed.orders.length) return;
  const deletion = delete_shopcar();
  // Who types his password stays here meanwhile. A page that is left takes back what is still on its way.
  if (isForAgents || carrierOf(placed.way.title) !== 'balance') await deletion;
  if (isForAgents) toast('下单成功', 1000, '', toPlacedOrders);
  else await payOrders(placed.way, placed);
});

/** Who left now would not learn that there are orders, and might place them again. The phone's back button waits. */
async function undisturbed<Result>(work: () => Promise<Result>): Promise<Result> {
  isPlacing.value = true;
  const { release } = cover(() => {});
  return work().finally(() => {
    isPlacing.value = false;
    release();
  });
}

/** For who can't know whether there are orders. */
export const lookAtOrders: Look = {
  text: '没有收到提交结果。为避免重复下单，请先到待付款订单中查看。',
  lead: { name: '查看订单', follow: () => toPlacedOrders() },
};

async function place(form: ReturnType<typeof orderForm>, asked: PlacedOrders): Promise<PlacedOrders> {
  const endpoint = isForAgents ? 'phone/agent/order/add_agent_order' : 'phone/order/add_order';
  try {
    // Orders that were placed unheard are gone on with, as long as they are what the page shows.
    const doubt = { wish: checkoutId, mark: checkoutId, look: lookAtOrders };
    const sent = await sendOnce(endpoint, form, doubt);
    const orders = asList<UnpaidOrder>(sent).map(({ order_number, user_id, total_amount }) => ({
      order_number,
      user_id,
      total_amount,
    }));
    return ordered({ ...asked, orders });
  } catch (reason) {
    if (reason instanceof DoneBefore) return ordered({ ...asked, arePlaced: true });
    // Only the mall's own word tells that there are none.
    if (!(reason instanceof Refusal && reason.status)) return asked;
    forgetPlaced(checkoutId);
    if (isRefused(reason) && (await isAllAsBefore())) reason.explain = await explanationOf(reason);
    throw reason;
  }
}

/** What was chosen for these orders doesn't hold for the next ones. */
function ordered(placed: PlacedOrders): PlacedOrders {
  keepPlaced(placed);
  stored.remove('chooseGoodAddressId');
  forgetChoices();
  return placed;
}

/** Asks anew for all that the order depends on. The amount may be another one by now, or the address is no more. */
async function isAllAsBefore(): Promise<boolean> {
  const shown = () => JSON.stringify([payable.value, userAddress.value]);
  const before = shown();
  const asking = Promise.all([findPricesAnew(), getUserAddress()]);
  const isAnswered = await asking.then(
    () => !isIncomplete(),
    () => false,
  );
  return isAnswered && shown() === before;
}

function orderForm({ bill, way }: Payable) {
  const { goods, packets, freight, coupon } = bill;
  const store = servingStore.value;
  return {
    // What is ordered leaves the cart with the order, also when nobody hears of that.
    shop_car_id: shoppingCartRecordId.join(','),
    order_product: JSON.stringify(
      orderItems(orderData.value, bill, userAddress.value?.id ?? 0, (id) => userMessage.value[id] ?? ''),
    ),
    total_integral: packets,
    // The mall takes the coupon off itself.
    total_amount: dcmAdd(dcmSub(goods, packets), freight.reduce(dcmAdd, 0)),
    coupon_user_id: coupon?.id ?? '',
    pay_type: way?.dict_code,
    distributionMode: distributionMode.value,
    is_autarky: is_autarky ? 1 : 0,
    is_yourself: store ? 1 : 0,
    agent_id: store?.id,
    agent_name: store?.agentName,
    agent_address: store && storeAddress(store),
  };
}

/** The same for a mall that leaves it in the cart. If it stays there, the orders are paid all the same. */
async function delete_shopcar(): Promise<void> {
  if (!shoppingCartRecordId.length) return;
  const deletion = send('phone/user/delete_shop_car', { id: shoppingCartRecordId.join(',') });
  deletion.catch(unlessSilent);
  await deletion.catch(ignoreRefusal);
}

/** Leads to the list in which the orders stand. */
export const toPlacedOrders = (): void => toOrders('unpaid');

/** The same button once there are orders: it pays them, in the way that they were placed with. */
export const immediatelyPayment = oneAtATime(async () => {
  const placed = orderInfo.value;
  if (!placed) return;
  const states = await statesOf(placed.orders.map(({ order_number }) => order_number));
  if (states.every((state) => state === 'unpaid')) await payOrders(placed.way, placed);
  else if (states.every((state) => state === 'paid'))
    toast('订单已经支付过了', 1000, '', () => toOrders('unsent'));
  // Together they would be paid twice.
  else toast('部分订单已支付或取消，请在订单中查看', 1500, '', () => toOrders('unpaid'));
});
