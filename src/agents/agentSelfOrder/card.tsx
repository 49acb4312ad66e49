/*
 * Draws one order as a card with its products, place, payment and state. The card itself sends
 * nothing: the button calls `handOver` from whoever draws the card, and appears only where
 * `canHandOver` allows it. Further products are folded under the first, and the buyer's name and
 * address appear in a layer of their own after a tap.
 */
import type { ComponentChild, ComponentChildren } from 'preact';
import { get_datetime, inYuan, pop_init } from 'shell';
import { shownText } from '../../ui/texts/kept-text';
import { buyersAddress, canHandOver, isCollected, placeOf, plainName, type SelfOrder } from '../self-orders';

/** An order that the store hands over. `way` is what the mall calls the way in which it was paid. */
export function SelfOrderCard({
  order,
  way,
  handOver,
  isBusy,
}: {
  order: SelfOrder;
  way: ComponentChild;
  handOver: () => void;
  isBusy: boolean;
}) {
  // The state and the way of paying are compared as numbers below, so text from the mall works
  // too. Only state 1 reads as not yet collected; any other value reads as collected. An order
  // without an end time has no row for it.
  const { createTime, orderEndTime, orderState, orderNumber, totalAmount, advancePay, phone } = order;
  return (
    <li class="self-order">
      <h2>{get_datetime(createTime, '-').date6}</h2>
      <dl>
        <Row name="产品名称">
          <Products of={order.orderProducts ?? []} />
        </Row>
        <Row name="取货地点">{shownText(placeOf(order))}</Row>
        <Row name="取货方式">{isCollected(order) ? '到店自取' : '送货上门'}</Row>
        <Row name="已取货">{Number(orderState) === 1 ? '否' : '是'}</Row>
        <Row name="付款金额">{inYuan(totalAmount)}元</Row>
        <Row name="付款方式">{Number(advancePay) === 7 ? <em>{way}</em> : way}</Row>
        <Row name="联系电话">
          {phone}
          <button type="button" class="link" onClick={() => seeInfo(order)}>
            查看详细
          </button>
        </Row>
        <Row name="订单号码">{orderNumber}</Row>
        {orderEndTime && <Row name="完成时间">{get_datetime(orderEndTime, '-').date7}</Row>}
      </dl>
      {canHandOver(order) && (
        <footer>
          <button type="button" class="button soft" disabled={isBusy} onClick={handOver}>
            确认完成
          </button>
        </footer>
      )}
    </li>
  );
}

/**
 * Draws a term with its description, so it has to stand in a `dl`, as it does both in the card and
 * in the buyer's layer.
 */
const Row = ({ name, children }: { name: string; children: ComponentChildren }) => (
  <div>
    <dt>{name}</dt>
    <dd>{children}</dd>
  </div>
);

/** The first product; a tap on it shows the others. */
function Products({ of: [first, ...others] }: { of: SelfOrder['orderProducts'] }) {
  // An order without products leaves the field empty, and a single product stands there without
  // anything to open. With three, the first is shown with 共3种商品, and the other two unfold below
  // it. This counts entries, not pieces: the pieces stand behind the x of each product. The
  // browser's own `details` does the folding, so no state is kept here.
  if (!first) return null;
  if (!others.length) return <Product of={first} />;
  return (
    <details>
      <summary>
        <Product of={first} />
        <small>共{others.length + 1}种商品</small>
      </summary>
      {others.map((product, place) => (
        <Product key={place} of={product} />
      ))}
    </details>
  );
}

const Product = ({
  of: { productName, productNumber, productAttribute },
}: {
  of: SelfOrder['orderProducts'][number];
}) => (
  <span class="product">
    {plainName(productName)} x{productNumber}
    {productAttribute && <small>{productAttribute}</small>}
  </span>
);

/** The buyer, for whoever has to reach him. */
function seeInfo(order: SelfOrder): void {
  // Here the number is a link that starts a call on a phone, while on the card it is plain text.
  pop_init('buyer', true, undefined, '联系信息').show(
    <dl class="buyer">
      <Row name="联系人：">{shownText(order.consigneeName)}</Row>
      <Row name="联系电话：">
        <a href={`tel:${order.phone}`}>{order.phone}</a>
      </Row>
      <Row name="联系地址：">{shownText(buyersAddress(order))}</Row>
    </dl>,
  );
}
