import { type ReadonlySignal, signal } from '@preact/signals';

/**
 * An operation that does nothing while it is still at work, so that a second tap doesn't send twice. `isBusy` is for
 * its button.
 */
export function oneAtATime<Given extends unknown[]>(
  work: (...given: Given) => Promise<void>,
): ((...given: Given) => Promise<void>) & { isBusy: ReadonlySignal<boolean> } {
  const isBusy = signal(false);
  const start = async (...given: Given) => {
    if (isBusy.value) return;
    isBusy.value = true;
    try {
      await work(...given);
    } finally {
      isBusy.value = false;
    }
  };
  return Object.assign(start, { isBusy });
}
