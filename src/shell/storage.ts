/** Reads a record that was stored as JSON. One that cannot be read is no record. */
export function readRecord<T>(key: string, storage: Storage = localStorage): T | null {
  const text = storage.getItem(key);
  if (!text) return null;
  try {
    return JSON.parse(text) as T;
  } catch {
    return null;
  }
}

export function writeRecord(key: string, record: unknown, storage: Storage = localStorage): void {
  storage.setItem(key, JSON.stringify(record));
}

/** Reads a flag that is meant for one reader, and takes it away. */
export function takeText(key: string): string | null {
  const text = localStorage.getItem(key);
  localStorage.removeItem(key);
  return text;
}
