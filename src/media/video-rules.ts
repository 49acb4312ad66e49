/** The first and the last video of a column. After the last one comes the first again. */
export interface Ends {
  vFirstID: number | string;
  vLastID: number | string;
}

/** What the lists of videos have left on the phone: the ends of every column, and those of the one that came last. */
export interface KeptEnds extends Partial<Ends> {
  videoID: Record<string, Ends> | null;
}

/** The column to which a video belongs that was opened without one. */
const usualColumn = 29;
/** Two videos that every mall has, for a phone that has seen no list yet. */
const usualEnds: Ends = { vFirstID: 596, vLastID: 333 };

export function endsOf(column: string | undefined, { videoID, vFirstID, vLastID }: KeptEnds): Ends {
  const known = videoID?.[Number(column) || usualColumn];
  return {
    vFirstID: known?.vFirstID || vFirstID || usualEnds.vFirstID,
    vLastID: known?.vLastID || vLastID || usualEnds.vLastID,
  };
}

/** What a list of videos leaves, as far as it has been loaded. `last` is the mall's own word on where it ends. */
export function keptEnds(
  { videoID }: Pick<KeptEnds, 'videoID'>,
  { id, article_id: last }: { id: number; article_id?: number },
  rows: { id: number }[],
): KeptEnds | undefined {
  const [first] = rows;
  const loaded = rows[rows.length - 1];
  if (!first || !loaded) return;
  const ends = { vFirstID: first.id, vLastID: last || loaded.id };
  const vLastID = rows.length < 10 ? loaded.id : ends.vLastID;
  return { videoID: { ...videoID, [id]: ends }, vFirstID: first.id, vLastID };
}

/** How often a video was played. */
export function playCount(read: number | undefined): string {
  const count = Number(read) || 0;
  if (!count) return '';
  return `${count > 10_000 ? `${inTenThousands(count)}万` : count}次播放`;
}

/** How many like a video. */
export const likeCount = (count: number): string =>
  count < 10_000 ? String(count || '') : `${inTenThousands(count)}w`;

const inTenThousands = (count: number) => (count / 10_000).toFixed(1);

/** How long ago somebody has written something. */
export function calc_date(time: number, now = Date.now()): string {
  const minutes = Math.max(Math.floor((now - time) / 60_000), 0);
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);
  if (days >= 30) return '一个月前';
  if (days) return `${days}天前`;
  if (hours) return `${hours}小时前`;
  return minutes ? `${minutes}分钟前` : '刚刚';
}
