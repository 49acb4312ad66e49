import { readdir } from 'node:fs/promises';
import { basename, dirname, resolve } from 'node:path';
import {
  type BuildOptions as EsbuildOptions,
  build as esbuild,
  type Metafile,
  type OutputFile,
  type Plugin,
} from 'esbuild';
import { libraryFile, logicFile, shellFile } from '../src/shell/loader';
import type { BuildOptions } from './build';
import type { Logic } from './logics';

const root = resolve(import.meta.dirname, '..');

/** Packages that all pages share with the shell, and where its global `Shell` keeps them. */
const packages: Record<string, string> = {
  preact: '$preact',
  'preact/hooks': '$hooks',
  'preact/jsx-runtime': '$jsx',
  '@preact/signals': '$signals',
};

function common({ edition, local, minify }: BuildOptions): EsbuildOptions {
  return {
    absWorkingDir: root,
    bundle: true,
    write: false,
    outdir: 'package',
    format: 'iife',
    target: 'es2018',
    charset: 'utf8',
    minify,
    sourcemap: !minify && 'linked',
    legalComments: 'none',
    logLevel: 'silent',
    jsx: 'automatic',
    jsxImportSource: 'preact',
    // Styles reach the page through its stylesheet.
    loader: { '.css': 'empty' },
    define: { EDITION: String(edition), LOCAL: String(local) },
  };
}

export interface Scripts {
  files: Map<string, Uint8Array>;
  /** The modules of the pages, with what each of them imports. */
  graph: Metafile['inputs'];
}

export async function buildScripts(logics: Logic[], key: string, options: BuildOptions): Promise<Scripts> {
  const modules = new Map(Object.entries(packages));
  const pages = await esbuild({
    ...common(options),
    write: false,
    metafile: true,
    entryPoints: logics.map((logic) => ({ in: logic.file, out: logicFile(logic).replace(/\.js$/, '') })),
    plugins: [takeFromShell(modules)],
  });
  const base = common(options);
  const shell = await esbuild({
    ...base,
    write: false,
    define: { ...base.define, PUBLIC_KEY: JSON.stringify(key) },
    stdin: { contents: shellEntry(modules), resolveDir: root, sourcefile: 'shell' },
    globalName: 'Shell',
    alias: { tenant: `./src/shell/tenants/${options.tenant}.ts`, shell: './src/shell/index.ts' },
  });
  const start = resolve(root, 'package').length + 1;
  const outputs = [...pages.outputFiles, ...(await buildLibraries(modules, options))];
  const files = new Map(outputs.map(({ path, contents }) => [path.slice(start), contents]));
  for (const { contents } of shell.outputFiles) files.set(shellFile, contents);
  return { files, graph: pages.metafile.inputs };
}

/** What is too heavy for every page: `src/libraries/<name>.ts` is a script of its own, which pages load when needed. */
async function buildLibraries(modules: Map<string, string>, options: BuildOptions): Promise<OutputFile[]> {
  const files = await readdir(resolve(root, 'src/libraries'));
  const built = files.map((file) => {
    const name = basename(file, '.ts');
    return esbuild({
      ...common(options),
      write: false,
      entryPoints: [{ in: `./src/libraries/${file}`, out: libraryFile(name).replace(/\.js$/, '') }],
      globalName: `Library.${name}`,
      plugins: [takeFromShell(modules)],
    });
  });
  return (await Promise.all(built)).flatMap(({ outputFiles }) => outputFiles);
}

const shellEntry = (modules: Map<string, string>) =>
  ["export * from './src/shell/index.ts';"]
    .concat([...modules].map(([path, name]) => `export * as ${name} from ${JSON.stringify(path)};`))
    .join('\n');

/**
 * Resolves 'shell' and the packages above to the one copy that the shell holds. So it does with a module of the shell
 * that a page imports by its path, as plain modules do that also run in Node: a second copy would have a state of
 * its own, such as another member's discount. What is found on the way is added to `modules`.
 */
const takeFromShell = (modules: Map<string, string>): Plugin => ({
  name: 'shell',
  setup({ onResolve, onLoad }) {
    onResolve({ filter: /^(shell|preact(\/.+)?|@preact\/signals)$/ }, ({ path }) => ({
      path,
      namespace: 'shell',
    }));
    onResolve({ filter: /^\.\.?\/.*shell\/[^/]+$/ }, ({ path, resolveDir }) => {
      const file = resolve(resolveDir, path);
      if (dirname(file) !== resolve(root, 'src/shell') || file.endsWith('.css')) return;
      modules.set(file, `$${basename(file).replace(/\W/g, '_')}`);
      return { path: file, namespace: 'shell' };
    });
    onLoad({ filter: /./, namespace: 'shell' }, ({ path }) => {
      const name = modules.get(path);
      return { contents: `module.exports = Shell${name ? `.${name}` : ''}` };
    });
  },
});
