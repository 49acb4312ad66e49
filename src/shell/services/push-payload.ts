/**
 * What a push message carries. Some phones hand it over as a record, others as text: JSON, or the same with single
 * quotes. Null for anything that is no record.
 */
export function readPush(payload: unknown): { type?: unknown } | null {
  if (typeof payload !== 'string') return asRecord(payload);
  try {
    return asRecord(JSON.parse(payload.replace(quoted, inDoubleQuotes)));
  } catch {
    return null;
  }
}

const quoted = /"(?:[^"\\]|\\.)*"|'((?:[^'\\]|\\.)*)'/g;

const inDoubleQuotes = (whole: string, inner?: string) =>
  inner === undefined ? whole : JSON.stringify(inner.replace(/\\(.)/g, '$1'));

const asRecord = (value: unknown) => (value && typeof value === 'object' ? value : null);
