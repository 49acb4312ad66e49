/*
 * Serves articles and videos by column or by number, with their comment counts, and pays members
 * for reading. Lists and details start from what readable or articleAskedFor lets through, and
 * listed gives the lists their common shape. The reward passes through a record kept for each
 * mall, which is consulted and updated before any balance moves.
 */
import { type Answers, type Question, refuse } from '../../answer';
import type { Article } from '../../data/articles';
import { moveBalance } from '../../data/ledger';
import { columnsOf } from '../../data/videos';
import { counted, page } from '../../lists';
import { type Mall, partOf } from '../../mall';
import { articleAskedFor, readable } from '../../readable';

/**
 * Reviews of other things share the same list, so the number alone is not enough: about must be 2
 * as well.
 */
const commentsOn = ({ reviews }: Mall, { id }: Article) =>
  reviews.filter(({ about, product_id }) => about === 2 && product_id === id).length;

function listed(mall: Mall, article: Article) {
  // The full content and the records of who praised or kept the article are left out of every list
  // entry.
  const { content, praisedBy, keptBy, ...rest } = article;
  return { ...rest, comment_count: commentsOn(mall, article) };
}

/** The videos beside one in the column from which it was opened. At the column's ends there is none. */
function neighbours(question: Question, video: Article) {
  // A missing or zero column number is falsy after Number, NaN included, so the video's first
  // column steps in.
  const column = Number(question.params.consult_column_id) || columnsOf(video)[0];
  const all = readable(question).filter((one) => columnsOf(one).some((id) => id === column));
  const place = all.indexOf(video);
  return { previous_id: all[place - 1]?.id, next_id: all[place + 1]?.id };
}

/** What reading an article to its end brings, in red packets and contribution. */
const reward = { myIntegral: 2, myContribute: 1 };

/** The articles for which members have had it, by the number of the member. */
const rewarded = partOf(() => new Map<number, Set<number>>());

export const answers: Answers = {
  'article/find_article_column': ({ mall, params }) =>
    page(
      mall.articleColumns.filter(({ type }) => type === Number(params.type)),
      params,
    ),

  'article/find_article'(question) {
    const { mall, params } = question;
    const { ids, consult_column_id, subordinate_column_id = '0' } = params;
    // When ids are given they decide alone, and the column parameters are ignored.
    const named = ids?.split(',').map(Number);
    const found = readable(question).filter((article) => {
      if (named) return named.includes(article.id);
      // The value 0, also taken when the parameter is missing, means no narrowing to a subordinate
      // column.
      const isPart =
        subordinate_column_id === '0' || article.subordinate_column_id === Number(subordinate_column_id);
      return isPart && columnsOf(article).includes(Number(consult_column_id));
    });
    // The operator has put those of a module in order himself.
    if (!named) found.sort((a, b) => b.top - a.top);
    return counted(
      found.map((article) => listed(mall, article)),
      params,
    );
  },

  'article/find_article_detail'(question) {
    const found = articleAskedFor(question, question.params.id);
    const { praisedBy, keptBy, ...article } = found;
    const own = question.visitor();
    // A visitor who is not logged in can still read the article; for him both marks simply stay
    // unset.
    const isPraised = Boolean(own && praisedBy.has(own.id));
    return {
      ...article,
      isPraise: isPraised ? 1 : 0,
      false_praise: article.false_praise + praisedBy.size,
      ...(article.type === 2 && {
        ...neighbours(question, found),
        praise_id: isPraised ? own?.id : undefined,
        favorite_id: own && keptBy.has(own.id) ? own.id : undefined,
      }),
    };
  },

  'article/update_read'(question) {
    // Counts on the object that articleAskedFor returns, so it must be the stored article and not
    // a copy.
    articleAskedFor(question, question.params.id).read += 1;
  },

  'article/recommend_article'(question) {
    const { mall, params } = question;
    const columns = (params.consultColumnId ?? '').split(',').map(Number);
    return readable(question)
      .filter((article) => article.id !== Number(params.id))
      .filter((article) => columnsOf(article).some((id) => columns.includes(id)))
      .slice(0, Number(params.limit))
      .map((article) => {
        // The same count goes out under another name here, and the old name is taken out so that
        // it is not sent twice.
        const { comment_count: commentCount, ...rest } = listed(mall, article);
        return { ...rest, commentCount };
      });
  },

  'viewReward/select': () => [reward],

  'phone/viewRewardRecord/selectViewReward': ({ mall, params, member }) =>
    rewarded(mall).get(member().id)?.has(Number(params.objId))
      ? [{ integral: reward.myIntegral, contribute: reward.myContribute }]
      : [],

  /** A member has the reward of an article once, however often he claims it. */
  'phone/viewRewardRecord/getViewReward'(question) {
    const own = question.member();
    const article = articleAskedFor(question, question.params.obj_id);
    if (!article.is_view_reward) refuse('该文章没有阅读奖励');
    const had = rewarded(question.mall).get(own.id) ?? new Set();
    if (had.has(article.id)) refuse('您已领取过该文章的阅读奖励');
    // Storing the set is needed for a first claim, whose set was only just created; for later ones
    // it puts the same set back. The claim is noted before the balances move.
    rewarded(question.mall).set(own.id, had.add(article.id));
    moveBalance(own, 'user_integral', reward.myIntegral, 55);
    moveBalance(own, 'user_contribute', reward.myContribute, 51);
  },
};
