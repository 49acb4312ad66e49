import { keep, left } from '../remembered';
import { screensAround } from './screen-first';

/** Where a scrolling box stands. In a paged list the row counts, since the heights of rows out of sight are guesses. */
interface Place {
  top: number;
  /** The row at the upper edge, and how far it begins above; none while the list lies below the edge. */
  row?: number;
  above?: number;
}

/** The boxes that are on their way to a place, which takes as long as their content comes by and by. */
const returning = new Map<HTMLElement, { place: Place; stop: () => void }>();

/**
 * Brings a scrolling box to where somebody left it, and remembers from then on where it stands. `PullDown` does so for
 * its box, and `PagedList` for a page that scrolls as a whole; one without such a list does it as soon as it is shown.
 * Returns what forgets the place when the box goes.
 */
export function keepPlace(box: HTMLElement): () => void {
  const name = nameOf(box);
  const place = left<Place>(name);
  if (place?.top) bringTo(box, place);

  let timer: ReturnType<typeof setTimeout>;
  const note = () => returning.has(box) || keep(name, placeOf(box));
  // Browsers allow few notes a second, so it waits until the box rests. Not all of them take one as the page is left.
  const follow = () => {
    clearTimeout(timer);
    timer = setTimeout(note, 150);
  };
  const whatScrolls = isPage(box) ? document : box;
  whatScrolls.addEventListener('scroll', follow, { passive: true });
  window.addEventListener('pagehide', note);
  return () => {
    whatScrolls.removeEventListener('scroll', follow);
    window.removeEventListener('pagehide', note);
    clearTimeout(timer);
    returning.get(box)?.stop();
    keep(name, undefined);
  };
}

/** Begins at the top again, as with the answer to another question. */
export function leavePlace(box: HTMLElement): void {
  returning.get(box)?.stop();
  box.scrollTop = 0;
}

/** The row of its list at which a box stands, or will stand when there are enough of them. */
export const rowAt = (box: HTMLElement) => (returning.get(box)?.place ?? placeOf(box)).row ?? 0;

/** Whether a box is on its way to where somebody left it, which takes all that lies above. */
export const isReturning = (box: HTMLElement) => returning.has(box);

/** Goes on until the box is there and its content rests, or the shopper moves it himself. */
function bringTo(box: HTMLElement, place: Place): void {
  returning.get(box)?.stop();
  let timer: ReturnType<typeof setTimeout>;
  const put = () => {
    const row = place.row === undefined ? undefined : rowsIn(box)[place.row];
    const top = row ? topOf(row, box) + (place.above ?? 0) : place.top;
    box.scrollTop = top;
    // In a low window a list has moved only once the screen around it was down.
    if (top) for (const screen of screensAround(box)) screen.scrollTop = screen.scrollHeight;
    clearTimeout(timer);
    const isThere = Math.abs(box.scrollTop - top) < 2 && (row || place.row === undefined);
    if (isThere) timer = setTimeout(stop, 500);
  };
  const growth = new ResizeObserver(put);
  const stop = () => {
    growth.disconnect();
    clearTimeout(timer);
    if (returning.get(box)?.stop === stop) returning.delete(box);
  };
  returning.set(box, { place, stop });
  for (const event of ['touchmove', 'wheel', 'keydown'])
    box.addEventListener(event, stop, { once: true, passive: true });
  if (box.lastElementChild) growth.observe(box.lastElementChild);
}

function placeOf(box: HTMLElement): Place {
  const top = Math.round(box.scrollTop);
  const begun = rowsIn(box).filter((row) => topOf(row, box) <= top);
  const last = begun[begun.length - 1];
  return last ? { top, row: begun.length - 1, above: top - topOf(last, box) } : { top };
}

const rowsIn = (box: HTMLElement) => [...(box.querySelector('.paged-list')?.children ?? [])];

const isPage = (box: HTMLElement) => box === document.documentElement;

/** How far a part lies below the beginning of what a box scrolls. */
function topOf(part: Element, box: HTMLElement): number {
  const edge = isPage(box) ? 0 : box.getBoundingClientRect().top;
  return part.getBoundingClientRect().top - edge + box.scrollTop;
}

/** A box is known by the tabs that it lies in, so that each tab has a place of its own. */
function nameOf(box: Element): string {
  const tab = box.closest('.tab-pager > section');
  const pager = tab?.parentElement;
  return pager ? `${nameOf(pager)}-${[...pager.children].indexOf(tab)}` : 'place';
}
