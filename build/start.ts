import { watch } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { resolve } from 'node:path';
import { parseArgs } from 'node:util';
import { type Running, startMall } from '../mall/server';
import { texts } from '../mall/sms';
import { servePhone } from '../phone/serve';
import { BuildError, build, explain } from './build';

const { values } = parseArgs({
  options: {
    tenant: { type: 'string', default: 'rivashop' },
    edition: { type: 'string', default: '1' },
    port: { type: 'string', default: '5000' },
  },
});
const out = resolve(import.meta.dirname, '../dist/local');

/** A host of its own, since a browser opens few connections to each, and every open page keeps one. */
const newsHost = 'news.localhost';
const reloadOnNews = `{
  let seen;
  new EventSource('http://${newsHost}:' + location.port).onmessage = ({ data }) => {
    if (seen && seen !== data) location.reload();
    seen = data;
  };
}`;
const readers = new Set<ServerResponse>();
let news = '';

await rebuild();
const phone = servePhone({ package: out });
const { port, mall } = await start(Number(values.port));
texts(mall).on('message', (number, text) => console.log(`To ${number}: ${text}`));
watchSource();
console.log(`
  http://shop.localhost:${port}/      in a browser
  http://app.localhost:${port}/       in the app, on a phone
  http://wechat.localhost:${port}/    in the WeChat browser

Sign in with 13857126021 and the password lumvia2027. A change in src/ shows at once.
`);

/** Takes the next port when another program has this one. */
async function start(port: number): Promise<Running> {
  try {
    return await startMall({ port, package: out, pages });
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
    return start(port + 1);
  }
}

async function pages(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
  if (!request.headers.host?.startsWith(newsHost)) return phone(request, response);
  response.writeHead(200, { 'Content-Type': 'text/event-stream' }).write(`retry: 500\ndata: ${news}\n\n`);
  readers.add(response);
  response.on('close', () => readers.delete(response));
  return true;
}

/** A build that fails is told here, and the pages stay as they were. */
async function rebuild(): Promise<void> {
  const { tenant, edition } = values;
  try {
    await build({ tenant, edition: Number(edition), local: true, minify: false, out, script: reloadOnNews });
  } catch (failure) {
    console.error(await explain(failure));
    if (failure instanceof BuildError) process.exit(1);
    return;
  }
  news = String(Date.now());
  for (const reader of readers) reader.write(`data: ${news}\n\n`);
}

function watchSource(): void {
  let timer: NodeJS.Timeout | undefined;
  let building = Promise.resolve();
  watch(resolve(import.meta.dirname, '../src'), { recursive: true }, () => {
    clearTimeout(timer);
    // Editors write a file in several steps.
    timer = setTimeout(() => {
      building = building.then(rebuild);
    }, 30);
  });
}
