import { computed, effect, type ReadonlySignal, signal } from '@preact/signals';
import { ignoreRefusal, joinMissing } from 'shell';

export interface Latest<Answer> {
  /** To the question of now; none while it is on its way, and none when it has failed. */
  answer: ReadonlySignal<Answer | null>;
  isAsking: ReadonlySignal<boolean>;
  /** The question of now has brought none. */
  isMissing: ReadonlySignal<boolean>;
  /** Asks the same again, when there was no answer. */
  again(): void;
}

/**
 * The answer to a question that changes with what the shopper chooses. It is asked anew each time, and an answer to an
 * earlier one doesn't count. An empty question is none.
 */
export function latest<Answer>(
  question: ReadonlySignal<string>,
  find: (question: string) => Promise<Answer>,
): Latest<Answer> {
  const none = { question: '', answer: null };
  const found = signal<{ question: string; answer: Answer | null }>(none);
  const ask = (asked: string) => {
    const keep = (answer: Answer | null) => {
      if (question.peek() === asked) found.value = { question: asked, answer };
    };
    find(asked).then(keep, (reason) => {
      keep(null);
      ignoreRefusal(reason);
    });
  };
  effect(() => {
    if (question.value) ask(question.value);
  });
  const isAnswered = computed(() => found.value.question === question.value);
  const isMissing = computed(() => question.value !== '' && isAnswered.value && !found.value.answer);
  const again = () => {
    if (!isMissing.value) return;
    found.value = none;
    ask(question.value);
  };
  joinMissing(() => isMissing.value, again);
  return {
    answer: computed(() => (isAnswered.value ? found.value.answer : null)),
    isAsking: computed(() => question.value !== '' && !isAnswered.value),
    isMissing,
    again,
  };
}
