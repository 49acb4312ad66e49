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
  /** When it came, in ms since the page began. */
  since: number;
}

const lowest = 50;
const layers: Layer[] = [];

/** Notes that something covers the page. The phone's back button closes it before it leaves the page. */
export function cover(close: () => void): Cover {
  const layer = {
    level: Math.max(lowest, ...layers.map(({ level }) => level + 1)),
    close,
    since: performance.now(),
    release() {
      const place = layers.indexOf(layer);
      if (place >= 0) layers.splice(place, 1);
      followBack();
    },
  };
  layers.push(layer);
  followBack();
  return layer;
}

/** How far apart the two taps of a double tap are, in ms. */
const doubleTap = 400;

/**
 * Whether `tap` belongs to the double tap that has opened what is in front, and would close it again. It counts when the
 * finger came down: a slow phone tells of it late.
 */
export function isSecondTap(tap: Event): boolean {
  const front = layers[layers.length - 1];
  return front !== undefined && tap.timeStamp < front.since + doubleTap;
}

/** Closes what was shown last. Returns whether there was anything. */
export const closeFront = () => closeAbove(layers.length - 1);

/** Closes all but the lowest of them; what was shown last in any case. */
function closeAbove(number: number): boolean {
  const inFront = layers.slice(Math.min(number, layers.length - 1)).reverse();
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
