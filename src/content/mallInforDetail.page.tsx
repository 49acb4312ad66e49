/*
 * Shows one article with its praise, recommended articles, comments and reward. `article` is the
 * centre: the title, the share texts, the reward and the recommendations all wait for its answer
 * and follow it when it changes. It is asked for at the start and again whenever another member,
 * or none, is signed in. Praise is written back into the same answer, so that the page has one
 * state to draw from.
 */
import { computed, effect } from '@preact/signals';
import {
  askList,
  goTo,
  ignoreRefusal,
  offerWeChatShare,
  type Pending,
  packDomain,
  pageTitle,
  phoneUser,
  ready,
  replaceable,
  return_newsrc,
  set_header,
  setWeChatShare,
  share_state,
  show,
  stored,
  takePending,
  toast,
  toPage,
  whenShown,
  withReferee,
} from 'shell';
import { ArticleCard, textOf } from '../ui/articles/article-card';
import { PraiseSwitch, praising } from '../ui/comments/praise';
import { keepPlace } from '../ui/lists/place';
import { loadMarkup, Markup } from '../ui/texts/markup';
import { findRules } from '../ui/texts/rules';
import { Awaited, arrival, Missing, needed } from '../ui/waiting/needed';
import { type Article, type ArticleDetail, countRead, findArticle } from './articles';
import { publishedOn } from './dates';
import { id, iswx } from './mallInforDetail/about';
import { Comments, get_discuss, resumeComment } from './mallInforDetail/comments';
import { RewardBadge, rbox_init } from './mallInforDetail/reward';

const article = needed(async () => {
  // The markup code loads while the article is fetched, which saves waiting for one after the
  // other. Its failure is swallowed here, so the article still arrives without it.
  const drawing = loadMarkup().catch(() => undefined);
  const found = await findArticle(id);
  // Held back until the markup code has loaded or failed, so that the page is not drawn before
  // that is settled.
  await drawing;
  return found;
});
const recommended = needed(() => {
  // The columns come from the article, so this must not be asked before the article is there;
  // otherwise `consultColumnId` would be undefined.
  const { consult_column_id: consultColumnId } = article.answer.value ?? {};
  return askList<Article>('article/recommend_article', { id, consultColumnId, limit: 3 });
});

/**
 * Praise uses `is_praise` where the article has `isPraise`; this translates one way, and `change`
 * below translates back.
 */
const praiseOf = ({ isPraise, false_praise }: ArticleDetail) => ({ id, is_praise: isPraise, false_praise });
const praises = praising(2, {
  find: async () => praiseOf(await findArticle(id)),
  change: ({ is_praise: isPraise, false_praise }) => {
    const { answer } = article;
    // A new object, because a signal does not notice a changed field. It also sets off the effects
    // that read the article.
    if (answer.value) answer.value = { ...answer.value, isPraise, false_praise };
  },
});

/**
 * Only the number counts: when other fields of the member change, this value stays the same and
 * the article is not fetched again.
 */
const member = computed(() => phoneUser.value?.user_id);

ready(() => {
  if (!iswx) set_header('mallInforDetail', '资讯详情');
  show(<Page />);
  keepPlace(document.documentElement);
  const pending = takePending();
  // What somebody has praised, and what he may read, changes with who he is.
  member.subscribe(() => {
    // `subscribe` also calls this at once with the present value, so it makes the first request as
    // well as the later ones.
    article.ask();
    get_discuss();
  });
  // The article's answer changes with each praise and each signing in; a list that is already
  // there is kept then. One that failed is asked for again.
  article.answer.subscribe((found) => found && !recommended.answer.value && recommended.ask());
  // Counting is a side matter: a refusal is ignored and the article is shown all the same.
  countRead(id).catch(ignoreRefusal);
  // Rules are fetched for a member only, and only if the stored list has no entry at 2 yet.
  if (phoneUser.value && !stored.list('ruleDict')?.[2]) findRules().catch(ignoreRefusal);
  if (pending) resume(pending);
  whenShown(get_discuss);
  effect(() => {
    const shown = article.answer.value;
    // Runs once without an article and again when it arrives. Sharing can be set up only from then
    // on, since `setWeChatShare` returns early without an article.
    if (!shown) return;
    pageTitle.value = shown.title;
    setWeChatShare();
  });
  effect(() => {
    // The article and the member may come in either order; the effect runs again on a change of
    // either. `rbox_init` may therefore be called more than once, for instance after a praise.
    if (article.answer.value?.is_view_reward === 1 && phoneUser.value) rbox_init();
  });
});

