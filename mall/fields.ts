import type { IncomingMessage } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { refuse } from './answer';

/** A file in a form. */
export interface Upload {
  type: string;
  bytes: Buffer;
}

/** The fields of a request, from its query and its form together; where both have one, the form's. */
export async function readFields(request: IncomingMessage): Promise<Record<string, string>> {
  const { searchParams } = new URL(request.url ?? '/', 'http://mall');
  const fields = Object.fromEntries(searchParams);
  const body = await buffer(request);
  if (!body.length) return fields;
  if (request.headers['content-type']?.includes('json'))
    return { ...fields, ...fieldsOf(JSON.parse(String(body))) };
  for (const [name, value] of readForm(request, body)) {
    if (typeof value === 'string') fields[name] = value;
  }
  return fields;
}

/** Forms may be as large as a video. Some versions of Node's own reader cut a text in them off after a megabyte. */
export function readForm(request: IncomingMessage, body: Buffer): Map<string, string | Upload> {
  const type = request.headers['content-type'] ?? '';
  const boundary = /^multipart\/form-data;.*boundary="?([^";]+)/i.exec(type)?.[1];
  return new Map(boundary ? readParts(body, boundary) : new URLSearchParams(String(body)));
}

function* readParts(body: Buffer, boundary: string): Generator<[name: string, value: string | Upload]> {
  const edge = Buffer.from(`\r\n--${boundary}`);
  const after = (place: number) => body.toString('latin1', place, place + 2);
  // The first edge begins the body, without a line before it.
  let start = edge.length - 2;
  while (after(start) === '\r\n') {
    const content = body.indexOf('\r\n\r\n', start) + 4;
    const end = body.indexOf(edge, content);
    if (end < 0) break;
    const head = body.toString('utf8', start, content);
    const [, name = ''] = /; name="([^"]*)"/i.exec(head) ?? [];
    const [, type = ''] = /^content-type: *(.+)/im.exec(head) ?? [];
    const bytes = body.subarray(content, end);
    yield [name, /; filename=/i.test(head) ? { type, bytes } : String(bytes)];
    start = end + edge.length;
  }
  if (after(start) !== '--') throw new Error('The form has no end');
}

function fieldsOf(record: Record<string, unknown>): Record<string, string> {
  const text = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value));
  return Object.fromEntries(Object.entries(record).map(([name, value]) => [name, text(value)]));
}

/** The records of a field that holds a list of them as JSON. */
export function recordsOf<Record>(text = ''): Record[] {
  try {
    const records = JSON.parse(text);
    if (Array.isArray(records)) return records;
  } catch {
    // Refused below, like any other text that is no list.
  }
  refuse('参数错误');
}

/** A path as it was meant; empty when it cannot be one. */
export function decodePath(path: string): string {
  try {
    const decoded = decodeURIComponent(path);
    return decoded.includes('\0') ? '' : decoded;
  } catch {
    return '';
  }
}
