/*
 * Settles orders out of a member's balance, over a shop's counter or through a friend, and lets a
 * member pay an alliance business a sum of his own choosing. The order payments follow one course:
 * the unpaid orders are looked up, the sum is worked out here and compared with the one sent, and
 * only after the checks does book take the orders. Paying through a friend takes two requests, as
 * askFriend is given the order first and friendsOrder finds it again for the friend who pays.
 */
import { withFee } from '../../../src/checkout/friend-fee';
import { type Answers, refuse } from '../../answer';
import { moveBalance, payGoods } from '../../data/ledger';
import { cents, orderFor } from '../../data/orders';
import { checkPayPassword } from '../../data/pay-passwords';
import {
  amountIn,
  askFriend,
  book,
  checkAmount,
  friendFee,
  friendsAsked,
  friendsOrder,
  sumIn,
  unpaidOrders,
  way,
} from '../../data/payments';

export const answers: Answers = {
  'phone/order/order_pay'({ mall, params, member }) {
    const own = member();
    const orders = unpaidOrders(mall, params.out_trade_no, own);
    const amount = sumIn(mall, orders, way.balance);
    checkAmount(params.total_amount, amount);
    checkPayPassword(mall, own, params.user_paypassword);
    if (own.user_balance < amount) refuse('余额不足');
    book(mall, orders, way.balance, own);
    // One payment for each order rather than one for the sum, so that each carries the number of
    // its own order.
    for (const { total_amount, order_number } of orders) payGoods(own, total_amount, { order_number });
  },

  /** Paid over the counter of the nearby shop that hands the goods over. */
  'phone/order/order_offline_payment'({ mall, params, member }) {
    const orders = unpaidOrders(mall, params.out_trade_no, member());
    // A single product without is_autarky, in whichever of the orders, refuses the payment for all
    // of them.
    if (orders.some(({ product_list }) => product_list.some(({ is_autarky }) => !is_autarky)))
      refuse('该订单不支持线下支付');
    checkAmount(params.total_amount, sumIn(mall, orders, way.offline));
    book(mall, orders, way.offline);
  },

  /** Who has been asked to pay the member's orders. */
  'phone/order/find_order_notice'({ mall, params, member }) {
    const own = member();
    const numbers = (params.order_number ?? '').split(',');
    // The result is dropped. A missing order_number still gives one number, the empty string, so
    // orderFor runs at least once.
    for (const number of numbers) orderFor(mall, number, own);
    return friendsAsked(mall, numbers).map(({ user_name, user_head }) => ({ user_name, user_head }));
  },

  'phone/order/initiate_payment'({ mall, params, member }) {
    const own = member();
    // Only the first order found is used; the default, and with it the refusal, is evaluated only
    // when the list is empty.
    const [order = refuse('订单不存在')] = unpaidOrders(mall, params.order_number, own);
    const friend = [...mall.members.values()].find(
      ({ user_account }) => user_account === params.user_account,
    );
    if (!friend) return refuse('会员账号不存在，请核对后再试');
    // Compared by identity, so this relies on member() handing out the very object that
    // mall.members holds.
    if (friend === own) refuse('不能请自己代付');
    checkAmount(params.pay_money, amountIn(mall, order, way.friend));
    // The message leads the friend there, so it may lead nowhere else.
    const { url = '' } = params;
    // The closing & makes the number match as a whole: for order 12, a link with order_number=123
    // is refused.
    if (!url.startsWith(`donePayment.html?order_number=${order.order_number}&`)) refuse('代付链接无效');
    askFriend(mall, order, friend, own, url);
  },

  'mall/find_shop_detail': () => ({ deductions_percentage: friendFee }),

  'phone/order/proxy_payment'({ mall, params, member }) {
    const own = member();
    const order = friendsOrder(mall, params.order_number, own);
    unpaidOrders(mall, order.order_number);
    const amount = amountIn(mall, order, way.friend);
    checkPayPassword(mall, own, params.user_paypassword);
    const { order_number } = order;
    // The fee is added on top for the friend, while initiate_payment compared pay_money with the
    // amount without it.
    payGoods(own, withFee(amount, friendFee).sum, { order_number, payment_type: 6 });
    book(mall, [order], way.friend, own);
  },

  /** Where somebody pays a sum that he types himself: at an agent's store, or at a business of the alliance. */
  'productshow/find_user_operat_grade'({ mall, params }) {
    const { store } = [...mall.merchants.values()].find(({ store }) => store?.id === Number(params.id)) ?? {};
    return store ? { agent_name: store.agentName, agent_log: store.agentLog } : refuse('店铺不存在');
  },

  'phone/user/payment_to_alliances'({ mall, params, member }) {
    const own = member();
    const business = mall.alliance.merchants.get(Number(params.alliancesId));
    const payee = mall.members.get(business?.userId ?? 0);
    if (!business || !payee || payee.id !== Number(params.alliancesUserId)) return refuse('商家不存在');
    const money = cents(Number(params.money));
    // Written as a negation so that NaN is refused too, which a test for money <= 0 would let
    // pass.
    if (!(money > 0)) refuse('付款金额不正确');
    checkPayPassword(mall, own, params.password);
    moveBalance(own, 'user_balance', -money, 121, { source: payee });
    moveBalance(payee, 'alliances_money', money, 121, { source: own });
  },
};
