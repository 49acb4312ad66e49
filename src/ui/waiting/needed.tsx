import './needed.css';
import { type Signal, signal } from '@preact/signals';
import {
  Failed,
  missing,
  type Outline,
  Retry,
  tooFast,
  unlessSilent,
  whenShown,
  wordsInPlace,
  wordsOf,
} from 'shell';
import { useOneRetry } from './one-retry';
import { Outlines } from './outlines';

/** Whether the member has pulled the page down, and waits for all that it asks for. */
export const isPulled = signal(false);

/** Why something has not come. What the page renews by itself can't be too quick for him. */
export const wordsFor = (reason: unknown, isAwaited: boolean): string =>
  isAwaited || isPulled.value ? wordsInPlace(reason) : wordsOf(reason);

/** Something that the page shows once the mall has sent it. */
export interface Needed<T> {
  /** The latest answer. It stays until there is a new one. */
  answer: Signal<T | null>;
  /** The last question has brought none. */
  isMissing: Signal<boolean>;
  /** The mall's own words, where it has answered "no", or `tooFast` to somebody who waits for the answer. */
  refusal: Signal<string>;
  /** Asks, or waits for the answer that is on its way. */
  ask(): Promise<void>;
  /** Asks once something has moved: the answer that is on its way may be from before. */
  renew(): Promise<void>;
  /** Asks after a failure. Its outlines are there again meanwhile. */
  again(): Promise<void>;
}

export function needed<T>(load: () => Promise<T>): Needed<T> {
  const answer = signal<T | null>(null);
  const isMissing = signal(false);
  const refusal = signal('');
  let asking: Promise<void> | undefined;
  /** Somebody has seen that there was no answer, and waits for it. */
  let isAwaited = false;

  async function find(): Promise<void> {
    try {
      answer.value = await load();
      isMissing.value = false;
      missing.delete(own);
    } catch (reason) {
      refusal.value = wordsFor(reason, isAwaited || answer.value === null);
      isMissing.value = true;
      missing.add(own);
      // The words stand in place of the answer, unless there is an earlier one.
      if (!refusal.value || answer.value !== null) unlessSilent(reason);
    } finally {
      asking = undefined;
      isAwaited = false;
    }
  }

  const ask = () => {
    asking ??= find();
    return asking;
  };
  const renew = () => (asking ? asking.then(ask, ask) : ask());
  const again = () => {
    isMissing.value = false;
    isAwaited = true;
    return ask();
  };
  const own: Needed<T> = { answer, isMissing, refusal, ask, renew, again };
  return own;
}

/** For what was asked for in another way, and has not come either. */
export function noteMissing(one: Needed<unknown>, reason: unknown): void {
  one.refusal.value = wordsFor(reason, one.answer.value === null);
  one.isMissing.value = true;
  missing.add(one);
}

/** Ends with the answer, also where only a later question brings it: what follows it follows a retry, too. */
export const arrival = <T,>({ answer }: Needed<T>): Promise<T> =>
  new Promise((come) => {
    answer.subscribe((found) => found !== null && come(found));
  });

/** Asks again for all that has not come. Lists are among it. */
export async function askForMissing(): Promise<void> {
  await Promise.all([...missing].map(({ again }) => again()));
}
// After all that the page renews by itself when somebody comes back: what is on its way by then is not asked for twice.
whenShown(() => setTimeout(askForMissing));

/**
 * Stands in place of a page until what it shows is there: its outlines, or why it has not come.
 *
 *     const order = needed(() => askRecord<Order>('phone/order/find_order_detail', { order_number }));
 *
 *     function Page() {
 *       const found = order.answer.value;
 *       if (!found) return <Awaited of={order} name="订单" />;
 *       …
 */
export function Awaited({
  of,
  name,
  outline,
}: {
  of: Needed<unknown>;
  /** What it is, for "…加载失败". */
  name?: string;
  /** Where it has another form than the rest of the page. */
  outline?: Outline;
}) {
  if (!of.isMissing.value) return <Outlines outline={outline} />;
  return <Failed name={name} refusal={of.refusal.value} again={askForMissing} />;
}

/** Stands in place of a part of a page that has not come. */
export function Missing({
  of: { refusal },
  again = askForMissing,
}: {
  of: Pick<Needed<unknown>, 'refusal'>;
  again?: () => unknown;
}) {
  const words = refusal.value;
  return (
    <div class="missing">
      {words && <p>{words}</p>}
      {/* What is too much at once is refused in many places, and told in one. */}
      {words && words !== tooFast ? (
        <Retry again={again} isRefused />
      ) : (
        <RetryAll again={again} isRefused={Boolean(words)} />
      )}
    </div>
  );
}

/** The button of a missing part. One tap asks for all of them, so others beside it may go without. */
export function RetryAll({
  again = askForMissing,
  isRefused,
}: {
  again?: () => unknown;
  isRefused?: boolean;
}) {
  useOneRetry();
  return <Retry again={again} isRefused={isRefused} class="of-all" />;
}
