import './needed.css';
import { type Signal, signal } from '@preact/signals';
import { Retry, unlessSilent, whenShown } from 'shell';

/** Something that the page shows once the mall has sent it. */
export interface Needed<T> {
  /** The latest answer. It stays until there is a new one. */
  answer: Signal<T | null>;
  /** The last question has brought none. */
  isMissing: Signal<boolean>;
  /** Asks, or waits for the answer that is on its way. */
  ask(): Promise<void>;
}

const missing = new Set<Pick<Needed<unknown>, 'isMissing' | 'ask'>>();

export function needed<T>(load: () => Promise<T>): Needed<T> {
  const answer = signal<T | null>(null);
  const isMissing = signal(false);
  let asking: Promise<void> | undefined;

  async function find(): Promise<void> {
    try {
      answer.value = await load();
      isMissing.value = false;
      missing.delete(own);
    } catch (reason) {
      isMissing.value = true;
      missing.add(own);
      unlessSilent(reason);
    } finally {
      asking = undefined;
    }
  }

  const ask = () => {
    asking ??= find();
    return asking;
  };
  const own: Needed<T> = { answer, isMissing, ask };
  return own;
}

/** Asks again for all that has not come. */
export async function askForMissing(): Promise<void> {
  const asked = [...missing].map(({ isMissing, ask }) => {
    // Its outlines are there again meanwhile.
    isMissing.value = false;
    return ask();
  });
  await Promise.all(asked);
}
whenShown(askForMissing);

/** Stands in place of what is on its way, where outlines would only flicker. */
export const Awaited = () => <p class="awaited-page">正在加载</p>;

/** Stands in place of what has not come. One tap asks for all of it. */
export const Missing = () => (
  <div class="missing">
    <Retry again={askForMissing} />
  </div>
);
