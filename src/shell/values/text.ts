/** How `sortOrder` sorts. A page sets it just before it sorts a list. */
export const listSort = { by: '', ascending: false };

/** Compares two records by the numbers in the field `listSort.by`. */
export function sortOrder(a: object, b: object): number {
  const [first, second] = listSort.ascending ? [a, b] : [b, a];
  return readNumber(first, listSort.by) - readNumber(second, listSort.by);
}

function readNumber(record: object, field: string): number {
  return Number((record as Record<string, unknown>)[field]);
}

/** 13857126021 as 138****6021. */
export function set_phone(s: string | number): string {
  const phone = s.toString();
  return `${phone.slice(0, 3)}****${phone.slice(7)}`;
}

/** Letters and digits that nobody takes for one another. */
const clearCharacters = 'ABCDEFGHJKMNPQRSTWXYZabcdefhijkmnprstwxyz2345678';

/** For names that must not collide, and that nobody can guess. */
export function randomString(n?: number): string {
  const numbers = crypto.getRandomValues(new Uint16Array(n || 32));
  return Array.from(numbers, (number) => clearCharacters.charAt(number % clearCharacters.length)).join('');
}

const references: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '\u00a0': '&nbsp;' };

/** Text as the mall server keeps it where it keeps texts escaped. Quotes stay, so it is not for attributes. */
export function htmlEncode(s: string | number): string {
  return String(s).replace(/[&<>\u00a0]/g, (character) => references[character] ?? character);
}

/** The text of markup. The document that reads it is never shown: it runs no script and loads no picture. */
export function htmlDecodeJQ(s: string): string {
  // The tag keeps the spaces in front of the text, which a parser drops before the body begins.
  return new DOMParser().parseFromString(`<body>${s}`, 'text/html').body.textContent;
}

/** Whether a value would be written as {} or []. */
export function isEmptyObject(v: unknown): boolean {
  const text = JSON.stringify(v);
  return text === '{}' || text === '[]';
}
