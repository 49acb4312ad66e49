import assert from 'node:assert/strict';
import { test } from 'node:test';
import { pageRows } from './pages';

test('a page file that the table names nowhere is a page of its own name', () => {
  const rows = pageRows(['news', 'sort', 'cash1', 'signIn', 'alliance/store']);
  const { logic, style, base } = rows.news ?? {};
  assert.deepEqual([logic, style, base], ['news', 'news', 'package']);
  assert.equal(rows.sort?.base, 'runtime');
  assert.equal(rows['alliance/store']?.folder, 'alliance/');
  // The logic of another page, and a screen of the generic page.
  for (const key of ['cash1', 'signIn']) assert(!(key in rows), key);
});
