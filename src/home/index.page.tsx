import { effect, signal } from '@preact/signals';
import {
  $_GET,
  ask,
  bucket,
  homePage,
  isWxBrowser,
  offer,
  passing,
  paySourceMall,
  Refusal,
  Retry,
  ready,
  set_footer,
  setWeChatShare,
  show,
  shownColumn,
  unlessSilent,
} from 'shell';
import { startOrderTicker } from '../ui/order-ticker';
import { TabPager } from '../ui/tab-pager';
import { AppBanner, loadbox } from './app-banner';
import { CityPicker } from './city-picker';
import { onStartTab } from './daily-pop-ups';
import { Head } from './head';
import { cityName, completeCity, geoLocation, moves } from './location';
import { AwaitedModules } from './modules/column-modules';
import type { HomeColumn } from './records';
import { startTab } from './start-tab';
import { createTab, renew, type Tab, TabView } from './tab';

const tabs = signal<Tab[] | null>(null);
const hasFailed = signal(false);
/** The tab in front, and the one that the page started with. Both count from 0. */
const tabIndex = signal(homePage);
let defaultPage = homePage;

/** Turns to a tab by its number, which counts from 1. */
function tabClick(n: number): void {
  if (tabs.value?.[n - 1]) tabIndex.value = n - 1;
}
offer({ tabClick });

/** Who comes back to the page sees it at once; what has changed in its columns meanwhile shows the next time. */
async function getSortList(): Promise<void> {
  hasFailed.value = false;
  const kept = passing.list('homeColumns');
  if (kept) indexInit(kept);
  try {
    const question = { column_type: 2, pay_source_mall: paySourceMall };
    const columns = await ask<HomeColumn[]>('common/find_column', question);
    const home = columns.filter(({ column_fid, is_sy_column }) => column_fid === 0 && is_sy_column === 1);
    passing.set('homeColumns', home);
    if (!kept) indexInit(home);
  } catch (reason) {
    if (!(reason instanceof Refusal)) throw reason;
    hasFailed.value = !kept;
  }
}

function indexInit(column_data: HomeColumn[]): void {
  const left = $_GET.p ? null : passing.text('mainTabIndex');
  defaultPage = startTab({ p: $_GET.p, left, homePage }, column_data.length);
  tabIndex.value = defaultPage;
  tabs.value = column_data.map(createTab);
}

/** What follows from the tab in front. */
function followTab(): void {
  const tab = tabs.value?.[tabIndex.value];
  if (!tab) return;
  onStartTab.value = tab.place === defaultPage;
  passing.set('mainTabIndex', String(tab.place));
  shownColumn.value = tab.column;
  if (isWxBrowser()) setWeChatShare();
}

/** In another place other goods are sold. Tabs that the shopper has not seen yet will ask for the right ones. */
function followPlace(count: number): void {
  if (!count) return;
  for (const tab of tabs.value ?? []) if (tab.box) renew(tab).catch(unlessSilent);
}

function backTop(): void {
  tabs.value?.[tabIndex.value]?.box?.scrollTo({ top: 0, behavior: 'smooth' });
}

ready(() => {
  getSortList();
  if (bucket === 'rivashop') loadbox();
  show(<Home />);
  set_footer('index');
  effect(followTab);
  moves.subscribe(followPlace);
  // What follows can wait until the page has been drawn.
  setTimeout(() => {
    startOrderTicker();
    // The shop is there meanwhile, and stays as it is when the shopper does not tell where he is.
    (cityName.value ? completeCity() : geoLocation()).catch(unlessSilent);
  });
});

function Home() {
  const list = tabs.value;
  return (
    <>
      <div class="still-screen over-tabs home">
        <AppBanner />
        <Head columns={list?.map(({ column }) => column) ?? []} tabIndex={tabIndex} />
        <main>
          {list ? (
            <TabPager
              current={tabIndex}
              count={list.length}
              page={(place) => list[place] && <TabView tab={list[place]} />}
            />
          ) : hasFailed.value ? (
            <Retry again={getSortList} />
          ) : (
            <AwaitedModules />
          )}
        </main>
        {list?.[tabIndex.value]?.isDeep.value && (
          <button type="button" class="back-top" aria-label="回到顶部" onClick={backTop} />
        )}
      </div>
      <CityPicker />
    </>
  );
}
