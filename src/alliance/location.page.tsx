/*
 * Shows where a merchant is on a map and the drive there from where the shopper stands. The link
 * gives the merchant's coordinates and address. The page is drawn before the way is looked for, so
 * the map need not wait for a position. `findWay` leaves its result in signals, from which
 * `Location` and `wayText` redraw. The locate button runs the same search, but tells of a failure
 * by toast, which the search at the start does not.
 */
import { signal } from '@preact/signals';
import { $_GET, back, decoded, mapService, Nothing, ready, set_header, show, toast } from 'shell';
import type { MapPlace } from '../platform/map';
import { type Route, routeBetween } from '../platform/route';
import { actionsheet, openMapApp } from '../ui/maps/map-apps';
import { PageMap } from '../ui/maps/page-map';
import { locatePhone, whereabouts } from '../ui/maps/whereabouts';
import { LineIcon } from '../ui/pictures/line-icon';
import './alliance';
import { distanceParts, driveText } from './distance';

const [lng, lat, adr = ''] = [$_GET.lng, $_GET.lat, $_GET.adr].map(decoded);
/** The merchant's place, where he has told it. */
const merchant: MapPlace | undefined =
  Number(lng) && Number(lat) ? { lng: Number(lng), lat: Number(lat) } : undefined;
/**
 * Made once, since the merchant's place is fixed by the link. Without a place, `Location` draws no
 * button that could open the empty list.
 */
const actiondata = merchant ? openMapApp(merchant.lat, merchant.lng, adr) : [];

/** Where he really stands: the way begins there, whatever place a link has named. */
const here = whereabouts(locatePhone);
/**
 * Null until a first route is found. A later search that fails leaves the earlier route standing.
 */
const route = signal<Route | null>(null);
const hasNoRoute = signal(false);

ready(() => {
  set_header('location', '位置信息');
  show(<Location />);
  if (merchant) findWay();
});

async function findWay(): Promise<void> {
  hasNoRoute.value = false;
  const isFound = await here.find();
  // With no position there is nothing to route from. `hasNoRoute` stays false then, so that
  // `locate` can tell this case from a failed route.
  if (!isFound || !here.place.value || !merchant) return;
  try {
    route.value = await routeBetween(mapService, here.place.value, merchant);
  } catch {
    // The merchant is on the map all the same.
    hasNoRoute.value = true;
  }
}

/** The shopper asks to be found, and so learns when he is not. */
async function locate(): Promise<void> {
  await findWay();
  if (here.failure.value)
    toast(here.failure.value === 'refused' ? '请在手机“设置”中允许定位后再试' : '没有找到您的位置', 1500);
  else if (hasNoRoute.value) toast('没有找到路线，请稍后再试', 1500);
}

function Location() {
  if (!merchant)
    return (
      <Nothing picture="round-pushpin" lead={['返回', back]}>
        商家没有标出位置
      </Nothing>
    );
  return (
    <div class="still-screen merchant-place">
      <PageMap {...merchant} label={`地图：${adr}`} isPage way={route.value?.points} />
      <button
        type="button"
        class="locate"
        aria-label="我的位置"
        disabled={here.isFinding.value}
        onClick={locate}
      />
      <footer>
        <p>
          <b class="two-lines">{adr}</b>
          <small role="status">{wayText()}</small>
        </p>
        <button type="button" aria-label="打开地图应用" onClick={() => actionsheet(actiondata)}>
          <LineIcon path="M21 3 3 10.500l7.500 3L13.500 21zM10.500 13.500 21 3" />
        </button>
      </footer>
    </div>
  );
}

function wayText(): string {
  // The order decides what is read: a running search hides an older route, and a route already
  // found goes before a newer failure.
  if (here.isFinding.value) return '定位中...';
  if (route.value) {
    // Metres are shown whole, and a larger unit keeps its decimal. With no parts at all the text
    // falls back to "0米".
    const { whole = '0', rest = '', unit = '米' } = distanceParts(route.value.metres, 1) ?? {};
    return `驾车 ${whole}${unit === '米' ? '' : rest}${unit}，约 ${driveText(route.value.seconds)}`;
  }
  return here.failure.value ? '没有找到您的位置' : '';
}
