import { keptFiles, worker } from './scope';

/** Takes the place of a worker that keeps the package's files, and leaves nothing of it behind. */
worker.addEventListener('install', (event) => event.waitUntil(worker.skipWaiting()));
worker.addEventListener('activate', (event) =>
  event.waitUntil(Promise.all([caches.delete(keptFiles), worker.registration.unregister()])),
);
