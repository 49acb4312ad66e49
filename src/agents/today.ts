import { signal } from '@preact/signals';
import { whenShown } from 'shell';
import type { Day } from '../ui/forms/days';

const presentDay = (): Day => {
  const now = new Date();
  return [now.getFullYear(), now.getMonth() + 1, now.getDate()];
};

export const isSameDay = (one: Day, other: Day) => one.join() === other.join();

/** The present day, also on a page that is left open past midnight. */
export const today = signal(presentDay());

let timer: ReturnType<typeof setTimeout>;
function follow(): void {
  const now = presentDay();
  if (!isSameDay(now, today.value)) today.value = now;
  clearTimeout(timer);
  timer = setTimeout(follow, new Date().setHours(24, 0, 0, 0) - Date.now());
}
follow();
// A phone that sleeps lets the timer sleep, too.
whenShown(follow);
document.addEventListener('visibilitychange', follow);
