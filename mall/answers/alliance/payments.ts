/*
 * Places orders with alliance merchants and takes the money for them, either wholly from the
 * member's balance or through WeChat with a part from the balance. An order is placed first and
 * then paid by its number, and both ways end in payAllianceOrder, whose last argument is the share
 * the balance bears. The WeChat page runs without a session, so it answers with notices instead of
 * refusals and finds the order by number alone.
 */
import { type Answers, refuse } from '../../answer';
import {
  allianceOrderNumbered,
  anyAllianceOrder,
  payAllianceOrder,
  placeAllianceOrder,
} from '../../data/alliance-orders';
import { cents } from '../../data/orders';
import { checkPayPassword } from '../../data/pay-passwords';
import { way } from '../../data/payments';
import type { Member } from '../../mall';
import { cashier, notice, open } from '../checkout/gateway';

export const answers: Answers = {
  'phone/alliancesOrder/saveOrder'({ mall, params, member }) {
    const { alliancesId, alliancesUserId, alliancesProductId, payRemarks } = params;
    const merchant = mall.alliance.merchants.get(Number(alliancesId));
    // The merchant and the user behind it must belong together; a mismatched pair is treated as an
    // unknown merchant.
    if (!merchant || merchant.userId !== Number(alliancesUserId)) return refuse('商家不存在');
    const { orderNumber } = placeAllianceOrder(mall, member(), {
      merchant: merchant.id,
      offer: alliancesProductId ? Number(alliancesProductId) : undefined,
      money: Number(params.money),
      integral: Number(params.integral ?? 0),
      balancePrice: Number(params.balancePrice ?? 0),
      payRemarks,
    });
    return { orderNumber };
  },

  'phone/alliancesOrder/alliancesOrderPay'({ mall, params, member }) {
    const own = member();
    const order = allianceOrderNumbered(mall, own, params.orderNumber);
    // payState 1 is unpaid. The test comes before the password, so a paid order is turned down
    // without one being checked.
    if (order.payState !== 1) refuse('订单已支付');
    checkPayPassword(mall, own, params.password);
    // The full price as the balance's share: nothing is left for another way of paying.
    payAllianceOrder(mall, order, order.price);
  },

  /**
   * WeChat sends the shopper on to this page with a code, and without a session: whoever has the money may pay. From a
   * member's balance it takes what he has named as he ordered, or what he names now, as WeChat knows him.
   */
  'wxpay/alliancesPayment'({ mall, params }) {
    if (!params.code) return notice('请在微信中打开', unpaidOrders);
    const order = anyAllianceOrder(mall, params.out_trade_no);
    if (!order) return notice('订单不存在', unpaidOrders);
    if (order.payState !== 1 || order.orderState !== 1) return notice('订单已支付或已取消', unpaidOrders);
    const fromBalance = Number(params.balancePrice ?? 0);
    // The total the page was opened with must still be the order's price. The balance has to stay
    // below the price so that something remains for WeChat to charge, and the negated form also
    // catches a share that is no number.
    if (Number(params.total) !== order.price || !(fromBalance >= 0 && fromBalance < order.price))
      return notice('订单金额已变化，请重新付款', unpaidOrders);
    // Taking nothing, or just what the member named when ordering, needs no proof of who pays. Any
    // other share does: with 10 named on the order, a request for 15 passes only if the code's
    // WeChat account is tied to the member.
    if (![0, order.balancePrice].includes(fromBalance) && !isHis(mall.members.get(order.userId), params.code))
      return notice('使用余额前，请先在商城的设置中绑定此微信', unpaidOrders);
    const { orderNumber: out_trade_no, price, alliancesProductId, alliancesName } = order;
    const result = { total_amount: price.toFixed(2), type: alliancesProductId ? '3' : '2', out_trade_no };
    // WeChat is charged the rest: a price of 30 with 10 from the balance opens a payment of
    // cents(20). The order is settled in deliver, with the same share that was subtracted here, so
    // the two parts add up to the price.
    return cashier(
      open(mall, {
        numbers: '',
        way: way.weChat,
        amount: cents(price - fromBalance),
        subject: `付款给${alliancesName}`,
        back: (how) =>
          how === 'success' ? `/dist/alliance/payResult.html?${new URLSearchParams(result)}` : unpaidOrders,
        deliver: () => payAllianceOrder(mall, order, fromBalance),
      }),
    );
  },
};

const unpaidOrders = '/dist/order1.html?key=1&alliance=1';

/** Whether the WeChat account behind a code is tied to the member. */
function isHis(member: Member | undefined, code: string): boolean {
  try {
    // The code is base64url text around JSON. Text that does not parse, or JSON null, throws and
    // counts as not his.
    const { unionid } = JSON.parse(Buffer.from(code, 'base64url').toString()) as { unionid?: string };
    // The first test matters when both sides lack a unionid: undefined equals undefined, and an
    // untied member would pass as matched.
    return Boolean(unionid && unionid === member?.unionid);
  } catch {
    return false;
  }
}
