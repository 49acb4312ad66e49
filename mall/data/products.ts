/*
 * Turns the short rows of the catalogue into full product records, kept in one map by id.
 * createProducts goes through the departments, the corner goods of each merchant with a store, the
 * dealers' goods and the packages, and hands every row to complete, which derives prices, sale
 * times, attributes, stock and description from it. Counts that look like chance come from scatter
 * over names and remarks, so the same row gives the same numbers again, while sale times follow
 * the now that is passed in. The helpers before it choose and shorten products for lists.
 */
import type { Attribute, ProductDetail, Stock } from '../../src/catalogue/records';
import { isFlashSale } from '../../src/catalogue/sale';
import { roundFixed } from '../../src/shell/values/money';
import { saleState } from '../../src/ui/goods/flash-sale';
import type { Mall } from '../mall';
import { activityOf } from './activity';
import {
  corner,
  dealersGoods,
  dealersShelf,
  departments,
  packageShelf,
  packages,
  type Row,
  type Shelf,
  type Special,
} from './catalogue';
import type { Merchant, Store } from './merchants';
import { pick, scatter } from './picks';

/** A product in full, but for what depends on who looks at it: his favourites and coupons. */
export interface Product extends Omit<ProductDetail, 'is_collection' | 'couponUserList' | 'userOperatGrade'> {
  /** The shop that has it in store. */
  userOperatGrade: Store | Record<string, never>;
  /**
   * In a flash sale it starts from 60 instead of the bought count; either way the remark adds 0 to
   * 399.
   */
  product_sales: number;
  /** The category of a nearby shop under which it stands there. */
  two_categor: string;
  /**
   * Joined by commas: the second shelf of department 3 gives 30,32 and a flash sale there
   * 30,32,1091. Empty for goods with neither a column nor a sale.
   */
  column_ids: string;
  is_hot: number;
  is_new: number;
}

const hour = 3600_000;

export const saleColumn = 1091;

/** The second-level column of a shelf; 0 stands for the department's first, which holds all its goods. */
export const columnOf = (department: number, place: number) => department * 10 + place;

/** The badge of a flash sale goes with its last piece, or when it ends. */
export const badgeOf = (product: Product): string =>
  isFlashSale(product) && ['soldOut', 'over'].includes(saleState(product, Date.now()))
    ? ''
    : (product.activity_image ?? '');

/** What the mall lists. Goods of the nearby shops stand in their shops only. */
export const forSale = (mall: Mall) =>
  [...mall.products.values()].filter((product) => product.product_isgrounding && !product.is_autarky);

/** The goods that stand in the nearby shops only. */
export const ownGoods = (mall: Mall) => [...mall.products.values()].filter(({ is_autarky }) => is_autarky);

/** A product as lists show it. */
export function listed(product: Product) {
  // What is named before the rest pattern is left out of the row. A new bulky field has to be
  // named here too, or it goes out with the lists.
  const { product_details, pro_det_image, product_attribute, productAttributeStock, ...others } = product;
  const { participateList, purchaseRecordList, invitationLeaderboardList, userOperatGrade, ...short } =
    others;
  return { ...short, activity_image: badgeOf(product) };
}

