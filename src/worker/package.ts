import { digestIn, integrityOf, secondAddress } from '../shell/loader/part';
import { folder } from './scope';
import { drop, find, keep, keptKeys, textIn, textOf } from './store';

export const isPage = (key: string) => /(\.html|\/)$/.test(key);
export const isPicture = (key: string) => key.startsWith(`${folder}assets/`);

/** Under which name something of the package is kept: a part under its digest, the rest without its query. */
export function keyOf(address: string): string | undefined {
  const [path = ''] = address.split(/[?#]/);
  if (!path.startsWith(folder)) return;
  if (isPage(path) || isPicture(path)) return path;
  const digest = digestIn(address);
  return digest && folder + digest;
}

/** Fetches a part or a picture. */
export async function load(address: string, how?: RequestInit): Promise<Response> {
  const digest = digestIn(address);
  const answer = digest
    ? await fetch(address, { ...how, integrity: integrityOf(digest) }).catch(() =>
        fetch(secondAddress(address)),
      )
    : await fetch(address, how);
  // Some sites answer with a page when they lack a file.
  if (answer.ok && !/html/.test(answer.headers.get('Content-Type') ?? '')) return answer;
  throw new Error(`${address} has not come.`);
}

export const isWhole = (text: string) => /<\/html>\s*$/.test(text);

/** The addresses of the parts that a document names. */
const partsIn = (text: string): string[] => text.match(/[\w./-]+\?d=[\w-]{43}/g) ?? [];
/** The generic page also names those of screens that it shows one at a time. */
const screensIn = (text: string): string[] =>
  (text.match(/[\w./-]+":"[\w-]{43}/g) ?? []).map((part) => part.replace('":"', '?d='));

/** Keeps a document as its text: an answer remembers its whole address, in which there may be a session. */
export async function keepPage(page: string, text: string, { headers }: Response): Promise<void> {
  if (partsIn(text).length) await keep(page, new Response(text, { headers }));
}

/** The document that is kept, if it can be read to its end. Else the page would stay white. */
export async function findPage(page: string): Promise<Response | undefined> {
  const kept = await find(page);
  const text = await textIn(kept);
  return isWhole(text) ? new Response(text, kept) : undefined;
}

/** Who may show the page within his own. The site says so beside the document, and may change it alone. */
const framersIn = ({ headers }: Response) => headers.get('Content-Security-Policy');

/**
 * Asks the site for a document, which takes the place of the one that is kept as soon as all that it names is there.
 * Resolves with whether it is another one.
 */
export async function renew(
  page: string,
  address = page,
  cache: RequestCache = 'no-cache',
): Promise<boolean> {
  const answer = await fetch(address, { cache, redirect: 'manual' });
  if (answer.status >= 500) throw new Error(`The site has no answer for ${page}.`);
  const text = answer.ok ? await answer.text() : '';
  const known = await findPage(page);
  const before = await textIn(known);
  if (text === before && (!known || framersIn(known) === framersIn(answer))) return false;
  if (text && !isWhole(text)) throw new Error(`${page} was cut off.`);

  const parts = partsIn(text);
  // It is gone, leads elsewhere, or is of a package from before there were digests.
  if (!parts.length) return drop([page]).then(() => true);
  const kept = await keptKeys();
  const whole = (part: string) => new URL(part, page).href;
  const isKept = (part: string) => kept.includes(keyOf(whole(part)) ?? '');
  const fileOf = (part: string) => part.replace(/\?.*/, '');
  const opened = screensIn(before).filter(isKept).map(fileOf);
  const screens = screensIn(text).filter((part) => opened.includes(fileOf(part)));
  const missing = [...parts, ...screens].filter((part) => !isKept(part));
  await Promise.all(missing.map((part) => take(whole(part))));
  await keepPage(page, text, answer);
  return true;
}

/** Fetches a part or a picture, and keeps it. */
export const take = async (address: string, how?: RequestInit) =>
  keep(keyOf(address) ?? address, await load(address, how));

/** Pictures have the same names in every release. Parts go when nothing names them any more: the shell names some, too. */
export async function tidy(): Promise<void> {
  const kept = await keptKeys();
  const texts = await Promise.all(kept.filter((key) => !isPicture(key)).map(textOf));
  const named = texts.join('\n');
  const isNeeded = (key: string) => {
    const digest = /[\w-]{43}$/.exec(key)?.[0];
    return !isPicture(key) && (!digest || named.includes(digest));
  };
  await drop(kept.filter((key) => !isNeeded(key)));
}
