import assert from 'node:assert/strict';
import { readdirSync, readFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { test } from 'node:test';

const source = resolve(import.meta.dirname, '../src');
const sheets = readdirSync(source, { recursive: true, encoding: 'utf8' })
  // Those of the loader, and of pages without the shell, stand in the documents themselves: there are no names.
  .filter((file) => file.endsWith('.css') && !/^(shell\/loader|demos\/plain)\/|\.first\.css$/.test(file))
  .map((file) => ({ file, text: readFileSync(join(source, file), 'utf8') }));

test('every text has one of the sizes that theme.css names', () => {
  const others = sheets.flatMap(({ file, text }) => {
    const sizes = text.match(/^ +font(-size)?: [^;/]*[\d.]+(px|rem)[^;]*;/gm) ?? [];
    return sizes.map((size) => `${file}:${size}`);
  });
  assert.deepEqual(others, []);
});

test('phones of 2018 show the styles as they are meant', () => {
  const rules = sheets.flatMap(({ file, text }) =>
    [...text.matchAll(/([^{}]+)\{([^{}]*)\}/g)].map(([, selector = '', body = '']) => ({
      file,
      selector,
      body,
    })),
  );
  // They keep no distance between the items of a flex box: margins do. In a grid, gaps are fine.
  const unknown = rules.filter(
    ({ selector, body }) =>
      selector.includes(':has(') ||
      (/display: (inline-)?flex/.test(body) && /^ +(row-|column-)?gap:/m.test(body)) ||
      /\b(clamp|min|max)\(/.test(body),
  );
  assert.deepEqual(
    unknown.map(({ file, selector }) => `${file}: ${selector.trim()}`),
    [],
  );
});
