/*
 * Lists the shops around the phone. The page first has the phone located and shows outlines
 * meanwhile, or `NoPosition` when that fails; only with a place does it draw the list, whose rows
 * lead to the page of each shop.
 */
import { Nothing, operator, ready, set_header, show, stored } from 'shell';
import { ShopRow } from '../ui/goods/shop-row';
import { ListBox } from '../ui/lists/list-box';
import { byPage, pagedRows } from '../ui/lists/paged-list';
import { locatePhone, NoPosition, whereabouts } from '../ui/maps/whereabouts';
import { Outlines } from '../ui/waiting/outlines';
import { distanceText, type NearbyShop } from './nearby';

const phone = whereabouts(locatePhone);

const radius = 500_000;
/**
 * The fields are a function because `point` must be read when the shops are asked for. When this
 * module loads, `phone.find()` hasn't run yet, and an old point or none would be sent.
 */
const shops = pagedRows(
  byPage<NearbyShop>('near/shops/find_near_shops', () => ({ ...stored.record('point'), distance: radius })),
);

ready(() => {
  set_header('nearshops', '附近店铺');
  show(<NearbyShops />);
  phone.find();
});

function NearbyShops() {
  // Keeps `ListBox` from being drawn before there is a place.
  if (!phone.place.value)
    return phone.failure.value ? (
      <NoPosition of={phone} />
    ) : (
      <div class="still-screen near-shops">
        <p role="status">定位中...</p>
        <Outlines />
      </div>
    );
  return (
    <div class="still-screen near-shops">
      <ListBox
        of={shops}
        class="shop-rows"
        empty={<Nothing picture="convenience-store">附近暂无门店信息</Nothing>}
        end="已经显示全部店铺了哦~"
        row={({ merchantIds, userId, agentLog, agentName, distance }) => (
          <ShopRow
            key={merchantIds}
            address={`offlineStore?mid=${merchantIds}&uid=${userId}`}
            logo={agentLog}
            name={agentName}
            about={`特点:物美价廉、生活精品优选走进${operator.brand}生活！`}
            distance={distanceText(distance, 1)}
          />
        )}
      >
        <div class="street" />
      </ListBox>
    </div>
  );
}
