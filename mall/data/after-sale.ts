/*
 * Takes an after-sale case from the member's request to its end. openCase ties a new case to one
 * order line; sendBack and merchantSteps then move it through order_back_state: 1 is open, 0
 * refused, 2 agreed, 3 goods sent back, 4 finished. Type 2 is refunded as soon as it is agreed,
 * type 1 once the goods are back, and type 3, an exchange, returns to state 2 on receipt until the
 * replacement goes out. Both ways to a refund end in refund, which settles money, points, earnings
 * and stock.
 */
import type { ServiceRecord } from '../../src/orders/records';
import { afterSaleButton } from '../../src/orders/states';
import { refuse } from '../answer';
import { type Mall, type Member, partOf } from '../mall';
import { takeBack } from './agent-stock';
import { shareOrder } from './earnings';
import { moveBalance, refundGoods } from './ledger';
import { linesLeft } from './order-lines';
import { moveStock, orderNumbered, type PlacedLine, type PlacedOrder } from './orders';
import { dispatch, sign } from './parcels';

/** A case as the mall keeps it, with the order and the line that it is about. */
export interface ServiceCase extends ServiceRecord {
  service_number: string;
  order: PlacedOrder;
  line: PlacedLine;
  reason_image: string;
  /** The merchant has the goods that the member has sent back. */
  isBack: boolean;
}

/** Newest first. */
const cases = partOf((): ServiceCase[] => []);

const exchange = 3;

function newCase(order: PlacedOrder, line: PlacedLine, kind: number, user_reason: string): ServiceCase {
  const isRefund = kind !== exchange;
  return {
    service_number: '',
    order,
    line,
    order_back_type: kind,
    order_back_state: 1,
    merchant_contacts: `${order.merchant_name}售后`,
    merchant_phone: '400-820-2027',
    merchant_province_name: '浙江省',
    merchant_city_name: '杭州市',
    merchant_region_name: '余杭区',
    merchant_address: '仓前街道良睦路 1399 号 3 号仓',
    admin_reason: '',
    logistics_number: '',
    logistics_name: '',
    logistics_number_touser: '',
    logistics_name_touser: '',
    product_name: line.product_name,
    product_attribute: line.product_attribute,
    product_cover_image: line.product_cover_image,
    product_number: line.product_number,
    user_reason,
    // What was really paid for the line, whatever the request says.
    back_money: isRefund ? line.product_actual_money : 0,
    back_integral: isRefund ? line.product_integral : 0,
    create_time: Date.now(),
    reason_image: '',
    isBack: false,
  };
}

export const casesOf = (mall: Mall, member: Member) =>
  cases(mall).filter(({ order }) => order.user_id === member.id);

export const caseNumbered = (mall: Mall, member: Member, number?: string): ServiceCase =>
  casesOf(mall, member).find(({ service_number }) => service_number === number) ?? refuse('售后单不存在');

/** What the member asks for. He may ask for what his order's page offers him. */
export interface Request {
  order_number?: string;
  order_back_type?: string;
  user_reason?: string;
  reason_image?: string;
  product_number?: string;
  product_id?: string;
  product_attribute?: string;
}

export function openCase(mall: Mall, member: Member, request: Request): ServiceCase {
  const order = orderNumbered(mall, request.order_number, member);
  // Without a product_id the first line of the order is taken; with one, the attribute has to
  // match too, since a product can be in the order in several variants.
  const line = order.product_list.find(
    ({ product_id, product_attribute }) =>
      !request.product_id ||
      (product_id === Number(request.product_id) && product_attribute === request.product_attribute),
  );
  if (!line) return refuse('订单中没有该商品');
  const kind = Number(request.order_back_type);
  if (![1, 2, exchange].includes(kind)) refuse('售后类型不正确');
  if (!request.user_reason?.trim()) refuse('请填写申请原因');
  // A case covers the whole line: for a line of 3 pieces, a request for 2 is refused.
  if (Number(request.product_number) !== line.product_number) refuse('商品数量不正确');
  const earlier = cases(mall).find(({ service_number }) => service_number === line.service_number);
  const offer = afterSaleButton(order, line, earlier?.order_back_type)?.does;
  if (offer === 'follow') refuse('该商品已申请过售后');
  if (offer !== (kind === exchange ? 'exchange' : 'refund')) refuse('该商品不支持此售后服务');

  const opened = newCase(order, line, kind, request.user_reason ?? '');
  opened.reason_image = request.reason_image ?? '';
  // The number ends in the count of the mall's cases including this one, so it is made before the
  // case joins the list.
  opened.service_number = `SH${order.order_number}${cases(mall).length + 1}`;
  cases(mall).unshift(opened);
  line.service_number = opened.service_number;
  // The case is in state 1 already; this call brings the line to the same state.
  move(opened, 1);
  return opened;
}

