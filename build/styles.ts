import { readdir, readFile } from 'node:fs/promises';
import { join, relative, resolve } from 'node:path';
import { build as esbuild } from 'esbuild';
import { sharedStyleFile, styleFile } from '../src/shell/loader';
import { pageRows } from '../src/shell/pages';
import type { BuildOptions } from './build';
import { findInRooms, type Logic } from './logics';
import type { Scripts } from './scripts';

const root = resolve(import.meta.dirname, '..');

/**
 * The shared stylesheet, and one for every style key: the styles of the components on its pages, then its own. A
 * page that the generic page can open has one under its logic key too.
 */
export async function buildStyles(logics: Logic[], graph: Scripts['graph'], { minify }: BuildOptions) {
  const own = await findInRooms('.css');
  const sheets = new Map<string, Set<string>>([
    [sharedStyleFile, new Set([join(root, 'src/shell/shared.css')])],
  ]);
  const generic = logics
    .filter(({ folder }) => !folder)
    .map((logic) => ({ ...logic, style: logic.logic, joiner: '_' as const }));
  const rows = [...Object.values(pageRows).filter(({ style }) => style), ...generic];
  const sheetOf = (row: (typeof rows)[number]) => {
    const file = styleFile(row);
    const sheet = sheets.get(file) ?? new Set();
    return sheets.set(file, sheet) && sheet;
  };
  for (const row of rows) {
    const logic = logics.find(({ folder, logic }) => folder === row.folder && logic === row.logic);
    if (logic)
      for (const file of stylesOf(relative(root, logic.file), graph)) sheetOf(row).add(join(root, file));
  }
  for (const row of rows) {
    const file = own.get(row.folder + row.style);
    if (!file) continue;
    sheetOf(row).delete(file);
    sheetOf(row).add(file);
  }

  const { outputFiles } = await esbuild({
    absWorkingDir: root,
    bundle: true,
    write: false,
    outdir: 'package',
    outbase: 'src',
    assetNames: '[dir]/[name]',
    charset: 'utf8',
    target: ['chrome64', 'safari12'],
    minify,
    legalComments: 'none',
    logLevel: 'silent',
    loader: {
      '.png': 'file',
      '.jpg': 'file',
      '.svg': 'file',
      '.webp': 'file',
      '.gif': 'file',
      '.woff2': 'file',
    },
    entryPoints: [...sheets]
      .filter(([, parts]) => parts.size)
      .map(([file]) => ({ in: `sheet:${file}`, out: file.replace(/\.css$/, '') })),
    plugins: [
      {
        name: 'sheets',
        setup({ onResolve, onLoad }) {
          onResolve({ filter: /^sheet:/ }, ({ path }) => ({ path: path.slice(6), namespace: 'sheet' }));
          onLoad({ filter: /./, namespace: 'sheet' }, ({ path }) => ({
            contents: [...(sheets.get(path) ?? [])]
              .map((part) => `@import ${JSON.stringify(part)};`)
              .join('\n'),
            loader: 'css',
            resolveDir: root,
          }));
        },
      },
    ],
  });
  const start = resolve(root, 'package').length + 1;
  const files = outputFiles.map(({ path, contents }) => [path.slice(start), contents] as const);
  return { files: new Map(files.filter(([path]) => path.endsWith('.css'))), pictures: await pictures() };
}

/** The style files that a module and what it imports ask for, in the order of the imports. */
function stylesOf(file: string, graph: Scripts['graph'], seen = new Set<string>()): string[] {
  if (seen.has(file)) return [];
  seen.add(file);
  if (file.endsWith('.css')) return [file];
  return (graph[file]?.imports ?? []).flatMap(({ path }) => stylesOf(path, graph, seen));
}

async function pictures(): Promise<Map<string, Uint8Array>> {
  const folder = join(root, 'src/assets');
  const entries = await readdir(folder, { recursive: true, withFileTypes: true }).catch(() => []);
  const paths = entries.filter((entry) => entry.isFile()).map((entry) => join(entry.parentPath, entry.name));
  const read = paths.map(async (path) => [`assets/${relative(folder, path)}`, await readFile(path)] as const);
  return new Map(await Promise.all(read));
}
