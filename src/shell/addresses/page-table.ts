import type { ShellRow } from '../../pages';
import type { PageAddress } from './addresses';
import { parseQuery } from './query';

/** Written in by the build, from `src/pages.ts`. */
declare const PAGES: Record<string, ShellRow>;

const rows = new Map(Object.entries(PAGES));

/** Whether there is a document of this name. */
export const isPage = (key: string) => rows.has(key) && !rows.get(key)?.screen;

/** What is special about a page. The generic page is as open as what it shows. */
export function rowOf({ key, query }: PageAddress): ShellRow {
  const shown = key === 'pubIndex' && parseQuery(`?${query}`).p;
  return rows.get(shown || key) ?? {};
}

/** The pages that the tab bar leads to. */
export const tabs = [...rows].filter(([, { tab }]) => tab);
