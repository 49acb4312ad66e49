/*
 * Shows one of the mall's own orders with its parcel, address, goods and times, or hands over to
 * `startCase` when the address has a mode. `details` loads the order and then the kinds of its
 * after-sale cases, and `Page` draws both from that one answer. Each line of goods may get a
 * button, which leads to an existing case or to the pages where a new one is asked for.
 */
import {
  $_GET,
  accDiv,
  ask,
  askRecord,
  dcmAdd,
  goTo,
  ignoreRefusal,
  inYuan,
  phoneUser,
  Refusal,
  ready,
  set_header,
  show,
  stored,
  whenShown,
} from 'shell';
import { regionText } from '../ui/forms/regions';
import { openProduct } from '../ui/goods/tapped';
import { keepPlace } from '../ui/lists/place';
import { shownText } from '../ui/texts/kept-text';
import { Later } from '../ui/waiting/later';
import { Awaited, needed } from '../ui/waiting/needed';
import { startCase } from './detail/case';
import { Facts } from './detail/facts';
import { GoodsLine } from './detail/goods-line';
import { getCollectionGoods, Recommended } from './detail/recommended';
import { StateHead } from './detail/state-head';
import type { DetailLine, OrderDetail } from './records';
import { followOrder } from './shared';
import {
  type AfterSaleButton,
  afterSaleButton,
  hasParcel,
  headline,
  isCollected,
  isPaid,
  statePicture,
} from './states';

const { order_number = '' } = $_GET;

/**
 * Order and kinds travel as one answer, so a line is never drawn with a button chosen before its
 * kind was looked up.
 */
interface Shown {
  order: OrderDetail;
  /** What the cases of its lines are about, by their numbers. */
  kinds: Map<string, number>;
}

const details = needed(async (): Promise<Shown> => {
  // The check for `product_list` has to follow directly: `kindsOfCases` and the drawing below both
  // map over it.
  const order = await askRecord<OrderDetail>('phone/order/find_order_detail', { order_number });
  // Of a friend's order the mall tells only what it takes to pay it.
  if (!order.product_list) throw new Refusal('other', '订单不存在');
  return { order, kinds: await kindsOfCases(order) };
});
const { ask: getOrderDetails } = details;

/** Until an order is completed all its cases are refunds. Afterwards only the case itself tells. */
async function kindsOfCases({ order_state, product_list }: OrderDetail): Promise<Map<string, number>> {
  // Stays empty for an order that isn't completed. A case that brings no answer gets no entry
  // either, and `kinds.get` then gives undefined for its line.
  const kinds = new Map<string, number>();
  if (Number(order_state) !== 4) return kinds;
  // Lines without a case have no number to ask about and are dropped here.
  const numbers = product_list.map(({ service_number }) => service_number).filter(Boolean);
  // The cases are asked about side by side. Each question has its own `catch`, so a refusal dealt
  // with there doesn't cost the other cases their answers.
  await Promise.all(
    numbers.map(async (service_number) => {
      const question = { service_number };
      const found = await ask<{ order_back_type: number } | null>(
        'phone/order/find_order_service',
        question,
      ).catch(ignoreRefusal);
      if (found) kinds.set(service_number, Number(found.order_back_type));
    }),
  );
  return kinds;
}

// With a mode the number is the one of a case of after-sale service.
if ($_GET.mode) startCase();
else {
  ready(() => {
    set_header('order_detail', '订单详情');
    show(<Page />);
    keepPlace(document.documentElement);
    getOrderDetails();
    getCollectionGoods();
  });
  whenShown(getOrderDetails);
}

/** Takes a line to the pages that ask for a refund, or for an exchange once its order is completed. */
function refundOrder(line: DetailLine, { address_map }: OrderDetail, does: 'refund' | 'exchange'): void {
  // Consignee and phone belong to the order, not to the line, and are added so that the next page
  // has them at hand. They come after the spread and so win over fields of the same name in the
  // line. The store is written before `goTo`, since the page is left with that call.
  const { consignee_name, phone } = address_map;
  stored.set('refundOrderInfo', { order_number, ...line, consignee_name, phone });
  goTo(does === 'exchange' ? 'refundChoose?aftersale=1' : 'refundChoose');
}

/**
 * Opens this same page with the number of the case in place of the order's. The mode in the
 * address is what makes it start as a case.
 */
const follow = ({ service_number }: DetailLine) =>
  goTo(`order_detail?order_number=${service_number}&mode=return`);

