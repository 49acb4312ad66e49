import { passing } from 'shell';

/** How far each tab is scrolled, kept for the way back to the page. */
const tops = (passing.text('scrollTop') ?? '').split(',').map((top) => Number(top) || 0);

export function keepTop(place: number, top: number): void {
  tops[place] = Math.round(top);
  passing.set('scrollTop', Array.from(tops, (one) => one ?? 0).join(','));
}

/**
 * Puts a tab back to where it was left. Its content comes by and by, so this goes on until there is enough of it,
 * the shopper scrolls himself, or it has taken too long.
 */
export function restoreTop(place: number, box: HTMLElement): void {
  const top = tops[place];
  const content = box.lastElementChild;
  if (!top || !content) return;
  const growth = new ResizeObserver(() => {
    box.scrollTop = top;
    if (box.scrollTop >= top - 1) stop();
  });
  const stop = () => {
    growth.disconnect();
    clearTimeout(timer);
  };
  const timer = setTimeout(stop, 8000);
  for (const event of ['touchstart', 'wheel', 'keydown']) {
    box.addEventListener(event, stop, { once: true, passive: true });
  }
  growth.observe(content);
}
