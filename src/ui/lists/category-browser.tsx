import './category-browser.css';
import { type ReadonlySignal, useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks';
import { cover } from 'shell';
import { SideMenu } from './side-menu';

/** A main category with its parts. */
export interface BrowsedCategory {
  label: string;
  children: { label: string }[];
}

/** The places of the main category and of the chip that are chosen. */
export interface Browsed {
  main: number;
  chip: number;
}

/**
 * Main categories on the left, the chips of the chosen one's parts above the list that the page draws for them. The
 * arrow beside the chips lays all of them out. Who chooses a main category begins at its first chip.
 */
export function CategoryBrowser({
  categories,
  current,
  choose,
  all,
  children,
}: {
  categories: BrowsedCategory[];
  current: ReadonlySignal<Browsed>;
  choose: (browsed: Browsed) => void;
  /** The name of a chip before the others, which stands for all of them. */
  all?: string;
  children: ComponentChildren;
}) {
  const { main, chip } = current.value;
  const parts = categories[main]?.children.map(({ label }) => label) ?? [];
  return (
    <div class="panes">
      <SideMenu
        names={categories.map(({ label }) => label)}
        current={main}
        choose={(main) => choose({ main, chip: 0 })}
      />
      <div class="browsed">
        <Chips
          key={main}
          names={all === undefined ? parts : [all, ...parts]}
          current={chip}
          choose={(chip) => choose({ main, chip })}
        />
        <div class="found">{children}</div>
      </div>
    </div>
  );
}

interface ChipsProps {
  names: string[];
  current: number;
  choose: (place: number) => void;
}

function Chips({ names, current, choose }: ChipsProps) {
  const strip = useRef<HTMLUListElement>(null);
  const isLaidOut = useSignal(false);
  const close = () => {
    isLaidOut.value = false;
  };
  useLayoutEffect(() => (isLaidOut.value ? cover(close).release : undefined), [isLaidOut.value]);
  useEffect(() => {
    const [first, chip] = [0, current].map(
      (place) => strip.current?.children[place] as HTMLElement | undefined,
    );
    if (first && chip)
      strip.current?.scrollTo({ left: chip.offsetLeft - first.offsetLeft, behavior: 'smooth' });
  }, [current]);
  if (!names.length) return null;

  const chips = (after?: () => void) =>
    names.map((name, place) => (
      <li key={place}>
        <button
          type="button"
          aria-pressed={place === current}
          onClick={() => {
            choose(place);
            after?.();
          }}
        >
          {name}
        </button>
      </li>
    ));
  return (
    <div class={`chips ${isLaidOut.value ? 'open' : ''}`}>
      <ul ref={strip}>{chips()}</ul>
      {isLaidOut.value && <b>全部分类</b>}
      <button
        type="button"
        class="lay-out"
        aria-label="全部分类"
        aria-expanded={isLaidOut.value}
        onClick={() => {
          isLaidOut.value = !isLaidOut.value;
        }}
      />
      {isLaidOut.value && (
        <div class="laid-out">
          <button type="button" class="backdrop" tabIndex={-1} aria-hidden onClick={close} />
          <ul>{chips(close)}</ul>
        </div>
      )}
    </div>
  );
}
