/*
 * Shows the comments of a video in a sheet and lets the member praise, answer and write. The list
 * hangs on `talkedAbout` and `isOpen`, the editor on `draft`, `text` and `isWriting`, so each
 * opens by itself. `submit` turns the draft into plain words, `say` sends them, and `show` puts
 * the result into the rows of the video it was written for. The words are also handed to
 * `asMember` as JSON, from which `resumeComment` can finish the job later.
 */
import './comments.css';
import { signal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import { asMember, Nothing, type Pending, phoneUser, toast } from 'shell';
import { findComments } from '../../content/articles';
import { textOf } from '../../ui/articles/article-card';
import { type Comment, CommentRow } from '../../ui/comments/comment';
import { praising } from '../../ui/comments/praise';
import { PagedList } from '../../ui/lists/paged-list';
import { PullDown } from '../../ui/lists/pull-down';
import { oneAtATime } from '../../ui/one-at-a-time';
import { sendOnce } from '../../ui/outcome';
import { Sheet } from '../../ui/over/sheet';
import { shownText } from '../../ui/texts/kept-text';
import { calc_date } from '../video-rules';
import { allVideos, commentCounts, type Video } from './ring';

/** The video whose comments lie over it. It stays while they slide away. */
const talkedAbout = signal<Video | null>(null);
const isOpen = signal(false);

/** What is being written: on which video, and in answer to which comment. */
interface Draft {
  video: Pick<Video, 'id' | 'comments'>;
  to?: Comment;
}
const draft = signal<Draft | null>(null);
const isWriting = signal(false);
const text = signal('');

export function openPop(video: Video): void {
  talkedAbout.value = video;
  isOpen.value = true;
}

/**
 * Leaves the draft and its text alone; the next `fn_review` replaces both.
 */
export function closePop(): void {
  isOpen.value = false;
  isWriting.value = false;
}

/**
 * Makes a new draft object even for the same video, which is what makes the field take the focus
 * again.
 */
export function fn_review(video: Draft['video'], to?: Comment): void {
  draft.value = { video, to };
  text.value = '';
  isWriting.value = true;
}

/** What a new comment needs to be sent: also by a guest, once he has signed in. */
interface Words {
  product_id: number;
  comment_content: string;
  fid?: number;
  to_user_id?: number;
}

interface Written {
  id: number;
  comment_content: string;
  create_time: number;
  login_user_id: number;
  login_user_name: string;
  login_user_head: string;
}

const submit = oneAtATime(async () => {
  // Trimmed before it is measured: five characters between spaces are still too few, six are
  // enough.
  const comment_content = text.value.trim();
  if (!draft.value) return;
  const { video, to } = draft.value;
  if (!comment_content) return toast('评论内容不能为空', 1000);
  if (comment_content.length < 6) return toast('评论内容不能少于6个字', 1000);
  // Without `to` the last two are undefined, and JSON leaves them out.
  const words = { product_id: video.id, comment_content, fid: to?.id, to_user_id: to?.user_id };
  await asMember({ name: 'comment', argument: JSON.stringify(words) }, async () => {
    // `video` was taken before the wait, so the comment lands where it was written even if another
    // draft has begun since.
    show(video, await say(words), to?.id);
    toast('评论成功', 1000);
    // An editor that was opened for another video in the meantime stays open.
    if (draft.value?.video === video) isWriting.value = false;
  });
});

async function say({ product_id, comment_content, fid, to_user_id }: Words): Promise<Written | Comment> {
  // Both ids of an answer go along or neither: spreading an undefined `fid` adds nothing.
  const fields = {
    comment_content,
    comment_points: 5,
    image: '',
    video: '',
    is_anonymous: 0,
    obj_type: 2,
    order_number: '',
    product_attribute: '666',
    product_id,
    ...(fid && { fid, to_user_id }),
  };
  return sendOnce<Written, Comment | undefined>('phone/product/add_comment', fields, {
    wish: true,
    // Looks for the comment among the first 15 by writer and text. An answer isn't looked for,
    // since it would stand inside another row.
    find: async () => {
      if (fid) return;
      const { rows } = await findComments(product_id, 0, 15);
      const isOwn = (row: Comment) =>
        row.user_id === phoneUser.value?.user_id && row.comment_content === comment_content;
      return rows.find(isOwn);
    },
  });
}

/** Puts a new comment first, and an answer below what it answers. */
function show({ id, comments }: Draft['video'], said: Written | Comment, fid?: number): void {
  const { rows } = comments;
  // What was just written names its writer in `login_user_…` fields; what `find` came upon is
  // already a row of the list.
  const own: Comment = 'login_user_id' in said ? commentOf(said) : said;
  // The rows are replaced, not changed in place, or the signal would not notice. If the answered
  // comment isn't loaded, nothing changes, and an answer doesn't raise the count.
  if (fid) {
    const { comment_content, user_name } = own;
    rows.value = rows.value.map((row) =>
      row.id === fid
        ? { ...row, childList: [...(row.childList ?? []), { comment_content, user_name }] }
        : row,
    );
    return;
  }
  // The list may have been loaded after the comment was sent and hold it already. Stopping here
  // avoids a second row and a count that is one too high.
  if (rows.value.some((row) => row.id === own.id)) return;
  rows.value = [own, ...rows.value];
  commentCounts.value = { ...commentCounts.value, [id]: (commentCounts.value[id] ?? 0) + 1 };
}

/**
 * Carries over the id, text and time, renames the writer's fields, and fills in what a comment
 * without praise or answers has.
 */
const commentOf = ({ login_user_id, login_user_name, login_user_head, ...said }: Written): Comment => ({
  ...said,
  user_id: login_user_id,
  user_name: login_user_name,
  user_head: login_user_head,
  obj_type: 2,
  is_anonymous: 0,
  is_top: 0,
  is_praise: 0,
  false_praise: 0,
  order_product: null,
  video: null,
  childList: [],
});

/** The video below which a comment stands, whichever is in front by now. */
const videoWith = (id: number | string) =>
  allVideos().find(({ comments }) => comments.rows.value.some((row) => String(row.id) === String(id)));

const praises = praising(1, {
  async find(id) {
    // A comment that isn't in the loaded rows is sought under the video that was opened last.
    const video = videoWith(id) ?? talkedAbout.value;
    if (!video) return;
    // Asks for as many rows as are loaded, but at least 15: with 40 on show it asks for 40, so
    // that a praised comment far down is found too.
    const { rows } = await findComments(video.id, 0, Math.max(video.comments.rows.value.length, 15));
    return rows.find((row) => String(row.id) === id);
  },
  // Merges only the given fields into the row. Ids are compared as strings because they come as
  // numbers or as text.
  change({ id, ...now }) {
    const rows = videoWith(id)?.comments.rows;
    if (rows)
      rows.value = rows.value.map((row) => (String(row.id) === String(id) ? { ...row, ...now } : row));
  },
});

/** Does what a guest wanted to say or to praise, and shows it to him among the comments. */
export async function resumeComment(pending: Pending, video: Video): Promise<void> {
  if (pending.name === 'praise1') {
    // Comes first because it sets `talkedAbout`, on which `praises.find` falls back while the rows
    // are still empty.
    openPop(video);
    return praises.resume(pending);
  }
  if (pending.name !== 'comment' || !pending.argument) return;
  const words: Words = JSON.parse(pending.argument);
  const said = await say(words);
  toast('评论成功', 1000);
  // The words are sent whatever video is in front, but shown only on the one they belong to.
  if (video.id !== words.product_id) return;
  show(video, said, words.fid);
  openPop(video);
}

export function Comments() {
  const video = talkedAbout.value;
  return (
    <>
      {video && (
        <Sheet isOpen={isOpen} title={textOf(video.summary) || '评论'} class="video-talk">
          <Talk on={video} />
          <footer>
            <button type="button" class="say" onClick={() => fn_review(video)}>
              写点什么~
            </button>
          </footer>
        </Sheet>
      )}
      <Editor />
    </>
  );
}

/**
 * In milliseconds. A pull that takes this long or longer doesn't close the list.
 */
const quick = 3000;

function Talk({ on: video }: { on: Video }) {
  const from = useRef<{ x: number; y: number; time: number } | undefined>(undefined);
  /** Pulled down at its top, the list goes away. */
  const touch = {
    onTouchStart({ touches: [finger], currentTarget }: TouchEvent & { currentTarget: HTMLElement }) {
      // Only a pull that starts at the top counts. Further down the same movement scrolls the
      // list, so no start is noted and `onTouchEnd` does nothing.
      const isAtTop = (currentTarget.firstElementChild?.scrollTop ?? 0) <= 0;
      from.current =
        isAtTop && finger ? { x: finger.clientX, y: finger.clientY, time: Date.now() } : undefined;
    },
    // A lifted finger is no longer in `touches`, only in `changedTouches`.
    onTouchEnd({ changedTouches: [finger] }: TouchEvent) {
      if (!from.current || !finger) return;
      const down = finger.clientY - from.current.y;
      // 40 down and 25 sideways closes the list; 40 down and 50 sideways doesn't, nor does 20
      // straight down.
      const isDown = down >= 30 && down >= Math.abs(finger.clientX - from.current.x);
      if (isDown && Date.now() - from.current.time < quick) isOpen.value = false;
    },
  };
  // The key on the video's id builds the list anew for another video, so it doesn't keep the
  // scroll position of the last one.
  return (
    <div class="talk-list" {...touch}>
      <PullDown key={video.id}>
        <PagedList
          of={video.comments}
          class="comment-list"
          outline="rows"
          empty={
            <Nothing picture="speech-balloon" lead={['快来抢沙发', () => fn_review(video)]}>
              还没评论，你的机会来了
            </Nothing>
          }
          end="评论到底了"
          row={(comment) => (
            <CommentRow
              key={comment.id}
              of={comment}
              age={calc_date(Number(comment.create_time))}
              toggle={praises.toggle}
              reply={() => fn_review(video, comment)}
            />
          )}
        />
      </PullDown>
    </div>
  );
}

function Editor() {
  const to = draft.value?.to;
  return (
    <Sheet isOpen={isWriting} title={to ? `回复 ${shownText(to.user_name)}` : '写评论'} class="video-editor">
      <Field />
      <footer>
        <button type="button" class="button" disabled={submit.isBusy.value} onClick={submit}>
          发表
        </button>
      </footer>
    </Sheet>
  );
}

/**
 * Reads `text` itself, so typing redraws this field and not the sheet around it.
 */
function Field() {
  const field = useRef<HTMLTextAreaElement>(null);
  // Runs for every new draft, not only when the field appears. `preventScroll` keeps the browser
  // from scrolling the page to the field.
  useEffect(() => field.current?.focus({ preventScroll: true }), [draft.value]);
  return (
    <textarea
      ref={field}
      rows={3}
      aria-label="评论"
      placeholder="您有什么想说的吗？留下您的想法吧"
      value={text.value}
      onInput={({ currentTarget }) => {
        text.value = currentTarget.value;
      }}
    />
  );
}
