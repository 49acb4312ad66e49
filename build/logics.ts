import { readdir } from 'node:fs/promises';
import { basename, dirname, join, relative, resolve } from 'node:path';
import { documentRows, screens } from '../src/pages';
import { BuildError } from './build-error';

const source = resolve(import.meta.dirname, '../src');
const noRooms = ['shell', 'ui', 'platform', 'libraries', 'tenants', 'assets', 'documents'];

/** A page's own code, found by its name: `src/<room>/<logic key>.page.tsx`. */
export interface Logic {
  /** As in the page table: the alliance's pages have an address folder of their own. */
  folder: string;
  logic: string;
  file: string;
}

export async function findLogics(): Promise<Logic[]> {
  const found = new Map<string, Logic>();
  for (const file of await findInRooms('.page.tsx')) {
    const folder = basename(dirname(file)) === 'alliance' ? 'alliance/' : '';
    const logic = basename(file, '.page.tsx');
    const other = found.get(folder + logic);
    if (other)
      throw new BuildError(
        `${nameOf(other.file)} and ${nameOf(file)} have the same name, by which pages find them.`,
      );
    found.set(folder + logic, { folder, logic, file });
  }
  const documents = Object.values(documentRows()).filter(({ base }) => base !== 'generic');
  const named = [...documents.map(({ folder, logic }) => folder + logic), ...screens];
  for (const [key, { file }] of found)
    if (!named.includes(key)) throw new BuildError(`${nameOf(file)} needs a row in src/pages.ts.`);
  for (const key of named)
    if (!found.has(key))
      throw new BuildError(`src/pages.ts names ${key}, which has no ${basename(key)}.page.tsx.`);
  return [...found.values()];
}

const nameOf = (file: string) => join('src', relative(source, file));

/** The files of all rooms with this ending. */
export async function findInRooms(ending: string): Promise<string[]> {
  const entries = await readdir(source, { withFileTypes: true });
  const rooms = entries.filter((entry) => entry.isDirectory() && !noRooms.includes(entry.name));
  const found = await Promise.all(
    rooms.map(async ({ name }) => {
      const files = await readdir(join(source, name));
      return files.filter((file) => file.endsWith(ending)).map((file) => join(source, name, file));
    }),
  );
  return found.flat();
}

/**
 * Every page of the page table, and every screen that only the generic page opens: its address within the package, such
 * as `cart.html` or `pubIndex.html?p=purse`.
 */
export function listPages(): string[] {
  const rows = Object.entries(documentRows()).filter(([, { base }]) => base !== 'generic');
  return [...rows.map(([name]) => `${name}.html`), ...screens.map((key) => `pubIndex.html?p=${key}`)];
}
