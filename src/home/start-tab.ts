/** What decides with which tab the home page starts. Tabs count from 0, `p` from 1. */
interface Wishes {
  /** The number that the page's address asks for. */
  p?: string;
  /** Where the shopper was when he left the page. */
  left?: string | null;
  /** The tab that the mall has chosen. */
  homePage: number;
}

export function startTab({ p, left, homePage }: Wishes, count: number): number {
  const last = Math.max(count - 1, 0);
  const asked = Number.parseInt(p ?? '', 10);
  if (asked >= 1) return Math.min(asked - 1, last);
  const place = left ? Number(left) : -1;
  return Number.isInteger(place) && place >= 0 && place < count ? place : Math.min(homePage, last);
}
