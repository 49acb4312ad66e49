import { isAndroid, isApp, isAppAround, isWxBrowser } from '../environment';
import { depart, isLeaving, whenShown } from './shown';

/** A browser that can tells of presses on the phone's back button. */
export interface CloseWatcher {
  onclose: (() => void) | null;
  destroy(): void;
}
declare global {
  interface Window {
    CloseWatcher?: new () => CloseWatcher;
  }
}

/**
 * None in the app and in WeChat's browser, which may know the word, but keep the button to themselves; the app tells its
 * own pages of it. So may iPhones, which have none.
 */
export const CloseWatcher = isAndroid() && !isAppAround() && !isWxBrowser() ? window.CloseWatcher : undefined;

/**
 * Safari and WeChat's browser don't tell of presses on the back button. There, each layer over the page adds an entry
 * to the history, so that back comes to the page once more, and closes the layer. They all hold what the page keeps with
 * its place in the history, and how many of them lie below.
 */
const areNeeded = !isApp() && !CloseWatcher;
const below = (): number => history.state?.entriesBelow ?? 0;

let place = below();
let kept = history.state;
/** How many layers there are, and what closes those above the given number. It returns whether there were any. */
let layers = 0;
let closeAbove: (number: number) => boolean = () => false;

/** Keeps values with the page's place in the history: whoever comes back to it finds them again. */
export function keepHere(values: Record<string, unknown>): void {
  kept = { ...history.state, ...values };
  history.replaceState(kept, '');
}

/** Whether nothing lies behind this page. */
export const isFirst = () => history.length === 1 || Boolean(history.state?.isFirst);

export function followLayers(number: number, close: typeof closeAbove): void {
  if (!areNeeded) return;
  layers = number;
  closeAbove = close;
  arrange();
}

/** How long the screen rests before the entries of closed layers go: what has closed one may open the next. In ms. */
const rest = 200;
let timer: ReturnType<typeof setTimeout> | undefined;

function arrange(): void {
  clearTimeout(timer);
  if (arrival || isLeaving.value) return;
  while (place < layers) add();
  if (place > layers) timer = setTimeout(() => isLeaving.value || returnTo(layers, arrange), rest);
}

function add(): void {
  if (history.length === 1) keepHere({ isFirst: true });
  // Whoever comes back to this entry has scrolled since, and stays where he is.
  history.scrollRestoration = 'manual';
  place += 1;
  kept = { ...history.state, entriesBelow: place };
  history.pushState(kept, '');
  history.scrollRestoration = 'auto';
  if (navigator.userActivation?.isActive === false)
    document.addEventListener('click', addAnew, { once: true, capture: true });
}

/** What was added without a tap, browsers pass over on the way back, and over the page with it. */
const addAnew = () => returnTo(0, arrange);

/** The page's own way to one of its entries, as long as it takes. */
let arrival: Promise<void> | undefined;
let arrive: (() => void) | undefined;

function returnTo(number: number, act: () => void): void {
  if (arrival) return void arrival.then(() => returnTo(number, act));
  if (place <= number) return act();
  arrival = new Promise<void>((resolve) => {
    arrive = resolve;
    setTimeout(resolve, 3000);
  }).then(() => {
    arrival = undefined;
    arrive = undefined;
  });
  arrival.then(act);
  history.go(number - place);
}

/** Acts on the page's first entry, so that what it opens finds none of the others behind it, or in its place. */
export const fromFirstEntry = (act: () => void): void => returnTo(0, act);

/** Draws the page anew, for which the layers over it go or, like the steps of a form, come again. */
export function reload(): void {
  depart();
  returnTo(layers, () => location.reload());
}

/** Goes back over so many pages. */
export const goBack = (pages = 1): void => fromFirstEntry(() => history.go(-pages));

function follow(): void {
  const last = place;
  place = below();
  if (place === last) return;
  history.replaceState({ ...kept, entriesBelow: place }, '');
  // Not before the browser has looked at it.
  setTimeout(() => {
    history.scrollRestoration = 'auto';
  });
  // Some browsers are still on their way then, and would have the next page behind this one.
  if (arrive) setTimeout(arrive);
  // The layer of an entry that lies ahead is gone.
  else if (place > last) history.forward();
  // One that stays, as while an order is being placed, needs an entry again.
  else if (closeAbove(place)) timer = setTimeout(arrange, 50);
  else history.back();
}

if (areNeeded) {
  window.addEventListener('popstate', follow);
  // A step back now would keep the next page, or this one anew, from coming.
  window.addEventListener('beforeunload', () => clearTimeout(timer));
  whenShown(() => {
    place = below();
    arrange();
  });
}
