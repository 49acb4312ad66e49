import { signal } from '@preact/signals';
import { useLayoutEffect } from 'preact/hooks';
import type { Runtime } from '../../platform/runtime';
import { ownRow } from '../addresses/page-address';
import { whenShown } from '../navigation/shown';
import { stored } from '../storage';

/** The colour of the phone's status bar while this page is in front. Some pages learn it only from the mall. */
export const statusBar = signal(ownRow.statusBar);

/** Stands on a page that has nothing to show, and so no coloured head. */
export function WhiteStatusBar(): null {
  useLayoutEffect(() => {
    const own = statusBar.value;
    statusBar.value = '#ffffff';
    return () => {
      statusBar.value = own;
    };
  }, []);
  return null;
}

/** Keeps it like the head of this page, whose styles and theme have to be there. */
export function followStatusBar(runtime: Runtime): void {
  if (!stored.take('setStyle')) colour(runtime);
  statusBar.subscribe((own) => own && colour(runtime));
  whenShown(() => statusBar.value && colour(runtime));
}

/** Pages of the tab bar are loaded in the background, where they leave the status bar to the one in front. */
async function colour(runtime: Runtime): Promise<void> {
  const views = await runtime.views.all();
  if (views[views.length - 1]?.key === runtime.views.own.key) colourStatusBar(runtime, statusBar.value);
}

/** Colours it like the head of a page: by a colour, or by the name of one of the theme's. Without any it is white. */
export function colourStatusBar(runtime: Runtime, colour = ''): void {
  const own = colour.startsWith('--') ? getComputedStyle(document.body).getPropertyValue(colour) : colour;
  runtime.setStatusBar(own.trim() || '#FFFFFF', own && isDark(own) ? 'light' : 'dark');
}

/** Whether light text stands out from it. A canvas knows every way to write a colour, and gives back "#rrggbb". */
function isDark(colour: string): boolean {
  const pen = document.createElement('canvas').getContext('2d');
  if (!pen) return true;
  pen.fillStyle = colour;
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map((place) =>
    Number.parseInt(String(pen.fillStyle).slice(place, place + 2), 16),
  );
  return 0.3 * red + 0.59 * green + 0.11 * blue < 150;
}
