import { get_datetime } from '../../shell/values/dates';

/** A platform notice as the mall sends it. */
export interface SentNotice {
  id: number;
  /** 1 a friend asks for a payment, 2 an article with pictures; there may be kinds that this page doesn't know. */
  mould_id: number;
  /** 1 read. */
  is_read: number;
  create_time: number;
  /** JSON text of a record whose `data` lists the entries. */
  content: string;
}

export interface Entry {
  title: string;
  content: string;
  money: number | string;
  /** Where it leads. */
  url: string;
  image: string;
}

export interface Notice extends Omit<SentNotice, 'content'> {
  /** None when nobody can read what the mall has sent. */
  entries: Partial<Entry>[];
}

/** News of the mall, or of a parcel. */
export interface Dynamic {
  id: number;
  title: string;
  /** Markup. */
  content: string;
  is_read: number;
  create_time: number;
}

export const isUnread = ({ is_read }: { is_read: number }) => Number(is_read) !== 1;

export function readNotice({ content, ...notice }: SentNotice): Notice {
  return { ...notice, entries: entriesIn(content) };
}

function entriesIn(content: string): Partial<Entry>[] {
  try {
    const { data } = JSON.parse(content);
    return Array.isArray(data) ? data.filter((entry) => entry && typeof entry === 'object') : [];
  } catch {
    return [];
  }
}

/** Whether the page knows how to show it. */
export const isShown = ({ mould_id, entries }: Notice) =>
  [1, 2].includes(Number(mould_id)) && entries.length > 0;

/** The page on which a friend's order is paid. What it needs to know stands in the link that he has sent. */
export function paymentPage({ id, entries: [entry] }: Notice): string {
  const link = entry?.url ?? '';
  const query = link.includes('?') ? `${link.slice(link.indexOf('?') + 1)}&` : '';
  return `donePayment?${query}notice_id=${id}`;
}

const week = 7 * 86_400_000;

/** The time of a message: as short as it can be without doubt. */
export function shortTime(create_time: number | string, now = Date.now()): string {
  const { date1, date7, date8, unixtime } = get_datetime(Number(create_time), '.');
  if (date1 === get_datetime(now, '.').date1) return date8;
  return set_date(unixtime > now - week ? date7 : date1);
}

/** 2027.01.08 as 27.01.08. */
const set_date = (date: string) => date.slice(2);
