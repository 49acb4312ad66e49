/** A finger on a row, in pixels. */
export interface Gesture {
  /** How far it is from where it came down. */
  x: number;
  y: number;
  /** How far the row slides open. */
  width: number;
  wasOpen: boolean;
}

/** Where the row stands under the finger, 0 being shut. Nowhere new while the finger scrolls the page. */
export function rowUnderFinger({ x, y, width, wasOpen }: Gesture): number | undefined {
  if (Math.abs(y) >= Math.abs(x)) return;
  if (wasOpen) return x > 0 ? Math.min(x - width, 0) : 0;
  return Math.max(Math.min(x, 0), -width);
}

/** Where the row comes to rest: a swipe to the left opens it, and any touch shuts one that was open. */
export function rowAtRest({ x, y, width, wasOpen }: Gesture): number {
  const isSwipe = x <= -20 && Math.abs(y) < Math.abs(x);
  return isSwipe && !wasOpen ? -width : 0;
}

/**
 * Lets the rows of a list be swiped to the left, which uncovers what can be done with them:
 *
 *     <ul ref={swipeRows}>
 *       <li class="swipe" key={id}>
 *         <div class="swipe-row">…</div>
 *         <button type="button" class="slideleft" onClick={remove}>删除</button>
 *       </li>
 *     </ul>
 *
 * A tap on a part of the row with the class "swipe-opener" does the same. The page imports `swipe-rows.css`.
 */
export function swipeRows(list: HTMLElement | null): void {
  if (!list) return;
  let open: HTMLElement | null = null;
  let held: (Gesture & { row: HTMLElement; fromX: number; fromY: number; isOpener: boolean }) | null = null;
  let isTap = true;

  const slide = (row: HTMLElement, place: number, transition = '') => {
    row.style.transition = transition;
    row.style.transform = place ? `translateX(${place}px)` : '';
    open = place ? row : null;
  };

  const hold = ({ target, clientX, clientY }: Finger) => {
    isTap = true;
    const row = (target as Element).closest<HTMLElement>('.swipe-row');
    const actions = row?.parentElement?.querySelector<HTMLElement>('.slideleft');
    if (!row || !actions) return;
    // The page may have removed the open row since.
    if (!open?.isConnected) open = null;
    isTap = !open;
    const wasOpen = row === open;
    if (open && !wasOpen) slide(open, 0);
    const isOpener = isTap && Boolean((target as Element).closest('.swipe-opener'));
    held = { row, wasOpen, isOpener, width: actions.offsetWidth, fromX: clientX, fromY: clientY, x: 0, y: 0 };
  };

  const move = ({ clientX, clientY }: Finger) => {
    if (!held) return;
    held.x = clientX - held.fromX;
    held.y = clientY - held.fromY;
    const place = rowUnderFinger(held);
    if (place !== undefined) slide(held.row, place, place ? 'none' : '');
  };

  const letGo = () => {
    if (!held) return;
    isTap &&= Math.abs(held.x) < 10;
    slide(held.row, isTap && held.isOpener ? -held.width : rowAtRest(held));
    held = null;
  };

  // The browser has taken the finger over, to scroll the page.
  const lose = () => {
    if (held) slide(held.row, 0);
    held = null;
  };

  const listen = (type: FingerEvent, act: (finger: Finger) => void) => {
    const pass = (event: PointerEvent | TouchEvent) => {
      const finger = 'changedTouches' in event ? event.changedTouches[0] : event;
      if (finger) act(finger);
    };
    list.addEventListener(type, pass, { passive: true });
  };
  // Pointers are fingers and mice. Older iPhones know fingers only.
  const hasPointers = 'PointerEvent' in window;
  listen(hasPointers ? 'pointerdown' : 'touchstart', hold);
  listen(hasPointers ? 'pointermove' : 'touchmove', move);
  listen(hasPointers ? 'pointerup' : 'touchend', letGo);
  listen(hasPointers ? 'pointercancel' : 'touchcancel', lose);
  listen('pointerleave', letGo);

  // A mouse would drag links and pictures away, and click on what lies under it after a swipe. Nor is it a tap on a
  // row when a finger only shuts the open one.
  list.addEventListener('dragstart', (event) => event.preventDefault());
  list.addEventListener(
    'click',
    (event) => {
      if (isTap) return;
      event.preventDefault();
      event.stopPropagation();
      isTap = true;
    },
    true,
  );
}

type Finger = Pick<Touch, 'clientX' | 'clientY'> & { target: EventTarget | null };
type FingerEvent =
  `pointer${'down' | 'move' | 'up' | 'cancel' | 'leave'}` | `touch${'start' | 'move' | 'end' | 'cancel'}`;
