import { existsSync } from 'node:fs';
import { mkdir, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { basename, dirname, join, resolve } from 'node:path';
import { type BuildFailure, formatMessages } from 'esbuild';
import { documentRows, shellRows } from '../src/pages';
import { digestsFile } from '../src/shell/loader/loader';
import { integrityOf } from '../src/shell/loader/part';
import { packageId } from '../src/shell/loader/signature';
import type { Tenant } from '../src/tenants/tenant';
import { BuildError, isBuildError } from './build-error';
import { copiedFiles } from './copied';
import { digestsOf, underDigests } from './digests';
import { buildDocuments } from './documents';
import { findLogics } from './logics';
import { plainDocuments } from './plain';
import { buildScripts } from './scripts';
import { publicKey, sign, signingKey } from './signing';
import { buildStyles } from './styles';
import { buildWorker } from './worker';

const root = resolve(import.meta.dirname, '..');

export interface BuildOptions {
  tenant: string;
  edition: number;
  /** Whether the pages run against the mall server on this machine. */
  local: boolean;
  minify: boolean;
  /** Whether browsers keep the site's files between two pages. Else by the tenant's wish, and never on this machine. */
  keepsFiles?: boolean;
  /** The folder of the package. What an earlier build left there goes. */
  out: string;
  /** The text of a script that every page begins with. */
  script?: string;
  /** What every other script begins with, and every style. */
  banner?: { js: string; css: string };
}

/**
 * Builds the package of pages for one tenant and edition, and resolves with what it holds, by path. In its folder each
 * script and style also lies under its digest, for the site. Writes nothing when something fails.
 */
export async function build(asked: BuildOptions): Promise<Map<string, Uint8Array>> {
  const tenant = await findTenant(asked);
  const options = { keepsFiles: !asked.local && !tenant.keepsNoFiles, ...asked };
  const { version } = JSON.parse(await readFile(join(root, 'package.json'), 'utf8'));
  const [logics, key] = await Promise.all([findLogics(), signingKey()]);
  const rows = documentRows();
  const facts = { key: publicKey(key), pages: shellRows(tenant) };
  const scripts = await buildScripts(logics, facts, options);
  const styles = await buildStyles(Object.values(rows), logics, scripts.graph, options);

  const code = new Map([...scripts.files, ...styles]);
  const owner = { tenant: options.tenant, edition: options.edition };
  const content = { origin: tenant.contentOrigin, key: publicKey(key), ...owner, built: Date.now() };
  // A site has the code of one package: where two editions share it, that of the first. All others would look for theirs
  // in vain, while their pages wait.
  const [onSite] =
    Object.entries(tenant.editions).find(([, { packDomain }]) => packDomain === `${content.origin}/`) ?? [];
  const newer = options.local || onSite === String(options.edition) ? content : null;
  const parts = digestsOf(code);
  const digests = [...parts].map(([path, digest]) => [path, integrityOf(digest)]);
  const list = JSON.stringify({
    version,
    ...owner,
    built: content.built,
    files: Object.fromEntries(digests),
  });
  const files = new Map([
    ...code,
    ...(await copiedFiles(tenant)),
    ...(options.local ? await testPages(options) : []),
    ...(await buildDocuments({ tenant, rows, logics, parts, content: newer }, options)),
    ['worker.js', await buildWorker(options)],
    [digestsFile, Buffer.from(`${sign(list, key)}\n${list}`)],
    ['manifest.json', Buffer.from(`${JSON.stringify(manifest(options, version, content.key), null, 2)}\n`)],
  ]);
  await write(options.out, new Map([...files, ...underDigests(code, parts)]));
  return files;
}

/** What to tell a developer whose build has failed. */
export async function explain(failure: unknown): Promise<string> {
  if (isBuildError(failure)) return failure.message;
  const { errors } = failure as Partial<BuildFailure>;
  if (!errors) return String(failure instanceof Error ? failure.stack : failure);
  return (await formatMessages(errors, { kind: 'error', color: process.stdout.isTTY })).join('\n').trimEnd();
}

/** By the names of their files, under which the pages find them too. */
export async function findTenants(): Promise<Map<string, Tenant>> {
  const files = await readdir(join(root, 'src/tenants'));
  const modules = await Promise.all(
    files.map(async (file) => ({ file, found: (await import(`../src/tenants/${file}`)).default })),
  );
  return new Map(modules.flatMap(({ file, found }) => (found ? [[basename(file, '.ts'), found]] : [])));
}

async function findTenant({ tenant, edition }: BuildOptions): Promise<Tenant> {
  const tenants = await findTenants();
  const chosen = tenants.get(tenant);
  if (!chosen)
    throw new BuildError(`There is no tenant "${tenant}". Choose one of ${[...tenants.keys()].join(', ')}.`);
  if (chosen.bucket !== tenant)
    throw new BuildError(
      `src/tenants/${tenant}.ts has the bucket "${chosen.bucket}". Give both the same name.`,
    );
  const editions = Object.keys(chosen.editions);
  if (editions.includes(String(edition))) return chosen;
  throw new BuildError(`${tenant} has no edition ${edition}. Choose one of ${editions.join(', ')}.`);
}

/** Pages on which developers try something out without the shop around it. They show what the mall on this machine has. */
const testPages = ({ minify }: BuildOptions) => plainDocuments(join(root, 'src/demos/plain'), { minify });

/** What the app around the pages has to know of the package. `id` and `key` say what may take its place. */
function manifest({ tenant, edition }: BuildOptions, version: string, key: string) {
  const [major = 0, minor = 0, patch = 0] = version.split('.').map(Number);
  return {
    id: packageId(tenant, edition),
    key,
    version: { name: version, code: major * 10000 + minor * 100 + patch },
    launchPage: 'index.html',
    orientation: 'portrait',
    fullScreen: true,
    statusBar: { background: '#ffffff', text: 'dark' },
    modules: [
      'webviews',
      'cache',
      'console',
      'events',
      'push',
      'login',
      'payment',
      'share',
      'video-player',
      'live-pusher',
      'downloader',
      'geolocation',
      'barcode',
    ],
  };
}

async function write(out: string, files: Map<string, Uint8Array>): Promise<void> {
  if (existsSync(out) && !existsSync(join(out, digestsFile)) && (await readdir(out)).length) {
    throw new BuildError(`${out} holds something else than a package. Choose another folder.`);
  }
  const before = existsSync(out) ? await readdir(out, { recursive: true, withFileTypes: true }) : [];
  const paths = [...files.keys()].map((path) => join(out, path));
  await Promise.all([...new Set(paths.map(dirname))].map((folder) => mkdir(folder, { recursive: true })));
  await Promise.all([...files].map(([path, bytes]) => writeFile(join(out, path), bytes)));
  const kept = new Set(paths);
  const gone = before.filter((entry) => entry.isFile()).map((entry) => join(entry.parentPath, entry.name));
  await Promise.all(gone.filter((path) => !kept.has(path)).map((path) => rm(path)));
}
