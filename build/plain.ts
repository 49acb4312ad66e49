import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { type BuildOptions as EsbuildOptions, build as esbuild } from 'esbuild';

/**
 * The documents of a folder that need nothing of the shop, by their names. Each is one file: the scripts and styles to
 * which it refers in this folder become a part of it.
 */
export async function plainDocuments(folder: string, how: EsbuildOptions): Promise<Map<string, Buffer>> {
  const names = (await readdir(folder)).filter((name) => name.endsWith('.html'));
  const written = names.map(async (name) => [name, await writeDocument(folder, name, how)] as const);
  return new Map(await Promise.all(written));
}

const reference = /<link rel="stylesheet" href="(.+?)">|<script src="(.+?)"><\/script>/g;

async function writeDocument(folder: string, name: string, how: EsbuildOptions): Promise<Buffer> {
  const text = await readFile(join(folder, name), 'utf8');
  const parts = [...text.matchAll(reference)].map(async ([, style, script]) =>
    style
      ? `<style>${await bundle(folder, style, how)}</style>`
      : `<script>${(await bundle(folder, script ?? '', how)).replace(/<(?=\/script|!--)/gi, '\\x3C')}</script>`,
  );
  const inPlace = (await Promise.all(parts)).values();
  return Buffer.from(text.replace(reference, () => inPlace.next().value ?? ''));
}

async function bundle(folder: string, file: string, how: EsbuildOptions): Promise<string> {
  const { outputFiles } = await esbuild({
    absWorkingDir: folder,
    entryPoints: [`./${file}`],
    bundle: true,
    write: false,
    format: 'iife',
    target: file.endsWith('.css') ? ['chrome64', 'safari12'] : 'es2018',
    charset: 'utf8',
    logLevel: 'silent',
    jsx: 'automatic',
    jsxImportSource: 'preact',
    ...how,
  });
  return outputFiles?.[0]?.text.trim() ?? '';
}
