import { type Runtime, withRuntime } from '../../platform/runtime';
import { openPage, ownRow, pageKey } from '../addresses/page-address';
import { $_GET, isApp } from '../environment';
import { replaceable } from '../replaceable';
import { closeFront } from '../screen/in-front';
import { toast } from '../screen/toast';
import { depart } from './shown';

/** Leaves the page, back to where the member came from. */
export const back = () => replaceable.back();

replaceable.back = () => {
  depart();
  if (isApp()) return withRuntime(leaveInApp);
  if ($_GET.refer !== undefined) openPage('index.html');
  else if (!document.referrer || history.length === 1) openPage(`${ownRow.parent ?? 'index'}.html`);
  else history.back();
};

async function leaveInApp(runtime: Runtime): Promise<void> {
  const { own } = runtime.views;
  runtime.setStatusBar('#FFFFFF', 'dark');
  if (await own.canGoBack()) own.goBack();
  else if (location.search) own.close();
  else own.hide();
}

/** Goes on back from a page that is of no use to whoever has come back to it. Where nothing lies behind, it is home. */
export function passOver(): void {
  const goHome = () => openPage('index.html', 'replace');
  depart();
  if (isApp()) {
    return withRuntime(async ({ views: { own, launch } }) => {
      if (await own.canGoBack()) own.goBack();
      else if (own.key === launch.key) goHome();
      else own.close();
    });
  }
  const waiting = setTimeout(goHome, 2000);
  window.addEventListener('pagehide', () => clearTimeout(waiting), { once: true });
  history.back();
}

/** A press on the phone's back button, on any page that is not a tab. */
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

export function takeBackButton(runtime: Runtime): void {
  const leavesApp = ownRow.tab && pageKey !== 'index';
  runtime.onBackButton(() => {
    if (closeFront()) return;
    if (leavesApp) quitApp(runtime);
    else viewCanBack(runtime);
  });
}
