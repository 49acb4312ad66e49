/**
 * What a page in a frame leaves to the page around it, which has the way to the phone and to other pages; and that it
 * has news, for somebody who has put it out of sight.
 */
interface Wishes {
  back(): void;
  /** It has nothing more to show, and goes. */
  end(): void;
  toLogin(): void;
  hasNews(): void;
}

/** Tells the page around this one, which is of the same site. */
export const askOuterPage = (wish: keyof Wishes) => window.parent.postMessage(wish, location.origin);

/** Does what the page in a frame asks for. */
export function serveInnerPage(frame: () => HTMLIFrameElement | null, wishes: Wishes): void {
  const isWish = (data: unknown): data is keyof Wishes => Object.keys(wishes).includes(String(data));
  window.addEventListener('message', ({ source, origin, data }: MessageEvent<unknown>) => {
    const isInner = source && source === frame()?.contentWindow && origin === location.origin;
    if (isInner && isWish(data)) wishes[data]();
  });
}
