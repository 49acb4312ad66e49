import { askList, ignoreRefusal, paySourceMall, stored } from 'shell';
import { type Column, type ColumnNode, columnTree, freshColumns } from './columns';

const storedAs = `sortListData_${paySourceMall}` as const;

/** The departments, from the phone where they are less than `freshFor` ms old. Null when the mall has sent none. */
export async function findDepartments(freshFor: number): Promise<ColumnNode[] | null> {
  const fresh = freshColumns(stored.record(storedAs), Date.now(), freshFor);
  if (fresh) return fresh;
  const question = { column_type: 2, pay_source_mall: paySourceMall };
  const columns = await askList<Column>('common/find_column', question).catch(ignoreRefusal);
  if (!columns) return null;
  const data = columnTree(columns);
  if (data.length) stored.set(storedAs, { time: Date.now(), data });
  return data;
}
