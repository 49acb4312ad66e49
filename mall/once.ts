import type { Question } from './answer';
import { partOf } from './mall';

interface Done {
  answer: Promise<unknown>;
  attempt?: string;
}
const done = partOf(() => new Map<string, Done>());

const keyOf = ({ params, visitor }: Question, part = '') =>
  `${visitor()?.id} ${params.idempotency_key} ${part}`;

/**
 * Does what a form asks for. One that carries the `idempotency_key` of an earlier form gets the answer to that, also
 * while it is still at work: a browser sends a form a second time by itself when the connection breaks, and a member
 * tries again who got no answer. What was refused is done anew, also by a form that has waited for it. `part` names what
 * stays done although the form is refused.
 */
export async function once(question: Question, act: () => unknown, part = ''): Promise<unknown> {
  const { idempotency_key, attempt } = question.params;
  if (!idempotency_key) return act();
  const answers = done(question.mall);
  const key = keyOf(question, part);
  const earlier = answers.get(key);
  if (earlier) return earlier.answer.catch(() => once(question, act, part));
  const answer = (async () => act())();
  answers.set(key, { answer, attempt });
  return answer.catch((reason) => {
    answers.delete(key);
    throw reason;
  });
}

/** Whether a form is the very one that was done, which the browser has sent again by itself. */
export function isOwnRepetition(question: Question): boolean {
  const { attempt } = question.params;
  return Boolean(attempt) && done(question.mall).get(keyOf(question))?.attempt === attempt;
}
