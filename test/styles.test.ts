import assert from 'node:assert/strict';
import { readdirSync, readFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { test } from 'node:test';

const source = resolve(import.meta.dirname, '../src');
const sheets = readdirSync(source, { recursive: true, encoding: 'utf8' })
  .filter((file) => file.endsWith('.css'))
  .map((file) => ({ file, text: readFileSync(join(source, file), 'utf8') }));

test('every text has one of the sizes that theme.css names', () => {
  const others = sheets.flatMap(({ file, text }) => {
    const sizes = text.match(/^ +font(-size)?: [^;/]*[\d.]+(px|rem)[^;]*;/gm) ?? [];
    return sizes.map((size) => `${file}:${size}`);
  });
  assert.deepEqual(others, []);
});
