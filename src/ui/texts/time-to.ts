/** The time left, as hours, minutes and seconds. The hours go on counting after the first day. */
export function timeTo(instant: number, now: number): string {
  const seconds = Math.floor((instant - now) / 1000);
  const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60];
  return parts.map((part) => String(part).padStart(2, '0')).join(':');
}
