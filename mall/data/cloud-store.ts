import { sumOf } from '../../src/agents/cloudstore/amounts';
import { type CloudOrder, kinds } from '../../src/agents/cloudstore/records';
import { refuse } from '../answer';
import { recordsOf } from '../fields';
import { type Mall, type Member, partOf } from '../mall';
import { addressesKnownTo } from './customers';
import { moveBalance, payGoods } from './ledger';
import type { Address } from './members';
import { addressOf, enterPaidOrder, lineOf, moveStock, type PlacedLine } from './orders';
import { checkPayPassword } from './pay-passwords';
import { way } from './payments';
import { hasCloudStore } from './permissions';
import type { Product } from './products';

/** An order of the cloud store. What it sends to a customer also stands among his orders, once it is paid. */
export interface PlacedCloudOrder extends CloudOrder {
  payer: Member;
  /** The member for whom it is: the payer himself, or a customer. */
  buyer: Member;
  address: Address;
  product: Product;
  line: PlacedLine;
  /** What is paid from the balance. */
  due: number;
  /** What it does to the goods; 0 until the payer has said so. */
  kind: number;
  /** The member out of whose store the goods come; none where the mall supplies them. */
  seller?: Member;
}

interface CloudStores {
  /** How many pieces of each product a member has, by his number and the product's. */
  held: Map<number, Map<number, number>>;
  /** Newest first. */
  orders: PlacedCloudOrder[];
}

const minute = 60_000;
const day = 24 * 60 * minute;

/** What the mall sells to cloud stores: its own goods, as long as everybody may buy any number of them. */
export const isForCloudStores = (product: Product): boolean =>
  Boolean(product.is_self && product.product_isgrounding) &&
  !product.is_autarky &&
  product.type !== 2 &&
  !product.is_address &&
  !product.product_limit &&
  product.buy_user === 1;

/** The first member has bought into his store before. */
const stores = partOf((mall): CloudStores => {
  const all: CloudStores = { held: new Map(), orders: [] };
  const own = mall.members.get(1);
  const [address] = own?.addresses ?? [];
  if (!own || !address) return all;
  const goods = [...mall.products.values()].filter(isForCloudStores).slice(0, 12);
  for (const [place, product] of goods.entries()) {
    const isCancelled = place % 6 === 4;
    const productNumber = 5 + ((place * 7) % 20);
    const time = Date.now() - (goods.length - place) * 5 * day;
    const past = newOrder(all, { payer: own, buyer: own, address, product, productNumber, packets: 0, time });
    Object.assign(past, { kind: kinds.purchase, state: isCancelled ? 4 : 3 });
    if (!isCancelled) add(all, own, product, productNumber);
  }
  return all;
});

function newOrder(
  { orders }: CloudStores,
  {
    product,
    productNumber,
    packets,
    time = Date.now(),
    ...people
  }: Pick<PlacedCloudOrder, 'payer' | 'buyer' | 'address' | 'product' | 'productNumber'> & {
    packets: number;
    time?: number;
  },
): PlacedCloudOrder {
  const { money, due } = sumOf(pieceOf(product), productNumber, packets);
  const names = product.productAttributeStock[0]?.product_attribute_names ?? '';
  const order: PlacedCloudOrder = {
    ...people,
    orderNumber: `YC${new Date(time).toISOString().slice(0, 10).replaceAll('-', '')}${100_001 + orders.length}`,
    product,
    productCoverImage: product.product_cover_image,
    productName: product.product_name,
    productShopMoney: product.product_shop_money,
    productNumber,
    totalIntegral: packets,
    line: {
      ...lineOf(product, names, productNumber),
      product_actual_money: money,
      product_integral: packets,
      // Its money is with the seller, who settles that with his customer himself.
      returnable: 0,
    },
    due,
    kind: 0,
    state: 1,
  };
  orders.unshift(order);
  return order;
}

const pieceOf = ({ product_shop_money, product_integral }: Product) => ({
  price: product_shop_money,
  packets: product_integral,
});

const heldBy = ({ held }: CloudStores, { id }: Member, product: Product): number =>
  held.get(id)?.get(product.id) ?? 0;

function add(all: CloudStores, member: Member, product: Product, count: number): void {
  const own = all.held.get(member.id) ?? new Map();
  all.held.set(member.id, own.set(product.id, heldBy(all, member, product) + count));
}

/** What a member has in his store, of each product of which there is something. */
export function stockOf(mall: Mall, member: Member): { product: Product; productNumber: number }[] {
  const own = [...(stores(mall).held.get(member.id) ?? [])];
  return own.flatMap(([id, productNumber]) => {
    const product = mall.products.get(id);
    return product && productNumber ? { product, productNumber } : [];
  });
}

/** The orders that a member has to pay, or has paid. */
export const cloudOrdersOf = (mall: Mall, member: Member): PlacedCloudOrder[] =>
  stores(mall).orders.filter(({ payer, kind }) => payer === member && kind);

export function checkRight(member: Member): void {
  if (!hasCloudStore(member)) refuse('你的等级不够，无法使用云仓');
}

/**
 * Places an order for the member whose account it names, at the mall's own price. It takes nothing yet: the payer still
 * has to say what it does.
 */
