import { randomUUID } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { decodePath, readForm, type Upload } from './fields';
import type { Mall } from './mall';
import { drawPicture } from './pictures';
import { send } from './send';

/** The object store: takes uploads, and gives them out again beside the shop's own pictures. */
export function objectStore(mall: Mall) {
  const uploads = new Map<string, Upload>();

  return async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    if (request.method === 'POST') return take(request, response);
    // A second "?" may follow, with the size that is wanted: pictures are drawings and fit any.
    const path = decodePath((request.url ?? '/').split('?')[0] ?? '');
    const found = uploads.get(path.slice(1)) ?? drawn(path);
    if (!found) return send(request, response, 404);
    const headers = { 'Content-Type': found.type, 'Cache-Control': 'public, max-age=86400' };
    return send(request, response, 200, headers, found.bytes);
  };

  async function take(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const form = readForm(request, await buffer(request));
    const file = form.get('file');
    if (!mall.uploadTokens.has(String(form.get('token')))) return send(request, response, 401);
    if (typeof file !== 'object') return send(request, response, 400);
    const key = String(form.get('key') ?? randomUUID());
    uploads.set(key, file);
    const reply = Buffer.from(JSON.stringify({ key }));
    return send(request, response, 200, { 'Content-Type': 'application/json' }, reply);
  }
}

function drawn(path: string): Upload | undefined {
  const picture = drawPicture(path);
  return picture ? { type: 'image/svg+xml', bytes: Buffer.from(picture) } : undefined;
}
