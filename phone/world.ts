import { effect } from '@preact/signals';
import type { Position } from '../src/platform/runtime';
import { cameraFor } from './camera';
import { isOnline, type PageWindow, position, system, userAgent } from './device';
import { letMouseTouch } from './finger';
import { failRequestsOf } from './offline';

/** Makes a document find itself on a phone: its browser, its place, its camera, its network, and other apps beside it. */
export function settle(window: PageWindow, openOtherApp: (address: string) => void): void {
  const { navigator } = window;
  define(navigator, {
    userAgent: userAgent.value,
    appVersion: userAgent.value.replace('Mozilla/', ''),
    platform: system.value === 'ios' ? 'iPhone' : 'Linux armv81',
    maxTouchPoints: 5,
    mediaDevices: cameraFor(window),
  });
  Object.defineProperty(navigator, 'onLine', { get: () => isOnline.value });
  // A phone's scroll bars lie over the page and take no room from it.
  const style = new window.CSSStyleSheet();
  style.replaceSync('::-webkit-scrollbar { display: none }');
  window.document.adoptedStyleSheets = [style];
  locate(window);
  failRequestsOf(window);
  keepInView(window);
  letMouseTouch(window);
  window.navigation.addEventListener('navigate', (event) => {
    const { url } = event.destination;
    if (/^(https?|blob|data|about):/.test(url)) return;
    event.preventDefault();
    openOtherApp(url);
  });
}

/** What a frame takes from its browser lies on prototypes, so an object's own property goes before it. */
export function define(object: object, values: Record<string, unknown>): void {
  for (const [name, value] of Object.entries(values)) {
    Object.defineProperty(object, name, { value, configurable: true });
  }
}

function locate(window: PageWindow): void {
  const watches: (() => void)[] = [];
  /** Answers in the page's own time, as a browser does. */
  const tell = (
    place: Position | undefined,
    done: PositionCallback,
    failed?: PositionErrorCallback | null,
  ) => {
    if (place) window.setTimeout(done, 0, fix(place));
    else window.setTimeout(failed ?? (() => undefined), 0, refusal);
  };
  define(window.navigator.geolocation, {
    getCurrentPosition: (done: PositionCallback, failed?: PositionErrorCallback) =>
      tell(position.value, done, failed),
    watchPosition: (done: PositionCallback, failed?: PositionErrorCallback) =>
      watches.push(effect(() => tell(position.value, done, failed))),
    clearWatch: (id: number) => watches[id - 1]?.(),
  });
  window.addEventListener('pagehide', () => {
    for (const stop of watches) stop();
  });
}

const refusal: GeolocationPositionError = {
  code: 1,
  message: 'User denied Geolocation',
  PERMISSION_DENIED: 1,
  POSITION_UNAVAILABLE: 2,
  TIMEOUT: 3,
};

function fix({ lat, lng }: Position): GeolocationPosition {
  const unknown = { altitude: null, altitudeAccuracy: null, heading: null, speed: null };
  const coords = { latitude: lat, longitude: lng, accuracy: 30, ...unknown };
  return { coords: { ...coords, toJSON: () => coords }, timestamp: Date.now(), toJSON: () => ({ coords }) };
}

/** A phone's web view has no tabs: what a browser would open in another one opens in the same place. */
function keepInView(window: PageWindow): void {
  window.open = (address) => {
    if (address) window.location.href = String(address);
    return window;
  };
  const stay = ({ target }: Event) => {
    const element = target instanceof window.Element ? target.closest('[target^="_"]') : null;
    element?.setAttribute('target', '_self');
  };
  window.document.addEventListener('click', stay, true);
  window.document.addEventListener('submit', stay, true);
}
