import { ask, Refusal, tell } from 'shell';

/** Asks for modules. A refusal is told and gives null, since a page without them still serves. */
export async function askModules<T>(path: string, fields: { id?: number; type?: string | number }) {
  try {
    // The time keeps an earlier answer from being served again.
    return await ask<T | null>(path, { ...fields, time: Date.now() });
  } catch (reason) {
    if (!(reason instanceof Refusal)) throw reason;
    tell(reason);
    return null;
  }
}
