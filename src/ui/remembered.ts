import { effect, type Signal, signal } from '@preact/signals';
import { isAfresh, keepHere, stored } from 'shell';

/**
 * What somebody left on a page, kept with the page's entry in the history: whoever comes back finds it, and whoever
 * opens the page afresh begins anew, also where he gets the same entry, and so does another member who goes back to
 * it. A page that lives on, in the app or in a browser's memory, has it all still.
 */
export const left = <T>(name: string): T | undefined =>
  isAfresh || isAnothers ? undefined : history.state?.[name];
export const keep = (name: string, value: unknown) =>
  keepHere({ leftBy: stored.text('recordsOf'), [name]: value });
const isAnothers = history.state?.leftBy && history.state.leftBy !== stored.text('recordsOf');

const beginnings = new WeakMap<object, unknown>();

/** What a field holds as long as nobody has changed it, also where somebody has come back to what he left in it. */
export const beginningOf = (field: { value: unknown }) =>
  beginnings.has(field) ? beginnings.get(field) : field.value;

/** A signal that has its last value again when somebody comes back to the page, such as the tab in front. */
export function remembered<T>(name: string, initial: T): Signal<T> {
  const kept = left<T>(name);
  const value = signal(kept === undefined ? initial : kept);
  beginnings.set(value, initial);
  effect(() => keep(name, value.value));
  return value;
}
