import type { Answers } from '../../answer';
import { recommendedColumn } from '../../data/columns';
import { agentsEdition } from '../../data/orders';
import { forSale, listed, ownGoods, type Product } from '../../data/products';
import { counted } from '../../lists';
import type { Mall } from '../../mall';
import { nearbyColumns, nearbyEdition } from './shops';

export const answers: Answers = {
  /** Type 3 is the tab bar, type 2 the columns of goods: all of them, or those below one. */
  'common/find_column'({ mall, params }) {
    if (params.column_type === '3') return mall.tabBar;
    if (Number(params.pay_source_mall) === nearbyEdition) return nearbyColumns(mall);
    const { column_fid } = params;
    // Agents buy from the mall, not around the corner.
    const columns =
      Number(params.pay_source_mall) === agentsEdition
        ? mall.columns.filter(({ is_sy_column, hot_foryou }) => !is_sy_column || hot_foryou < 3)
        : mall.columns;
    return columns.filter((column) => !column_fid || column.column_fid === Number(column_fid));
  },

  'common/find_column_product': ({ mall, params }) =>
    counted(inColumn(mall, params.column_id).map(listed), params),

  /** Goods for a tab of the home page. */
  'productshow/find_for_you'({ mall, params }) {
    return counted(inColumn(mall, recommendedColumn.get(Number(params.column_id))).map(listed), params);
  },

  /** With an index it lists what the nearby shops sell themselves. */
  'productshow/find_product_show'({ mall, params }) {
    const { merchant_id, product_name = '' } = params;
    const found = (params.index === '1' ? ownGoods(mall) : forSale(mall)).filter(
      (product) =>
        (!merchant_id || product.merchant_id === Number(merchant_id)) &&
        (params.is_hot !== '1' || product.is_hot) &&
        (params.is_new !== '1' || product.is_new) &&
        product.product_name.includes(product_name),
    );
    // Hot goods come with the best sellers first, where nothing else is asked for.
    const order = params.is_hot === '1' ? { sort: '2', ...params } : params;
    return counted(sorted(mall, found, order).map(listed), params);
  },
};

function inColumn(mall: Mall, column?: string | number): Product[] {
  return forSale(mall).filter(({ column_ids }) => column_ids.split(',').includes(String(column)));
}

/** By sales (2), price (3, in the order `desc`) or rating (4); otherwise as the mall has put them. */
export function sorted(
  mall: Mall,
  products: Product[],
  { sort = '', desc }: Record<string, string>,
): Product[] {
  const measures: Record<string, (product: Product) => number> = {
    2: (product) => -product.product_saless,
    3: (product) => product.product_shop_money * (desc === 'desc' ? -1 : 1),
    4: (product) => -ratingOf(mall, product),
  };
  const measure = measures[sort];
  return measure ? products.toSorted((a, b) => measure(a) - measure(b)) : products;
}

function ratingOf(mall: Mall, { id }: Product): number {
  const points = mall.reviews.filter(({ about, product_id }) => about === 1 && product_id === id);
  return points.reduce((sum, { comment_points }) => sum + comment_points, 0) / (points.length || 1);
}
