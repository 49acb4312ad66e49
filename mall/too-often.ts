import { type Mall, partOf } from './mall';

const times = partOf(() => new Map<string, number[]>());
const span = 10 * 60_000;
const most = 5;

/** Counts what may happen a few times in ten minutes only, as wrong passwords for an account. `what` names it. */
export function lately(mall: Mall, what: string) {
  const found = (times(mall).get(what) ?? []).filter((time) => time > Date.now() - span);
  return {
    isTooOften: found.length >= most,
    add: () => void times(mall).set(what, [...found, Date.now()]),
    forget: () => void times(mall).delete(what),
  };
}
