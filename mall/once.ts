import { type Mall, type Member, partOf } from './mall';

const done = partOf(() => new Map<string, unknown>());

/**
 * Does what a form asks for, and gives the same answer when the form comes again with the same `mark`: a browser sends
 * it a second time by itself when the connection breaks before the answer. What was refused can be tried again.
 */
export function once<Result>(
  mall: Mall,
  { id }: Member,
  mark: string | undefined,
  act: () => Result,
): Result {
  if (!mark) return act();
  const key = `${id} ${mark}`;
  const answers = done(mall);
  if (!answers.has(key)) answers.set(key, act());
  return answers.get(key) as Result;
}
