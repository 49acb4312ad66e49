/*
 * Lets a member set money aside for goods and shows the movements of that part. `save` makes an
 * unpaid order, and one of four ways pays it: from the balance at once, or through a gateway
 * transaction whose delivery comes later. All four end in `settle`, the only place that marks an
 * order as paid and moves money. Orders are kept per mall under their numbers and are not removed
 * after payment.
 */
import { type Answers, type Question, refuse } from '../../answer';
import { ledgerOf, moveBalance } from '../../data/ledger';
import { checkPayPassword } from '../../data/pay-passwords';
import { way } from '../../data/payments';
import { numberedPage } from '../../lists';
import { type Member, partOf } from '../../mall';
import { alipayOrder, cashier, notice, open, prepaid, returnAddress } from '../checkout/gateway';

/** Money that a member sets aside for goods. */
interface GoodsOrder {
  /**
   * Also the key of the order in the map.
   */
  orderNumber: string;
  own: Member;
  balance: number;
  isPaid: boolean;
}

const orders = partOf(() => new Map<string, GoodsOrder>());

/** The ledger's own codes of how it was paid. */
const payTypes = { balance: 1, weChat: 2, alipay: 3, weChatApp: 4 };

export const answers: Answers = {
  'phone/userGoodsBalance/save'({ mall, params, member }) {
    const balance = Number(params.balance);
    // Written as a negation so that a missing or unreadable amount, which becomes NaN, is refused
    // too. 1000 passes; 750 leaves 250 and is refused.
    if (!(balance > 0) || balance % 500) refuse('金额必须是500的倍数');
    // As orders are never deleted, the growing size keeps two orders of the same millisecond
    // apart.
    const orderNumber = `HK${Date.now()}${orders(mall).size + 1}`;
    orders(mall).set(orderNumber, { orderNumber, own: member(), balance, isPaid: false });
    return { orderNumber };
  },

  'app/tenpay/goodsBalancePrepay': (question) => prepaid(topUp(question, 'weChatApp')),
  'alipay/goodsBalanceAlipayApp': (question) => alipayOrder(topUp(question, 'alipay')),

  /** WeChat sends the member here with a code, in place of his session. */
  'wxpay/goodsBalancePayment'(question) {
    const { code, successUrl, failUrl } = question.params;
    // Since a browser opens this address as a page, faults are shown as notices and not sent as
    // refusals.
    if (!code) return notice('请在微信中打开');
    const [success, failure] = [successUrl, failUrl].map(returnAddress);
    const order = orders(question.mall).get(question.params.orderNumber ?? '');
    if (!order || order.isPaid) return notice(order ? '该订单已被支付！' : '订单不存在');
    return cashier(
      transactionOf(question, order, 'weChat', (result) => (result === 'success' ? success : failure)),
    );
  },

  /** Cash that the member has already: only where it lies changes. */
  'phone/userGoodsBalance/balancePayment'(question) {
    const { mall, params, member } = question;
    const order = unpaid(question);
    const own = member();
    checkPayPassword(mall, own, params.userPaypassword);
    // `goods_balance` is a part of `user_balance`, so only the difference is free. With 3000 in
    // all and 2200 set aside, 800 is left and an order of 1000 is refused.
    if (own.user_balance - own.goods_balance < order.balance) refuse('可转余额不足');
    settle(order, 'balance');
  },

  'phone/userGoodsBalance/page'({ params, member }) {
    const rows = ledgerOf(member(), 'goods_balance').map((movement) => ({
      createTime: movement.create_time,
      orderNumber: movement.order_number ?? '',
      type: movement.type,
      payType: movement.payment_type ?? payTypes.weChat,
      balance: Math.abs(movement.number),
      goodsBalance: movement.after,
    }));
    return { records: numberedPage(rows, params), total: rows.length };
  },
};

function unpaid({ mall, params, member }: Question): GoodsOrder {
  const order = orders(mall).get(params.orderNumber ?? '');
  // Another member's order gets the same answer as an unknown number, so the reply does not tell
  // that it exists.
  if (!order || order.own !== member()) return refuse('订单不存在');
  return order.isPaid ? refuse('该订单已被支付！') : order;
}

/**
 * For payments within the app there is no page to return to, hence the empty `back`.
 */
const topUp = (question: Question, by: 'weChatApp' | 'alipay') =>
  transactionOf(question, unpaid(question), by, () => undefined);

const transactionOf = (
  { mall }: Question,
  order: GoodsOrder,
  by: 'weChat' | 'weChatApp' | 'alipay',
  back: (result: string) => string | undefined,
) =>
  open(mall, {
    numbers: '',
    way: way[by],
    amount: order.balance,
    subject: '货款余额充值',
    back,
    // Nothing is credited when the transaction is opened, only when the gateway calls this.
    deliver: () => settle(order, by),
  });

/** The part is never more than the whole: money from outside raises both. */
function settle(order: GoodsOrder, by: keyof typeof payTypes): void {
  // Checked again because the same order may have been opened for payment more than once before
  // one of them was delivered.
  if (order.isPaid) refuse('该订单已被支付！');
  order.isPaid = true;
  const { own, balance, orderNumber: order_number } = order;
  // 500 paid by WeChat raise both balances by 500; 500 from the balance raise only
  // `goods_balance`.
  if (by !== 'balance') moveBalance(own, 'user_balance', balance, 181, { order_number });
  moveBalance(own, 'goods_balance', balance, 1, { order_number, payment_type: payTypes[by] });
}
