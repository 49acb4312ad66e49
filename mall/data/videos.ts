/*
 * Builds the mall's short videos and their columns as article records from two fixed tables.
 * createVideos turns each row into an article of type 2, filed under the first column and under
 * the row's own. createVideoColumns then takes those articles and picks one for each column. The
 * two meet in consult_column_id, a text such as "29,30" that the first writes and columnsOf reads
 * back into numbers.
 */
import type { Article, ArticleColumn } from './articles';
import { scatter } from './picks';

/** The columns of the short videos. Whoever comes by a shared link swipes through the first of them. */
const columns: [id: number, name: string][] = [
  [29, '精选'],
  [30, '产地'],
  [31, '厨房'],
  [32, '好物'],
  [33, '出门'],
  [34, '手艺'],
];

/**
 * film names both the .mp4 and its .jpg cover, and icon names a logo, so neither carries an
 * ending. Without a product the article's link stays empty.
 */
type Row = [
  id: number,
  film: string,
  title: string,
  summary: string,
  author: string,
  icon: string,
  column: number,
  product?: number,
];

/**
 * The order counts: a row's place sets its age, so the first is one day old and the second two,
 * and the first three get fixed numbers of reads and praise.
 */
const rows: Row[] = [
  [
    501,
    'honey',
    '跟阿周进山取蜜，一年只有这一回',
    '海拔 1200 米的蜂场，四周十里没有农田',
    '秦岭山货铺',
    'honey-pot',
    30,
    10205,
  ],
  [502, 'noodles', '三分钟，一碗葱油拌面', '葱要小火慢慢熬，熬到微微发焦', '禾谷粮仓', 'sheaf-of-rice', 31],
  [503, 'strawberry', '清早五点的草莓大棚', '太阳一高，果子就软了', '山海鲜生', 'strawberry', 30, 10101],
  [504, 'plant', '给绿植换盆，先别急着浇水', '让根在新土里歇两天', '青苔植物', 'potted-plant', 32],
  [505, 'stew', '周末这一锅，要炖两个小时', '番茄分两次放，汤才又浓又鲜', '禾谷粮仓', 'sheaf-of-rice', 31],
  [333, 'tea', '一芽一叶，都是手上的功夫', '一斤干茶，要采六万次', '秦岭山货铺', 'honey-pot', 30],
  [506, 'scarf', '围巾的三种系法，出门前十秒就够', '第二种最暖和', '云上织造', 'coat', 32],
  [507, 'boat', '海上的第一网，天刚亮', '船回来的时候，码头已经有人在等', '山海鲜生', 'shrimp', 30],
  [508, 'coffee', '手冲咖啡，水要绕着走', '从中间往外，慢慢画圈', '拾光数码', 'headphone', 31],
  [596, 'bread', '凌晨三点，面包醒了', '老面要醒十六个小时', '禾谷粮仓', 'sheaf-of-rice', 31],
  [509, 'rain', '下雨天，也要出门走走', '八根伞骨够用，十根抗风', '行李记', 'luggage', 33],
  [510, 'flowers', '一束花，怎么养过两个星期', '斜着剪，每天换水', '青苔植物', 'potted-plant', 32],
];

const day = 86_400_000;

/** They stand in the first column, and each in one of its own. */
export const createVideos = (files: string, now: number): Article[] =>
  rows.map(([id, film, title, summary, author, icon, column, product], place) => ({
    id,
    title,
    author,
    user_head: `${files}/logos/${icon}.svg`,
    create_time: now - (place + 1) * day,
    summary: `<p>${summary}</p>`,
    content: `<p style="text-align: center"><video class="video" controls src="${files}/films/${film}.mp4"></video></p>`,
    image: `${files}/films/${film}.jpg`,
    read: [12_345, 10_000, 0][place] ?? scatter(title, 30_000),
    top: 0,
    praisedBy: new Set(),
    keptBy: new Set(),
    false_praise: [12_345, 9999, 0][place] ?? scatter(summary, 3000),
    hyperlink_url: product ? `goodDetails.html?id=${product}` : '',
    hyperlink_image: '',
    is_view_reward: 0,
    consult_column_id: `${columns[0]?.[0]},${column}`,
    subordinate_column_id: 0,
    type: 2,
  }));

/**
 * The last video in a column gives article_id: with the rows above, 507 for column 30 and 510 for
 * column 29, which holds them all. Column 34 has none and gets undefined.
 */
export const createVideoColumns = (files: string, videos: Article[]): ArticleColumn[] =>
  columns.map(([id, consult_column_name]) => ({
    id,
    fid: 0,
    consult_column_name,
    star_ids: '0',
    type: 2,
    share_title: '',
    share_describe: '',
    share_logo: `${files}/logo.svg`,
    article_id: videos.filter((video) => columnsOf(video).includes(id)).pop()?.id,
  }));

export const columnsOf = ({ consult_column_id }: Article) => consult_column_id.split(',').map(Number);
