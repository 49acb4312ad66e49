import type { NearbyProduct, NearbyShop } from '../../../src/catalogue/nearby';
import { readPage, writePage } from '../../../src/shell/addresses/addresses';
import { type Answers, refuse } from '../../answer';
import { offeredCoupons } from '../../data/coupons';
import type { Merchant, Store } from '../../data/merchants';
import { scatter } from '../../data/picks';
import { badgeOf, forSale } from '../../data/products';
import { metresBetween, type Point, placeAt } from '../../geography';
import { numberedPage } from '../../lists';
import type { Mall } from '../../mall';

type Fields = Record<string, string>;

export const answers: Answers = {
  /** The map service's, which names the place where a phone is. */
  place: ({ params }) => placeAt(pointOf(params)),

  'near/shops/find_near_shops'({ mall, params }) {
    const shops: NearbyShop[] = shopsAround(mall, params).map(({ store, distance }) => ({
      ...store,
      distance,
    }));
    return byPage(shops, params);
  },

  /** What holds everywhere comes first, then the shops around, the nearest before the others. */
  'common/find_near_coupon'({ mall, params }) {
    const shops = new Map(shopsAround(mall, params).map(({ id, distance }) => [id, distance]));
    const coupons = offeredCoupons(mall)
      .map((coupon) => ({ coupon, distance: distanceOf(mall, coupon, shops) }))
      .filter(({ distance }) => distance !== undefined)
      .toSorted((a, b) => Number(a.distance) - Number(b.distance));
    return byPage(
      coupons.map(({ coupon }) => coupon),
      params,
    );
  },

  /** New goods and flash sales, each with the shop around that has it in store. */
  'common/find_product_act'({ mall, params }) {
    const shops = shopsAround(mall, params);
    const products = shops.length ? forSale(mall).filter(({ type, is_new }) => type === 2 || is_new) : [];
    const found = products.map((product): NearbyProduct => {
      const shop = shops[scatter(product.product_name, shops.length)];
      return {
        id: product.id,
        coverImage: product.product_cover_image,
        productCoverImage: product.product_cover_image,
        productName: product.product_name,
        productRemarks: product.product_remarks,
        productShopMoney: product.product_shop_money,
        discountType: product.discount_type,
        productIntegral: product.product_integral,
        isDesignat: product.is_designat,
        productSaless: product.product_saless,
        distance: shop?.distance ?? 0,
        activity_image: badgeOf(product),
      };
    });
    return byPage(
      found.toSorted((a, b) => a.distance - b.distance),
      params,
    );
  },

  /** WeChat returns here when it has been asked whether a member follows the operator's account. Nobody does yet. */
  'wxpay/wxbind1'({ params }) {
    const page = readPage((params.toUrl ?? '').replace(/^.*\//, '')) ?? refuse('返回地址无效');
    const query = [page.query, 'subscribe=0'].filter(String).join('&');
    return new Response(null, {
      status: 302,
      headers: { Location: `/dist/${writePage({ key: page.key, query })}` },
    });
  },
};

function pointOf({ lng, lat }: Fields): Point {
  const point = { lng: Number(lng || Number.NaN), lat: Number(lat || Number.NaN) };
  if (Number.isNaN(point.lng) || Number.isNaN(point.lat)) refuse('请先开启定位');
  return point;
}

/** The nearest first, none further than `distance` metres. */
function shopsAround(mall: Mall, params: Fields): { id: number; store: Store; distance: number }[] {
  const here = pointOf(params);
  return [...mall.merchants.values()]
    .filter((merchant): merchant is Merchant & { store: Store } => Boolean(merchant.store))
    .map(({ id, store }) => ({
      id,
      store,
      distance: metresBetween(here, { lng: store.anglex, lat: store.angley }),
    }))
    .filter(({ distance }) => distance <= Number(params.distance || 500_000))
    .toSorted((a, b) => a.distance - b.distance);
}

/** How far a coupon's shop is: 0 for what the whole mall takes, none for a shop that is not around. */
function distanceOf(
  mall: Mall,
  coupon: { coupon_type: number; coupon_type_id: number },
  shops: Map<number, number>,
): number | undefined {
  const isShops = coupon.coupon_type === 2 && mall.merchants.get(coupon.coupon_type_id)?.store;
  return isShops ? shops.get(coupon.coupon_type_id) : coupon.coupon_type === 3 ? 0 : Number.MAX_SAFE_INTEGER;
}

function byPage<Row>(rows: Row[], params: Fields) {
  const size = Number(params.perpage ?? 10);
  return {
    dataList: numberedPage(rows, params),
    total: rows.length,
    totalPage: Math.ceil(rows.length / size),
    pageSize: size,
  };
}
