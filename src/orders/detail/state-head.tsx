/*
 * Draws the head of a page: a title, a line below it and a picture, the last two optional. The
 * pictures are SVG paths looked up by name, and `StatePicture` is derived from their keys, so a
 * new path extends the type by itself.
 */
import './state-head.css';

/** Drawn on a grid of 48 by 48. */
const pictures = {
  paymentOrder: 'M9 16h30v20H9zM9 22h30M15 30h7',
  sendOrder: 'M10 17l14-7 14 7v15l-14 7-14-7zM10 17l14 7 14-7M24 24v15',
  receivingOrder:
    'M6 15h21v18H6zM27 21h8l7 6v6H27zM14 33a3.500 3.500 0 1 0 .01 0M34 33a3.500 3.500 0 1 0 .01 0',
  completedOrder: 'M24 9a15 15 0 1 0 .01 0M17 24.500l5 5 9.500-10',
  returnOrder: 'M15 12l-6 6 6 6M9 18h19a9 9 0 0 1 0 18H15',
  cancelOrder: 'M24 9a15 15 0 1 0 .01 0M18 18l12 12M30 18L18 30',
};
export type StatePicture = keyof typeof pictures;

/** Where an order or a case stands, over its page. */
export const StateHead = ({
  text,
  more,
  picture,
}: {
  text: string;
  /**
   * An empty string counts as none, and no empty paragraph is left.
   */
  more?: string;
  picture?: StatePicture;
}) => (
  <header class="state-head">
    <h2>{text}</h2>
    {more && <p>{more}</p>}
    {picture && (
      <svg class="line-icon" viewBox="0 0 48 48" aria-hidden="true">
        <path d={pictures[picture]} />
      </svg>
    )}
  </header>
);
