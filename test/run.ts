import { readdir } from 'node:fs/promises';
import { availableParallelism } from 'node:os';
import { relative, resolve } from 'node:path';
import { run } from 'node:test';
import { provideChromium } from './chromium';
import { packageSetting, testPackage } from './package';

const root = resolve(import.meta.dirname, '..');
const chosen = process.argv.slice(2).map((file) => resolve(file));
const files = chosen.length ? chosen : await findTests();

await provideChromium();
const extent = chosen.length
  ? 'the chosen files'
  : `types, style and rules, and going through the shop: ${files.length} files, about 15 minutes on 8 cores`;
console.log(`Checking ${extent}. Until the end only failures are shown.`);
try {
  // A few files also need the agents' edition, and build it themselves when only some files run.
  for (const edition of chosen.length ? [1] : [1, 11])
    process.env[packageSetting(edition)] = await testPackage(edition);
} catch {
  // The tests that need the package try again and tell what is wrong; the others can still run.
}
// Whoever names files sits and waits for them. A journey that has been slowed down keeps all of its time.
if (chosen.length && !process.env.BUSY && !process.env.SLOW) process.env.TEST_PATIENCE ??= '20000';
process.env.NODE_OPTIONS = `${process.env.NODE_OPTIONS ?? ''} --import=${import.meta.resolve('tsx')}`;

/** Journeys wait more than they work: a small machine, too, does several at a time. */
const lanes = Math.max(availableParallelism(), 4);
/** How long a file may be silent, in ms: no single test takes that long, however busy the machine is. */
const patience = 10 * 60_000;

/** What the last run of a file has brought: the failures, and the runner's own figures. */
interface Result {
  failures: string[];
  figures: Map<string, number>;
}
const results = new Map<string, Result>();
const hasFailed = (file: string) => Boolean(results.get(file)?.failures.length);
const start = Date.now();
// Each file has a run of its own, and each of these listens to this process.
process.setMaxListeners(0);
const queue = files.values();
await Promise.all(
  Array.from({ length: lanes }, async () => {
    for (const file of queue) await runFile(file);
  }),
);
await tryAgain(files.filter(hasFailed));
const failures = [...results.values()].flatMap((result) => result.failures);
if (failures.length && files.length > 1) console.log(failures.join('\n'));
for (const [name, figure] of sumOfFigures()) console.log(`ℹ ${name} ${figure}`);
console.log(`ℹ duration_ms ${Date.now() - start}`);
if (failures.length) process.exitCode = 1;

async function findTests(): Promise<string[]> {
  // Those that take longest begin first, above all the one that opens every page.
  const folders = ['test', 'build', 'phone', 'camera', 'mall', 'src'].map((name) => resolve(root, name));
  const found = await Promise.all(
    folders.map(async (folder) => {
      const names = await readdir(folder, { recursive: true });
      return names.filter((name) => /\.test\.tsx?$/.test(name)).map((name) => resolve(folder, name));
    }),
  );
  const isCrawl = (file: string) => file.endsWith('crawl.test.ts');
  return found.flat().sort((a, b) => Number(isCrawl(b)) - Number(isCrawl(a)));
}

/**
 * With eight journeys at a time, one among a thousand can starve. So a few files that have failed run once more, each by
 * itself. What passes then is told too: most of it is a fault that shoppers with slow phones meet.
 */
async function tryAgain(failed: string[]): Promise<void> {
  if (files.length === 1 || failed.length > 3) return;
  for (const file of failed) {
    await runFile(file);
    if (!hasFailed(file))
      console.log(`! ${relative(root, file)} failed on a busy machine and passes by itself: find out why.\n`);
  }
}

function sumOfFigures(): Map<string, number> {
  const sums = new Map<string, number>();
  for (const { figures } of results.values())
    for (const [name, figure] of figures) sums.set(name, (sums.get(name) ?? 0) + figure);
  return sums;
}

/** Runs the tests of a file in a process of their own, and tells at once what fails. */
async function runFile(file: string): Promise<void> {
  const result: Result = { failures: [], figures: new Map() };
  results.set(file, result);
  const silence = new AbortController();
  const timer = setTimeout(() => silence.abort(), patience);
  const current = new Set<string>();
  let errorOutput = '';
  for await (const { type, data } of run({ files: [file], signal: silence.signal })) {
    timer.refresh();
    if (type === 'test:stdout') process.stdout.write(data.message);
    if (type === 'test:stderr') errorOutput += data.message;
    if (type === 'test:dequeue' && data.name !== file) current.add(data.name);
    if (type === 'test:pass' || type === 'test:fail') current.delete(data.name);
    if (type === 'test:fail' && !data.todo) {
      const hangs = `hangs: ${[...current].join('; ') || 'before or after its tests'}`;
      tell(result, describeFailure(data, silence.signal.aborted ? hangs : errorOutput));
    }
    // Those of the file itself are for its tests.
    if (type === 'test:diagnostic' && !data.file) count(result, data.message);
  }
  clearTimeout(timer);
}

function tell({ failures }: Result, failure: string): void {
  if (!failure) return;
  failures.push(failure);
  console.log(failure);
}

function count({ figures }: Result, message: string): void {
  const [name = '', figure] = message.split(' ');
  if (name !== 'duration_ms') figures.set(name, Number(figure));
}

interface Failure {
  name: string;
  file?: string;
  details: { error: Error & { failureType?: string } };
}

/** What is wrong, for a developer; empty where its subtests say it already. `ofFile` tells more of a file as a whole. */
function describeFailure({ name, file = '', details: { error } }: Failure, ofFile: string): string {
  if (error.failureType === 'subtestsFailed') return '';
  const { cause } = error;
  const text =
    cause instanceof Error ? ownFrames(cause.stack ?? cause.message) : String(cause ?? error.message);
  const place = relative(root, file);
  const [title, more] = name === file ? [place, ofFile] : [`${name} (${place})`, ''];
  return `✖ ${title}\n${`${text}\n${more}`.trimEnd().replace(/^/gm, '  ')}\n`;
}

/** The stack without the lines that lie in Node or in a package. */
function ownFrames(stack: string): string {
  const lines = stack.split('\n').filter((line) => !/^\s+at .*(node:|node_modules)/.test(line));
  return lines.join('\n').replaceAll(`${root}/`, '');
}
