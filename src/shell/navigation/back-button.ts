import { signal } from '@preact/signals';
import { type Runtime, withRuntime } from '../../platform/runtime';
import { carryOn, writePage } from '../addresses/addresses';
import { openPage, ownRow } from '../addresses/page-address';
import { $_GET, isApp } from '../environment';
import { replaceable } from '../replaceable';
import { closeFront, isTooSoon } from '../screen/in-front';
import { toast } from '../screen/toast';
import { goBack, isFirst } from './entries';
import { isBeginning } from './in-app';
import { depart, turnBack, whenShown } from './shown';

/** Leaves the page, back to where the member came from. A second tap, before that is there, does nothing. */
export const back = () => replaceable.back();

replaceable.back = () =>
  turnBack(() => {
    if (isApp()) withRuntime(leaveInApp);
    else if ($_GET.refer !== undefined) openPage(carryingOn('index'));
    else if (!document.referrer || isFirst()) goHome();
    else goBack();
  });

const { type: arrival, TYPE_BACK_FORWARD } = performance.navigation;
/** When somebody has last come back to this page, in ms since it began. */
let cameBack = arrival === TYPE_BACK_FORWARD ? performance.now() : Number.NEGATIVE_INFINITY;
whenShown(() => {
  cameBack = performance.now();
});

/** Whether a tap on the page's own back button is the second half of the double tap that has led back to this page. */
export const hasJustLedBack = (tap: Event) => isTooSoon(tap, cameBack);

async function leaveInApp(runtime: Runtime): Promise<void> {
  const { own, launch } = runtime.views;
  runtime.setStatusBar('#FFFFFF', 'dark');
  if (await own.canGoBack()) own.goBack();
  else if (own.key === launch.key) goHome();
  else own.close();
}

const goHome = () => openPage(carryingOn(ownRow.parent ?? 'index'), 'replace');
const carryingOn = (key: string) => writePage(carryOn({ key, query: '' }, $_GET));

/**
 * Goes on back from a page that is of no use to whoever has come back to it. Where nothing lies behind, it is home; so
 * it is for a page of the tab bar, which had taken the place of home.
 */
export function passOver(): void {
  depart();
  if (isApp()) return withRuntime(leaveInApp);
  if (ownRow.tab) return goHome();
  const waiting = setTimeout(goHome, 2000);
  window.addEventListener('pagehide', () => clearTimeout(waiting), { once: true });
  goBack();
}

/** A press on the phone's back button, on any page but a beginning. */
export async function viewCanBack(runtime: Runtime): Promise<void> {
  const { own, launch } = runtime.views;
  runtime.setStatusBar('#FFFFFF', 'dark');
  if (await own.canGoBack()) own.goBack();
  else if (own.key === launch.key) quitApp(runtime);
  else if (own.key === ownRow.overlay) back();
  else own.close();
}

/** When the back button was first pressed, as long as a second press still leaves the app. */
let first: number | null = null;

export function quitApp(runtime: Runtime): void {
  if (first !== null) return runtime.quit();
  first = Date.now();
  toast('再按一次退出应用', 1500);
  setTimeout(() => {
    first = null;
  }, 2000);
}

/** Whether back leads from this page of the app to another. */
export const liesOnAnother = signal(false);

export function takeBackButton(runtime: Runtime): void {
  liesOnAnother.value = !isBeginning(runtime);
  runtime.onBackButton(() => {
    if (closeFront()) return;
    if (isBeginning(runtime)) quitApp(runtime);
    else viewCanBack(runtime);
  });
}
