/*
 * Turns a checkout request into placed orders. buy looks up address, store, goods and payment way,
 * lets billOf work out the amounts from the mall's own records, and compares them with those that
 * were sent. After that it uses up the coupon, clears the cart rows and places one order for each
 * merchant. The helpers check one matter each and end a bad request through refuse or refuseGoods,
 * which the code relies on not to return. Ids and counts may arrive as text, so they go through
 * Number before they are compared.
 */
import { checkoutLine, choiceOf, findUnchosen, specificationsOf } from '../../src/catalogue/specifications';
import type { FreightTemplate } from '../../src/checkout/freight';
import { stockName } from '../../src/checkout/order-items';
import { billOf, type ProductPrice, pricesIn } from '../../src/checkout/pricing';
import { storeAddress } from '../../src/checkout/stores';
import type { CheckoutLine } from '../../src/checkout/temporary-order';
import { isSoldIn } from '../../src/shell/values/region';
import { leastAmount } from '../../src/ui/payment/way-rules';
import { refuse } from '../answer';
import { recordsOf } from '../fields';
import { metresBetween, pointOfAddress } from '../geography';
import type { Mall, Member } from '../mall';
import { type Grade, gradeId } from './agents';
import { cartOf, checkPurchase, refuseGoods, removeFromCart } from './carts';
import { heldCoupons } from './coupons';
import { freightTemplates } from './freight';
import type { Address } from './members';
import {
  addressOf,
  cents,
  type Draft,
  lineOf,
  type PlacedLine,
  type PlacedOrder,
  placeOrder,
} from './orders';
import type { Product } from './products';
import { discountOf, permittedWays, wayPrices } from './ways';

/** The goods of one merchant, as whoever orders them names them. What they cost the mall knows itself. */
interface Item {
  merchant_id: number;
  /**
   * The address of the first item holds for the whole checkout.
   */
  user_address_id: number;
  user_back: string;
  order_merchant: {
    product_id: number;
    /**
     * Read for the message when the product is gone; otherwise the mall's own name is used.
     */
    product_name: string;
    product_number: number;
    /**
     * The ids of the chosen specification values, joined by commas.
     */
    product_attribute_id: string;
    /** What he has been told that they cost, before any discount. */
    product_shop_money: number;
  }[];
}

/**
 * Keyed by the id as text, the form in which billOf takes the templates.
 */
const freight: ReadonlyMap<string, FreightTemplate> = new Map(
  [...freightTemplates.values()].map((template) => [String(template.id), template]),
);

/**
 * Places the orders of one checkout, one for each merchant: all of them, or none. The amounts that come along have to
 * be the mall's own. The rows of the cart that the goods come from go with them, and have to be there.
 */
