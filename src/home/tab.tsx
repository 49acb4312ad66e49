import { type Signal, signal, useSignal } from '@preact/signals';
import type { ComponentChild } from 'preact';
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks';
import { Nothing, set_footer } from 'shell';
import { PullDown } from '../ui/lists/pull-down';
import { whenNear } from '../ui/near';
import { askForMissing } from '../ui/waiting/needed';
import { type ColumnModules, columnModules, type ModulesForm } from './column-modules';
import { type Feed, type FeedForm, feedOf } from './feeds';
import { isLocating, point, relocate } from './location';
import type { HomeColumn } from './records';

export interface TabForm extends FeedForm, ModulesForm {
  /** Called when a tab has its modules, also when they have not come. */
  opened: (place: number) => void;
  /** Tells on the first banner what others buy. */
  Ticker: () => ComponentChild;
}

/** A column of the home page: the modules that the operator has arranged, and the feed below them. */
export interface Tab {
  column: HomeColumn;
  place: number;
  modules: ColumnModules;
  feed: Feed | undefined;
  /** What scrolls, once the tab has been drawn. */
  box: HTMLElement | null;
  form: TabForm;
  /** Whether it is so far from its top that one would like to be taken back. */
  isDeep: Signal<boolean>;
}

export const createTab = (column: HomeColumn, place: number, form: TabForm): Tab => ({
  column,
  place,
  form,
  modules: columnModules(column, form),
  feed: feedOf(column, place, form),
  box: null,
  isDeep: signal(false),
});

/** Nothing is near while nobody knows where the phone is. */
const hasNoPlace = (feed: Feed) => feed.isNearby && !point.value;

/** Asks anew for what the tab lists. The old rows stay until the new ones are there. */
export async function renewFeed({ feed }: Tab): Promise<void> {
  if (feed && !hasNoPlace(feed)) await feed.reload();
}

async function refresh(tab: Tab): Promise<void> {
  set_footer('index');
  const rows = renewFeed(tab);
  await askForMissing();
  await rows;
}

export function TabView({ tab }: { tab: Tab }) {
  const { modules, feed, form } = tab;
  const isLoaded = useSignal(false);
  useLayoutEffect(() => {
    modules.load().finally(() => {
      isLoaded.value = true;
      form.opened(tab.place);
    });
  }, []);
  return (
    <PullDown
      refresh={() => refresh(tab)}
      scroller={(box) => {
        tab.box = box;
      }}
      onScroll={(top) => {
        tab.isDeep.value = top > (tab.box?.clientHeight ?? 0) / 2;
      }}
    >
      <modules.View />
      {modules.beginsWithBanner.value && <form.Ticker />}
      {isLoaded.value && <BelowModules modules={modules} feed={feed} />}
    </PullDown>
  );
}

/** The feed follows when no modules are held back any more. */
function BelowModules({ modules, feed }: { modules: ColumnModules; feed: Feed | undefined }) {
  if (!modules.isDrawn.value) return null;
  if (modules.isHeldBack.value) return <NextModules of={modules} />;
  if (!feed) return <p class="tab-end">已经到底了</p>;
  return hasNoPlace(feed) ? <NoPlace /> : <feed.View />;
}

/** Draws the modules that are held back as the shopper comes near them. */
function NextModules({ of }: { of: ColumnModules }) {
  const foot = useRef<HTMLParagraphElement>(null);
  useEffect(() => {
    if (foot.current) return whenNear(foot.current, 600, of.more);
  }, [of]);
  return (
    <p class="tab-end" ref={foot}>
      加载更多
    </p>
  );
}

const NoPlace = () => (
  <Nothing picture="round-pushpin" lead={[isLocating.value ? '定位中...' : '开启定位', relocate]}>
    开启定位，看看附近有什么
  </Nothing>
);
