import type { LiveBook } from './records';

/** Where a broadcast without a picture stands: before it is to begin, after its end, or in between. */
export type WindowState = 'upcoming' | 'ended' | 'missing';

export function getLiveState(
  { startTime, endTime }: Pick<LiveBook, 'startTime' | 'endTime'>,
  now: number,
): WindowState {
  // An anchor may have begun early, and ended before it was planned to begin.
  if (now > endTime) return 'ended';
  return now < startTime ? 'upcoming' : 'missing';
}

/** How long it is until then, in ms. */
export function countdownText(left: number): string {
  const seconds = Math.max(Math.round(left / 1000), 0);
  const [days, hours, minutes, rest] = [
    Math.floor(seconds / 86_400),
    Math.floor(seconds / 3600) % 24,
    Math.floor(seconds / 60) % 60,
    seconds % 60,
  ].map((part) => String(part).padStart(2, '0'));
  return `倒计时 ${days} 天 ${hours} 时 ${minutes} 分 ${rest} 秒`;
}
