import { readFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { decodePath, type Upload } from './fields';
import { type Mall, partOf } from './mall';
import { send } from './send';

/** A film in pieces of about a second, each with what a player has to know before it. */
interface Film {
  head: Buffer;
  pieces: Piece[];
}

interface Piece {
  bytes: Buffer;
  /** Where it begins, in seconds. */
  start: number;
}

/** What comes from an anchor's phone. */
interface Stream extends Film {
  /** Ends it when nothing has come for a while. */
  timer?: NodeJS.Timeout;
}

/** How many pieces a player finds, and how long a phone may be silent, in ms. */
const shown = 6;
const patience = 8000;

const streams = partOf(() => new Map<string, Stream>());

/** What follows when the picture of a stream key begins to come in, or ends. Answers whether the anchor may send. */
export interface Watch {
  maySend(key: string): boolean;
  change(key: string, isLive: boolean): void;
  /** Since when, in ms, the film is on the air that is repeated there without end. */
  runsSince(key: string): number | undefined;
}

/**
 * The streaming server. `POST /hls/<key>` brings the next piece of a broadcast; players find what is on the air in
 * `/hls/<key>.m3u8`.
 */
export async function stream(
  mall: Mall,
  watch: Watch,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const path = decodePath((request.url ?? '/').replace(/\?.*/, ''));
  // The key begins with the tenant, which this server doesn't know.
  const [, key = '', file = ''] = /^\/hls\/[^/.]*?(liveBookId\d+)[/.]?(.*)$/.exec(path) ?? [];
  if (request.method === 'POST') {
    const bytes = await buffer(request);
    if (!watch.maySend(key)) return send(request, response, 403);
    take(mall, watch, key, bytes);
    return send(request, response, 204);
  }
  const since = watch.runsSince(key);
  const film = since ? kitchen() : streams(mall).get(key);
  if (!film?.pieces.length) return send(request, response, 404);
  if (file === 'm3u8') {
    const list = since ? repeated(key, film, (Date.now() - since) / 1000) : latest(key, film);
    const headers = { 'Content-Type': 'application/vnd.apple.mpegurl', 'Cache-Control': 'no-store' };
    return send(request, response, 200, headers, Buffer.from(list));
  }
  const bytes = file === 'head.mp4' ? film.head : film.pieces[Number.parseInt(file, 10)]?.bytes;
  if (!bytes) return send(request, response, 404);
  return send(request, response, 200, { 'Content-Type': 'video/mp4' }, bytes);
}

function take(mall: Mall, watch: Watch, key: string, bytes: Buffer): void {
  const known = streams(mall).get(key);
  const own: Stream = known ?? { head: Buffer.alloc(0), pieces: [] };
  streams(mall).set(key, own);
  add(own, bytes);
  if (!own.pieces.length) return;
  if (!own.timer) watch.change(key, true);
  clearTimeout(own.timer);
  own.timer = setTimeout(() => {
    own.timer = undefined;
    watch.change(key, false);
  }, patience);
  own.timer.unref();
}

/** Ends a broadcast, and gives its recording: what has come in, joined. */
export function endStream(mall: Mall, key: string): Buffer | undefined {
  const own = streams(mall).get(key);
  clearTimeout(own?.timer);
  streams(mall).delete(key);
  return own && Buffer.concat([own.head, ...own.pieces.map(({ bytes }) => bytes)]);
}

/** The parts of a film are `ftyp` and `moov`, the head, and then a `moof` and an `mdat` for every piece. */
function add(film: Film, bytes: Buffer): void {
  let at = 0;
  while (at + 8 <= bytes.length) {
    const size = bytes.readUInt32BE(at);
    if (size < 8 || at + size > bytes.length) return;
    const part = bytes.subarray(at, at + size);
    const kind = part.toString('latin1', 4, 8);
    const last = film.pieces[film.pieces.length - 1];
    if (kind === 'moof') film.pieces.push({ bytes: part, start: startOf(part, film.head) });
    else if (kind === 'mdat' && last) last.bytes = Buffer.concat([last.bytes, part]);
    // Who begins anew, as after a break, sends a second head, which is the same.
    else if (!last) film.head = Buffer.concat([film.head, part]);
    at += size;
  }
}

function startOf(piece: Buffer, head: Buffer): number {
  const time = piece.indexOf('tfdt') + 4;
  const rate = head.indexOf('mdhd') + 4;
  const isLong = (part: Buffer, at: number) => part[at] === 1;
  const ticks = isLong(piece, time) ? Number(piece.readBigUInt64BE(time + 4)) : piece.readUInt32BE(time + 4);
  return ticks / head.readUInt32BE(rate + (isLong(head, rate) ? 20 : 12));
}

/** The last piece's end is not known yet: it is about a second long, like the others. */
const lengthOf = ({ pieces }: Film, place: number) =>
  (pieces[place + 1]?.start ?? (pieces[place]?.start ?? 0) + 1) - (pieces[place]?.start ?? 0);

function latest(key: string, film: Film): string {
  const first = Math.max(film.pieces.length - shown, 0);
  const rows = film.pieces.slice(first).map((_, place) => entry(key, film, first + place));
  return playlist(key, first, 0, rows);
}

/** The pieces that a broadcast would have sent until now, had it begun anew whenever the film was over. */
function repeated(key: string, film: Film, seconds: number): string {
  const { length } = film.pieces;
  const whole = (film.pieces[length - 1]?.start ?? 0) + 1;
  const rounds = Math.floor(seconds / whole);
  const begun = film.pieces.filter(({ start }) => start <= seconds % whole).length;
  const first = Math.max(rounds * length + begun - shown, 0);
  const rows: string[] = [];
  for (let number = first; number < rounds * length + begun; number += 1) {
    const place = number % length;
    rows.push((place || !number ? '' : '#EXT-X-DISCONTINUITY\n') + entry(key, film, place));
  }
  return playlist(key, first, Math.max(Math.floor((first - 1) / length), 0), rows);
}

const entry = (key: string, film: Film, place: number) =>
  `#EXTINF:${lengthOf(film, place).toFixed(3)},\n${key}/${place}.m4s`;

const playlist = (key: string, first: number, breaks: number, rows: string[]) =>
  `#EXTM3U
#EXT-X-VERSION:7
#EXT-X-TARGETDURATION:2
#EXT-X-MEDIA-SEQUENCE:${first}
#EXT-X-DISCONTINUITY-SEQUENCE:${breaks}
#EXT-X-MAP:URI="${key}/head.mp4"
${rows.join('\n')}
`;

let filmed: Film | undefined;

/** A shop's kitchen, which is always on the air. `mall/films/record.ts` has recorded it. */
function kitchen(): Film {
  if (filmed) return filmed;
  filmed = { head: Buffer.alloc(0), pieces: [] };
  add(filmed, readFileSync(new URL('films/kitchen.mp4', import.meta.url)));
  return filmed;
}

const recordings = partOf(() => new Map<string, Buffer>());

/** Keeps a broadcast to be watched again, and gives its address. */
export function keepRecording(mall: Mall, id: number, film: Buffer): string {
  const path = `/films/broadcast-${id}.mp4`;
  recordings(mall).set(path, film);
  return mall.files + path;
}

const types: Record<string, string> = { mp4: 'video/mp4', webm: 'video/webm', jpg: 'image/jpeg' };

/** A recorded broadcast, or one of the shop's own films: `/films/<name>.mp4`, of which there are few, and their covers. */
export async function findFilm(mall: Mall, path: string): Promise<Upload | undefined> {
  const name = /^\/films\/([\w-]+\.(mp4|webm|jpg))$/.exec(path);
  const own = name && new URL(`films/${name[1]}`, import.meta.url);
  const bytes = recordings(mall).get(path) ?? (own && (await readFile(own).catch(() => undefined)));
  return bytes ? { type: types[name?.[2] ?? ''] ?? '', bytes } : undefined;
}

/** How large the pictures of a film are, in px. Its sound is as small as nothing. */
export async function frameSize(mall: Mall, address: string) {
  const film = await findFilm(mall, address.replace(mall.files, ''));
  const bytes = film?.bytes ?? Buffer.alloc(0);
  for (let at = bytes.indexOf('tkhd'); at > 0; at = bytes.indexOf('tkhd', at + 4)) {
    // The last two numbers of this part, in 65536ths.
    const end = at - 4 + bytes.readUInt32BE(at - 4);
    const [width, height] = [bytes.readUInt16BE(end - 8), bytes.readUInt16BE(end - 4)];
    if (width) return { width, height };
  }
}
