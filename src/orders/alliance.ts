/** An order at a merchant of the alliance: a product of his, or a payment to himself. */
export interface AllianceOrder {
  id: number;
  orderNumber: string;
  /** 1 to be paid, 2 paid and to be used, 3 refunded, 4 completed, 5 cancelled, 6 a refund is on its way. */
  orderState: number;
  /** 1 unpaid, 2 paid, 3 refunded. */
  payState: number;
  alliancesId: number;
  alliancesName: string;
  alliancesBusiness: { logo: string; alliancesName: string };
  /** Empty for a payment to the merchant himself. */
  alliancesProductId?: number | null;
  title: string;
  coverImage: string;
  price: number;
  createTime: number;
  payTime: number;
  /** The member's message to the merchant. */
  payRemarks?: string | null;
  /** Why the merchant did not agree to a refund. */
  refusalReason?: string | null;
  /** 1: the member may ask for a refund. */
  returnable: number;
  /** Who ends an order that is to be used: 2 the member, 3 the merchant by its code, from 4 on either; 1 nobody here. */
  completionType?: number | null;
  userAccount: string;
}

export const actionLabels = {
  cancelOrder: '取消订单',
  toPayMent: '去付款',
  refundOrder: '申请退款',
  orderEwm: '核销二维码',
  enSureGoods: '完成订单',
};
export type AllianceAction = keyof typeof actionLabels;

const stateLabels: Record<number, string> = {
  1: '待付款',
  2: '待使用',
  3: '已退单',
  4: '已完成',
  5: '取消订单',
  6: '退款中',
};

export const stateLabel = ({ orderState }: Pick<AllianceOrder, 'orderState'>) =>
  stateLabels[Number(orderState)] ?? '';

/** Whether the mall has the money for it. */
export const hasMoney = ({ payState }: Pick<AllianceOrder, 'payState'>): boolean => Number(payState) === 2;

/** Whether nothing more comes of it, from the merchant or from the member. */
export const isOver = ({ orderState }: Pick<AllianceOrder, 'orderState'>) =>
  [3, 4, 5].includes(Number(orderState));

export function actionsOf(
  order: Pick<AllianceOrder, 'orderState' | 'returnable' | 'completionType'>,
): AllianceAction[] {
  const state = Number(order.orderState);
  if (state === 1) return ['cancelOrder', 'toPayMent'];
  if (state !== 2) return [];
  const completion = Number(order.completionType);
  const offered: Partial<Record<AllianceAction, boolean>> = {
    refundOrder: Number(order.returnable) === 1,
    orderEwm: completion > 2,
    enSureGoods: completion !== 1 && completion !== 3,
  };
  return (Object.keys(offered) as AllianceAction[]).filter((action) => offered[action]);
}

export const isOfProduct = ({ alliancesProductId }: Pick<AllianceOrder, 'alliancesProductId'>) =>
  Boolean(alliancesProductId);
