/*
 * Runs the camera server inside the test process, on a free port, over a temporary folder with the
 * built pages and a handful of odd files. The setup at the top level has to finish first, because
 * the tests share the folder, the port and the captured log lines. One test sends raw requests and
 * compares status, type and body. The others open the pages in Chromium, where the test itself
 * carries the offer and the answer between caller and friend.
 */
import assert from 'node:assert/strict';
import { once } from 'node:events';
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { request } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { text } from 'node:stream/consumers';
import { after, mock, test } from 'node:test';
import { plainDocuments } from '../build/plain';
import { chromium, phoneBrowser, until } from '../test/browser';
import { notFound, serveFilePath, start } from './server';

declare global {
  interface Window {
    /** The page's own, which it tells nobody of. */
    connection: RTCPeerConnection;
  }
}

const folder = await mkdtemp(join(tmpdir(), 'camera-'));
// `recursive` creates `static` as well. A folder with a dot in its name shows that `/a.b` is not
// taken for a file.
await mkdir(join(folder, 'static/a.b'), { recursive: true });
const pages = await plainDocuments(resolve(import.meta.dirname, 'pages'), { minify: false });
/**
 * The fill counts bytes, so this is 15,000 times the two-byte `é`, then two bytes of which 0xff is
 * not valid UTF-8.
 */
const long = Buffer.concat([Buffer.alloc(30_000, 'é'), Buffer.from([0xff, 0x00])]);
const files: [name: string, content: Buffer | string][] = [
  ...pages,
  ['x', 'x'],
  ['a.b/x', 'in a.b'],
  ['a%20b', 'as it is called'],
  ['long.js', long],
  ['loud.JS', 'loud'],
  ['empty.txt', ''],
];
for (const [name, content] of files) await writeFile(join(folder, 'static', name), content);
// Beside `static`, not in it: a request reaches it only if `..` leads upwards.
await writeFile(join(folder, 'secret'), 'secret');

const lines: string[] = [];
// The folder's random name is cut out, so that `/static/x` can be compared as it stands.
mock.method(console, 'log', (line: string) => lines.push(line.replace(folder, '')));
serveFilePath(join(folder, 'static'));
const server = start(new Map([['/', notFound]]), '0');
// `start` returns before the port is open, and `address()` gives null until then.
await once(server, 'listening');
const { port } = server.address() as AddressInfo;
after(async () => {
  server.close();
  await rm(folder, { recursive: true });
});

/** As it stands: browsers and `fetch` tidy a path up first. */
async function ask(path: string) {
  // Without a shared agent each request has its own connection, and none stays open to hold up the
  // closing of the server.
  const sent = request({ port, path, host: '127.0.0.1', agent: false }).end();
  const [response] = await once(sent, 'response');
  return [response.statusCode, response.headers['content-type'], await text(response)];
}

// Segments of `..` are dropped, not followed: `/a.b/../x` becomes `a.b/x`. A `~` goes first, so
// `.~.` turns into `..` and is dropped too. Percent signs are not decoded, `.JS` is not in the
// table of types because case counts, and an empty file is sent without a type.
test('files are sent whole, and none from outside the served folder', async () => {
  const missing = [404, 'text/plain', '404 Page Not Found'];
  const cases: [path: string, answer: unknown[]][] = [
    ['/x?y=1', [200, 'text/html', 'x']],
    ['/a.b/../x', [200, 'text/html', 'in a.b']],
    ['/../x', [200, 'text/html', 'x']],
    ['/.~./~x', [200, 'text/html', 'x']],
    ['/a.b\\x', [200, 'text/html', 'in a.b']],
    ['/../secret', missing],
    ['/..\\secret', missing],
    ['/a%20b', [200, 'text/html', 'as it is called']],
    ['/long.js', [200, 'application/javascript', long.toString()]],
    ['/loud.JS', [200, 'text/html', 'loud']],
    ['/empty.txt', [200, undefined, '']],
    ['/', missing],
    ['//', missing],
    ['/a.b', missing],
    ['/nothing', missing],
  ];
  for (const [path, answer] of cases) assert.deepEqual(await ask(path), answer, path);

  // Emptied in place, since the mocked `console.log` goes on pushing into this same array.
  lines.length = 0;
  await ask('/x?y=1');
  await ask('/');
  assert.deepEqual(lines, [
    'Request for /x received',
    'About to route request for /x',
    'Attempting to locate /static/x',
    'Serving file /static/x',
    'Just read 1 bytes',
    'Request for / received',
    'About to route request for /',
    'Attempting to locate /static/',
    'Request handler NotFound was called.',
  ]);
});

