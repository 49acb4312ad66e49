import { readFile, stat } from 'node:fs/promises';
import { createServer, type Server, type ServerResponse } from 'node:http';
import { log } from './log';

/** The reply to the request that is being answered: all that a handler gets. */
export interface Info {
  response: ServerResponse;
}

/** By the path of the request, as it stands there. */
export type Handle = Map<string, (info: Info) => void>;

let serveFileDir = '';

/** Names the folder whose files are sent, from the one on in which the program was started. */
export function serveFilePath(path: string): void {
  serveFileDir = path;
}

/** Sends the files of the served folder to whoever asks on this port, on all network interfaces. */
export function start(handle: Handle, port: string): Server {
  const server = createServer((request, response) => {
    const path = pathOf(request.url ?? '/');
    log(`Request for ${path} received`);
    route(handle, path, { response });
  });
  return server.listen(Number(port), () => log(`Server started on port ${port}`));
}

const pathOf = (target: string) => (/^[^?#]*/.exec(target)?.[0] ?? '').replace(/\\/g, '/');

async function route(handle: Handle, path: string, info: Info): Promise<void> {
  log(`About to route request for ${path}`);
  const file = createFilePath(path);
  log(`Attempting to locate ${file}`);
  const found = await stat(file).catch(() => undefined);
  if (found?.isFile()) await serveFile(file, info);
  else handleCustom(handle, path, info);
}

/** No path leads out of the served folder. */
export function createFilePath(path: string): string {
  const parts = path
    .slice(1)
    .split('/')
    .map((part) => part.replace(/~/g, ''));
  return `${serveFileDir}/${parts.filter((part) => part && part !== '..').join('/')}`;
}

async function serveFile(file: string, info: Info): Promise<void> {
  log(`Serving file ${file}`);
  try {
    const bytes = await readFile(file);
    log(`Just read ${bytes.length} bytes`);
    if (bytes.length) info.response.writeHead(200, { 'Content-Type': contentType(file) });
    info.response.end(bytes);
  } catch (failure) {
    log((failure as Error).message);
    noHandlerError(file, info);
  }
}

const types = new Map([
  ['html', 'text/html'],
  ['js', 'application/javascript'],
  ['css', 'text/css'],
  ['txt', 'text/plain'],
]);

const contentType = (file: string) => types.get(file.slice(file.lastIndexOf('.') + 1)) ?? 'text/html';

function handleCustom(handle: Handle, path: string, info: Info): void {
  const handler = handle.get(path);
  if (handler) handler(info);
  else noHandlerError(path, info);
}

function noHandlerError(path: string, info: Info): void {
  log(`No request handler found for ${path}`);
  sayNotFound(info);
}

export function notFound(info: Info): void {
  log('Request handler NotFound was called.');
  sayNotFound(info);
}

function sayNotFound({ response }: Info): void {
  response.writeHead(404, { 'Content-Type': 'text/plain' }).end('404 Page Not Found');
}
