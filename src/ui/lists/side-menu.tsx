import './side-menu.css';
import { useLayoutEffect, useRef } from 'preact/hooks';

/** The names on the left of a `<div class="panes">`. The current one is kept in sight. */
export function SideMenu({
  names,
  current,
  choose,
}: {
  names: string[];
  current: number;
  choose: (place: number) => void;
}) {
  const menu = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const name = menu.current?.children[current];
    if (!menu.current || !(name instanceof HTMLElement)) return;
    // Those next to it stay in sight, too.
    const { offsetTop: top, offsetHeight: height } = name;
    const lowest = top + 3 * height - menu.current.clientHeight;
    menu.current.scrollTop = Math.min(Math.max(menu.current.scrollTop, lowest), top - 2 * height);
  }, [current]);
  return (
    <nav class="side-menu" ref={menu} aria-label="分类">
      {names.map((name, place) => (
        <button
          key={place}
          type="button"
          aria-current={place === current || undefined}
          onClick={() => choose(place)}
        >
          {name}
        </button>
      ))}
    </nav>
  );
}
