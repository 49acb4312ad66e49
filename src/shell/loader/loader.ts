import { debuggerMarker, runtimeMarker } from '../../platform/runtime';
import { parseQuery } from '../addresses/query';

/** What is special about a page, for the build and for the loader at the end of its head. */
export interface PageRow {
  /** The folder of the page's own address below the package: empty, or `alliance/`. */
  folder: string;
  /** The key of the page's logic, and that of its stylesheet (empty: it has none). */
  logic: string;
  style: string;
  base: BaseRule;
  joiner: '_' | '-';
  /** How references are kept from being cached: by name of the time parameter, by the calendar, or not at all. */
  cache: 'time' | 't' | 'calendar' | 'version';
  /** Whether the page's head links the shared stylesheet, or its loader does. */
  sharedStyle: 'head' | 'loader';
}

/** The form of what is on its way, as `src/shell/screen/outlines/` draws it. */
export type Outline =
  'rows' | 'cards' | 'goods-grid' | 'goods-rows' | 'form' | 'amount' | 'detail' | 'text' | 'code' | 'modules';

/**
 * When a page's code comes from the content origin instead of the package: never; inside the app; there and with
 * `com=1` in the address; there and with any `com`; there and from the day on that the home page moved; always.
 */
export type BaseRule = 'package' | 'runtime' | 'runtime+com' | 'generic' | 'home' | 'content';

const homeMoved = 1604376000000;

export function takesContent(rule: BaseRule, address: string, userAgent: string, now: number): boolean {
  if (rule === 'content') return true;
  const inApp =
    userAgent.toLowerCase().includes(runtimeMarker.toLowerCase()) && !address.includes(debuggerMarker);
  if (!inApp || rule === 'package') return false;
  if (rule === 'runtime+com') return address.includes('com=1');
  if (rule === 'generic') return Boolean(parseQuery(address).com);
  return rule === 'runtime' || now >= homeMoved;
}

export const shellFile = 'js/shell.js';
export const sharedStyleFile = 'css/shared.css';
export const digestsFile = 'digests.txt';

export const libraryFile = (name: string) => `js/library_${name}.js`;

export function logicFile({ folder, logic }: Pick<PageRow, 'folder' | 'logic'>): string {
  return folder ? `${folder}js/${logic}.js` : `js/page_${logic}.js`;
}

export function styleFile({ folder, style, joiner }: Pick<PageRow, 'folder' | 'style' | 'joiner'>): string {
  return folder ? `${folder}css/${style}.css` : `css/page${joiner}${style}.css`;
}

export interface Reference {
  file: string;
  parameter: string;
}

/** The files that a page reads, in their order, each with the parameter that keeps an old copy from being used. */
export function references(page: PageRow, now: number): Reference[] {
  const own = page.cache === 'time' ? `time=${now}` : `t=${now}`;
  const date = new Date(now);
  const month = `${date.getFullYear()}.${twoDigits(date.getMonth() + 1)}`;
  const byCalendar = page.cache === 'calendar';
  const files: Reference[] = [];
  if (page.sharedStyle === 'loader') {
    files.push({ file: sharedStyleFile, parameter: byCalendar ? `m=${month}` : `t=${now}` });
  }
  if (page.style) files.push({ file: styleFile(page), parameter: own });
  files.push({
    file: shellFile,
    parameter: byCalendar ? `d=${month}.${twoDigits(date.getDate())}` : `t=${now}`,
  });
  if (page.logic) files.push({ file: logicFile(page), parameter: own });
  return files;
}

const twoDigits = (n: number) => String(n).padStart(2, '0');
