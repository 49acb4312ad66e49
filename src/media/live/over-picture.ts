import { $_GET, bucket, depart, goTo, isApp, liveStreamHost, replaceable, stored } from 'shell';
import { type Runtime, withRuntime } from '../../platform/runtime';
import { rtmpAddress, streamKey } from './addresses';
import { own, ownAddress } from './room';

/** In the app the live picture is the phone's own. The page lies under it, and once more, transparent, over it. */
export const isOverPicture = isApp() && $_GET.z === '1';
export const isUnderPicture = isApp() && !isOverPicture;

/** Puts the phone's picture on the page, and the page's own buttons over it. */
export function layOverPicture(
  page: string,
  key: string,
  begin: (runtime: Runtime, address: string) => void,
): void {
  withRuntime((runtime) => {
    // The page above it would else begin with the usual status bar.
    stored.set('setStyle', 'true');
    begin(runtime, rtmpAddress(liveStreamHost, streamKey(bucket, own.id)));
    runtime.views.lay(new URL(ownAddress(`${page}.html`).concat('&z=1'), location.href).href, key);
  });
}

const usualBack = replaceable.back;

/** Leaves the room; in the app its picture ends with it. */
export function leaveRoom(): void {
  if (!isOverPicture) return usualBack();
  depart();
  withRuntime((runtime) => {
    const { below, launch } = runtime.views;
    runtime.setStatusBar('#FFFFFF', 'dark');
    if (below?.key === launch.key) goTo('index', 'replace');
    else below?.close();
  });
}
