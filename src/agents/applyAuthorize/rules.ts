import { dcmSub } from '../../shell/values/money';
import type { Area } from './records';

export const areaNames: Record<Area, string> = { 5: '省', 4: '市', 3: '区/县' };

/** The areas for which a member of this level may apply, the largest first. */
export function areasOf(level: number): Area[] {
  if (level >= 5) return [5, 4, 3];
  return level >= 4 ? [4, 3] : [3];
}

/** The gift boxes whose orders count for a dealer: the large one and the small one. */
export const giftBoxes = [1217, 2140];
/** How many orders a dealer brings in a month and in a year. */
export const targets = { month: 20, year: 240 };
/** The goods that dealers enjoy. */
export const privileged = [1217, 2815, 879, 2100, 810, 1164, 2198, 2816, 2205, 474];

export const leftTo = (target: number, done: number) => Math.max(dcmSub(target, done), 0);
