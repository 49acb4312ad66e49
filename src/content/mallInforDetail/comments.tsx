/*
 * Shows an article's comments below it and lets a reader praise them or go on to write one. The
 * rows come from one answer, `comments`, which the list draws and which a praise changes in place,
 * so the list need not be asked for again. Outside the mall, when `iswx` is set, both buttons only
 * lead to the app. After a sign-in, `resumeComment` picks up the writing or the praise that was
 * waiting.
 */
import { asMember, goTo, type Pending, stored } from 'shell';
import { CommentRow } from '../../ui/comments/comment';
import { praising } from '../../ui/comments/praise';
import { Missing, needed } from '../../ui/waiting/needed';
import { findComments } from '../articles';
import { set_time } from '../dates';
import { id, iswx, loadApp } from './about';

/**
 * Serves two callers: `comments` fills the list with it, and `praises` runs it afresh to look up a
 * single comment.
 */
const find = async () => (await findComments(id, 0, 100)).rows;
const comments = needed(find);
export const get_discuss = comments.ask;

const praises = praising(1, {
  find: async (wanted) => (await find()).find((comment) => String(comment.id) === wanted),
  change: ({ id: changed, ...now }) => {
    const { answer } = comments;
    const shown = answer.value ?? [];
    // The row is replaced by a copy and the list by a new array, because a signal tells its
    // readers only when it gets another value. Ids are compared as text, so 7 and "7" match.
    answer.value = shown.map((row) => (String(row.id) === String(changed) ? { ...row, ...now } : row));
  },
});

/** Hands the article over to the page on which comments are written. */
const writeComment = (title: string) =>
  asMember({ name: 'writeComment' }, () => {
    const prepared = {
      comment_content: '',
      comment_points: 5,
      image: [],
      is_anonymous: 0,
      order_number: '',
      product_id: id,
      product_attribute: title,
      video: [],
    };
    stored.set('evaluateGood', [prepared]);
    goTo('goodComments?type=2');
  });

/** Takes up what a guest was doing here when he had to sign in. */
export async function resumeComment(pending: Pending, title: string): Promise<void> {
  // Writing needs no list. A praise does: its change is mapped over the rows in `comments`, so
  // they are asked for first.
  if (pending.name === 'writeComment') return writeComment(title);
  await get_discuss();
  await praises.resume(pending);
}

export function Comments({ title }: { title: string }) {
  // Undefined until an answer has come. The text for no comments therefore waits for a list of
  // length 0 and does not appear while loading.
  const shown = comments.answer.value;
  return (
    <section class="article-comments">
      <header>
        <h2>全部评论</h2>
        <button type="button" class="button soft" onClick={() => (iswx ? loadApp() : writeComment(title))}>
          写评论
        </button>
      </header>
      {!shown && comments.isMissing.value && <Missing of={comments} />}
      {shown?.length === 0 && <p class="none">还没评论，你的机会来了</p>}
      <ul>
        {shown?.map((comment) => (
          <CommentRow
            key={comment.id}
            of={comment}
            age={set_time(Number(comment.create_time))}
            toggle={iswx ? loadApp : praises.toggle}
          />
        ))}
      </ul>
    </section>
  );
}
