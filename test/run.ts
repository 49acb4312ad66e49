import { readdir } from 'node:fs/promises';
import { availableParallelism } from 'node:os';
import { relative, resolve } from 'node:path';
import { run } from 'node:test';
import { provideChromium } from './chromium';
import { testPackage } from './package';

const root = resolve(import.meta.dirname, '..');
const chosen = process.argv.slice(2).map((file) => resolve(file));
const files = chosen.length ? chosen : await findTests();

provideChromium();
try {
  process.env.TEST_PACKAGE = await testPackage();
} catch {
  // The tests that need the package try again and tell what is wrong; the others can still run.
}
process.env.NODE_OPTIONS = `${process.env.NODE_OPTIONS ?? ''} --import=${import.meta.resolve('tsx')}`;

/** Journeys wait more than they work: a small machine, too, does several at a time. */
const concurrency = Math.max(availableParallelism(), 4);
/** Only ends what hangs: a busy machine may take its time. */
const timeout = 15 * 60_000;

const failures: string[] = [];
const summary: string[] = [];
const errorOutput = new Map<string | undefined, string>();
for await (const { type, data } of run({ files, concurrency, timeout })) {
  if (type === 'test:stdout') process.stdout.write(data.message);
  if (type === 'test:stderr') {
    errorOutput.set(data.file, (errorOutput.get(data.file) ?? '') + data.message);
  }
  if (type === 'test:fail' && !data.todo) failures.push(...describeFailure(data));
  // Those of single files are for the tests themselves; the runner's own figures belong to no file.
  if (type === 'test:diagnostic' && !data.file) summary.push(`ℹ ${data.message}`);
}
if (failures.length) process.exitCode = 1;
console.log([...failures, ...summary].join('\n'));

async function findTests(): Promise<string[]> {
  // Those that take longest begin first, above all the one that opens every page.
  const folders = ['test', 'build', 'phone', 'mall', 'src'].map((name) => resolve(root, name));
  const found = await Promise.all(
    folders.map(async (folder) => {
      const names = await readdir(folder, { recursive: true });
      return names.filter((name) => /\.test\.tsx?$/.test(name)).map((name) => resolve(folder, name));
    }),
  );
  const isCrawl = (file: string) => file.endsWith('crawl.test.ts');
  return found.flat().sort((a, b) => Number(isCrawl(b)) - Number(isCrawl(a)));
}

interface Failure {
  name: string;
  file?: string;
  details: { error: Error & { failureType?: string } };
}

function describeFailure({ name, file = '', details: { error } }: Failure): string[] {
  // Its subtests tell the same.
  if (error.failureType === 'subtestsFailed') return [];
  const { cause } = error;
  const text =
    cause instanceof Error ? ownFrames(cause.stack ?? cause.message) : String(cause ?? error.message);
  const crashed = name === file ? (errorOutput.get(file) ?? '') : '';
  const place = relative(root, file);
  const title = name === file ? place : `${name} (${place})`;
  return [`✖ ${title}\n${`${text}\n${crashed}`.trimEnd().replace(/^/gm, '  ')}\n`];
}

/** The stack without the lines that lie in Node or in a package. */
function ownFrames(stack: string): string {
  const lines = stack.split('\n').filter((line) => !/^\s+at .*(node:|node_modules)/.test(line));
  return lines.join('\n').replaceAll(`${root}/`, '');
}
