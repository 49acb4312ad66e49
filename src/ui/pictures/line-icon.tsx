/** A small drawing in the colour of the text beside it. Its strokes lie in a square of 24 units. */
export const LineIcon = ({ path }: { path: string }) => (
  <svg class="line-icon" viewBox="0 0 24 24" aria-hidden="true">
    <path d={path} />
  </svg>
);
