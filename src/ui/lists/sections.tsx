import './sections.css';
import { useSignal } from '@preact/signals';
import type { ComponentChild } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { keepPlace } from './place';
import { SideMenu } from './side-menu';

/**
 * Sections below each other, with a menu of their names beside them. A tap on a name brings its section to the top, and
 * the menu follows whoever scrolls.
 */
export function Sections({
  names,
  section,
  class: kind = '',
  onMove,
}: {
  names: string[];
  /** What stands below the name of the section at this place. */
  section: (place: number) => ComponentChild;
  class?: string;
  /** Runs when the shopper moves on. */
  onMove?: () => void;
}) {
  const current = useSignal(0);
  const pane = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => (pane.current ? keepPlace(pane.current) : undefined), []);

  // What lies out of sight has guessed heights. As it comes into sight, the section moves.
  const selectMenu = (place: number, frames = 5) => {
    const chosen = pane.current?.children[place] as HTMLElement | undefined;
    if (!pane.current || !chosen) return;
    pane.current.scrollTop = chosen.offsetTop;
    if (frames) requestAnimationFrame(() => selectMenu(place, frames - 1));
  };
  const followScroll = ({ currentTarget: { scrollTop, children } }: { currentTarget: HTMLElement }) => {
    // Positions between two pixels are rounded differently by phones.
    const passed = [...children].filter((section) => (section as HTMLElement).offsetTop <= scrollTop + 1);
    current.value = Math.max(passed.length - 1, 0);
    onMove?.();
  };

  return (
    <div class="panes">
      <SideMenu names={names} current={current.value} choose={(place) => selectMenu(place)} />
      <div class={`sections ${kind}`} ref={pane} onScroll={followScroll}>
        {names.map((name, place) => (
          <section key={place}>
            <h2>{name}</h2>
            {section(place)}
          </section>
        ))}
      </div>
    </div>
  );
}
