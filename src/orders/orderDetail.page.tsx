/*
 * Shows a single order at a merchant of the alliance, or hands over to `startCase` when the
 * address has a mode. `details` holds the answer: `Page` draws the waiting view until there is
 * one, then the order with recommended goods after it. The order is asked for when the page is
 * ready and again through `whenShown`, so its state can change under the reader.
 */
import { $_GET, goTo, inYuan, ready, set_header, show, whenShown } from 'shell';
import { keepPlace } from '../ui/lists/place';
import { Later } from '../ui/waiting/later';
import { Awaited, needed } from '../ui/waiting/needed';
import { type AllianceOrder, isOfProduct, stateLabel } from './alliance';
import { startCase } from './detail/case';
import { Facts } from './detail/facts';
import { GoodsLine } from './detail/goods-line';
import { getCollectionGoods, Recommended } from './detail/recommended';
import { StateHead, type StatePicture } from './detail/state-head';
import { findAllianceOrder } from './shared';

/** One order at a merchant of the alliance. The mall's own have the page `order_detail`. */
const { order_number = '' } = $_GET;
const details = needed(() => findAllianceOrder(order_number));
const { ask: getOrderDetails } = details;

// With a mode the number is the one of a case of after-sale service.
if ($_GET.mode) startCase();
else {
  ready(() => {
    set_header('orderDetail', '订单详情');
    show(<Page />);
    keepPlace(document.documentElement);
    getOrderDetails();
    getCollectionGoods();
  });
  whenShown(getOrderDetails);
}

/**
 * Refunds under way (6) share the picture of returned orders (3). A state without an entry, such
 * as 5, gives undefined, and the head is then drawn without a picture of its own.
 */
const pictures: Record<number, StatePicture | undefined> = {
  1: 'paymentOrder',
  2: 'sendOrder',
  3: 'returnOrder',
  4: 'completedOrder',
  6: 'returnOrder',
};

function Page() {
  const order = details.answer.value;
  if (!order) return <Awaited of={details} name="订单" />;
  return (
    <>
      <Order order={order} />
      <Later>
        <Recommended />
      </Later>
    </>
  );
}

/**
 * Without a product the goods line stands for the merchant: his logo, his name, and a tap that
 * opens his store. The separate button with his name is left out then. The time of payment is
 * passed as 0 unless `payState` is 2.
 */
function Order({ order }: { order: AllianceOrder }) {
  const { alliancesId, alliancesName, alliancesProductId, alliancesBusiness, payState } = order;
  const price = inYuan(order.price);
  const isProduct = isOfProduct(order);
  return (
    <>
      <StateHead text={`订单${stateLabel(order)}`} picture={pictures[Number(order.orderState)]} />
      <section class="order-goods">
        {isProduct && (
          <button type="button" class="merchant go" onClick={() => goTo(`alliance/store?id=${alliancesId}`)}>
            {alliancesName}
          </button>
        )}
        <GoodsLine
          picture={isProduct ? order.coverImage : alliancesBusiness.logo}
          name={isProduct ? order.title : alliancesBusiness.alliancesName}
          price={price}
          count={1}
          open={() =>
            goTo(
              isProduct
                ? `alliance/goodsDetails?id=${alliancesProductId}&type=3`
                : `alliance/store?id=${alliancesId}&type=3`,
            )
          }
        />
        <dl>
          <dt>{Number(payState) === 1 ? '需' : '实'}付款</dt>
          <dd class="paid">￥{price}</dd>
        </dl>
      </section>
      <Facts
        number={order_number}
        times={[
          ['创建时间', order.createTime],
          ['付款时间', Number(payState) === 2 ? order.payTime : 0],
        ]}
      />
    </>
  );
}
