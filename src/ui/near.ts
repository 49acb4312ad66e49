/**
 * Calls `near` when the shopper comes within `room` px of an element, or is there already. The answer stops it.
 */
export function whenNear(element: Element, room: number, near: () => void): () => void {
  const watch = new IntersectionObserver(
    // A busy page gets several reports at once: "not yet" from before its last scroll, and then "now".
    (reports) => {
      if (reports.some((report) => report.isIntersecting)) near();
    },
    { root: element.closest('.pull-down'), rootMargin: `${room}px` },
  );
  watch.observe(element);
  return () => watch.disconnect();
}
