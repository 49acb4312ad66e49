import type { ShareTexts } from '../shell/server/records';

/** A column of goods: a department of the mall, or a part of one. */
export interface Column extends ShareTexts {
  id: number;
  /** The department that it is a part of, and its name; 0 for a department itself. */
  column_fid: number;
  fid_name: string;
  column_name: string;
  image: string;
  column_url: string;
  /** 1: stands on the category pages. */
  is_column: number;
  is_sy_column: number;
  /** 2: its goods are flash sales. */
  type: number;
  /** 1: its goods stand two a row. */
  display: number;
}

/** What the mall is asked for all columns of goods, or for the parts of a department; 0: for the departments. */
export const columnsQuestion = (pay_source_mall: number, column_fid?: string | number) =>
  ['common/find_column', { column_type: 2, column_fid, pay_source_mall }] as const;

/** What it is asked for the goods of a column, beside which of them. */
export const goodsQuestion = (column_id: number) =>
  ['common/find_column_product', { column_id, stauts: 1 }] as const;

/** A column as the category pages keep it. */
export interface ColumnNode {
  label: string;
  id: number;
  image: string;
  url: string;
  children: ColumnNode[];
  fid: number;
  is_column: number;
  is_sy_column: number;
}

/** The departments with their parts. What lies deeper is left out; what is hidden stays in. */
export function columnTree(columns: Column[]): ColumnNode[] {
  const partsOf = (id: number) => columns.filter(({ column_fid }) => Number(column_fid) === Number(id));
  return partsOf(0).map((department) =>
    nodeOf(
      department,
      partsOf(department.id).map((part) => nodeOf(part)),
    ),
  );
}

function nodeOf(column: Column, children: ColumnNode[] = []): ColumnNode {
  const { column_name: label, id, image, column_url: url, column_fid: fid, is_column, is_sy_column } = column;
  return { label, id, image, url, children, fid, is_column, is_sy_column };
}

export const isShown = ({ is_column }: Pick<Column, 'is_column'>) => Number(is_column) === 1;

/** The tree as it is stored, under one key for each edition. */
export interface StoredColumns {
  /** When the mall sent it, in milliseconds. */
  time: number;
  data: ColumnNode[];
}

/** How long the category page does with the same tree, in ms. */
export const categoriesLast = 36 * 60_000;

/** The tree, where it was stored less than `freshFor` ms ago. */
export function freshColumns(
  stored: Partial<StoredColumns> | null,
  now: number,
  freshFor: number,
): ColumnNode[] | null {
  if (!Array.isArray(stored?.data) || typeof stored.time !== 'number') return null;
  return now - stored.time < freshFor ? stored.data : null;
}
