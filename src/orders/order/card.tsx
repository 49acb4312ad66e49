/*
 * Draws one order of a list as a card, from the merchant's name down to the buttons. The order is
 * only read here: a pressed action goes to the caller through `act`, while `update` is handed to
 * the pick-up code alone. `Goods` and `Line` are exported, so the rows for goods can also be drawn
 * outside this card.
 */
import { goTo } from 'shell';
import { Thumbnail } from '../../ui/pictures/thumbnail';
import { Actions, MerchantName, Sum } from '../order-card';
import type { Order, OrderLine } from '../records';
import {
  actionLabels,
  actionsOf,
  hasPickUpCode,
  isOver,
  isPaidOffline,
  type OrderAction,
  stateLabel,
} from '../states';
import { explainPickUp, yourself } from './pick-up';

const mainActions: OrderAction[] = ['toPayMent', 'enSureGoods', 'toGoodComments'];

/**
 * A pick-up order shows its code label in place of the state, so a card has one or the other and
 * `isOver` matters only for the second.
 */
export function OrderCard({
  order,
  act,
  update,
}: {
  order: Order;
  act: (action: OrderAction) => unknown;
  /** Asks anew how the orders stand. */
  update: () => void;
}) {
  const { order_number, merchant_id, merchant_name, total_amount } = order;
  return (
    <li class="order-card">
      <header>
        <MerchantName name={merchant_name} open={() => goTo(`store?id=${merchant_id}`)} />
        {isPaidOffline(order) && <em>线下支付订单</em>}
        {hasPickUpCode(order) ? (
          <PickUpLabel open={() => yourself(order, update)} />
        ) : (
          <b class={isOver(order) ? 'over' : ''}>{stateLabel(order)}</b>
        )}
      </header>
      <Goods of={order} />
      <Sum order_number={order_number} amount={total_amount} />
      <Actions labels={actionLabels} offered={actionsOf(order)} main={mainActions} act={act} />
    </li>
  );
}

/** The goods of an order, which open its own page. */
export const Goods = ({ of: { order_number, order_product } }: { of: Order }) => (
  <button type="button" class="body" onClick={() => goTo(`order_detail?order_number=${order_number}`)}>
    {order_product.map((line, place) => (
      <Line key={place} line={line} />
    ))}
  </button>
);

/**
 * Asks for no `product_id`, which lets `CaseCard` draw a case of after-sale service with the same
 * row: it spreads its entry and puts its own picture in as `product_cover_image`.
 */
export const Line = ({ line }: { line: Omit<OrderLine, 'product_id'> }) => (
  <span class="order-line">
    <Thumbnail src={line.product_cover_image} size={77} />
    <span>
      <span class="two-lines">{line.product_name}</span>
      {line.product_attribute && <small>{line.product_attribute}</small>}
      <small>数量：{line.product_number}件</small>
    </span>
  </span>
);

const PickUpLabel = ({ open }: { open: () => void }) => (
  <span class="collect">
    <button type="button" class="code" onClick={open}>
      到店自取
    </button>
    <button type="button" class="about" aria-label="到店自取说明" onClick={explainPickUp}>
      <i>?</i>
    </button>
  </span>
);
