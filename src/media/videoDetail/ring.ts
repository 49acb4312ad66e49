import { signal } from '@preact/signals';
import { $_GET, noRecord, stored } from 'shell';
import { type ArticleDetail, findArticle, findComments } from '../../content/articles';
import type { Comment } from '../../ui/comments/comment';
import { type Frame, findFrame } from '../../ui/films/frame';
import { type PagedRows, pagedRows } from '../../ui/lists/paged-list';
import { remembered } from '../../ui/remembered';
import { arrival, type Needed, needed } from '../../ui/waiting/needed';
import { endsOf } from '../video-rules';

export interface Video extends ArticleDetail {
  address: string;
  /** Of its pictures, where the object store knows it. */
  frame?: Frame;
  prevId: number | string;
  nextId: number | string;
  comments: PagedRows<Comment>;
}

export type Move = 'prev' | 'next' | '';

/** A place of the column, which goes on without end to both sides, and the video that stands there. */
interface Slot {
  place: number;
  id: string;
  video: Needed<Video>;
}

/** So many videos are ready on each side of the one in front. */
export const reach = 3;

/** Where the shopper is, counted from the video that he opened. */
export const place = signal(0);
const slots = signal<Slot[]>([]);

/** The video that he saw last, for when the page is loaded again. */
const videoId = remembered('videoId', $_GET.id ?? '');

/** How many comments a video has, by its number. */
export const commentCounts = signal<Record<string, number | undefined>>({});

/** The video at a place. Whoever is faster than the videos waits for the last one before it. */
export function videoAt(wanted: number): Needed<Video> | undefined {
  const [slot] = [...slots.value].sort((a, b) => distance(a, wanted) - distance(b, wanted));
  return slot && (slot.place === wanted || slot.video.isMissing.value) ? slot.video : undefined;
}

/** Those that are there, on all places. */
export const allVideos = () => slots.value.flatMap(({ video }) => video.answer.value ?? []);

export const videoInFront = () => videoAt(place.value)?.answer.value ?? undefined;

const distance = (slot: Slot, wanted: number) => Math.abs(slot.place - wanted);

/** Begins with the video of the page's address, and gives it once it is there. */
export function start(): Promise<Video> {
  const slot = slotFor(0, videoId.value, '');
  slots.value = [slot];
  place.subscribe(extend);
  slot.video.ask();
  return arrival(slot.video);
}

/** Asks anew for all videos, as for another member. */
export function renew(): void {
  for (const { video } of slots.value) video.renew();
}

/** Shows what has become of a video, wherever it stands. */
export function change(id: number | string, how: (video: Video) => Partial<Video>): void {
  const found = new Set(slots.value.filter((slot) => slot.id === String(id)).map(({ video }) => video));
  for (const { answer } of found) if (answer.value) answer.value = { ...answer.value, ...how(answer.value) };
}

function slotFor(at: number, id: number | string, move: Move): Slot {
  // In a short column the same one comes again soon.
  const known = slots.peek().find((slot) => slot.id === String(id))?.video;
  const video = known ?? needed(() => set_slide(String(id), move));
  // Also when it comes at a second try.
  if (!known) video.answer.subscribe((found) => found && extend());
  if (!video.answer.peek()) video.ask();
  return { place: at, id: String(id), video };
}

/** Each video names its neighbours, so the next one is asked for once the one before is there. */
function extend(): void {
  const at = place.peek();
  let all = slots.peek();
  for (const side of [-1, 1]) {
    for (;;) {
      const end = all.reduce((one, other) => ((other.place - one.place) * side > 0 ? other : one));
      const video = end.video.answer.peek();
      if (!video || (end.place - at) * side >= reach) break;
      const next =
        side > 0
          ? slotFor(end.place + 1, video.nextId, 'next')
          : slotFor(end.place - 1, video.prevId, 'prev');
      all = [...all, next];
    }
  }
  const nearest = Math.min(...all.map((slot) => distance(slot, at)));
  slots.value = all.filter((slot) => distance(slot, at) <= Math.max(reach, nearest));
  const shown = all.find((slot) => slot.place === at);
  if (shown) videoId.value = shown.id;
}

async function set_slide(id: string, move: Move): Promise<Video> {
  const { columnid } = $_GET;
  const found = await findArticle(id, { consult_column_id: columnid, move });
  const address = filmIn(found.content);
  if (!address) throw noRecord();
  const ends = endsOf(columnid, {
    videoID: stored.record('videoID'),
    vFirstID: stored.text('vFirstID') ?? undefined,
    vLastID: stored.text('vLastID') ?? undefined,
  });
  const comments = commentsOn(id);
  comments.next();
  return {
    ...found,
    address,
    // Without its size a film keeps its proportions, and the next time it is known.
    frame: await Promise.race([get_videoData(id, address, move), noLonger()]),
    prevId: found.previous_id || ends.vLastID,
    nextId: found.next_id || ends.vFirstID,
    comments,
  };
}

/** The body of the article is markup with the film in it. A parsed document loads nothing. */
function filmIn(content: string): string | undefined {
  const page = new DOMParser().parseFromString(content, 'text/html');
  const address = page.querySelector('video[src], video source[src]')?.getAttribute('src') ?? '';
  return /^(https?:)?\/\//.test(address) ? address : undefined;
}

const noLonger = () => new Promise<undefined>((end) => setTimeout(() => end(undefined), 1000));

/** What the object store knows of a film is asked for once on each phone. */
async function get_videoData(id: string, src: string, move: Move): Promise<Frame | undefined> {
  const known = stored.record('avinfoData');
  if (known?.[id]) return known[id];
  const frame = await findFrame(src, { move });
  if (frame) stored.set('avinfoData', { ...stored.record('avinfoData'), [id]: frame });
  return frame;
}

function commentsOn(id: string): PagedRows<Comment> {
  const load = async (x: number, y: number) => {
    const { rows, total } = await findComments(id, x, y);
    commentCounts.value = { ...commentCounts.value, [id]: total };
    return rows;
  };
  // What was written meanwhile has pushed the others on by one.
  const keep = (page: Comment[]) =>
    page.filter((row) => list.isOld.value || !list.rows.value.some((shown) => shown.id === row.id));
  const list: PagedRows<Comment> = pagedRows(load, { count: 15, keep });
  return list;
}
