import { ownStore } from './scope';

/** How long a page waits for the browser's storage, in ms. One that is broken may never answer. */
const patience = 1000;

/** What storage answers. Whatever goes wrong, there is nothing, and the site has it. */
export function inTime<T>(answer: Promise<T>): Promise<T | undefined> {
  const late = new Promise<undefined>((end) => setTimeout(end, patience));
  return Promise.race([answer, late]).catch(() => undefined);
}

export const find = (key: string): Promise<Response | undefined> =>
  inTime(caches.match(key, { cacheName: ownStore }));

/** All of its text, or none: of a damaged answer storage may still have the beginning. */
export const textIn = async (kept: Response | undefined): Promise<string> =>
  (await kept?.text().catch(() => '')) ?? '';

export const textOf = async (key: string): Promise<string> => textIn(await find(key));

export async function keep(key: string, answer: Response): Promise<void> {
  try {
    const store = await caches.open(ownStore);
    await store.put(key, answer);
  } catch (reason) {
    // Without room for the next release, this one would stay for ever.
    if ((reason as Error).name === 'QuotaExceededError') await caches.delete(ownStore);
    throw reason;
  }
}

export async function drop(keys: string[]): Promise<void> {
  const store = await caches.open(ownStore);
  await Promise.all(keys.map((key) => store.delete(key)));
}

export async function keptKeys(): Promise<string[]> {
  const store = await caches.open(ownStore);
  return (await store.keys()).map(({ url }) => url);
}
