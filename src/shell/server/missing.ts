import { effect } from '@preact/signals';
import { unlessSilent } from './refusal';

/** All that the page has asked for and that has not come. One tap asks for all of it again. */
export const missing = new Set<{ again(): unknown }>();

/**
 * For what nobody waits for, such as the number of unread messages. It fails in silence, and the tap that brings the
 * page brings it, too.
 */
export function beside(ask: () => Promise<unknown>): () => Promise<void> {
  async function again(): Promise<void> {
    missing.delete(own);
    try {
      await ask();
    } catch (reason) {
      missing.add(own);
      unlessSilent(reason);
    }
  }
  const own = { again };
  return again;
}

/** For what is asked for in a way of its own: as long as it is missing, that tap asks for it, too. */
export function joinMissing(isMissing: () => boolean, again: () => unknown): void {
  const own = { again };
  effect(() => {
    if (isMissing()) missing.add(own);
    else missing.delete(own);
  });
}
