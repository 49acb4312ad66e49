/*
 * Draws one order at a merchant of the alliance as a card, in two forms that `isOfProduct` decides
 * between. An order of a product shows its cover and has its amount in the sum row. One without a
 * product shows the merchant's logo, carries number and amount among its small lines, and leaves
 * the sum row empty.
 */
import { get_datetime, goTo, inYuan } from 'shell';
import { Thumbnail } from '../../ui/pictures/thumbnail';
import {
  type AllianceAction,
  type AllianceOrder,
  actionLabels,
  actionsOf,
  isOfProduct,
  isOver,
  stateLabel,
} from '../alliance';
import { Actions, MerchantName, Sum } from '../order-card';

const mainActions: AllianceAction[] = ['toPayMent', 'orderEwm'];

export function AllianceCard({
  order,
  act,
}: {
  order: AllianceOrder;
  act: (action: AllianceAction) => unknown;
}) {
  const { orderNumber, alliancesId, alliancesName, price } = order;
  return (
    <li class="order-card">
      <header>
        <MerchantName name={alliancesName} open={() => goTo(`alliance/store?id=${alliancesId}`)} />
        <b class={isOver(order) ? 'over' : ''}>{stateLabel(order)}</b>
      </header>
      <button type="button" class="body" onClick={() => goTo(`orderDetail?order_number=${orderNumber}`)}>
        <What order={order} />
      </button>
      {isOfProduct(order) ? <Sum order_number={orderNumber} amount={price} /> : <p class="sum" />}
      <Actions labels={actionLabels} offered={actionsOf(order)} main={mainActions} act={act} />
    </li>
  );
}

/**
 * The remark of the buyer appears with products only. A reason for refusal appears in state 2
 * alone, for either form, so one that is still set in a later state stays hidden.
 */
function What({ order }: { order: AllianceOrder }) {
  const { orderNumber, title, coverImage, alliancesBusiness, price, createTime } = order;
  const { payRemarks, refusalReason, orderState } = order;
  const isProduct = isOfProduct(order);
  return (
    <span class="order-line">
      <Thumbnail src={isProduct ? coverImage : alliancesBusiness?.logo} size={77} />
      <span>
        <b class="two-lines">{title}</b>
        {!isProduct && <small>订单号码：{orderNumber}</small>}
        {!isProduct && <small>消费金额：￥{inYuan(price)}</small>}
        <small>下单时间：{get_datetime(createTime).date7}</small>
        {isProduct && payRemarks && <small class="whole">用户留言：{payRemarks}</small>}
        {Number(orderState) === 2 && refusalReason && <small class="whole">拒绝原因：{refusalReason}</small>}
      </span>
    </span>
  );
}
