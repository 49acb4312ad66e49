/*
 * Sends replies with their length, compressed where the type and size make it worthwhile and the
 * client accepts it. `sendPart` cuts the requested range out of a body and hands it to `send`, so
 * both kinds of reply end the same way.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';

const smallestToCompress = 1000;
const compressible = /^(text|application\/(json|javascript)|image\/svg)/;

const encodings = {
  // Brotli's default quality in Node is its highest and slow; 4 is quick enough to use while a
  // client waits.
  br: (bytes: Buffer) =>
    promisify(brotliCompress)(bytes, { params: { [constants.BROTLI_PARAM_QUALITY]: 4 } }),
  gzip: (bytes: Buffer) => promisify(gzip)(bytes),
};

type Encoding = keyof typeof encodings;

/** Compressed forms that the caller keeps for the next time. */
export type Compressed = Map<Encoding, Buffer>;

export async function send(
  request: IncomingMessage,
  response: ServerResponse,
  status: number,
  headers: Record<string, string> = {},
  body: Buffer = Buffer.alloc(0),
  kept: Compressed = new Map(),
): Promise<void> {
  const encoding = compressible.test(headers['Content-Type'] ?? '') ? bestEncoding(request, body) : undefined;
  let bytes = body;
  if (encoding) {
    // What is in `kept` is taken without a look at `body`, so a caller needs a new map whenever
    // the bytes change.
    bytes = kept.get(encoding) ?? (await encodings[encoding](body));
    kept.set(encoding, bytes);
    response.setHeader('Content-Encoding', encoding);
    response.setHeader('Vary', 'Accept-Encoding');
  }
  response.writeHead(status, { ...headers, 'Content-Length': bytes.length });
  response.end(bytes);
}

/** Sends a film, or the part of it that a player has come to. */
export function sendPart(
  request: IncomingMessage,
  response: ServerResponse,
  headers: Record<string, string>,
  body: Buffer,
): Promise<void> {
  // Just a single range with a start is understood; `bytes=-500` or a list gets the whole body
  // with 200.
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(request.headers.range ?? '') ?? [];
  const start = Number(from);
  if (!from || start >= body.length)
    return send(request, response, 200, { ...headers, 'Accept-Ranges': 'bytes' }, body);
  // Both ends are inclusive: of 1000 bytes, `bytes=200-` gives `200-999/1000`, and `subarray`
  // needs 1000 as its end.
  const end = Math.min(to ? Number(to) : body.length - 1, body.length - 1);
  const part = { ...headers, 'Content-Range': `bytes ${start}-${end}/${body.length}` };
  return send(request, response, 206, part, body.subarray(start, end + 1));
}

function bestEncoding(request: IncomingMessage, body: Buffer): Encoding | undefined {
  if (body.length < smallestToCompress) return;
  const accepted = String(request.headers['accept-encoding'] ?? '');
  if (/\bbr\b/.test(accepted)) return 'br';
  if (/\bgzip\b/.test(accepted)) return 'gzip';
}
