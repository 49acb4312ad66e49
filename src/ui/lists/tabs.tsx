import type { Signal } from '@preact/signals';
import type { ComponentChild } from 'preact';
import { TabPager } from './tab-pager';
import { TabStrip } from './tab-strip';

/**
 * Pages side by side below their names, such as a list for each state of an order:
 *
 *     <Tabs names={names} current={tab} page={(place) => <ListBox of={lists[place]} … />} />
 */
export const Tabs = ({
  names,
  current,
  page,
  class: kind,
}: {
  names: ComponentChild[];
  current: Signal<number>;
  page: (place: number) => ComponentChild;
  /** That of the strip. */
  class?: string;
}) => (
  <>
    <TabStrip names={names} current={current} class={kind} />
    <TabPager current={current} count={names.length} page={page} />
  </>
);
