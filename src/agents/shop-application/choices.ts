import { askSome, find_dictionary } from 'shell';
import { type Column, type ColumnNode, columnTree } from '../../catalogue/columns';
import { type Needed, needed } from '../../ui/waiting/needed';

/** The malls in which a shop can publish its goods. */
export const malls = needed(() => askSome<{ id: number; title: string }>('mall/find_mall'));

const columns = new Map<string, Needed<ColumnNode[]>>();

/** The columns of one of them; 0 leaves it to the mall which that is. */
export function columnsOf(mall: string): Needed<ColumnNode[]> {
  const question = { column_type: 2, pay_source_mall: mall };
  const found =
    columns.get(mall) ??
    needed(async () => columnTree(await askSome<Column>('common/find_column', question)));
  columns.set(mall, found);
  return found;
}

/** What a shop can promise its customers. Companies find it among the mall's rules, whose text is the comment. */
export const promisesOf = (dictionary: number) =>
  needed(async () => {
    const entries = await find_dictionary(dictionary, 0, 50);
    const promises = entries.filter(({ comment }) => !comment);
    return promises.length ? promises : entries;
  });

export const idsIn = (list: string): number[] => list.split(',').filter(Boolean).map(Number);
