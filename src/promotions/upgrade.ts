import type { UpgradePage } from '../tenants/tenant';
import type { Product } from '../ui/goods/goods';

/** How the campaign page looks on which visitors pick the product that raises their level. */
export interface UpgradeForm {
  /** Of the title bar. Without one a round button leads back. */
  title?: string;
  /** Tells members who else has just come to a higher level, in a bar of its own. */
  hasTicker?: true;
  /** The picture below which the goods stand, from 0. Else it is the last one. */
  goodsBelow?: number;
  /** Another one with the button that opens the chosen product. */
  joinBelow?: number;
  /** Pictures that follow on the list of goods. */
  closing?: number;
  /** Goods stand there by picture and name only, and only those that cost more than this. */
  dearerThan?: number;
}

export const upgradeForms: Record<UpgradePage['form'], UpgradeForm> = {
  house: { hasTicker: true },
  plain: {},
  titled: { title: 'Fenmora', closing: 1 },
  names: { title: 'LumviaQuentara', goodsBelow: 1, joinBelow: 2, dearerThan: 99 },
};

export const forUpgrade = ({ dearerThan }: UpgradeForm, products: Product[]): Product[] =>
  dearerThan === undefined
    ? products
    : products.filter(({ product_shop_money }) => Number(product_shop_money) > dearerThan);

/** Somebody who has come to a higher level a moment ago. */
export interface Upgraded {
  user_name: string;
  province?: string | null;
}

/** "浙江省的 林** 刚刚升级成了达人" */
export const newsOf = ({ user_name, province }: Upgraded): string =>
  `${province ? `${province}的` : ''} ${[...user_name][0] ?? ''}** 刚刚升级成了达人`;
