/*
 * Builds the camera pages into a local folder and serves them from there. A failure is explained
 * on the console and sets the exit code.
 */
import { mkdir, writeFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import { explain } from '../build/build';
import { plainDocuments } from '../build/plain';

const folder = resolve(import.meta.dirname, '../.local/camera');

try {
  const pages = await plainDocuments(resolve(import.meta.dirname, 'pages'), { minify: false });
  await mkdir(resolve(folder, 'static'), { recursive: true });
  await Promise.all([...pages].map(([name, text]) => writeFile(resolve(folder, 'static', name), text)));
  // `serve.ts` starts on import and names `static` relative to the working folder, so this comes
  // first.
  process.chdir(folder);
  await import('./serve');
} catch (failure) {
  console.error(await explain(failure));
  process.exitCode = 1;
}
