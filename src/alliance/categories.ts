import { askList } from 'shell';
import { needed } from '../ui/waiting/needed';
import { treeOf } from './category-tree';
import type { Category } from './records';

/** The categories of merchants. */
export const categories = needed(async () =>
  treeOf(await askList<Category>('alliancesClassification/select')),
);
