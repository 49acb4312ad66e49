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
  /** Where the pages are turning to by themselves; a finger stops that. */
  const heading = useRef<number | null>(null);
  const resting = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);

  const draw = (...places: number[]) => {
    const news = places.filter((place) => !drawn.value.includes(place));
    if (news.length) drawn.value = [...drawn.value, ...news];
  };

  const follow = () => {
    const pager = box.current;
    if (!pager?.clientWidth) return;
    const exact = pager.scrollLeft / pager.clientWidth;
    const place = Math.round(exact);
    if (heading.current !== null) {
      clearTimeout(resting.current);
      resting.current = setTimeout(arrive, 100);
      return;
    }
    // The next page is there as soon as its edge shows.
    draw(Math.floor(exact + 0.01), Math.ceil(exact - 0.01));
    current.value = place;
  };

  /** Content that comes while the pages turn makes some browsers snap back to the page that they have left. */
  const arrive = () => {
    const pager = box.current;
    if (!pager || heading.current === null) return;
    const left = heading.current * pager.clientWidth;
    if (Math.abs(pager.scrollLeft - left) < 2) heading.current = null;
    else pager.scrollTo({ left });
  };

  const turn = (place: number) => {
    const pager = box.current;
    if (!pager?.clientWidth) return;
    const from = Math.round(pager.scrollLeft / pager.clientWidth);
    draw(place);
    // On the way to another page it has to turn round, though that one has hardly begun to show.
    if (from === place && heading.current === null) return;
    heading.current = place;
    const isNeighbour = Math.abs(from - place) === 1;
    pager.scrollTo({ left: place * pager.clientWidth, behavior: isNeighbour ? 'smooth' : 'auto' });
  };

  useLayoutEffect(() => {
    if (box.current) box.current.scrollLeft = current.value * box.current.clientWidth;
  }, []);
  useSignalEffect(() => turn(current.value));

  const letGo = () => {
    heading.current = null;
  };

  return (
    <div class="tab-pager" ref={box} onScroll={follow} onTouchStart={letGo} onWheel={letGo}>
      {Array.from({ length: count }, (_, place) => (
        <section key={place} aria-hidden={place !== current.value} inert={place !== current.value}>
          {drawn.value.includes(place) && page(place)}
        </section>
      ))}
    </div>
  );
}
