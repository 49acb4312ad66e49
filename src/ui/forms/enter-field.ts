import type { TargetedMouseEvent } from 'preact';

/**
 * Leads a tap on a line, on the name in it, say, to the line's field. No `<label>` does it: that would also name a button
 * in the line, and in Safari open the keyboard after a tap on one that draws itself anew. For the same reason this runs
 * before the button's own work (`onClickCapture`).
 */
export function enterField({ target, currentTarget: line }: TargetedMouseEvent<HTMLElement>): void {
  if ((target as Element).closest('button, input, label, select, textarea')) return;
  const field = line.querySelector<HTMLElement>('input:not([type="radio"]), textarea');
  field?.focus();
  // This ticks a box, and opens what a picture is chosen from.
  field?.click();
}
