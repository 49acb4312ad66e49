import { readdir, readFile } from 'node:fs/promises';
import { join, relative, resolve } from 'node:path';
import type { Tenant } from '../src/tenants/tenant';
import { drawnCode } from '../src/ui/pictures/drawn-code';
import { licences } from './licences';

const source = resolve(import.meta.dirname, '../src');

/**
 * What goes into the package as it is: the pictures, the code of the tenant's WeChat account among them, documents at
 * the addresses under which pages know them, and the licences of its libraries.
 */
export async function copiedFiles({ officialAccount }: Tenant): Promise<Map<string, Uint8Array>> {
  const files = [...(await filesIn('assets', 'assets/')), ...(await filesIn('documents', ''))];
  return new Map([
    ...files,
    ['assets/official-account.svg', codeOf(officialAccount)],
    ['licences.txt', await licences()],
  ]);
}

/** An address as a QR code, with the light edge that scanners need. */
function codeOf(address: string): Buffer {
  const { path, size } = drawnCode(address);
  const edge = 2;
  const whole = size + 2 * edge;
  return Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${-edge} ${-edge} ${whole} ${whole}" shape-rendering="crispEdges"><path fill="#fff" d="M${-edge} ${-edge}h${whole}v${whole}h${-whole}z"/><path d="${path}"/></svg>`,
  );
}

async function filesIn(name: string, place: string): Promise<Map<string, Uint8Array>> {
  const folder = join(source, name);
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  const paths = entries.filter((entry) => entry.isFile()).map((entry) => join(entry.parentPath, entry.name));
  const read = paths.map(async (path) => [place + relative(folder, path), await readFile(path)] as const);
  return new Map(await Promise.all(read));
}
