import './paged-list.css';
import { type Signal, signal } from '@preact/signals';
import type { ComponentChild } from 'preact';
import { useEffect, useRef } from 'preact/hooks';
import { Retry, unlessSilent } from 'shell';

type Phase = 'ready' | 'loading' | 'failed' | 'complete';

export interface PagedRows<T> {
  rows: Signal<T[]>;
  phase: Signal<Phase>;
  /** The rows answer an earlier question; those of the present one are on their way. */
  isOld: Signal<boolean>;
  next(): Promise<void>;
  /**
   * Starts again from the first row, as after another search. The rows stay until there are new ones; answers to the
   * earlier question no longer count.
   */
  reload(): Promise<void>;
}

/**
 * The rows of a list that the mall gives page by page. `load` asks for `count` rows from the offset `from`; `keep`
 * leaves out rows that are not for this member. What the mall sent decides where the next page begins and whether
 * there is one, so that a page of which nothing is kept does not end the list.
 */
export function pagedRows<T>(
  load: (from: number, count: number) => Promise<T[]>,
  { count = 10, keep = (rows) => rows }: { count?: number; keep?: (rows: T[]) => T[] } = {},
): PagedRows<T> {
  const rows = signal<T[]>([]);
  const phase = signal<Phase>('ready');
  const isOld = signal(false);
  let received = 0;
  let question = 0;

  async function next(): Promise<void> {
    if (phase.value === 'loading' || phase.value === 'complete') return;
    const asked = question;
    phase.value = 'loading';
    try {
      const page = await load(received, count);
      if (asked !== question) return;
      received += page.length;
      const kept = keep(page);
      const isLast = page.length < count;
      if (kept.length || isLast) {
        rows.value = isOld.value ? kept : [...rows.value, ...kept];
        isOld.value = false;
      }
      phase.value = isLast ? 'complete' : 'ready';
      if (!kept.length) await next();
    } catch (reason) {
      if (asked !== question) return;
      phase.value = 'failed';
      unlessSilent(reason);
    }
  }

  function reload(): Promise<void> {
    question += 1;
    received = 0;
    isOld.value = rows.value.length > 0;
    phase.value = 'ready';
    return next();
  }

  return { rows, phase, isOld, next, reload };
}

/** Draws the rows, and asks for more before the member reaches their end. */
export function PagedList<T>({
  of,
  row,
  empty,
  end = '已经到底了',
  waiting = '正在加载...',
  class: kind = '',
}: {
  of: PagedRows<T>;
  row: (item: T) => ComponentChild;
  empty: string;
  end?: string;
  /** Stands for the first rows until they come. */
  waiting?: ComponentChild;
  class?: string;
}) {
  const foot = useRef<HTMLDivElement>(null);
  const rows = of.rows.value;
  const phase = of.phase.value;
  const isOld = of.isOld.value;
  const retry = <Retry again={() => of.next()} />;

  // A new observer reports at once whether the foot is still in sight, so a short page brings the next one.
  useEffect(() => {
    if (!foot.current || phase !== 'ready') return;
    const watch = new IntersectionObserver(([seen]) => seen?.isIntersecting && of.next(), {
      root: foot.current.closest('.pull-down'),
      rootMargin: '800px',
    });
    watch.observe(foot.current);
    return () => watch.disconnect();
  }, [rows.length, phase]);

  return (
    <>
      {/* Below rows that are no answer nobody would look for it. */}
      {isOld && phase === 'failed' && <div class="paged-list-foot">{retry}</div>}
      <ul class={kind} aria-busy={isOld}>
        {rows.map(row)}
      </ul>
      <div class="paged-list-foot" ref={foot}>
        {phase === 'failed'
          ? !isOld && retry
          : phase === 'complete'
            ? rows.length
              ? end
              : empty
            : rows.length
              ? '正在加载...'
              : waiting}
      </div>
    </>
  );
}
