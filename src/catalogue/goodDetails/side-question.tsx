import { signal } from '@preact/signals';
import { Retry, unlessSilent } from 'shell';

/**
 * What the page asks beside the question for its product. That part of the page comes when the answer does; `Missing`
 * stands in its place, and offers to ask again, when there was none.
 */
export function sideQuestion<Answer>(ask: () => Promise<Answer>) {
  const answer = signal<Answer | null>(null);
  const hasFailed = signal(false);
  const get = async () => {
    hasFailed.value = false;
    try {
      answer.value = await ask();
    } catch (reason) {
      hasFailed.value = true;
      unlessSilent(reason);
    }
  };
  const Missing = () =>
    hasFailed.value ? (
      <div class="block">
        <Retry again={get} />
      </div>
    ) : null;
  return { answer, get, Missing };
}
