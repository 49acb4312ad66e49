import { parseQuery } from '../addresses/query';
import {
  digestsFile,
  logicFile,
  type PageRow,
  type Reference,
  references,
  sharedStyleFile,
  styleFile,
  takesContent,
} from './loader';
import { insert } from './loader.begin';
import { type Content, ForeignList, noteRun, readSignedList } from './signed-list';

/** Written in by the build. */
declare const PAGE: PageRow;
/** The parts that the page always has: addresses with digests. */
declare const PARTS: string[];
/**
 * What else the generic page may show: the digests of scripts and styles, by file. Those of pages that have documents of
 * their own are empty, since these name them.
 */
declare const SCREENS: Record<string, string>;
/** Null where no site has code for this package. */
declare const CONTENT: Content | null;
declare const LOCAL: boolean;

/**
 * Runs at the end of a page's head. It fetches the page's styles, the shell and the page's logic, in this order,
 * and lets the shell begin once they are there.
 */
function scriptInit(p: string): void {
  const style = PAGE.base === 'generic' ? styleOf(p) : PAGE.style;
  const files = references({ ...PAGE, logic: p, style }, Date.now());
  // A link in the page's head would hold this script back until the stylesheet is there.
  const linked = PAGE.sharedStyle === 'head' ? [{ file: sharedStyleFile, parameter: '' }] : [];
  const insertAll = (held?: Map<Reference, string>) =>
    insert(
      [...linked, ...files].map((file) => ({
        address: held?.get(file) ?? packaged(file),
        isStyle: file.file.endsWith('.css'),
      })),
    );
  // The build knows the rule, and leaves out of most pages what only the others need.
  if (
    !CONTENT ||
    PAGE.base === 'package' ||
    // That site itself, which the app shows, too.
    CONTENT.origin === location.origin ||
    !takesContent(PAGE.base, location.href, navigator.userAgent, Date.now())
  )
    insertAll();
  else fetchContent(CONTENT, files).then(insertAll, () => insertAll());
}

const styleOf = (p: string) => (styleFile({ ...PAGE, style: p }) in SCREENS ? p : '');

function packaged({ file, parameter }: Reference): string {
  const digest = PAGE.base === 'generic' && SCREENS[file];
  const part = digest ? `${file}?d=${digest}` : PARTS.find((part) => part.includes(`${file}?`));
  return `${part ?? `${file}?`}${parameter && `&${parameter}`}`;
}

/**
 * An origin that did not answer, or holds somebody else's code, is left alone for a while, since every page waits for it
 * before it begins.
 */
const rest = 5 * 60_000;

function isAtRest(): boolean {
  try {
    return Date.now() - Number(localStorage.getItem('contentSilentSince')) < rest;
  } catch {
    return false;
  }
}

function letRest(): void {
  try {
    localStorage.setItem('contentSilentSince', String(Date.now()));
  } catch {
    // Then the next page asks again.
  }
}

/**
 * Fetches the files from the content origin and resolves with where each of them is now. Only what the mall has
 * signed for this package is taken: the origin's list of digests, as `readSignedList` checks it, and of every file what
 * has its digest there. Otherwise it rejects, and the package serves.
 */
function fetchContent(content: Content, files: Reference[]): Promise<Map<Reference, string>> {
  if (isAtRest()) return Promise.reject();
  const origin = LOCAL ? `http://content.${location.host.replace(/^\w+\./, '')}/dist` : content.origin;
  const get = (file: string, signal: AbortSignal, integrity?: string) =>
    fetch(`${origin}/${file}`, { integrity, signal, credentials: 'omit' }).then((answer) => {
      if (!answer.ok) throw new Error(file);
      return answer.text();
    });
  const first = within(5000);
  return get(`${digestsFile}?t=${Date.now()}`, first)
    .then((text) => readSignedList(text, content))
    .then((list) => {
      const { files: digests } = list;
      const take = (file: string, parameter: string, signal: AbortSignal) => {
        const digest = digests[file];
        if (!digest) return Promise.reject(new Error(file));
        return get(`${file}?${parameter}`, signal, digest).then((text) => held(file, text, origin));
      };
      window.codeSource = {
        folder: `${origin}/`,
        script: (file) => take(file, `v=${encodeURIComponent(digests[file] ?? '')}`, within(15_000)),
      };
      const all = files.map((file) =>
        take(file.file, file.parameter, first).then((address) => [file, address] as const),
      );
      return Promise.all(all).then((addresses) => {
        noteRun(list);
        return new Map(addresses);
      });
    })
    .catch((reason) => {
      delete window.codeSource;
      // No answer, none in time, or somebody else's.
      if (first.aborted || reason instanceof TypeError || reason instanceof ForeignList) letRest();
      throw reason;
    });
}

function within(time: number): AbortSignal {
  const waiting = new AbortController();
  setTimeout(() => waiting.abort(), time);
  return waiting.signal;
}

/** The checked text itself is what runs; a second request could bring another. */
function held(file: string, text: string, origin: string): string {
  const isStyle = file.endsWith('.css');
  const whole = (_: string, start: string, path: string) => start + new URL(path, `${origin}/${file}`).href;
  const own = isStyle ? text.replace(/(url\(["']?)(\.\.?\/[^"')]+)/g, whole) : text;
  return URL.createObjectURL(new Blob([own], { type: isStyle ? 'text/css' : 'text/javascript' }));
}

const isScreen = (logic: string) => logicFile({ ...PAGE, logic }) in SCREENS;

const asked = parseQuery(location.href).p ?? '';
// The document knows in which form each of its screens is awaited.
if (PAGE.base === 'generic') document.documentElement.dataset.screen = asked;
scriptInit(PAGE.base === 'generic' ? (isScreen(asked) ? asked : '') : PAGE.logic);
