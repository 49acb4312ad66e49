/*
 * Builds the list that stands below a tab's modules: goods, shops, coupons or activities, as the
 * column's `hot_foryou` says. `feedOf` picks the kind; each kind joins a loader to rows that come
 * in batches, and a `PagedList` draws them. The rows belong to the feed that created them, so its
 * `View` and its `reload` work on the same ones. Feeds around the phone take `point` inside a
 * function and not as a fixed value, so that a later request can go out with a newer place.
 */
import './feeds.css';
import type { ComponentChild } from 'preact';
import { beside, type Fields, filter_data, headsNearby, whenShown } from 'shell';
import { asProduct, distanceText, type NearbyProduct, type NearbyShop } from '../catalogue/nearby';
import type { Coupon, Product } from '../catalogue/records';
import { getCouponUser } from '../ui/coupons/held';
import { GoodsCard } from '../ui/goods/goods-card';
import { ShopRow } from '../ui/goods/shop-row';
import { byOffset, byPage, PagedList, type PagedRows, pagedRows } from '../ui/lists/paged-list';
import { type CouponForm, CouponRow } from './coupon-row';
import { point } from './location';
import type { HomeColumn } from './records';

/**
 * What `ofCard` returns is spread into `GoodsCard`, so its keys have to be names of that card's
 * properties.
 */
export interface FeedForm extends CouponForm {
  /** What a card shows of a product in the feeds, and another line. */
  ofCard?: (
    product: Product,
    layout: 'row' | 'grid',
  ) => {
    product: Product;
    note?: ComponentChild;
    isMarked?: boolean;
  };
}

/**
 * Stands in where a form has no `ofCard`: the product stays unchanged, without a note or a word on
 * its mark.
 */
const asItIs = (product: Product) => ({ product });

/** What a tab lists below its modules. */
export interface Feed {
  /** It looks around the phone, and so has nothing to show before that is found. */
  isNearby: boolean;
  reload(): Promise<void>;
  View: () => ComponentChild;
}

/** The feed that the operator has chosen for a column; none for a column that has modules only. */
export function feedOf(column: HomeColumn, place: number, form: FeedForm): Feed | undefined {
  // `Number` takes the code as text or as a number, so "3" and 3 both give shops. There is no
  // default: 0, 6 or a missing value, which becomes NaN, ends in undefined, and the tab has no
  // feed.
  switch (Number(column.hot_foryou)) {
    case 1: {
      const load = byOffset<Product>('productshow/find_product_show', () => ({ is_hot: 1 }));
      return goodsFeed(column, place, form, load, '暂无热门商品');
    }
    case 2: {
      const fields = { type: column.type, column_id: column.id };
      const load = byOffset<Product>('productshow/find_for_you', () => fields);
      return goodsFeed(column, place, form, load, '暂无推荐商品');
    }
    case 3:
      return shopsFeed(form);
    case 4:
      return couponsFeed(place, form);
    case 5:
      return activitiesFeed(form);
  }
}

/**
 * Serves both kinds of goods, which differ only in their loader and in the text for an empty list.
 */
function goodsFeed(
  { display }: HomeColumn,
  place: number,
  { ofCard = asItIs }: FeedForm,
  load: ReturnType<typeof byOffset<Product>>,
  empty: string,
): Feed {
  const goods = pagedRows(load, { keep: filter_data });
  // Only 2 gives rows; any other value, also a missing one, gives the grid.
  const layout = Number(display) === 2 ? 'row' : 'grid';
  // Names the list's class and its outline alike, so that the two keep the same shape.
  const form = layout === 'row' ? 'goods-rows' : 'goods-grid';
  return {
    isNearby: false,
    reload: goods.reload,
    // The heading goes by the tab's place and not by the kind of feed: place 0 has one text, all
    // later places the other.
    View: () => (
      <>
        <h2 class="feed-heading">{place ? '为您推荐' : '热门商品'}</h2>
        <PagedList
          of={goods}
          class={form}
          empty={empty}
          end="已经显示全部产品了"
          outline={form}
          row={(product) => (
            <GoodsCard key={product.id} {...ofCard(product, layout)} layout={layout} packets={false} />
          )}
        />
      </>
    ),
  };
}

/** What lies around the phone. */
function nearby<Row>(path: string, fields: Fields = {}): PagedRows<Row> {
  // `fields` are spread last, so they win over a field of the same name in the point.
  return pagedRows(byPage<Row>(path, () => ({ ...point.value, ...fields })));
}

const NearbyHeading = ({ children }: { children: string }) =>
  headsNearby ? <h2 class="feed-heading">{children}</h2> : null;

function shopsFeed({ isAtOnce }: FeedForm): Feed {
  const shops = nearby<NearbyShop>('near/shops/find_near_shops', { distance: 500000 });
  return {
    isNearby: true,
    reload: shops.reload,
    View: () => (
      <PagedList
        of={shops}
        class="shop-rows"
        empty="附近暂无门店信息"
        end="已经显示全部门店了哦~"
        row={({ merchantIds, userId, agentLog, agentName, agentDesc, distance }) => (
          <ShopRow
            key={merchantIds}
            address={`offlineStore?mid=${merchantIds}&uid=${userId}`}
            logo={agentLog}
            name={agentName}
            about={agentDesc || '物美价廉，生活精品优选'}
            distance={distanceText(distance, 1)}
            isUrgent={isAtOnce}
          />
        )}
      />
    ),
  };
}

const findHeld = beside(getCouponUser);

function couponsFeed(place: number, form: CouponForm): Feed {
  const load = byPage<Coupon>('common/find_near_coupon', () => ({ ...point.value }));
  // Wraps the loader so that a request from row 0 also asks which coupons the member holds.
  // Batches further down don't repeat that, and the rows don't wait for it. When the page is shown
  // again, a feed without rows doesn't ask.
  const coupons = pagedRows((from, count) => {
    if (from === 0) findHeld();
    return load(from, count);
  });
  // Another page may have taken some meanwhile.
  whenShown(() => coupons.rows.value.length && findHeld());
  return {
    isNearby: true,
    reload: coupons.reload,
    // `place` goes along to each row, because a guest who has to sign in first is brought back to
    // the tab with his coupon.
    View: () => (
      <>
        <NearbyHeading>附近活动优惠</NearbyHeading>
        <PagedList
          of={coupons}
          class="coupon-cards"
          empty="附近暂无优惠信息"
          end="没有更多优惠信息了"
          row={(coupon) => <CouponRow key={coupon.id} coupon={coupon} tab={place} form={form} />}
        />
      </>
    ),
  };
}

function activitiesFeed({ ofCard = asItIs }: FeedForm): Feed {
  const products = nearby<NearbyProduct>('common/find_product_act');
  return {
    isNearby: true,
    reload: products.reload,
    // `asProduct` comes first, since `ofCard` works on ordinary products. `note` stands after the
    // spread, so the distance replaces a note that `ofCard` returns.
    View: () => (
      <>
        <NearbyHeading>附近活动商品</NearbyHeading>
        <PagedList
          of={products}
          class="goods-rows"
          empty="附近暂无活动商品"
          end="没有更多的活动商品了"
          row={(product) => (
            <GoodsCard
              key={product.id}
              {...ofCard(asProduct(product), 'row')}
              layout="row"
              packets={false}
              note={`距离您：${distanceText(product.distance, 2)}`}
              action="立即购买"
            />
          )}
        />
      </>
    ),
  };
}
