import type { IncomingMessage } from 'node:http';
import { buffer } from 'node:stream/consumers';

/** The fields of a request, from its query and its form together; where both have one, the form's. */
export async function readFields(request: IncomingMessage): Promise<Record<string, string>> {
  const { searchParams } = new URL(request.url ?? '/', 'http://mall');
  const fields = Object.fromEntries(searchParams);
  const body = await buffer(request);
  if (!body.length) return fields;
  if (request.headers['content-type']?.includes('json'))
    return { ...fields, ...fieldsOf(JSON.parse(String(body))) };
  for (const [name, value] of await readForm(request, body)) {
    if (typeof value === 'string') fields[name] = value;
  }
  return fields;
}

export function readForm(request: IncomingMessage, body: Buffer): Promise<FormData> {
  const type = request.headers['content-type'] ?? 'application/x-www-form-urlencoded';
  return new Response(new Uint8Array(body), { headers: { 'Content-Type': type } }).formData();
}

function fieldsOf(record: Record<string, unknown>): Record<string, string> {
  const text = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value));
  return Object.fromEntries(Object.entries(record).map(([name, value]) => [name, text(value)]));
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
