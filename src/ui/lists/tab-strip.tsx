/*
 * Draws a button for each name and scrolls the strip whenever the current place changes. The
 * shared signal is the only link to the pager: a tap writes it, and a swipe there comes back
 * through it.
 */
import './tab-strip.css';
import type { Signal } from '@preact/signals';
import type { ComponentChild } from 'preact';
import { useEffect, useRef } from 'preact/hooks';

/** The names of the pages that a `TabPager` turns. The current one is kept in the middle. */
export function TabStrip({
  names,
  current,
  class: kind = '',
}: {
  names: ComponentChild[];
  current: Signal<number>;
  class?: string;
}) {
  const strip = useRef<HTMLElement>(null);
  const shown = current.value;
  useEffect(() => {
    const tab = strip.current?.children[shown];
    if (!strip.current || !(tab instanceof HTMLElement)) return;
    // A tab 80 wide at 300 in a strip of 375 gives 300 - 147.5 = 152.5. Near either end the
    // browser stops at the edge.
    const left = tab.offsetLeft - (strip.current.clientWidth - tab.offsetWidth) / 2;
    strip.current.scrollTo({ left, behavior: 'smooth' });
  }, [shown]);
  return (
    <nav class={`tab-strip ${names.length > 4 ? 'many' : ''} ${kind}`} aria-label="栏目" ref={strip}>
      {names.map((name, place) => (
        <button
          key={place}
          type="button"
          class="tab"
          aria-current={place === shown ? 'true' : undefined}
          onClick={() => {
            current.value = place;
          }}
        >
          {name}
        </button>
      ))}
    </nav>
  );
}
