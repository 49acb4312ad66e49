import type { CheckoutLine } from '../checkout/temporary-order';
import { dcmAdd, inYuan } from '../shell/values/money';
import type { Attribute, ProductDetail, Stock } from './records';

/** What a shopper chooses between before he buys: sizes, colours, packs. */
export interface Specification {
  name: string;
  values: SpecificationValue[];
}

export interface SpecificationValue {
  id: number;
  value: string;
  image: string;
  /** What it adds to the price. */
  raiseMoney: number;
}

/** The chosen values by the name of their specification. */
export type Choice = ReadonlyMap<string, SpecificationValue>;

/** The name under which the stock of a product without specifications is kept. */
const withoutSpecification = '无属性库存';

/** Groups a product's values by specification, both in the order of their first appearance. */
export function specificationsOf(attributes: readonly Attribute[]): Specification[] {
  const found = new Map<string, Specification>();
  for (const { id, key, value, type, image, jia_money } of attributes) {
    if (Number(type) !== 2) continue;
    const name = key.trim();
    const specification = found.get(name) ?? { name, values: [] };
    specification.values.push({ id, value: value.trim(), image, raiseMoney: Number(jia_money) || 0 });
    found.set(name, specification);
  }
  return [...found.values()];
}

/** The values with these ids. */
export const choiceOf = (specifications: readonly Specification[], ids: readonly number[]): Choice =>
  new Map(
    specifications.flatMap(({ name, values }) =>
      values.filter(({ id }) => ids.includes(id)).map((value) => [name, value] as const),
    ),
  );

/** The names of the specifications that still lack a value. */
export const findUnchosen = (specifications: readonly Specification[], choice: Choice) =>
  specifications.filter(({ name }) => !choice.has(name)).map(({ name }) => name);

/** The price of one piece before any discount: the mall's, with the surcharges of the chosen values. */
export const unitPrice = (shopPrice: number | string, choice: Choice): string =>
  inYuan([...choice.values()].reduce((sum, { raiseMoney }) => dcmAdd(sum, raiseMoney), Number(shopPrice)));

/** A choice as carts and orders keep it. */
export interface ChosenTexts {
  /** Ids joined by ",". */
  attribute_ids: string;
  /** JSON text of a list of "name:value". */
  attribute: string;
}

export function chosenTexts(specifications: readonly Specification[], choice: Choice): ChosenTexts {
  const chosen = specifications.flatMap(({ name }) => {
    const value = choice.get(name);
    return value ? [{ id: value.id, pair: `${name}:${value.value}` }] : [];
  });
  return {
    attribute_ids: chosen.map(({ id }) => id).join(','),
    attribute: JSON.stringify(chosen.map(({ pair }) => pair)),
  };
}

/**
 * How many pieces there are of what was chosen, and under which name the mall keeps them (none for a product without
 * specifications). A row may name a part of the specifications only; of several that fit, the last one counts.
 */
export function stockOf(stock: readonly Stock[], choice: Choice): { names: string; count: number } {
  let found = { names: '', count: 0 };
  for (const { product_attribute_names, product_attribute_stock } of stock) {
    const count = Number(product_attribute_stock);
    if (product_attribute_names === withoutSpecification) found = { ...found, count };
    else if (pairsOf(product_attribute_names).every(([name, value]) => choice.get(name)?.value === value))
      found = { names: product_attribute_names, count };
  }
  return found;
}

/** What a line takes from its product. */
type Sold = Pick<
  ProductDetail,
  (keyof ProductDetail & keyof CheckoutLine) | 'product_attribute' | 'productAttributeStock'
>;

/** So many pieces of a product in one specification, as they lie in a cart and go to checkout. */
export const checkoutLine = (product: Sold, choice: Choice, product_number: number): CheckoutLine => ({
  product_id: product.id,
  product_name: product.product_name,
  product_integral: product.product_integral,
  product_cover_image: product.product_cover_image,
  product_number,
  ...chosenTexts(specificationsOf(product.product_attribute), choice),
  single_money: unitPrice(product.product_shop_money, choice),
  product_shop_money: product.product_shop_money,
  product_supply_money: product.product_supply_money,
  product_money: product.product_money,
  discount_type: product.discount_type,
  is_autarky: product.is_autarky,
  product_limit: product.product_limit,
  product_attribute_names: stockOf(product.productAttributeStock, choice).names,
  freight_id: product.freight_id,
  is_designat: product.is_designat,
});

/** Whether there are pieces of these values together, in at least one combination. */
const isLeft = (stock: readonly Stock[], choice: Choice): boolean =>
  stock.some(
    ({ product_attribute_names, product_attribute_stock }) =>
      Number(product_attribute_stock) > 0 &&
      pairsOf(product_attribute_names).every(([name, value]) => (choice.get(name)?.value ?? value) === value),
  );

/** Whether nothing is left of a value, whatever else one chooses. */
export function isSoldOut(stock: readonly Stock[], specification: string, value: string): boolean {
  const rows = stock.filter(({ product_attribute_names }) =>
    pairsOf(product_attribute_names).some(([name, own]) => name === specification && own === value),
  );
  return rows.length > 0 && rows.every(({ product_attribute_stock }) => !Number(product_attribute_stock));
}

/** Those of the chosen values of which there are pieces together. What was chosen last is kept first. */
export function fitting(
  specifications: readonly Specification[],
  stock: readonly Stock[],
  ids: readonly number[],
): readonly number[] {
  const fits = (some: readonly number[]) => isLeft(stock, choiceOf(specifications, some));
  // Where the mall keeps no stock of a value there is nothing to judge by.
  if (!fits(ids.slice(-1))) return ids;
  let kept: number[] = [];
  for (const id of [...ids].reverse()) {
    const more = [id, ...kept];
    if (fits(more)) kept = more;
  }
  return kept;
}

/** "颜色:红,尺码:L" as names with their values. */
function pairsOf(names: string): [name: string, value: string][] {
  return names.split(',').map((pair) => {
    const colon = pair.indexOf(':');
    return [pair.slice(0, colon).trim(), pair.slice(colon + 1).trim()];
  });
}

/** The first value of each specification of which there are pieces, together with those before it. */
export function firstChoice(specifications: readonly Specification[], stock: readonly Stock[]): number[] {
  const ids: number[] = [];
  for (const { name, values } of specifications) {
    const isThere = ({ id, value }: SpecificationValue) =>
      !isSoldOut(stock, name, value) && fitting(specifications, stock, [...ids, id]).length > ids.length;
    const first = values.find(isThere) ?? values[0];
    if (first) ids.push(first.id);
  }
  return ids;
}
