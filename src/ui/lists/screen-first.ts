/** In a low window they scroll, too, with the list as high as they are (`chrome.css`). The innermost comes first. */
const stillParts = '.still-part, .still-screen';

export function screensAround(list: Element): Element[] {
  const screens = [];
  for (let next = list.closest(stillParts); next; next = next.parentElement?.closest(stillParts) ?? null)
    screens.push(next);
  return screens;
}

/** Whether nothing is left to scroll back to, neither in a list nor on the screen around it. */
export const isAtHead = (list: Element) =>
  [list, ...screensAround(list)].every(({ scrollTop }) => scrollTop <= 0);

/**
 * Lets a list wait until the screen around it has brought it wholly into sight: else its rows would run through the gap
 * that is left below what stands above them. Returns what ends it.
 */
export function screenFirst(list: HTMLElement): (() => void) | undefined {
  const [screen] = screensAround(list).reverse();
  if (!screen) return;
  const follow = (reports: IntersectionObserverEntry[]) => {
    const report = reports[reports.length - 1];
    if (!report) return;
    // Beside it another tab may be in sight.
    const { isIntersecting, intersectionRect, boundingClientRect } = report;
    const isCut = isIntersecting && intersectionRect.height < whole * boundingClientRect.height;
    list.style.overflowY = isCut && list.scrollTop <= 0 ? 'hidden' : '';
  };
  // What has gone out of sight above doesn't count.
  const watch = new IntersectionObserver(follow, {
    root: screen,
    rootMargin: '100% 0px 0px',
    threshold: [0, whole],
  });
  watch.observe(list);
  return () => watch.disconnect();
}

/** Heights between two pixels are never quite reached. */
const whole = 0.99;
