import { dirname, join, relative, resolve } from 'node:path';
import { build as esbuild, type Plugin } from 'esbuild';
import { type PageRow, sharedStyleFile, styleFile } from '../src/shell/loader/loader';
import type { BuildOptions } from './build';
import { findInRooms, type Logic } from './logics';
import type { Scripts } from './scripts';

const root = resolve(import.meta.dirname, '..');

/** The stylesheets by their path in the package. */
export async function buildStyles(
  rows: PageRow[],
  logics: Logic[],
  graph: Scripts['graph'],
  { minify, banner }: BuildOptions,
) {
  const sheets = await collectSheets(rows, logics, graph);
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
    banner,
    legalComments: 'none',
    logLevel: 'silent',
    loader: { ...Object.fromEntries(pictureTypes.map((type) => [type, 'file'])), '.outline.svg': 'dataurl' },
    entryPoints: [...sheets.keys()].map((file) => ({ in: file, out: file.replace(/\.css$/, '') })),
    plugins: [readFrom(sheets)],
  });
  const start = resolve(root, 'package').length + 1;
  const files = outputFiles.map(({ path, text }) => [path.slice(start), text] as const);
  const styles = files.filter(([path]) => path.endsWith('.css'));
  return new Map(
    styles.map(([path, text]) => {
      const known = text.replace(/env\((safe-area-inset-(?:top|bottom))[^)]*\)/g, 'var(--$1)');
      return [path, Buffer.from(path === sharedStyleFile ? known + insets : known)];
    }),
  );
}

/**
 * How much of the screen the phone's own corners and bars cover. Browsers before September 2018 don't know `env()`, and
 * drop all that is set with it, such as the room that a page leaves for the bar at its foot.
 */
const insets = `:root{--safe-area-inset-top:0px;--safe-area-inset-bottom:0px}
@supports (top:env(safe-area-inset-top)){:root{
--safe-area-inset-top:env(safe-area-inset-top);
--safe-area-inset-bottom:env(safe-area-inset-bottom)
}}
`;

const pictureTypes = ['.png', '.jpg', '.svg', '.webp', '.gif', '.woff2'];

/**
 * What goes into each stylesheet: the shared styles into one; into that of every style key the styles of the
 * components on its pages, then its own. The generic page looks for a stylesheet under the logic key.
 */
async function collectSheets(
  pages: PageRow[],
  logics: Logic[],
  graph: Scripts['graph'],
): Promise<Map<string, Set<string>>> {
  const own = new Set(await findInRooms('.css'));
  const sheets = new Map([[sharedStyleFile, new Set([join(root, 'src/shell/screen/shared.css')])]]);
  const logicOf = (folder: string, key: string) =>
    logics.find((one) => one.folder === folder && one.logic === key);
  const onGenericPage = logics
    .filter(({ folder }) => !folder)
    .map(({ folder, logic }) => ({ folder, logic, style: logic, joiner: '_' as const }));
  const rows = [...pages, ...onGenericPage].filter(({ style }) => style);
  for (const row of rows) {
    const logic = logicOf(row.folder, row.logic);
    const parts = logic ? stylesOf(relative(root, logic.file), graph).map((file) => join(root, file)) : [];
    const file = styleFile(row);
    sheets.set(file, new Set([...(sheets.get(file) ?? []), ...parts]));
  }
  for (const row of rows) {
    // Beside the page whose styles they are: another room may have a file of the same name.
    const beside = logicOf(row.folder, row.style) ?? logicOf(row.folder, row.logic);
    const file = beside && join(dirname(beside.file), `${row.style}.css`);
    const sheet = sheets.get(styleFile(row));
    if (!file || !own.has(file) || !sheet) continue;
    sheet.delete(file);
    sheet.add(file);
  }
  return new Map([...sheets].filter(([, parts]) => parts.size));
}

const readFrom = (sheets: Map<string, Set<string>>): Plugin => ({
  name: 'sheets',
  setup({ onResolve, onLoad }) {
    onResolve({ filter: /./ }, ({ path, kind }) =>
      kind === 'entry-point' ? { path, namespace: 'sheet' } : undefined,
    );
    onLoad({ filter: /./, namespace: 'sheet' }, ({ path }) => {
      const parts = [...(sheets.get(path) ?? [])].map((part) => `@import ${JSON.stringify(part)};`);
      return { contents: parts.join('\n'), loader: 'css', resolveDir: root };
    });
  },
});

/** The style files that a module and what it imports ask for, in the order of the imports. */
function stylesOf(file: string, graph: Scripts['graph'], seen = new Set<string>()): string[] {
  if (seen.has(file)) return [];
  seen.add(file);
  if (file.endsWith('.css')) return [file];
  return (graph[file]?.imports ?? []).flatMap(({ path }) => stylesOf(path, graph, seen));
}
