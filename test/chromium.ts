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
  const mayInstall = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get');
  if (mayInstall) {
    console.log('Installing Chromium, in which the tests open the pages …');
    const apt = (...options: string[]) =>
      spawnSync('apt-get', ['-qq', ...options], {
        stdio: ['ignore', 'ignore', 'inherit'],
        env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
      });
    apt('update');
    apt('install', '-y', '--no-install-recommends', 'chromium', 'fonts-noto-cjk');
    if (findChromium()) return;
  }
  console.error('This needs Chromium. Install it (on Debian: apt-get install chromium fonts-noto-cjk),');
  console.error('or name the program of one that you have in the setting CHROMIUM.');
  process.exit(1);
}
