import './comment.css';
import { Author, type Authored } from '../pictures/author';
import { type CommentMedia, Media } from '../pictures/comment-media';
import { shownText } from '../texts/kept-text';
import { OnTop } from '../texts/on-top';
import { type Praised, PraiseSwitch } from './praise';

/** What somebody says below an article or a video. */
export interface Comment extends Authored, CommentMedia, Praised {
  id: number;
  /** Its author. */
  user_id?: number;
  create_time: number;
  comment_content: string;
  /** 1: pinned. */
  is_top: number;
  /** 1: its author has bought what he writes about. */
  obj_type: number;
  /** What its author, or another member, has answered. */
  childList: { comment_content: string; user_name?: string }[] | null;
}

/** One row of a list of comments. `age` says when it was written, in the words of the page. */
export const CommentRow = ({
  of: comment,
  age,
  toggle,
  reply,
}: {
  of: Comment;
  age: string;
  toggle: (of: Praised) => void;
  /** Where members talk to each other: begins an answer to this one. */
  reply?: () => void;
}) => (
  <li class="comment">
    <header>
      <Author of={comment} size={32} />
      {Number(comment.is_top) === 1 && <OnTop />}
      {Number(comment.obj_type) === 1 && <i class="bought-badge">购买用户</i>}
      <PraiseSwitch of={comment} none="" toggle={toggle} />
    </header>
    <p class="text">{shownText(comment.comment_content)}</p>
    <p class="age">
      <time>{age}</time>
      {reply && (
        <>
          {' • '}
          <button type="button" onClick={reply}>
            回复
          </button>
        </>
      )}
    </p>
    <Media of={comment} />
    {(comment.childList ?? []).length > 0 && (
      <ul class="answers-below">
        {comment.childList?.map(({ comment_content, user_name }, place) => (
          <li key={place}>
            {reply && user_name ? <b>{shownText(user_name)}：</b> : '[作者回复]: '}
            {shownText(comment_content)}
          </li>
        ))}
      </ul>
    )}
  </li>
);
