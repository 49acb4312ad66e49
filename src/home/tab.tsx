import { type Signal, signal, useSignal } from '@preact/signals';
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks';
import { isApp, paySourceMall, unlessSilent } from 'shell';
import { PullDown } from '../ui/pull-down';
import { signIn } from './daily-pop-ups';
import { type Feed, feedOf } from './feeds';
import { isLocating, point, relocate } from './location';
import { type ColumnModules, columnModules } from './modules/column-modules';
import type { HomeColumn } from './records';
import { keepTop, restoreTop } from './scroll-positions';

/** A column of the home page: the modules that the operator has arranged, and the feed below them. */
export interface Tab {
  column: HomeColumn;
  place: number;
  modules: Signal<ColumnModules>;
  feed: Feed | undefined;
  /** What scrolls, once the tab has been drawn. */
  box: HTMLElement | null;
  /** Whether it is so far from its top that one would like to be taken back. */
  isDeep: Signal<boolean>;
}

export const createTab = (column: HomeColumn, place: number): Tab => ({
  column,
  place,
  modules: signal(columnModules(column)),
  feed: feedOf(column, place),
  box: null,
  isDeep: signal(false),
});

/** Asks anew for what depends on the shopper's place. The old content stays until the new is there. */
export async function renew(tab: Tab): Promise<void> {
  tab.feed?.reload().catch(unlessSilent);
  const modules = columnModules(tab.column);
  await modules.load();
  if (tab.box) restoreTop(tab.place, tab.box);
  tab.modules.value = modules;
}

export function TabView({ tab }: { tab: Tab }) {
  const { place, feed } = tab;
  const modules = tab.modules.value;
  const isLoaded = useSignal(false);
  useLayoutEffect(() => {
    tab.modules.value.load().then(() => {
      isLoaded.value = true;
      // Inside the app the shell starts the daily pop-ups.
      if (!isApp() && paySourceMall !== 11) signIn.init();
    });
  }, []);
  return (
    <PullDown
      refresh={async () => feed?.reload()}
      scroller={(box) => {
        tab.box = box;
        restoreTop(place, box);
      }}
      onScroll={(top) => {
        keepTop(place, top);
        tab.isDeep.value = top > (tab.box?.clientHeight ?? 0) / 2;
      }}
    >
      <modules.View />
      {isLoaded.value && <BelowModules modules={modules} feed={feed} />}
    </PullDown>
  );
}

/** The feed follows when no modules are held back any more. */
function BelowModules({ modules, feed }: { modules: ColumnModules; feed: Feed | undefined }) {
  if (!modules.isComplete.value) return <NextModules of={modules} />;
  if (!feed) return <p class="tab-end">已经到底了</p>;
  return !feed.isNearby || point.value ? <feed.View /> : <NoPlace />;
}

/** Draws the modules that are held back as the shopper comes near them. */
function NextModules({ of }: { of: ColumnModules }) {
  const foot = useRef<HTMLParagraphElement>(null);
  useEffect(() => {
    if (!foot.current) return;
    const root = foot.current.closest('.pull-down');
    const follow = ([seen]: IntersectionObserverEntry[]) => {
      if (!seen?.isIntersecting) return;
      of.more();
      // It reports changes only. Asked anew it says whether the next batch is in sight as well.
      watch.unobserve(seen.target);
      watch.observe(seen.target);
    };
    const watch = new IntersectionObserver(follow, { root, rootMargin: '600px' });
    watch.observe(foot.current);
    return () => watch.disconnect();
  }, [of]);
  return (
    <p class="tab-end" ref={foot}>
      加载更多
    </p>
  );
}

/** Nothing is near while nobody knows where the phone is. */
function NoPlace() {
  return (
    <div class="no-place">
      <p>开启定位，看看附近有什么</p>
      <button type="button" class="button" disabled={isLocating.value} onClick={() => relocate()}>
        {isLocating.value ? '定位中...' : '开启定位'}
      </button>
    </div>
  );
}