export function buy(
  mall: Mall,
  member: Member,
  params: Record<string, string>,
  pricesOf?: (products: readonly Product[]) => ProductPrice[],
): PlacedOrder[] {
  const items = recordsOf<Item>(params.order_product);
  if (!items.length) refuse('请选择商品');
  const address =
    member.addresses.find(({ id }) => id === Number(items[0]?.user_address_id)) ?? refuse('请选择收货地址');
  const store = servingStore(mall, address, params);
  // One group for each item, in the order sent; the bill is read by the same places further down.
  // The first line can speak for its group, because wanted has refused goods of another merchant.
  // A group without lines is refused.
  const groups = items.map((item) => {
    const lines = item.order_merchant.map((line) => wanted(mall, item, line));
    const { merchant_id, merchant_name } = lines[0]?.product ?? refuse('请选择商品');
    return { merchant_id, merchant_name, user_back: item.user_back, lines };
  });
  const all = groups.flatMap(({ lines }) => lines);
  // Goods bought without the cart name no rows. Splitting an empty text would give row 0, which
  // checkRows would then miss in the cart.
  const rows = params.shop_car_id ? params.shop_car_id.split(',').map(Number) : [];
  checkRows(mall, member, rows, all);
  checkTogether(member, all);
  // What a store hands out has no way to go.
  if (params.distributionMode !== '2') checkDestination(all, address);
  const products = all.map(({ product }) => product);
  const way = payable(mall, member, products, Number(params.pay_type));

  // 1 marks a coupon that can still be used, 2 one that has been.
  const coupons = heldCoupons(mall, member).filter(({ is_use }) => is_use === 1);
  // Missing or empty, this is NaN or 0: no coupon is offered to the bill, and the check for a lost
  // one is skipped.
  const couponId = Number(params.coupon_user_id);
  // The whole balance of packets is offered as soon as the member wants to use any; the bill
  // settles how many count. The result has to equal the number sent, so a balance that has shrunk
  // meanwhile ends in a refusal, not in another price.
  const bill = billOf({
    groups: groups.map(({ merchant_id, merchant_name, lines }) => ({
      merchant_id,
      merchant_name,
      product_list: lines.map(({ priced }) => priced),
    })),
    prices: pricesOf?.(products) ?? pricesIn(way.dict_code, wayPrices(products)),
    discount: discountOf(mall, member),
    packets: Number(params.total_integral) ? member.user_integral : 0,
    coupons: coupons.filter(({ id }) => id === couponId),
    province: address.province_code,
    freight,
    least: leastAmount(way.title),
    now: Date.now(),
  });
  if (couponId && !bill.coupon) refuse('优惠券已失效，请重新确认订单');
  if (bill.packets !== Number(params.total_integral))
    refuse(`${namesOf(all)}可用的红包有变化，请重新确认订单`);
  // Goods of 200, less 15 in packets, with freight of 6 and 4 for two merchants, come to 195. That
  // has to equal total_amount; cents comes first because sums of fractions can carry a tiny binary
  // remainder.
  const due = bill.goods - bill.packets + bill.freight.reduce((sum, one) => sum + one, 0);
  if (cents(due) !== Number(params.total_amount)) {
    // The difference may also come from freight or discount. If no line has a new price, the
    // message names all goods.
    const changed = all.filter(({ hasNewPrice }) => hasNewPrice);
    refuse(`${namesOf(changed.length ? changed : all)}价格有变化，请重新确认订单`);
  }

  // The mall is changed from here on. Every refuse in this function stands above, so that a
  // checkout turned down there keeps its coupon and cart rows; a new check belongs above too.
  const coupon = coupons.find(({ id }) => id === bill.coupon?.id);
  if (coupon) coupon.is_use = 2;
  removeFromCart(mall, member, rows);
  return groups.map(({ merchant_id, merchant_name, user_back, lines }, place) => {
    const share = bill.orders[place] ?? { total: 0, packets: 0, linePackets: [], lineTotals: [] };
    // Amounts are taken from the bill by place, first the order and then the line, so neither list
    // may be sorted or filtered in between. The store's fields come last and add the place of
    // collection.
    const draft: Draft = {
      merchant_id,
      merchant_name,
      total_amount: share.total,
      total_integral: share.packets,
      advance_pay: way.dict_code,
      product_list: lines.map(({ placed }, line) => ({
        ...placed,
        product_actual_money: share.lineTotals[line] ?? 0,
        product_integral: share.linePackets[line] ?? 0,
      })),
      address_map: addressOf(address),
      coupon_user_id: coupon?.id ?? 0,
      distributionMode: Number(params.distributionMode) || 1,
      pay_source_mall: Number(params.pay_source_mall) || 1,
      user_back: user_back ?? '',
      ...store,
    };
    return placeOrder(mall, member, draft);
  });
}

/**
 * One ordered line in three forms: the mall's product, the line that the bill is worked out from,
 * and the line that the order keeps.
 */
interface Wanted {
  product: Product;
  priced: CheckoutLine;
  placed: PlacedLine;
  /** Its price has changed since the member has put it into his cart, or has begun to buy it. */
  hasNewPrice: boolean;
}

/**
 * Two sizes of one product count once. One name stands alone; of three, the first is named with
 * the number 3.
 */
const namesOf = (lines: readonly Wanted[]): string => {
  const names = [...new Set(lines.map(({ product }) => product.product_name))];
  return names.length > 1 ? `${names[0]}等${names.length}种商品` : `${names[0]}`;
};

/** Rows of the cart that are gone, or hold another number of pieces, may have been ordered on another page or phone. */
function checkRows(mall: Mall, member: Member, ids: readonly number[], lines: readonly Wanted[]): void {
  const goodsOf = (line: Pick<CheckoutLine, 'product_id' | 'attribute_ids' | 'product_number'>) =>
    [line.product_id, line.attribute_ids, line.product_number].join(' ');
  const held = new Map(cartOf(mall, member).map((row) => [row.id, goodsOf(row)]));
  const ordered = lines.map(({ priced }) => goodsOf(priced));
  // A missing row gives an empty text, which equals no ordered line. The check runs one way: each
  // named row has to be among the goods, with the same choice and number, but goods may come
  // without a row.
  if (!ids.every((id) => ordered.includes(held.get(id) ?? '')))
    refuse(`购物车里的${namesOf(lines)}有变化，可能已经下过单`);
}

