import { openOtherApp } from './app';
import { isLate, type PageWindow } from './device';
import { runtimeFor } from './runtime';
import { storageOf } from './storage';
import { views } from './views';
import { define, settle } from './world';

/** Receives a page of the app as it begins, before anything on it has run. */
export function adopt(window: PageWindow): void {
  let outermost: Window = window;
  while (outermost.parent !== top) outermost = outermost.parent;
  const view = views.value.find(({ frame }) => frame.contentWindow === outermost);
  if (!view) return;
  settle(window, (address) => openOtherApp(view.page ?? view, address));
  define(window, { sessionStorage: storageOf(view.storage) });
  // As on a phone, the bridge is there for the web view's own page, not for frames in it.
  if (outermost !== window) return;
  const page = view.begin(window);
  const bridge = runtimeFor(page, view);
  if (!isLate) {
    window.runtime = bridge;
    return;
  }
  window.setTimeout(() => {
    window.runtime = bridge;
    window.document.dispatchEvent(new window.Event('runtimeready'));
  }, 500);
}
