/** Unread messages by category, in the server's order: activity, notices, parcels. */
export type Counts = Record<string, number | string>;

/** The badge texts: of the tab bar's message entry, and of the message page's tabs (notices, activity, parcels). */
export function unreadBadges(data: Counts[]): { all: string; tabs: [string, string, string] } {
  const counts = Object.values(data[0] ?? {}).map((count) => Number.parseInt(String(count), 10) || 0);
  const [activity = 0, notices = 0, parcels = 0] = counts;
  const sum = counts.reduce((total, count) => total + count, 0);
  return { all: badge(sum), tabs: [badge(notices), badge(activity), badge(parcels)] };
}

const badge = (count: number) => (count > 99 ? '99+' : count ? String(count) : '');
