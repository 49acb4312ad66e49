import './map-apps.css';
import { signal } from '@preact/signals';
import { appleMaps, drawLayer, goTo, isAppAround, isIos, isWxBrowser } from 'shell';
import { inform } from '../over/dialog';
import { Sheet } from '../over/sheet';

export interface MapApp {
  label: string;
  uri: string;
}

/** The name by which the map apps know who sends them a shopper. */
const appTag = 'dvqk';

/** The map apps that can lead to a place, with the links that open them there. */
export function openMapApp(lat: number | string, lng: number | string, addr: string): MapApp[] {
  const isAndroid = /Android|Linux/.test(navigator.userAgent);
  if (!isAndroid && !isIos()) return [];
  const [latitude, longitude, name] = [lat, lng, addr].map(encodeURIComponent);
  const [baidu, amap] = isAndroid ? ['bdapp', 'androidamap'] : ['baidumap', 'iosamap'];
  const place = `${latitude},${longitude}`;
  const apps = [
    { label: '百度地图', uri: `${baidu}://map/navi?location=${place}&query=${name}` },
    {
      label: '高德地图',
      uri: `${amap}://navi?sourceApplication=${appTag}&poiname=${name}&lat=${latitude}&lon=${longitude}&dev=1&style=2`,
    },
    { label: '腾讯地图', uri: `qqmap://map/marker?marker=coord:${place};title:${name}&referer=${appTag}` },
  ];
  const apple = { label: '苹果地图', uri: `${appleMaps}?sll=${place}&address=${name}` };
  return isAndroid ? apps : [...apps, apple];
}

const isOpen = signal(false);

/** Lets the shopper choose one of the map apps. The WeChat browser opens no other apps, and says how to get there. */
export function actionsheet(apps: MapApp[]): void {
  if (isWxBrowser()) {
    inform('点击右上角，选择 `在浏览器打开`');
    return;
  }
  drawLayer(
    'actionsheet',
    <Sheet isOpen={isOpen} title="选择地图" class="map-apps">
      {apps.map(({ label, uri }) => (
        <a href={uri} key={label} onClick={openInApp}>
          {label}
        </a>
      ))}
      {!apps.length && <p>请在手机上打开本页，使用地图导航</p>}
      <button type="button" onClick={actionsheet_hide}>
        取消
      </button>
    </Sheet>,
  );
  isOpen.value = true;
}

/** Inside the app a web address would take this page's place, with no way back on a phone without a back button. */
function openInApp(event: MouseEvent): void {
  const { href } = event.currentTarget as HTMLAnchorElement;
  if (!isAppAround() || !href.startsWith('http')) return;
  event.preventDefault();
  goTo(href);
}

function actionsheet_hide(): void {
  isOpen.value = false;
}
