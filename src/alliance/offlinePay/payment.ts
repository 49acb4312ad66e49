import { computed, signal } from '@preact/signals';
import {
  $_GET,
  dcmAdd,
  dcmSub,
  decoded,
  inYuan,
  isRefused,
  paySourceMall,
  phoneUser,
  roundFixed,
  toast,
} from 'shell';
import { type AllianceOrder, hasMoney } from '../../orders/alliance';
import { findAllianceOrder } from '../../orders/shared';
import { freeCash, userInfo } from '../../ui/balances/figures';
import { keepUnsent } from '../../ui/forms/unsent';
import { oneAtATime } from '../../ui/one-at-a-time';
import { sendOnce } from '../../ui/outcome';
import { inform } from '../../ui/over/dialog';
import { mallAppId, payThroughWeChat } from '../../ui/payment/leave-for';
import {
  forgetOrder,
  isUnknownOrder,
  openOrdersAt,
  tellOfEnd,
  whilePaying,
} from '../../ui/payment/open-orders';
import { hasPayPassword, payWithPassword } from '../../ui/payment/password-sheet';
import { paymentCheck } from '../../ui/payment/result';
import { needed } from '../../ui/waiting/needed';
import { open } from '../alliance';
import { isPaid, listOfPaid, toOrders } from '../orders';
import type { Offer } from '../records';
import { findMerchant, findOffer } from '../requests';
import { type Funds, restOf, usesWeChat } from '../ways';

/** A sum at the counter (2), or what a merchant offers (3). */
export const type = $_GET.type ?? '';
export const isOffer = type === '3';
export const id = decoded($_GET.id);
/** An order that waits for its money already. */
export const orderNumber = decoded($_GET.orderNumber);

interface Payee {
  alliancesId: number;
  alliancesUserId: number;
  alliancesName: string;
  /** What stands above the sum: his name and sign, or those of the offer. */
  title: string;
  picture: string;
  offer?: Offer;
}

export const payee = needed(async (): Promise<Payee> => {
  if (isOffer) {
    const offer = await findOffer(id);
    const { alliancesId, alliancesBusiness: business, title, coverImage: picture } = offer;
    const alliancesName = offer.alliancesName || business.alliancesName;
    return { alliancesId, alliancesUserId: business.userId, alliancesName, title, picture, offer };
  }
  const { id: alliancesId, userId: alliancesUserId, alliancesName, logo: picture } = await findMerchant(id);
  return { alliancesId, alliancesUserId, alliancesName, title: alliancesName, picture };
});

/** What an order costs that exists already says the mall alone. */
export const order = needed(async () => {
  if (!orderNumber) return null;
  const found = await findAllianceOrder(orderNumber);
  if (Number(found.payState) !== 1) toast('订单已支付', 1000, '', () => toOrders(listOfPaid(isOffer)));
  else if (Number(found.orderState) !== 1) toast('订单已取消', 1000, '', () => toOrders('all'));
  return found;
});

/** As it is typed. */
export const typed = signal('');
export const isTyping = signal(false);
/** A merchant's code may name the sum. */
const named = !isOffer && !orderNumber && Number($_GET.price) > 0 ? inYuan($_GET.price) : '';
export const isFixed = Boolean(isOffer || orderNumber || named);

export const payRemarks = signal('');
export const usesPackets = signal(true);
export const usesBalance = signal(false);
keepUnsent({ payRemarks });

/** The red packets that the offer takes, and whether the member has as many. */
export const packets = computed(() => (orderNumber ? 0 : (payee.answer.value?.offer?.integral ?? 0)));
export const hasPackets = computed(() => Number(phoneUser.value?.user_integral ?? 0) >= packets.value);
export const integral = computed(() => (usesPackets.value && hasPackets.value ? packets.value : 0));

/** What is paid with money, as the page shows it; empty until that is known. */
export const amount = computed((): string => {
  if (orderNumber) return order.answer.value ? inYuan(order.answer.value.price) : '';
  const offer = payee.answer.value?.offer;
  if (offer) return inYuan(dcmSub(offer.price, integral.value));
  return isOffer ? '' : named || typed.value;
});

export const funds = computed(
  (): Funds => ({
    usesBalance: usesBalance.value,
    amount: Number(amount.value) || 0,
    balance: freeCash() ?? 0,
  }),
);

/** What is to be paid, as it stands when the button is pressed. */
interface Due {
  payee: Payee;
  /** Yuan, beside the red packets. */
  money: number;
  packets: number;
  /** What the balance gives when WeChat pays the rest. */
  balancePrice: number;
}

/** What he has ordered from this payee. */
const placedHere = openOrdersAt(`alliance ${isOffer ? 'offer' : 'merchant'} ${id}`);

/**
 * The order for what is due: the one that he has placed for it before, as long as that waits for its money. None when he
 * learns that it is paid.
 */
