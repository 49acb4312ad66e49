import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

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

/** Installs Chromium where the system's packages have it and this process may; says what to do elsewhere. */
export function provideChromium(): void {
  if (findChromium()) return;
  if (process.getuid?.() === 0 && existsSync(apt)) install();
  if (findChromium()) return;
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
