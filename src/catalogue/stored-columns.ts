import { askSome, paySourceMall, stored } from 'shell';
import { type Column, type ColumnNode, columnsQuestion, columnTree, freshColumns } from './columns';

const storedAs = `sortListData_${paySourceMall}` as const;

/** The departments, from the phone where they are less than `freshFor` ms old. */
export async function findDepartments(freshFor: number): Promise<ColumnNode[]> {
  const fresh = freshColumns(stored.record(storedAs), Date.now(), freshFor);
  if (fresh) return fresh;
  return keepDepartments(await askSome<Column>(...columnsQuestion(paySourceMall)));
}

/** Whoever has asked for all columns spares the category pages the question. */
export function keepDepartments(columns: Column[]): ColumnNode[] {
  const data = columnTree(columns);
  stored.set(storedAs, { time: Date.now(), data });
  return data;
}
