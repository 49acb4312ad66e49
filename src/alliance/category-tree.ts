import type { Category } from './records';

export interface CategoryNode extends Category {
  children: CategoryNode[];
}

/** How far categories have parts of their own. */
const depth = 3;

/** The main categories with their parts, in the mall's order. What is hidden hides its parts as well. */
export function treeOf(list: readonly Category[], fid = 0, level = 1): CategoryNode[] {
  if (level > depth) return [];
  return list
    .filter((category) => Number(category.fid) === fid && Number(category.state) === 1)
    .map((category) => ({ ...category, children: treeOf(list, Number(category.id), level + 1) }));
}
