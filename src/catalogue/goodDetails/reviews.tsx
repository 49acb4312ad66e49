/*
 * Asks for the first few reviews of the product together with the number of all of them, and draws
 * both as a block of the page. `getCommentList` starts the question; the block stays away until
 * there is an answer, or shows `Missing` when that has failed.
 */
import { askWhole, asList, get_datetime, goTo, phoneUser } from 'shell';
import { Author } from '../../ui/pictures/author';
import { Missing, needed } from '../../ui/waiting/needed';
import type { Review } from '../records';
import { goodId } from './product';

const reviews = needed(async () => {
  const { data, total = 0 } = await askWhole('productshow/find_comment', {
    product_id: goodId,
    x: 0,
    y: 2,
    user_id: phoneUser.value?.user_id,
  });
  // `total` may come as text or not at all: "35" becomes 35, and a missing one 0, which shows 暂无评价
  // instead of the second button.
  return { rows: asList<Review>(data), total: Number(total) };
});

export const getCommentList = reviews.ask;

const openAll = () => goTo(`goodCommentList?goodId=${Number.parseInt(goodId, 10)}`);

/** The newest reviews, and the way to all of them. */
export function Reviews() {
  const newest = reviews.answer.value;
  if (!newest) return reviews.isMissing.value ? <Missing of={reviews} /> : null;
  const { rows, total } = newest;
  return (
    <section class="block reviews">
      <button type="button" class="cell go" onClick={openAll}>
        <h2>{`用户评价(${total})`}</h2>
        <span>查看全部</span>
      </button>
      <ul>
        {rows.map((review) => (
          <li key={review.id}>
            <Author of={review} size={28} />
            <time>{get_datetime(review.create_time, '/').date7}</time>
            <p>{review.comment_content}</p>
          </li>
        ))}
      </ul>
      {total > 0 ? (
        <button type="button" class="button soft grey all" onClick={openAll}>
          查看更多
        </button>
      ) : (
        <p class="none">暂无评价</p>
      )}
    </section>
  );
}
