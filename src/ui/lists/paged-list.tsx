import './paged-list.css';
import { type Signal, signal } from '@preact/signals';
import type { ComponentChild, VNode } from 'preact';
import { useEffect, useRef } from 'preact/hooks';
import { ask, asList, Failed, type Fields, missing, Nothing, type Outline, Part, unlessSilent } from 'shell';
import { whenNear } from '../near';
import { askForMissing, Missing, RetryAll, wordsFor } from '../waiting/needed';
import { Outlines } from '../waiting/outlines';
import { keepPlace, leavePlace, rowAt } from './place';

/** Asks for `count` rows from the offset `from`, which is a multiple of it. */
export type Load<T> = (from: number, count: number) => Promise<T[] | null>;

/**
 * For requests that take an offset and a count, whatever their answer wraps its rows in. The fields are read anew for
 * every page.
 */
export const byOffset =
  <T,>(path: string, fields: () => Fields = () => ({})): Load<T> =>
  async (x, y) =>
    unwrapped(await ask(path, { ...fields(), y, x }));

/** The same for requests that take the number of a page and its size. */
export const byPage =
  <T,>(path: string, fields: () => Fields = () => ({})): Load<T> =>
  async (from, perpage) =>
    unwrapped(await ask(path, { ...fields(), page: from / perpage + 1, perpage }));

const wrappers = ['records', 'dataList', 'list'];

function unwrapped<T>(data: object | null): T[] {
  const wrapped = Object.entries(data ?? {}).find(([name]) => wrappers.includes(name));
  return asList(wrapped ? wrapped[1] : data);
}

export interface PagedRows<T> {
  rows: Signal<T[]>;
  /** A filter that leaves nothing of page after page makes the list pause until a tap. */
  phase: Signal<'ready' | 'loading' | 'paused' | 'failed' | 'complete'>;
  /** The mall's own words, where it has answered "no", or `tooFast` to somebody who waits for the rows. */
  refusal: Signal<string>;
  /** The rows answer an earlier question; those of the present one are on their way. */
  isOld: Signal<boolean>;
  next(): Promise<void>;
  /**
   * Asks the same anew, down to the row that is in sight. The old rows stay until the new ones are there. A list that
   * is not drawn waits until it is.
   */
  reload(): Promise<void>;
  /** Asks something else, and begins at its first row. Answers to the earlier question no longer count. */
  restart(): Promise<void>;
  /** The rows that the mall has now, down to the last one here, for who has to know what became of one of them. */
  findNow(): Promise<T[]>;
  /** What scrolls the rows, once they are drawn. */
  box?: HTMLElement;
}

/** How many rows the mall is asked for at the most in one request: a slow line doesn't bring more of them in time. */
const most = 100;

/**
 * The rows of a list that the mall gives page by page. `keep` leaves out rows that are not for this member. What the
 * mall sent decides where the next page begins and whether there is one, so that a page of which nothing is kept does
 * not end the list.
 */
export function pagedRows<T>(
  load: Load<T>,
  {
    count = 10,
    keep = (rows) => rows,
    hasTwins = false,
  }: {
    count?: number;
    keep?: (rows: T[]) => T[];
    /** Two of its rows can be the same to the letter, since the mall sends them without a number of their own. */
    hasTwins?: boolean;
  } = {},
): PagedRows<T> {
  let question = 0;
  /** How many rows the mall has sent for the present question, and for the rows that are shown. */
  let received = 0;
  let shown = 0;
  /** What is kept of them and not shown yet. */
  let found: T[] = [];
  /** The rows of the last page, as they were sent. */
  let last: string[] = [];
  /** Somebody waits for other rows than those that are there. */
  let isAwaited = false;
  const own = {
    again() {
      isAwaited = true;
      return next();
    },
  };

  async function next(): Promise<void> {
    if (phase.value === 'loading' || phase.value === 'complete') return;
    missing.delete(own);
    const asked = question;
    phase.value = 'loading';
    try {
      for (let tries = 1; phase.value === 'loading'; tries += 1) {
        const wanted = sizeAt(received, rowsToCome());
        const page = asList<T>(await load(received, wanted));
        if (asked !== question) return;
        const sent = page.map((row) => JSON.stringify(row));
        const kept = keep(page.slice(hasTwins ? 0 : repeated(last, sent)).filter(Boolean));
        found.push(...kept);
        last = sent;
        received += page.length;
        const isLast = !page.length || received % count > 0;
        const isOnItsWay = page.length === wanted && received < rowsToCome();
        if (!isLast && (isOnItsWay || (!found.length && tries < patience))) continue;
        rows.value = isOld.value ? found : [...rows.value, ...found];
        isOld.value = false;
        isAwaited = false;
        phase.value = isLast ? 'complete' : found.length ? 'ready' : 'paused';
        shown = received;
        found = [];
      }
    } catch (reason) {
      if (asked !== question) return;
      refusal.value = wordsFor(reason, isAwaited || !isOld.value);
      isAwaited = false;
      phase.value = 'failed';
      missing.add(own);
      // The words stand in place of the rows, or over those that are no answer.
      if (!refusal.value) unlessSilent(reason);
    }
  }

  /** As many pages as it takes to fill the screen from a row. */
  const upTo = (row: number) => (Math.ceil(row / count) + 1) * count;

  /** While nothing answers the present question: those down to the row that the shopper is at, or is coming back to. */
  function rowsToCome(): number {
    if (rows.value.length && !isOld.value) return 0;
    return upTo(list.box ? rowAt(list.box) : 0);
  }

  /** How many rows to ask for at this place, which is a multiple of it, on the way to `end`. */
  function sizeAt(from: number, end: number): number {
    const part = Math.max(Math.floor(most / count), 1) * count;
    return from < end && from % part === 0 ? Math.min(end, part) : count;
  }

  async function reload(): Promise<void> {
    question += 1;
    received = 0;
    found = [];
    last = [];
    isOld.value = rows.value.length > 0;
    phase.value = 'ready';
    missing.delete(own);
    if (list.box) await next();
  }

  function restart(): Promise<void> {
    if (list.box) leavePlace(list.box);
    // Nobody has them before him, so nothing has to stay until the answer is there.
    else rows.value = [];
    isAwaited = true;
    return reload();
  }

  async function findNow(): Promise<T[]> {
    const now: T[] = [];
    // One page more, since the list may have grown at its head.
    const end = upTo(shown);
    for (let isWhole = true; isWhole && now.length < end; ) {
      const wanted = sizeAt(now.length, end);
      const page = asList<T>(await load(now.length, wanted));
      now.push(...page);
      isWhole = page.length === wanted;
    }
    return keep(now.filter(Boolean));
  }

  const list: PagedRows<T> = {
    rows: signal([]),
    phase: signal('ready'),
    refusal: signal(''),
    isOld: signal(false),
    next,
    reload,
    restart,
    findNow,
  };
  const { rows, phase, refusal, isOld } = list;
  return list;
}

