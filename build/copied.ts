import { readdir, readFile } from 'node:fs/promises';
import { join, relative, resolve } from 'node:path';
import { licences } from './licences';

const source = resolve(import.meta.dirname, '../src');

/**
 * What goes into the package as it is: the pictures, documents at the addresses under which pages know them, and the
 * licences of its libraries.
 */
export async function copiedFiles(): Promise<Map<string, Uint8Array>> {
  const files = [...(await filesIn('assets', 'assets/')), ...(await filesIn('documents', ''))];
  return new Map([...files, ['licences.txt', await licences()]]);
}

async function filesIn(name: string, place: string): Promise<Map<string, Uint8Array>> {
  const folder = join(source, name);
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  const paths = entries.filter((entry) => entry.isFile()).map((entry) => join(entry.parentPath, entry.name));
  const read = paths.map(async (path) => [place + relative(folder, path), await readFile(path)] as const);
  return new Map(await Promise.all(read));
}
