import { assetFolder, pageNamedBy } from '../addresses/page-address';
import { $_GET, isWxBrowser } from '../environment';
import { back } from '../navigation/back-button';
import { goTo } from '../navigation/navigation';
import { isLeaving, whenShown } from '../navigation/shown';
import { replaceable } from '../replaceable';
import { drawLayer } from '../screen/layers';
import { Retry } from '../screen/retry';
import type { TabColumn } from '../server/records';
import { ignoreRefusal } from '../server/refusal';
import { askSome } from '../server/requests';
import { setWeChatShare } from '../services/share';
import { paySourceMall, settlementArticle } from '../settings';
import { passing, stored } from '../storage';
import { noRead_data } from './unread';
import { unreadBadges } from './unread-badges';

/** Adds the tab bar, with the entry of the page `page` as the current one. */
export const set_footer: typeof replaceable.set_footer = (page) => replaceable.set_footer(page);

replaceable.set_footer = async (page) => {
  askAgain = undefined;
  try {
    replaceable.set_footer_html(page, passing.list('footerData') ?? (await fetchColumns()));
  } catch (reason) {
    ignoreRefusal(reason);
    askAgain = () => set_footer(page);
    const retry = (
      <nav class="tab-bar">
        <Retry again={askAgain} />
      </nav>
    );
    drawLayer('footer', retry);
  }
};

/** Set as long as the tab bar is missing. */
let askAgain: (() => void) | undefined;
whenShown(() => askAgain?.());

async function fetchColumns(): Promise<TabColumn[]> {
  const question = { column_type: 3, pay_source_mall: paySourceMall };
  const columns = await askSome<TabColumn>('common/find_column', question);
  passing.set('footerData', columns);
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
  address: string;
}

export function entriesOf(columns: TabColumn[], inAlliance: boolean): Entry[] {
  const entries = columns
    .filter((column) => Number(column.column_state) === 1)
    .map((column) => ({
      key: column.column_url.replace('.html', ''),
      name: column.column_name,
      icon: column.image,
      chosenIcon: column.selected_img,
      address: column.column_url,
    }));
  return inAlliance ? entries.flatMap((entry) => allianceEntries[entry.key]?.(entry) ?? []) : entries;
}

/** What the tab bar's entries become on pages that were opened from the merchant alliance. */
const allianceEntries: Record<string, ((entry: Entry) => Entry) | undefined> = {
  index: (entry) => ({
    ...entry,
    address: stored.text('allianceIndexUrl') || 'alliance/index.html',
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

function TabBar({ page, columns }: { page: string | undefined; columns: TabColumn[] }) {
  const inAlliance = Boolean($_GET.alliance || $_GET.redirect?.includes('alliance'));
  return (
    <nav class="tab-bar" aria-label="主导航">
      {entriesOf(columns, inAlliance).map((entry) => (
        <Tab key={entry.key} entry={entry} isCurrent={entry.key === page} />
      ))}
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
      <img src={isCurrent ? entry.chosenIcon : entry.icon} alt="" />
      {entry.name}
      {unread && <b class="badge-count">{unread}</b>}
    </button>
  );
}
