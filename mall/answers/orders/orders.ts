/*
 * Answers requests about a member's orders, from the list through cancelling, pick-up and receipt
 * to the courier's steps. Orders are looked up either by id among the member's own or by number,
 * where a separate test decides how much is shown. Before an order is changed, its state is
 * checked again, because the phone may be showing an old one. The goods a member has bought also
 * decide what is suggested to him.
 */
import { type Answers, type Question, refuse } from '../../answer';
import {
  cents,
  closeOrder,
  concerns,
  isOfEdition,
  orderNumbered,
  ordersOf,
  type PlacedLine,
  type PlacedOrder,
  receive,
} from '../../data/orders';
import { stepsOf } from '../../data/parcels';
import { viewForFriend } from '../../data/payments';
import { forSale, listed } from '../../data/products';
import { counted, page } from '../../lists';
import { codePicture } from '../../pictures/qr-code';

export const answers: Answers = {
  /** By the state of payment or of the goods. What has to be sent is paid, and what has to be paid is not closed. */
  'phone/order/find_order'({ mall, params, member }) {
    const { order_transaction_state, order_state, evaluate } = params;
    const found = ordersOf(mall, member()).filter((order) => {
      if (!isOfEdition(order, params.pay_source_mall)) return false;
      // Asking for unpaid orders settles the matter here, and order_state is no longer looked at.
      // State 5 is a closed order, which nobody has to pay.
      if (order_transaction_state === '1')
        return order.order_transaction_state === 1 && order.order_state !== 5;
      if (order_state && order.order_state !== Number(order_state)) return false;
      if (order_state === '1') return order.order_transaction_state === 2;
      // With evaluate 1, only orders not yet evaluated remain; otherwise the order has passed all
      // the tests.
      return evaluate !== '1' || order.order_evaluate_state === 0;
    });
    // The list calls the lines order_product, while the detail below keeps product_list.
    return counted(
      found.map(({ product_list, ...order }) => ({ ...order, order_product: product_list })),
      params,
    );
  },

  /** Whoever is asked to pay for a friend learns only what that takes. */
  'phone/order/find_order_detail'({ mall, params, member }) {
    const own = member();
    // Searched without the member, since a friend who pays must find the order too. The next line
    // decides what he sees.
    const order = orderNumbered(mall, params.order_number);
    if (!concerns(mall, order, own)) return viewForFriend(mall, params.order_number, own);
    // If the buyer is no longer found, the name and picture of the asking member stand in.
    const { user_name, user_head } = mall.members.get(order.user_id) ?? own;
    const product_list = order.product_list.map((line) => ({
      ...line,
      order_number: order.order_number,
      profit: profitOf(line, mall.products.get(line.product_id)?.product_money),
    }));
    return { ...order, user_name, user_head, product_list };
  },

  'phone/order/delete_order'(question) {
    const { order_state, cancel_reason } = question.params;
    const order = ownOrder(question);
    // Cancelling takes both the target state 5 and a reason, and it is open only to orders not yet
    // paid.
    if (order_state !== '5' || !cancel_reason) return refuse('请选择取消原因');
    if (order.order_transaction_state !== 1) refuse('订单已付款，请申请退款');
    closeOrder(question.mall, order);
    order.cancel_reason = cancel_reason;
  },

  'phone/order/delete_order_complete'(question) {
    const order = ownOrder(question);
    // Only orders in state 4, which are completed, or 5, which are closed, can go.
    if (order.order_state !== 4 && order.order_state !== 5) refuse('订单还未完成，不能删除');
    // The order is only marked and stays in the data.
    order.isDeleted = true;
  },

  'phone/order/update_state_order'({ mall, params, member }) {
    // Here the member is passed along, unlike in the detail, where friends may look too.
    const order = orderNumbered(mall, params.order_number, member());
    if (order.order_state !== 2 || order.order_transaction_state !== 2)
      refuse('订单状态已变化，不能确认收货');
    receive(mall, order);
  },

  /** The code that the store's staff scan to hand an order over. */
  'phone/third/invite_code'(question) {
    const order = ownOrder(question);
    if (!order.is_yourself || order.distributionMode === 3) refuse('该订单不支持到店自取');
    // Stands before the general test of the state, so that an order already handed over gets a
    // message of success and not one about a changed state.
    if (order.order_state === 4) refuse('到店自取成功');
    if (order.order_state !== 1 || order.order_transaction_state !== 2) refuse('订单状态已变化，不能自取');
    return codePicture(question.mall, question.params.url, { user_id: order.user_id });
  },

  /** 1: parcels are followed through the service whose answers have `Traces`. */
  'parameter/getParameter': () => ({ kdiType: 1 }),

  'phone/order/find_order_logistics'({ mall, params, member }) {
    // The steps are open to members only, but they aren't tied to one of his orders.
    member();
    const steps = stepsOf(mall, params.text ?? '');
    return {
      LogisticCode: params.text,
      ShipperCode: params.logistics_code,
      Success: steps.length > 0,
      Traces: steps.map(({ time, text }) => ({ AcceptTime: chinaTime(time), AcceptStation: text })),
    };
  },

  /** More of the departments in which the member has bought, the best sellers first. */
  'phone/product/find_like_product'({ mall, params, member }) {
    // The department is the id without its last two digits: 1234 and 1250 both belong to 12.
    const departmentOf = (id: number) => Math.floor(id / 100);
    const bought = ordersOf(mall, member()).flatMap(({ product_list }) =>
      product_list.map(({ product_id }) => departmentOf(product_id)),
    );
    const isLiked = ({ id }: { id: number }) => bought.includes(departmentOf(id));
    // Two sorts work together because toSorted is stable: the second brings the liked departments
    // forward and keeps the order by sales within both groups. Swapped, sales would decide alone.
    // Without any orders, the list is simply sorted by sales.
    const goods = forSale(mall)
      .toSorted((a, b) => b.product_saless - a.product_saless)
      .toSorted((a, b) => Number(isLiked(b)) - Number(isLiked(a)));
    return page(goods.map(listed), params);
  },
};

/**
 * Searches only the member's orders, so the id of somebody else's order is refused like an unknown
 * one.
 */
function ownOrder({ mall, params, member }: Question): PlacedOrder {
  return ordersOf(mall, member()).find(({ id }) => id === Number(params.id)) ?? refuse('订单不存在');
}

/** Of a whole line, in yuan. */
const profitOf = ({ product_actual_money, product_number }: PlacedLine, cost = 0) =>
  cents(Math.max(0, product_actual_money - cost * product_number));

/** As the courier writes it: 2027-01-08 09:30:00. */
const chinaTime = (time: number) =>
  new Date(time + 8 * 3600_000).toISOString().slice(0, 19).replace('T', ' ');
