import { readdir } from 'node:fs/promises';
import { basename, join, resolve } from 'node:path';
import { genericKeys, pageRows } from '../src/shell/pages';

const source = resolve(import.meta.dirname, '../src');
const groundFloor = ['shell', 'ui', 'platform', 'assets'];

/** A page's own code, found by its name: `src/<room>/<logic key>.page.tsx`. */
export interface Logic {
  /** As in the page table: the alliance's pages have an address folder of their own. */
  folder: string;
  logic: string;
  file: string;
}

export async function findLogics(): Promise<Logic[]> {
  const found = await findInRooms('.page.tsx');
  return [...found].map(([name, file]) => ({
    folder: name.replace(/[^/]*$/, ''),
    logic: basename(name),
    file,
  }));
}

/** The files of all rooms with this ending, by address folder and name. */
export async function findInRooms(ending: string): Promise<Map<string, string>> {
  const entries = await readdir(source, { withFileTypes: true });
  const rooms = entries.filter((entry) => entry.isDirectory() && !groundFloor.includes(entry.name));
  const found = new Map<string, string>();
  for (const room of rooms) {
    const folder = room.name === 'alliance' ? 'alliance/' : '';
    for (const file of await readdir(join(source, room.name))) {
      if (!file.endsWith(ending)) continue;
      const name = folder + file.slice(0, -ending.length);
      const path = join(source, room.name, file);
      const other = found.get(name);
      if (other) throw new Error(`${other} and ${path} have the same name, by which pages find them.`);
      found.set(name, path);
    }
  }
  return found;
}

export interface Page {
  /** Within the package, such as `cart.html` or `pubIndex.html?p=purse`. */
  address: string;
  /** Whether its logic is there. A page without one shows its placeholder. */
  isBuilt: boolean;
}

/** Every page of the page table, and every screen that only the generic page opens. */
export function listPages(logics: Logic[]): Page[] {
  const built = new Set(logics.map(({ folder, logic }) => folder + logic));
  const rows = Object.entries(pageRows).filter(([, { base }]) => base !== 'generic');
  const named = new Set(rows.map(([, { folder, logic }]) => folder + logic));
  const generic = new Set([...genericKeys, ...built].filter((key) => !named.has(key)));
  return [
    ...rows.map(([name, { folder, logic }]) => ({
      address: `${name}.html`,
      isBuilt: built.has(folder + logic),
    })),
    ...[...generic].map((key) => ({ address: `pubIndex.html?p=${key}`, isBuilt: built.has(key) })),
  ];
}
