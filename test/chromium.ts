import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { createRequire } from 'node:module';
import { delimiter, dirname, join } from 'node:path';
import { chromium } from 'playwright-core';

/** The first opens pages several times faster than the others, since it has no windows. */
const names = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
];

/** Where Chromium is: what the setting CHROMIUM says, or the first one on PATH. */
export function findChromium(): string | undefined {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  const folders = process.env.PATH?.split(delimiter) ?? [];
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find(existsSync);
}

/**
 * Installs Chromium where there is none: from the system's packages where this process may, else for this user alone.
 * Says what to do where neither works.
 */
export async function provideChromium(): Promise<void> {
  if (findChromium()) return;
  if (process.getuid?.() === 0 && existsSync(apt)) install();
  if (findChromium()) return;
  const program = await fetchChromium().catch((reason: Error) => console.error(reason.message));
  if (program) {
    process.env.CHROMIUM = program;
    return;
  }
  console.error('This needs Chromium. Install it (on Debian: apt-get install chromium fonts-noto-cjk),');
  console.error('or name the program of one that you have in the setting CHROMIUM.');
  process.exit(1);
}

const apt = '/usr/bin/apt-get';

function install(): void {
  console.log('Installing Chromium, in which the tests open the pages …');
  const run = (...options: string[]) => {
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
    return spawnSync(apt, ['-qq', ...options], { stdio: ['ignore', 'ignore', 'inherit'], env }).status === 0;
  };
  run('update');
  for (const browser of ['chromium-headless-shell', 'chromium']) {
    if (run('install', '-y', '--no-install-recommends', 'fonts-noto-cjk', browser)) return;
  }
}

/** Fetches the one that the tests' tools know, unless an earlier run has, and tells where its program is. */
async function fetchChromium(): Promise<string | undefined> {
  const tool = createRequire(import.meta.url).resolve('playwright-core/package.json');
  const options = [join(dirname(tool), 'cli.js'), 'install', '--only-shell', 'chromium'];
  if (spawnSync(process.execPath, options, { stdio: 'inherit' }).status !== 0) return;
  const server = await chromium.launchServer();
  const { spawnfile } = server.process();
  await server.close();
  return spawnfile;
}
