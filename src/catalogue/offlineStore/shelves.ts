import type { Product } from '../../ui/goods/goods';
import { type Column, columnTree, isShown } from '../columns';

/** A product of a nearby shop. */
export interface ShopProduct extends Product {
  merchant_id: number;
  /** 1: the shop's own goods, which lie in the shop's own cart. */
  is_autarky: number;
  /** The shop's category in which it stands, and the mall's columns, joined by ",". */
  two_categor: string;
  column_ids: string;
}

/** On the shop's list the goods of the mall come under a number of the list's own. */
export type ListedProduct = ShopProduct & { product_id: number };

export interface Shelf {
  label: string;
  goods: ShopProduct[];
  /** Its goods can be put into the shop's cart from here. */
  isOpen: boolean;
}

/** A category that the merchant has set up for its shop. */
export interface ShopCategory {
  merchantId: number;
  twoCategor: string;
}

/** The only column of the mall whose goods can be had without looking at them first. */
const openColumn = '百货 • 区';

/** The parts of the mall's departments, with what the shop has of them. */
export function recommendedShelves(columns: Column[], products: ListedProduct[], mid: number): Shelf[] {
  // An owner's list names the own goods of all his shops. Those of another one would end up in its cart.
  const goods = products
    .map((product) => ({ ...product, id: product.product_id }))
    .filter((product) => !isOwn(product) || isSoldBy(product, mid));
  return columnTree(columns)
    .filter(isShown)
    .flatMap(({ children }) => children.filter(isShown))
    .map(({ id, label }) => ({
      label,
      goods: goods.filter(({ column_ids }) => String(column_ids).split(',').includes(String(id))),
      isOpen: label === openColumn,
    }));
}

/** The shop's own categories, with its own goods. */
export const ownShelves = (categories: ShopCategory[], products: ShopProduct[], mid: number): Shelf[] =>
  categories
    .filter(({ merchantId, twoCategor }) => Number(merchantId) === mid && twoCategor)
    .map(({ twoCategor: label }) => ({
      label,
      goods: products.filter(
        (product) => isOwn(product) && isSoldBy(product, mid) && product.two_categor === label,
      ),
      isOpen: true,
    }));

export const isOwn = ({ is_autarky }: ShopProduct) => Number(is_autarky) === 1;
const isSoldBy = ({ merchant_id }: ShopProduct, mid: number) => Number(merchant_id) === mid;
