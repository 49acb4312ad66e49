import { roundFixed } from '../shell/values/money';

/** Four steps at most fit beside the line. */
const most = 4;

/** Round prices, from below the lowest to above the highest, for the lines behind a chart. */
export function ticksFor(values: number[]): number[] {
  const [low, high] = [Math.min(...values), Math.max(...values)];
  for (let unit = 0.01; ; unit *= 10) {
    for (const times of [1, 2, 5]) {
      const step = roundFixed(unit * times, 2);
      const first = Math.floor(roundFixed(low / step, 4));
      const last = Math.max(Math.ceil(roundFixed(high / step, 4)), first + 1);
      if (last - first > most) continue;
      return Array.from({ length: last - first + 1 }, (_, place) => roundFixed((first + place) * step, 2));
    }
  }
}
