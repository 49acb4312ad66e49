import type { DictionaryEntry, MallDetail, PackageVersion, TabColumn } from '../src/shell/server/records';
import type { Tenant } from '../src/tenants/tenant';
import type { Alliance } from './data/alliance';
import type { Article, ArticleColumn } from './data/articles';
import type { Column } from './data/columns';
import type { Level, Member } from './data/members';
import type { Merchant } from './data/merchants';
import type { Product } from './data/products';
import type { Review } from './data/reviews';
import type { ListedPaymentWay } from './data/settings';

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
