import { rmSync } from 'node:fs';
import { mkdtemp } from 'node:fs/promises';
import type { ServerResponse } from 'node:http';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { parseArgs } from 'node:util';
import { register } from 'tsx/esm/api';
import { agentAccounts } from '../mall/data/agents';
import type { Options, Running } from '../mall/server';
import { explain, findTenants } from './build';
import { isBuildError } from './build-error';
import { followFolder } from './follow';

const { values } = parseArgs({
  options: {
    tenant: { type: 'string', default: 'rivashop' },
    edition: { type: 'string', default: '1' },
    port: { type: 'string', default: '5000' },
  },
});
const root = resolve(import.meta.dirname, '..');

const chosen = Number(values.edition);
const agentsEdition = 11;
/** The shop and the agents' site stand side by side, whichever of them was asked for. */
const other =
  chosen === agentsEdition ? { edition: 1, host: 'shop' } : { edition: agentsEdition, host: 'agent' };
const tenant = (await findTenants()).get(values.tenant);
const hasOther = Boolean(tenant && other.edition in tenant.editions);
const hasAgents = hasOther || chosen === agentsEdition;
const operator = tenant && { name: tenant.operator.mall, theme: tenant.theme };
/** The first part of the host where the edition's pages lie, here as online. */
const ownHost = tenant?.editions[chosen]?.packDomain.split(/\W+/)[1] ?? 'shop';
const { province, city, region, store } = agentAccounts;
const agentsHint = ` The same password opens the accounts of agents
for a province (${province}), a city (${city}) and a region (${region}), and of a store (${store}).`;

/** Each of these commands has its own, since several may run at once. */
const folder = await mkdtemp(join(tmpdir(), 'mall-start-'));
const out = join(folder, 'chosen');
const otherOut = join(folder, 'other');
process.on('exit', () => rmSync(folder, { recursive: true, force: true }));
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

await attempt(buildPages);
let { running, files } = await openMall(Number(values.port));
tellPages();
followChanges();
const { port } = running;
const addresses = [
  [`http://browser.localhost:${port}/`, "in a phone's browser"],
  [`http://app.localhost:${port}/`, 'in the app'],
  [`http://wechat.localhost:${port}/`, 'in the WeChat browser'],
  [
    `http://${chosen === agentsEdition ? 'shop' : ownHost}.localhost:${port}/`,
    'without the phone, for a narrow window',
  ],
  ...(hasAgents ? [[`http://agent.localhost:${port}/`, 'the site of the agents']] : []),
];
// Edition 1 has it lead back to wherever the shopper is.
const alipayHint = `
Alipay leads back to http://${ownHost}.localhost:${port}/. To pay with it in a browser, sign in there.
`;
console.log(`
${addresses.map(([address, place]) => `  ${address?.padEnd(33)}${place}`).join('\n')}

Sign in with 13857126021 and the password lumvia2027.${hasAgents ? agentsHint : ''}
${chosen === 1 ? '' : alipayHint}
A change in src/ or mall/ shows at once.
`);

async function buildPages(): Promise<void> {
  const options = { tenant: values.tenant, local: true, minify: false, script: reloadOnNews };
  // The build knows the page table and the tenants as they were when it was loaded.
  const fresh = register({ namespace: String(Date.now()) });
  try {
    const { build }: typeof import('./build') = await fresh.import('./build', import.meta.url);
    await build({ ...options, edition: chosen, out });
    if (hasOther) await build({ ...options, edition: other.edition, out: otherOut });
  } finally {
    await fresh.unregister();
  }
}

/** Opens the mall and its phone as their files are now. Tells which files these are, some of src/ among them. */
async function openMall(port: number, before?: Running) {
  const files = new Set<string>();
  const fresh = register({ namespace: String(Date.now()), onImport: (file) => files.add(file) });
  const load = (file: string) => fresh.import(file, import.meta.url);
  const { startMall }: typeof import('../mall/server') = await load('../mall/server');
  const { servePhone }: typeof import('../phone/serve') = await load('../phone/serve');
  const { texts }: typeof import('../mall/sms') = await load('../mall/sms');

  // A browser shows the shop also where the app is the agents'.
  const site = hasOther && other.host === 'shop' ? otherOut : out;
  const phone = servePhone({ package: out, site });
  const sites = { browser: () => site, ...(hasOther && { [other.host]: () => otherOut }) };
  const pages: Options['pages'] = (request, response) =>
    request.headers.host?.startsWith(newsHost) ? takeReader(response) : phone(request, response);
  if (before) {
    // One that cannot start leaves the other in peace.
    await (await startMall()).close();
    await before.close();
  }
  const running = await start(port);
  await fresh.unregister();
  texts(running.mall).on('message', (number, text) => console.log(`To ${number}: ${text}`));
  return { running, files };

  /** Takes the next port when another program has this one. */
  async function start(port: number): Promise<Running> {
    try {
      return await startMall({ port, package: out, sites, pages, operator });
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
      return start(port + 1);
    }
  }
}

function takeReader(response: ServerResponse): true {
  response.writeHead(200, { 'Content-Type': 'text/event-stream' }).write(`retry: 500\ndata: ${news}\n\n`);
  readers.add(response);
  response.on('close', () => readers.delete(response));
  return true;
}

/** Lets every open page load anew. */
function tellPages(): void {
  news = String(Date.now());
  for (const reader of readers) reader.write(`data: ${news}\n\n`);
}

/** Tells here what fails; everything stays as it was then. A command that asks for what isn't there ends at once. */
async function attempt(work: () => Promise<void>): Promise<boolean> {
  try {
    await work();
    return true;
  } catch (failure) {
    console.error(await explain(failure));
    if (!news && isBuildError(failure)) process.exit(1);
    return false;
  }
}

function followChanges(): void {
  const changed = new Set<string>();
  let timer: NodeJS.Timeout | undefined;
  let following = Promise.resolve();
  for (const folder of ['src', 'mall', 'phone']) {
    followFolder(resolve(root, folder), (path) => {
      changed.add(path);
      clearTimeout(timer);
      // Editors write a file in several steps.
      timer = setTimeout(() => {
        following = following.then(follow);
      }, 30);
    });
  }

  async function follow(): Promise<void> {
    const ofPages = [...changed].filter((file) => file.startsWith(resolve(root, 'src')));
    const isOfMall = [...changed].some(
      (file) => !ofPages.includes(file) || files.has(pathToFileURL(file).href),
    );
    changed.clear();
    const done = [
      ofPages.length > 0 && (await attempt(buildPages)),
      isOfMall &&
        (await attempt(async () => {
          ({ running, files } = await openMall(port, running));
        })),
    ];
    if (done.includes(true)) tellPages();
  }
}
