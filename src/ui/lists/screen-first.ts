/**
 * In a low window the screen around a list scrolls, too (`chrome.css`). The list waits until that has brought it wholly
 * into sight: else its rows would run through the gap that is left below what stands above them. Returns what ends it.
 */
export function screenFirst(list: HTMLElement): () => void {
  const follow = (reports: IntersectionObserverEntry[]) => {
    const report = reports[reports.length - 1];
    if (!report) return;
    // Beside it another tab may be in sight.
    const { isIntersecting, intersectionRect, boundingClientRect } = report;
    const isCut = isIntersecting && intersectionRect.height < whole * boundingClientRect.height;
    list.style.overflowY = isCut && list.scrollTop <= 0 ? 'hidden' : '';
  };
  const watch = new IntersectionObserver(follow, {
    root: list.closest('.still-screen'),
    // What has gone out of sight above doesn't count.
    rootMargin: '100% 0px 0px',
    threshold: [0, whole],
  });
  watch.observe(list);
  return () => watch.disconnect();
}

/** Heights between two pixels are never quite reached. */
const whole = 0.99;

/** Whether nothing is left to scroll back to, neither in a list nor on the screen around it. */
export function isAtHead(box: Element | null): boolean {
  if (!box) return true;
  return (
    box.scrollTop <= 0 && (box.matches('.still-screen, .page-cover, .sheet') || isAtHead(box.parentElement))
  );
}
