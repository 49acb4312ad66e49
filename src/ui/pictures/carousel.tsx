import './carousel.css';
import { useSignal } from '@preact/signals';
import { type ComponentChildren, toChildArray } from 'preact';
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks';

/**
 * Slides side by side, one in sight. The phone's own scrolling moves them, so they follow the finger however busy the
 * page is. With several slides the first comes again after the last, and every `every` ms the next one takes its turn.
 */
export function Carousel({
  children,
  label,
  endless = true,
  every = 3000,
  start = 0,
  onChange,
}: {
  children: ComponentChildren;
  /** What the slides are, for screen readers. */
  label: string;
  /** After the last slide comes the first again. */
  endless?: boolean;
  /** 0: the slides move only under a finger. */
  every?: number;
  start?: number;
  onChange?: (place: number) => void;
}) {
  const slides = toChildArray(children);
  const count = slides.length;
  const loops = endless && count > 1;
  const box = useRef<HTMLUListElement>(null);
  const current = useSignal(start);
  const isHeld = useRef(false);

  const goTo = (place: number, behavior?: 'smooth') => {
    const list = box.current;
    if (!list) return;
    const left = (place + (loops ? 1 : 0)) * list.clientWidth;
    if (behavior) list.scrollTo({ left, behavior });
    else list.scrollLeft = left;
  };

  /** Between -1 and `count`: the copies of the last and the first slide that stand at the ends. */
  const standing = (list: HTMLElement) =>
    Math.round(list.scrollLeft / (list.clientWidth || 1)) - (loops ? 1 : 0);

  // Before it is drawn, and whenever it gets another width: as it comes in sight, or the phone is turned.
  useLayoutEffect(() => {
    const list = box.current;
    if (!list) return;
    const stay = () => goTo(Math.min(current.value, count - 1));
    stay();
    const widths = new ResizeObserver(stay);
    widths.observe(list);
    return () => widths.disconnect();
  }, [count]);

  useEffect(() => {
    const list = box.current;
    if (!list || !loops || !every) return;
    let turning = 0;
    const turn = () => {
      if (!isHeld.current && !document.hidden) goTo(standing(list) + 1, 'smooth');
    };
    const watch = new IntersectionObserver(
      (entries) => {
        const seen = entries[entries.length - 1];
        clearInterval(turning);
        if (!seen || seen.intersectionRatio < 0.5) return;
        if (!matchMedia('(prefers-reduced-motion: reduce)').matches)
          turning = window.setInterval(turn, every);
      },
      { threshold: 0.5 },
    );
    watch.observe(list);
    return () => {
      clearInterval(turning);
      watch.disconnect();
    };
  }, [count, every]);

  const resting = useRef(0);
  const follow = () => {
    const list = box.current;
    if (!list?.clientWidth) return;
    const place = (standing(list) + count) % count;
    if (place !== current.value) {
      current.value = place;
      onChange?.(place);
    }
    clearTimeout(resting.current);
    resting.current = window.setTimeout(leaveCopy, 120);
  };

  /** Once the slides rest on a copy, the slide itself takes its place unseen. */
  const leaveCopy = () => {
    const list = box.current;
    if (!list || isHeld.current) return;
    const place = standing(list);
    if (place < 0 || place >= count) goTo((place + count) % count);
  };

  const hold = () => {
    isHeld.current = true;
  };
  const letGo = () => {
    isHeld.current = false;
    follow();
  };

  return (
    <section class="carousel" aria-label={label} aria-roledescription="carousel">
      <ul
        class="slides"
        ref={box}
        onScroll={follow}
        onTouchStart={hold}
        onTouchEnd={letGo}
        onTouchCancel={letGo}
      >
        {loops && <li aria-hidden="true">{slides[count - 1]}</li>}
        {slides.map((slide, place) => (
          <li key={place}>{slide}</li>
        ))}
        {loops && <li aria-hidden="true">{slides[0]}</li>}
      </ul>
      {count > 1 && (
        <div class="dots" aria-hidden="true">
          {slides.map((_, place) => (
            <i key={place} class={place === current.value ? 'on' : ''} />
          ))}
        </div>
      )}
    </section>
  );
}
