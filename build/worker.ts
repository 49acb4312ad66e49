import { resolve } from 'node:path';
import { build as esbuild } from 'esbuild';
import type { BuildOptions } from './build';

/** What most visitors open after their first page: the categories, one of them, a product and the cart. */
const next = ['index', 'sort', 'sortProductListShow', 'goodDetails', 'cart'];

/** The worker with which browsers keep the package's files, or one that takes it away again. */
export async function buildWorker({ keepsFiles, minify }: BuildOptions): Promise<Uint8Array> {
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
    define: { NEXT: JSON.stringify(next.map((name) => `${name}.html`)) },
  });
  return outputFiles[0]?.contents ?? new Uint8Array();
}
