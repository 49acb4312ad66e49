import type { Stock } from '../../src/catalogue/records';
import { saleHindrance } from '../../src/catalogue/sale';
import {
  type Choice,
  type ChosenTexts,
  checkoutLine,
  choiceOf,
  chosenTexts,
  findUnchosen,
  specificationsOf,
  stockOf,
} from '../../src/catalogue/specifications';
import type { CheckoutLine } from '../../src/checkout/temporary-order';
import { refuse } from '../answer';
import { type Mall, type Member, partOf } from '../mall';
import type { Product } from './products';

/** What a cart keeps of goods: which they are, and how many. */
export interface CartRow extends ChosenTexts {
  id: number;
  product_id: number;
  product_number: number;
}

/** All that there is to say about a row. */
export interface CartLine extends CheckoutLine {
  id: number;
  merchant_id: number;
  merchant_name: string;
  /** The nearby shop whose own cart the row is in; 0 for the mall's. */
  mall_merchant_id: number;
}

const carts = partOf(() => ({ lastId: 0, byMember: new Map<number, CartRow[]>() }));

export const cartOf = (mall: Mall, member: Member): CartRow[] => carts(mall).byMember.get(member.id) ?? [];

/** The cart as it is looked at and ordered: with prices, names and limits of now, however long the goods lie in it. */
export const cartLines = (mall: Mall, member: Member): CartLine[] =>
  cartOf(mall, member).flatMap((row) => {
    const product = mall.products.get(row.product_id);
    if (!product) return [];
    const { merchant_id, merchant_name, is_autarky } = product;
    return [
      {
        ...checkoutLine(product, chosen(product, row.attribute_ids), row.product_number),
        ...row,
        merchant_id,
        merchant_name,
        mall_merchant_id: is_autarky ? merchant_id : 0,
      },
    ];
  });

export function removeFromCart(mall: Mall, member: Member, ids: readonly number[]): void {
  const rest = cartOf(mall, member).filter(({ id }) => !ids.includes(id));
  carts(mall).byMember.set(member.id, rest);
}

/** Adds pieces of a product in the specification that consists of these values. All the rest the mall knows itself. */
export function addToCart(mall: Mall, member: Member, product: Product, ids: string, count: number): void {
  const specifications = specificationsOf(product.product_attribute);
  const choice = chosen(product, ids);
  if (findUnchosen(specifications, choice).length) refuseGoods(product, '请选择商品规格');
  const stock = stockOf(product.productAttributeStock, choice);
  const texts = chosenTexts(specifications, choice);
  const row = cartOf(mall, member).find(
    ({ product_id, attribute }) => product_id === product.id && attribute === texts.attribute,
  );
  checkLimit(mall, member, product, count);
  const number = count + (row?.product_number ?? 0);
  checkStock(product, stock.count, number);
  if (row) {
    row.product_number = number;
    return;
  }
  const part = carts(mall);
  part.lastId += 1;
  const added: CartRow = { id: part.lastId, product_id: product.id, product_number: number, ...texts };
  part.byMember.set(member.id, [added, ...cartOf(mall, member)]);
}

export function setCartNumber(mall: Mall, member: Member, id: number, count: number): void {
  const row = cartOf(mall, member).find((one) => one.id === id) ?? refuse('购物车商品不存在');
  const product = mall.products.get(row.product_id) ?? refuse('商品不存在或已下架');
  if (count > row.product_number) checkLimit(mall, member, product, count - row.product_number);
  checkStock(
    product,
    stockOf(product.productAttributeStock, chosen(product, row.attribute_ids)).count,
    count,
  );
  row.product_number = count;
}

/** Refuses pieces that would take a member over what one may buy, with those that are in his cart already. */
export function checkLimit(mall: Mall, member: Member | undefined, product: Product, more: number): void {
  const { id, product_limit } = product;
  const rows = member ? cartOf(mall, member).filter(({ product_id }) => product_id === id) : [];
  const held = rows.reduce((sum, { product_number }) => sum + product_number, 0);
  if (product_limit && held + more > product_limit)
    refuseGoods(product, `每人限购${product_limit}件，您已选购${held}件`, '101');
}

/** Refuses pieces that are not there, or not for this member. */
export function checkPurchase(member: Member, product: Product, names: string, count: number): void {
  const hindrance = saleHindrance(product, Date.now());
  if (hindrance) refuseGoods(product, hindrance);
  const isNew = member.star === 1;
  if (product.buy_user === 2 && !isNew) refuseGoods(product, '只有新用户才可以购买此商品！');
  if (product.buy_user === 3 && isNew) refuseGoods(product, '只有老用户才可以购买此商品！');
  const { product_limit } = product;
  if (product_limit && count > product_limit) refuseGoods(product, `每人限购${product_limit}件`);
  checkStock(
    product,
    names ? stockNamed(product.productAttributeStock, names) : product.product_stock,
    count,
  );
}

/** Refuses a purchase. Who buys a lot at once has to know which of the goods are meant. */
export const refuseGoods = (
  { product_name }: Pick<Product, 'product_name'>,
  reason: string,
  status?: string,
) => refuse(`${product_name}：${reason}`, status);

function checkStock({ product_name }: Product, left: number, count: number): void {
  if (count > left) refuse(left ? `${product_name}只剩${left}件了` : `${product_name}已售空`);
}

const stockNamed = (stock: Stock[], names: string) =>
  stock.find(({ product_attribute_names }) => product_attribute_names === names)?.product_attribute_stock ??
  0;

const chosen = (product: Product, ids: string): Choice =>
  choiceOf(specificationsOf(product.product_attribute), ids.split(',').map(Number));
