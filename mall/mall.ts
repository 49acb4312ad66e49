import type { DictionaryEntry, MallDetail, PackageVersion, TabColumn } from '../src/shell/server/records';
import type { Tenant } from '../src/tenants/tenant';
import { type Alliance, createAlliance } from './data/alliance';
import { type Article, type ArticleColumn, createArticleColumns, createArticles } from './data/articles';
import { type Column, createColumns, createTabBar } from './data/columns';
import { createLevels, createMembers, type Level, type Member } from './data/members';
import { createMerchants, type Merchant } from './data/merchants';
import { createProducts, type Product } from './data/products';
import { createComments, createMerchantReviews, createReviews, type Review } from './data/reviews';
import {
  createDetails,
  createDictionary,
  createPaymentWays,
  createVersion,
  type ListedPaymentWay,
} from './data/settings';
import { createVideoColumns, createVideos } from './data/videos';

export type { Member } from './data/members';

/** All that the mall knows. It lives as long as the server; every test has its own. */
export interface Mall {
  /** Where its pictures are: an origin without a "/" at its end. */
  readonly files: string;
  members: Map<number, Member>;
  /** The id of the member who signed in, by session token. */
  sessions: Map<string, number>;
  /** With one of these a page may put files into the object store. */
  uploadTokens: Set<string>;
  levels: Level[];

  columns: Column[];
  tabBar: TabColumn[];
  products: Map<number, Product>;
  reviews: Review[];
  merchants: Map<number, Merchant>;
  /** The merchants around, where members pay on the spot. */
  alliance: Alliance;
  articles: Article[];
  articleColumns: ArticleColumn[];

  /** By edition. */
  details: Map<number, MallDetail>;
  paymentWays: ListedPaymentWay[];
  /** By type. */
  dictionary: Map<number, DictionaryEntry[]>;
  /** The newest package of the app. None is offered until a `change` is 1. */
  version: PackageVersion;
}

/** The mall's name, and its colours where they are its own. */
export interface Operator {
  name: string;
  theme?: Tenant['theme'];
}

export function createMall(files: string, { name, theme }: Operator = { name: 'Lumvia 商城' }): Mall {
  const now = Date.now();
  const merchants = createMerchants(files);
  const products = createProducts(files, merchants, now);
  const members = createMembers(files, now);
  const videos = createVideos(files, now);
  const articles = [...createArticles(files, name, now), ...videos];
  const alliance = createAlliance(files);
  return {
    files,
    members,
    sessions: new Map(),
    uploadTokens: new Set(),
    levels: createLevels(files),
    columns: createColumns(files, name),
    tabBar: createTabBar(files, name, theme),
    products,
    reviews: [
      ...createReviews(files, products.values(), now),
      ...createComments(files, articles, now),
      ...createMerchantReviews(files, alliance.merchants.values(), now),
    ],
    merchants,
    alliance,
    articles,
    articleColumns: [...createArticleColumns(files, name), ...createVideoColumns(files, videos)],
    details: createDetails(files, name, members.get(4)?.user_account ?? ''),
    paymentWays: createPaymentWays(files),
    dictionary: createDictionary(),
    version: createVersion(files),
  };
}

/**
 * A part of the mall's state that one answering file owns: made when it is first asked for, and kept with the mall.
 * `const carts = partOf((mall) => new Map<number, Line[]>())`, then `carts(mall)`.
 */
export function partOf<Part>(create: (mall: Mall) => Part): (mall: Mall) => Part {
  const parts = new WeakMap<Mall, Part>();
  return (mall) => {
    const part = parts.get(mall) ?? create(mall);
    parts.set(mall, part);
    return part;
  };
}
