import { timeTo } from '../ui/texts/time-to';

const day = 86_400_000;

/** How long a coupon can still be used: in days, and on its last day to the second. */
export function timeLeft(until: number, now: number): string {
  const left = until - now;
  if (left <= 0) return '已过期';
  return `还剩${left < day ? timeTo(until, now) : `${Math.floor(left / day)}天`}`;
}
