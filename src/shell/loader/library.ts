import { packageFolder } from '../addresses/page-address';
import { Refusal } from '../server/refusal';
import { libraryFile } from './loader';

const loaded = new Map<string, Promise<unknown>>();

/**
 * Loads `src/libraries/<name>.ts`, which is too heavy for every page, once and when it is needed:
 * `library<typeof import('../../libraries/markup')>('markup')`. Rejects like a request that found no answer, and can be
 * called again then.
 */
export function library<Module>(name: string): Promise<Module> {
  const present = loaded.get(name) ?? load(name);
  loaded.set(name, present);
  return present as Promise<Module>;
}

function load(name: string): Promise<unknown> {
  return new Promise((resolve, reject) => {
    const script = document.createElement('script');
    script.src = new URL(libraryFile(name), packageFolder).href;
    script.onload = () => resolve((window as { Library?: Record<string, unknown> }).Library?.[name]);
    script.onerror = () => {
      script.remove();
      loaded.delete(name);
      reject(new Refusal('', '网络异常，请稍后再试'));
    };
    document.head.appendChild(script);
  });
}
