// Records the film of the shop that is always on the air, as a phone would: `node build/run.mjs mall/films/record.ts`.
import { writeFile } from 'node:fs/promises';
import { build } from 'esbuild';
import { chromium } from '../../test/browser';
import { startMall } from '../server';

const seconds = 16;

const script = `
import { record } from './phone/recorder';
import { height, loadScene, width } from './phone/scene';
window.film = async (files, seconds) => {
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const context = canvas.getContext('2d');
  const draw = await loadScene(files);
  const start = performance.now();
  setInterval(() => draw(context, (performance.now() - start) / 1000), 60);
  const pieces = [];
  const end = record(canvas, (piece) => pieces.push(piece));
  await new Promise((done) => setTimeout(done, seconds * 1000));
  end();
  await new Promise((done) => setTimeout(done, 500));
  const bytes = new Uint8Array(await new Blob(pieces).arrayBuffer());
  return Array.from(bytes);
};`;

const { outputFiles } = await build({
  stdin: { contents: script, resolveDir: '.' },
  bundle: true,
  write: false,
  format: 'iife',
});
const [mall, browser] = await Promise.all([startMall(), chromium()]);
const page = await browser.newPage();
await page.addScriptTag({ content: outputFiles[0]?.text ?? '' });
const film = 'film' as never as (files: string, seconds: number) => Promise<number[]>;
const bytes = await page.evaluate(
  ([files, seconds]) => (window as unknown as { film: typeof film }).film(files, seconds),
  [mall.mall.files, seconds] as const,
);
await writeFile(new URL('kitchen.mp4', import.meta.url), Buffer.from(bytes));
await Promise.all([browser.close(), mall.close()]);
