/*
 * Builds the whole starting state of one mall, handing the same files value to nearly every
 * creator. The parts that others are made from come first: merchants before products, videos
 * before the articles and video columns, and members and the alliance before the details and
 * reviews that read them. Sessions and upload tokens start empty.
 */
import { createAlliance } from './data/alliance';
import { createArticleColumns, createArticles } from './data/articles';
import { createColumns, createTabBar } from './data/columns';
import { createLevels, createMembers } from './data/members';
import { createMerchants } from './data/merchants';
import { createProducts } from './data/products';
import { createComments, createMerchantReviews, createReviews } from './data/reviews';
import { createDetails, createDictionary, createPaymentWays, createVersion } from './data/settings';
import { createVideoColumns, createVideos } from './data/videos';
import type { Mall, Operator } from './mall';

/** A mall as it opens: its goods are on the shelves, and nobody has come in yet. */
export function createMall(files: string, { name, theme }: Operator = { name: 'Lumvia 商城' }): Mall {
  // Read once, so that the dated records of all parts are reckoned from the same moment.
  const now = Date.now();
  const merchants = createMerchants(files);
  const products = createProducts(files, merchants, now);
  const members = createMembers(files, now);
  const videos = createVideos(files, now);
  // Videos are articles too, which is why createComments below covers them as well.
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
