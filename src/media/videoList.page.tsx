/*
 * Shows the video columns as tabs, each with a paged grid of cards that lead to the detail page.
 * The start sets up titles and footer and asks for the columns; their answer drives the tabs, the
 * check of the chosen tab and, in WeChat, the share offer. A column's list is made when the column
 * is first drawn and kept from then on. As its rows change, the ends of the column are stored, and
 * the detail page reads them to join the last video to the first.
 */
import { effect } from '@preact/signals';
import {
  $_GET,
  goTo,
  isApp,
  isWxBrowser,
  Nothing,
  offerWeChatShare,
  operator,
  packDomain,
  pageTitle,
  ready,
  replaceable,
  return_newsrc,
  set_footer,
  set_header,
  setWeChatShare,
  show,
  stored,
  withReferee,
} from 'shell';
import { type Article, type ArticleColumn, findArticleColumns } from '../content/articles';
import { ListBox } from '../ui/lists/list-box';
import { byOffset, type PagedRows, pagedRows } from '../ui/lists/paged-list';
import { Tabs } from '../ui/lists/tabs';
import { inform } from '../ui/over/dialog';
import { LineIcon } from '../ui/pictures/line-icon';
import { Picture } from '../ui/pictures/picture';
import { remembered } from '../ui/remembered';
import { Awaited, needed } from '../ui/waiting/needed';
import { keptEnds, playCount } from './video-rules';

const videoColumn = needed(() => findArticleColumns(2, 20));
/**
 * A tab of "2.7" gives 2, while a missing or unreadable one gives NaN and so 0. Whether such a
 * column exists is checked once the columns are there.
 */
const tabIndex = remembered('column_index', Math.floor(Number($_GET.tab)) || 0);

/**
 * Lists by column id. Column calls listOf on each render, and without this map it would get a new,
 * unloaded list and one more subscription every time.
 */
const lists = new Map<number, PagedRows<Article>>();

function listOf(column: ArticleColumn): PagedRows<Article> {
  const known = lists.get(column.id);
  if (known) return known;
  const list = pagedRows(
    byOffset<Article>('article/find_article', () => ({ consult_column_id: column.id, type: 2 })),
  );
  lists.set(column.id, list);
  // Whoever watches the column's last video goes on with its first.
  list.rows.subscribe((rows) => {
    const kept = keptEnds({ videoID: stored.record('videoID') }, column, rows);
    // With no ends to keep, what is stored stays as it was.
    if (!kept?.videoID) return;
    // The three entries belong together: set_slide in the detail page's ring.ts reads all of them
    // to find the neighbour of a video at either end.
    stored.set('videoID', kept.videoID);
    stored.set('vFirstID', String(kept.vFirstID));
    stored.set('vLastID', String(kept.vLastID));
  });
  return list;
}

ready(() => {
  pageTitle.value = '精选视频';
  if (isApp()) set_header('videoList', '精选视频', false);
  set_footer('videoList');
  show(<Videos />);
  videoColumn.answer.subscribe((columns) => {
    // The remembered tab may lie beyond the columns. With 3 columns, tab 5 finds nothing and
    // becomes 0, and so does -1.
    if (columns && !columns[tabIndex.value]) tabIndex.value = 0;
  });
  videoColumn.ask();
  // Depends on the answer and on the tab, so the offer is made again when the shopper changes
  // tabs, and not before a column is there.
  if (isWxBrowser()) effect(() => videoColumn.answer.value?.[tabIndex.value] && setWeChatShare());
});

// The picture is the first filled one of the column's logo, the shop's share setting and the
// stored logo. The link carries the tab's index, which tabIndex reads from the address: tab=1
// opens the second column.
replaceable.setWeChatShare = () => {
  const column = videoColumn.answer.value?.[tabIndex.value];
  if (!column) return;
  const title = column.share_title || `${column.consult_column_name}_精选视频`;
  offerWeChatShare(
    () => ({
      title,
      desc: `${title}_${operator.mall}`,
      imgUrl: column.share_logo || stored.record('share_setting')?.share_logo || stored.text('logoUrl') || '',
      link: withReferee(`${packDomain}videoList.html?tab=${tabIndex.value}`),
    }),
    () => undefined,
    () => inform('签名校验接口获取失败!'),
  );
};

const none = (
  <Nothing picture="camera" lead={null}>
    还没有视频哦
  </Nothing>
);

/**
 * An empty answer is still an answer: it shows the empty notice, while a missing one shows the
 * waiting state.
 */
function Videos() {
  const columns = videoColumn.answer.value;
  return (
    <div class="still-screen over-tabs">
      {!columns && <Awaited of={videoColumn} name="视频" />}
      {columns?.length === 0 && none}
      {columns && columns.length > 0 && (
        <Tabs
          names={columns.map(({ consult_column_name }) => consult_column_name)}
          current={tabIndex}
          class="video-tabs"
          page={(place) => columns[place] && <Column of={columns[place]} />}
        />
      )}
      <button type="button" class="to-live" onClick={() => goTo('liveList')}>
        <LineIcon path="M4 7h11v10H4zM15 11l5-3v8l-5-3" />
        直播
      </button>
    </div>
  );
}

function Column({ of: column }: { of: ArticleColumn }) {
  // Reading the rows below makes this component draw again as pages arrive. The closing words
  // change at 10 rows: 9 give the first text, 10 the second.
  const list = listOf(column);
  return (
    <ListBox
      of={list}
      class="video-grid"
      outline="goods-grid"
      empty={none}
      end={list.rows.value.length < 10 ? '我也是有底线的' : '人家也是有底线的'}
      row={(video) => <VideoCard key={video.id} of={video} column={column.id} />}
    />
  );
}

function VideoCard({ of: { id, title, image, read }, column }: { of: Article; column: number }) {
  // Without a count the badge is left out altogether.
  const count = playCount(read);
  return (
    <li>
      <button
        type="button"
        class="video-card"
        onClick={() => goTo(`videoDetail?id=${id}&columnid=${column}`)}
      >
        <Picture src={return_newsrc(image)} width={171} height={228} />
        {count && (
          <span class="plays">
            <LineIcon path="M8 5.500v13l11-6.500z" />
            {count}
          </span>
        )}
        <b class="one-line">{title}</b>
      </button>
    </li>
  );
}
