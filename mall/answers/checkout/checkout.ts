/*
 * Answers the requests around placing an order: checking the member's phone number, prices for
 * ways of paying and for agent grades, freight, pickup shops and the order itself. Ordinary and
 * agent orders both end in `buy`, the latter with its own pricing function, while cloud store
 * orders go to `placeCloudOrder`. Product ids sent as one text are resolved by `productsOf`, which
 * the price requests share.
 */
import { type Answers, refuse } from '../../answer';
import { agentOf, type Grade, grades } from '../../data/agents';
import { placeCloudOrder } from '../../data/cloud-store';
import { freightTemplates } from '../../data/freight';
import type { Product } from '../../data/products';
import { buy, gradePrices } from '../../data/purchases';
import { wayPrices } from '../../data/ways';
import { recordsOf } from '../../fields';
import { pointOfAddress } from '../../geography';
import type { Mall } from '../../mall';
import { userRecord } from '../../session';

export const answers: Answers = {
  'phone/password/find_user_byphone'({ mall, params, member }) {
    const own = member();
    return params.user_phone === own.user_phone ? userRecord(mall, own) : refuse('验证错误!');
  },

  'common/find_product_pay': ({ mall, params }) => wayPrices(productsOf(mall, params.id)),

  'productFreight/getById': ({ params }) =>
    freightTemplates.get(Number(params.id)) ?? refuse('运费模板不存在'),

  /** The shops in the city of an address, with whether they have all the goods there. They hand out the mall's own. */
  'productshow/find_agent_list'({ mall, params }) {
    const wanted: { productId: number; number: number; attributeNames: string }[] = recordsOf(
      params.shopOrder,
    );
    // An unknown product or attribute gives NaN as its stock, and NaN >= 1 is false, so it counts
    // as not there. An empty order counts as there.
    const isThere = wanted.every(({ productId, number, attributeNames }) => {
      const product = mall.products.get(Number(productId));
      const pieces = product?.productAttributeStock.find(
        ({ product_attribute_names }) => product_attribute_names === attributeNames,
      );
      return product?.is_self === 1 && Number(pieces?.product_attribute_stock) >= Number(number);
    });
    // `isThere` is worked out once and applies to all shops listed, since it is read from the
    // mall's stock. Merchants without a store drop out.
    return [...mall.merchants.values()]
      .flatMap(({ store }) => (store && store.city_code === params.agentCityCode ? [store] : []))
      .map(({ province, city, region, ...store }) => ({
        ...store,
        agentProvince: province,
        agentCity: city,
        agentRegion: region,
        isProduct: isThere ? 1 : 0,
      }));
  },

  /** The map service's, which knows where an address lies. */
  geocode: ({ params }) => pointOfAddress(`${params.city}${params.address}`),

  /** What goes into a cloud store or out of it names the account for which it is ordered. */
  'phone/order/add_order'({ mall, params, member }) {
    // An empty account counts as none and leads to an ordinary purchase.
    if (!params.yuncangUserAccount) return buy(mall, member(), params);
    const { orderNumber } = placeCloudOrder(mall, member(), params);
    return [{ order_number: orderNumber }];
  },

  'phone/agent/order/find_product_grade_pay'({ mall, params }) {
    const products = productsOf(mall, params.product_id);
    return (Object.keys(grades) as Grade[]).flatMap((grade) => gradePrices(products, grade));
  },

  'phone/agent/order/add_agent_order'({ mall, params, member }) {
    const own = member();
    // A member who is no agent is refused before anything is bought. The grade comes from the
    // agent's record, not from the request, so the request can't choose its own prices.
    const { grade } = agentOf(mall, own) ?? refuse('您还不是代理商, 暂时没有下单权限！');
    return buy(mall, own, params, (products) => gradePrices(products, grade));
  },
};

/**
 * Ids that the mall doesn't know are dropped silently: "5,99" gives one product if only 5 exists.
 * Order and repeats are kept.
 */
const productsOf = (mall: Mall, ids = ''): Product[] =>
  ids.split(',').flatMap((id) => mall.products.get(Number(id)) ?? []);
