import { rmSync } from 'node:fs';
import { mkdtemp } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from '../build/build';

let made: Promise<string> | undefined;

/** The folder of the client as the tests open it, built once for a run. */
export function testPackage(): Promise<string> {
  const { TEST_PACKAGE } = process.env;
  made ??= TEST_PACKAGE ? Promise.resolve(TEST_PACKAGE) : make();
  return made;
}

async function make(): Promise<string> {
  const out = await mkdtemp(join(tmpdir(), 'mall-client-'));
  process.on('exit', () => rmSync(out, { recursive: true, force: true }));
  await build({ tenant: 'rivashop', edition: 1, local: true, minify: false, out });
  return out;
}
