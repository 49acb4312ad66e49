import { packageFolder } from '../addresses/page-address';
import { noAnswer } from '../server/refusal';
import { libraryFile } from './loader';
import { insertPart, secondAddress } from './part';

/** Written in by the build: their digests, by file. */
declare const LIBRARIES: Record<string, string>;

const loaded = new Map<string, Promise<unknown>>();
const patience = 15_000;

/**
 * Loads `src/libraries/<name>.ts`, which is too heavy for every page, once and when it is needed:
 * `library<typeof import('../../libraries/markup')>('markup')`. Rejects like a request that found no answer, and can be
 * called again then.
 */
export function library<Module>(name: string): Promise<Module> {
  const present = loaded.get(name) ?? load(name);
  loaded.set(name, present);
  present.catch(() => loaded.delete(name));
  return present as Promise<Module>;
}

const find = (name: string) => (window as { Library?: Record<string, unknown> }).Library?.[name];

async function load(name: string): Promise<unknown> {
  // It may have come after all, when nobody waited any more.
  if (find(name)) return find(name);
  // It belongs to the page's own code: the two have been built together.
  const file = libraryFile(name);
  const address = window.codeSource
    ? await window.codeSource.script(file).catch(() => Promise.reject(noAnswer()))
    : `${packageFolder}${file}?d=${LIBRARIES[file]}`;
  const insert = (address: string) => insertPart({ address, isStyle: false });
  const coming = insert(address).then((hasCome) => hasCome || insert(secondAddress(address)));
  const inTime = new Promise((end) => setTimeout(end, patience, false));
  const found = (await Promise.race([coming, inTime])) && find(name);
  if (!found) throw noAnswer();
  return found;
}
