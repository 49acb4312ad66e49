import { isApp } from '../environment';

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

/** A browser that can tells of presses on the phone's back button. */
interface Watcher {
  onclose: (() => void) | null;
  destroy(): void;
}
declare global {
  interface Window {
    CloseWatcher?: new () => Watcher;
  }
}

const lowest = 50;
const layers: Layer[] = [];

/** Notes that something covers the page. The phone's back button closes it before it leaves the page. */
export function cover(close: () => void): Cover {
  const watcher = isApp() || !window.CloseWatcher ? null : new window.CloseWatcher();
  if (watcher) watcher.onclose = close;
  const layer = {
    level: Math.max(lowest, ...layers.map(({ level }) => level + 1)),
    close,
    release() {
      watcher?.destroy();
      const place = layers.indexOf(layer);
      if (place >= 0) layers.splice(place, 1);
    },
  };
  layers.push(layer);
  return layer;
}

/** Closes what was shown last. Returns whether there was anything. */
export function closeFront(): boolean {
  const layer = layers[layers.length - 1];
  layer?.close();
  return Boolean(layer);
}

// Where the browser tells of it by itself, a second handler would close two layers at once.
if (isApp() || !window.CloseWatcher) {
  document.addEventListener('keydown', ({ key }) => key === 'Escape' && closeFront());
}
