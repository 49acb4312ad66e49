import { back } from 'shell';
import { type Look, sendOnce } from '../../ui/outcome';
import type { PreparedComment } from '../prepared-comment';

/** What is commented on: bought goods, or an article. */
type About = 1 | 2;

const lookAtComments: Look = {
  text: '没有收到发表结果，评论可能已经发表。请先返回查看，再决定是否重新发表。',
  lead: { name: '返回查看', follow: () => back() },
};

/** Resolves with the red packets that the comment has earned. */
export async function add_comment(comment: PreparedComment, obj_type: About): Promise<number> {
  const { order_number, product_id, product_attribute, comment_content } = comment;
  // Pictures that are sent again have other addresses.
  const wish = [order_number, product_id, product_attribute, comment_content].join(' ');
  // Bought goods are reviewed once.
  const doubt = obj_type === 1 ? ({ wish, canRepeat: true } as const) : { wish, look: lookAtComments };
  const form = {
    comment_content,
    comment_points: comment.comment_points,
    image: comment.image.join(),
    is_anonymous: comment.is_anonymous,
    order_number,
    product_id,
    product_attribute,
    video: comment.video.join(),
    obj_type,
  };
  const data = await sendOnce<{ giveIntegral?: number } | null>('phone/product/add_comment', form, doubt);
  return Number(data?.giveIntegral) || 0;
}

export const shortest = 6;
