import { beginPage, findKept, latest, OtherRelease, releaseOf, renew, take } from './releases';
import { type Question, worker } from './scope';

/** Written in by the build: what most visitors need after their first page, and the pages that take over a session. */
declare const NEXT: string[];
declare const PASSED: string[];

/** The package's files, and nothing that the mall answers. */
const kinds = /\.(html|js|css|svg|png|jpg|gif|webp|mp3|woff2)$/;

function fileIn(address: string): string | undefined {
  const [path = ''] = address.split(/[?#]/);
  const { scope } = worker.registration;
  const file = path.startsWith(scope) ? path.slice(scope.length) : '';
  return kinds.test(file) && !PASSED.includes(file) ? file : undefined;
}

worker.addEventListener('install', (event) => event.waitUntil(worker.skipWaiting()));
worker.addEventListener('activate', (event) => event.waitUntil(worker.clients.claim()));

worker.addEventListener('fetch', (event) => {
  const { request } = event;
  const file = request.method === 'GET' && !request.headers.has('Range') && fileIn(request.url);
  if (file) event.respondWith(answer(event, file));
});

async function answer(event: Question, file: string): Promise<Response> {
  const { request, clientId, resultingClientId } = event;
  const isPage = request.mode === 'navigate';
  const release = await (isPage ? beginPage(resultingClientId) : releaseOf(clientId));
  if (isPage) event.waitUntil(renew().catch(() => false));
  const digest = release?.files[file];
  if (!digest) return fetch(request);
  try {
    return (await findKept(file, digest).catch(() => undefined)) ?? (await take(file, digest, request));
  } catch (reason) {
    if (!(reason instanceof OtherRelease)) throw reason;
    await renew().catch(() => false);
    const isOutdated = (await latest())?.built !== release.built;
    if (isOutdated && isPage) return answer(event, file);
    if (isOutdated && isOfBeginning(file) && (await beginAgain(clientId))) return Response.error();
    // What else a page asks for it can do with from another release. Loading anew would cost what was typed there.
    return reason.answer;
  }
}

const isOfBeginning = (file: string) => /\.(js|css)$/.test(file) && !file.includes('library_');

/** A page that has begun with an older release and lacks a part of it loads as a whole of the newer one. */
async function beginAgain(page: string): Promise<boolean> {
  const client = await worker.clients.get(page);
  return Boolean(await client?.navigate?.(client.url).catch(() => undefined));
}

/** A page has come to rest, and tells what it has loaded before there was a worker: the browser still has it. */
worker.addEventListener('message', (event) => event.waitUntil(fill(event.data as string[])));

async function fill(loaded: string[]): Promise<void> {
  if (!(await latest())) await renew();
  const release = await latest();
  if (!release) return;
  const isThere = (file: string, digest: string) => findKept(file, digest).catch(() => undefined);
  const keep = async (file: string, ...how: [address?: string, options?: RequestInit]) => {
    const digest = release.files[file];
    if (digest && !(await isThere(file, digest))) await take(file, digest, ...how);
  };
  const settle = (work: Promise<void>[]) => Promise.allSettled(work);
  await settle(loaded.map((address) => keep(fileIn(address) ?? '', address, { cache: 'force-cache' })));
  const { connection } = navigator as { connection?: { saveData?: boolean } };
  if (!connection?.saveData) await settle(NEXT.map((file) => keep(file)));
}
