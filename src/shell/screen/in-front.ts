import { CloseWatcher, followLayers } from '../navigation/entries';

/** Something that lies over the page: a sheet, a pop-up, a viewer, a conversation. */
export interface Cover {
  /** Its place in the stack: whatever was shown last lies on top. */
  level: number;
  /** Called once it has been closed, in whichever way. */
  release(): void;
}

interface Layer extends Cover {
  close: () => void;
}

const lowest = 50;
const layers: Layer[] = [];

/** Notes that something covers the page. The phone's back button closes it before it leaves the page. */
export function cover(close: () => void): Cover {
  const layer = {
    level: Math.max(lowest, ...layers.map(({ level }) => level + 1)),
    close,
    release() {
      const place = layers.indexOf(layer);
      if (place >= 0) {
        layers.splice(place, 1);
        noteChange();
      }
      followBack();
    },
  };
  layers.push(layer);
  noteChange();
  followBack();
  return layer;
}

let lastTap: MouseEvent | undefined;
/** When something has last come up or gone, in ms since the page began, and the tap before, which has done it. */
let change: { since: number; by: MouseEvent } | undefined;

function noteChange(): void {
  change = lastTap && { since: performance.now(), by: lastTap };
}

/** How far apart the two taps of a double tap are, in ms, and in pixels. */
const doubleTap = 400;
const reach = 40;

/** Whether a tap comes too soon after something else has come up to be meant for it. A slow phone tells of it late. */
export const isTooSoon = (tap: Event, since: number) => tap.timeStamp < since + doubleTap;

/**
 * Whether `tap` is the second half of the double tap that has opened or closed something, and would hit what is in front
 * now. One at another place is meant, and may be a digit.
 */
function isSecondHalf(tap: MouseEvent): boolean {
  // The page itself may have come up by the first, faster than anybody can read it.
  if (isTooSoon(tap, 0)) return true;
  if (!change || !isTooSoon(tap, change.since)) return false;
  const { by } = change;
  // Keys and screen readers press a button, but at no place.
  if (!tap.detail) return tap.target === by.target;
  return Math.hypot(tap.clientX - by.clientX, tap.clientY - by.clientY) < reach;
}

// Before anything on the page hears of it.
window.addEventListener(
  'click',
  (tap) => {
    // What the page itself sets off, as a download, is no tap.
    if (!tap.isTrusted) return;
    if (!isSecondHalf(tap)) {
      lastTap = tap;
      return;
    }
    tap.preventDefault();
    tap.stopImmediatePropagation();
  },
  true,
);

/** Closes what was shown last. Returns whether there was anything. */
export const closeFront = () => closeAbove(layers.length - 1);

/** Closes all but the lowest of them; what was shown last in any case. */
function closeAbove(number: number): boolean {
  const inFront = layers.slice(Math.min(number, layers.length - 1)).reverse();
  // The phone's button closes them, and no tap. Whoever taps next means it.
  lastTap = undefined;
  for (const { close } of inFront) close();
  return inFront.length > 0;
}

let watcher: CloseWatcher | undefined;

/** Hears of the next press on the back button as long as there is a layer. */
function followBack(): void {
  if (!CloseWatcher) return followLayers(layers.length, closeAbove);
  if (!layers.length) {
    watcher?.destroy();
    watcher = undefined;
  } else if (!watcher) {
    // One for all layers: of several that were made without a tap in between, browsers close all at a single press.
    watcher = new CloseWatcher();
    watcher.onclose = () => {
      watcher = undefined;
      closeFront();
      followBack();
    };
  }
}

// Where the browser tells of it by itself, a second handler would close two layers at once.
if (!CloseWatcher) {
  document.addEventListener('keydown', ({ key }) => key === 'Escape' && closeFront());
}
