import type { ComponentChildren } from 'preact';
import { type ListLook, PagedList, type PagedRows } from './paged-list';
import { PullDown } from './pull-down';

/**
 * A list that fills its place on the screen and scrolls there by itself. Pulled down it asks for its rows anew, or for
 * all that `refresh` asks for.
 */
export const ListBox = <T,>({
  of,
  refresh = of?.reload,
  children,
  ...look
}: ListLook<T> & {
  /** A tab's list may be looked up by the tab's place. */
  of: PagedRows<T> | undefined;
  refresh?: () => Promise<unknown>;
  /** What stands above the rows. */
  children?: ComponentChildren;
}) =>
  of && (
    <PullDown refresh={refresh}>
      {children}
      <PagedList of={of} {...look} />
    </PullDown>
  );
