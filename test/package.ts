import { rmSync } from 'node:fs';
import { mkdtemp } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from '../build/build';

const made = new Map<string, Promise<string>>();

/** The setting that names the folder of an edition's client when this process need not build it. */
export const packageSetting = (edition: number) => `TEST_PACKAGE_${edition}`;

const usual = 'rivashop';

/** The folder of the client as the tests open it, built once for a run. Most tests need the shop's edition only. */
export function testPackage(edition = 1, tenant = usual): Promise<string> {
  const name = `${tenant} ${edition}`;
  const folder = tenant === usual && process.env[packageSetting(edition)];
  const found = made.get(name) ?? (folder ? Promise.resolve(folder) : make(edition, tenant));
  made.set(name, found);
  return found;
}

async function make(edition: number, tenant: string): Promise<string> {
  const out = await mkdtemp(join(tmpdir(), 'mall-client-'));
  process.on('exit', () => rmSync(out, { recursive: true, force: true }));
  await build({ tenant, edition, local: true, minify: false, out });
  return out;
}