/**
 * Goes on in order: first the article, whose title the comment needs, then the praise, then the
 * comment. If one step fails, the later ones do not run.
 */
async function resume(pending: Pending): Promise<void> {
  const { title } = await arrival(article);
  await praises.resume(pending);
  await resumeComment(pending, title);
}

/** Who shares before the article is there would share none of its texts. */
replaceable.setWeChatShare = () => {
  const shown = article.answer.value;
  if (!shown) return;
  offerWeChatShare(
    () => ({
      title: shown.title,
      desc: textOf(shown.summary),
      imgUrl: return_newsrc(shown.image),
      link: withReferee(`${packDomain}mallInforDetail.html?id=${encodeURIComponent(id)}`),
    }),
    share_state,
    () => toast('签名校验接口获取失败!', 1000),
  );
};

function Page() {
  // Reading the signal here draws the page again when the article arrives or its praise changes.
  const shown = article.answer.value;
  if (!shown) return <Awaited of={article} name="资讯" />;
  return (
    <div class="article-page">
      <Text of={shown} />
      <Recommended column={shown.consult_column_id.split(',')[0] ?? ''} />
      <Comments title={shown.title} />
      <aside>
        <RewardBadge />
        <FloatingLink to={shown} />
      </aside>
    </div>
  );
}

/**
 * The praise switch gets its state from the article, so what `change` writes there shows up at
 * once.
 */
const Text = ({ of: shown }: { of: ArticleDetail }) => (
  <article>
    <h1>{shown.title}</h1>
    <p class="origin">
      <span>{shown.author}</span>
      <time>{publishedOn(shown.create_time)}</time>
    </p>
    {shown.summary && <Markup html={shown.summary} class="lead" />}
    <Markup html={shown.content} pictures={shown.title} class="content" />
    <footer>
      <span>阅读 {shown.read}</span>
      <PraiseSwitch of={praiseOf(shown)} none="0" toggle={praises.toggle} />
    </footer>
  </article>
);

/** An offer of the operator's. It opens in the article's own view. */
function FloatingLink({ to: { hyperlink_url, hyperlink_image } }: { to: ArticleDetail }) {
  // Without an offer `hyperlink_url` is empty and `toPage` is not called; an empty address from
  // either leaves the link out.
  const address = hyperlink_url && toPage(null, '', hyperlink_url, 1);
  if (!address) return null;
  return (
    <a href={address} class="floating-link" aria-label="查看活动">
      <img src={return_newsrc(hyperlink_image)} alt="" />
    </a>
  );
}

/**
 * `column` is the first number of `consult_column_id`: "12,15" leads to `mallInformation?id=12`.
 * Both buttons open it.
 */
function Recommended({ column }: { column: string }) {
  const openColumn = () => goTo(`mallInformation?id=${column}`);
  const found = recommended.answer.value;
  // Neither found nor missing means still awaited, which also covers the time before the article
  // has come and the list is asked for. If an answer is there, it is shown and no failure is
  // mentioned.
  const isAwaited = !found && !recommended.isMissing.value;
  return (
    <section class="recommended">
      <header>
        <h2>相关资讯</h2>
        <button type="button" class="go" onClick={openColumn}>
          更多
        </button>
      </header>
      {!found && recommended.isMissing.value && <Missing of={recommended} />}
      <ul class={`article-list ${isAwaited ? 'awaited' : ''}`}>
        {found?.map((one) => (
          <ArticleCard key={one.id} of={{ ...one, top: 0 }} />
        ))}
      </ul>
      <button type="button" class="all" onClick={openColumn}>
        查看更多相关资讯
      </button>
    </section>
  );
}
