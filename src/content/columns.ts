import type { ArticleColumn } from './articles';

/** A column that a visitor may see, with its parts. Those that are not for him are locked. */
export interface ShownColumn extends ArticleColumn {
  parts: (ArticleColumn & { isLocked: boolean })[];
}

/** Whether a column is for everybody, or for a member of this level. A guest has none. */
export function isOpenTo({ star_ids }: Pick<ArticleColumn, 'star_ids'>, star?: number | string): boolean {
  const levels = star_ids.split(',');
  return levels.includes('0') || (star !== undefined && levels.includes(String(star)));
}

/** The columns for this visitor, each with its parts, in the mall's order. */
export function shownColumns(columns: ArticleColumn[], star?: number | string): ShownColumn[] {
  return columns
    .filter((column) => column.fid === 0 && isOpenTo(column, star))
    .map((column) => ({
      ...column,
      parts: columns
        .filter(({ fid }) => fid === column.id)
        .map((part) => ({ ...part, isLocked: !isOpenTo(part, star) })),
    }));
}

/** What the address of the page asks for: a column by its place or number, and a part of it. */
export interface Wanted {
  tab?: string;
  subtab?: string;
  id?: string;
  sid?: string;
}

/**
 * The column that is in front at first, and the parts that are chosen in the columns, by the numbers of both. What is
 * not there, or locked, is not chosen.
 */
export function startOf(columns: ShownColumn[], { tab, subtab, id, sid }: Wanted) {
  const named = id ? columns.findIndex((column) => String(column.id) === id) : -1;
  const place = named >= 0 ? named : Math.floor(Number(tab)) || 0;
  const start = columns[place] ? place : 0;
  const part = id
    ? columns.flatMap(({ parts }) => parts).find((one) => String(one.id) === sid)
    : columns[start]?.parts[Number(subtab) - 1];
  const parts: Record<number, number> = part && !part.isLocked ? { [part.fid]: part.id } : {};
  return { start, parts };
}
