/**
 * Keeps the page behind a sheet, a pop-up or a viewer where it is: what can't go on itself would hand the finger, or the
 * mouse wheel, on to it.
 */
export function holdPage(front: HTMLElement | null): void {
  let start = { x: 0, y: 0 };
  const begin = ({ touches: [touch] }: TouchEvent) => {
    if (touch) start = { x: touch.clientX, y: touch.clientY };
  };
  const follow = (event: TouchEvent) => {
    const [touch, second] = event.touches;
    // Whoever has enlarged what he sees moves about in it.
    if (!touch || second || (window.visualViewport?.scale ?? 1) > 1.01) return;
    hold(event, start.x - touch.clientX, start.y - touch.clientY);
  };
  const turn = (event: WheelEvent) => event.ctrlKey || hold(event, event.deltaX, event.deltaY);
  const hold = (event: TouchEvent | WheelEvent, x: number, y: number) => {
    if ((x || y) && event.cancelable && !canScroll(event.target as Element, x, y, front))
      event.preventDefault();
  };
  front?.addEventListener('touchstart', begin, { passive: true });
  front?.addEventListener('touchmove', follow, { passive: false });
  front?.addEventListener('wheel', turn, { passive: false });
}

/** Whether something from `part` up to `front` has more to show to the right or below, or to the left or above. */
function canScroll(part: Element | null, x: number, y: number, front: Element | null): boolean {
  if (!part || part === front) return false;
  const { overflowX, overflowY } = getComputedStyle(part);
  const hasMore = (overflow: string, by: number, before: number, after: number) =>
    /auto|scroll/.test(overflow) && (by > 0 ? after > 1 : before > 0);
  const { scrollLeft, scrollTop, scrollWidth, scrollHeight, clientWidth, clientHeight } = part;
  const canGo =
    Math.abs(x) > Math.abs(y)
      ? // In a field the text or the cursor moves, whatever its style says, and in a film the slider.
        part.matches('input, textarea, video') ||
        hasMore(overflowX, x, scrollLeft, scrollWidth - clientWidth - scrollLeft)
      : hasMore(overflowY, y, scrollTop, scrollHeight - clientHeight - scrollTop);
  return canGo || canScroll(part.parentElement, x, y, front);
}
