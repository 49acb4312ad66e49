/*
 * Draws the articles that a module's content names, in two ways. The ticker takes ids and titles
 * straight from the content and asks for nothing. The lists hold only ids there, so each one asks
 * for its articles once it is mounted and redraws when the signals of its question change.
 */
import './articles.css';
import { useLayoutEffect, useMemo } from 'preact/hooks';
import { askList, goTo } from 'shell';
import { type Article, ArticleCard, openArticle } from '../articles/article-card';
import { OneByOne } from '../texts/one-by-one';
import { Missing, needed } from '../waiting/needed';
import { readFields, readRecords } from './content';

/** One headline at a time, the next one every two and a half seconds. */
export function Ticker({ content }: { content: string }) {
  // Unreadable content gives no fields, hence no records, and the ticker draws nothing.
  const fields = readFields(content);
  const articles = readRecords<Pick<Article, 'id' | 'title'>>(fields?.chooseArticle);
  if (!articles.length) return null;
  const logo = String(fields?.chooseLogo ?? '');
  return (
    <div class="news-ticker">
      {logo ? <img src={logo} alt="资讯" /> : <b>资讯</b>}
      <OneByOne every={2500}>
        {articles.map(({ id, title }) => (
          <button key={id} type="button" class="headline" onClick={() => openArticle(id)}>
            {title}
          </button>
        ))}
      </OneByOne>
      <button type="button" class="more go" onClick={() => goTo('mallInformation')}>
        更多
      </button>
    </div>
  );
}

/** One list for each element of the content. */
export function News({ content }: { content: string }) {
  const lists = readRecords<{ chooseArticleID?: string }>(content);
  return (
    <>
      {lists.map((list, place) => {
        // A missing id text becomes an empty string, which draws nothing and asks no question.
        const ids = String(list.chooseArticleID ?? '');
        return ids && <NewsList key={place} ids={ids} />;
      })}
    </>
  );
}

function NewsList({ ids }: { ids: string }) {
  // Kept across redraws: a new question each time would start without an answer.
  const articles = useMemo(() => get_article_list(ids), []);
  useLayoutEffect(() => {
    articles.ask();
  }, []);
  // A failed question is told apart from one still on its way, which has no answer yet and draws
  // nothing.
  if (articles.isMissing.value) return <Missing of={articles} />;
  const found = articles.answer.value;
  if (!found?.length) return null;
  return (
    <ul class="article-list">
      {found.map((article) => (
        <ArticleCard key={article.id} of={article} />
      ))}
    </ul>
  );
}

const get_article_list = (ids: string) =>
  needed(() => askList<Article>('article/find_article', { ids, x: 0, y: 1000 }));
