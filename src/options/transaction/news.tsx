/*
 * Lists the market's news as article cards, loaded by offset from one fixed column, with a notice
 * when there are none. The list is made once for the module, so drawing the part again uses the
 * same one.
 */
import { Nothing } from 'shell';
import { type Article, ArticleCard } from '../../ui/articles/article-card';
import { ListBox } from '../../ui/lists/list-box';
import { byOffset, pagedRows } from '../../ui/lists/paged-list';

/** The mall keeps the market's news in a column of their own. */
const news = pagedRows(
  byOffset<Article>('article/find_article', () => ({ consult_column_id: 8, subordinate_column_id: 0 })),
);

export const MarketNews = () => (
  <ListBox
    of={news}
    class="article-list"
    outline="cards"
    row={(article) => <ArticleCard key={article.id} of={article} />}
    empty={
      <Nothing picture="scroll" lead={null}>
        暂无商品
      </Nothing>
    }
    end="没有更多了"
  />
);
