import './home.css';
import { effect, signal } from '@preact/signals';
import type { ComponentChild } from 'preact';
import {
  askList,
  homePage,
  ignoreRefusal,
  isWxBrowser,
  mallDetail,
  noAnswer,
  offer,
  passing,
  paySourceMall,
  ready,
  set_footer,
  setWeChatShare,
  show,
  shownColumn,
  takePending,
  unlessSilent,
} from 'shell';
import { columnsQuestion } from '../catalogue/columns';
import { keepDepartments } from '../catalogue/stored-columns';
import { BackTop } from '../ui/lists/back-top';
import { TabPager } from '../ui/lists/tab-pager';
import { moves } from '../ui/moves';
import { remembered } from '../ui/remembered';
import { Awaited, needed } from '../ui/waiting/needed';
import { CityPicker } from './city-picker';
import { resumeCoupon } from './coupon-row';
import { Head } from './head';
import { point, startLocation } from './location';
import { homeColumns, startTab } from './questions';
import type { HomeColumn } from './records';
import { createTab, renewFeed, type Tab, type TabForm, TabView } from './tab';

/** In what one form of the home page differs from another. */
export interface HomeForm extends TabForm {
  /** The number of the tab that the address asks for, which counts from 1. */
  start: string | undefined;
  /** The strip of tabs stands there also for a single one. */
  showsOnlyTab?: true;
  /** How a tap on the button in the corner goes back to the top. */
  backTop: ScrollBehavior;
  /** Lies above everything, and is unfolded by `loadbox`. */
  Banner: () => ComponentChild;
  loadbox: () => void;
  /** Learns which tab is in front, from 0, and whether the page has started with it. */
  turned: (place: number, isStart: boolean) => void;
  /** What follows when the page is there. */
  follow?: () => void;
}

let form: HomeForm;

const tabs = signal<Tab[] | null>(null);
/** The tab in front, and the one that the page started with. Both count from 0. */
const tabIndex = remembered('tab', -1);
let defaultPage = 0;

const columns = needed(async () => {
  const all = await askList<HomeColumn>(...columnsQuestion(paySourceMall));
  const found = homeColumns(all);
  // There is no home page without a column.
  if (!found.length) throw noAnswer();
  passing.set('homeColumns', found);
  keepDepartments(all);
  return found;
});

/** Turns to a tab by its number, which counts from 1. */
function tabClick(n: number): void {
  const last = (tabs.value?.length ?? 0) - 1;
  if (n >= 1 && last >= 0) tabIndex.value = Math.min(n - 1, last);
}
offer({ tabClick });

/** Who comes back to the page sees it at once; what has changed in its columns meanwhile shows the next time. */
function getSortList(): void {
  const kept = passing.list('homeColumns');
  if (kept?.length) indexInit(kept);
  columns.answer.subscribe((found) => found && !tabs.value && indexInit(found));
  columns.ask().catch(ignoreRefusal);
}

function indexInit(column_data: HomeColumn[]): void {
  const left = tabIndex.value;
  defaultPage = column_data[left] ? left : startTab(form.start, homePage, column_data.length);
  tabIndex.value = defaultPage;
  tabs.value = column_data.map((column, place) => createTab(column, place, form));
}

/** What follows from the tab in front. */
function followTab(): void {
  const tab = tabs.value?.[tabIndex.value];
  if (!tab) return;
  form.turned(tab.place, tab.place === defaultPage);
  shownColumn.value = tab.column;
  if (isWxBrowser()) setWeChatShare();
}

/** Tabs that the shopper has not seen yet will ask for the right goods. */
function renewFeeds(areNearby: boolean): void {
  for (const tab of tabs.value ?? []) {
    if (tab.box && tab.feed?.isNearby === areNearby) renewFeed(tab).catch(unlessSilent);
  }
}

function backTop(): void {
  tabs.value?.[tabIndex.value]?.box?.scrollTo({ top: 0, behavior: form.backTop });
}

/** Draws the home page in one of its forms. */
export function startHome(own: HomeForm): void {
  form = own;
  ready(() => {
    const pending = takePending();
    if (pending?.name === 'addCouponUser') tabIndex.value = resumeCoupon(form, pending.argument);
    // In another place other goods are sold, and other shops are near.
    moves.subscribe(() => renewFeeds(false));
    point.subscribe(() => renewFeeds(true));
    getSortList();
    form.loadbox();
    show(<Home />);
    set_footer('index');
    effect(followTab);
    // What follows can wait until the page has been drawn.
    setTimeout(() => {
      form.follow?.();
      startLocation();
    });
  });
}

function Home() {
  const list = tabs.value;
  return (
    <>
      <div class="still-screen over-tabs home">
        <h1 class="page-name">{mallDetail.value?.title ?? '首页'}</h1>
        <form.Banner />
        <Head
          columns={list?.map(({ column }) => column) ?? []}
          tabIndex={tabIndex}
          showsOnlyTab={form.showsOnlyTab}
        />
        <div class="columns">
          {list ? (
            <TabPager
              current={tabIndex}
              count={list.length}
              page={(place) => list[place] && <TabView tab={list[place]} />}
            />
          ) : (
            <Awaited of={columns} name="首页" outline="modules" />
          )}
        </div>
        {list?.[tabIndex.value]?.isDeep.value && <BackTop backTop={backTop} />}
      </div>
      <CityPicker />
    </>
  );
}