test('who calls and who answers see each other once somebody passes their descriptions on', async (t) => {
  // The first switch supplies a generated picture and sound, the second answers the browser's own
  // permission prompt.
  const browser = await chromium('--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream');
  t.after(() => browser.close());
  const context = await browser.newContext({ ...phoneBrowser, permissions: ['camera', 'microphone'] });
  // Runs before the page's scripts, so the connection that `call.ts` makes while loading is
  // already of this class and can be reached from the test.
  await context.addInitScript(() => {
    const Connection = window.RTCPeerConnection;
    window.RTCPeerConnection = class extends Connection {
      constructor() {
        super();
        window.connection = this;
      }
    };
  });
  /** Once it is complete. */
  const description = (): RTCSessionDescriptionInit | undefined =>
    window.connection.iceGatheringState === 'complete'
      ? window.connection.localDescription?.toJSON()
      : undefined;
  const said: string[] = [];
  const caller = await context.newPage();
  // An open `alert` holds up the page's script until it is accepted, so this has to listen before
  // the page loads.
  caller.on('dialog', (dialog) => {
    said.push(dialog.message());
    dialog.accept();
  });
  await caller.goto(`http://localhost:${port}/index.html`);
  // A description taken after gathering has ended contains all the network candidates, so one
  // exchange in each direction is enough.
  const offer = await until('the offer', () => caller.evaluate(description));

  const friend = await context.newPage();
  // Has to be there before the page opens, which asks for the offer as soon as it has loaded.
  await friend.exposeFunction('getOfferFromFriend', () => offer);
  await friend.goto(`http://localhost:${port}/index1.html`);
  const answer = await until('the answer', () => friend.evaluate(description));
  await caller.evaluate((answer) => window.connection.setRemoteDescription(answer), answer);
  for (const page of [caller, friend]) {
    // The video element shows the own camera first. Only when a track in it is also one that the
    // connection receives is it the other side's picture, and a width above 0 means that picture
    // data has arrived.
    const seesOther = () =>
      page.evaluate(() => {
        const shown = document.querySelector('video')?.srcObject as MediaStream | null;
        const received = window.connection.getReceivers().map(({ track }) => track.id);
        const isMoving = (document.querySelector('video')?.videoWidth ?? 0) > 0;
        return isMoving && shown?.getVideoTracks().some(({ id }) => received.includes(id));
      });
    await until('the other side', seesOther);
  }
  // `122` is what the page says before it uses `mediaDevices`; the older way to the camera would
  // say `123`.
  assert.deepEqual(said, ['122']);

  // 1,572,864 bytes are 1536 kilobytes, thus 1.50. The 500 bytes below round to 0 kilobytes, thus
  // 0.00. The page appends each text, so both stand in a row.
  const film = { name: 'film.webm', mimeType: 'video/webm', buffer: Buffer.alloc(1_572_864) };
  await caller.setInputFiles('#video-input', film);
  await caller.setInputFiles('#video-input', { ...film, buffer: Buffer.alloc(500) });
  assert.equal(await caller.innerText('#info'), '所录视频大小约为：1.50Mb所录视频大小约为：0.00Mb');
});

test('on an iPhone the caller records a film, and the page asks for nothing', async (t) => {
  const browser = await chromium();
  t.after(() => browser.close());
  // Matches the pattern by which the page knows iOS. It comes after the spread so that it wins
  // over any user agent in there.
  const userAgent = 'Mozilla/5.0 (iPhone; CPU iPhone OS 16_0 like Mac OS X) AppleWebKit/605.1.15';
  const page = await browser.newPage({ ...phoneBrowser, userAgent });
  page.on('dialog', (dialog) => assert.fail(dialog.message()));
  await page.goto(`http://localhost:${port}/index.html`);
  // Null means that the video is there without a stream; a missing element would give undefined
  // and fail.
  assert.equal(await page.evaluate(() => document.querySelector('video')?.srcObject), null);
});
