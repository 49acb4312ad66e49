import { fileBase } from 'shell';
import type { KeptUpload } from './uploads';

/** Keeps the files of an unsent form on the phone, which are too large for its other storage. */
export const keepFiles = (key: string, files: KeptUpload[]) => within((store) => store.put(files, key));

/** Gives them back, once. */
export const takeFiles = (key: string): Promise<KeptUpload[] | undefined> =>
  within((store) => {
    const found = store.get(key);
    store.delete(key);
    return found;
  });

/** Carries out one step in the database. Where the phone has none, or no room, it rejects. */
function within<T>(act: (store: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open(fileBase);
    opening.onupgradeneeded = () => opening.result.createObjectStore(fileBase);
    opening.onerror = () => reject(opening.error);
    opening.onsuccess = () => {
      const base = opening.result;
      const step = base.transaction(fileBase, 'readwrite');
      const request = act(step.objectStore(fileBase));
      step.onabort = () => reject(step.error);
      step.oncomplete = () => resolve(request.result);
      // It closes when the step is over.
      base.close();
    };
  });
}
