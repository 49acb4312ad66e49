import './sum.css';
import { dcmAdd } from 'shell';
import { askForMissing, type Needed } from '../ui/waiting/needed';

/** The sum of some amounts, to the cent. */
export const sumOf = (amounts: readonly number[]): number => amounts.reduce(dcmAdd, 0);

/** What has come of many figures. */
export const known = <T,>(figures: readonly Needed<T>[]): T[] =>
  figures.flatMap(({ answer: { value } }) => (value === null ? [] : [value]));

/** Whether some of them are still on their way. */
export const isCounting = (figures: readonly Needed<unknown>[]): boolean =>
  figures.some(({ answer, isMissing }) => answer.value === null && !isMissing.value);

/** Stands below a sum that lacks some of its figures, and asks for them again. */
export function Lacking({ of: figures }: { of: readonly Needed<unknown>[] }) {
  const missing = figures.filter(({ isMissing }) => isMissing.value);
  if (!missing.length) return null;
  const refusal = missing.find((one) => one.refusal.value)?.refusal.value;
  return (
    <button type="button" class="lacking" onClick={askForMissing}>
      {refusal && `${refusal}：`}
      {missing.length}项没有查到，合计不全，点击重试
    </button>
  );
}
