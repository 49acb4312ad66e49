/*
 * Answers requests about a member's alliance orders. Orders are found through the member and
 * changed in place, and each change tests the present state first: 1 can be cancelled to 5, while
 * 2 can go to 6 for a refund or to 4 when completed. Only orders in state 2 lead to a code for the
 * merchant.
 */
import { type Answers, refuse } from '../../answer';
import { allianceOrderNumbered, allianceOrdersOf } from '../../data/alliance-orders';
import { numberedPage } from '../../lists';
import { codePicture } from '../../pictures/qr-code';

export const answers: Answers = {
  'phone/alliancesOrder/select'({ mall, params, member }) {
    // Without an orderState all of the member's orders are listed.
    const { orderState } = params;
    const found = allianceOrdersOf(mall, member()).filter(
      (order) => !orderState || order.orderState === Number(orderState),
    );
    return { records: numberedPage(found, params), total: found.length };
  },

  'phone/alliancesOrder/selectByOrderNumber': ({ mall, params, member }) =>
    allianceOrderNumbered(mall, member(), params.orderNumber),

  'phone/alliancesOrder/cancelAlliancesOrder'({ mall, params, member }) {
    const order = allianceOrderNumbered(mall, member(), params.orderNumber);
    if (order.orderState !== 1) refuse('订单状态已变化，不能取消');
    order.orderState = 5;
  },

  'phone/alliancesOrder/applyRefundAlliancesOrder'({ mall, params, member }) {
    const order = allianceOrderNumbered(mall, member(), params.orderNumber);
    // Being in state 2 isn't enough; the order must also be marked returnable.
    if (order.orderState !== 2 || !order.returnable) refuse('该订单不能申请退款');
    order.orderState = 6;
  },

  'phone/alliancesOrder/myEndAlliancesOrder'({ mall, params, member }) {
    const order = allianceOrderNumbered(mall, member(), params.orderNumber);
    // Orders with completionType 1 or 3 aren't for the member to complete. Any other value, even a
    // missing one, leaves it to him.
    const isMembers = ![1, 3].includes(Number(order.completionType));
    if (order.orderState !== 2 || !isMembers) refuse('该订单不能由您完成');
    order.orderState = 4;
  },

  /** The code leads the merchant to what this member has still to use at his. */
  'phone/alliancesOrder/alliancesOrderEwm'({ mall, params, member }) {
    const own = member();
    // new URL throws on text that isn't an address, so canParse is asked first.
    const alliancesId = URL.canParse(params.url ?? '')
      ? new URL(params.url ?? '').searchParams.get('alliancesId')
      : '';
    // One waiting order with this alliancesId is enough, as the code names the member and not an
    // order.
    const isWaiting = allianceOrdersOf(mall, own).some(
      (order) => order.orderState === 2 && order.alliancesId === Number(alliancesId),
    );
    if (!isWaiting) refuse('没有待使用的订单');
    return codePicture(mall, params.url, { userAccount: own.user_account, user_id: own.id });
  },
};
