import { askList, askRecord, askWhole, asList, phoneUser, recountUnread, send, whole } from 'shell';
import type { Article } from '../ui/articles/article-card';
import type { Comment } from '../ui/comments/comment';

export type { Article } from '../ui/articles/article-card';

/** News (1), or short videos (2), are arranged in columns, each with parts of its own. */
export interface ArticleColumn {
  id: number;
  /** The column that it is a part of; 0 for none. */
  fid: number;
  consult_column_name: string;
  /** The member levels that may see it, as "0,3,4"; "0" is everybody. */
  star_ids: string;
  share_title: string;
  share_describe: string;
  share_logo: string;
  /** The last video of the column. */
  article_id?: number;
}

/** An article in full. `summary` and `content` are markup. */
export interface ArticleDetail extends Article {
  author: string;
  create_time: number;
  content: string;
  /** 1: the member who asks has praised it. */
  isPraise: number;
  false_praise: number;
  /** An offer beside the article. */
  hyperlink_url: string;
  hyperlink_image: string;
  /** 1: who reads it earns a reward. */
  is_view_reward: number;
  /** The columns in which it stands, as "12,15", its own first. */
  consult_column_id: string;
  /** 2: a video. */
  type: number;
  /** Of videos: the marks of the member who asks, its author's face, and its neighbours in the column. */
  praise_id?: number;
  favorite_id?: number;
  user_head?: string;
  previous_id?: number;
  next_id?: number;
}

const blankColumn: Partial<ArticleColumn> = {
  id: 0,
  fid: 0,
  consult_column_name: '',
  star_ids: '',
  share_title: '',
  share_describe: '',
  share_logo: '',
};

const blankArticle: Partial<ArticleDetail> = {
  id: 0,
  title: '',
  image: '',
  summary: '',
  read: 0,
  author: '',
  create_time: 0,
  content: '',
  isPraise: 0,
  false_praise: 0,
  hyperlink_url: '',
  hyperlink_image: '',
  is_view_reward: 0,
  consult_column_id: '',
  type: 0,
};

/** The columns of news (1) or videos (2) with their parts, `y` at the most. */
export async function findArticleColumns(type: 1 | 2, y: number): Promise<ArticleColumn[]> {
  const columns = await askList<ArticleColumn>('article/find_article_column', { x: 0, y, type });
  return columns.map((column) => whole(blankColumn, column));
}

/** For videos, `beside` names the column and whether the next or the previous one is meant. */
export async function findArticle(
  id: number | string,
  beside: { consult_column_id?: number | string; move?: number | string } = {},
): Promise<ArticleDetail> {
  const article = await askRecord<ArticleDetail>('article/find_article_detail', { id, ...beside });
  return whole(blankArticle, article);
}

/** Tells the mall that an article was opened. For a member it is one less that he has not read. */
export async function countRead(id: number | string): Promise<void> {
  await send('article/update_read', { id });
  await recountUnread();
}

/** The comments on an article or a video, and how many there are in all. */
export async function findComments(id: number | string, x: number, y: number) {
  const { data, total = 0 } = await askWhole('productshow/find_comment', {
    product_id: id,
    obj_type: 2,
    x,
    y,
    time: Date.now(),
    user_id: phoneUser.value?.user_id,
  });
  return { rows: asList<Comment>(data), total: Number(total) };
}
