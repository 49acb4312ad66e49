import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { isLeaving } from 'shell';

/**
 * An operation that does nothing while it is still at work, or while the page that it led to is on its way, so that a
 * second tap doesn't send twice. `isBusy` is for its button. What became of it when no answer comes, `outcome` finds out.
 */
export function oneAtATime<Given extends unknown[]>(
  work: (...given: Given) => Promise<void>,
): ((...given: Given) => Promise<void>) & { isBusy: ReadonlySignal<boolean> } {
  const isWorking = signal(false);
  const isBusy = computed(() => isWorking.value || isLeaving.value);
  const start = async (...given: Given) => {
    if (isBusy.value) return;
    isWorking.value = true;
    try {
      await work(...given);
    } finally {
      isWorking.value = false;
    }
  };
  return Object.assign(start, { isBusy });
}
