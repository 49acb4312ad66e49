/*
 * Runs the project's own command-line checks as tests, one for each entry of the table, and fails
 * with whatever the tool printed.
 */
import assert from 'node:assert/strict';
import { execFile } from 'node:child_process';
import { resolve } from 'node:path';
import { test } from 'node:test';

const root = resolve(import.meta.dirname, '..');
const checks = {
  'the types fit': 'tsc -p .',
  'the client calls no function that phones of 2018 lack': 'tsc -p tsconfig.phones.json',
  'the source is clean and formatted (npm run format mends most of it)':
    'biome check --colors=off --diagnostic-level=error',
};

for (const [name, command] of Object.entries(checks)) {
  test(name, async () => {
    // Splits at each space, so no single option may contain one.
    const [tool = '', ...options] = command.split(' ');
    const problems = await new Promise<string>((done) => {
      // A tool that fails without printing still yields the text of its error, so a failure is not
      // taken for success.
      execFile(resolve(root, 'node_modules/.bin', tool), options, { cwd: root }, (failure, out, errors) =>
        done(failure ? `${out}${errors}` || String(failure) : ''),
      );
    });
    assert(!problems, problems);
  });
}
