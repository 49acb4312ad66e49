/*
 * Fills the place of an empty list or page with a line drawing, chosen by name from a table of SVG
 * paths, above whatever the caller puts in.
 */
import './empty.css';
import type { ComponentChildren } from 'preact';

/**
 * Drawn for the 48 by 48 `viewBox` below. Circles end .01 beside their start, because an arc that
 * ends exactly where it began is not drawn.
 */
const pictures = {
  order: 'M15 12h18v25l-4.500-3-4.500 3-4.500-3-4.500 3zM20 19h8M20 25h8',
  cart: 'M13 15h4l4 18h14l4-13H19M23 38.5a1.5 1.5 0 1 0 .01 0M33 38.5a1.5 1.5 0 1 0 .01 0',
  coupon: 'M11 18h26v5a3 3 0 0 0 0 6v5H11v-5a3 3 0 0 0 0-6zM28 18v3m0 3.5v3m0 3.5v3',
  heart: 'M24 36C15 30 12 26 12 21a6 6 0 0 1 12-2 6 6 0 0 1 12 2c0 5-3 9-12 15z',
  shop: 'M13 21v14h22V21M11 21l3-8h20l3 8a3.3 3.3 0 0 1-6.5 0 3.3 3.3 0 0 1-6.5 0 3.3 3.3 0 0 1-6.5 0A3.3 3.3 0 0 1 11 21zM20 35v-7h8v7',
  place: 'M24 37c6-7 9-11 9-15a9 9 0 0 0-18 0c0 4 3 8 9 15zM24 18.5a3.5 3.5 0 1 0 .01 0',
  comment: 'M12 14h24v17H25l-6 5v-5h-7zM18 20h12M18 25h7',
  people: 'M20 13a5 5 0 1 0 .01 0M11 35c0-6 4-9 9-9s9 3 9 9zM29 14a4.500 4.500 0 0 1 0 8M32 27c4 1 6 4 6 8',
  clock: 'M24 12a12 12 0 1 0 .01 0M24 17v7l5 3',
};

/** Stands where there is nothing to show yet: a picture, what is missing, and perhaps a button that leads to it. */
export const Empty = ({
  picture,
  children,
}: {
  /**
   * The names come from the table, so a new entry there can be used at once.
   */
  picture: keyof typeof pictures;
  children: ComponentChildren;
}) => (
  <div class="empty">
    <svg viewBox="0 0 48 48" aria-hidden="true">
      <path d={pictures[picture]} />
    </svg>
    {children}
  </div>
);
