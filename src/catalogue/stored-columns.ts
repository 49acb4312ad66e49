import { askSome, paySourceMall, stored } from 'shell';
import { type Column, type ColumnNode, columnTree, freshColumns } from './columns';

const storedAs = `sortListData_${paySourceMall}` as const;

/** The departments, from the phone where they are less than `freshFor` ms old. */
export async function findDepartments(freshFor: number): Promise<ColumnNode[]> {
  const fresh = freshColumns(stored.record(storedAs), Date.now(), freshFor);
  if (fresh) return fresh;
  const question = { column_type: 2, pay_source_mall: paySourceMall };
  const data = columnTree(await askSome<Column>('common/find_column', question));
  stored.set(storedAs, { time: Date.now(), data });
  return data;
}
