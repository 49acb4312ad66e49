import {
  accMul,
  goTo,
  hasGateway,
  inYuan,
  isApp,
  isWxBrowser,
  noAnswer,
  packDomain,
  passing,
  payment_channels,
  paySourceMall,
  roundFixed,
  say,
  send,
  sendForText,
  stored,
  weChatPayAppId,
} from 'shell';
import type { PaymentChannel, RuntimeFailure } from '../../platform/runtime';
import { outcome } from '../outcome';
import { leaveFor, payThroughWeChat, sendFormIn } from './leave-for';
import { arePaid, toOrders, type UnpaidOrder } from './orders';
import { hasPayPassword, payWithPassword } from './password-sheet';
import { carrierOf, leastAmount, type Way } from './way-rules';

export interface Payment {
  orders: UnpaidOrder[];
  /** Yuan, as the page shows it, freight included. */
  amount: number;
  /** What it is for, on the payment service's own screen: see `paymentText`. */
  subject: string;
  /** How a way is carried out whose title tells nothing: offline, or by a friend, as on the lists of orders. */
  otherwise?: 'offline' | 'friend';
  /**
   * What follows when the shopper has dismissed the payment, or it has failed. Without it he comes to his unpaid
   * orders; `() => {}` leaves him where he is.
   */
  unpaid?: () => void;
}

/** What the page shows and the shopper is charged in this way. */
export const amountFor = (way: Pick<Way, 'title'> | undefined, total: number): number =>
  Math.max(total, leastAmount(way?.title));

/** What a payment is for: the first product's name, and how many products there are (lines, or pieces). */
export const paymentText = (product_name: string, count: number): string => `${product_name}等${count}件产品`;

/**
 * Pays orders and leads on: to the result page, to WeChat or Alipay, to a friend, or to the unpaid orders. It resolves
 * when the shopper can act again on this page, or another is on its way; the button's operation is `oneAtATime`. What
 * the mall refuses is the caller's `Refusal`. The orders then stay unpaid, and can be paid by the same call.
 */
export async function pay(way: Pick<Way, 'title'>, payment: Payment): Promise<void> {
  const carrier = carrierOf(way.title, payment.otherwise);
  if (carrier === 'friend') return askFriend(payment.orders);

  const numbers = payment.orders.map(({ order_number }) => order_number);
  const amount = inYuan(amountFor(way, payment.amount));
  const { subject, unpaid = () => toOrders('unpaid') } = payment;
  // The result page asks the mall about them, also when it is WeChat or Alipay that leads there.
  stored.set('payingOrders', numbers);
  // Another payment may begin in another tab meanwhile.
  passing.set('payingOrders', numbers);
  try {
    const paying = carriers[carrier]({ out_trade_no: numbers.join(','), amount, subject, unpaid });
    // Somebody else may have been quicker: nobody is to pay again then.
    const werePaid = await outcome(paying, { find: () => arePaid(numbers) });
    if (werePaid) toResult(amount);
  } catch (reason) {
    if (!(reason instanceof Dismissal)) throw reason;
    await say(reason.message);
    unpaid();
  }
}

interface Due {
  /** The numbers of the orders, joined by ",". */
  out_trade_no: string;
  /** With two decimals. */
  amount: string;
  subject: string;
  unpaid: () => void;
}

const carriers = { weChat: payByWeChat, alipay: payByAlipay, balance: payFromBalance, offline: payOffline };

async function payByWeChat({ out_trade_no, amount, subject: body }: Due): Promise<void> {
  if (isWxBrowser())
    return authoriseWeChat({ body, total: roundFixed(accMul(amount, 100), 0), out_trade_no });
  const form = { body, out_trade_no, total_fee: amount };
  if (!isApp()) return leaveFor(await send('wxpay/unifiedorder', form));

  const channel = channelOf('wxpay');
  await payOnPhone(channel, weChatOrder(await send<PreparedOrder>('app/tenpay/prepay', form)));
  toResult(amount);
}