export function createProducts(
  files: string,
  merchants: Map<number, Merchant>,
  now: number,
): Map<number, Product> {
  const products: Product[] = [];
  for (const department of departments) {
    // Counts on across the shelves of a department, so that ids do not repeat in it: shelves of 3
    // and 2 goods in department 4 get 401 to 405. A 101st product would get 501, which is the
    // first id of department 5, and in the map the later of two equal ids wins.
    let number = 1;
    department.shelves.forEach((shelf, place) => {
      for (const row of shelf.goods) {
        // The name decides the merchant, so a product keeps its merchant as long as the
        // department's list stays the same. Each id in that list has to be a known merchant, since
        // complete reads his fields unchecked.
        const merchant = merchants.get(pick(department.merchants, row[1])) as Merchant;
        const columns = [columnOf(department.id, 0), columnOf(department.id, place + 1)];
        products.push(complete(department.id * 100 + number, row, shelf, merchant, columns));
        number += 1;
      }
    });
  }
  for (const merchant of merchants.values()) {
    if (!merchant.store) continue;
    // Flattened first, so that place runs over all corner shelves and the third product of
    // merchant 5 is 5003 whatever shelf it stands on. The shelf travels along because its name
    // becomes the category.
    corner
      .flatMap((shelf) => shelf.goods.map((row) => [shelf, row] as const))
      .forEach(([shelf, row], place) => {
        const own = complete(merchant.id * 1000 + place + 1, row, shelf, merchant, []);
        // Has to come after the spread: complete sets both fields for goods that the mall itself
        // lists.
        products.push({ ...own, is_autarky: 1, two_categor: shelf.name });
      });
  }
  const own = merchants.get(1) as Merchant;
  for (const [id, row] of dealersGoods) products.push(complete(id, row, dealersShelf, own, []));
  for (const [id, row] of packages) products.push(complete(id, row, packageShelf, own, []));
  return new Map(products.map((product) => [product.id, product]));

  function complete(id: number, row: Row, shelf: Shelf, merchant: Merchant, columns: number[]): Product {
    const [icon, name, remark, price, market, special = {}] = row;
    const [salePrice, start = 0, end = 0] = special.sale ?? [];
    // Sale hours count from the start of the current hour: made at 14:37, a start of -2 is 12:00.
    // Without a sale both times are 0.
    const time = (hours: number) => (salePrice ? wholeHour(now) + hours * hour : 0);
    // Squaring makes small counts more common than large ones, between 36 and 9956: a scatter of
    // 100 gives 136, one of 500 gives 2536, which is enough for is_hot.
    const bought = special.bought ?? 36 + Math.round(scatter(name, 997) ** 2 / 100);
    const attributes = attributesOf(id, icon, shelf, special);
    const stock = stockOf(name, special.of, special.stock);
    const shopPrice = salePrice ?? price;
    // All shares follow the price in force, the sale price if there is one: at 100 yuan
    // product_money is 55, product_supply_money 70 and share_get_money 12. What activityOf returns
    // replaces fields of the same name above it, but not the three below it.
    return {
      id,
      product_name: name,
      product_remarks: remark,
      product_cover_image: picture(icon),
      product_shop_money: shopPrice,
      product_market_money: market,
      product_integral: special.packets ?? 0,
      is_designat: special.less ? 1 : 0,
      discount_type: special.discounts ?? 1,
      is_self: merchant.id === 1 ? 1 : 0,
      product_saless: bought,
      product_sales: (salePrice ? 60 : bought) + scatter(remark, 400),
      product_stock: stock.reduce((sum, one) => sum + one.product_attribute_stock, 0),
      activity_image: salePrice ? `${files}/badges/${encodeURIComponent('限时')}.svg` : '',
      is_address: special.only ? 1 : 0,
      restriction_type: special.only ? (special.cities ? 2 : 1) : 0,
      province_code: special.only ?? '',
      city_code: special.cities ?? '',
      product_details: describe(icon, remark, shelf),
      pro_det_image: ['', '/2', '/3', '/4'].map((view) => ({ image_url: picture(icon + view) })),
      attributes_image: '',
      hyperlink_url: '',
      hyperlink_image: '',
      merchant_id: merchant.id,
      merchant_name: merchant.merchant_name,
      is_weixin_rz: merchant.id % 3 ? 1 : 0,
      product_money: roundFixed(shopPrice * 0.55, 2),
      product_supply_money: roundFixed(shopPrice * 0.7, 2),
      give_own_jf: scatter(name, 3) ? 1 : 0,
      share_get_money: roundFixed(shopPrice * 0.12, 2),
      product_multiple: special.less ? 1 : 0,
      product_isgrounding: 1,
      buy_user: special.buyers ?? 1,
      product_limit: special.limit ?? 0,
      freight_id: columns[0] && shopPrice < 40 ? 2 : 1,
      is_autarky: 0,
      two_categor: '',
      product_attribute: attributes,
      productAttributeStock: stock,
      member_attribute: ['正品保证', '七天无理由退换', '极速发货'].map((promise) => ({ name: promise })),
      productInformat: special.article
        ? {
            id: special.article,
            informatLinkUrl: `mallInforDetail.html?id=${special.article}`,
            informatLinkTitle: '',
          }
        : {},
      is_store_location: merchant.store ? 1 : 0,
      userOperatGrade: merchant.store ?? {},
      qr_code_mould: 1,
      type: salePrice ? 2 : 1,
      qg_start_time: time(start),
      qg_end_time: time(end),
      ...activityOf(files, name, bought, now),
      column_ids: [...columns, ...(salePrice ? [saleColumn] : [])].join(','),
      is_hot: bought > 2000 ? 1 : 0,
      is_new: id % 4 === 1 ? 1 : 0,
    };
  }

  function picture(path: string): string {
    return `${files}/goods/${path}.svg`;
  }

  function attributesOf(product: number, icon: string, shelf: Shelf, special: Special): Attribute[] {
    const facts = Object.entries(shelf.facts).map(([key, value]) => ({
      key,
      value,
      type: 1 as const,
      image: '',
      jia_money: 0,
    }));
    const values = specifications(special.of).flatMap(({ key, values }) =>
      values.map(({ value, surcharge }, place) => {
        // Colours have pictures of their own. There are four views, so a fifth colour shows the
        // first again.
        const image = key === '颜色' ? picture(`${icon}/${(place % 4) + 1}`) : '';
        return { key, value, type: 2 as const, image, jia_money: surcharge };
      }),
    );
    // Numbered after joining, facts first: product 301 has 30100, 30101 and so on. Orders name
    // their choices by these ids, so moving a fact or value changes what an id means.
    return [...facts, ...values].map((attribute, place) => ({ id: product * 100 + place, ...attribute }));
  }

  function describe(icon: string, remark: string, shelf: Shelf): string {
    const facts = Object.entries(shelf.facts).map(([key, value]) => `<li>${key}：${value}</li>`);
    return (
      `<p style="text-align:center"><strong>${remark}</strong></p><p>${shelf.story}</p>` +
      `<p><img src="${picture(`${icon}/2`)}"></p><h3>产品信息</h3><ul>${facts.join('')}</ul>` +
      `<p><img src="${picture(`${icon}/3`)}"></p><h3>使用与保存</h3><p>${shelf.care}</p>`
    );
  }
}

