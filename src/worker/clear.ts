import { earlierStore, ownStore, worker } from './scope';

/**
 * Takes the place of a worker that keeps the package's files, and leaves nothing of it behind. It waits for nothing, since
 * every page waits for it.
 */
worker.addEventListener('install', () => worker.skipWaiting());
worker.addEventListener('activate', () => {
  worker.registration.unregister();
  for (const store of [ownStore, earlierStore]) caches.delete(store);
});
