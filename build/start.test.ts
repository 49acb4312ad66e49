/*
 * Runs the real start command on a temporary copy of the project and watches it through a browser.
 * Each stage edits the copy and builds on what the stage before has left. A wait for a reload or a
 * message is set up before the edit that causes it, or it could miss the event.
 */
import assert from 'node:assert/strict';
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { cp, mkdtemp, readFile, rename, rm, symlink, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { test } from 'node:test';
import { chromium } from '../test/browser';

const root = resolve(import.meta.dirname, '..');

test('npm start follows changes of the mall at the same address, shows a new page, and outlives faults', async (t) => {
  const folder = await mkdtemp(join(tmpdir(), 'mall-copy-'));
  const copied = ['build', 'mall', 'phone', 'src', 'package.json', 'package-lock.json', 'tsconfig.json'];
  for (const name of copied) await cp(join(root, name), join(folder, name), { recursive: true });
  // With the installed packages linked, build/run.mjs finds every version in place and installs
  // nothing.
  await symlink(join(root, 'node_modules'), join(folder, 'node_modules'));
  /** As many editors do, puts a new file in the place of the old one. */
  const greet = async (text: string) => {
    // The draft lies outside src, mall and phone, the folders that the command follows, so only
    // the rename counts as a change.
    const draft = join(folder, 'draft.ts');
    await writeFile(draft, `export const answers = { greeting: () => ${text} };`);
    await rename(draft, join(folder, 'mall/answers/shell/greeting.ts'));
  };
  await greet("'你好'");

  const shop = spawn(process.execPath, ['build/run.mjs', 'build/start.ts', '--port=0'], { cwd: folder });
  const browser = await chromium();
  t.after(async () => {
    await browser.close();
    shop.kill();
    await once(shop, 'exit');
    await rm(folder, { recursive: true });
  });
  const [, port] = await says(shop, /shop\.localhost:(\d+)/);
  const page = await browser.newPage();
  // A busy machine takes its time to build both sites anew.
  page.setDefaultTimeout(180_000);
  const answer = () => page.evaluate(async () => (await (await fetch('/greeting.shtml')).json()).data);
  // A page reloads only when news differs from the first it received, so the stream has to be open
  // before the first edit.
  const waitsForNews = page.waitForResponse(/news\.localhost/);
  await page.goto(`http://shop.localhost:${port}/dist/rule.html`);
  assert.equal(await answer(), '你好');
  await waitsForNews;

  for (const text of ['再见', '晚安']) {
    const isReloaded = page.waitForEvent('load');
    await greet(`'${text}'`);
    await isReloaded;
    assert.equal(await answer(), text);
  }
  // A lone quote is a syntax error: the new mall fails to load before the running one is closed,
  // which goes on answering with the last text.
  await Promise.all([says(shop, /greeting\.ts/), greet("'")]);
  assert.equal(await answer(), '晚安');

  const isReloaded = page.waitForEvent('load');
  const news = `import { ready, show } from 'shell';\nready(() => show(<p>今日上新</p>));`;
  await writeFile(join(folder, 'src/content/news.page.tsx'), news);
  const table = join(folder, 'src/pages.ts');
  const rows = await readFile(table, 'utf8');
  // `$&` puts the matched start of the rule row back after the new row. A build that falls between
  // the two writes fails for want of this row and reloads nothing; the next one succeeds.
  await writeFile(table, rows.replace('  rule: {', '  news: { notLoginPage: true },\n$&'));
  await isReloaded;
  await page.goto(`http://shop.localhost:${port}/dist/news.html`);
  await page.waitForSelector('text=今日上新');

  const tenant = join(folder, 'src/tenants/rivashop.ts');
  const values = await readFile(tenant, 'utf8');
  await Promise.all([
    says(shop, /rivashop\.ts has the bucket "other"/),
    writeFile(tenant, values.replace("bucket: 'rivashop'", "bucket: 'other'")),
  ]);
  // The failed build has replaced nothing, so a reload still finds the news page.
  await page.reload();
  await page.waitForSelector('text=今日上新');
});

/** Waits until a program has written this. */
async function says({ stdout, stderr }: ChildProcess, text: RegExp): Promise<RegExpExecArray> {
  // Output is gathered, since one message may arrive in several pieces; what was written before
  // the call doesn't count.
  let written = '';
  return new Promise((found) => {
    const read = (piece: Buffer) => {
      written += piece;
      const match = text.exec(written);
      if (match) found(match);
    };
    for (const stream of [stdout, stderr]) stream?.on('data', read);
  });
}
