/*
 * Turns a mouse into a finger for one page. Capturing listeners on its document keep a single
 * press, send touch events to the element where it began, and scroll what lies under it. The first
 * move beyond the slack settles the axis and the scroller for the rest of the press, and lifting
 * the button hands the last speed to the glide. The drag flag outlives the press, since the click
 * that follows a drag has to be swallowed too.
 */
import type { PageWindow } from './device';

/** How far a press may stray and still be a tap, in pixels. */
const slack = 8;

type Axis = 'x' | 'y';

interface Press {
  target: Element;
  x: number;
  y: number;
  /** Which way the finger scrolls, once it is clear, and what it moves. */
  axis?: Axis;
  /**
   * Null when the page moves its content itself, which makes every later scroll of this press do
   * nothing.
   */
  scroller?: Element | null;
  /** Pixels per ms at the end. */
  speed: number;
  time: number;
}

/** Makes a mouse on this page a finger: it touches, drags what scrolls, and lets it glide on. */
export function letMouseTouch(window: PageWindow): void {
  const { document } = window;
  let press: Press | null = null;
  let wasDrag = false;

  // Gives false when a listener of the page has called preventDefault. At the end no finger is
  // left in touches, but changedTouches still names the one that was lifted.
  const touch = (type: 'touchstart' | 'touchmove' | 'touchend', { target }: Press, event: PointerEvent) => {
    const { clientX, clientY } = event;
    const finger = new window.Touch({ identifier: 0, target, clientX, clientY });
    const touches = type === 'touchend' ? [] : [finger];
    const init = { touches, targetTouches: touches, changedTouches: [finger] };
    return target.dispatchEvent(
      new window.TouchEvent(type, { ...init, bubbles: true, cancelable: true, composed: true }),
    );
  };

  const down = (event: PointerEvent) => {
    const target = event.target as Element;
    wasDrag = false;
    // Form fields keep the plain mouse, so that text can be selected and lists opened. Real
    // touches need no imitation.
    if (event.pointerType !== 'mouse' || event.button || target.closest('input, textarea, select')) return;
    press = { target, x: event.clientX, y: event.clientY, speed: 0, time: event.timeStamp };
    touch('touchstart', press, event);
  };

  const move = (event: PointerEvent) => {
    if (!press) return;
    const x = event.clientX - press.x;
    const y = event.clientY - press.y;
    // 5 px right and 5 px down make 7.1, still a tap; 6 and 6 make 8.5, a drag. Once the axis is
    // set, the smallest move counts.
    if (!press.axis && Math.hypot(x, y) < slack) return;
    wasDrag = true;
    const isOwn = !touch('touchmove', press, event);
    if (!press.axis) {
      press.axis = Math.abs(x) > Math.abs(y) ? 'x' : 'y';
      press.scroller = isOwn ? null : scrollerOf(press.target, press.axis, press.axis === 'x' ? x : y);
      // It would pull the content away from under the finger.
      if (press.scroller) (press.scroller as HTMLElement).style.scrollSnapType = 'none';
    }
    const by = press.axis === 'x' ? x : y;
    // Measured from the previous event alone: 12 px in 16 ms give 0.75. The minimum of 1 ms avoids
    // a division by zero.
    press.speed = by / Math.max(event.timeStamp - press.time, 1);
    Object.assign(press, { x: event.clientX, y: event.clientY, time: event.timeStamp });
    scroll(press.scroller, press.axis, -by);
  };

  const up = (event: PointerEvent) => {
    if (!press) return;
    touch('touchend', press, event);
    const { scroller, axis, speed, time } = press;
    press = null;
    // A finger that rested over 60 ms lifts without speed, yet the glide still runs, since it
    // restores the snapping.
    if (scroller && axis) glide(scroller as HTMLElement, axis, event.timeStamp - time > 60 ? 0 : speed);
  };

  const glide = (scroller: HTMLElement, axis: Axis, speed: number) => {
    scroller.style.scrollSnapType = '';
    if (window.getComputedStyle(scroller).scrollSnapType !== 'none') {
      // A flick turns to the next page; anything less goes back to the nearest.
      const page = axis === 'x' ? scroller.clientWidth : scroller.clientHeight;
      const place = (axis === 'x' ? scroller.scrollLeft : scroller.scrollTop) / page;
      // At 500 px in pages of 375 the place is 1.33: a slow release goes to page 1, a flick to the
      // left to page 2.
      const rest =
        Math.abs(speed) < 0.3 ? Math.round(place) : speed < 0 ? Math.ceil(place) : Math.floor(place);
      scroller.scrollTo({ [axis === 'x' ? 'left' : 'top']: rest * page, behavior: 'smooth' });
      return;
    }
    // The way for one frame of about 16 ms, shrinking by 5 % each time: a speed of 1 glides about
    // 310 px. A new press stops it.
    let left = speed * 16;
    const step = () => {
      if (press || Math.abs(left) < 0.5) return;
      scroll(scroller, axis, -left);
      left *= 0.95;
      window.requestAnimationFrame(step);
    };
    step();
  };

  const scrollerOf = (start: Element, axis: Axis, by: number): Element | null => {
    for (let element: Element | null = start; element; element = element.parentElement) {
      const style = window.getComputedStyle(element);
      const [overflow, size, room, at] =
        axis === 'x'
          ? [style.overflowX, element.clientWidth, element.scrollWidth, element.scrollLeft]
          : [style.overflowY, element.clientHeight, element.scrollHeight, element.scrollTop];
      if (!/auto|scroll/.test(overflow) || room <= size) continue;
      // A finger moving right or down needs content before the current place, otherwise content
      // after it. The spare pixel allows for fractional positions.
      const canMove = by > 0 ? at > 0 : at < room - size - 1;
      const chain = axis === 'x' ? style.overscrollBehaviorX : style.overscrollBehaviorY;
      if (canMove || chain !== 'auto') return element;
    }
    return document.scrollingElement;
  };

  document.addEventListener('pointerdown', down, true);
  document.addEventListener('pointermove', move, true);
  document.addEventListener('pointerup', up, true);
  document.addEventListener('dragstart', (event) => event.preventDefault(), true);
  document.addEventListener(
    'click',
    (event) => {
      // Swallowed while capturing, before the handlers of the elements below can take the drag for
      // a tap.
      if (!wasDrag) return;
      wasDrag = false;
      event.preventDefault();
      event.stopPropagation();
    },
    true,
  );
}

function scroll(scroller: Element | null | undefined, axis: Axis, by: number): void {
  if (axis === 'x') scroller?.scrollBy(by, 0);
  else scroller?.scrollBy(0, by);
}
