import './option.css';
import type { ComponentChildren } from 'preact';

/** One of several things to choose from: a ring for the only one, a tick for one of many. */
export const Option = ({
  name,
  label,
  isOn,
  turn,
  children,
}: {
  /** What these things have in common, where only one of them can be chosen. */
  name?: string;
  /** What it is, where no text beside it says so. */
  label?: string;
  isOn: boolean;
  turn: () => void;
  children?: ComponentChildren;
}) => (
  <label class="option">
    <input type={name ? 'radio' : 'checkbox'} name={name} aria-label={label} checked={isOn} onChange={turn} />
    {children}
  </label>
);
