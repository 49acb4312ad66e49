import { assetFolder, pageNamedBy } from '../addresses/page-address';
import { $_GET, isWxBrowser } from '../environment';
import { back } from '../navigation/back-button';
import { goTo } from '../navigation/navigation';
import { isLeaving } from '../navigation/shown';
import { replaceable } from '../replaceable';
import { drawLayer } from '../screen/layers';
import { missing } from '../server/missing';
import type { TabColumn, TabEntry } from '../server/records';
import { ignoreRefusal } from '../server/refusal';
import { askSome } from '../server/requests';
import { setWeChatShare } from '../services/share';
import { paySourceMall, settlementArticle } from '../settings';
import { passing, stored } from '../storage';
import { getNoRead, noRead_data } from './unread';
import { unreadBadges } from './unread-badges';

/**
 * Adds the tab bar, with the entry of the page `page` as the current one, and the number of unread messages. It is there
 * at once, as the mall has last given it; each tab of a browser or web view of the app asks once whether it still holds.
 */
export const set_footer: typeof replaceable.set_footer = (page) => replaceable.set_footer(page);

replaceable.set_footer = async (page) => {
  drawAgain = () => set_footer(page);
  getNoRead();
  own.again = () => drawBar(page);
  await own.again();
};

async function drawBar(page: string | undefined): Promise<void> {
  missing.delete(own);
  const asked = passing.list('footerData');
  replaceable.set_footer_html(page, asked ?? lastColumns());
  if (asked) return;
  try {
    replaceable.set_footer_html(page, await fetchColumns());
  } catch (reason) {
    ignoreRefusal(reason);
    hasNoAnswer = true;
    missing.add(own);
    replaceable.set_footer_html(page, lastColumns());
  }
}

/** The number of unread messages, where that is missing, is asked for by itself. */
const own = { again: () => Promise.resolve() };

/** Brings the tab bar up to date, on a page that has one and is shown again. */
export const renewFooter = () => drawAgain?.();
let drawAgain: (() => void) | undefined;

let hasNoAnswer = false;

/** Null on a first visit, as long as an answer may still come. */
function lastColumns(): TabEntry[] | null {
  const last = stored.record('lastFooter');
  if (last?.edition === paySourceMall) return last.columns;
  return hasNoAnswer ? usualColumns : null;
}

async function fetchColumns(): Promise<TabColumn[]> {
  const question = { column_type: 3, pay_source_mall: paySourceMall };
  const columns = await askSome<TabColumn>('common/find_column', question);
  passing.set('footerData', columns);
  stored.set('lastFooter', { edition: paySourceMall, columns });
  // They bring the texts with which a tab is shared.
  if (isWxBrowser()) setWeChatShare();
  return columns;
}

replaceable.set_footer_html = (page, data) => drawLayer('footer', <TabBar page={page} columns={data} />);

interface Entry {
  key: string;
  name: string;
  icon: string;
  chosenIcon: string;
  /** What is drawn where the icon has not come. */
  shape: string;
  address: string;
}

function entriesOf(columns: TabEntry[], inAlliance: boolean): Entry[] {
  const entries = columns
    .filter((column) => Number(column.column_state) === 1)
    .map((column) => {
      const key = column.column_url.replace('.html', '');
      return {
        key,
        name: column.column_name,
        icon: column.image,
        chosenIcon: column.selected_img,
        shape: shapes[key] ?? square,
        address: column.column_url,
      };
    });
  return inAlliance ? entries.flatMap((entry) => allianceEntries[entry.key]?.(entry) ?? []) : entries;
}

const square = 'M4 4h7v7H4zM13 4h7v7h-7zM4 13h7v7H4zM13 13h7v7h-7z';
const shapes: Record<string, string | undefined> = {
  index: 'M4 11l8-7 8 7v8a1 1 0 0 1-1 1h-4v-6H9v6H5a1 1 0 0 1-1-1z',
  videoList: 'M5 5h14a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V7a2 2 0 0 1 2-2zM10 9l5 3-5 3z',
  message: 'M4 6a1 1 0 0 1 1-1h14a1 1 0 0 1 1 1v10a1 1 0 0 1-1 1h-7l-5 4v-4H5a1 1 0 0 1-1-1zM8 9h8M8 13h5',
  cart: 'M5 8h14l-1 11a1 1 0 0 1-1 1H7a1 1 0 0 1-1-1zM9 8a3 3 0 0 1 6 0',
  personal: 'M8 8a4 4 0 1 0 8 0 4 4 0 1 0-8 0M4 20c1-4 4-6 8-6s7 2 8 6',
};

/** For a phone that has never heard from the mall. */
const usualColumns = Object.entries({
  index: '首页',
  sort: '分类',
  videoList: '视频',
  message: '消息',
  cart: '购物车',
  personal: '我的',
}).map(([key, column_name]) => ({
  column_state: 1,
  column_url: `${key}.html`,
  column_name,
  image: '',
  selected_img: '',
}));

/** What the tab bar's entries become on pages that were opened from the merchant alliance. */
const allianceEntries: Record<string, ((entry: Entry) => Entry) | undefined> = {
  index: (entry) => ({
    ...entry,
    address: passing.text('allianceIndexUrl') || 'alliance/index.html',
  }),
  personal: (entry) => ({ ...entry, address: 'personal.html?alliance=1' }),
  message: (entry) => ({
    ...entry,
    key: 'settled',
    name: '入驻流程',
    icon: `${assetFolder}alliance-message.svg`,
    address: settlementArticle,
  }),
};

function TabBar({ page, columns }: { page: string | undefined; columns: TabEntry[] | null }) {
  const inAlliance = Boolean($_GET.alliance || $_GET.redirect?.includes('alliance'));
  return (
    <nav class="tab-bar" aria-label="主导航" aria-busy={!columns}>
      {entriesOf(columns ?? usualColumns, inAlliance).map((entry) =>
        // No entry may turn into another one under a finger.
        columns ? (
          <Tab key={entry.key} entry={entry} isCurrent={entry.key === page} />
        ) : (
          <i key={entry.key} />
        ),
      )}
    </nav>
  );
}

/** Whoever has come from the alliance's home goes back to it, and so doesn't find it twice on his way back. */
function open({ address }: Entry): void {
  const isHome = (page?: string | null) => pageNamedBy(page ?? '').startsWith('alliance/index.html');
  if (isHome(address) && isHome(pageBefore())) back();
  else goTo(address, 'replace');
}

/** The page to which back leads. Old phones only know from which one this page was opened. */
function pageBefore(): string | null | undefined {
  const { navigation } = window;
  if (!navigation) return document.referrer;
  return navigation.entries()[(navigation.currentEntry?.index ?? 0) - 1]?.url;
}

function Tab({ entry, isCurrent }: { entry: Entry; isCurrent: boolean }) {
  const unread = entry.key === 'message' && unreadBadges(noRead_data.value).all;
  return (
    <button
      type="button"
      aria-current={isCurrent ? 'page' : undefined}
      onClick={() => isCurrent || isLeaving.value || open(entry)}
    >
      <img src={(isCurrent ? entry.chosenIcon : entry.icon) || ''} alt="" />
      <svg class="line-icon" viewBox="0 0 24 24" aria-hidden="true">
        <path d={entry.shape} />
      </svg>
      {entry.name}
      {unread && <b class="badge-count">{unread}</b>}
    </button>
  );
}
