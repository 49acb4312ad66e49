import { computed, effect, signal } from '@preact/signals';
import {
  $_GET,
  isWxBrowser,
  Nothing,
  offerWeChatShare,
  pageTitle,
  phoneUser,
  ready,
  replaceable,
  set_header,
  setWeChatShare,
  share_state,
  show,
  stored,
  whenShown,
  withReferee,
} from 'shell';
import { ArticleCard } from '../ui/articles/article-card';
import { byOffset, PagedList, type PagedRows, pagedRows } from '../ui/lists/paged-list';
import { PullDown } from '../ui/lists/pull-down';
import { Tabs } from '../ui/lists/tabs';
import { inform } from '../ui/over/dialog';
import { remembered } from '../ui/remembered';
import { Awaited, needed } from '../ui/waiting/needed';
import { type Article, findArticleColumns } from './articles';
import { type ShownColumn, shownColumns, startOf } from './columns';

/** One column alone, without tabs and parts. */
const isAlone = Boolean($_GET.id) && $_GET.alone === '1';

const columns = needed(() => findArticleColumns(1, 10));
const star = computed(() => phoneUser.value?.user_star);
const columnArr = computed(() => shownColumns(columns.answer.value ?? [], star.value));

/** Where the column in front stands; nowhere until the columns are there. */
const tab_index = signal(-1);
/** Its number, by which whoever comes back finds it: another level sees other columns beside it. */
const front = remembered('column', 0);
/** The part that is chosen in each of them. */
const parts = remembered<Record<number, number | undefined>>('parts', {});

const lists = new Map<number, PagedRows<Article>>();

function listOf({ id }: ShownColumn): PagedRows<Article> {
  const question = () => ({ consult_column_id: id, subordinate_column_id: parts.value[id] ?? 0 });
  const list = lists.get(id) ?? pagedRows(byOffset<Article>('article/find_article', question));
  lists.set(id, list);
  return list;
}

ready(() => {
  pageTitle.value = '商城资讯';
  set_header('mallInformation', '商城资讯');
  columnArr.subscribe((found) => found.length && getColumn());
  tab_index.subscribe((place) => {
    front.value = columnArr.peek()[place]?.id ?? front.peek();
  });
  // Another level reads other articles.
  star.subscribe(() => {
    for (const list of lists.values()) list.reload();
  });
  // Who has read an article, or written something below it, counts on its card.
  whenShown(() => {
    const column = columnArr.value[tab_index.value];
    if (column) listOf(column).reload();
  });
  show(<News />);
  columns.ask();
  if (isWxBrowser() && !isAlone) effect(() => columnArr.value[tab_index.value] && setWeChatShare());
});

/** Begins with what somebody left who comes back, or with what the address asks for. */
function getColumn(): void {
  const place = columnArr.value.findIndex(({ id }) => id === front.value);
  if (place < 0) {
    const begin = startOf(columnArr.value, $_GET);
    parts.value = begin.parts;
    front.value = columnArr.value[begin.start]?.id ?? 0;
    tab_index.value = begin.start;
  } else tab_index.value = place;
}

function selectPart(column: ShownColumn, part: number): void {
  parts.value = { ...parts.value, [column.id]: part };
  listOf(column).restart();
}

/** Where a column stands depends on the level of who reads it, so the link names it by its number as well. */
replaceable.setWeChatShare = () =>
  offerWeChatShare(
    () => {
      const column = columnArr.value[tab_index.value];
      const { share_title, share_describe, share_logo, consult_column_name = '', id = '' } = column ?? {};
      return {
        title: share_title || `${consult_column_name}_商城资讯`,
        desc: share_describe || '商城资讯',
        imgUrl: share_logo || stored.record('share_setting')?.share_logo || stored.text('logoUrl') || '',
        link: withReferee(`${location.href.replace(/[?#].*$/, '')}?tab=${tab_index.value}&id=${id}`),
      };
    },
    share_state,
    () => inform('签名校验接口获取失败!'),
  );

const none = <Nothing picture="scroll">暂无资讯</Nothing>;

function News() {
  if (!columns.answer.value) return <Awaited of={columns} name="资讯" />;
  const shown = columnArr.value;
  const [first] = shown;
  if (!first) return none;
  if (isAlone) return <Alone column={shown.find(({ id }) => String(id) === $_GET.id)} instead={first} />;
  return (
    <div class="still-screen">
      <Tabs
        names={shown.map(({ consult_column_name }) => consult_column_name)}
        current={tab_index}
        class="news-tabs"
        page={(place) => {
          const column = shown[place];
          return column && <Column key={column.id} column={column} />;
        }}
      />
    </div>
  );
}

function Alone({ column, instead }: { column?: ShownColumn; instead: ShownColumn }) {
  if (column) set_header('mallInformation', column.consult_column_name);
  return (
    <div class="still-screen">
      <Articles of={column ?? instead} />
    </div>
  );
}

const Column = ({ column }: { column: ShownColumn }) => (
  <div class="still-part">
    {column.parts.length > 0 && <Parts column={column} />}
    <Articles of={column} />
  </div>
);

/** All of a column, or a part of it. Four and more stand in two rows, which scroll when they are long. */
function Parts({ column }: { column: ShownColumn }) {
  const chosen = parts.value[column.id] ?? 0;
  const all = [{ id: 0, consult_column_name: '全部', isLocked: false }, ...column.parts];
  const perRow = all.length > 4 ? Math.ceil(all.length / 2) : all.length;
  return (
    <nav class="news-parts" aria-label={column.consult_column_name}>
      <ul
        style={{
          gridTemplateColumns: `repeat(${perRow}, 1fr)`,
          width: perRow > 4 ? `${perRow * 0.91}rem` : undefined,
        }}
      >
        {all.map(({ id, consult_column_name, isLocked }) => (
          <li key={id}>
            <button
              type="button"
              aria-pressed={id === chosen}
              aria-disabled={isLocked}
              onClick={() => isLocked || selectPart(column, id)}
            >
              {isLocked && <Lock />}
              <span class="one-line">{consult_column_name}</span>
            </button>
          </li>
        ))}
      </ul>
    </nav>
  );
}

const Lock = () => (
  <svg class="line-icon" viewBox="0 0 24 24" role="img" aria-label="未开放">
    <rect x="5" y="11" width="14" height="9" rx="2" />
    <path d="M8 11V8a4 4 0 0 1 8 0v3" />
  </svg>
);

const Articles = ({ of: column }: { of: ShownColumn }) => (
  <PullDown>
    <PagedList
      of={listOf(column)}
      class="article-list news-list"
      empty={none}
      end="已经显示全部信息了"
      row={(article) => <ArticleCard key={article.id} of={article} />}
    />
  </PullDown>
);
