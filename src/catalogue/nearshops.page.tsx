import { signal } from '@preact/signals';
import { mapService, Nothing, ready, set_header, show, stored } from 'shell';
import { locate, PositionFailure } from '../platform/position';
import { ShopRow } from '../ui/goods/shop-row';
import { byPage, PagedList, pagedRows } from '../ui/lists/paged-list';
import { PullDown } from '../ui/lists/pull-down';
import { Outlines } from '../ui/waiting/outlines';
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
        <p role="status">定位中...</p>
        <Outlines />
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
          empty={<Nothing picture="convenience-store">附近暂无门店信息</Nothing>}
          end="已经显示全部店铺了哦~"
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
  <Nothing
    picture="round-pushpin"
    advice={isRefused ? '请在手机“设置”中允许定位后再试' : '请检查网络和定位是否打开'}
    lead={['重新定位', findPosition]}
  >
    没有找到您的位置
  </Nothing>
);