/** "规格:小,大+10" as names with their values and surcharges. */
function specifications(of = '') {
  // Splitting an empty text gives one empty part. The filter drops it, so goods without
  // specifications get an empty list.
  return of
    .split(';')
    .filter(Boolean)
    .map((part) => {
      const [key = '', list = ''] = part.split(':');
      const values = list.split(',').map((text) => {
        const [value = '', surcharge = '0'] = text.split('+');
        return { value, surcharge: Number(surcharge) };
      });
      return { key, values };
    });
}

/** The stock of every combination of specification values. Now and then one has run out. */
function stockOf(name: string, of?: string, left?: number): Stock[] {
  // Starts with one empty combination, not with none: goods without specifications keep one row of
  // stock, and flatMap has something to multiply. Two sizes and three colours make six rows.
  let combinations = [''];
  for (const { key, values } of specifications(of)) {
    combinations = combinations.flatMap((start) =>
      values.map(({ value }) => `${start && `${start},`}${key}:${value}`),
    );
  }
  return combinations.map((combination, place) => {
    // The first combination is spared, so this chance of one in seven cannot empty a whole
    // product.
    const soldOut = place > 0 && scatter(name + combination, 7) === 0;
    const usual = soldOut ? 0 : 20 + scatter(combination + name, 180);
    // A given stock is shared out and rounded up: 5 pieces over three combinations are 2 each, and
    // the product then counts 6.
    const count = left === undefined ? usual : Math.ceil(left / combinations.length);
    // The label stands for goods without specifications. Reviews compare with the same text, so
    // both have to change together.
    return { product_attribute_names: combination || '无属性库存', product_attribute_stock: count };
  });
}

const wholeHour = (time: number) => Math.floor(time / hour) * hour;
