import { effect } from '@preact/signals';
import { isApp, isOnline, type PageWindow, packageFolder } from './device';

/** Browsers refuse this port themselves, so that a request to it fails as without a network, and at once. */
const nowhere = '//offline.localhost:1/';
/** What the phone shows in place of a page that it cannot reach. */
const excuse = `${location.origin}/offline`;

/**
 * Lets the requests of a page fail while the phone is offline, be they made by its code or by scripts, pictures and
 * frames that its code puts on the page. The app has its pages with it; a browser has nothing. Only what a
 * page writes as markup still comes through.
 */
export function failRequestsOf(window: PageWindow): void {
  const reach = <T>(address: T): T | string => {
    if (isOnline.value || !URL.canParse(String(address), window.document.baseURI)) return address;
    const { href, protocol } = new URL(String(address), window.document.baseURI);
    const isOnPhone = href.startsWith(excuse) || (isApp && href.startsWith(packageFolder));
    return isOnPhone || !/^(http|ws)s?:$/.test(protocol)
      ? address
      : protocol.replace(/(?<=http|ws)s:/, ':') + nowhere;
  };
  failCalls(window, reach);
  failElements(window, reach);
  tellNetwork(window);
  window.navigation.addEventListener('navigate', (event) => {
    const { url, sameDocument } = event.destination;
    if (sameDocument || reach(url) === url || !event.cancelable) return;
    event.preventDefault();
    const instead = `${excuse}?to=${encodeURIComponent(url)}`;
    const isNew = event.navigationType === 'push';
    window.setTimeout(() => (isNew ? window.location.assign(instead) : window.location.replace(instead)));
  });
}

/** The page learns of it as in any browser. */
function tellNetwork(window: PageWindow): void {
  let wasOnline = isOnline.value;
  const stop = isOnline.subscribe((online) => {
    if (online !== wasOnline) window.dispatchEvent(new window.Event(online ? 'online' : 'offline'));
    wasOnline = online;
  });
  window.addEventListener('pagehide', stop);
}

type Reach = <T>(address: T) => T | string;

/** What the page has asked for in vain. It finds its own addresses there when it tries again. */
const missed = new WeakMap<Element, unknown>();

function failCalls(window: PageWindow, reach: Reach): void {
  const { fetch } = window;
  window.fetch = (input, options) => {
    const address = input instanceof window.Request ? input.url : input;
    const reached = reach(address);
    return reached === address ? fetch(input, options) : fetch(reached, { signal: options?.signal });
  };
  wrap(window.XMLHttpRequest.prototype, 'open', (open, [method, address, ...rest]) =>
    open(method, reach(address), ...(rest.length ? rest : [true])),
  );
  wrap(window.navigator, 'sendBeacon', (send, [address, data]) => send(reach(address), data));
  window.WebSocket = class extends window.WebSocket {
    constructor(address: string | URL, protocols?: string | string[]) {
      super(reach(address), protocols);
      const stop = effect(() => void (isOnline.value || this.close()));
      this.addEventListener('close', stop);
    }
  };
  window.EventSource = class extends window.EventSource {
    constructor(address: string | URL, options?: EventSourceInit) {
      super(reach(address), options);
    }
  };
}

function failElements(window: PageWindow, reach: Reach): void {
  const loading = [
    [window.HTMLScriptElement, 'src'],
    [window.HTMLLinkElement, 'href'],
    [window.HTMLImageElement, 'src'],
    [window.HTMLMediaElement, 'src'],
    [window.HTMLIFrameElement, 'src'],
  ] as const;
  const reachFor = (element: Element, address: unknown) => {
    const reached = reach(address);
    if (reached === address) missed.delete(element);
    else missed.set(element, address);
    return reached;
  };
  for (const [{ prototype }, name] of loading) {
    const own = Object.getOwnPropertyDescriptor(prototype, name);
    Object.defineProperty(prototype, name, {
      ...own,
      set(address) {
        own?.set?.call(this, reachFor(this, address));
      },
    });
  }
  const loads = (element: unknown, name: unknown): element is Element =>
    loading.some(([type, attribute]) => element instanceof type && attribute === name);
  wrap(window.Element.prototype, 'setAttribute', (set, [name, value], element) =>
    set(name, loads(element, name) ? reachFor(element, value) : value),
  );
  wrap(window.Element.prototype, 'getAttribute', (get, [name], element) =>
    loads(element, name) && missed.has(element) ? missed.get(element) : get(name),
  );
}

/** Puts a function before a method that every object of the kind has. */
function wrap<T extends object, K extends keyof T>(
  object: T,
  name: K,
  call: (original: (...values: unknown[]) => unknown, values: unknown[], self: unknown) => unknown,
): void {
  const original = object[name] as (...values: unknown[]) => unknown;
  Object.defineProperty(object, name, {
    configurable: true,
    writable: true,
    value(...values: unknown[]) {
      return call((...changed) => Reflect.apply(original, this, changed), values, this);
    },
  });
}
