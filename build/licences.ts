import { readdir, readFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';

const root = resolve(import.meta.dirname, '..');

/** The licences of all libraries whose code is in the package, which they ask for. Few of them say so in their code. */
export async function licences(): Promise<Buffer> {
  const { packages } = JSON.parse(await readFile(join(root, 'package-lock.json'), 'utf8'));
  const locked = Object.entries<{ version: string; dev?: true; optional?: true }>(packages);
  const texts = locked.map(async ([path, { version, dev, optional }]) => {
    // The first entry is this project; what is optional are types.
    if (!path || dev || optional) return [];
    const name = path.replace(/.*node_modules\//, '');
    const files = (await readdir(join(root, path))).filter((file) =>
      /^(licen[cs]e|notice|copying)/i.test(file),
    );
    if (!files.length) throw new Error(`${name} has no licence file: see whether the package may carry it.`);
    const read = files.map((file) => readFile(join(root, path, file), 'utf8'));
    return [`${name} ${version}\n\n${(await Promise.all(read)).map((text) => text.trim()).join('\n\n')}\n`];
  });
  return Buffer.from((await Promise.all(texts)).flat().join(`\n${'-'.repeat(80)}\n\n`));
}
