import { findPage, isPage, isWhole, keepPage, keyOf, load, renew, take, tidy } from './package';
import { earlierStore, folder, type Question, worker } from './scope';
import { find, inTime, keep, keptKeys, textOf } from './store';

/** Written in by the build: the documents that most visitors open after their first page. */
declare const NEXT: string[];

// Every page waits for a worker to begin, so this one waits for nothing.
worker.addEventListener('install', () => worker.skipWaiting());
worker.addEventListener('activate', () => {
  worker.clients.claim();
  caches.delete(earlierStore);
});

worker.addEventListener('fetch', (event) => {
  const { request } = event;
  const key = request.method === 'GET' && !request.headers.has('Range') && keyOf(request.url);
  const isOpening = request.mode === 'navigate';
  if (!key || isPage(key) !== isOpening) return;
  const answer = isOpening ? answerPage(event, key) : answerFile(event, key);
  event.respondWith(answer.catch(() => fetch(request)));
});

async function answerPage(event: Question, page: string): Promise<Response> {
  const kept = await inTime(findPage(page));
  if (kept) {
    event.waitUntil(inTurn(() => follow(page)));
    return kept;
  }
  const answer = await fetch(event.request);
  if (!answer.ok) return answer;
  const text = await answer.text();
  if (!isWhole(text)) throw new Error(`${page} was cut off.`);
  event.waitUntil(keepPage(page, text, answer));
  return new Response(text, answer);
}

async function answerFile(event: Question, key: string): Promise<Response> {
  const kept = await find(key);
  if (kept) return kept;
  const answer = await load(event.request.url);
  event.waitUntil(keep(key, answer.clone()));
  return answer;
}

/** What is done beside the pages, one after the other. */
let work: Promise<unknown> = Promise.resolve();
function inTurn(act: () => Promise<unknown>): Promise<unknown> {
  work = work.then(act).catch(() => undefined);
  return work;
}

/** Where the pages stand that are still to be asked for anew: the browser may end this worker at any time. */
const due = `${folder}due`;

/** Asks for an open page anew, and when there is a newer release, for all others that are kept. */
async function follow(page: string): Promise<void> {
  const isNew = await renew(page);
  const others: string[] = isNew
    ? (await keptKeys()).filter((key) => isPage(key) && key !== page)
    : JSON.parse((await textOf(due)) || '[]');
  if (!isNew && !others.length) return;
  await keep(due, new Response(JSON.stringify(others)));
  const left: string[] = [];
  for (const other of others) await renew(other).catch(() => left.push(other));
  await keep(due, new Response(JSON.stringify(left)));
  if (isNew || left.length < others.length) await tidy();
}

/** A page has come to rest, and tells what it has loaded before there was a worker: the browser still has it. */
worker.addEventListener('message', (event) => event.waitUntil(inTurn(() => fill(event.data as string[]))));

async function fill(loaded: string[]): Promise<void> {
  const isOpened = (address: string) => isPage(keyOf(address) ?? '');
  await takeMissing(
    loaded.filter((address) => keyOf(address) && !isOpened(address)),
    (address) => take(address, { cache: 'force-cache' }),
  );
  await takeMissing(loaded.filter(isOpened), (address) =>
    renew(keyOf(address) ?? '', address, 'force-cache'),
  );
  const { connection } = navigator as { connection?: { saveData?: boolean } };
  if (!connection?.saveData)
    await takeMissing(
      NEXT.map((file) => folder + file),
      renew,
    );
}

async function takeMissing(addresses: string[], act: (address: string) => Promise<unknown>): Promise<void> {
  const kept = await keptKeys();
  const missing = addresses.filter((address) => !kept.includes(keyOf(address) ?? ''));
  await Promise.all(missing.map((address) => act(address).catch(() => undefined)));
}
