import assert from 'node:assert/strict';
import { readdir, readFile } from 'node:fs/promises';
import { dirname, join, relative, resolve } from 'node:path';
import { test } from 'node:test';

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
});

test('imports lead down: room → ui → shell → platform', async () => {
  const names = await readdir(join(root, 'src'), { recursive: true });
  const files = names.map((name) => `src/${name}`).filter((name) => /\.(tsx?|css)$/.test(name));
  const problems: string[] = [];
  for (const file of files.filter((name) => !name.includes('.test.'))) {
    for (const specifier of specifiersIn(await readFile(join(root, file), 'utf8'))) {
      const path =
        specifier === 'shell' ? 'src/shell' : relative(root, resolve(root, dirname(file), specifier));
      const endings = ['', '.ts', '.tsx', '/index.ts'];
      const imported = endings.map((ending) => path + ending).find((name) => files.includes(name)) ?? path;
      const advice = objection(file, imported);
      if (advice) problems.push(`${file} imports ${imported}: ${advice}`);
    }
  }
  assert(!problems.length, problems.join('\n'));
});

/** The files that a source names. The type of a library, which is loaded when it is needed, is no import. */
function specifiersIn(source: string): string[] {
  const imports = /(?:\bfrom|(?<!typeof )\bimport)[\s(]*['"](\.[^'"]*|shell)['"]/g;
  return [...source.matchAll(imports)].map(([, specifier = '']) => specifier);
}
