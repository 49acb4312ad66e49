import { keptFiles, worker } from './scope';

/** A package as it was on the site at one time. */
interface Release {
  built: number;
  /** The digests of its files, by path. */
  files: Record<string, string>;
}

interface State {
  /** The latest first. An older one stays as long as a page of it is open. */
  releases: Release[];
  /** When that of a page was built, for those that were open when a newer one came. */
  pages: Record<string, number>;
}

const folder = worker.registration.scope;
const stateAddress = `${folder}releases`;
const addressOf = (file: string, digest: string) => `${folder}${file}?${encodeURIComponent(digest)}`;

/** The browser ends a worker that has nothing to do, so the state is kept beside the files. */
let state: Promise<State> | undefined;
const readState = (): Promise<State> => {
  state ??= caches
    .open(keptFiles)
    .then((cache) => cache.match(stateAddress))
    .then((kept): Promise<State> | undefined => kept?.json())
    .catch(() => undefined)
    .then((kept) => kept ?? { releases: [], pages: {} });
  return state;
};
/** The same for the pages that this worker has seen begin. */
const begun = new Map<string, number>();

const ofPage = ({ releases, pages }: State, page: string): Release | undefined => {
  const built = begun.get(page) ?? pages[page];
  return releases.find((release) => release.built === built) ?? releases[0];
};

export const latest = async (): Promise<Release | undefined> => (await readState()).releases[0];

/** Every page is all of one release: of the latest that is there when it begins. */
export async function beginPage(page: string): Promise<Release | undefined> {
  const release = await latest();
  if (release) begun.set(page, release.built);
  return release;
}

export const releaseOf = async (page: string) => ofPage(await readState(), page);

export async function findKept(file: string, digest: string): Promise<Response | undefined> {
  const cache = await caches.open(keptFiles);
  return cache.match(addressOf(file, digest));
}

/** What the site has sent belongs to another release than the one that was asked for. */
export class OtherRelease extends Error {
  constructor(readonly answer: Response) {
    super('another release');
  }
}

/** Fetches a file of a release, and keeps it. */
export async function take(
  file: string,
  digest: string,
  request: RequestInfo = folder + file,
  options?: RequestInit,
): Promise<Response> {
  const answer = await fetch(request, options);
  if (answer.status !== 200 || answer.redirected) return answer;
  const bytes = await answer.clone().arrayBuffer();
  if ((await digestOf(bytes)) !== digest) throw new OtherRelease(answer);
  const kept = new Response(bytes, { headers: answer.headers });
  const cache = await caches.open(keptFiles);
  // Without room for it, the next page fetches it again.
  await cache.put(addressOf(file, digest), kept.clone()).catch(() => undefined);
  return kept;
}

/** As the build writes it. */
async function digestOf(bytes: ArrayBuffer): Promise<string> {
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', bytes));
  return btoa(String.fromCharCode(...digest)).slice(0, 16);
}

let renewing: Promise<boolean> | undefined;

/**
 * Finds out what the site has now. Resolves with whether that is a newer release. The next page will be of it, and all
 * that has changed in it is there by then.
 */
export function renew(): Promise<boolean> {
  renewing ??= findLatest().finally(() => {
    renewing = undefined;
  });
  return renewing;
}

async function findLatest(): Promise<boolean> {
  const before = await readState();
  const [current] = before.releases;
  const list = await fetch(`${folder}files.json`, { cache: 'no-cache' });
  if (!list.ok) throw new Error('There is no list of files.');
  const found: Release = await list.json();
  if (found.built === current?.built) return false;
  if (current) await takeChanged(current, found);

  const open = (await worker.clients.matchAll({ type: 'window' })).map(({ id }) => id);
  const pages = [...open, ...begun.keys()].flatMap((page) => {
    const own = ofPage(before, page);
    return own ? [[page, own.built] as const] : [];
  });
  const used = new Set(pages.map(([, built]) => built));
  const now: State = {
    releases: [found, ...before.releases.filter(({ built }) => used.has(built))],
    pages: Object.fromEntries(pages),
  };
  state = Promise.resolve(now);
  await keepState(now).catch(() => undefined);
  return true;
}

/** Of what has changed it fetches what is kept: the rest nobody has needed yet. */
async function takeChanged(current: Release, next: Release): Promise<void> {
  const changed = Object.entries(next.files).map(async ([file, digest]) => {
    const old = current.files[file];
    if (!old || old === digest || !(await findKept(file, old)) || (await findKept(file, digest))) return;
    const answer = await take(file, digest);
    if (!answer.ok) throw new Error(`${file} has not come.`);
  });
  await Promise.all(changed);
}

/** What belongs to no release any more makes room. */
async function keepState(now: State): Promise<void> {
  const cache = await caches.open(keptFiles);
  await cache.put(stateAddress, new Response(JSON.stringify(now)));
  const files = now.releases.flatMap((release) => Object.entries(release.files));
  const needed = new Set([stateAddress, ...files.map(([file, digest]) => addressOf(file, digest))]);
  const kept = await cache.keys();
  await Promise.all(kept.filter(({ url }) => !needed.has(url)).map((request) => cache.delete(request)));
}
