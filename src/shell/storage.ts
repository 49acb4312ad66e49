import type { Kept, Passing } from '../stored';

type Texts<Records> = { [Key in keyof Records]: Records[Key] extends string ? Key : never }[keyof Records];
type List = readonly unknown[];
/** A record may be one of two kinds, which its reader tells apart. */
type Lists<Records> = {
  [Key in keyof Records]: Extract<Records[Key], List> extends never ? never : Key;
}[keyof Records];
type Objects<Records> = {
  [Key in keyof Records]: Exclude<Records[Key], List | string> extends never ? never : Key;
}[keyof Records];

/**
 * The phone's storage, whose keys and records `src/stored.ts` lists. Where it is full or denied, a record is kept for
 * as long as the tab or, at the worst, the page lives. What cannot be read as what it should be is no record.
 */
class Shelf<Records extends { recordsOf: string }> {
  /** What no storage took. */
  private readonly memory = new Map<string, string>();

  constructor(private readonly places: (() => Storage)[]) {}

  text(key: Texts<Records> & string): string | null {
    return this.read(key);
  }

  record<Key extends Objects<Records> & string>(key: Key): Exclude<Records[Key], List> | null {
    const record = parsed(this.read(key));
    const isRecord = record && typeof record === 'object' && !Array.isArray(record);
    return isRecord ? (record as Exclude<Records[Key], List>) : null;
  }

  list<Key extends Lists<Records> & string>(key: Key): Extract<Records[Key], List> | null {
    const list = parsed(this.read(key));
    return Array.isArray(list) && !list.includes(null) ? (list as Extract<Records[Key], List>) : null;
  }

  /** Returns whether the record will be there when this page is gone. */
  set<Key extends keyof Records & string>(key: Key, record: Records[Key]): boolean {
    const text = typeof record === 'string' ? record : JSON.stringify(record);
    // An older copy in a better place would be read first.
    this.remove(key);
    for (const [place, storage] of this.places.entries()) {
      if (attempt(() => storage().setItem(nameIn(place, key), text)) !== undefined) return true;
    }
    this.memory.set(key, text);
    return false;
  }

  remove(...keys: (keyof Records & string)[]): void {
    for (const key of keys) {
      this.memory.delete(key);
      for (const [place, storage] of this.places.entries()) {
        attempt(() => storage().removeItem(nameIn(place, key)));
      }
    }
  }

  /** Reads a text that is meant for one reader, and takes it away. */
  take(key: Texts<Records> & string): string | null {
    const text = this.text(key);
    this.remove(key);
    return text;
  }

  /** Makes the shelf this member's. What another one has left there goes, but for the `lasting` keys. */
  claim(member: string, lasting: readonly (keyof Records)[]): void {
    const last = this.read('recordsOf');
    if (last === member) return;
    if (last) this.remove(...this.keys().filter((key) => !lasting.includes(key)));
    this.set('recordsOf', member as Records['recordsOf']);
  }

  clear(): void {
    this.memory.clear();
    for (const storage of this.places) attempt(() => storage().clear());
  }

  private keys(): (keyof Records & string)[] {
    const names = this.places.flatMap((storage, place) => {
      const all = attempt(() => Object.keys(storage())) ?? [];
      return all.filter((name) => name.startsWith(moved) === place > 0).map((name) => keyOf(place, name));
    });
    return [...names, ...this.memory.keys()] as (keyof Records & string)[];
  }

  private read(key: string): string | null {
    for (const [place, storage] of this.places.entries()) {
      const text = attempt(() => storage().getItem(nameIn(place, key)));
      if (typeof text === 'string') return text;
    }
    return this.memory.get(key) ?? null;
  }
}

/** A record that had to move to a storage of another kind must not pass for one of those there. */
const moved = 'kept.';
const nameIn = (place: number, key: string) => (place ? moved + key : key);
const keyOf = (place: number, name: string) => (place ? name.slice(moved.length) : name);

/** What storage answers, `null` included; undefined when it refuses to. */
function attempt<T>(act: () => T): T | null | undefined {
  try {
    return act() ?? null;
  } catch {
    return undefined;
  }
}

function parsed(text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null');
  } catch {
    return null;
  }
}

const tab = () => sessionStorage;

/** What all pages share, and find again another day. */
export const stored = new Shelf<Kept>([() => localStorage, tab]);
/** What belongs to this tab, or in the app to this web view. */
export const passing = new Shelf<Passing>([tab]);
