import { $_GET, bucket, depart, goTo, isApp, isLeaving, liveStreamHost, replaceable, whenShown } from 'shell';
import { type Runtime, withRuntime } from '../../platform/runtime';
import { rtmpAddress, streamKey } from './addresses';
import { own, ownAddress } from './room';

/** In the app the live picture is the phone's own. The page lies under it, and once more, transparent, over it. */
export const isOverPicture = isApp() && $_GET.z === '1';
export const isUnderPicture = isApp() && !isOverPicture;

/** Begins a page with a moving picture. The phone's status bar goes with it, also when somebody comes back to it. */
export function beginDark(): void {
  document.documentElement.classList.add('live-page');
  if (isOverPicture) document.documentElement.classList.add('over-picture');
  darkenStatusBar();
  whenShown(darkenStatusBar);
}

export const darkenStatusBar = () => withRuntime((runtime) => runtime.setStatusBar('#1d120c', 'light'));

/** Puts the phone's picture on the page, and the page's own buttons over it. */
export function layOverPicture(
  page: string,
  key: string,
  begin: (runtime: Runtime, address: string) => void,
): void {
  // A guest is on his way to sign in. The page over the picture would lead him there once more.
  if (isLeaving.value) return;
  withRuntime((runtime) => {
    begin(runtime, rtmpAddress(liveStreamHost, streamKey(bucket, own.id)));
    runtime.views.lay(new URL(ownAddress(`${page}.html`).concat('&z=1'), location.href).href, key);
  });
}

const usualBack = replaceable.back;

/** Leaves the room; in the app its picture ends with it. */
export function leaveRoom(): void {
  if (!isOverPicture) return usualBack();
  withRuntime((runtime) => {
    const { below, launch } = runtime.views;
    runtime.setStatusBar('#FFFFFF', 'dark');
    if (below?.key === launch.key) return goTo('index', 'replace');
    depart();
    below?.close();
  });
}

/** Opens a page in place of the room, so that back doesn't lead there. */
export function leaveFor(address: string): void {
  if (!isOverPicture) return goTo(address, 'replace');
  goTo(address);
  withRuntime(({ views }) => setTimeout(() => views.below?.close(), arrival));
}

/** How long another page takes to cover this one, in ms. */
const arrival = 400;