export function placeCloudOrder(mall: Mall, payer: Member, params: Record<string, string>): PlacedCloudOrder {
  checkRight(payer);
  const [item, ...others] = recordsOf<{
    user_address_id: number;
    order_merchant: { product_id: number; product_number: number }[];
  }>(params.order_product);
  const [wanted, ...more] = item?.order_merchant ?? [];
  if (!item || !wanted || others.length || more.length) return refuse('每次只能选择一种商品');
  const product = mall.products.get(Number(wanted.product_id)) ?? refuse('你无法购买此商品');
  const productNumber = Number(wanted.product_number);
  if (!Number.isInteger(productNumber) || productNumber < 1) refuse('商品数量不正确');
  const buyer =
    [...mall.members.values()].find(({ user_account }) => user_account === params.yuncangUserAccount) ??
    refuse('会员账号不存在');
  const address =
    addressesKnownTo(mall, payer, buyer).find(({ id }) => id === Number(item.user_address_id)) ??
    refuse('请选择收货地址');
  const { money, packets } = sumOf(pieceOf(product), productNumber, payer.user_integral);
  if (money !== Number(params.total_amount)) refuse(`${product.product_name}价格有变化，请重新确认订单`);
  if (packets !== Number(params.total_integral))
    refuse(`${product.product_name}可用的红包有变化，请重新确认订单`);
  // What the buyer writes there later is not for the payer, who may search his orders by their addresses.
  const people = { payer, buyer, address: { ...address } };
  return newOrder(stores(mall), { ...people, product, productNumber, packets });
}

function orderNumbered(mall: Mall, payer: Member, number?: string): PlacedCloudOrder {
  const found = stores(mall).orders.find(({ orderNumber }) => orderNumber === number);
  return found?.payer === payer ? found : refuse('订单不存在');
}

/** The payer says what his order does. From here on its goods and red packets are set aside for it. */
export function saveCloudOrder(mall: Mall, payer: Member, params: Record<string, string>): void {
  const order = orderNumbered(mall, payer, params.orderNumber);
  if (order.kind) return;
  const kind = Number(params.type);
  if (!Object.values<number>(kinds).includes(kind)) refuse('参数错误');
  const { product, productNumber, buyer, totalIntegral, orderNumber } = order;
  const seller = kind === kinds.purchase ? undefined : mall.members.get(Number(params.yuncangUserId));
  if (kind === kinds.purchase) {
    if (buyer !== payer || !isForCloudStores(product)) refuse('你无法购买此商品');
    if (product.product_stock < productNumber) refuse(`库存不足，只剩${product.product_stock}件了`);
  } else {
    const left = heldBy(stores(mall), seller ?? refuse('云仓不存在'), product);
    if (left < productNumber) refuse(`云仓库存不足，只剩${left}件了`);
  }
  moveBalance(payer, 'user_integral', -totalIntegral, 85, { order_number: orderNumber });
  Object.assign(order, { kind, seller });
  moveGoods(mall, order, -1);
}

/** Takes the goods of an order from where they lie, or puts them back. */
function moveGoods(
  mall: Mall,
  { seller, product, line, productNumber }: PlacedCloudOrder,
  sign: 1 | -1,
): void {
  if (seller) add(stores(mall), seller, product, sign * productNumber);
  else moveStock(mall, line, sign * productNumber);
}

function unpaid(mall: Mall, payer: Member, number?: string): PlacedCloudOrder {
  const order = orderNumbered(mall, payer, number);
  if (order.state === 3) refuse('该订单已被支付！');
  if (order.state === 4) refuse('该订单已被取消！');
  return order.kind ? order : refuse('订单不存在');
}

export function cancelCloudOrder(mall: Mall, payer: Member, number?: string): void {
  const order = unpaid(mall, payer, number);
  order.state = 4;
  moveGoods(mall, order, 1);
  moveBalance(payer, 'user_integral', order.totalIntegral, 86, { order_number: order.orderNumber });
}

/** Pays an order, which brings the goods to where they belong, and the money to whoever has sold them. */
export function payCloudOrder(
  mall: Mall,
  payer: Member,
  { orderNumber, payPassword }: Record<string, string>,
): void {
  const order = unpaid(mall, payer, orderNumber);
  const { kind, buyer, seller, due, product, productNumber } = order;
  checkPayPassword(mall, payer, payPassword);
  // What is set aside for the mall's goods would become free cash in the hands of a seller.
  if (payer.user_balance - (seller ? payer.goods_balance : 0) < due) refuse('金额不足');
  const occasion = { order_number: order.orderNumber, product_name: order.productName };
  if (seller) {
    moveBalance(payer, 'user_balance', -due, 81, { ...occasion, source: seller });
    moveBalance(seller, 'user_balance', due, 161, { ...occasion, source: payer });
  } else payGoods(payer, due, occasion);
  order.state = 3;
  if (kind === kinds.toAddress) enterForBuyer(mall, order);
  else add(stores(mall), buyer, product, productNumber);
}

function enterForBuyer(mall: Mall, order: PlacedCloudOrder): void {
  const { payer, buyer, address, product, line, due, totalIntegral, orderNumber } = order;
  enterPaidOrder(mall, buyer, {
    order_number: orderNumber,
    merchant_id: product.merchant_id,
    merchant_name: product.merchant_name,
    product_list: [line],
    total_amount: due,
    total_integral: totalIntegral,
    advance_pay: way.balance,
    address_map: addressOf(address),
    payer_id: payer.id,
  });
}
