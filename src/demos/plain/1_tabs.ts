/*
 * Shows tabs whose lists grow as their end comes into sight. Opening a tab empties its list and
 * fills in a first batch; after that an observer on the loading sign below the list asks for more,
 * and each batch sets the observer on the sign again. All items are made on the spot, with a timer
 * in place of a request.
 */
import { samplePicture } from '../settings';

/** How many items a page has. */
const max = 10;

/**
 * Tabs and bodies belong together by their order in the page, so both must stand in the same
 * order.
 */
const tabs = [...document.querySelectorAll<HTMLElement>('[role=tab]')];
const bodies = [...document.querySelectorAll<HTMLElement>('.body')];
/** More is on its way there. */
const isLoading = new Set<HTMLElement>();

const signOf = (body: HTMLElement) => body.querySelector('.loading') as HTMLElement;
const listOf = (body: HTMLElement) => body.querySelector('ul') as HTMLElement;

localStorage.removeItem('loadDate');

/**
 * The sign has to be a direct child of its body, since its parent is taken for the body to fill.
 */
const ends = new IntersectionObserver((seen) => {
  for (const { isIntersecting, target } of seen)
    if (isIntersecting && target.parentElement) loadMore(target.parentElement);
});

tabs.forEach((tab, place) => {
  tab.addEventListener('click', () => open(place));
});
// This runs while the script loads, so the constants that opening a tab uses must stand above it.
open(0);

/** A tab begins anew whenever it is opened. */
function open(chosen: number): void {
  tabs.forEach((tab, place) => {
    tab.setAttribute('aria-selected', String(place === chosen));
  });
  bodies.forEach((body, place) => {
    body.hidden = place !== chosen;
    signOf(body).textContent = '正在加载';
  });
  const body = bodies[chosen];
  if (!body) return;
  listOf(body).textContent = '';
  ajaxdata(body);
}

function loadMore(body: HTMLElement): void {
  // The sign can be reported again during the second of waiting; without this check each report
  // would add a batch of its own.
  if (isLoading.has(body)) return;
  isLoading.add(body);
  setTimeout(() => {
    ajaxdata(body);
    isLoading.delete(body);
  }, 1000);
}

function ajaxdata(body: HTMLElement): void {
  for (let place = 0; place < max; place += 1) {
    const item = document.createElement('li');
    const picture = new Image();
    picture.alt = '';
    picture.src = samplePicture;
    // Numbers begin at 0 in each batch, so the same text comes back after ten items.
    item.append(picture, `${body.id}__${place}`);
    listOf(body).append(item);
  }
  // Asked anew it says at once whether the end is still in sight.
  ends.unobserve(signOf(body));
  ends.observe(signOf(body));
}
