import { computed, effect, signal } from '@preact/signals';
import { firstPage, rememberPage, system } from './device';
import { alert, leaveDialog } from './dialogs';
import { AppView, front, motion, views } from './views';

/** Whether the app is on the screen, waits behind the home screen, or has ended. */
export const state = signal<'open' | 'behind' | 'ended'>('ended');
export const statusBar = signal<{ background: string; text: 'dark' | 'light'; isShown: boolean }>({
  background: '#ffffff',
  text: 'dark',
  isShown: true,
});
/** The web view that the member has before him. */
const shown = computed(() => (state.value === 'open' ? front.value : undefined));
/** Addresses that pages have handed to other apps, such as telephone numbers and map routes. */
export const handedOver = signal<string[]>([]);

export function setStatusBar(background: string, text: 'dark' | 'light'): void {
  statusBar.value = { ...statusBar.value, background, text };
}

export function setFullScreen(full: boolean): void {
  statusBar.value = { ...statusBar.value, isShown: !full };
}

/** Whether a newer package waits for the next start. */
let hasNewPages = false;
/** Whether the app was opened on a page deep in it, as only this phone can; the home page is then thought below. */
let isDeep = false;

export function awaitNewPages(): void {
  hasNewPages = true;
}

export async function launch(address = 'index.html'): Promise<void> {
  const view = new AppView('launch');
  if (hasNewPages) await fetch('/start', { method: 'POST' });
  hasNewPages = false;
  isDeep = !/(^|\/)index\.html/.test(address);
  statusBar.value = { background: '#ffffff', text: 'dark', isShown: true };
  view.load(address);
  view.show('fade');
  state.value = 'open';
}

export function quit(): void {
  state.value = 'ended';
  for (const view of [...views.value]) view.end();
}

export function restart(): void {
  quit();
  launch();
}

/** Starts the app again with the page that is in front, as after a change of the phone itself. */
export function relaunch(): void {
  const address = front.value?.location;
  quit();
  launch(address);
}

export function goHome(): void {
  if (state.value === 'open') state.value = 'behind';
}

/** Brings the app to the front, starting it when it has ended. */
export function open(): void {
  if (state.value === 'ended') launch();
  state.value = 'open';
}

export function pressBack(): void {
  if (system.value === 'ios') throw new Error('An iPhone has no back button');
  if (state.value !== 'open' || leaveDialog()) return;
  const view = front.value;
  if (view?.page?.onBackButton) return view.page.call(view.page.onBackButton);
  view?.canGoBack().then((can) => {
    if (can) view.goBack();
    else view.close();
  });
}

export function startApp(): void {
  effect(() => {
    if (!front.value && state.value === 'open') setTimeout(leaveEmptyApp, motion);
  });
  // What is laid over a page comes back with it.
  effect(() => rememberPage((front.value?.below ?? front.value)?.location));
  effect(() => shown.value?.tellShown());
  launch(firstPage);
}

/** An app whose last web view has gone has nothing to show. */
function leaveEmptyApp(): void {
  if (front.value || state.value !== 'open') return;
  if (isDeep) restart();
  else quit();
}

export function openOtherApp(owner: object, address: string): void {
  handedOver.value = [...handedOver.value, address];
  const number = /^tel:\/*(.*)/.exec(address)?.[1];
  if (number) alert(owner, `正在呼叫 ${decodeURIComponent(number)}`);
  else alert(owner, `正在打开其他应用\n${address}`);
}
