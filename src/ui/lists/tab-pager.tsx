import './tab-pager.css';
import { type Signal, useSignal, useSignalEffect } from '@preact/signals';
import type { ComponentChild } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';

/**
 * Pages side by side, to swipe through. `current` says which one is in sight: it follows the swipe, and turns the
 * pages when it is set. A page is drawn when it first comes into sight, and stays.
 */
export function TabPager({
  current,
  count,
  page,
}: {
  current: Signal<number>;
  count: number;
  page: (place: number) => ComponentChild;
}) {
  const box = useRef<HTMLDivElement>(null);
  const drawn = useSignal([current.value]);
  /** Whether a finger moves the pages. Otherwise they stand at the current one, or are turning to it. */
  const byHand = useRef(false);
  const resting = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);

  const draw = (...places: number[]) => {
    const news = places.filter((place) => !drawn.value.includes(place));
    if (news.length) drawn.value = [...drawn.value, ...news];
  };

  const follow = () => {
    const pager = box.current;
    if (!pager?.clientWidth) return;
    if (!byHand.current) {
      clearTimeout(resting.current);
      resting.current = setTimeout(settle, 100);
      return;
    }
    const exact = pager.scrollLeft / pager.clientWidth;
    // The next page is there as soon as its edge shows.
    draw(Math.floor(exact + 0.01), Math.ceil(exact - 0.01));
    current.value = Math.round(exact);
  };

  /**
   * Content that comes while the pages turn, or soon after, makes some browsers snap back to the page that they have
   * left.
   */
  const settle = () => {
    const pager = box.current;
    if (!pager?.clientWidth || byHand.current) return;
    const place = current.peek();
    if (Math.abs(pager.scrollLeft / pager.clientWidth - place) > 0.1) {
      pager.scrollTo({ left: place * pager.clientWidth });
    }
  };

  const turn = (place: number) => {
    const pager = box.current;
    if (!pager?.clientWidth) return;
    const from = Math.round(pager.scrollLeft / pager.clientWidth);
    draw(place);
    // The finger itself has turned it.
    if (byHand.current && from === place) return;
    byHand.current = false;
    const isNeighbour = Math.abs(from - place) === 1;
    pager.scrollTo({ left: place * pager.clientWidth, behavior: isNeighbour ? 'smooth' : 'auto' });
  };

  useLayoutEffect(() => {
    if (box.current) box.current.scrollLeft = current.value * box.current.clientWidth;
  }, []);
  useSignalEffect(() => turn(current.value));

  const take = () => {
    byHand.current = true;
  };

  return (
    <div class="tab-pager" ref={box} onScroll={follow} onTouchStart={take} onWheel={take}>
      {Array.from({ length: count }, (_, place) => (
        <section key={place} aria-hidden={place !== current.value} inert={place !== current.value}>
          {drawn.value.includes(place) && page(place)}
        </section>
      ))}
    </div>
  );
}
