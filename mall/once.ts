import type { Question } from './answer';
import { partOf } from './mall';

const done = partOf(() => new Map<string, Promise<unknown>>());

/**
 * Does what a form asks for. One that carries the `idempotency_key` of an earlier form gets the answer to that, also
 * while it is still at work: a browser sends a form a second time by itself when the connection breaks, and a member
 * tries again who got no answer. What was refused is done anew, also by a form that has waited for it. `part` names what
 * stays done although the form is refused.
 */
export async function once(question: Question, act: () => unknown, part = ''): Promise<unknown> {
  const mark = question.params.idempotency_key;
  if (!mark) return act();
  const answers = done(question.mall);
  const key = `${question.visitor()?.id} ${mark} ${part}`;
  const earlier = answers.get(key);
  if (earlier) return earlier.catch(() => once(question, act, part));
  const answer = (async () => act())();
  answers.set(key, answer);
  return answer.catch((reason) => {
    answers.delete(key);
    throw reason;
  });
}
