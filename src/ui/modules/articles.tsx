import './articles.css';
import { useSignal } from '@preact/signals';
import { useEffect, useLayoutEffect, useMemo } from 'preact/hooks';
import { askList, goTo, return_newsrc } from 'shell';
import { Picture } from '../pictures/picture';
import { Missing, needed } from '../waiting/needed';
import { readFields, readRecords } from './content';

/** An article as lists show it. `summary` is markup. */
interface Article {
  id: number;
  image: string;
  title: string;
  summary: string;
  read: number;
  comment_count?: number;
}

const openArticle = (id: number) => goTo(`mallInforDetail?id=${id}`);

/** One headline at a time, the next one every two and a half seconds. */
export function Ticker({ content }: { content: string }) {
  const fields = readFields(content);
  const articles = readRecords<Pick<Article, 'id' | 'title'>>(fields?.chooseArticle);
  const current = useSignal(0);
  useEffect(() => {
    if (articles.length < 2) return;
    const turn = () => {
      if (!document.hidden) current.value = (current.value + 1) % articles.length;
    };
    const timer = setInterval(turn, 2500);
    return () => clearInterval(timer);
  }, []);

  if (!articles.length) return null;
  const logo = String(fields?.chooseLogo ?? '');
  const before = (current.value + articles.length - 1) % articles.length;
  return (
    <div class="news-ticker">
      {logo ? <img src={logo} alt="资讯" /> : <b>资讯</b>}
      <ul>
        {articles.map(({ id, title }, place) => (
          <li key={id} class={place === current.value ? 'now' : place === before ? 'before' : ''}>
            <button type="button" class="headline" onClick={() => openArticle(id)}>
              {title}
            </button>
          </li>
        ))}
      </ul>
      <button type="button" class="more" onClick={() => goTo('mallInformation')}>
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
        const ids = String(list.chooseArticleID ?? '');
        return ids && <NewsList key={place} ids={ids} />;
      })}
    </>
  );
}

function NewsList({ ids }: { ids: string }) {
  const articles = useMemo(() => get_article_list(ids), []);
  useLayoutEffect(() => {
    articles.ask();
  }, []);
  if (articles.isMissing.value) return <Missing of={articles} />;
  const found = articles.answer.value;
  if (!found?.length) return null;
  return (
    <ul class="news">
      {found.map(({ id, image, title, summary, read, comment_count }) => (
        <li key={id}>
          <button type="button" onClick={() => openArticle(id)}>
            <Picture src={return_newsrc(image)} width={88} height={88} />
            <span class="about">
              <b class="two-lines">{title}</b>
              <span class="summary two-lines">{textOf(summary)}</span>
              <small>
                {read} 阅读{'\u3000'.repeat(3)}
                {comment_count ?? 0} 评论
              </small>
            </span>
          </button>
        </li>
      ))}
    </ul>
  );
}

const get_article_list = (ids: string) =>
  needed(() => askList<Article>('article/find_article', { ids, x: 0, y: 1000 }));

/** A parsed document runs and loads nothing, so that markup can be read for its text. */
const textOf = (markup: string) =>
  new DOMParser().parseFromString(markup ?? '', 'text/html').body.textContent ?? '';