async function orderFor(due: Due): Promise<string | undefined> {
  const form = formFor(due);
  const wish = JSON.stringify(form);
  const earlier = placedHere.find(wish);
  const remarks = isOffer ? { payRemarks: payRemarks.value } : {};
  const place = (mark: string): Promise<{ orderNumber: string } | null> =>
    sendOnce('phone/alliancesOrder/saveOrder', { ...form, ...remarks }, { mark });
  const number = await placedHere.numberFor(wish, place).catch(lookAgain);
  if (!earlier) return number;
  const order = await findAllianceOrder(number);
  // It has been paid since the page asked last. One whose number had got lost he can only have paid in his list.
  if (earlier.orderNumber && hasMoney(order)) return void tellOf(order);
  // He may tell the merchant something else by now.
  const isSame = earlier.payingSince || (order.payRemarks ?? '') === payRemarks.value;
  if (isSame && Number(order.orderState) === 1) return number;
  // He has paid or cancelled it there, and wants another.
  forgetOrder(number);
  return placedHere.numberFor(wish, place).catch(lookAgain);
}

const formFor = ({ payee: { alliancesId, alliancesUserId }, money, packets, balancePrice }: Due) => ({
  alliancesId,
  alliancesUserId,
  money: dcmAdd(money, packets),
  integral: packets,
  ...(isOffer && { alliancesProductId: id }),
  ...(balancePrice > 0 && { balancePrice }),
});

/**
 * Tells the member of a payment to this payee of whose end he has not heard, as often as it takes until he has answered.
 * Resolves with whether there is one.
 */
async function tellOfPaid(): Promise<boolean> {
  for (const { orderNumber } of placedHere.all()) {
    const order = orderNumber && (await standingOrder(orderNumber));
    if (!order || !hasMoney(order)) continue;
    tellOf(order);
    return true;
  }
  return false;
}

function tellOf({ orderNumber: out_trade_no, alliancesName, price }: AllianceOrder): Promise<void> {
  const total_amount = inYuan(price);
  const text = `您刚才向${alliancesName}支付的￥${total_amount}已成功，请勿重复付款`;
  const follow = () => open('alliance/payResult', { total_amount, type, out_trade_no }, 'replace');
  return tellOfEnd(out_trade_no, () => inform(text, { name: '查看结果', follow }));
}

async function standingOrder(orderNumber: string): Promise<AllianceOrder | undefined> {
  const order = await findAllianceOrder(orderNumber).catch((reason) => {
    if (!isUnknownOrder(reason)) throw reason;
  });
  if (order && Number(order.orderState) !== 5) return order;
  forgetOrder(orderNumber);
}

/** Somebody has loaded the page again while his payment was on its way. */
export function followPayment(): void {
  if (!orderNumber && placedHere.all().some(({ payingSince }) => payingSince))
    paymentCheck(tellOfPaid).check();
}

/** The price or the balance may be another by now: the page shows what holds before anybody tries again. */
function lookAgain(reason: unknown): never {
  if (isRefused(reason)) for (const figure of [payee, userInfo]) figure.renew();
  throw reason;
}

/** "立即支付": places the order, unless there is one, and pays it. */
export const payOrder = oneAtATime(async () => {
  if (!amount.value || (!isFixed && !Number(amount.value))) return toast('请输入金额', 1000);
  if (!payee.answer.value) return;
  const due: Due = {
    payee: payee.answer.value,
    money: roundFixed(amount.value, 2),
    packets: integral.value,
    balancePrice: restOf(funds.value) ? funds.value.balance : 0,
  };
  // Red packets may cover all of it, and WeChat takes no payment of nothing.
  const isThroughWeChat = due.money > 0 && usesWeChat(funds.value);
  isTyping.value = false;
  if (!isThroughWeChat && !(await hasPayPassword())) return;
  const number = orderNumber || (!(await tellOfPaid()) && (await orderFor(due)));
  if (!number) return void userInfo.renew();
  if (isThroughWeChat) await payByWeChat(number, due);
  else await payFromBalance(number, due);
});

/** WeChat tells the mall's payment page who pays. That page takes both parts, or nothing. */
async function payByWeChat(out_trade_no: string, { payee, money: total, balancePrice }: Due): Promise<void> {
  const fields = {
    body: payee.alliancesName,
    total,
    balancePrice,
    out_trade_no,
    type,
    pay_source_mall: paySourceMall,
  };
  payThroughWeChat('wxpay/alliancesPayment', fields, { appid: await mallAppId(), how: 'replace' });
}

async function payFromBalance(orderNumber: string, { payee, money }: Due): Promise<void> {
  const path = 'phone/alliancesOrder/alliancesOrderPay';
  const submit = (password: string) =>
    whilePaying(
      orderNumber,
      () => isPaid(orderNumber),
      (find) => sendOnce(path, { orderNumber, payType: 1, password }, { wish: true, find }),
    );
  const total_amount = inYuan(money);
  const paid = await payWithPassword({ submit, amount: total_amount, payee: payee.alliancesName });
  if (paid) open('alliance/payResult', { total_amount, type, out_trade_no: orderNumber }, 'replace');
  else toOrders('unpaid');
}