function checkDestination(lines: readonly Wanted[], address: Address): void {
  const { province, city, province_code: provinceCode, city_code: cityCode } = address;
  for (const { product } of lines) {
    if (!isSoldIn(product, { provinceCode, cityCode })) refuseGoods(product, `暂不销往${province}${city}`);
  }
}

/** Several lines may name the same goods: there have to be enough for all of them. */
function checkTogether(member: Member, lines: Wanted[]): void {
  for (const { product, placed } of lines) {
    const names = placed.product_attribute_names;
    // Lines of 3 and 2 pieces of the same choice are both checked as 5, since each alone might fit
    // the stock or limit where the two together do not. Comparing products by identity works
    // because wanted takes them from the mall's map.
    const count = lines
      .filter((other) => other.product === product && other.placed.product_attribute_names === names)
      .reduce((sum, other) => sum + other.placed.product_number, 0);
    checkPurchase(member, product, names, count);
  }
}

function wanted(
  mall: Mall,
  { merchant_id }: Item,
  {
    product_id,
    product_name,
    product_number,
    product_attribute_id,
    product_shop_money,
  }: Item['order_merchant'][number],
): Wanted {
  const product = mall.products.get(Number(product_id)) ?? refuse(`${product_name}不存在或已下架`);
  if (product.merchant_id !== Number(merchant_id)) refuseGoods(product, '商品与店铺不符');
  const count = Number(product_number);
  // Turns away 0, fractions, negative numbers and text that is no number; a negative count would
  // lower the sum of the order.
  if (!Number.isInteger(count) || count < 1) refuseGoods(product, '商品数量不正确');
  const specifications = specificationsOf(product.product_attribute);
  const choice = choiceOf(specifications, String(product_attribute_id).split(',').map(Number));
  if (findUnchosen(specifications, choice).length) refuseGoods(product, '请选择商品规格');
  const priced = checkoutLine(product, choice, count);
  // The price sent is that of the whole line: 3 pieces at 12.5 have to be 37.5. A difference
  // refuses nothing here; it tells buy which goods to name if the total does not match.
  return {
    product,
    priced,
    placed: lineOf(product, stockName(priced), count),
    hasNewPrice: cents(Number(priced.single_money) * count) !== Number(product_shop_money),
  };
}

/**
 * A way has to exist in the mall, be open to the member's star and have a price for every product.
 * One product without a price rules it out for the whole checkout.
 */
function payable(mall: Mall, member: Member, products: Product[], code: number) {
  const way = mall.paymentWays.find(({ dict_code }) => dict_code === code);
  const prices = pricesIn(code, wayPrices(products));
  const hasPrices = products.every(({ id }) => prices.some(({ product_id }) => product_id === id));
  return way && hasPrices && permittedWays(member.star).includes(code) ? way : refuse('请选择其他付款方式');
}

/** The store that hands the goods over. One that brings them has to be near enough. */
function servingStore(
  mall: Mall,
  address: Address,
  { distributionMode, is_yourself, agent_id }: Record<string, string>,
): Partial<PlacedOrder> {
  if (distributionMode !== '2' && distributionMode !== '3') return { is_yourself: 0 };
  // Merchants without a store fall out, as flatMap drops the empty list.
  const stores = [...mall.merchants.values()].flatMap(({ store }) => store ?? []);
  const store = is_yourself === '1' && stores.find(({ id }) => id === Number(agent_id));
  if (!store) refuse('请选择自提门店');
  const home = pointOfAddress(address.province + address.city + address.region);
  const distance = home && metresBetween(home, { lng: store.anglex, lat: store.angley });
  // Written as a negation on purpose of the unknown: if the address has no point, the distance
  // becomes NaN, each comparison with it is false, and the delivery is refused. Asking whether it
  // is greater would let it through.
  if (distributionMode === '3' && !(Number(distance) <= store.angleOther)) refuse('收货地址超出门店配送范围');
  return {
    is_yourself: 1,
    agent_id: store.id,
    agent_name: store.agentName,
    agent_address: storeAddress(store),
  };
}

/** Agents buy at the prices of their grade: its part of what the shop takes. */
const gradeShares: Record<Grade, number> = { province: 0.7, city: 0.74, region: 0.77, store: 0.8 };

/**
 * Reckoned from the price in force, so a flash sale lowers it too: goods at 100 yuan cost a city
 * agent 74 and a store 80.
 */
export const gradePrices = (products: readonly Product[], grade: Grade) =>
  products.map(({ id, product_shop_money }) => ({
    grade_id: gradeId(grade),
    product_id: id,
    pay_money: cents(product_shop_money * gradeShares[grade]),
  }));
