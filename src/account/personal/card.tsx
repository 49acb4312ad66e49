/*
 * Draws what the parts of the centre have in common: a titled section with room for a link in its
 * header, a grid of shortcuts, and line pictures for the order lists. Nothing here keeps state;
 * what a tap does comes from the caller.
 */
import './card.css';
import type { ComponentChildren } from 'preact';
import { assetFolder, goTo } from 'shell';
import type { OrderIcon } from './layout';

/** A part of the centre. `all` leads to the whole of what it shows. */
export const Card = ({
  title,
  class: kind = '',
  all,
  children,
}: {
  title: string;
  class?: string;
  all?: ComponentChildren;
  children: ComponentChildren;
}) => (
  <section class={`centre-card ${kind}`} aria-label={title}>
    <header>
      <h2>{title}</h2>
      {all}
    </header>
    {children}
  </section>
);

export const All = ({ text, open }: { text: string; open: () => void }) => (
  <button type="button" class="all go" onClick={open}>
    {text}
  </button>
);

export interface Shortcut {
  title: string;
  /** A picture of the package's `icons`, or a drawn one. */
  icon: string | ComponentChildren;
  /** How many wait there; none shows no number. */
  count?: number;
  /** A page, or what else a tap does. */
  opens: string | (() => unknown);
}

/**
 * Titles serve as keys, so they must differ within one list. A string in `opens` is a page to go
 * to, a function is called. Likewise a string in `icon` becomes a file name under `icons`, so a
 * drawn picture has to come as an element, such as `Outline`. A count of 0 draws no badge, 99
 * shows as it is, and 100 becomes 99+.
 */
export const Shortcuts = ({ of: shortcuts, columns = 4 }: { of: Shortcut[]; columns?: number }) => (
  <ul class="shortcuts" style={{ '--columns': columns }}>
    {shortcuts.map(({ title, icon, count, opens }) => (
      <li key={title}>
        <button type="button" onClick={() => (typeof opens === 'string' ? goTo(opens) : opens())}>
          {typeof icon === 'string' ? (
            <img src={`${assetFolder}icons/${icon}.svg`} alt="" width="28" height="28" loading="lazy" />
          ) : (
            icon
          )}
          {title}
          {Boolean(count) && <b class="badge-count">{Number(count) > 99 ? '99+' : count}</b>}
        </button>
      </li>
    ))}
  </ul>
);

/**
 * Paths for the 24 by 24 view box of `Outline`, made to be stroked and not filled. The `Record`
 * type demands a path for each name in `OrderIcon`.
 */
const outlines: Record<OrderIcon, string> = {
  card: 'M3 7.500a2 2 0 0 1 2-2h14a2 2 0 0 1 2 2v9a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2zM3 10h18M6.500 14.500h3',
  box: 'M12 3l8 4.500v9L12 21l-8-4.500v-9zM4 7.500l8 4.500 8-4.500M12 12v9',
  truck:
    'M2.500 6h11v10.500h-11zM13.500 9.500H18l3.500 3.500v3.500h-8M5 17.500a2 2 0 1 0 4 0 2 2 0 1 0-4 0M15.500 17.500a2 2 0 1 0 4 0 2 2 0 1 0-4 0',
  comment: 'M4 5h16v11.500H9L4 20.500zM8 9h8M8 12.500h5',
  return: 'M4.500 4v5h5M5 9a8 8 0 1 1-1 5',
  ticket: 'M3 7h18v3.500a1.750 1.750 0 0 0 0 3.500V17H3v-3a1.750 1.750 0 0 0 0-3.500zM14 7v2M14 11v2M14 15v2',
  refund: 'M8 4L4 8l4 4M4 8h10a6 6 0 0 1 0 12H7',
  tick: 'M12 3.500a8.500 8.500 0 1 0 0 17 8.500 8.500 0 1 0 0-17M8 12.300l2.800 2.700L16 9.500',
};

export const Outline = ({ of: icon }: { of: OrderIcon }) => (
  <svg
    viewBox="0 0 24 24"
    fill="none"
    stroke="currentColor"
    stroke-width="1.500"
    stroke-linecap="round"
    stroke-linejoin="round"
    aria-hidden="true"
  >
    <path d={outlines[icon]} />
  </svg>
);
