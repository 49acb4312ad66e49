/*
 * Draws the layer over a film: author and title, the round of buttons, and the bar that leads to
 * the comments. Heart and Star read their mark out of the video and hand it to useAtOnce, which
 * shows the tapped state while the request is under way and then lets the mark decide again. Both
 * are keyed by the video's id, so a tap still pending for one video is not shown on the next.
 */
import { useSignal } from '@preact/signals';
import { assetFolder, goTo, isApp } from 'shell';
import type { Praised } from '../../ui/comments/praise';
import { HeadPicture } from '../../ui/pictures/head-picture';
import { LineIcon } from '../../ui/pictures/line-icon';
import { shownText } from '../../ui/texts/kept-text';
import { likeCount } from '../video-rules';
import { fn_review, openPop } from './comments';
import { favouriteOf, favourites, fn_share, likeOf, likes } from './marks';
import { commentCounts, type Video } from './ring';

/** What lies over a film: whose it is, and what one can do with it. */
export const Controls = ({ of: video }: { of: Video }) => (
  <>
    <div class="about">
      <p class="author">
        <HeadPicture src={video.user_head} size={40} />
        <b class="one-line">{shownText(video.author)}</b>
      </p>
      <h1 class="two-lines">{shownText(video.title)}</h1>
    </div>
    <div class="acts">
      {video.hyperlink_url && (
        <button type="button" class="buy" aria-label="去购买" onClick={() => goTo(video.hyperlink_url)}>
          <LineIcon path="M5 8h14l-1 11a1 1 0 0 1-1 1H7a1 1 0 0 1-1-1zM9 8a3 3 0 0 1 6 0M9 12a3 3 0 0 0 6 0" />
        </button>
      )}
      {isApp() && (
        <button type="button" aria-label="分享" onClick={() => fn_share(video)}>
          <LineIcon path="M13 5v4C6 9.500 4 14 4 19c2.500-3.500 5-5 9-5v4l7-6.500z" />
        </button>
      )}
      <Heart key={video.id} of={video} />
    </div>
    <div class="bar">
      <button type="button" class="say" onClick={() => fn_review(video)}>
        写点什么~
      </button>
      <button type="button" class="count" aria-label="查看评论" onClick={() => openPop(video)}>
        <LineIcon path="M6 5h12a2 2 0 0 1 2 2v7a2 2 0 0 1-2 2h-6l-5 4v-4H6a2 2 0 0 1-2-2V7a2 2 0 0 1 2-2z" />
        {commentCounts.value[video.id] ?? 0}
      </button>
      <Star key={video.id} of={video} />
    </div>
  </>
);

/** Shows what a tap wants until it is known what has become of it. */
function useAtOnce(mark: Praised, toggle: (mark: Praised) => Promise<void> | undefined) {
  // Null means that no tap is pending; true or false is the state the last tap asked for.
  const isWanted = useSignal<boolean | null>(null);
  // For an unmarked video is_praise is 0 and the button is off. A tap turns it on at once; when
  // the request ends the wish goes, and is_praise decides: 1 if the change was written to the
  // video, 0 if not.
  const isOn = isWanted.value ?? mark.is_praise === 1;
  const tap = async () => {
    // A tap during a running request is dropped, so two toggles of one button do not overlap.
    if (isWanted.value !== null) return;
    isWanted.value = !isOn;
    try {
      await toggle(mark);
    } finally {
      // Runs after a rejection too. Without it the guard above would hold the button locked.
      isWanted.value = null;
    }
  };
  return { isOn, tap };
}

/**
 * The number comes from the mark and not from the wish, so the heart turns red first and the count
 * moves once the video itself has changed.
 */
function Heart({ of: video }: { of: Video }) {
  const like = likeOf(video);
  const { isOn, tap: fn_like } = useAtOnce(like, likes.toggle);
  return (
    <button type="button" class="like" aria-label="喜欢" aria-pressed={isOn} onClick={fn_like}>
      {isOn ? (
        <img src={`${assetFolder}icons/red-heart.svg`} alt="" />
      ) : (
        <LineIcon path="M12 20C5 15 3 12 3 8.500A4.500 4.500 0 0 1 12 7a4.500 4.500 0 0 1 9 1.500C21 12 19 15 12 20z" />
      )}
      <b>{likeCount(like.false_praise)}</b>
    </button>
  );
}

function Star({ of: video }: { of: Video }) {
  const { isOn, tap: fn_collect } = useAtOnce(favouriteOf(video), favourites.toggle);
  return (
    <button type="button" class="star" aria-label="收藏" aria-pressed={isOn} onClick={fn_collect}>
      <LineIcon path="m12 4 2.500 5.100 5.500.8-4 3.900 1 5.600-5-2.700-5 2.700 1-5.600-4-3.900 5.500-.8z" />
    </button>
  );
}
