/*
 * Answers requests for files below a folder from memory, after asking the disk whether the copy
 * still holds. A path that leads out of the folder, or to no file, gets a 404. Time and size of
 * the file make the ETag, which tells a browser whether it may keep what it has.
 */
import { readFile, stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, resolve, sep } from 'node:path';
import { decodePath } from './fields';
import { type Compressed, send } from './send';

const contentTypes: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.txt': 'text/plain; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.mp3': 'audio/mpeg',
  '.pdf': 'application/pdf',
  '.mp4': 'video/mp4',
  '.wasm': 'application/wasm',
};

interface Kept {
  changed: number;
  bytes: Buffer;
  compressed: Compressed;
}

const kept = new Map<string, Kept>();

/** Sends a file of the built client. `path` comes from the request and may ask for anything. */
export async function sendPackageFile(
  folder: string,
  path: string,
  request: IncomingMessage,
  response: ServerResponse,
  tamper?: (file: string, bytes: Buffer) => Buffer,
): Promise<void> {
  const root = resolve(folder);
  const name = decodePath(path);
  const file = resolve(root, name);
  // `resolve` follows ".." and lets an absolute name replace the root, so its result is what gets
  // compared. The separator keeps out a neighbour such as `/srv/app-old` when the root is
  // `/srv/app`.
  const found = name && file.startsWith(root + sep) ? await read(file) : undefined;
  if (!found) return send(request, response, 404);
  const type = contentTypes[extname(file)] ?? 'application/octet-stream';
  const tag = `"${found.changed}-${found.bytes.length}"`;
  const headers = { 'Content-Type': type, 'Cache-Control': 'no-cache', ETag: tag };
  // The tag stands for the untouched bytes, so with `tamper` a match proves nothing.
  if (!tamper && request.headers['if-none-match'] === tag)
    return void response.writeHead(304, { ETag: tag }).end();
  if (tamper) return send(request, response, 200, headers, tamper(name, found.bytes));
  return send(request, response, 200, headers, found.bytes, found.compressed);
}

async function read(file: string): Promise<Kept | undefined> {
  const state = await stat(file).catch(() => undefined);
  if (!state?.isFile()) return;
  const known = kept.get(file);
  if (known?.changed === state.mtimeMs) return known;
  // The time was taken before the bytes: a write in between leaves an old time here, and the next
  // request reads the file again.
  const fresh = { changed: state.mtimeMs, bytes: await readFile(file), compressed: new Map() };
  kept.set(file, fresh);
  return fresh;
}
