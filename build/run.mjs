// Runs one of the project's scripts, on a fresh clone too: `node build/run.mjs build/start.ts …`, or a tool that
// npm installed: `node build/run.mjs --exec biome …`. Plain JavaScript, since nothing may be installed yet.
import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';

const [major, minor] = process.versions.node.split('.').map(Number);
if (major < 20 || (major === 20 && minor < 12)) {
  console.error(`This needs Node.js 20.12 or later; here is ${process.version}.`);
  process.exit(1);
}
const root = resolve(import.meta.dirname, '..');
const [script, ...rest] = process.argv.slice(2);

if (!isInstalled()) {
  console.log('Installing what package-lock.json names …');
  const options = ['--no-audit', '--no-fund', '--loglevel=error'];
  const { status } = spawnSync('npm', ['ci', ...options], { cwd: root, stdio: 'inherit' });
  if (status !== 0) {
    console.error('npm could not install the packages. Is the npm registry within reach?');
    process.exit(1);
  }
}

if (script === '--exec') {
  const [tool, ...options] = rest;
  const { status } = spawnSync(resolve(root, 'node_modules/.bin', tool), options, { stdio: 'inherit' });
  process.exit(status ?? 1);
}

const file = resolve(root, script);
process.argv = [process.argv[0], file, ...rest];
const { register } = await import('tsx/esm/api');
register();
await import(pathToFileURL(file).href);

/** Whether node_modules holds every package of package-lock.json in its version. */
function isInstalled() {
  const wanted = packages('package-lock.json');
  const present = packages('node_modules/.package-lock.json');
  return Object.entries(wanted).every(
    ([path, { version, optional }]) => !path || optional || present[path]?.version === version,
  );
}

function packages(lock) {
  try {
    return JSON.parse(readFileSync(resolve(root, lock), 'utf8')).packages;
  } catch {
    return {};
  }
}
