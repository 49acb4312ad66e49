import { signal } from '@preact/signals';
import { useLayoutEffect, useRef } from 'preact/hooks';
import {
  $_GET,
  askWhole,
  asList,
  asMember,
  back,
  get_datetime,
  Nothing,
  type Pending,
  phoneUser,
  ready,
  send,
  set_header,
  show,
  takePending,
} from 'shell';
import { PagedList, pagedRows } from '../ui/lists/paged-list';
import { PullDown } from '../ui/lists/pull-down';
import { Author } from '../ui/pictures/author';
import { Media } from '../ui/pictures/comment-media';
import type { Review } from './records';

const goodId = $_GET.goodId ?? '';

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

ready(() => {
  set_header('goodCommentList', '商品评价');
  show(<Reviews />);
  const pending = takePending();
  if (pending?.name === 'doZhang') resume(pending);
});

/** The reviews whose praise is on its way. */
const praising = new Set<number>();

function doZhang({ id, is_praise }: Review): Promise<void> | undefined {
  if (Number(is_praise) === 1 || praising.has(id)) return;
  return asMember({ name: 'doZhang', argument: String(id) }, async () => {
    praising.add(id);
    try {
      await praise(id);
      const { rows } = reviews;
      rows.value = rows.value.map((row) =>
        row.id === id ? { ...row, is_praise: 1, false_praise: Number(row.false_praise) + 1 } : row,
      );
    } finally {
      praising.delete(id);
    }
  });
}

const praise = (id: number | string) => send(`phone/praise/add_praise`, { obj_id: id, obj_type: 1 });

/** The member has been a guest when he praised a review; it may be one that he had praised before. */
async function resume({ argument = '' }: Pending): Promise<void> {
  await reviews.next();
  const review = reviews.rows.value.find(({ id }) => String(id) === argument);
  if (review) await doZhang(review);
  else await praise(argument);
}

const Reviews = () => (
  <div class="still-screen">
    <PullDown refresh={reviews.reload}>
      {count.value > 0 && <p class="review-count">{count}人评价</p>}
      <PagedList
        of={reviews}
        class="review-list"
        empty={
          <Nothing picture="speech-balloon" lead={['返回', back]}>
            暂无评论
          </Nothing>
        }
        end="已经显示全部评论了"
        row={(review) => <Row key={review.id} review={review} />}
      />
    </PullDown>
  </div>
);

function Row({ review }: { review: Review }) {
  const { create_time, product_attribute, childList } = review;
  return (
    <li>
      <header>
        <Author of={review} size={32} />
        <Praise review={review} />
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

function Praise({ review }: { review: Review }) {
  const isPraised = Number(review.is_praise) === 1;
  return (
    <button type="button" class="praise" aria-pressed={isPraised} onClick={() => doZhang(review)}>
      <svg viewBox="0 0 24 24" aria-hidden="true">
        <path d="M7 10.500v9H4.500v-9zM7 10.500l4-7c1.700 0 2.500 1.200 2.200 2.800l-.6 3.200h5.200c1.300 0 2.200 1.200 1.900 2.400l-1.500 6c-.2.900-1 1.600-2 1.600H7" />
      </svg>
      {Number(review.false_praise) || '点赞'}
    </button>
  );
}

/** Three lines of a text, and the rest on a tap. */
function LongText({ text }: { text: string }) {
  const box = useRef<HTMLParagraphElement>(null);
  const state = useRef(signal<'short' | 'cut' | 'whole'>('cut')).current;
  useLayoutEffect(() => {
    if (box.current && box.current.scrollHeight <= box.current.clientHeight + 1) state.value = 'short';
  }, []);
  const isCut = state.value === 'cut';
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
