// Records the short videos, and the film of the shop that is always on the air, as a phone would:
// `node build/run.mjs mall/films/record.ts`, or only some of them, `… record.ts kitchen honey`.
import { writeFile } from 'node:fs/promises';
import { build } from 'esbuild';
import { chromium } from '../../test/browser';
import { startMall } from '../server';
import { scenes } from './scenes';

/**
 * Runs in the browser, bundled from this text. The cover is drawn at 0.1 seconds and taken before
 * the recording starts. Frames follow the clock, not a count, so a slow frame doesn't stretch the
 * film. The half second after end() leaves time for the last pieces to arrive. The bytes go back
 * as a plain array, because the result has to be serialised on its way to Node.
 */
const script = `
import { record } from './phone/recorder';
import * as kitchen from './phone/scene';
import * as films from './mall/films/scenes';
window.film = async (files, name) => {
  const scene = films.scenes[name];
  const { width, height } = scene ? films.sizeOf(scene) : kitchen;
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const draw = await (scene ? films.loadScene(files, scene) : kitchen.loadScene(files));
  const context = canvas.getContext('2d');
  draw(context, 0.1);
  const cover = canvas.toDataURL('image/jpeg', 0.7);
  const start = performance.now();
  const drawing = setInterval(() => draw(context, (performance.now() - start) / 1000), 60);
  const pieces = [];
  const end = record(canvas, (piece) => pieces.push(piece));
  await new Promise((done) => setTimeout(done, (scene ? films.seconds : 16) * 1000));
  end();
  await new Promise((done) => setTimeout(done, 500));
  clearInterval(drawing);
  const bytes = new Uint8Array(await new Blob(pieces).arrayBuffer());
  return { bytes: Array.from(bytes), cover: cover.replace(/.*,/, '') };
};`;

/**
 * Imports in the script resolve from the working directory, so this has to be started at the root
 * of the project. The bundle stays in memory.
 */
const { outputFiles } = await build({
  stdin: { contents: script, resolveDir: '.' },
  bundle: true,
  write: false,
  format: 'iife',
});
const [mall, browser] = await Promise.all([startMall(), chromium()]);
const page = await browser.newPage();
await page.addScriptTag({ content: outputFiles[0]?.text ?? '' });

type Filming = (files: string, name: string) => Promise<{ bytes: number[]; cover: string }>;
const asked = process.argv.slice(2);
for (const name of asked.length ? asked : ['kitchen', ...Object.keys(scenes)]) {
  // This function runs inside the page and can't see Node's variables, so the address and the name
  // are handed over as its argument.
  const { bytes, cover } = await page.evaluate(
    ([files, name]) => (window as unknown as { film: Filming }).film(files, name),
    [mall.mall.files, name] as const,
  );
  await writeFile(new URL(`${name}.mp4`, import.meta.url), Buffer.from(bytes));
  await writeFile(new URL(`${name}.jpg`, import.meta.url), Buffer.from(cover, 'base64'));
}
// An open browser or server would keep the process from ending.
await Promise.all([browser.close(), mall.close()]);
