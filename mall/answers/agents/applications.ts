import { type Answers, refuse } from '../../answer';
import {
  applyAsDealer,
  countOrders,
  dealerApplicationOf,
  noteDealerRead,
  reviewDealer,
} from '../../data/dealers';
import {
  applyForShop,
  changeShopApplication,
  reviewShop,
  shopApplicationOf,
} from '../../data/shop-applications';

/** The editions in which merchants publish: the mall itself, and the two for health and for glasses. */
const publishing = [1, 2, 3];

/** Members apply for a shop of their own, or to deal in the operator's goods. */
export const answers: Answers = {
  'mall/find_mall': ({ mall }) => publishing.map((id) => ({ id, title: mall.details.get(id)?.title })),

  'phone/user/find_agent_merchant': ({ mall, member }) => shopApplicationOf(mall, member()),

  'phone/user/apply_agent_merchant': ({ mall, params, member }) => applyForShop(mall, member(), params),

  'phone/user/update_agent_merchant': ({ mall, params, member }) =>
    changeShopApplication(mall, member(), params),

  'phone/applicationDistributionAuthorization/getOne': ({ mall, member }) =>
    dealerApplicationOf(mall, member()),

  'phone/applicationDistributionAuthorization/saveOrUpdate': ({ mall, params, member }) =>
    applyAsDealer(mall, member(), params),

  'phone/applicationDistributionAuthorization/setEndRead': ({ mall, params, member }) =>
    noteDealerRead(mall, member(), params.id),

  /** What a dealer has brought this year with 1, this month without it. */
  'phone/applicationDistributionAuthorization/dealerApplicationCriteria'({ mall, params, member }) {
    const now = new Date();
    const start = new Date(now.getFullYear(), params.isNextYear === '1' ? 0 : now.getMonth());
    const products = (params.productIds ?? '').split(',').map(Number);
    return { productNumber: countOrders(mall, member(), products, start.getTime()) };
  },

  /** The back office decides on the application of the member that waits for it. */
  'back-office/review-application'({ mall, params, member }) {
    const review = { shop: reviewShop, dealer: reviewDealer }[params.of ?? ''] ?? refuse('没有这种申请');
    return review(mall, member(), params.step === 'approve');
  },
};
