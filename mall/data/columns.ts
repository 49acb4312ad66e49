import type { ShareTexts, TabColumn } from '../../src/shell/server/records';
import { departments } from './catalogue';
import { columnOf, saleColumn } from './products';

/** A column of goods: a tab of the home page, a department, or a part of one. */
export interface Column extends ShareTexts {
  id: number;
  /** 0 for a first-level column. */
  column_fid: number;
  fid_name: string;
  column_name: string;
  column_url: string;
  column_type: number;
  column_state: number;
  image: string;
  selected_img: string;
  /** 1: stands on the category pages. */
  is_column: number;
  /** 1: is a tab of the home page. */
  is_sy_column: number;
  /** 2: a column of flash sales. On the home page it chooses the goods "for you". */
  type: number;
  /** On the category lists 1 shows two cards a row; on the home page 2 shows one. */
  display: number;
  /** What the home tab lists below its modules: 1 hot goods, 2 for you, 3 shops, 4 coupons, 5 activities nearby. */
  hot_foryou: number;
}

const homeTabs: [id: number, name: string, feed: number, department: number, display?: number][] = [
  [229, '附近', 3, 0],
  [230, '精选', 1, 0],
  [231, '生鲜', 2, 101],
  [232, '居家', 2, 107],
  [233, '美妆', 2, 103],
  [234, '服饰', 2, 104],
  [235, '数码', 2, 108, 2],
  [236, '领券', 4, 0],
  [237, '活动', 5, 0],
];

/** The column with the goods that a home tab recommends. */
export const recommendedColumn = new Map(
  homeTabs.map(([id, , , department]) => [id, columnOf(department, 0)]),
);

export function createColumns(files: string, mallName: string): Column[] {
  const column = (id: number, name: string, icon: string, special: Partial<Column>): Column => ({
    id,
    column_fid: 0,
    fid_name: '',
    column_name: name,
    column_url: '',
    column_type: 2,
    column_state: 1,
    image: `${files}/icons/${icon}.svg`,
    selected_img: '',
    is_column: 1,
    is_sy_column: 0,
    type: 1,
    display: 1,
    hot_foryou: 0,
    share_title: `${name}：${mallName}`,
    share_describe: '会员价，更划算',
    share_logo: `${files}/logo.svg`,
    ...special,
  });
  const tabs = homeTabs.map(([id, name, hot_foryou, , display = 1], place) =>
    column(id, name, 'shopping-bags', {
      is_column: 0,
      is_sy_column: 1,
      hot_foryou,
      display,
      type: place + 1,
    }),
  );
  const goods = departments.flatMap((department) => {
    const of = { column_fid: department.id, fid_name: department.name };
    const shelves = department.shelves.map(({ name, icon }, place) =>
      // The last part of a department shows its goods one a row.
      column(columnOf(department.id, place + 1), name, icon, {
        ...of,
        display: department.shelves[place + 1] ? 1 : 2,
      }),
    );
    const all = column(columnOf(department.id, 0), '全部', department.icon, of);
    return [column(department.id, department.name, department.icon, {}), all, ...shelves];
  });
  const sale = { column_fid: 109, fid_name: '限时抢购', type: 2, display: 2 };
  return [
    ...tabs,
    ...goods,
    column(109, '限时抢购', 'alarm-clock', {}),
    column(saleColumn, '正在抢购', 'alarm-clock', sale),
  ];
}

const tabBar: [key: string, name: string, icon: string][] = [
  ['index', '首页', 'home'],
  ['sort', '分类', 'sort'],
  ['videoList', '视频', 'video'],
  ['message', '消息', 'message'],
  ['cart', '购物车', 'cart'],
  ['personal', '我的', 'personal'],
];

export function createTabBar(files: string, mallName: string, theme = 'on'): TabColumn[] {
  return tabBar.map(([key, column_name, icon]) => ({
    column_state: 1,
    column_url: `${key}.html`,
    column_name,
    image: `${files}/tabs/${icon}.svg`,
    selected_img: `${files}/tabs/${icon}-${theme}.svg`,
    share_title: mallName,
    share_describe: '好东西，不贵',
    share_logo: `${files}/logo.svg`,
  }));
}
