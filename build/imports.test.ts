import assert from 'node:assert/strict';
import { readdir, readFile } from 'node:fs/promises';
import { dirname, join, relative, resolve } from 'node:path';
import { test } from 'node:test';
import { findTenants } from './build';

const root = resolve(import.meta.dirname, '..');

/** What the rooms stand on, the lowest first. Each floor may use what lies below it. */
const floors = ['platform', 'shell', 'ui'];
/** They belong to no floor. */
const common = ['assets', 'tenants', 'stored.ts', 'pages.ts', 'styles.d.ts'];

/** What to do instead of importing this file there; empty where it may be imported. */
function objection(importer: string, imported: string): string {
  const [, from = ''] = importer.split('/');
  const [top, to = ''] = imported.split('/');
  if (top !== 'src')
    return 'src/ knows nothing of what builds, runs and tests it; move what both need to src/';
  if (from === to || common.includes(from) || common.includes(to)) return '';
  const [own, other] = [floors.indexOf(from), floors.indexOf(to)];
  if (own >= 0) return other >= 0 && other < own ? '' : `move what ${from}/ needs of it to ${from}/ or below`;
  if (other >= 0 || imported.endsWith('.ts')) return '';
  return 'rooms share rules and records, not what they draw; move what both draw to ui/';
}

test('what may be imported', () => {
  const cases: [importer: string, imported: string, isAllowed: boolean][] = [
    ['src/home/a.tsx', 'src/ui/b.tsx', true],
    ['src/home/a.ts', 'src/checkout/b.ts', true],
    ['src/home/a.tsx', 'src/checkout/b.tsx', false],
    ['src/home/a.tsx', 'src/checkout/b.css', false],
    ['src/ui/a.ts', 'src/shell/b.ts', true],
    ['src/ui/a.ts', 'src/home/b.ts', false],
    ['src/shell/a.ts', 'src/ui/b.ts', false],
    ['src/home/a.ts', 'mall/b.ts', false],
  ];
  for (const [importer, imported, isAllowed] of cases)
    assert.equal(!objection(importer, imported), isAllowed, `${importer} imports ${imported}`);
  const lead = (...steps: [string, string][]) => new Map(steps.map(([from, to]) => [from, new Set([to])]));
  assert.equal(findCircle(lead(['a', 'b'], ['b', 'c'])), undefined);
  assert.deepEqual(findCircle(lead(['a', 'b'], ['b', 'c'], ['c', 'b'])), ['b', 'c', 'b']);
});

test('imports lead down: room → ui → shell → platform', async () => {
  const sources = await readSources();
  const problems: string[] = [];
  const rooms = new Map<string, Set<string>>();
  for (const [file, source] of sources) {
    for (const imported of importedBy(file, source, sources)) {
      const advice = objection(file, imported);
      if (advice) problems.push(`${file} imports ${imported}: ${advice}`);
      const [from = '', to = ''] = [roomOf(file), roomOf(imported)];
      if (from && to && from !== to) rooms.set(from, (rooms.get(from) ?? new Set()).add(to));
    }
  }
  const circle = findCircle(rooms);
  if (circle) problems.push(`Rooms import in a circle: ${circle.join(' → ')}. Move what both need into one.`);
  assert(!problems.length, problems.join('\n'));
});

test('a file of the mall can be read without those that need it', async () => {
  const sources = await readSources('mall');
  const files = new Map<string, Set<string>>();
  for (const [file, source] of sources) {
    // Types are gone when the mall runs.
    const running = source.replace(/^(import|export) type [^;]*;/gm, '');
    files.set(file, new Set(importedBy(file, running, sources)));
  }
  const circle = findCircle(files);
  assert(
    !circle,
    `Files import in a circle: ${circle?.join(' → ')}. Move what both need into one of its own.`,
  );
});

test('a page asks for what differs between tenants, a field of `Tenant`, and never for a tenant', async () => {
  const tenants = [...(await findTenants()).keys(), 'pellin'];
  const names = new RegExp(`\\b(${tenants.join('|')})\\b`);
  const asking = [...(await readSources())].filter(([file, source]) => {
    return !file.startsWith('src/tenants/') && names.test(source);
  });
  assert.deepEqual(
    asking.map(([file]) => file),
    [],
  );
});

/** The text of every file in a folder. What tests it may know more. */
async function readSources(folder = 'src'): Promise<Map<string, string>> {
  const names = await readdir(join(root, folder), { recursive: true });
  const files = names
    .map((name) => `${folder}/${name}`)
    .filter((name) => /(?<!\.test)\.(tsx?|css)$/.test(name));
  const read = files.map(async (file) => [file, await readFile(join(root, file), 'utf8')] as const);
  return new Map(await Promise.all(read));
}

/** The room that a file lies in; empty for what belongs to none. */
function roomOf(file: string): string {
  const [, room = ''] = file.split('/');
  return [...floors, ...common, 'libraries'].includes(room) ? '' : room;
}

/** Rooms or files of which each imports the next, and the last one the first. */
function findCircle(imports: Map<string, Set<string>>): string[] | undefined {
  const harmless = new Set<string>();
  const walk = (path: string[]): string[] | undefined => {
    const last = path[path.length - 1] ?? '';
    if (path.indexOf(last) < path.length - 1) return path.slice(path.indexOf(last));
    if (harmless.has(last)) return;
    for (const next of imports.get(last) ?? []) {
      const circle = walk([...path, next]);
      if (circle) return circle;
    }
    harmless.add(last);
  };
  for (const start of imports.keys()) {
    const circle = walk([start]);
    if (circle) return circle;
  }
}

/** The files that a source imports. One that isn't among `sources` keeps the name by which it is imported. */
function importedBy(file: string, source: string, sources: Map<string, string>): string[] {
  return specifiersIn(source).map((specifier) => {
    const path =
      specifier === 'shell' ? 'src/shell' : relative(root, resolve(root, dirname(file), specifier));
    const endings = ['', '.ts', '.tsx', '/index.ts'];
    return endings.map((ending) => path + ending).find((name) => sources.has(name)) ?? path;
  });
}

/** What a source names to import. The type of a library, which is loaded when it is needed, is no import. */
function specifiersIn(source: string): string[] {
  const imports = /(?:\bfrom|(?<!typeof )\bimport)[\s(]*['"](\.[^'"]*|shell)['"]/g;
  return [...source.matchAll(imports)].map(([, specifier = '']) => specifier);
}
