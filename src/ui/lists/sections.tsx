import './sections.css';
import { useSignal } from '@preact/signals';
import type { ComponentChild } from 'preact';
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks';
import { useTurns } from '../waiting/later';
import { isReturning, keepPlace } from './place';
import { screenFirst } from './screen-first';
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
  // A mall has more than a thousand parts, and a screen shows those of two sections at the most.
  const drawn = useTurns(2, names.length);
  const drawAll = () => {
    drawn.value = names.length;
  };
  useLayoutEffect(() => {
    if (!pane.current) return;
    const forgetPlace = keepPlace(pane.current);
    if (isReturning(pane.current)) drawAll();
    return forgetPlace;
  }, []);
  useEffect(() => (pane.current ? screenFirst(pane.current) : undefined), []);

  // What lies out of sight has guessed heights. As it comes into sight, the section moves.
  const selectMenu = (place: number, frames = 5) => {
    drawAll();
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
            {place < drawn.value && section(place)}
          </section>
        ))}
      </div>
    </div>
  );
}
