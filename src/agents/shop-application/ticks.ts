import type { ColumnNode } from '../../catalogue/columns';

/** Ticks or unticks a column. A department goes with its parts: it is ticked when all of them are. */
export function tick(tree: ColumnNode[], ticked: readonly number[], id: number): number[] {
  const department = tree.find((one) => one.id === id || one.children.some((part) => part.id === id));
  if (!department) return [...ticked];
  const parts = department.children.map((part) => part.id);
  const isOn = !ticked.includes(id);
  const turned = id === department.id ? [id, ...parts] : [id];
  const others = ticked.filter((one) => !turned.includes(one) && one !== department.id);
  const now = isOn ? [...others, ...turned] : others;
  const isWhole = id === department.id ? isOn : parts.every((part) => now.includes(part));
  return isWhole && !now.includes(department.id) ? [...now, department.id] : now;
}

/** The ticked columns as the shop's page lists them: each department before its parts. */
export const tickedIn = (tree: ColumnNode[], ticked: readonly number[]): ColumnNode[] =>
  tree.flatMap((department) => [department, ...department.children]).filter(({ id }) => ticked.includes(id));
