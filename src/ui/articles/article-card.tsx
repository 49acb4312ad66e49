import './article-card.css';
import { goTo, return_newsrc } from 'shell';
import { Picture } from '../pictures/picture';
import { OnTop } from '../texts/on-top';

/** An article as lists show it. */
export interface Article {
  id: number;
  title: string;
  image: string;
  /** Markup. */
  summary: string;
  /** 1: pinned. */
  top?: number;
  read: number;
  comment_count?: number;
  /** The same, where an article is recommended beside another. */
  commentCount?: number;
}

export const openArticle = (id: number) => goTo(`mallInforDetail?id=${id}`);

/** One row of a list (`class="article-list"`). A tap opens the article. */
export function ArticleCard({ of: article }: { of: Article }) {
  const { id, title, image, summary, top, read, comment_count, commentCount } = article;
  const isPinned = Number(top) === 1;
  const size = isPinned ? { width: 351, height: 160 } : { width: 116, height: 104 };
  return (
    <li>
      <button
        type="button"
        class={`article-card ${isPinned ? 'pinned' : ''}`}
        onClick={() => openArticle(id)}
      >
        <Picture src={return_newsrc(image)} {...size} />
        <span class="words">
          <b class="two-lines">{title}</b>
          <span class="summary two-lines">{textOf(summary)}</span>
          <small>
            {isPinned && <OnTop />}
            <span>{read ?? 0}阅读</span>
            <span>{comment_count ?? commentCount ?? 0}评论</span>
          </small>
        </span>
      </button>
    </li>
  );
}

/** A parsed document runs and loads nothing, so that markup can be read for its text. */
export const textOf = (markup: string | null) =>
  new DOMParser().parseFromString(markup ?? '', 'text/html').body.textContent?.trim() ?? '';
