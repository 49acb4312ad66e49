import { get_datetime } from '../shell/values/dates';

/** When an article came out. Those of the mall's first year show no year. */
export function publishedOn(instant: number): string {
  const date = new Date(instant);
  const year = date.getFullYear();
  return `${year === 2019 ? '' : `${year}年`}${date.getMonth() + 1}月${date.getDate()}日`;
}

/** How long ago a comment was written; after a day, when. */
export function set_time(instant: number, now = Date.now()): string {
  const seconds = Math.floor((now - instant) / 1000);
  if (seconds >= 86_400) return get_datetime(instant, '-').date1;
  if (seconds > 3600) return `${Math.floor(seconds / 3600)}小时前`;
  return seconds > 60 ? `${Math.floor(seconds / 60)}分钟前` : '刚刚';
}
