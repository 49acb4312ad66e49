/**
 * The keywords that were searched on this phone, newest first, joined by ",". A comma of a keyword itself is stored as
 * "%2C" (and a percent sign as "%25"), so that it does not cut the keyword in two.
 */
export function readHistory(stored: string | null): string[] {
  return (stored ?? '')
    .split(',')
    .filter(Boolean)
    .map((keyword) => keyword.replace(/%2C/g, ',').replace(/%25/g, '%'));
}

export function writeHistory(keywords: string[]): string {
  return keywords.map((keyword) => keyword.replace(/%/g, '%25').replace(/,/g, '%2C')).join(',');
}

export const remember = (keyword: string, keywords: string[]) => [
  keyword,
  ...keywords.filter((earlier) => earlier !== keyword),
];

/** A keyword as its chip shows it. */
export function shorten(keyword: string): string {
  const letters = [...keyword];
  return letters.length > 10 ? `${letters.slice(0, 10).join('')}...` : keyword;
}

/** How results are sorted: as the mall has put them (1), by sales (2), price (3) or rating (4). */
export interface Order {
  typeid: number;
  /** Of prices only. */
  typeDesc: '' | 'asc' | 'desc';
}

/** The order after a tap on one of the four: prices rise first, and turn with each further tap. */
export function orderAfter(type: number, { typeid, typeDesc }: Order): Order {
  if (type !== 3) return { typeid: type, typeDesc: '' };
  return { typeid: 3, typeDesc: typeid === 3 && typeDesc !== 'desc' ? 'desc' : 'asc' };
}

/** The order that was stored with the last search; the mall's own where none was. */
export function readOrder(typeid: string | null, typeDesc: string | null): Order {
  const type = Number(typeid);
  if (![2, 3, 4].includes(type)) return { typeid: 1, typeDesc: '' };
  return {
    typeid: type,
    typeDesc: type === 3 && (typeDesc === 'asc' || typeDesc === 'desc') ? typeDesc : '',
  };
}
