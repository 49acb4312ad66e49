/*
 * Reads the like and favourite marks out of a video and offers videos for sharing. The find
 * callbacks take a mark from a freshly found article, and the change callbacks write the outcome
 * back by id, so it reaches that video even when another is in front. Sharing has two ways:
 * fn_share opens a sheet for a given video, and setWeChatShare offers the one in front, outside
 * the app.
 */
import { isApp, offerWeChatShare, packDomain, replaceable, return_newsrc, withReferee } from 'shell';
import { findArticle } from '../../content/articles';
import { keeping, praising } from '../../ui/comments/praise';
import { inform } from '../../ui/over/dialog';
import { openShareSheet } from '../../ui/over/share-sheet';
import { change, type Video, videoInFront } from './ring';

type Marked = Pick<Video, 'id' | 'praise_id' | 'favorite_id' | 'false_praise'>;

/**
 * Any filled praise_id counts as 1. A false_praise of "12" becomes 12; a missing or unreadable one
 * becomes 0.
 */
export const likeOf = ({ id, praise_id, false_praise }: Marked) => ({
  id,
  is_praise: praise_id ? 1 : 0,
  false_praise: Number(false_praise) || 0,
});
export const favouriteOf = ({ id, favorite_id }: Marked) => ({
  id,
  is_praise: favorite_id ? 1 : 0,
  false_praise: 0,
});

/** A mark counts for the video for which it was tapped, whichever is in front when the answer comes. */
export const likes = praising(2, {
  find: async (id) => likeOf(await findArticle(id)),
  // Writes 1 or 0 into praise_id and not a real id, which is enough because likeOf merely asks
  // whether it is filled.
  change: ({ id, is_praise: praise_id, false_praise }) => change(id, () => ({ praise_id, false_praise })),
});
export const favourites = keeping(3, {
  find: async (id) => favouriteOf(await findArticle(id)),
  change: ({ id, is_praise: favorite_id }) => change(id, () => ({ favorite_id })),
});

const shareLink = ({ id }: Video) => withReferee(`${packDomain}videoDetail.html?id=${id}`);

export function fn_share(video: Video): void {
  openShareSheet({
    title: video.author,
    content: video.title,
    href: shareLink(video),
    picture: return_newsrc(video.image),
    // Videos bring no reward.
    shared: () => undefined,
  });
}

replaceable.setWeChatShare = () => {
  const video = videoInFront();
  // Before the front video has arrived there is nothing to offer.
  if (!video || isApp()) return;
  offerWeChatShare(
    () => {
      // A swipe may be faster than the signature.
      const shown = videoInFront() ?? video;
      const { author: title, title: desc, image } = shown;
      return { title, desc, link: shareLink(shown), imgUrl: return_newsrc(image) };
    },
    () => undefined,
    () => inform('签名校验接口获取失败!'),
  );
};
