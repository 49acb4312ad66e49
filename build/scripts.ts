import { readdir } from 'node:fs/promises';
import { basename, relative, resolve } from 'node:path';
import { type BuildOptions as EsbuildOptions, build as esbuild, type Metafile, type Plugin } from 'esbuild';
import type { ShellRow } from '../src/pages';
import { libraryFile, logicFile, shellFile } from '../src/shell/loader/loader';
import type { BuildOptions } from './build';
import { digestsOf } from './digests';
import type { Logic } from './logics';

const root = resolve(import.meta.dirname, '..');
const shellFolder = resolve(root, 'src/shell');

/** Packages that all pages share with the shell, and where its global `Shell` keeps them. */
const packages: Record<string, string> = {
  preact: '$preact',
  'preact/hooks': '$hooks',
  'preact/jsx-runtime': '$jsx',
  '@preact/signals': '$signals',
};

function common({ edition, local, minify, tenant, keepsFiles, banner }: BuildOptions): EsbuildOptions {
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
    banner,
    // Styles reach the page through its stylesheet.
    loader: { '.css': 'empty' },
    define: { EDITION: String(edition), LOCAL: String(local), KEEPS_FILES: String(keepsFiles) },
    alias: { tenant: `./src/tenants/${tenant}.ts`, shell: './src/shell/index.ts' },
  };
}

/** What the shell has to know of the package beside its own code. */
export interface ShellFacts {
  /** The public half of the key that signs the mall's packages. */
  key: string;
  pages: Record<string, ShellRow>;
}

export interface Scripts {
  files: Map<string, Uint8Array>;
  /** The modules of the pages, with what each of them imports. */
  graph: Metafile['inputs'];
}

export async function buildScripts(
  logics: Logic[],
  facts: ShellFacts,
  options: BuildOptions,
): Promise<Scripts> {
  const shared = new SharedModules(options);
  const { alias: _, ...ofPages } = common(options);
  const pages = await esbuild({
    ...ofPages,
    write: false,
    metafile: true,
    entryPoints: logics.map((logic) => ({ in: logic.file, out: logicFile(logic).replace(/\.js$/, '') })),
    plugins: [shared.plugin],
  });
  const libraries = await buildLibraries(shared, options);
  const base = common(options);
  const shell = await esbuild({
    ...base,
    write: false,
    define: {
      ...base.define,
      PUBLIC_KEY: JSON.stringify(facts.key),
      PAGES: JSON.stringify(facts.pages),
      LIBRARIES: JSON.stringify(Object.fromEntries(digestsOf(libraries))),
    },
    stdin: { contents: shared.shellEntry(), resolveDir: root, sourcefile: 'shell' },
    globalName: 'Shell',
  });
  const start = resolve(root, 'package').length + 1;
  const files = new Map<string, Uint8Array>(libraries);
  for (const { path, contents } of pages.outputFiles) files.set(path.slice(start), contents);
  for (const { contents } of shell.outputFiles) files.set(shellFile, contents);
  return { files, graph: pages.metafile.inputs };
}

/**
 * What is too heavy for every page: `src/libraries/<name>.ts` is a script of its own, which pages load when needed. It
 * brings its styles along.
 */
async function buildLibraries({ plugin }: SharedModules, options: BuildOptions): Promise<Library[]> {
  const { alias: _, ...ofPages } = common(options);
  const files = await readdir(resolve(root, 'src/libraries'));
  const built = files.map(async (file) => {
    const name = basename(file, '.ts');
    const { outputFiles } = await esbuild({
      ...ofPages,
      write: false,
      sourcemap: false,
      entryPoints: [{ in: `./src/libraries/${file}`, out: libraryFile(name).replace(/\.js$/, '') }],
      globalName: `Library.${name}`,
      loader: {},
      external: ['*.png'],
      plugins: [plugin],
    });
    const textOf = (ending: string) => outputFiles.find(({ path }) => path.endsWith(ending))?.text ?? '';
    const styles = textOf('.css');
    return [libraryFile(name), Buffer.from((styles && withStyles(styles)) + textOf('.js'))] as const;
  });
  return Promise.all(built);
}

type Library = readonly [path: string, contents: Uint8Array];

/** The page's own styles come after them, and so may differ. */
const withStyles = (styles: string) =>
  `{const s=document.createElement('style');s.textContent=${JSON.stringify(styles)};document.head.prepend(s)}\n`;

/**
 * What pages take from the one copy that the shell holds: 'shell' itself, the packages above, and every module of the
 * shell that a page imports by its path, as plain modules do that also run in Node. A second copy would have a state
 * of its own, such as another member's discount.
 */
class SharedModules {
  /** Where the global `Shell` keeps each module, by package name or file. */
  private readonly names = new Map(Object.entries(packages));
  private readonly contents = new Map<string, Promise<string>>();

  constructor(private readonly options: BuildOptions) {}

  readonly plugin: Plugin = {
    name: 'shell',
    setup: ({ onResolve, onLoad }) => {
      onResolve({ filter: /^(shell|preact(\/.+)?|@preact\/signals)$/ }, ({ path }) => ({
        path,
        namespace: 'shell',
        sideEffects: false,
      }));
      onResolve({ filter: /^\.\.?\/(.*\/)?shell\// }, ({ path, resolveDir }) => {
        const file = resolve(resolveDir, path);
        if (!file.startsWith(`${shellFolder}/`) || file.endsWith('.css')) return;
        this.names.set(file, `$${relative(shellFolder, file).replace(/\W/g, '_')}`);
        return { path: file, namespace: 'shell', sideEffects: false };
      });
      onLoad({ filter: /./, namespace: 'shell' }, async ({ path }) => {
        const written = this.contents.get(path) ?? this.write(path);
        this.contents.set(path, written);
        return { contents: await written };
      });
    },
  };

  /** The shell's own script offers all that has been asked for by then. */
  shellEntry(): string {
    const shared = [...this.names].map(([path, name]) => `export * as ${name} from ${JSON.stringify(path)};`);
    return ["export * from './src/shell/index.ts';", ...shared].join('\n');
  }

  /**
   * A module with the same exports, each read from `Shell` where a page uses it. They are read once: what changes
   * while a page lives is a signal or a function.
   */
  private async write(path: string): Promise<string> {
    const name = this.names.get(path);
    const exported = await this.exportsOf(path);
    return [
      `const take = (name) => Shell${name ? `.${name}` : ''}[name];`,
      ...exported.map((one) => `export const ${one} = /* @__PURE__ */ take('${one}');`),
    ].join('\n');
  }

  private async exportsOf(path: string): Promise<string[]> {
    const { metafile } = await esbuild({
      ...common(this.options),
      format: 'esm',
      sourcemap: false,
      metafile: true,
      stdin: { contents: `export * from ${JSON.stringify(path)};`, resolveDir: root },
    });
    return Object.values(metafile.outputs).flatMap((output) => output.exports);
  }
}