/** An order that WeChat has been told of, as the phone's own WeChat takes it. Without one the mall has said nothing. */
export function weChatOrder(prepared: PreparedOrder | null) {
  if (!prepared) throw noAnswer();
  const { code, info, ...order } = prepared;
  const { appid, noncestr, partnerid, prepayid, timestamp, sign } = order;
  const data = { appid, noncestr, package: order.package, partnerid, prepayid, timestamp, sign };
  return { retcode: code, retmsg: info ? 'ok' : '', ...data };
}

/** The same as the mall sends it. */
export interface PreparedOrder {
  code: string;
  info?: string;
  appid: string;
  noncestr: string;
  package: string;
  partnerid: string;
  prepayid: string;
  timestamp: number | string;
  sign: string;
}

/** WeChat tells the mall's own payment page who the shopper is. That page does the rest. */
async function authoriseWeChat(question: {
  body: string;
  total: number;
  out_trade_no: string;
}): Promise<void> {
  const throughGateway = hasGateway && paySourceMall === 1;
  const page = throughGateway ? 'xfpay/TradeByCrossDomain' : 'wxpay/payment';
  const fields = { ...question, pay_source_mall: paySourceMall, ...(throughGateway && { p3_plat: 38 }) };
  payThroughWeChat(page, fields, { appid: await weChatPayAppId() });
}

async function payByAlipay({ out_trade_no, amount: total_amount, subject }: Due): Promise<void> {
  const return_url = `${packDomain}paymentSuccess.html`;
  const form = { out_trade_no, total_amount, subject, return_url };
  if (isApp()) {
    const channel = channelOf('alipay');
    await payOnPhone(channel, await sendForText('alipay/pay_zfb_app', { ...form, isapp: 1 }));
    return toResult(total_amount);
  }
  if (paySourceMall !== 1) return sendFormIn(await sendForText('alipay/pay_dopost', form));
  const answer = await sendForText('xfpay/PreCreate', { ...form, p7_plat: 36, p8_Channel: 2 });
  leaveFor(codeIn(answer));
}

/** The gateway's own answer lies in the mall's, as a record or as its text. */
function codeIn(answer: string): unknown {
  try {
    const { data } = JSON.parse(answer);
    return (typeof data === 'string' ? JSON.parse(data) : data).data.qr_code;
  } catch {
    return undefined;
  }
}

async function payFromBalance({ out_trade_no, amount, unpaid }: Due): Promise<void> {
  if (!(await hasPayPassword())) return;
  const submit = async (user_paypassword: string) => {
    const form = { total_amount: amount, out_trade_no, user_paypassword };
    await outcome(send('phone/order/order_pay', form), { find: () => arePaid(out_trade_no.split(',')) });
  };
  if (await payWithPassword({ submit, amount })) toResult(amount);
  else unpaid();
}

async function payOffline({ out_trade_no, amount: total_amount }: Due): Promise<void> {
  await send('phone/order/order_offline_payment', { total_amount, out_trade_no });
  await say('提交成功');
  toOrders('unsent');
}

/** The next page asks him which friend. */
function askFriend(orders: UnpaidOrder[]): void {
  const known = orders.map(({ order_number, user_id, total_amount }) => ({
    order_number,
    user_id,
    total_amount,
  }));
  stored.set('orderInfo', known);
  goTo('generationPay');
}

const toResult = (amount: string): void =>
  goTo(`paymentSuccess?unixtime=${Date.now()}&total_amount=${amount}`, 'replace');

/** The payment didn't come about on the phone, for a reason that the shopper reads. */
export class Dismissal extends Error {}

export function channelOf(id: PaymentChannel['id']): PaymentChannel {
  const channel = payment_channels.value.find((channel) => channel.id === id);
  if (channel) return channel;
  throw new Dismissal(`手机上没有可用的${id === 'wxpay' ? '微信支付' : '支付宝'}，请更换付款方式`);
}

const weChatFailures: Record<string, string | undefined> = {
  '-1': '未知错误',
  '-2': '用户中途取消',
  '-3': '发送失败',
  '-4': '授权失败',
  '-5': '微信不支持',
};

export async function payOnPhone(channel: PaymentChannel, order: unknown): Promise<void> {
  await channel.pay(order).catch(({ code, message }: RuntimeFailure) => {
    const known = channel.id === 'wxpay' ? weChatFailures[code] : undefined;
    throw new Dismissal(known || message || '支付失败');
  });
}
