import { isOpenTo } from '../src/content/columns';
import { type Question, refuse } from './answer';
import type { Article } from './data/articles';
import { columnsOf } from './data/videos';
import type { Mall, Member } from './mall';

/** Whether a column or a part of one is for this visitor. 0 is all of a column. */
function isOpen(mall: Mall, id: number, visitor: Member | undefined): boolean {
  const column = mall.articleColumns.find((one) => one.id === id);
  return !column || isOpenTo(column, visitor?.star);
}

/** The articles and videos for a visitor. What is closed to him is kept from him wherever he asks for it. */
export function readable({ mall, visitor }: Question): Article[] {
  const own = visitor();
  return mall.articles.filter(
    (article) =>
      columnsOf(article).some((id) => isOpen(mall, id, own)) &&
      isOpen(mall, article.subordinate_column_id, own),
  );
}

export const articleAskedFor = (question: Question, id: string | number | undefined): Article =>
  readable(question).find((article) => article.id === Number(id)) ?? refuse('文章不存在或已删除');
