/*
 * Holds the list of icon names against the SVG files in the icons folder, whatever their order.
 */
import assert from 'node:assert/strict';
import { readdirSync } from 'node:fs';
import { test } from 'node:test';
import { icons } from './icons';

// Works both ways: a drawn SVG that the list lacks fails too. Other files don't count.
test('every picture that a page can name is there', () => {
  const files = readdirSync(new URL('../../assets/icons/', import.meta.url));
  const drawn = files.filter((file) => file.endsWith('.svg')).map((file) => file.replace('.svg', ''));
  assert.deepEqual(drawn.sort(), [...icons].sort());
});
