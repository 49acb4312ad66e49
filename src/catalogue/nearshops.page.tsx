import { signal } from '@preact/signals';
import { mapService, ready, set_header, show, stored } from 'shell';
import { locate, PositionFailure } from '../platform/position';
import { ShopRow } from '../ui/goods/shop-row';
import { byPage, PagedList, pagedRows } from '../ui/lists/paged-list';
import { PullDown } from '../ui/lists/pull-down';
import { WaitingGoods } from '../ui/waiting/waiting-goods';
import { distanceText, type NearbyShop } from './nearby';

/** Whether the phone has been found; if not, whether its owner has refused. */
const position = signal<'finding' | 'found' | 'refused' | 'unknown'>('finding');

const radius = 500_000;
const shops = pagedRows(
  byPage<NearbyShop>('near/shops/find_near_shops', () => ({ ...stored.record('point'), distance: radius })),
);

ready(() => {
  set_header('nearshops', '附近店铺');
  show(<NearbyShops />);
  findPosition();
});

async function findPosition(): Promise<void> {
  position.value = 'finding';
  try {
    const { lng, lat } = await locate(mapService);
    stored.set('point', { lng, lat });
    position.value = 'found';
  } catch (reason) {
    if (!(reason instanceof PositionFailure)) throw reason;
    position.value = reason.code === 1 ? 'refused' : 'unknown';
  }
}

function NearbyShops() {
  if (position.value === 'finding')
    return (
      <div class="still-screen near-shops">
        <p role="status">正在定位...</p>
        <WaitingGoods layout="row" />
      </div>
    );
  if (position.value !== 'found') return <NoPosition isRefused={position.value === 'refused'} />;
  return (
    <div class="still-screen near-shops">
      <PullDown refresh={shops.reload}>
        <div class="street" />
        <PagedList
          of={shops}
          class="shop-rows"
          empty="附近暂无门店信息"
          end="已经显示全部店铺了哦~"
          waiting={<WaitingGoods layout="row" />}
          row={({ merchantIds, userId, agentLog, agentName, distance }) => (
            <ShopRow
              key={merchantIds}
              address={`offlineStore?mid=${merchantIds}&uid=${userId}`}
              logo={agentLog}
              name={agentName}
              about="特点:物美价廉、生活精品优选走进Lumvia生活！"
              distance={distanceText(distance, 1)}
            />
          )}
        />
      </PullDown>
    </div>
  );
}

const NoPosition = ({ isRefused }: { isRefused: boolean }) => (
  <div class="no-position">
    <svg viewBox="0 0 24 24" aria-hidden="true">
      <path d="M12 21c-5-5-7-8-7-11a7 7 0 0 1 14 0c0 3-2 6-7 11zM12 12.500a2.500 2.500 0 1 0 0-5 2.500 2.500 0 0 0 0 5z" />
    </svg>
    <h2>没有找到您的位置</h2>
    <p>{isRefused ? '请在手机“设置”中允许定位后再试' : '请检查网络和定位是否打开'}</p>
    <button type="button" class="button" onClick={findPosition}>
      重新定位
    </button>
  </div>
);
