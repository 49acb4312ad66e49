import { createHash } from 'node:crypto';
import { resolve } from 'node:path';
import { build as esbuild } from 'esbuild';
import type { DocumentRow } from '../src/pages';
import { logicFile, sharedStyleFile, shellFile, styleFile } from '../src/shell/loader/loader';
import type { BuildOptions } from './build';

/** What most visitors open after their first page: the categories, one of them, a product and the cart. */
const next = ['index', 'sort', 'sortProductListShow', 'goodDetails', 'cart'];

/**
 * The worker with which browsers keep the package's files, or one that takes it away again, and the list by which it
 * knows what has changed.
 */
export async function buildWorker(
  rows: Record<string, DocumentRow>,
  files: Map<string, Uint8Array>,
  built: number,
  { keepsFiles, minify }: BuildOptions,
): Promise<[path: string, contents: Uint8Array][]> {
  const most = next.flatMap((name) => {
    const row = rows[name];
    return row ? [`${name}.html`, styleFile(row), logicFile(row)] : [];
  });
  const needed = [shellFile, sharedStyleFile, ...most].filter((path) => files.has(path));
  const passed = Object.entries(rows).flatMap(([name, row]) => (row.takesSession ? `${name}.html` : []));
  const { outputFiles } = await esbuild({
    absWorkingDir: resolve(import.meta.dirname, '../src/worker'),
    entryPoints: [keepsFiles ? 'keep.ts' : 'clear.ts'],
    bundle: true,
    write: false,
    format: 'iife',
    target: 'es2018',
    charset: 'utf8',
    minify,
    logLevel: 'silent',
    define: { NEXT: JSON.stringify(needed), PASSED: JSON.stringify(passed) },
  });
  return [
    ['worker.js', outputFiles[0]?.contents ?? new Uint8Array()],
    ['files.json', listOf(files, built)],
  ];
}

/** What a package holds and when it was built. The digests are long enough to tell two versions of a file apart. */
export function listOf(files: Map<string, Uint8Array>, built: number): Uint8Array {
  const digests = [...files]
    .filter(([path]) => !path.endsWith('.map'))
    .map(([path, bytes]) => [path, createHash('sha256').update(bytes).digest('base64').slice(0, 16)]);
  return Buffer.from(JSON.stringify({ built, files: Object.fromEntries(digests) }));
}