/** With how many rows a page repeats the end of the one before: a list that has grown at its head has moved them on. */
function repeated(before: readonly string[], page: readonly string[]): number {
  let count = Math.min(before.length, page.length);
  const isEnd = () =>
    page.slice(0, count).every((row, place) => row === before[before.length - count + place]);
  while (count && !isEnd()) count -= 1;
  return count;
}

/** How many pages in a row may leave nothing to show before the shopper is asked whether to go on. */
const patience = 5;

export interface ListLook<T> {
  row: (item: T, place: number) => VNode;
  /** What to say where there are no rows: a text, or `Nothing` with a picture, advice and a button of the page's own. */
  empty: ComponentChild;
  /** Stands below the last row. */
  end?: ComponentChild;
  /** The form of its rows, where the page is drawn in another one. */
  outline?: Outline;
  class?: string;
}

/**
 * Draws the rows, and asks for more before the member reaches their end. The list scrolls with the page, or in a
 * `ListBox` by itself. Who comes back finds the row that he left.
 */
export function PagedList<T>({
  of,
  row,
  empty,
  end = '已经到底了',
  outline,
  class: kind = '',
}: ListLook<T> & { of: PagedRows<T> }) {
  const foot = useRef<HTMLDivElement>(null);
  const rows = of.rows.value;
  const phase = of.phase.value;
  const isOld = of.isOld.value;

  useEffect(() => {
    const own = foot.current?.closest<HTMLElement>('.pull-down');
    of.box = own ?? document.documentElement;
    const forgetPlace = own ? undefined : keepPlace(of.box);
    return () => {
      of.box = undefined;
      forgetPlace?.();
    };
  }, [of]);

  // Asked anew it says at once whether the foot is still in sight, so a short page brings the next one. Rows that are no
  // answer may hold the foot out of reach.
  useEffect(() => {
    if (!foot.current || phase !== 'ready') return;
    if (!isOld) return whenNear(foot.current, 800, of.next);
    of.next();
  }, [rows.length, phase, isOld]);

  const more = (
    <button type="button" class="button soft retry" onClick={of.next}>
      点击加载更多
    </button>
  );
  const inPlaceOfRows = () => {
    if (phase === 'ready' || phase === 'loading') return <Outlines outline={outline} />;
    if (phase === 'complete') return typeof empty === 'string' ? <Nothing>{empty}</Nothing> : empty;
    if (phase === 'paused') return more;
    return <Failed refusal={of.refusal.value} again={askForMissing} />;
  };
  const belowRows = () => {
    if (phase === 'ready' || phase === 'loading')
      return <i class="spinner" role="status" aria-label="正在加载" />;
    if (phase === 'complete') return end;
    if (phase === 'paused') return more;
    return isOld && !of.refusal.value ? <RetryAll /> : <Missing of={of} />;
  };

  return (
    <>
      <ul class={`paged-list ${phase === 'complete' ? '' : 'unfinished'} ${kind}`} aria-busy={isOld}>
        {rows.map((item, place) => {
          const drawn = row(item, place);
          return <Part key={drawn.key}>{drawn}</Part>;
        })}
      </ul>
      {/* A new element whenever rows are added: browsers would count the old one, pushed down, as a page that jumps. */}
      <div
        key={rows.length}
        class={`${rows.length ? 'paged-list-foot' : ''} ${isOld && phase === 'failed' ? 'in-sight' : ''}`}
        ref={foot}
      >
        {rows.length ? belowRows() : inPlaceOfRows()}
      </div>
    </>
  );
}
