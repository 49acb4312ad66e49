/** What a page in a frame leaves to the page around it: it has no way to the phone, nor pages behind it. */
type Wish = 'back' | 'toLogin';

/** Asks the page around this one, which is of the same site. */
export const askOuterPage = (wish: Wish) => window.parent.postMessage(wish, location.origin);

/** Does what the page in a frame asks for. */
export function serveInnerPage(
  frame: () => HTMLIFrameElement | null | undefined,
  wishes: Record<Wish, () => void>,
): void {
  window.addEventListener('message', ({ source, origin, data }: MessageEvent<unknown>) => {
    const isInner = source && source === frame()?.contentWindow && origin === location.origin;
    if (isInner && (data === 'back' || data === 'toLogin')) wishes[data]();
  });
}
