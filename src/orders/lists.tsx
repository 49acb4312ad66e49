import type { Signal } from '@preact/signals';
import type { ComponentChild, ComponentChildren, VNode } from 'preact';
import { $_GET, Nothing, stored } from 'shell';
import { ListBox } from '../ui/lists/list-box';
import type { PagedRows } from '../ui/lists/paged-list';
import { Tabs } from '../ui/lists/tabs';
import { remembered } from '../ui/remembered';

/** What the mall's and the alliance's lists of orders have in common. Both have the stylesheet `order.css`. */

/**
 * The tab in front. Whoever opens the page gets the one that he names, who comes back the one that he left. Where no
 * tab is named it is the one that he saw last.
 */
export function currentTab(count: number): Signal<number> {
  const named = Number.parseInt($_GET.key || stored.text('order_index') || '', 10);
  const current = remembered('tab', named >= 0 && named < count ? named : 0);
  current.subscribe((tab) => void stored.set('order_index', String(tab)));
  return current;
}

export const OrderTabs = ({
  names,
  current,
  page,
  foot,
  children,
}: {
  names: string[];
  current: Signal<number>;
  page: (place: number) => ComponentChild;
  /** Stands below the list in sight. */
  foot?: ComponentChild;
  /** The sheets that lie over the lists. */
  children?: ComponentChildren;
}) => (
  <>
    <div class="still-screen orders">
      <Tabs names={names} current={current} page={page} />
      {foot}
    </div>
    {children}
  </>
);

export const OrderList = <T,>({ of, row }: { of: PagedRows<T> | undefined; row: (item: T) => VNode }) => (
  <ListBox
    of={of}
    row={row}
    class="order-cards"
    empty={
      <Nothing picture="shopping-bags" advice="去看看今天有什么好东西吧">
        您还没有相关订单
      </Nothing>
    }
    end="已经显示全部订单了"
  />
);
