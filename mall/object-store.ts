import { randomUUID } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { decodePath, readForm, type Upload } from './fields';
import type { Mall } from './mall';
import { drawPicture } from './pictures/pictures';
import { send, sendPart } from './send';
import { findFilm } from './streams';

/** Where pages put what members upload. */
const folders = /^(feedback|pellin_icon|openstore|product\/comment\/(image|video)\/\d+)\/[^/]+$/;

/** One with a "+" is written in XML, as drawings are. It may hold a script, which would run under the shop's name. */
const isPictureOrFilm = ({ type }: Upload) => /^(image|video)\/[\w.-]+$/.test(type);

/** The object store: takes uploads, and gives them out again beside the shop's own pictures. */
export function objectStore(mall: Mall) {
  const uploads = new Map<string, Upload>();

  return async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    if (request.method === 'POST') return take(request, response);
    // A second "?" may follow, with the size that is wanted: pictures are drawings and fit any.
    const path = decodePath((request.url ?? '/').split('?')[0] ?? '');
    const kept = uploads.get(path.slice(1)) ?? drawn(path) ?? (await findFilm(mall, path));
    const isCover = kept?.type.startsWith('video/') && request.url?.includes('?vframe/');
    const found = isCover ? await coverOf(mall, path) : kept;
    if (!found) return send(request, response, 404);
    const headers = { 'Content-Type': found.type, 'Cache-Control': 'public, max-age=86400' };
    if (found.type.startsWith('video/')) return sendPart(request, response, headers, found.bytes);
    return send(request, response, 200, headers, found.bytes);
  };

  async function take(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const body = await buffer(request);
    const { token, name, file } = request.url?.startsWith('/putb64/')
      ? readBase64(request, body)
      : readFile(request, body);
    if (!mall.uploadTokens.has(token)) return send(request, response, 401);
    if (!file) return send(request, response, 400);
    if (!isPictureOrFilm(file) || (name !== undefined && !folders.test(name)))
      return send(request, response, 403);
    const key = name ?? randomUUID();
    const known = uploads.get(key);
    // A browser may send the same again by itself. Nothing else takes the place of what is there.
    if (known && !known.bytes.equals(file.bytes)) return send(request, response, 409);
    uploads.set(key, known ?? file);
    const reply = Buffer.from(JSON.stringify({ key }));
    return send(request, response, 200, { 'Content-Type': 'application/json' }, reply);
  }
}

interface Sent {
  token: string;
  /** None where the store is to name the file. */
  name?: string;
  file?: Upload;
}

function readFile(request: IncomingMessage, body: Buffer): Sent {
  const form = readForm(request, body);
  const file = form.get('file');
  return {
    token: String(form.get('token')),
    name: form.has('key') ? String(form.get('key')) : undefined,
    file: typeof file === 'object' ? { ...file, type: plainType(file.type) } : undefined,
  };
}

/** Browsers read a type in any case, and recorders add how a film is coded. */
const plainType = (type: string) => type.replace(/;.*/s, '').trim().toLowerCase();

/** A picture that a page has drawn comes as the text of its bytes, with the token in a header. */
function readBase64({ headers }: IncomingMessage, body: Buffer): Sent {
  const bytes = Buffer.from(String(body), 'base64');
  const isPicture = bytes.subarray(0, 3).equals(Buffer.from([0xff, 0xd8, 0xff]));
  return {
    token: headers.authorization?.replace(/^UpToken /, '') ?? '',
    file: isPicture ? { type: 'image/jpeg', bytes } : undefined,
  };
}

/** The cover of a video is one of its frames, which takes a decoder to find: what has none beside it gets a picture. */
const coverOf = async (mall: Mall, path: string) =>
  (await findFilm(mall, path.replace(/\.\w+$/, '.jpg'))) ??
  drawn(path.replace(/^\/films\/(.+)\.\w+$/, '/goods/$1.svg')) ??
  drawn('/goods/movie-camera.svg');

function drawn(path: string): Upload | undefined {
  const picture = drawPicture(path);
  return picture ? { type: 'image/svg+xml', bytes: Buffer.from(picture) } : undefined;
}