/**
 * The state is held twice, on the case and on its order line, and both have to change together.
 */
function move(of: ServiceCase, state: number): void {
  of.order_back_state = state;
  of.line.order_back_state = state;
}

/** The member has sent the goods back, or corrects how. */
export function sendBack(
  mall: Mall,
  of: ServiceCase,
  { name, number, code }: { name: string; number: string; code: string },
): void {
  // State 3 is let in so that the details can be corrected. isBack shuts out an exchange that is
  // in state 2 again because the merchant has received the goods.
  const isAwaited = of.order_back_type !== 2 && [2, 3].includes(of.order_back_state) && !of.isBack;
  if (!isAwaited) refuse('该售后单不需要填写退货物流');
  of.logistics_name = name;
  of.logistics_number = number;
  const to = {
    province: of.merchant_province_name,
    city: of.merchant_city_name,
    region: of.merchant_region_name,
  };
  dispatch(mall, number, { code, from: of.order.address_map.city, to });
  move(of, 3);
}

/** What a merchant does about a case, with the case in which he can do it. */
export const merchantSteps = {
  refuse: {
    // The take of a step does not test this itself, so a caller has to ask fits first.
    fits: ({ order_back_state }) => order_back_state === 1,
    take(_mall, of) {
      of.admin_reason = '商品已拆封使用，影响二次销售，如有疑问请联系客服';
      move(of, 0);
    },
  },
  agree: {
    fits: ({ order_back_state }) => order_back_state === 1,
    take(mall, of) {
      if (of.order_back_type === 2) refund(mall, of);
      else move(of, 2);
    },
  },
  receive: {
    fits: ({ order_back_state }) => order_back_state === 3,
    take(mall, of) {
      // Set before refund runs, which reads it to decide about the stock; for an exchange it is
      // what makes the last step fit.
      of.isBack = true;
      sign(mall, of.logistics_number);
      if (of.order_back_type === exchange) move(of, 2);
      else refund(mall, of);
    },
  },
  exchange: {
    fits: ({ order_back_type, order_back_state, isBack }) =>
      order_back_type === exchange && order_back_state === 2 && isBack,
    take(mall, of) {
      of.logistics_name_touser = '顺丰速运';
      // Derived from the order, so the same order gives the same number: id 12 makes SF7400095028.
      of.logistics_number_touser = `SF${7_400_000_000 + of.order.id * 7919}`;
      const { province, city, region } = of.order.address_map;
      dispatch(mall, of.logistics_number_touser, {
        code: 'SF',
        from: of.order.merchant_name,
        to: { province, city, region },
      });
      move(of, 4);
    },
  },
} satisfies Record<string, { fits(of: ServiceCase): boolean; take(mall: Mall, of: ServiceCase): void }>;

/** Money and red packets go back to where they came from, and goods that the merchant has go back on the shelf. */
function refund(mall: Mall, of: ServiceCase): void {
  const { order, line } = of;
  // The payer can be somebody other than the buyer: money goes back to the payer, points to the
  // buyer.
  const payer = mall.members.get(order.payer_id);
  const { order_number } = order;
  if (payer) refundGoods(payer, of.back_money, { order_number });
  // For an order that has ended, the earnings are shared again with the amount negated.
  if (order.order_end_time) {
    shareOrder(mall, order, -of.back_money);
    // takeBack finds the line through linesLeft, so it runs before the line is marked as refunded.
    if (of.isBack) takeBack(mall, order, line);
  }
  const buyer = mall.members.get(order.user_id);
  if (buyer) moveBalance(buyer, 'user_integral', of.back_integral, 86, { order_number });
  // In order state 1 the pieces return to stock without having been sent back.
  if (of.isBack || order.order_state === 1) moveStock(mall, line, line.product_number);
  line.isRefunded = true;
  move(of, 4);
  // Refunding one of two lines leaves the order's state alone; it becomes 3 when no line is left.
  if (!linesLeft(order).length) order.order_state = 3;
}
