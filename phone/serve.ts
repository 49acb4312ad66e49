import { readFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, resolve } from 'node:path';
import { buffer } from 'node:stream/consumers';
import { build } from 'esbuild';
import { Package } from './package';

type Handler = (request: IncomingMessage, response: ServerResponse) => Promise<boolean>;

interface Options {
  /** The folder of the package. */
  package: string;
  /** That of what the phone's own browser shows, where it is another one. */
  site?: string;
}

/**
 * Serves a phone, drawn in the browser, that shows the package's pages: at `app.localhost` as the app does, at
 * `wechat.localhost` as the WeChat browser does, at `browser.localhost` as any other. Resolves with whether the request
 * was for the phone.
 */
export function servePhone(options: Options): Handler {
  const packages = new Map([
    ['app', new Package(options.package)],
    ['wechat', new Package(options.package)],
    ['browser', new Package(options.site ?? options.package)],
  ]);
  return async (request, response) => {
    const host = request.headers.host?.split('.')[0] ?? '';
    const pages = packages.get(host);
    if (!pages) return false;
    const { pathname, search } = new URL(request.url ?? '/', 'http://phone');
    if (!pathname.startsWith('/dist/')) return sendOwnFile(pathname, pages, request, response);

    const path = decoded(pathname.slice('/dist/'.length));
    const isPage = path.endsWith('.html');
    if (!isPage && !pages.isInstalled) return false;
    // Only the phone can show these pages as they are meant to be, so a page opened alone opens the phone.
    if (isPage && request.headers['sec-fetch-dest'] === 'document') {
      response.writeHead(302, { Location: `/?page=${encodeURIComponent(path + search)}` }).end();
      return true;
    }
    const bytes = await pages.read(path);
    if (!bytes) return false;
    return send(response, path, isPage ? welcomed(bytes.toString()) : bytes);
  };
}

function decoded(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return '';
  }
}

/** Puts a script before everything else on a page, so that the page finds itself on the phone. */
function welcomed(page: string): string {
  const head = /<head[^>]*>/i.exec(page);
  const start = head ? head.index + head[0].length : 0;
  const welcome = '<script>document.currentScript.remove();top.adoptPage(window)</script>';
  return page.slice(0, start) + welcome + page.slice(start);
}

/**
 * WeChat's page that asks whether a site may know the member; the phone draws what it asks. Other browsers learn that
 * only WeChat can open it.
 */
const authorisation = `<!doctype html><meta charset="utf-8"><title>微信授权</title><body><script>
try { top.authorise(window) } catch { document.body.textContent = '请在微信客户端打开链接' }</script>`;

async function sendOwnFile(
  path: string,
  pages: Package,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<boolean> {
  if (request.method === 'POST') return act(path, pages, request, response);
  if (path === '/phone.js') return send(response, path, (await bundled()).script);
  if (path === '/phone.css') return send(response, path, (await bundled()).style);
  // The phone stands in for WeChat's own script, too.
  if (path === '/wechat.js') return send(response, path, 'wx = top.weChatFor(window)');
  if (path === '/authorise') return send(response, 'authorise.html', authorisation);
  const file = { '/': 'phone.html', '/offline': 'offline.html', '/member.svg': 'member.svg' }[path];
  if (!file) return false;
  const text = await readFile(new URL(file, import.meta.url), 'utf8');
  return send(response, file, path === '/offline' ? welcomed(text) : text);
}

/** What the phone asks of the server while the app runs. */
async function act(
  path: string,
  pages: Package,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<boolean> {
  // Other sites that are open in the same browser have no business with the phone.
  if (request.headers.origin !== `http://${request.headers.host}`) return false;
  if (path === '/start') pages.start();
  else if (path === '/install') {
    const refusal = await pages.install(await buffer(request)).catch((error: Error) => error);
    if (refusal) response.statusCode = 409;
    return send(response, 'answer.txt', refusal?.message ?? '');
  } else return false;
  return send(response, 'answer.txt', '');
}

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.txt': 'text/plain; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
};

function send(response: ServerResponse, name: string, body: string | Buffer): true {
  response.setHeader('Content-Type', types[extname(name)] ?? 'application/octet-stream');
  response.setHeader('Cache-Control', 'no-store');
  response.end(body);
  return true;
}

interface Bundle {
  script: string;
  style: string;
}

let bundle: Promise<Bundle> | undefined;

function bundled(): Promise<Bundle> {
  bundle ??= bundlePhone().catch((error) => {
    bundle = undefined;
    throw error;
  });
  return bundle;
}

async function bundlePhone(): Promise<Bundle> {
  const { outputFiles } = await build({
    entryPoints: [resolve(import.meta.dirname, 'phone.tsx')],
    outdir: '/',
    bundle: true,
    write: false,
    format: 'esm',
    target: 'chrome111',
    jsx: 'automatic',
    jsxImportSource: 'preact',
    sourcemap: 'inline',
    logLevel: 'silent',
  });
  const text = (suffix: string) => outputFiles.find(({ path }) => path.endsWith(suffix))?.text ?? '';
  return { script: text('.js'), style: text('.css') };
}
