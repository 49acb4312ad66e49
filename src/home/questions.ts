import type { HomeColumn } from './records';

/*
 * What the home page asks the mall first, as the arguments of `ask`. A plain file of its own, since the page's head
 * asks the same before the shell is there.
 */

/** What the operator has arranged for a column. The time keeps an earlier answer from being served again. */
export const modulesQuestion = (id: number) => ['common/find_column_css', { id, time: Date.now() }] as const;

export const homeColumns = (columns: HomeColumn[]) =>
  columns.filter((column) => Number(column.column_fid) === 0 && Number(column.is_sy_column) === 1);

/**
 * The tab that the home page starts with: the one that its address asks for by a number, which counts from 1, else the
 * mall's choice. Tabs count from 0.
 */
export function startTab(number: string | undefined, homePage: number, count: number): number {
  const asked = Number.parseInt(number ?? '', 10);
  return Math.min(asked >= 1 ? asked - 1 : homePage, Math.max(count - 1, 0));
}
