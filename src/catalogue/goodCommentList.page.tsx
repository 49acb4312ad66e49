/*
 * Shows the reviews of one product page by page, with their number, pictures, answers and praise.
 * `reviews` fetches the rows and sets `count` on the way from the same answer. `praises` works on
 * those same rows: it finds a review by its id and writes the changed one back into the list. A
 * praise that was left pending is taken up again after the first rows have come.
 */
import { signal } from '@preact/signals';
import { useLayoutEffect, useRef } from 'preact/hooks';
import {
  $_GET,
  askWhole,
  asList,
  back,
  get_datetime,
  Nothing,
  phoneUser,
  ready,
  set_header,
  show,
  takePending,
} from 'shell';
import { type Praised, PraiseSwitch, praising } from '../ui/comments/praise';
import { ListBox } from '../ui/lists/list-box';
import { pagedRows } from '../ui/lists/paged-list';
import { Author } from '../ui/pictures/author';
import { Media } from '../ui/pictures/comment-media';
import type { Review } from './records';

const goodId = $_GET.goodId ?? '';

/**
 * The total comes with each page, so `count` follows the latest answer; without a total it becomes
 * 0. The user's id goes along where there is one.
 */
const reviews = pagedRows<Review>(async (x, y) => {
  const { data, total = 0 } = await askWhole('productshow/find_comment', {
    product_id: goodId,
    y,
    x,
    user_id: phoneUser.value?.user_id,
  });
  count.value = Number(total);
  return asList(data);
});
/** How many reviews there are in all. */
const count = signal(0);

// The pending praise waits for `next`, so that the rows which it will change are loaded first.
ready(() => {
  set_header('goodCommentList', '商品评价');
  show(<Reviews />);
  const pending = takePending();
  if (pending) reviews.next().then(() => praises.resume(pending));
});

/**
 * Ids are compared as text, because `find` gets its id as a string. `change` lays the new fields
 * over the row but keeps the row's own id: 7 and “7” match, and the row stays 7. The array is
 * replaced, so that the list draws again.
 */
const praises = praising(1, {
  find: async (id) => (await reviews.findNow()).find((review) => String(review.id) === id),
  change: (now) => {
    const { rows } = reviews;
    rows.value = rows.value.map((row) =>
      String(row.id) === String(now.id) ? { ...row, ...now, id: row.id } : row,
    );
  },
});

/** Here a praise is for good. */
const doZhang = (review: Praised) => Number(review.is_praise) !== 1 && praises.toggle(review);

const Reviews = () => (
  <div class="still-screen">
    <ListBox
      of={reviews}
      class="review-list"
      empty={
        <Nothing picture="speech-balloon" lead={['返回', back]}>
          暂无评论
        </Nothing>
      }
      end="已经显示全部评论了"
      row={(review) => <Row key={review.id} review={review} />}
    >
      {count.value > 0 && <p class="review-count">{count}人评价</p>}
    </ListBox>
  </div>
);

/**
 * A space follows each colon of the attributes: “颜色:红” becomes “颜色: 红”. Without answers no list is
 * drawn.
 */
function Row({ review }: { review: Review }) {
  const { create_time, product_attribute, childList } = review;
  return (
    <li>
      <header>
        <Author of={review} size={32} />
        <PraiseSwitch of={review} toggle={doZhang} />
      </header>
      <p class="bought">
        <time>{get_datetime(create_time, '-').date1}</time>
        {(product_attribute ?? '').replace(/:/g, ': ')}
      </p>
      <LongText text={review.comment_content} />
      <Media of={review} />
      {childList?.length > 0 && (
        <ul class="answers">
          {childList.map(({ comment_content }, place) => (
            <li key={place}>[商家回复]: {comment_content}</li>
          ))}
        </ul>
      )}
    </li>
  );
}

/** Three lines of a text, and the rest on a tap. */
function LongText({ text }: { text: string }) {
  const box = useRef<HTMLParagraphElement>(null);
  // The ref keeps the first signal through later drawings. It starts as “cut” because the text can
  // be measured only while the class that shortens it is in force.
  const state = useRef(signal<'short' | 'cut' | 'whole'>('cut')).current;
  // Measures once, before the browser paints, so a short text never flashes its button. One pixel
  // of slack allows for rounding: a content height of 61 in a box of 60 is short, 62 stays cut.
  useLayoutEffect(() => {
    if (box.current && box.current.scrollHeight <= box.current.clientHeight + 1) state.value = 'short';
  }, []);
  const isCut = state.value === 'cut';
  // Switches between “cut” and “whole” only; a short text has no button that could call this.
  const showComment = () => {
    state.value = isCut ? 'whole' : 'cut';
  };
  return (
    <>
      <p class={`text ${isCut ? 'cut' : ''}`} ref={box}>
        {text}
      </p>
      {state.value !== 'short' && (
        <button type="button" class="toggle" aria-expanded={!isCut} onClick={showComment}>
          {isCut ? '点击展开' : '点击收缩'}
        </button>
      )}
    </>
  );
}
