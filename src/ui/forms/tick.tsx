import './tick.css';
import type { ComponentChildren } from 'preact';

/** A round box to tick, for one thing or for several at once. What stands in it belongs to it. */
export const Tick = ({
  isTicked,
  toggle,
  label,
  children,
}: {
  isTicked: boolean;
  toggle: () => void;
  label: string;
  children?: ComponentChildren;
}) => (
  // biome-ignore lint/a11y/useSemanticElements: a box of the browser's would tick itself where there is nothing to tick
  <button
    type="button"
    role="checkbox"
    class="tick"
    aria-checked={isTicked}
    aria-label={label}
    onClick={toggle}
  >
    {children}
  </button>
);