function Page() {
  const shown = details.answer.value;
  if (!shown) return <Awaited of={details} name="订单" />;
  return (
    <>
      <Order {...shown} />
      <Later>
        <Recommended />
      </Later>
    </>
  );
}

/**
 * `isOwn` compares as numbers, so an id given as text matches too. While no user is known the
 * right side is NaN, which equals nothing, and no line gets a button.
 */
function Order({ order, kinds }: Shown) {
  // An agent also sees the orders of those below him, who alone can ask for a refund.
  const isOwn = Number(order.user_id) === Number(phoneUser.value?.user_id);
  return (
    <>
      <StateHead text={headline(order)} picture={statePicture(order)} />
      {isPaid(order) && <ParcelRow order={order} />}
      {isCollected(order) ? <Store of={order} /> : <Consignee of={order} />}
      <section class="order-goods">
        <button type="button" class="merchant go" onClick={() => goTo(`store?id=${order.merchant_id}`)}>
          {order.merchant_name}
        </button>
        <ul>
          {order.product_list.map((line, place) => (
            <Line
              key={place}
              line={line}
              order={order}
              button={isOwn ? afterSaleButton(order, line, kinds.get(line.service_number)) : undefined}
            />
          ))}
        </ul>
        <dl>
          <dt>{isPaid(order) ? '实' : '需'}付款(含运费)</dt>
          <dd class="paid">￥{inYuan(order.total_amount)}</dd>
          <dt>实抵扣红包</dt>
          <dd>{order.total_integral}</dd>
        </dl>
      </section>
      <Facts number={order_number} times={timesOf(order)} />
    </>
  );
}

/**
 * A step that hasn't been reached is passed as 0, whatever time the record holds. A paid order in
 * state 2, for example, passes on its times of creation, payment and dispatch, and 0 for
 * completion.
 */
function timesOf(order: OrderDetail): [name: string, time: number][] {
  const { order_time, order_completion_time, logistics_time, order_end_time } = order;
  const state = Number(order.order_state);
  return [
    ['创建时间', order_time],
    ['付款时间', isPaid(order) ? order_completion_time : 0],
    ['发货时间', isPaid(order) && state >= 2 ? logistics_time : 0],
    ['完成时间', state === 4 ? order_end_time : 0],
  ];
}

/**
 * Drawn for paid orders only. One without a parcel gets a plain sentence instead of a button, so
 * there is nothing to press that would lead nowhere.
 */
function ParcelRow({ order }: { order: OrderDetail }) {
  if (!hasParcel(order)) return <p class="parcel-row">暂无物流信息</p>;
  return (
    <button type="button" class="parcel-row go" onClick={() => followOrder(order, order.product_list)}>
      点击查看物流详情
    </button>
  );
}

const Store = ({ of: { agent_name, agent_address } }: { of: OrderDetail }) => (
  <section class="consignee">
    <p>
      <b>到店自取：{agent_name}</b>
    </p>
    <p>门店地址：{agent_address}</p>
  </section>
);

function Consignee({ of }: { of: OrderDetail }) {
  const { consignee_name, phone, detailed_address } = of.address_map;
  return (
    <section class="consignee">
      <p>
        <b>收货人：{shownText(consignee_name)}</b> {phone}
      </p>
      <p>
        收货地址：{regionText(of.address_map)} {shownText(detailed_address)}
      </p>
    </section>
  );
}

/**
 * `button` is undefined for someone else's order, and where `afterSaleButton` offers nothing. Once
 * `follow` is ruled out, `does` can only be a refund or an exchange, which is what `refundOrder`
 * accepts.
 */
function Line({ line, order, button }: { line: DetailLine; order: OrderDetail; button?: AfterSaleButton }) {
  const { product_id, product_number, product_actual_money, product_integral } = line;
  // The line holds totals for all its pieces, in money and in red packets, so both are added
  // before dividing. With 30 in money, 6 in red packets and 3 pieces, the price shown for one is
  // 36 / 3 = 12.
  const unitPrice = accDiv(dcmAdd(product_actual_money, product_integral), product_number);
  return (
    <li>
      <GoodsLine
        picture={line.product_cover_image}
        name={line.product_name}
        about={line.product_attribute}
        price={inYuan(unitPrice)}
        count={product_number}
        open={(tap) => openProduct(tap, { ...line, id: product_id })}
      />
      {button && (
        <button
          type="button"
          class="button soft grey after-sale"
          onClick={() => (button.does === 'follow' ? follow(line) : refundOrder(line, order, button.does))}
        >
          {button.label}
        </button>
      )}
    </li>
  );
}
