import './pull-down.css';
import { useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks';
import { isPulled } from '../waiting/needed';
import { keepPlace } from './place';
import { isAtHead, screenFirst } from './screen-first';

/** How far a finger pulls before the content is asked for anew; the box follows it half as fast. */
const threshold = 100;
/** How far down the content waits for the answer. */
const rest = 44;

/** A box that scrolls by itself. Pulled down at its top it asks for its content anew, where there is a `refresh`. */
export function PullDown({
  refresh,
  scroller,
  onScroll,
  children,
}: {
  refresh?: () => Promise<unknown>;
  /** Gets the element that scrolls, to put it back where it was. */
  scroller?: (element: HTMLElement) => void;
  onScroll?: (top: number) => void;
  children: ComponentChildren;
}) {
  const box = useRef<HTMLDivElement>(null);
  const isBusy = useSignal(false);
  const calls = useRef({ refresh, onScroll });
  calls.current = { refresh, onScroll };

  useEffect(() => {
    const element = box.current;
    if (!element) return;
    scroller?.(element);

    let finger: { x: number; y: number } | null = null;
    let pulled = 0;
    const place = (down: number, isSmooth: boolean) => {
      for (const part of element.children as HTMLCollectionOf<HTMLElement>) {
        part.style.transition = isSmooth ? 'transform 0.2s' : '';
        part.style.transform = down ? `translateY(${down}px)` : '';
      }
    };
    const start = ({ touches }: TouchEvent) => {
      const [touch] = touches;
      const canPull =
        calls.current.refresh && touch && touches.length === 1 && isAtHead(element) && !isBusy.value;
      finger = canPull ? { x: touch.clientX, y: touch.clientY } : null;
      pulled = 0;
    };
    const move = (event: TouchEvent) => {
      const [touch] = event.touches;
      if (!finger || !touch) return;
      const down = touch.clientY - finger.y;
      const isPull = pulled > 0 || (down > 0 && down > Math.abs(touch.clientX - finger.x));
      if (!isPull) {
        finger = null;
        return;
      }
      if (event.cancelable) event.preventDefault();
      pulled = Math.max(down, 0);
      place(pulled / 2, false);
    };
    const end = async ({ type }: Event) => {
      if (!finger || !pulled) return;
      finger = null;
      if (pulled < threshold || type === 'touchcancel') return place(0, true);
      isBusy.value = true;
      isPulled.value = true;
      place(rest, true);
      try {
        await calls.current.refresh?.();
      } finally {
        isBusy.value = false;
        isPulled.value = false;
        place(0, true);
      }
    };

    // While the browser has to ask before it scrolls, scrolling starts late. So it asks at the top only.
    let isAsked = false;
    const follow = () => {
      const isAtTop = element.scrollTop <= 0;
      if (isAtTop === isAsked) return;
      isAsked = isAtTop;
      if (isAtTop) element.addEventListener('touchmove', move, { passive: false });
      else element.removeEventListener('touchmove', move);
    };
    follow();
    element.addEventListener('scroll', follow, { passive: true });
    element.addEventListener('touchstart', start, { passive: true });
    element.addEventListener('touchend', end);
    element.addEventListener('touchcancel', end);
  }, []);
  useLayoutEffect(() => (box.current ? keepPlace(box.current) : undefined), []);
  useEffect(() => (box.current ? screenFirst(box.current) : undefined), []);

  return (
    <div
      class="pull-down"
      ref={box}
      onScroll={({ currentTarget }) => calls.current.onScroll?.(currentTarget.scrollTop)}
    >
      <p class="sign" aria-live="polite">
        {isBusy.value && <i class="spinner" />}
        {isBusy.value ? '正在刷新...' : '下拉刷新...'}
      </p>
      <div>{children}</div>
    </div>
  );
}
