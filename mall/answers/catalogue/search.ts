/*
 * Answers a request for suggested search words and the product search itself. A search keeps the
 * goods for sale whose combined text holds every word typed, then sorts them, shapes them for a
 * list and has them counted. Nothing is stored between requests.
 */
import type { Answers } from '../../answer';
import { forSale, listed, type Product } from '../../data/products';
import { counted } from '../../lists';
import type { Mall } from '../../mall';
import { sorted } from './goods';

/** What members search for: goods (2), or questions. */
const hotQuestions = ['红包', '退款', '发货', '会员价', '自提'];
const hotWords = ['草莓', '土蜂蜜', '跑鞋', '龙井', '羊毛', '充电宝', '积木', '口红', '鲜花', '耳机'];

export const answers: Answers = {
  'esHotSearch/list'({ params }) {
    const words = params.type === '2' ? hotWords : hotQuestions;
    return words.map((hotSearch, place) => ({ id: place + 1, hotSearch, type: Number(params.type ?? 1) }));
  },

  'productshow/find_search'({ mall, params }) {
    // Blanks at either end of the input would leave empty strings, and every text includes those.
    // "  Tea 龙井 " becomes ["tea", "龙井"].
    const words = (params.key_word ?? '').toLowerCase().split(/\s+/).filter(Boolean);
    const found = forSale(mall).filter((product) => {
      const text = textOf(mall, product);
      // `every` is true of an empty list, so without the length check a blank search would find
      // all goods.
      return words.length > 0 && words.every((word) => text.includes(word));
    });
    return counted(sorted(mall, found, params).map(listed), params);
  },
};

/** What a product is found by: its own texts, its merchant, and the columns that it stands in. */
function textOf(mall: Mall, product: Product): string {
  const columns = product.column_ids.split(',').map(Number);
  const names = mall.columns
    .filter(({ id }) => columns.includes(id))
    .flatMap(({ column_name, fid_name }) => [column_name, fid_name]);
  return [product.product_name, product.product_remarks, product.merchant_name, ...names]
    .join(' ')
    .toLowerCase();
}
