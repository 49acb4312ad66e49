import type { Period } from './prizes';

/** Degrees that the disc has turned, clockwise, when a prize stands under the pointer: the first lies to its right. */
export const stopAngle = (prize_sort: number, prizes: number): number => {
  const sector = 360 / prizes;
  return (sector * prize_sort + 360 - sector / 2) % 360;
};

const first: Period = ['2019/10/31 10:00', '2019/11/01 10:00'];
const second: Period = ['2019/11/01 11:11', '2019/11/11 23:11'];

/** The draw of 11 November has a rehearsal before it. */
export const elevenPeriod = (now = Date.now()): Period => (now > Date.parse(first[1]) ? second : first);
