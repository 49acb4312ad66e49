import { type Answers, type Question, refuse } from '../../answer';
import { addComment, addReview, type Review } from '../../data/reviews';
import { counted } from '../../lists';
import type { Mall, Member } from '../../mall';
import { articleAskedFor } from '../../readable';

export const answers: Answers = {
  /** Reviews of a product; with `obj_type` the comments on an article (2) or a merchant of the alliance (3). */
  'productshow/find_comment'(question) {
    const { mall, params, visitor } = question;
    const about = Number(params.obj_type ?? 1);
    const id = Number(params.product_id);
    if (about === 2) articleAskedFor(question, id);
    const member = visitor();
    const found = mall.reviews.filter((review) => review.about === about && review.product_id === id);
    return counted(
      found.map(({ praisedBy, about: _, ...review }) => ({
        ...review,
        ...(review.is_anonymous && nobody),
        is_praise: member && praisedBy.has(member.id) ? 1 : 0,
        false_praise: review.false_praise + praisedBy.size,
      })),
      params,
    );
  },

  /** A review of goods that were bought, or a comment on an article or a video. */
  'phone/product/add_comment'(question) {
    const { mall, params, member } = question;
    const own = member();
    const { obj_type = '1', order_number = '' } = params;
    const isReply = params.fid && params.fid !== '0';
    // Only what is said of articles gets answers.
    if (obj_type === '2' || isReply) articleAskedFor(question, params.product_id);
    const text = params.comment_content ?? '';
    if (!text.trim()) refuse('请填写评论内容');
    const points = Number(params.comment_points);
    if (![1, 2, 3, 4, 5].includes(points)) refuse('请选择评分');
    const pictures = uploaded(mall.files, params.image);
    const videos = uploaded(mall.files, params.video);
    if (pictures.length > 5 || videos.length > 1 || (pictures.length && videos.length))
      refuse('图片最多五张，或一个视频');
    const draft = {
      product_id: Number(params.product_id),
      product_attribute: params.product_attribute ?? '',
      comment_content: text,
      comment_points: points,
      is_anonymous: params.is_anonymous === '1' ? 1 : 0,
      order_product: pictures.map((image_url) => ({ image_url })),
      video: videos.join(),
    };
    if (isReply) return replyTo(mall, own, Number(params.fid), draft);
    const { review, giveIntegral } =
      obj_type === '1'
        ? addReview(mall, own, order_number, draft)
        : { review: addComment(mall, own, 2, draft), giveIntegral: 0 };
    return { ...written(review, own), giveIntegral };
  },

  'phone/praise/add_praise'(question) {
    const own = question.member();
    praised(question).add(own.id);
  },

  'phone/praise/delete_praise'(question) {
    const own = question.member();
    praised(question).delete(own.id);
  },
};

/** What its writer learns of a comment, to show it at once. */
const written = (comment: Pick<Review, 'id' | 'create_time' | keyof Said>, own: Member) => ({
  id: comment.id,
  comment_content: comment.comment_content,
  create_time: comment.create_time,
  product_id: comment.product_id,
  product_attribute: comment.product_attribute,
  login_user_id: own.id,
  login_user_name: own.user_name,
  login_user_head: own.user_head,
});

type Said = Pick<Review, 'comment_content' | 'product_id' | 'product_attribute'>;

/** An answer to a comment stands below it, the latest last. */
function replyTo(
  mall: Mall,
  own: Member,
  fid: number,
  { comment_content, product_id, product_attribute }: Said,
) {
  const parent = mall.reviews.find((review) => review.id === fid && review.product_id === product_id);
  if (parent?.about !== 2) refuse('评论不存在或已删除');
  parent.childList.push({ comment_content, user_name: own.user_name });
  const id = fid * 1000 + parent.childList.length;
  return written({ id, create_time: Date.now(), comment_content, product_id, product_attribute }, own);
}

/** Who has written anonymously is known to the mall alone; his order would tell it as well. */
const nobody = { user_id: 0, user_name: '', user_head: '', order_number: '' };

/** The files of a comment, which lie in the mall's own object store. */
function uploaded(files: string, addresses = ''): string[] {
  const list = addresses ? addresses.split(',') : [];
  return list.every((address) => address.startsWith(`${files}/`)) ? list : refuse('文件地址不正确');
}

/** Who praises the comment (1) or the article or video (2) that a request names. */
function praised(question: Question): Set<number> {
  const { mall, params } = question;
  if (params.obj_type === '2') return articleAskedFor(question, params.obj_id).praisedBy;
  const review = mall.reviews.find(({ id }) => id === Number(params.obj_id)) ?? refuse('内容不存在');
  if (review.about === 2) articleAskedFor(question, review.product_id);
  return review.praisedBy;
}
