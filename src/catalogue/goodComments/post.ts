import { send, toast } from 'shell';
import type { PreparedComment } from '../prepared-comment';

/** What is commented on: bought goods, or an article. */
type About = 1 | 2;

/** Resolves with the red packets that the comment has earned. */
export async function add_comment(comment: PreparedComment, obj_type: About): Promise<number> {
  const data = await send<{ giveIntegral?: number } | null>('phone/product/add_comment', {
    comment_content: comment.comment_content,
    comment_points: comment.comment_points,
    image: comment.image.join(),
    is_anonymous: comment.is_anonymous,
    order_number: comment.order_number,
    product_id: comment.product_id,
    product_attribute: comment.product_attribute,
    video: comment.video.join(),
    obj_type,
  });
  return Number(data?.giveIntegral) || 0;
}

/** Resolves once the member has read that all went well. */
export const tellSuccess = () => new Promise<void>((read) => toast('评价成功', 1000, '', read));

export const shortest = 6;
